#pragma once
#include "scene_lessons/camera_input/rig/camera_rig.h"

// The camera looks at the object through an anchor for a while.
class MCTLookThrough : public MCTargetBehaviour {
public:
    Ref<Transform> anchorTarget;
    float totalTime = 0;
    bool unselectOnEnd = true;
    bool interruptable = false;  // by the learner

    int Priority() const override { return 3; }
    void Selected(MCam* rig) override;
    void Tick(float t);

private:
    Ref<MCam> cam;
};

// The camera goes along with an object that moves.
class MCTFollowMovingObj : public MCTargetBehaviour {
public:
    bool interruptable = false;

    int Priority() const override { return 1; }
    void Selected(MCam* rig) override;
    void Unselected(MCam* rig) override;
    void Tick(float t);

private:
    Ref<Transform> camTransform;
    Vec3 currPos{0};
};
