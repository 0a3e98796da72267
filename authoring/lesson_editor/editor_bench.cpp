/*
 * Three benchmarks measure how long it takes to open a lesson of a hundred steps in the editor, to
 * save it, and to type into a long text. Open puts the lesson's files and the selection in place,
 * then Show loads a scene and runs frames until the editor stands. That order matters, because the
 * editor reads both while its scene is created. A round that did not do its work is reported as an
 * error, so that a fast failure can't pass for a good time.
 */
#include <benchmark/benchmark.h>

#include "authoring/lesson_editor/experience_editor.h"
#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/text_editor.h"
#include "authoring/library/creator_manager.h"
#include "engine/core/world.h"
#include "engine/platform/picture.h"
#include "engine/platform/window.h"
#include "engine/testing/stage.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface_mesh.h"
#include "engine/ui/painter.h"

static std::string Sentences(int count) {
    std::string text;
    for (int i = 0; i < count; ++i) text += "The Earth does not stand upright: its axis leans by 23.4 degrees, all year round, always the same way.\n";
    return text;
}

// A school year in one lesson: a hundred steps with all that authors put into them.
static std::string LongLesson() {
    // Each step has five [End] tags: three for the table rows, one for the table and one for the
    // step. The last line closes the lesson. An element added here that needs its own [End] must
    // bring it, or the step count checked below goes wrong.
    std::string text = "[Lesson | id = long]\n\n";
    for (int step = 0; step < 100; ++step) {
        text += Concat("[Step | id = s", step, "]\n[Config | type = step-title]\nStep ", step, "\n[Text | font-size = h3]\nThe seasons\n[Text]\n", Sentences(4),
                       "[Image | src = leaf]\n[Text]\n", Sentences(2), "[Tooltip]\n[Config | type = title]\nAxis\n[Config | type = text]\n", Sentences(1),
                       "[Table]\n");
        for (int row = 0; row < 3; ++row) text += "[tr]\n[td]\nMonth\n[td]\nHours of light\n[td]\nNoon\n[End]\n";
        // The hook stands before the globe that it names, so its target can be found only when the
        // whole step has been read.
        text += "[End]\n[HookViewSelector | target = globe | property = Pole]\nShow the pole\n";
        for (const char* id : {"globe", "moon"}) {
            text += Concat("[3DObject | id = ", id, " | src = ", id, " | remote = True]\n[Config | type = position]\n0 | 0 | 0\n[Config | type = scale]\n1 | 1 | 1\n");
        }
        text += "[End]\n\n";
    }
    return text + "[End]";
}

static void Open(Stage& stage, const std::string& text) {
    ExperienceEditorManager::experienceToEdit = "long";
    ExperienceEditorManager::experienceToEditLang = "en";
    WriteText(CreatorManager::GetMainTextFilePath("long", "en"), text);
    WriteText(CreatorManager::GetDescriptionFilePath("long"), "type:Experience\npackageName:long\n");
    // The steps of the long lesson name this picture as "leaf", without the ending.
    WriteBytes(CreatorManager::GetImageFolderPath("long") + "leaf.png", EncodePng(Picture(1200, 800)));
    stage.Load(R"(<object name="Terms"><QelTranslator preloadTranslationFiles="Terms/core"/></object>)");
}

static void Show(Stage& stage, const char* scene) {
    const auto load = LoadScene(scene);
    stage.RunUntil([&] { return load->IsDone(); });
    // These frames belong to the time that OpenLessonInEditor measures, as does the wait above.
    stage.Frame(3);
}

static void ShowEditor(Stage& stage) { Show(stage, "ExperienceEditor"); }

// From the author's click in the menu to the picture.
static void OpenLessonInEditor(benchmark::State& state) {
    OpenWindow("bench", {1920, 1080});
    for (auto _ : state) {
        state.PauseTiming();
        // Each round gets a new stage, held by pointer so that it can be torn down below while the
        // clock stands still.
        auto stage = std::make_unique<Stage>();
        Open(*stage, LongLesson());
        Show(*stage, "ExperienceCreatorMenu");
        // Set again after the menu has run, so that the editor opens the long lesson whatever the
        // menu has left selected.
        ExperienceEditorManager::experienceToEdit = "long";
        state.ResumeTiming();
        ShowEditor(*stage);
        state.PauseTiming();
        // Without this check, a default lesson opened in place of the long one would give a fine
        // but meaningless time.
        if (!QelMCLessonEditor::instance || QelMCLessonEditor::instance->GetStepCount() != 100) state.SkipWithError("the lesson isn't there");
        stage.reset();
        state.ResumeTiming();
    }
    CloseWindow();
    state.counters["target"] = 500;
}
BENCHMARK(OpenLessonInEditor)->Unit(benchmark::kMillisecond);

static void SaveLesson(benchmark::State& state) {
    Stage stage;
    stage.SetScreen({1920, 1080});
    Open(stage, LongLesson());
    ShowEditor(stage);
    // All rounds share one open editor and write the same unchanged lesson again.
    for (auto _ : state) {
        if (!ExperienceEditorManager::SaveLesson()) state.SkipWithError("it was not saved");
    }
    state.counters["target"] = 100;
}
BENCHMARK(SaveLesson)->Unit(benchmark::kMillisecond);

// What a letter in the middle of a long text costs, without the graphics device.
static void TypeIntoALongText(benchmark::State& state) {
    Stage stage;
    stage.SetScreen({1920, 1080});
    Open(stage, "[Lesson]\n[Step]\n[Text]\n" + Sentences(80) + "[End]\n[End]");
    ShowEditor(stage);
    InputField* input = QelMCLessonEditor::instance->currStepHolder->object->GetBelow<QelMCTextEditor>()->input;
    input->Focus();
    // A sentence has 103 characters with its line break, so position 300 is in the third of 80 and
    // nearly all of the text follows the caret.
    input->Select(300, 300);
    stage.Frame(3);
    const size_t before = input->Text().size();
    Painter painter;
    for (auto _ : state) {
        stage.Type("a");
        // Emptied in each round, so that a round pays for one picture and not for those before it.
        painter.Clear();
        for (const Canvas* canvas : RunningCanvases()) PaintCanvas(*canvas, painter);
    }
    // Each round types one letter, so 50 rounds must leave the text 50 characters longer.
    if (input->Text().size() != before + size_t(state.iterations())) state.SkipWithError("letters got lost");
    state.counters["target"] = 4;
}
BENCHMARK(TypeIntoALongText)->Unit(benchmark::kMillisecond);
