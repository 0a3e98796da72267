#pragma once
#include <vector>

#include "scene_lessons/framework/step_setup.h"

// Step actions name things of their scene, and any of these may have gone since.
template <class T, class Action>
void ForEachPresent(const std::vector<Ref<T>>& list, Action action) {
    for (const auto& each : std::vector(list)) {
        if (each) action(*each);
    }
}

// All actions on other objects, which an action of the step runs in its place.
inline void ForEachAction(const std::vector<Ref<SceneObject>>& holders, void (StepSetupObj::*operation)()) {
    ForEachPresent(holders, [&](SceneObject& holder) {
        for (StepSetupObj* action : holder.GetAll<StepSetupObj>()) (action->*operation)();
    });
}
