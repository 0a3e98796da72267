#include <benchmark/benchmark.h>
#include <malloc.h>

#include "engine/core/text.h"
#include "engine/platform/window.h"
#include "engine/testing/stage.h"
#include "engine/ui/rect_transform.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/core/lesson.h"
#include "lesson_player/core/reader.h"

static constexpr int kSteps = 100;

static std::string Words(int count) {
    static constexpr const char* kWords[] = {"the", "Earth", "turns", "around", "its", "axis", "once", "a", "day", "light", "temperature"};
    static unsigned state = 7;
    std::string text;
    for (int i = 0; i < count; ++i) text += std::string(i ? " " : "") + kWords[(state = state * 1103515245 + 12345) / 65536 % std::size(kWords)];
    return text + "\n";
}

// 31 elements a step: a title, texts, a table and a quiz.
static const std::string& LessonText() {
    static const std::string text = [] {
        std::string lines = "[Lesson | id = large]\n";
        for (int step = 0; step < kSteps; ++step) {
            lines += Concat("[Step | id = s", step, " | navigation = text-left-and-3d]\n[Title | font-size = h1]\n", Words(4));
            for (int i = 0; i < 9; ++i) lines += "[Text]\n" + Words(30);
            lines += "[Table]\n";
            for (int row = 0; row < 3; ++row) {
                lines += "[tr]\n";
                for (int cell = 0; cell < 3; ++cell) lines += "[td]\n" + Words(2);
                lines += "[End]\n";
            }
            lines += "[End]\n[Quiz]\n[Config | type = question-text]\n" + Words(8);
            for (int answer = 0; answer < 4; ++answer) lines += Concat("[Alternative | correct = ", answer == 1, "]\n") + Words(4);
            lines += "[End]\n[LineBr | style = line]\n[Footnote]\n" + Words(10) + "[End]\n";
        }
        return lines + "[End]\n";
    }();
    return text;
}

class Viewer {
public:
    Viewer() {
        if (!HasWindow()) OpenWindow("lesson", {1920, 1080});
        stage.Load(R"(<object name="Page" rect="fill"><Canvas/><QelMCManager/></object>)");
        stage.Frame();
    }
    QelMCLesson* Open() {
        SceneObject* root = MCSetupReader::ReadFile(LessonText(), MCTagSpecs::GetInstance());
        QelMCManager::instance->ShowContent(root);
        stage.Frame();
        return root->Get<QelMCLesson>();
    }
    Stage stage;
};

static void LessonToItsFirstFrame(benchmark::State& state) {
    Viewer viewer;
    viewer.Open()->object->DestroyNow();  // templates are read once
    const size_t before = mallinfo2().uordblks;
    size_t held = 0;
    for (auto _ : state) {
        const auto* lesson = viewer.Open();
        state.PauseTiming();
        held = mallinfo2().uordblks - before;
        lesson->object->DestroyNow();
        viewer.stage.Frame();
        state.ResumeTiming();
    }
    state.counters["target"] = 300;
    state.counters["MB"] = double(held) / 1e6;
}
BENCHMARK(LessonToItsFirstFrame)->Unit(benchmark::kMillisecond);

static void LessonNextStep(benchmark::State& state) {
    Viewer viewer;
    QelMCLesson* lesson = viewer.Open();
    int step = 0;
    for (auto _ : state) {
        lesson->SelectStepToView(++step % kSteps);
        viewer.stage.Frame();
    }
    state.counters["target"] = 16;
}
BENCHMARK(LessonNextStep)->Unit(benchmark::kMillisecond);
