#include <benchmark/benchmark.h>

#include "engine/core/paths.h"
#include "engine/core/world.h"
#include "engine/testing/stage.h"
#include "foundation/core/resource_manager.h"
#include "foundation/text/hyphenation.h"
#include "foundation/text/language_manager.h"
#include "foundation/text/translator.h"

static void LookUpTerm(benchmark::State& state) {
    const Stage stage;
    QelTranslator::AddTranslationFile("core", FindAsset<TextAsset>("Terms/core")->text);
    QelTranslator::language = "pt-BR";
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
        isPortuguese = !isPortuguese;
        QelTranslator::ChangeSelectedLanguage(isPortuguese ? "pt-BR" : "en");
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
