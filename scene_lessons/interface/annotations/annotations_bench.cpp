/*
 * Measures how long drawing and erasing can hold up the app. Both benchmarks open an annotation on
 * the one object of a small scene and then feed points straight to its stroke renderer, without
 * pointer input. Times are set by hand, so building up the strokes isn't counted.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <cmath>

#include "engine/platform/window.h"
#include "engine/testing/stage.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"

using Strokes = AnnotationLineRendererMk2;

// The camera stands at z -12; the strokes below are laid at z -6, which is the manager's default
// distance of 6 in front of it.
static constexpr const char* kScene = R"(<scene><object name="Eye" tag="MainCamera" position="0 0 -12"><Camera clear="Color"/><MCam/></object>
                                               <object name="Thing"/></scene>)";

static AnnotationAnchor* OpenAnnotation(Stage& stage) {
    stage.AddResource("scenes/Bench.xml", kScene);
    const auto load = LoadScene("Bench");
    stage.RunUntil([&] { return load->IsDone(); });
    // The object must be selected before StartEdit, which opens the annotation on the selection.
    MCam::GetInstance()->Select(FindObject("Thing"));
    AnnotationManagerMk2::Instance()->StartEdit();
    return AnnotationManagerMk2::Instance()->currentAnchor;
}

static double Milliseconds(const auto& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// The longest frame while a stroke grows to its last points, and while it is written to the device a second later.
static void LongestFrame(benchmark::State& state, int points) {
    OpenWindow("bench", {1280, 720});
    {
        // The inner block ends the stage before the window closes.
        Stage stage;
        stage.SetScreen({1280, 720});
        AnnotationAnchor* anchor = OpenAnnotation(stage);
        const auto pointAt = [](int i) { return Vec3(std::sin(float(i) * 0.02f) * 2, std::cos(float(i) * 0.013f), -6); };
        for (auto _ : state) {
            Strokes& strokes = anchor->drawer->lines;
            strokes.EraseAll();
            strokes.StartLine(0.05f, anchor->targetMaterial);
            // All but the last 50 points go in untimed, and three frames let that work finish
            // before the clock starts.
            for (int i = 0; i < points - 50; ++i) strokes.currentLine->AddPoint(pointAt(i));
            stage.Frame(3);
            double longest = 0;
            // With 10 points the fill loop does nothing and all ten are timed from 0.
            for (int i = std::max(points - 50, 0); i < points; ++i) {
                longest = std::max(longest, Milliseconds([&] {
                    strokes.AddPoint(pointAt(i));
                    stage.Frame();
                }));
            }
            AnnotationManagerMk2::SomethingChanged();
            // The write comes a second after the change; at 60 frames a second, 70 frames last
            // about 1.17 seconds and include it.
            for (int i = 0; i < 70; ++i) longest = std::max(longest, Milliseconds([&] { stage.Frame(); }));
            // The longest single frame counts, not the sum, given in seconds.
            state.SetIterationTime(longest / 1000);
        }
    }
    CloseWindow();
    state.counters["target"] = 8;
}
static void DrawingALongStroke(benchmark::State& state) { LongestFrame(state, 5000); }
static void DrawingALongStroke_Floor(benchmark::State& state) { LongestFrame(state, 10); }  // what the picture itself costs
BENCHMARK(DrawingALongStroke)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(DrawingALongStroke_Floor)->Unit(benchmark::kMillisecond)->UseManualTime();

// One movement of the eraser that cuts each of 200 strokes with 100 points.
static void ErasingAcrossManyStrokes(benchmark::State& state) {
    Stage stage;
    Strokes& strokes = OpenAnnotation(stage)->drawer->lines;
    for (auto _ : state) {
        strokes.EraseAll();
        for (int line = 0; line < 200; ++line) {
            strokes.StartLine(0.02f, nullptr);
            // Strokes run from x -1 to 0.98 at heights from -1 to 0.99, so the sweep at x 0 from
            // -1.1 to 1.1 crosses each of them.
            for (int i = 0; i < 100; ++i) strokes.currentLine->AddPoint({float(i) * 0.02f - 1, float(line) * 0.01f - 1, -6});
        }
        strokes.UpdateLines();
        state.SetIterationTime(Milliseconds([&] { strokes.EraseLinePlaneByPoints({0, -1.1f, -6}, {0, 1.1f, -6}, kForward, 0.1f); }) / 1000);
        // 200 strokes cut once make 400 pieces; any other number means the measured work wasn't
        // the intended one.
        if (strokes.lines.size() != 400) state.SkipWithError("the eraser missed some strokes");
        stage.Frame();
    }
    state.counters["target"] = 2;
}
BENCHMARK(ErasingAcrossManyStrokes)->Unit(benchmark::kMillisecond)->UseManualTime();
