#pragma once
#include "scene_lessons/camera_input/pointer/drag_along_plane.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"

// Keeps its object as far from the camera as it was while it is dragged.
class Exp_DragInFrontOfCamera : public DragObjectAlongPlane {
public:
    Ref<Camera> targetCamera;  // none: the main camera

    void CheckPlane() override;
    void OnStart() override;
};

// Holds its object right before the camera while it is dragged, and puts it back afterwards.
class DragInFrontOfCamera : public Component {
public:
    Ref<Collider> targetCollider;  // none: the one beside it
    Ref<Camera> targetCamera;      // none: the main camera
    float cameraDistance = 2;
    bool resize = true;   // it looks as large as before
    int changeLayer = 0;  // 1 to 31: the layer below that number, meanwhile

    void DragStart();
    void Drag();
    void DragEnd();

    void OnStart() override;
    void OnDisable() override { DragEnd(); }

private:
    bool ChangesLayer() const { return changeLayer >= 1 && changeLayer <= 31; }

    Vec3 startPos{0};
    float toResize = 1;
    int oldLayer = 0;
    bool isHeld = false;
};
