/*
 * Times what lessons cost: opening a long one up to its first frame, stepping through it, reading
 * a megabyte of text, and the memory it takes. Apart from the reading one, the benchmarks share
 * the generated lesson and Open, which loads a screen with the manager, shows the parsed lesson
 * and draws a frame. The reading benchmark swaps the element prefabs for one counting component,
 * so its time holds no real elements. Each benchmark puts a "target" counter beside its result, in
 * the milliseconds that are shown.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "engine/platform/window.h"
#include "engine/testing/stage.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/core/content_element.h"
#include "lesson_player/core/lesson.h"
#include "lesson_player/core/reader.h"

// A lesson of 100 steps with more than 30 elements each: texts, titles, lines, footnotes and a table.
static const std::string& LongLesson() {
    // A static local: the text is put together at the first call and handed out by reference after
    // that.
    static const std::string lesson = [] {
        std::string text = "[Lesson | id = long]\n";
        for (int step = 0; step < 100; ++step) {
            text += Concat("[Step | id = s", step, " | navigation = text-left-and-3d]\n[Config | type = step-title]\nStep ", step, "\n");
            for (int i = 0; i < 7; ++i) {
                text += Concat("[Title | font-size = h2]\nPart ", i, " of step ", step,
                               "\n[Text]\nThe Earth does not stand upright. Its axis leans by <b>23.4°</b>, and it leans the same way all year "
                               "round. This is line ", step * 10 + i, " of many.\n[LineBr | style = line]\n[Footnote]\nWith a remark.\n");
            }
            text += "[Table]\n[tr]\n[td]\nCity\n[td]\nHours\n[End]\n[End]\n[End]\n";
        }
        return text + "[End]\n";
    }();
    return lesson;
}

static size_t Open(Stage& stage) {
    stage.Load(R"(<object name="Root" use="Controls/Screen"><QelMCManager/></object>)");
    // instance is used without a check, so the screen with the manager has to be loaded first.
    QelMCManager::instance->ShowContent(MCSetupReader::ReadFile(LongLesson(), MCTagSpecs::GetInstance()));
    stage.Frame();
    return QelMCManager::instance->object->GetAllBelowWithInactive<QelModularContent>().size();
}

// From the text to the first drawn frame.
static void OpenLesson(benchmark::State& state) {
    OpenWindow("bench", {1920, 1080});
    for (auto _ : state) {
        // Building the stage and, below, taking it down happen while the clock stands; without the
        // explicit reset the stage would die at the end of the loop body, with the clock running.
        state.PauseTiming();
        auto stage = std::make_unique<Stage>();
        state.ResumeTiming();
        const size_t elements = Open(*stage);
        state.PauseTiming();
        // 100 steps of at least 30 elements; a lesson that lost parts would otherwise pass as a
        // fast one.
        if (elements < 3000) state.SkipWithError("the lesson isn't whole");
        stage.reset();
        state.ResumeTiming();
    }
    CloseWindow();
    state.counters["target"] = 300;
}
BENCHMARK(OpenLesson)->Unit(benchmark::kMillisecond);

static void GoToTheNextStep(benchmark::State& state) {
    OpenWindow("bench", {1920, 1080});
    {
        // The inner block ends the stage's life before CloseWindow.
        Stage stage;
        Open(stage);
        int step = 0;
        for (auto _ : state) {
            // Starts with step 1 and goes from 99 back to 0, so every round shows a different step
            // than the one before. The 100 has to match LongLesson.
            QelMCLesson::instance->SelectStepToView(step = (step + 1) % 100);
            stage.Frame();
        }
    }
    CloseWindow();
    state.counters["target"] = 16;
}
BENCHMARK(GoToTheNextStep)->Unit(benchmark::kMillisecond);

// Reading alone: 1 MB of texts for elements that only count them. 20 ms are 50 MB a second.
class CountedText : public QelModularContent, public IQelMCDisplay {
public:
    SceneObject* GetGO() override { return object; }
    void AddContentToDisplay(IQelModularContent*) override {}
    void ClosedTag() override {}
    void AppendContent(const std::string& line) override { size += line.size(); }
    size_t size = 0;
};
REGISTER_COMPONENT(CountedText);

static void ReadMegabyte(benchmark::State& state) {
    // Looks up the real tags but answers with the same prefab for each.
    struct Table : ITagSpecification {
        SceneObject* GetTagPrefab(const std::string&) override { return prefab; }
        const MCTag* GetTag(std::string_view id) override { return MCTagSpecs::GetInstance().GetTag(id); }
        Ref<SceneObject> prefab;
    };
    Stage stage;
    Table table;
    table.prefab = SceneObject::CreateOutside("Counted", nullptr, ClassOf<RectTransform>());
    table.prefab->Add<CountedText>();
    std::string text = "[Lesson | id = long]\n";
    while (text.size() < 1'000'000) {
        text += "[Panel]\n[End]\n";
        for (int i = 0; i < 40; ++i) text += "The Earth does not stand upright. Its axis leans by 23.4°, the same way all year round.\n";
    }
    text += "[End]\n";
    // Each pair of tags gets a [Text] before its [End] and another behind it, so the 40 lines
    // follow a [Text].
    text = ReplaceAll(text, "[Panel]\n[End]\n", "[Panel]\n[Text]\n[End]\n[Text]\n");
    for (auto _ : state) {
        SceneObject* root = MCSetupReader::ReadFile(text, table);
        state.PauseTiming();
        if (!root) state.SkipWithError("no lesson");
        ResetWorld();
        state.ResumeTiming();
    }
    state.counters["target"] = 20;
}
BENCHMARK(ReadMegabyte)->Unit(benchmark::kMillisecond);

// The time shown stands for megabytes that the long lesson takes.
static void LessonMemoryInMegabytes(benchmark::State& state) {
    for (auto _ : state) {
        Stage stage;
        // glibc counts large blocks that it maps on their own in hblkhd, not in uordblks, so both
        // are needed.
        const auto inUse = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
        stage.Frame(3);  // what others have left is gone then
        const double before = inUse();
        Open(stage);
        // Bytes pass for nanoseconds: 150 MB become 0.15 "seconds", shown as 150 ms.
        state.SetIterationTime((inUse() - before) / 1e9);
    }
    state.counters["target"] = 150;
}
// The manual time isn't a real one, so the count is fixed rather than left to the library, which
// would repeat until enough "time" had passed.
BENCHMARK(LessonMemoryInMegabytes)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
