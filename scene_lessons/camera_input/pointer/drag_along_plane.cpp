/*
 * Moves the object by casting the pointer's ray at a plane. Initialize makes sure that a
 * DragByCollider is there; its WasClicked message renews the plane and notes the offset of the
 * grabbed point, and its WasDraggedAbs messages then place the object by that offset. Each new
 * place passes the limits first and the modifier second, so the modifier can lead out of the
 * limits.
 */
#include "scene_lessons/camera_input/pointer/drag_along_plane.h"

#include "engine/render/camera.h"
#include "scene_lessons/camera_input/pointer/drag_by_collider.h"

REGISTER_COMPONENT(DragObjectAlongPlane, FIELD(planeOrigin), FIELD(planeNormal), FIELD(useLocalSpace), FIELD(limitBounds), FIELD(truncate),
                   FIELD(resetPositionOnStart), FIELD(sendMessage), METHOD_NAME(message), FIELD(messageTargets), METHOD(WasClicked),
                   METHOD(WasDraggedAbs), OPEN_TO_CONTENT);

void DragObjectAlongPlane::Initialize() {
    object->GetOrAdd<DragByCollider>();
    if (!useLocalSpace && Near(planeOrigin, Vec3(0))) planeOrigin = transform->Position();
    RecalculatePlane();
}

void DragObjectAlongPlane::RecalculatePlane() {
    dist = Vec3(0);
    plane = useLocalSpace ? Plane{transform->ToWorld(planeOrigin), Normalized(transform->VectorToWorld(planeNormal))}
                          : Plane{planeOrigin, Normalized(planeNormal)};
}

static std::optional<Vec3> PointOn(const Plane& plane, Vec2 pixel) {
    const Camera* camera = Camera::Main();
    if (!camera) return {};
    const Ray ray = camera->ScreenRay(pixel);
    const auto distance = plane.Hit(ray);
    return distance ? std::optional(ray.At(*distance)) : std::nullopt;
}

void DragObjectAlongPlane::WasClicked(Vec2 point) {
    CheckPlane();
    const auto hit = PointOn(plane, point);
    // Grabbed at x 0.2 while the object stands at 0, dist is 0.2, and a later hit at 0.7 puts the
    // object at 0.5. A ray that misses the plane leaves no offset.
    dist = hit && !resetPositionOnStart ? *hit - transform->Position() : Vec3(0);
}

void DragObjectAlongPlane::WasDraggedAbs(const PosDelta& drag) {
    if (const auto hit = PointOn(plane, drag.pos)) {
        Vec3 place = Limited(*hit - dist, transform->Position());
        if (modifier.owner && modifier.change) place = modifier.change(place);
        transform->SetPosition(place);
    }
    if (sendMessage) Tell();
}

Vec3 DragObjectAlongPlane::Limited(Vec3 place, Vec3 former) const {
    if (!limitBounds) return place;
    const Bounds bounds = limitBounds->WorldBounds();
    if (bounds.Contains(place)) return place;
    return truncate ? bounds.ClosestPoint(place) : former;
}

void DragObjectAlongPlane::Tell() {
    if (messageTargets.empty()) object->SendMessage(message);
    // Walks a copy, as a receiver may change messageTargets while it handles the message.
    for (const auto& target : std::vector(messageTargets)) {
        if (target) target->SendMessage(message);
    }
}
