#pragma once
#include "engine/core/component.h"

// A flat thing that always shows its front to the main camera, such as the glow around a star.
class FacesCamera : public Component {
public:
    void OnLateUpdate() override;
};
