#include <benchmark/benchmark.h>

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/tag_specs.h"
#include "authoring/lesson_editor/text_editor.h"
#include "engine/platform/window.h"
#include "engine/testing/stage.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface_mesh.h"
#include "engine/ui/painter.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/core/reader.h"

// Thirty steps with ten texts each; the first text of each has some 8,000 letters.
static std::string LongLesson() {
    std::string text = "[Lesson | id = long]\n";
    for (int step = 0; step < 30; ++step) {
        text += Concat("[Step | id = s", step, "]\n[Config | type = step-title]\nStep ", step, "\n[Text]\n");
        for (int i = 0; i < 80; ++i) text += "The Earth does not stand upright: its axis leans by 23.4 degrees, all year round, always the same way.\n";
        for (int i = 0; i < 9; ++i) text += "[Text | font-size = h3]\nA shorter one.\n";
        text += "[End]\n";
    }
    return text + "[End]\n";
}

static void Open(Stage& stage) {
    stage.Load(R"(<object name="Root" use="Controls/Screen"><QelMCManager/></object>)");
    QelMCManager::instance->ShowContent(MCSetupReader::ReadFile(LongLesson(), EditorTagSpecs::GetInstance()));
    stage.Frame(3);
}

static void OpenLessonInEditor(benchmark::State& state) {
    OpenWindow("bench", {1920, 1080});
    for (auto _ : state) {
        state.PauseTiming();
        auto stage = std::make_unique<Stage>();
        state.ResumeTiming();
        Open(*stage);
        state.PauseTiming();
        stage.reset();
        state.ResumeTiming();
    }
    CloseWindow();
    state.counters["target"] = 500;
}
BENCHMARK(OpenLessonInEditor)->Unit(benchmark::kMillisecond);

// What a letter in the middle of a long text costs, without the graphics device.
static void TypeIntoALongText(benchmark::State& state) {
    Stage stage;
    stage.SetScreen({1920, 1080});
    Open(stage);
    InputField* input = QelMCLessonEditor::instance->currStepHolder->object->GetBelow<QelMCTextEditor>()->input;
    input->Focus();
    input->Select(300, 300);
    stage.Frame(3);
    const size_t before = input->Text().size();
    Painter painter;
    for (auto _ : state) {
        stage.Type("a");
        painter.Clear();
        for (const Canvas* canvas : RunningCanvases()) PaintCanvas(*canvas, painter);
    }
    if (input->Text().size() != before + size_t(state.iterations())) state.SkipWithError("letters got lost");
    state.counters["target"] = 4;
}
BENCHMARK(TypeIntoALongText)->Unit(benchmark::kMillisecond);
