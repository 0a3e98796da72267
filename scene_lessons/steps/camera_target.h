#pragma once
#include <string>

#include "scene_lessons/framework/step_setup.h"

// Lets the camera select an object of the scene, which it then looks at and turns around.
class SSSetCameraTarget : public StepSetupObj {
public:
    Ref<SceneObject> target;
    std::string targetCam;   // id of the rig; empty: the first one
    Ref<Transform> snapTo;   // where the camera begins; without it and `centre` the target's own viewpoint
    Ref<SceneObject> centre;
    bool instantMove = false;
    bool snapEvenIfAlreadySelected = true;

    void ReadObject();

    void EnterStep() override;
    void ExitStep() override {}
    void RefreshStep() override { EnterStep(); }
};
