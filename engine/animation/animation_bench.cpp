/*
 * Times Animator::Evaluate alone: clip, controller and models are built before the measured loop,
 * which calls the animators directly instead of running frames.
 */
#include <benchmark/benchmark.h>

#include "engine/animation/animator.h"
#include "engine/core/world.h"

// A hundred models with thirty moving parts each, between two poses that fade into each other.
static void MoveManyModels(benchmark::State& state) {
    ResetWorld();
    const auto clip = std::make_shared<AnimationClip>();
    clip->wrap = WrapMode::Loop;
    for (int i = 0; i < 30; ++i) {
        // These names must match the children created below, as curves find what they move by
        // name.
        const std::string object = Concat("Part", i);
        clip->curves.push_back({object, "Transform.rotation", "0: 0 0 0; 1: 0 90 0; 2: 0 180 0"});
        clip->curves.push_back({object, "Transform.position", "0: 0 0 0; 1: 0 1 0; 2: 0 0 0"});
    }
    // Reads the key texts into numbers and sets the length to the last key, 2 seconds.
    clip->Prepare([](const std::string&) {});
    const auto controller = std::make_shared<AnimatorController>();
    controller->layers = {{.name = "Base", .states = {{.name = "A", .clip = clip}, {.name = "B", .clip = clip}}}};
    controller->Prepare([](const std::string&) {});
    std::vector<Animator*> animators;
    for (int i = 0; i < 100; ++i) {
        SceneObject* model = SceneObject::Create("Model");
        for (int part = 0; part < 30; ++part) SceneObject::Create(Concat("Part", part), model);
        animators.push_back(model->Add<Animator>());
        animators.back()->controller = controller;
        // Steps of 0.016 seconds don't use up so long a fade, so both states are advanced and
        // mixed in every pass.
        animators.back()->CrossFade("B", 1e6f);
    }
    for (auto _ : state) {
        for (Animator* animator : animators) animator->Evaluate(0.016f);
    }
    state.counters["target"] = 2;
    ResetWorld();
}
BENCHMARK(MoveManyModels)->Unit(benchmark::kMillisecond);
