#pragma once
#include "engine/core/component.h"

// Turns its object's front to the camera.
class AlwaysFaceCamera : public Component {
public:
    Ref<Transform> mainCamera;  // none: the scene's
    bool lockY = false;         // turns about its own upper direction only
    Vec3 offsets{0};            // degrees added afterwards

    void OnStart() override;
    void OnLateUpdate() override;

private:
    Quat Aimed(const Quat& from) const;

    Quat back = kNoRotation;  // takes the offsets away again
};
