#pragma once
#include "engine/ui/rect_transform.h"
#include "foundation/scene/facing.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

// Where on the screen a camera rig shows its picture, and a second one with it. All in shares of the screen.
class MCSViewPort : public Component {
public:
    Ref<MCam> targetCam;  // none: the one beside it
    Ref<MCam> subCamera;

    void SetProp(Vec2 size, Vec2 position);
    void OnStart() override;
};

// Keeps the scene to the part of the screen that the side panel leaves free.
class MCamViewportControl : public Component {
public:
    Ref<MCSViewPort> targetCamera;           // none: that of the first rig
    std::vector<Ref<RectTransform>> panels;  // what the camera looks at stays above those that are wide

    void OnStart() override;
    void OnLateUpdate() override;

private:
    float HeightOfPanels() const;  // from the lowest edge to the highest one, as a share of the screen

    float lastProp = 0, lift = 0;
    bool wasVertical = false;
};

// Turns its object towards a camera rig.
class LookAtMCam : public LookAtTarget {
public:
    std::string camId;  // empty, or nobody's: the first rig

    void OnCreate() override;
};
