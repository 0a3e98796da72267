#pragma once
#include "scene_lessons/camera_input/rig/camera_rig.h"

// Beside a camera rig: hands what the learner does with mouse and fingers to it as commands.
class MCSelfInput : public Component {
public:
    Ref<MCam> targetCamera;  // none: the one beside it
    float scale = 1;

    void OnCreate() override;
};

class MCSMouseDragRotate : public MCSelfInput {
public:
    int targetButton = 0;
    bool invertX = false, invertY = true;
    bool ignoreStatic = true;  // a pointer that rests interrupts nothing

    void OnDrag();
    void OnStart() override;
    void OnUpdate() override;

private:
    int timeout = 0;  // frames that the last drag still counts
};

// Moves the camera in its own plane.
class MCSMouseDragMove : public MCSelfInput {
public:
    int targetButton = 0;

    void OnDrag();
    void OnStart() override;
};

// Wheel and pinching take the camera forth and back.
class MCSMouseWheelMove : public MCSelfInput {
public:
    bool invertAxis = false;

    void OnSlider();
    void OnStart() override;
    void OnUpdate() override;

private:
    void MoveForward(float share);
};

// The wheel changes the field of view.
class MCSMouseWheelZoom : public MCSelfInput {
public:
    bool invertAxis = false;

    void OnWheel();
    void OnStart() override;
};

class MCSMouseDragUnselect : public MCSelfInput {
public:
    int targetButton = 0;

    void OnDrag();
    void OnStart() override;
};
