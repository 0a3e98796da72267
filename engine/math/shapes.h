#pragma once
#include <optional>

#include "engine/math/vector.h"

struct Rect {
    Vec2 min{0}, max{0};

    static Rect FromSize(Vec2 corner, Vec2 size) { return {corner, corner + size}; }
    Vec2 Size() const { return max - min; }
    Vec2 Center() const { return (min + max) * 0.5f; }
    bool Contains(Vec2 point) const;
    Rect Overlap(const Rect& other) const;  // a rectangle of size 0 where they don't meet
    bool operator==(const Rect&) const = default;
};

struct Ray {
    Vec3 origin{0};
    Vec3 direction = kForward;  // unit length

    Vec3 At(float distance) const { return origin + direction * distance; }
};

struct Plane {
    Vec3 point{0};
    Vec3 normal = kUp;

    float DistanceTo(Vec3 from) const;           // negative behind the plane
    std::optional<float> Hit(const Ray& ray) const;  // none where the ray is parallel or points away
};

struct Bounds {
    Vec3 min{0}, max{0};

    static Bounds Around(Vec3 center, Vec3 size) { return {center - size * 0.5f, center + size * 0.5f}; }
    Vec3 Center() const { return (min + max) * 0.5f; }
    Vec3 Size() const { return max - min; }
    bool Contains(Vec3 point) const;
    Vec3 ClosestPoint(Vec3 to) const;
    void Include(Vec3 point);
    void Include(const Bounds& other);
    Bounds Transformed(const Mat4& matrix) const;  // the box along the axes that holds the turned one
    bool operator==(const Bounds&) const = default;
};
