/*
 * Times the change between two prepared steps of 20 objects, together with the frame after it.
 * Both steps use the same ids and sources but differ in position, animator flag and pin
 * coordinates, so each change has values to set. The pins are counted after the loop, so a run
 * whose objects never appeared reports an error.
 */
#include <benchmark/benchmark.h>

#include "engine/testing/stage.h"
#include "lesson_scene/objects/globe_pin.h"
#include "lesson_scene/objects/object_registry.h"
#include "lesson_scene/objects/object_setup.h"

// From one step to the next with 20 live objects: each has an animator, views, pins or a sky to set anew. The frame that
// follows belongs to it.
static void ChangeStep(benchmark::State& state) {
    Stage stage;
    stage.Load(R"(<object name="Camera" tag="MainCamera"><Camera/></object>)");
    std::vector<IQelMCObjectSetup*> steps[2];
    for (int i = 0; i < 20; ++i) {
        for (int step = 0; step < 2; ++step) {
            auto* setup = SceneObject::Create("Setup")->Add<QelMCObjectSetup>();
            setup->Initialize({{"id", Concat("object", i)}, {"src", i % 2 ? "Globe" : "WaterMolecule"}});
            setup->AddLabel({{{"type", "position"}}, Concat(i * 3, "|", step, "|0")});
            setup->AddLabel({{{"type", "animatorBool"}, {"parameter", i % 2 ? "Axis" : "Charges"}}, step ? "true" : "false"});
            if (i % 2) setup->AddLabel({{{"type", "pin"}, {"x-coord", "10"}, {"y-coord", Concat(step * 20)}}, "A pin"});
            steps[step].push_back(setup);
        }
    }
    int step = 0;
    // Shows both steps twice, which keeps the cost of a first showing out of the timing.
    for (int warmUp = 0; warmUp < 4; ++warmUp) {
        QelMC3DManager::ShowNewStep(steps[step ^= 1]);
        stage.Frame();
    }
    for (auto _ : state) {
        QelMC3DManager::ShowNewStep(steps[step ^= 1]);
        stage.Frame();
    }
    // Only objects with an odd i carry a pin: 10 of the 20.
    if (FindComponents<QelLessonObjPinOnMap>().size() != 10) state.SkipWithError("the objects aren't there");
    state.counters["target"] = 16;
}
BENCHMARK(ChangeStep)->Unit(benchmark::kMillisecond);
