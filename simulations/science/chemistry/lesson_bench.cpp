/*
 * Measures what the full table costs in a frame: at rest, while the pointer crosses elements and
 * while one is dragged. AtTheTable opens window and scene, hands the stage to the measuring
 * function and clears everything away again, so that each benchmark starts afresh. What should not
 * count, such as clicks, warming up and waiting, comes before the loop over the state. The target
 * is only reported beside the result; missing it fails nothing.
 */
#include <benchmark/benchmark.h>

#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/frame_drawing.h"
#include "engine/testing/stage.h"
#include "foundation/text/translator.h"
#include "simulations/science/chemistry/periodic_table.h"
#include "simulations/science/chemistry/periodic_token.h"

// The table with all its elements, in a window that the processor draws.
template <class Action>
static void AtTheTable(benchmark::State& state, double target, Action measure) {
    OpenWindow("bench", {1280, 720});
    {
        // Has a scope of its own, so that the stage is gone before the window closes.
        Stage stage;
        stage.SetScreen({1280, 720});
        QelTranslator::Initialize();
        const auto load = LoadScene("PeriodicTable");
        stage.RunUntil([&] { return load->IsDone(); });
        stage.Run(3);
        if (!FindObject("Table")) state.SkipWithError("the table isn't there");
        measure(stage);
        QelTranslator::ForgetForTests();
        ResetWorld();
    }
    CloseWindow();
    state.counters["target"] = target;
}

// As on a slow device, until the detail suits it.
static void Warm(Stage& stage, Vec2 from) {
    for (int i = 0; i < 30; ++i) {
        // Even steps stand on the spot and odd ones 40 pixels to the right, so the pointer moves
        // in each of the 30 frames, which last 3 seconds together.
        stage.MovePointer(from + Vec2(float(i % 2 * 40), 0));
        RunFrame(0.1f);
    }
}

// Asks the current camera, so the scene must be loaded and the view must have come to rest.
static Vec2 PixelOf(const char* element) { return Vec2(Camera::Main()->WorldToScreen(FindObject(element)->transform->Position())); }

// Also with an element on the board.
static void PeriodicTableAtRest(benchmark::State& state) {
    AtTheTable(state, 0.3, [&](Stage& stage) {
        stage.Click(PixelOf("Element_026Fe"));
        stage.MovePointer({700, 10});
        // Gives the element time to arrive; its flight would be drawn and counted below.
        stage.Run(2);
        const int drawn = DrawnFrames();
        for (auto _ : state) stage.Frame();
        // A table at rest must not be drawn at all. The time alone wouldn't tell, since one
        // needless frame hardly shows in an average.
        if (DrawnFrames() != drawn) state.SkipWithError("something is drawn");
    });
}
BENCHMARK(PeriodicTableAtRest)->Unit(benchmark::kMillisecond);

static void HoverOverElements(benchmark::State& state) {
    AtTheTable(state, 33, [&](Stage& stage) {
        const Vec2 first = PixelOf("Element_019K"), last = PixelOf("Element_036Kr");
        Warm(stage, first);
        float share = 0;
        // Goes along the fourth period from potassium to krypton in steps of a fiftieth and then
        // starts again at the left.
        for (auto _ : state) stage.MovePointer(first + (last - first) * (share = share < 1 ? share + 0.02f : 0));
    });
}
// Counts the processor time of all threads, as the drawing needn't happen in the one that runs the
// loop.
BENCHMARK(HoverOverElements)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

static void DragAnElement(benchmark::State& state) {
    AtTheTable(state, 33, [&](Stage& stage) {
        const Vec2 from = PixelOf("Element_026Fe");
        stage.Press(from);
        // The first move leads straight down or up by 60 pixels. A sideways one could be taken as
        // moving the table, and nothing would be dragged.
        Warm(stage, from + Vec2(0, 60));
        float x = 0;
        // Sweeps 200 pixels in steps of 5 and jumps back, with the button held all the time.
        for (auto _ : state) stage.MovePointer(from + Vec2(x = x < 200 ? x + 5 : 0, 100));
    });
}
BENCHMARK(DragAnElement)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
