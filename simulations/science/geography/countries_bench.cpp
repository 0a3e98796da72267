#include <benchmark/benchmark.h>

#include "engine/platform/window.h"
#include "engine/render/frame_drawing.h"
#include "engine/testing/stage.h"
#include "foundation/text/translator.h"
#include "scene_lessons/framework/track_manager.h"
#include "simulations/science/geography/range_map.h"

// The map of the world painted anew, in a window that the processor draws.
static void PaintTheWorld(benchmark::State& state) {
    OpenWindow("bench", {1280, 720});
    {
        Stage stage;
        stage.SetScreen({1280, 720});
        QelTranslator::Initialize();
        const auto load = LoadScene("CountriesOfTheWorld");
        stage.RunUntil([&] { return load->IsDone(); });
        stage.Run(1);
        TrackManager::SelectStepById("PeopleAndLand");
        stage.Run(2);
        auto* map = FindObject("Views") ? FindObject("Views")->GetBelow<RangeMap>() : nullptr;
        if (!map) state.SkipWithError("there is no map");
        int turn = 0;
        for (auto _ : state) {
            if (map) map->ShowColumn(++turn % 2 ? "GEO_AREA" : "GEO_POP");
            // Without a graphics card a moving scene skips frames: those don't count as painted.
            for (const int drawn = DrawnFrames(); DrawnFrames() == drawn;) stage.Frame();
        }
        QelTranslator::ForgetForTests();
        ResetWorld();
    }
    CloseWindow();
    state.counters["target"] = 10;
}
BENCHMARK(PaintTheWorld)->Unit(benchmark::kMillisecond);
