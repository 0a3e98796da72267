#pragma once
#include <string>
#include <vector>

#include "engine/core/component.h"

// Turns its object towards another one, and tells others each frame that it has.
class LookAtTarget : public Component {
public:
    Ref<SceneObject> target;
    float speed = 8;  // 0 or less: at once
    std::vector<Ref<SceneObject>> toUpdate;
    std::string updateMessage = "DoUpdate";

    void OnLateUpdate() override;
};

// The same, always at once and with an own upper side.
class LookAtTargetInEditor : public Component {
public:
    Ref<SceneObject> target;
    Vec3 cameraUp = kUp;

    void OnUpdate() override;
};

// Puts a copy of its object under each of some others.
class ReplicateToTargets : public Component {
public:
    std::vector<Ref<SceneObject>> targets;
    bool lookToAPoint = false;
    Ref<SceneObject> lookTarget;

    void Replicate();
};
