/*
 * Tests and combines rectangles, planes and boxes along the axes. Rect leaves out its max edges,
 * so a point on the border of two neighbours belongs to one of them, while Bounds includes all its
 * faces.
 */
#include "engine/math/shapes.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/vector_relational.hpp>

bool Rect::Contains(Vec2 p) const { return p.x >= min.x && p.y >= min.y && p.x < max.x && p.y < max.y; }

Rect Rect::Overlap(const Rect& other) const {
    const Vec2 low = glm::max(min, other.min);
    // The outer max keeps the size from going negative: 0..2 and 5..6 give low 5 and high 2, which
    // is raised to 5.
    return {low, glm::max(low, glm::min(max, other.max))};
}

float Plane::DistanceTo(Vec3 from) const { return Dot(from - point, normal); }

std::optional<float> Plane::Hit(const Ray& ray) const {
    const float slope = Dot(ray.direction, normal);
    if (std::abs(slope) < 1e-7f) return {};
    const float distance = -DistanceTo(ray.origin) / slope;
    return distance > 0 ? std::optional(distance) : std::nullopt;
}

bool Bounds::Contains(Vec3 p) const {
    return glm::all(glm::greaterThanEqual(p, min)) && glm::all(glm::lessThanEqual(p, max));
}

Vec3 Bounds::ClosestPoint(Vec3 to) const { return glm::clamp(to, min, max); }

void Bounds::Include(Vec3 p) {
    min = glm::min(min, p);
    max = glm::max(max, p);
}

void Bounds::Include(const Bounds& other) {
    Include(other.min);
    Include(other.max);
}

Bounds Bounds::Transformed(const Mat4& m) const {
    const Vec3 center = TransformPoint(m, Center()), half = Size() * 0.5f;
    // Each column is where an axis ends up; absolute values add their reaches whatever the signs.
    // A half size of 1 by 1 turned 45 degrees about z reaches 1.41 in x and y.
    const Vec3 reach = glm::abs(Vec3(m[0])) * half.x + glm::abs(Vec3(m[1])) * half.y + glm::abs(Vec3(m[2])) * half.z;
    return {center - reach, center + reach};
}
