/*
 * Moves objects along a line, either under the pointer or by themselves. A click or drag is turned
 * into a point on a plane that contains the line, and that point is projected onto the line and
 * held between the two ends. The base class does this work, and the two classes derived from it
 * differ in how they lay the plane. DragObjectAlongAxis can also travel to a given share of the
 * way in a routine, which a grab breaks off.
 */
#include "scene_lessons/camera_input/pointer/drag_along_axis.h"

#include "foundation/scene/math3d.h"
#include "scene_lessons/camera_input/pointer/drag_by_collider.h"

REGISTER_COMPONENT(DragAlongLine, FIELD(targetAxis), FIELD(localPosition), FIELD(min), FIELD(max), FIELD(cam), METHOD(WasClicked),
                   METHOD(WasDraggedAbs));
REGISTER_COMPONENT(DragObjectAlongAxis, BASE(DragAlongLine), FIELD(moveAloneTimeScale), FIELD(timeToWaitBeforeMoveAlone),
                   METHOD(MoveToImmediatly), METHOD(MoveTowards), METHOD(SetMoveAloneTimeScale), METHOD(SetWaitBeforeMoveAloneTime),
                   METHOD(MoveAlongAlone), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DragObjectBetweenObjects, BASE(DragAlongLine), OPEN_TO_CONTENT);

void DragAlongLine::Init() {
    // Clicks and moves call this too, as they may arrive before OnStart. It must take effect once
    // only: the ends are measured from where the object stands now, and would wander with it
    // otherwise.
    if (std::exchange(initialized, true)) return;
    object->GetOrAdd<DragByCollider>();
    if (!cam) cam = Camera::Main();
    axis = Normalized(targetAxis);
    // The result isn't normalized again, so min and max grow with the object: at scale 2 a max of
    // 3 lies 6 units away.
    if (localPosition) axis = transform->VectorToWorld(axis);
    minPos = transform->Position() + min * axis;
    maxPos = transform->Position() + max * axis;
    // Lays the plane at once, so that a click right after this already has one to hit.
    OnUpdate();
}

void DragAlongLine::OnUpdate() {
    if (!cam) return;
    const Vec3 place = cam->transform->Position();
    if (lastCamPos && Near(place, *lastCamPos)) return;
    lastCamPos = place;
    SetPlane();
}

std::optional<Vec3> DragAlongLine::PointOnPlane(Vec2 point) const {
    if (!cam) return {};
    const Ray ray = cam->ScreenRay(point);
    const auto distance = plane.Hit(ray);
    return distance ? std::optional(ray.At(*distance)) : std::nullopt;
}

Vec3 DragAlongLine::GetClickOnPlane(Vec2 point) const { return PointOnPlane(point).value_or(Vec3(0)); }

void DragAlongLine::WasClicked(Vec2 point) {
    Init();
    Grabbed();
    const Vec3 place = transform->Position();
    // If the pointer misses the plane the pivot is zero, as if the object had been grabbed at its
    // own position.
    pivot = PointOnPlane(point).value_or(place) - place;
}

void DragAlongLine::WasDraggedAbs(const PosDelta& drag) {
    Grabbed();
    const auto point = PointOnPlane(drag.pos);
    if (!point) return;  // beyond the horizon
    const Vec3 place = transform->Position();
    // Taking off the pivot keeps the object from jumping to the pointer. On the x axis, with the
    // object at 2 and grabbed at 2.5, a pointer at 4.5 moves it to 4.
    transform->SetPosition(Math3d::ProjectQintoAB(*point - pivot, place, place + axis));
    ClampPosition();
}

void DragAlongLine::ClampPosition() {
    if (!IsBounded()) return;
    const Vec3 place = transform->Position();
    const float toMax = Distance(place, maxPos), toMin = Distance(place, minPos), length = Distance(minPos, maxPos);
    // Between the ends both distances are shorter than the whole length. With ends at 0 and 10, a
    // place at 12 is 12 from the minimum and 2 from the maximum, so it goes back to 10.
    if (toMax < length && toMin < length) return;
    transform->SetPosition(toMax > toMin ? minPos : maxPos);
}

// ---- the two of them ----

void DragObjectAlongAxis::SetPlane() {
    const Vec3 place = transform->Position(), eye = cam->transform->Position();
    // The point of the line nearest to the eye is the same wherever the object stands on it, so
    // the plane needs renewing only when the camera moves.
    const Vec3 nearest = Math3d::ProjectQintoAB(eye, place, place + axis);
    plane = {nearest, Normalized(eye - nearest)};
}

void DragObjectBetweenObjects::SetPlane() {
    const Vec3 eye = cam->transform->Position(), along = Normalized(axis);
    // Without its share along the axis the normal is at right angles to the line, which therefore
    // lies in the plane. The axis has to have length 1 for this, and scaling may have changed it.
    plane = {transform->Position(), Normalized(eye - along * Dot(eye, along))};
}

void DragObjectAlongAxis::Grabbed() {
    if (std::exchange(movesAlone, false)) StopRoutine("MoveAlongAlone");
}

void DragObjectAlongAxis::MoveToImmediatly(float proportion) {
    Init();
    if (IsBounded()) transform->SetPosition(PlaceAt(proportion));
}

void DragObjectAlongAxis::MoveTowards(float proportion) {
    Init();
    if (!IsBounded()) return;
    // Stops a journey that is still under way, so that two routines don't pull at the object.
    Grabbed();
    if (!object->IsActive()) return MoveToImmediatly(proportion);
    currentMoveTargetInit = transform->Position();
    currentMoveTargetPos = PlaceAt(proportion);
    movesAlone = true;
    StartRoutine("MoveAlongAlone");
}

Routine DragObjectAlongAxis::MoveAlongAlone() {
    co_await Seconds(timeToWaitBeforeMoveAlone);
    for (float share = 0; share < 1;) {
        co_await NextFrame();
        // The scale is read in each frame, so a change takes effect on the way. At 0.5 the journey
        // takes two seconds, whatever its length.
        share += FrameTime() * moveAloneTimeScale;
        transform->SetPosition(Blend(currentMoveTargetInit, currentMoveTargetPos, share));
    }
    movesAlone = false;
}

// Who is hidden on the way has arrived when it is seen again.
void DragObjectAlongAxis::OnDisable() {
    // Switching off just the component while its object stays active doesn't move it to the
    // target.
    if (!object->IsActive() && std::exchange(movesAlone, false)) transform->SetPosition(currentMoveTargetPos);
}
