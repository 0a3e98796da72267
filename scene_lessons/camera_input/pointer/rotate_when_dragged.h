#pragma once
#include "engine/core/component.h"

// Turns its object while it is dragged: as the camera sees it, or about one axis between two angles.
class RotateWhenDragged : public Component {
public:
    float horizontalSensitivity = 0.2f, verticalSensitivity = 0.2f;  // degrees a pixel
    Ref<SceneObject> centerOfRotation;  // none: its own object
    bool globalRayCasting = false;      // of its DragByCollider
    bool restartOnEnable = false;
    bool useCameraAxis = true;
    Vec3 alternativeAxis = kUp;
    bool isLocal = false;               // the axis turns with the object
    float minimumRotation = 0, maximumRotation = 0;  // degrees from where it faces when it is switched on

    void WasDragged(Vec2 motion);

    void OnStart() override;
    void OnEnable() override;

private:
    Vec3 WorldAxis() const { return isLocal ? transform->DirectionToWorld(alternativeAxis) : alternativeAxis; }
    void TurnAboutAxis(Vec3 center, float degrees);
    float Facing() const;

    Quat startRot = kNoRotation;
    Vec3 origDirection = kForward;
    bool initialized = false;
};
