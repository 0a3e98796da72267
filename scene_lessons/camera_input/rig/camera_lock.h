#pragma once
#include "scene_lessons/camera_input/rig/camera_rig.h"

// Keeps a camera rig still while it is enabled, and for two frames more.
class MCALockCamera : public Component {
public:
    Ref<MCam> targetCam;  // none: all rigs

    void OnUpdate() override;
};

// Keeps the camera still while its object is dragged: a thing in the scene, or a panel.
class MCALockWhenDragged : public Component {
public:
    void WasClicked() { Lock(true); }
    void OnDragStart() { Lock(true); }
    void DragEnd() { Lock(false); }
    void MouseUp() { Lock(false); }
    void OnDragEnd() { Lock(false); }

    void OnCreate() override;

private:
    void Lock(bool on);

    Ref<MCALockCamera> locker;
};
