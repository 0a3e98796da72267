#pragma once
#include "scene_lessons/camera_input/rig/camera_rig.h"

// Its object is selected as soon as it is there, and left when it goes.
class MCAAutoSelect : public Component {
public:
    std::string targetCam;  // the rig's id; empty: the first one
    bool onEnable = true;   // off: at its first frame only
    bool onDisable = true;
    bool lookAt = false;
    Ref<Transform> snapTo;  // where the camera starts
    int numberOfFramesToKeepSnapping = 1;

    void Select();
    void UnSelect();

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    Routine SnapCameraInPlace();

    RoutineHandle snapping;
};

// For trying out: a click on its object takes the camera to a viewpoint.
class MCAMoveToTransformTest : public Component {
public:
    std::string targetCam;
    Ref<Transform> targetTransform;

    void SingleClick(Vec2 position);
};
