#pragma once
#include "scene_lessons/camera_input/rig/camera_rig.h"

// Keeps a camera rig still while it is enabled, and for two frames more.
class MCALockCamera : public Component {
public:
    Ref<MCam> targetCam;  // none: all rigs

    void OnUpdate() override;
};
