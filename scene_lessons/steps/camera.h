/*
 * Declares a step action that changes a camera on entry and gives it back its former look on exit.
 */
#pragma once
#include <optional>

#include "engine/render/camera.h"
#include "scene_lessons/framework/step_setup.h"

class SSSetCameraProperties : public StepSetupObj {
public:
    Ref<Camera> targetCam;
    bool orthographic = false;
    unsigned cullingMask = ~0u;  // layers it sees
    Color backgroundColor{1, 1, 1, 1};

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override {}

private:
    struct Properties {
        bool orthographic;
        unsigned layers;
        Color background;
    };
    // Filled from the first entry until the exit; empty means there is nothing to restore.
    std::optional<Properties> before;
};
