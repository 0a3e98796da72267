/*
 * Keeps a collider's place in the world and renews it only when it is asked for and something has
 * changed. The queries call Refresh first and then the shape's own methods, which rely on Place
 * having run.
 */
#include "engine/physics/collider.h"

#include "engine/physics/collider_tree.h"

REGISTER_COMPONENT(Collider, FIELD(isTrigger), OPEN_TO_CONTENT);

void Collider::OnEnable() {
    TheColliders().Add(this);
}
void Collider::OnDisable() {
    TheColliders().Remove(this);
}

void Collider::MarkChanged() {
    // Both are needed: this one has the collider placed again, the other makes the tree look even
    // if no transform moved.
    changed_ = true;
    TheColliders().MarkChanged();
}

bool Collider::Refresh() {
    if (!changed_ && transform->Changes() == moves_) return false;
    bounds_ = Place();
    shapeScale_ = glm::abs(transform->Scale());
    transform->Matrix();  // read it, or the next move isn't counted
    moves_ = transform->Changes();
    changed_ = false;
    ++version_;
    return true;
}

const Bounds& Collider::WorldBounds() {
    Refresh();
    return bounds_;
}

Vec3 Collider::ClosestPoint(Vec3 to) {
    Refresh();
    return Closest(to);
}

bool Collider::Contains(Vec3 point) {
    Refresh();
    // The closest point equals the point itself when that is inside; the box spares most of the
    // work.
    return bounds_.Contains(point) && Near(Closest(point), point);
}

std::optional<RayHit> Collider::Cast(const Ray& ray, float length) {
    if (!IsRunning()) return {};
    Refresh();
    SurfaceHit hit;
    if (!Hit(ray, length, hit)) return {};
    return RayHit{this, ray.At(hit.distance), hit.normal, hit.distance};
}
