/*
 * Moves the camera towards or away from a pivot and holds it between a nearest and a farthest
 * distance. MoveTo registers Tick with the rig, and each tick places the camera through MoveStep
 * on a path around the pivot. MoveBy takes single steps instead and ends in CheckDistance, which
 * pulls the camera back into the range.
 */
#include "scene_lessons/camera_input/rig/distance_range.h"

#include <algorithm>
#include <cmath>

#include "foundation/scene/math3d.h"

REGISTER_COMPONENT(MCTControlDistance, FIELD(maxDistance), FIELD(minDistance), FIELD(moveTime), FIELD(totalMoveTime), FIELD(moveProp),
                   FIELD(lookAt), FIELD(transformScale), FIELD(normalizeScaleTransforms), FIELD(center), OVERLOAD(CheckDistance),
                   OPEN_TO_CONTENT);

static constexpr float kArrived = 0.01f;

float MCTControlDistance::ScaleFactor() const {
    // The length of the scale vector, not its mean: a scale of 1 on each axis gives about 1.73,
    // which makes a maxDistance of 10 into 17.3.
    return Length(transform->Scale()) * (normalizeScaleTransforms ? lossyScaleMagnitudeReference : 1);
}

float MCTControlDistance::MaxDistRel() const { return transformScale ? ScaleFactor() * maxDistance : maxDistance; }

// Never so near that the camera cuts the object open.
float MCTControlDistance::MinDistRel() const {
    if (!transformScale) return minDistance;
    const float cut = cam && cam->targetCamera ? cam->targetCamera->nearPlane * 2 : 0;
    return std::max(ScaleFactor() * minDistance, cut);
}

// One that is under way gives up silently: its end would take the camera to the new place at once.
void MCTControlDistance::MoveTo(Vec3 position, Transform* moveTarget, MCam* rig) {
    const MCam::Ticker tick(this, &MCTControlDistance::Tick);
    rig->RemoveIterator(tick, true);
    startPoint = rig->transform->Position();
    endPoint = position;
    endTransform = moveTarget;
    cam = rig;
    snapping = Distance(startPoint, endPoint) < kArrived;
    rig->RegisterIterator(tick, moveTime, 5, false);
}

void MCTControlDistance::Tick(float propTime) {
    if (!cam) return;
    const Vec3 end = endTransform ? endTransform->Position() : endPoint;
    // Once set, this holds until the next MoveTo, so the camera sticks to a target that goes on
    // moving.
    if (Distance(cam->transform->Position(), end) < kArrived) snapping = true;
    MoveStep(startPoint, end, cam, propTime);
}

void MCTControlDistance::MoveStep(Vec3 start, Vec3 end, MCam* rig, float share) {
    const Vec3 place = snapping ? end : Math3d::FindSphereCirclePath(start, end, Pivot()->Position(), MinDistRel(), share);
    rig->transform->SetPosition(place);
    if (lookAt) rig->LookAt(Pivot()->object, false);
}

void MCTControlDistance::MoveBy(Vec3 delta, MCam* rig) {
    const Vec3 inwards = Pivot()->Position() - rig->transform->Position();
    const float distance = Length(inwards);
    const float nearest = MinDistRel(), range = MaxDistRel() - nearest;
    // With a range from 1 to 10, a distance of 3.25 is a quarter of the way, and a moveProp of 0.5
    // makes that about 0.5. The small addend keeps the camera from being stuck at the nearest
    // point, where the result would be 0.
    const float ease = std::pow((distance - nearest) / range + 0.001f, moveProp);
    Vec3 way = delta * (range / totalMoveTime * ease);
    // A step inwards that is longer than the distance would come out behind the pivot. In the
    // example a delta of 1 gives 4.5, which is cut to 2.25 and ends at the nearest point.
    if (Length(way) > distance && Dot(way, inwards) > 0) way = Normalized(way) * std::max(distance - nearest, 0.f);
    // An empty range divides by zero, and a camera nearer than allowed can give the root of a
    // negative number. Such a step is dropped, and CheckDistance still corrects the place.
    if (IsFinite(way)) rig->MoveBy(way, false);
    CheckDistance(rig);
}

void MCTControlDistance::CheckDistance(MCam* rig) const {
    if (!rig) return;
    const Vec3 pivot = Pivot()->Position(), way = rig->transform->Position() - pivot;
    const float distance = Length(way), farthest = MaxDistRel(), nearest = MinDistRel();
    if (distance > farthest) {
        rig->transform->SetPosition(pivot + Normalized(way) * farthest);
    } else if (distance < nearest) {
        rig->transform->SetPosition(pivot + Normalized(way) * nearest);
    }
}
