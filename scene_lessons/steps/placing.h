#pragma once
#include "engine/math/rotation.h"
#include "scene_lessons/framework/step_setup.h"

// A copy of a template that is there as long as its step is shown.
class SSInstantiate : public StepSetupObj {
public:
    Ref<SceneObject> PrefabToInstantiate;
    Ref<Transform> targetParent;
    Ref<SceneObject> prefab;  // the copy

    void EnterStep() override;
    void ExitStep() override;
};

class SSSetTransformPosition : public StepSetupObj {
public:
    Ref<Transform> target;
    Vec3 position{0};
    Quat rotation = kNoRotation;
    bool local = true;
    bool fixate = false;  // again and again, whatever else moves it

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }
    void FixLocalRotation();
    void FixGlobalRotation();
};
