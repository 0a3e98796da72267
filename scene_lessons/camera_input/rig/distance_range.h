#pragma once
#include "scene_lessons/camera_input/rig/camera_rig.h"

// Keeps the camera within a range of distances from its object. Moves to a point glide there around the object.
class MCTControlDistance : public MCTMove {
public:
    float maxDistance = 10, minDistance = 1;
    float moveTime = 1;       // seconds that a glide takes
    float totalMoveTime = 1;  // the higher, the less the wheel moves
    float moveProp = 0.5f;    // how much slower it gets near the object
    bool lookAt = true;
    bool transformScale = true;  // a larger object keeps the camera farther away
    bool normalizeScaleTransforms = true;
    Ref<Transform> center;  // none: the object itself

    float MaxDistRel() const;
    float MinDistRel() const;
    Transform* Pivot() const { return center ? center.Get() : transform; }

    void Selected(MCam* rig) override { cam = rig; }
    void MoveTo(Vec3 position, MCam* rig) override { MoveTo(position, nullptr, rig); }
    void MoveTo(Transform* moveTarget, MCam* rig) override { MoveTo(moveTarget->Position(), moveTarget, rig); }
    void MoveTo(Vec3 position, Transform* moveTarget, MCam* rig);  // follows the target while it glides
    void MoveBy(Vec3 delta, MCam* rig) override;
    void MoveStep(Vec3 startPoint, Vec3 endPoint, MCam* rig, float moveTime) override;
    void CheckDistance(MCam* rig) const;
    void CheckDistance() const { CheckDistance(cam); }
    void Tick(float propTime);

private:
    float ScaleFactor() const;

    static constexpr float lossyScaleMagnitudeReference = 1;
    Vec3 startPoint{0}, endPoint{0};
    Ref<Transform> endTransform;
    Ref<MCam> cam;
    bool snapping = false;
};
