#pragma once
#include "scene_lessons/camera_input/pointer/drag_along_plane.h"

// Turns a boat to where it is going.
class BoatDraggerDirectionHandler : public Component {
public:
    Ref<Transform> movable;

    void OnUpdate() override;
    void OnDisable() override;

private:
    std::optional<Vec3> lastPos;
};

// Keeps its object on a plane that faces the camera while it is dragged. It stops at its limits.
class DragObjectAlongCameraView : public DragObjectAlongPlane {
public:
    DragObjectAlongCameraView() { truncate = false; }
    void CheckPlane() override;
};
