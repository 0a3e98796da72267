#pragma once
#include "engine/core/component.h"

class MCam;

// On an object that camera rigs can select: says how a rig treats it. The rig asks those with a lower priority first.
class MCTargetBehaviour : public Component {
public:
    virtual int Priority() const { return 5; }
    virtual void Selected(MCam* /*cam*/) {}
    virtual void Unselected(MCam* /*cam*/) {}
};

// Moves the rig in its place while the object is selected.
class MCTMove : public MCTargetBehaviour {
public:
    virtual void MoveTo(Vec3 position, MCam* cam) = 0;
    virtual void MoveTo(Transform* moveTarget, MCam* cam) { MoveTo(moveTarget->Position(), cam); }
    virtual void MoveBy(Vec3 delta, MCam* cam) = 0;
    virtual void MoveStep(Vec3 startPoint, Vec3 endPoint, MCam* cam, float moveTime) = 0;
};

// Turns it.
class MCTRotate : public MCTargetBehaviour {
public:
    virtual void RotateBy(Vec3 delta, MCam* cam) = 0;  // degrees: x to the side, y up
};

// Aims it.
class MCTLookAt : public MCTargetBehaviour {
public:
    virtual void LookAt(SceneObject* target, MCam* cam) = 0;
    virtual void LookAt(Vec3 target, MCam* cam) = 0;
};
