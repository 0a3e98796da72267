#include "scene_lessons/camera_input/pointer/collider_aux.h"

// A ray that starts inside doesn't meet the collider: from a point inside to one outside there is one hit only.
ColliderAux::ConvexCollision ColliderAux::ColisionPoints(Collider& collider, Vec3 first, Vec3 second) {
    const Vec3 way = Normalized(second - first);
    const float length = Distance(first, second);
    const auto there = collider.Cast({first, way}, length), back = collider.Cast({second, -way}, length);
    return {there ? there->point : Vec3(0), there.has_value(), back ? back->point : Vec3(0), back.has_value()};
}

ColliderAux::ConvexCollision ColliderAux::ColisionPoints(Collider& collider, const SceneObject& first, const SceneObject& second) {
    return ColisionPoints(collider, first.transform->Position(), second.transform->Position());
}

bool ColliderAux::IsInside(Collider& collider, const SceneObject& target) {
    const Vec3 middle = collider.transform->Position();
    const Vec3 outside = middle + (collider.WorldBounds().max - middle) * 1.1f;
    return ColisionPoints(collider, target.transform->Position(), outside).Inside();
}
