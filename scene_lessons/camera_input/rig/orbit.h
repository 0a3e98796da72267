#pragma once
#include "scene_lessons/camera_input/rig/camera_rig.h"

// Turning takes the camera around its object, between limits in degrees. -180 and 180 let it go all the way round.
class MCTRotateAround : public MCTRotate {
public:
    bool lookAt = true;
    float scale = 1;
    float maxYAngle = 75, minYAngle = -75;
    float maxXAngle = 180, minXAngle = -180;
    Ref<Transform> center;  // none: the object itself
    float plusAngle = 0, finalAngle = 0;  // the last turn, and where it was to lead

    int Priority() const override { return 9; }
    void Selected(MCam* cam) override { Rotate(Vec3(0), cam, false); }
    void RotateBy(Vec3 delta, MCam* cam) override { Rotate(delta, cam, false); }
    void Rotate(Vec3 delta, MCam* cam, bool snap);  // snap: looks at the object at once

private:
    float AngleOf(Vec3 way) const;
    float AllowedTurn(float angle, float turn) const;
};
