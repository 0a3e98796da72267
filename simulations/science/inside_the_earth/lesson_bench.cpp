/*
 * Measures the lesson in three ways: a frame at rest, a frame while the Earth is turned, and the
 * memory that remains after visits to several lessons. The first two share InTheLesson, which
 * opens the window, loads the scene, goes to the step and clears up after the measurement. Each
 * result carries a target as a counter to compare it with.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <fstream>

#include "engine/platform/window.h"
#include "engine/render/frame_drawing.h"
#include "engine/testing/stage.h"
#include "foundation/text/translator.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/framework/track_manager.h"

// The lesson at the step with the most to see, in a window that the processor draws.
template <class Action>
static void InTheLesson(benchmark::State& state, double target, Action measure) {
    OpenWindow("bench", {1280, 720});
    {
        // The stage lives in a block of its own, so that it is gone before the window closes.
        Stage stage;
        stage.SetScreen({1280, 720});
        QelTranslator::Initialize();
        const auto load = LoadScene("InsideTheEarth");
        stage.RunUntil([&] { return load->IsDone(); });
        stage.Run(0.5f);
        TrackManager::SelectStepById("OuterCore");
        stage.Run(1.5f);
        if (!MCam::GetInstance() || !MCam::GetInstance()->targetObject) state.SkipWithError("nothing is selected");
        measure(stage);
        QelTranslator::ForgetForTests();
        ResetWorld();
    }
    CloseWindow();
    state.counters["target"] = target;
}

static void SceneLessonAtRest(benchmark::State& state) {
    InTheLesson(state, 0.1, [&](Stage& stage) {
        const int drawn = DrawnFrames();
        for (auto _ : state) stage.Frame();
        // The frames at rest are meant to cost no drawing; a single drawn one makes the result an
        // error instead of a time.
        if (DrawnFrames() != drawn) state.SkipWithError("something is drawn");
    });
}
BENCHMARK(SceneLessonAtRest)->Unit(benchmark::kMillisecond);

static void TurnTheEarth(benchmark::State& state) {
    InTheLesson(state, 33, [&](Stage& stage) {
        for (int i = 0; i < 30; ++i) {  // as on a slow device, until the detail suits it
            MCam::GetInstance()->RotateBy({1, 0});
            RunFrame(0.1f);
        }
        stage.Press({800, 300});
        float x = 800;
        // The pointer goes 5 pixels to the right each time and jumps from 1100 back to 800, so no
        // iteration leaves it where it was.
        for (auto _ : state) stage.MovePointer({x = x < 1100 ? x + 5 : 800, 300});
    });
}
// The time of the whole process counts, so work on other threads is included.
BENCHMARK(TurnTheEarth)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

static double MegabytesInUse() {
    // Hands freed heap memory back to the system first; otherwise it would still count as
    // resident.
    malloc_trim(0);
    size_t pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    // The second figure in statm counts pages, taken here as 4096 bytes: 25000 of them are 102.4
    // megabytes.
    return double(resident) * 4096 / 1e6;
}

// What is left of lessons when the learner is back on the page that they are chosen from.
static void MegabytesLeftBySceneLessons(benchmark::State& state) {
    OpenWindow("bench", {1920, 1080});
    {
        Stage stage;
        stage.SetScreen({1920, 1080});
        QelTranslator::Initialize();
        const auto visit = [&](const char* scene) {
            const auto load = LoadScene(scene);
            stage.RunUntil([&] { return load->IsDone(); });
            stage.Run(2);
        };
        // One visit before the first measurement, so that what the page itself keeps isn't counted
        // as left over.
        visit("SceneLessons");
        const double before = MegabytesInUse();
        for (auto _ : state) {
            for (const char* scene : {"InsideTheEarth", "YourSolarSystem", "MagnetsAndCurrents", "PlanetsInLine", "SceneLessons"}) visit(scene);
            // Manual time is in seconds: 40 megabytes become 0.04 and are shown as 40 ms. The
            // growth is always counted from the start, not from the previous round.
            state.SetIterationTime((MegabytesInUse() - before) / 1000);  // shown as milliseconds
        }
        QelTranslator::ForgetForTests();
        ResetWorld();
    }
    CloseWindow();
    state.counters["target"] = 100;
}
// The number of rounds is fixed, since the library would otherwise derive it from these made-up
// times.
BENCHMARK(MegabytesLeftBySceneLessons)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);
