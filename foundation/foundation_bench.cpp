/*
 * Measures how long lookups of terms, messages and templates take, and also a pointer moving over
 * many objects, a screen reloaded in another language, and hyphenation. Each benchmark builds its
 * own Stage and prepares its data before the loop over `state`, so that the loop body alone is
 * timed. The "target" counter is reported next to the measured time; nothing here compares the
 * two.
 */
#include <benchmark/benchmark.h>

#include "engine/core/paths.h"
#include "engine/core/world.h"
#include "engine/physics/simple_colliders.h"
#include "engine/testing/stage.h"
#include "foundation/core/resource_manager.h"
#include "foundation/scene/pointer_notices.h"
#include "foundation/text/hyphenation.h"
#include "foundation/text/language_manager.h"
#include "foundation/text/translator.h"

// Counts how often the pointer enters its object, which lets the benchmark prove that the pointer
// met something.
struct HoverCounter : Component, IHearsPointer {
    int entered = 0;
    void PointerEntered(const ScenePointer&) override { ++entered; }
};
REGISTER_COMPONENT(HoverCounter);

static void LookUpTerm(benchmark::State& state) {
    const Stage stage;
    QelTranslator::AddTranslationFile("core", FindAsset<TextAsset>("Terms/core")->text);
    QelTranslator::language = "pt-BR";
    // DoNotOptimize keeps the compiler from dropping a lookup whose result nobody uses.
    for (auto _ : state) benchmark::DoNotOptimize(QelTranslator::GetTerm("experienceCreatorDeleteConfirmTitle"));
    state.counters["target"] = 500;
}
BENCHMARK(LookUpTerm);

static void LookUpMessage(benchmark::State& state) {
    const Stage stage;
    for (auto _ : state) benchmark::DoNotOptimize(LanguageManager::GetMessage("ConfigMenu", "CHANGE_CANCEL_BUTTON", "Translation"));
    state.counters["target"] = 500;
}
BENCHMARK(LookUpMessage);

// 500 things that listen, and a pointer that moves over them.
static void PointerOverManyThings(benchmark::State& state) {
    Stage stage;
    stage.SetScreen({1280, 720});
    stage.Load(R"(<object tag="MainCamera" position="0 0 -30"><Camera/></object>)");
    for (int i = 0; i < 500; ++i) {
        auto* thing = SceneObject::Create("Thing");
        // A grid of 25 columns and 20 rows, x from -12 to 12 and y from -10 to 9: thing 0 is at
        // (-12, -10), thing 260 at (-2, 0).
        thing->transform->SetPosition({float(i % 25 - 12), float(i / 25 - 10), 0});
        thing->Add<SphereCollider>();
        thing->Add<HoverCounter>();
    }
    // One frame runs ahead of the loop, so that the first frame of 500 new objects isn't timed.
    stage.Frame();
    float x = 633;  // over the first of them at once
    for (auto _ : state) {
        // The first move goes to 640, the middle of the screen. Steps of 7 follow up to 1277, then
        // 1284 wraps round to 4.
        x = std::fmod(x + 7, 1280);
        stage.MovePointer({x, 360});
    }
    int entered = 0;
    for (const auto* counter : FindComponents<HoverCounter>()) entered += counter->entered;
    // If no object was entered, the loop timed a pointer over nothing, so the run is reported as
    // failed instead of fast.
    if (entered == 0) state.SkipWithError("nothing heard of the pointer");
    state.counters["target"] = 0.2;
}
BENCHMARK(PointerOverManyThings)->Unit(benchmark::kMillisecond);

static void FindCachedTemplate(benchmark::State& state) {
    const Stage stage;
    for (auto _ : state) benchmark::DoNotOptimize(QelResourceManager::GetResource("ShortYesNoDialogue"));
    state.counters["target"] = 1000;
}
BENCHMARK(FindCachedTemplate);

// The screen is loaded anew, as the choice of a language does it.
static void SwitchLanguageOf500Labels(benchmark::State& state) {
    Stage stage;
    std::string labels;
    for (int i = 0; i < 500; ++i) {
        labels += Concat("<object name=\"Label", i, "\"><Label/><LocalizeText termID=\"experienceCreatorDeleteConfirmTxt\"/></object>");
    }
    stage.AddResource("scenes/Page.xml", Concat("<scene><object name=\"Page\" use=\"Controls/Screen\"><GridGroup cellSize=\"300 80\"/>",
                                                labels, "</object></scene>"));
    QelTranslator::AddTranslationFile("core", FindAsset<TextAsset>("Terms/core")->text);
    bool isPortuguese = false;
    for (auto _ : state) {
        // Flipped before each load, so every pass really changes the language; the first one goes
        // to "pt-BR".
        isPortuguese = !isPortuguese;
        QelTranslator::ChangeSelectedLanguage(isPortuguese ? "pt-BR" : "en");
        // The load is spread over frames, which have to be run here until it is done. The further
        // frame after it counts the new labels' first full frame into the time.
        const auto load = LoadScene("Page");
        while (!load->IsDone()) RunFrame(1 / 60.0f);
        RunFrame(1 / 60.0f);
    }
    state.counters["target"] = 50;
}
BENCHMARK(SwitchLanguageOf500Labels)->Unit(benchmark::kMillisecond);

static void HyphenatePageOfText(benchmark::State& state) {
    const Stage stage;
    QelTranslator::language = "pt-BR";
    TextJustificationHyphenSupporter::Initialize();
    std::string text;
    while (text.size() < 3000) text += "O desenvolvimento das plantas depende da <b>fotossíntese</b> e da temperatura ambiente. ";
    for (auto _ : state) benchmark::DoNotOptimize(TextJustificationHyphenSupporter::GetHyphenization(text));
    state.counters["target"] = 1;
}
BENCHMARK(HyphenatePageOfText)->Unit(benchmark::kMillisecond);
