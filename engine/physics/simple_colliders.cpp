/*
 * Gives boxes, spheres and capsules their settings, ray hits, closest points and Bullet shapes.
 * Place turns the settings and the transform into world data, a matrix with its inverse for boxes,
 * two line ends and a reach for round ones, and Hit and Closest read only that. So Place has to
 * run after every change before they are asked, which is why the setters call MarkChanged.
 * MakeShape uses the settings and the given scale instead, since Bullet gets position and rotation
 * separately.
 */
#include "engine/physics/simple_colliders.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCompoundShape.h>
#include <BulletCollision/CollisionShapes/btMultiSphereShape.h>

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

REGISTER_COMPONENT(BoxCollider, BASE(Collider), PROPERTY(center, Center, SetCenter), PROPERTY(size, Size, SetSize),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(RoundCollider, BASE(Collider), PROPERTY(center, Center, SetCenter),
                   PROPERTY(radius, Radius, SetRadius), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SphereCollider, BASE(RoundCollider), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CapsuleCollider, BASE(RoundCollider), PROPERTY(height, Height, SetHeight),
                   PROPERTY(direction, Direction, SetDirection), OPEN_TO_CONTENT);

// ---- boxes ----

void BoxCollider::SetCenter(Vec3 center) {
    // A NaN would spread into the matrices and bounds, and an equal value isn't worth a new
    // placement.
    if (!IsFinite(center) || center == center_) return;
    center_ = center;
    MarkChanged();
}

void BoxCollider::SetSize(Vec3 size) {
    if (!IsFinite(size) || size == size_) return;
    size_ = size;
    MarkChanged();
}

Bounds BoxCollider::Place() {
    const Vec3 half = glm::max(glm::abs(size_) * 0.5f, Vec3(1e-6f));  // a flat box can be hit, too
    // Maps the cube from -1 to 1 onto the box, so Hit can compare with 1 whatever the size. A size
    // of 4 gives a half of 2.
    matrix_ = glm::scale(glm::translate(transform->Matrix(), center_), half);
    inverse_ = glm::determinant(matrix_) != 0 ? glm::inverse(matrix_) : Mat4(0);
    return Bounds{Vec3(-1), Vec3(1)}.Transformed(matrix_);
}

// Finds where the ray enters and leaves the space between each pair of opposite sides; it hits if
// the last entry comes before the first exit. For a box of size 1 at z = 10 and a ray from the
// origin along +z, from is -20 and way 2, so it enters at 19 / 2 = 9.5 and leaves at 10.5.
bool BoxCollider::Hit(const Ray& ray, float length, SurfaceHit& hit) {
    const Vec3 from(inverse_ * Vec4(ray.origin, 1)), way(inverse_ * Vec4(ray.direction, 0));
    float enter = -kEndless, leave = kEndless;
    int side = -1;
    for (int i = 0; i < 3; ++i) {
        // Parallel to these two sides, the ray is between them all along or never. This also
        // avoids dividing by 0.
        if (way[i] == 0) {
            if (std::abs(from[i]) > 1) return false;
            continue;
        }
        const float first = ((way[i] > 0 ? -1.0f : 1.0f) - from[i]) / way[i];
        if (first > enter) {
            enter = first;
            side = i;
        }
        leave = std::min(leave, ((way[i] > 0 ? 1.0f : -1.0f) - from[i]) / way[i]);
    }
    // A negative entry means the ray starts inside or the box is behind it, and both count as a
    // miss. side stays -1 when the direction is 0, as with the zero inverse of a flattened object.
    if (side < 0 || enter > leave || enter < 0 || enter > length) return false;
    Vec3 normal(0);
    normal[side] = way[side] > 0 ? -1.0f : 1.0f;
    hit = {enter, Normalized(Vec3(glm::transpose(inverse_) * Vec4(normal, 0)))};
    return true;
}

Vec3 BoxCollider::Closest(Vec3 to) {
    const Vec3 middle(matrix_[3]);
    Vec3 result = middle, way = to - middle;
    for (int i = 0; i < 3; ++i) {  // along each of its edges, as far as it reaches
        const float half = Length(Vec3(matrix_[i]));
        const Vec3 axis = half > 0 ? Vec3(matrix_[i]) / half : Vec3(0);
        result += axis * Clamp(Dot(way, axis), -half, half);
    }
    // Rounding would make a point inside differ slightly from itself. Returning it unchanged lets
    // callers compare for equality.
    return Near(result, to) ? to : result;
}

// Bullet's shapes sit in the middle of their object: one that doesn't is moved within a compound.
static std::shared_ptr<btCollisionShape> Moved(std::shared_ptr<btCollisionShape> shape, Vec3 center) {
    if (center == Vec3(0)) return shape;
    // A compound doesn't own its children, so the holder keeps the inner shape alive as long as
    // itself.
    struct Holder : btCompoundShape {
        std::shared_ptr<btCollisionShape> inner;
    };
    auto holder = std::make_shared<Holder>();
    btTransform place;
    place.setIdentity();
    place.setOrigin({center.x, center.y, center.z});
    holder->addChildShape(place, shape.get());
    holder->inner = std::move(shape);
    return holder;
}

std::shared_ptr<btCollisionShape> BoxCollider::MakeShape(Vec3 scale) {
    const Vec3 half = glm::max(glm::abs(size_) * scale * 0.5f, Vec3(1e-4f));
    auto shape = std::make_shared<btBoxShape>(btVector3(half.x, half.y, half.z));
    return Moved(std::move(shape), center_ * scale);
}

// ---- round ones ----

void RoundCollider::SetCenter(Vec3 center) {
    if (!IsFinite(center) || center == center_) return;
    center_ = center;
    MarkChanged();
}

void RoundCollider::SetRadius(float radius) {
    if (!IsFinite(radius) || radius == radius_) return;
    radius_ = radius;
    MarkChanged();
}

// Round shapes stay round under uneven scale by following the largest axis: radius 0.5 at scale
// (1, 3, 2) reaches 1.5.
static float Largest(Vec3 scale) {
    return std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
}

Bounds RoundCollider::Place() {
    const Vec3 half = HalfLine(std::abs(radius_));
    from_ = transform->ToWorld(center_ - half);
    to_ = transform->ToWorld(center_ + half);
    reach_ = std::abs(radius_) * Largest(transform->Scale());
    return {glm::min(from_, to_) - reach_, glm::max(from_, to_) + reach_};
}

// Goes to the nearest point of the line between the ends, then outwards by reach_ at most. With a
// line from (0, 0, 0) to (0, 2, 0), reach 0.5 and the point (3, 1, 0), middle is (0, 1, 0) and the
// result (0.5, 1, 0). Points within come back unchanged, which Hit tests by equality and which
// also keeps a distance of 0 from being divided by.
Vec3 RoundCollider::Closest(Vec3 to) {
    const Vec3 line = to_ - from_;
    const float square = Dot(line, line);
    const Vec3 middle = from_ + line * (square > 0 ? Clamp01(Dot(to - from_, line) / square) : 0);
    const Vec3 away = to - middle;
    const float distance = Length(away);
    return distance <= reach_ ? to : middle + away * (reach_ / distance);
}

bool RoundCollider::Hit(const Ray& ray, float length, SurfaceHit& hit) {
    if (Closest(ray.origin) == ray.origin) return false;
    float nearest = kEndless;
    Vec3 middle(0);
    // Returns the nearer solution, or -1 if there is none or a is 0, as for a ray parallel to the
    // line. Callers skip negative values.
    const auto enter = [&](float a, float halfB, float c) {  // a t^2 + 2 halfB t + c = 0
        const float root = halfB * halfB - a * c;
        return a > 0 && root >= 0 ? (-halfB - std::sqrt(root)) / a : -1;
    };
    for (const Vec3& end : {from_, to_}) {
        const Vec3 away = ray.origin - end;
        // The 1 stands for the squared direction, so the ray's direction must have length 1.
        const float at = enter(1, Dot(away, ray.direction), Dot(away, away) - reach_ * reach_);
        if (at < 0 || at >= nearest) continue;
        nearest = at;
        middle = end;
    }
    const Vec3 line = to_ - from_;
    if (const float square = Dot(line, line); square > 0) {  // the side between the ends
        const Vec3 away = ray.origin - from_;
        const float slope = Dot(ray.direction, line) / square, start = Dot(away, line) / square;
        // Without their parts along the line, direction and offset leave a plain circle to test.
        // share tells where along the line the hit lies; beyond 0 to 1 only the ends count.
        const Vec3 way = ray.direction - line * slope, off = away - line * start;
        const float at = enter(Dot(way, way), Dot(way, off), Dot(off, off) - reach_ * reach_),
                    share = start + at * slope;
        if (at >= 0 && at < nearest && share >= 0 && share <= 1) {
            nearest = at;
            middle = from_ + line * share;
        }
    }
    // The second test is needed when length is kEndless itself, as nearest is then not greater.
    if (nearest > length || nearest == kEndless) return false;
    hit = {nearest, Normalized(ray.At(nearest) - middle)};
    return true;
}

static std::shared_ptr<btCollisionShape> Round(Vec3 half, float radius, Vec3 scale, Vec3 center) {
    half *= scale;
    const btVector3 ends[] = {{-half.x, -half.y, -half.z}, {half.x, half.y, half.z}};
    // The smallest reach keeps a radius of 0 from giving Bullet a shape without volume.
    const btScalar reach = std::max(std::abs(radius) * Largest(scale), 1e-4f), radii[] = {reach, reach};
    return Moved(std::make_shared<btMultiSphereShape>(ends, radii, half == Vec3(0) ? 1 : 2), center * scale);
}

std::shared_ptr<btCollisionShape> SphereCollider::MakeShape(Vec3 scale) {
    return Round(Vec3(0), radius_, scale, center_);
}

void CapsuleCollider::SetHeight(float height) {
    if (!IsFinite(height) || height == height_) return;
    height_ = height;
    MarkChanged();
}

void CapsuleCollider::SetDirection(Axis direction) {
    if (direction == direction_) return;
    direction_ = direction;
    MarkChanged();
}

// The height includes the round ends: height 2 and radius 0.5 leave ends 0.5 from the centre. If
// the radius is half the height or more, the line shrinks to a point and the capsule is a sphere.
Vec3 CapsuleCollider::HalfLine(float radius) const {
    Vec3 half(0);
    half[int(direction_)] = std::max(height_ * 0.5f - radius, 0.0f);
    return half;
}

std::shared_ptr<btCollisionShape> CapsuleCollider::MakeShape(Vec3 scale) {
    return Round(HalfLine(std::abs(radius_)), radius_, scale, center_);
}
