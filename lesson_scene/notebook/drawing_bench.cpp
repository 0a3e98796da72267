#include <benchmark/benchmark.h>

#include <cmath>
#include <ctime>

#include "engine/platform/window.h"
#include "engine/testing/stage.h"
#include "lesson_player/core/lesson_scene_link.h"
#include "lesson_scene/notebook/drawing_panel.h"

static double ProcessorSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

// A spiral whose points are a little more than 5 pixels apart.
static Vec2 PointOfSpiral(int index) {
    const float turn = std::sqrt(float(index) + 50) * 1.8f;
    return Vec2(960, 580) + turn * 3.4f * Vec2(std::cos(turn), std::sin(turn));
}

// A line by hand gets one point more in each frame, 5,000 in all. The time shown is what the longest frame took of the
// processor; the last one also smooths the line.
static void LongestFrameOfAStroke(benchmark::State& state) {
    OpenWindow("bench", {1920, 1080});
    for (auto _ : state) {
        Stage stage;
        stage.Load(R"(<object name="OverlayCanvas" use="Style-Default/OverlayCanvas"/>)");
        LessonScene::Get().OpenDrawing("bench_0", {});
        stage.Frame(5);
        stage.Press(PointOfSpiral(0));
        double longest = 0;
        for (int i = 1; i <= 5000; ++i) {
            if (i == 5000 && FindComponent<QelAnnotationStrokeHandler>()->points.size() != 5000) state.SkipWithError("points are missing");
            const double start = ProcessorSeconds();
            i < 5000 ? stage.MovePointer(PointOfSpiral(i)) : stage.Release();
            longest = std::max(longest, ProcessorSeconds() - start);
        }
        state.SetIterationTime(longest);
    }
    CloseWindow();
    state.counters["target"] = 16;
}
BENCHMARK(LongestFrameOfAStroke)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
