/*
 * Measures a change of step together with the frame after it, in a scene built as XML text for two
 * steps, A and B. The loop goes back and forth between them, so each pass leaves 50 objects and
 * enters 50 others. Building the scene and checking the result stay outside the timed loop.
 */
#include <benchmark/benchmark.h>

#include "engine/render/renderer.h"
#include "engine/testing/stage.h"
#include "scene_lessons/framework/step_setup.h"

// From one step to the next where each has 50 objects with set-ups, which show a part of a model, place and colour it.
// The frame that follows belongs to it.
static void ChangeStepWith50Setups(benchmark::State& state) {
    Stage stage;
    std::string things, holders, records;
    for (const char* step : {"A", "B"}) {
        std::string names;
        for (int i = 0; i < 50; ++i) {
            const std::string id = Concat(step, i);
            things += Concat(R"(<object name="Thing)", id, R"(" active="false"><MeshRenderer mesh="shapes/box" material="materials/gold"/></object>)");
            holders += Concat(R"(<object name="Holder)", id, R"("><SSActivateGOs objectsToActivate="/Thing)", id,
                              R"("/><SSSetTransformPosition target="/Thing)", id, R"(" position="1 2 3"/><SSChangeMatColor><colors>
                              <StepMatColorSetup highlightable="/Thing)", id, R"("/></colors></SSChangeMatColor></object>)");
            names += Concat("/Holder", id, "; ");
        }
        // Cuts off the "; " after the last name.
        records += Concat(R"(<StepSetupObjs stepID=")", step, R"(" setupObjs=")", names.substr(0, names.size() - 2), R"("/>)");
    }
    stage.Load(Concat(R"(<scene><object name="Camera" tag="MainCamera"><Camera/></object>)", things, holders,
                      R"(<object name="StepSetupManager"><StepSetupManager><sceneSetup>)", records,
                      "</sceneSetup></StepSetupManager></object></scene>"));
    StepSetupManager* manager = StepSetupManager::Instance();
    bool second = false;
    for (auto _ : state) {
        // Flips before choosing, so the first pass goes to B, and afterwards second tells which
        // step is current.
        manager->DoSelectStep((second = !second) ? "B" : "A");
        stage.Frame();
    }
    // The last object of the current step stands for all: it must be found, placed and coloured.
    // Exactly 50 running renderers show that the other step's objects are off again.
    const SceneObject* shown = FindObject(second ? "ThingB49" : "ThingA49");
    const bool isDone = shown && shown->transform->Position().z == 3 && shown->Get<Renderer>()->OwnMaterial()->GetColor() == Color{0, 0, 1, 1};
    if (!isDone || RunningRenderers().size() != 50) state.SkipWithError("the set-ups don't work");
    state.counters["target"] = 8;
}
BENCHMARK(ChangeStepWith50Setups)->Unit(benchmark::kMillisecond);
