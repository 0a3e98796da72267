#pragma once
#include "scene_lessons/camera_input/rig/camera_rig.h"

// Aims the camera at an even speed, once.
class MCTLookAtTimeLin : public MCTLookAt {
public:
    float time = 0.5f;

    int Priority() const override { return 10; }
    void LookAt(SceneObject* target, MCam* rig) override;
    void LookAt(Vec3 target, MCam* rig) override;
    void Tick(float t);

private:
    Vec3 startPoint{0}, endTargetPos{0};
    Ref<Transform> endTarget;
    Ref<MCam> cam;
};

// Aims the camera and keeps the target in view, wherever either of them goes.
class MCTLookAtTimeRel : public MCTLookAt {
public:
    float time = 0.5f;
    float distortion = 1;        // above 1: begins slowly
    bool interruptable = false;  // by the learner
    Ref<Transform> centre;       // what to look at in place of an object

    int Priority() const override { return 10; }
    void LookAt(SceneObject* target, MCam* rig) override;
    void LookAt(Vec3 target, MCam* rig) override;
    void Tick(float t);

private:
    void Begin(SceneObject* newTarget, Vec3 point, MCam* rig);
    Vec3 Aim() const;

    float startAngle = 0;
    Ref<SceneObject> target;
    Vec3 endTargetPos{0};
    Ref<MCam> cam;
    bool snapping = false;
};
