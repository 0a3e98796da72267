/*
 * Times the redrawing of a jagged polygon with 30 corners, its measures and its diagonals, while
 * its first corner is moved before each frame.
 */
#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/core/text.h"
#include "engine/testing/stage.h"
#include "simulations/math/polygons/live_polygon.h"

// A frame while one of 30 corners moves: everything is triangulated and measured anew.
static void DragACornerOfThirty(benchmark::State& state) {
    {
        // Lives in a block of its own, so that it is gone before ResetWorld runs.
        Stage stage;
        std::string names, corners;
        for (int i = 0; i < 30; ++i) {
            // Odd corners lie at radius 1 and even ones at 0.6, which makes the outline hollow at
            // every second corner.
            const float turn = float(i) * 2 * kPi / 30, radius = i % 2 ? 1.f : 0.6f;
            names += Concat(i ? "; C" : "C", i);
            corners += Concat("<object name=\"C", i, "\" position=\"", radius * std::sin(turn), ' ',
                              radius * std::cos(turn), " 0\"/>");
        }
        auto* figure = stage.Load<MathPolygonDrawer>(Concat(
            "<object><MathPolygonDrawer vertexes=\"", names, "\" intersectionPrefab=\"Mark\"/><PolygonMeasures/>",
            "<PolygonDiagonals/><object name=\"Mark\" active=\"false\"/>", corners, "</object>"));
        float way = 0;
        for (auto _ : state) {
            // Starts over after about 0.3, so the corner has moved in each timed frame.
            way = way < 0.3f ? way + 0.001f : 0;
            figure->vertexes[0]->transform->SetPosition({way, 0.6f, 0});
            stage.Frame();
        }
    }
    ResetWorld();
    state.counters["target"] = 0.3;
}
BENCHMARK(DragACornerOfThirty)->Unit(benchmark::kMillisecond);
