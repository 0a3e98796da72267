#pragma once
#include "engine/render/camera.h"

// A flat thing that always shows its front to the main camera, upright for who looks: signs, panels, the glow around a
// star.
class FacesCamera : public Component {
public:
    static void Turn(Transform& thing, const Camera& camera);
    void OnLateUpdate() override;
};
