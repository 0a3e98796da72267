#include <benchmark/benchmark.h>

#include "engine/data/scene_library.h"
#include "engine/platform/window.h"
#include "engine/testing/stage.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

// A model that fills the view turns under the learner's finger, where the processor draws.
static void TurnAModel(benchmark::State& state) {
    OpenWindow("bench", {1280, 720});
    {
        Stage stage;
        stage.SetScreen({1280, 720});
        ReadBuildScenes();
        const auto load = LoadScene("SelectableModels");
        stage.RunUntil([&] { return load->IsDone(); });
        stage.Run(1.5f);
        for (int i = 0; i < 30; ++i) {  // as on a slow device, until the detail suits it
            MCam::GetInstance()->RotateBy({1, 0});
            RunFrame(0.1f);
        }
        stage.Press({300, 300});
        float x = 300;
        for (auto _ : state) stage.MovePointer({x = x < 900 ? x + 5 : 300, 300});
        if (!MCam::GetInstance() || !MCam::GetInstance()->targetObject) state.SkipWithError("nothing is selected");
    }
    CloseWindow();
    state.counters["target"] = 33;
}
BENCHMARK(TurnAModel)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
