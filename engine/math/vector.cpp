/*
 * Wraps glm's vector functions and adds blending, turning and transforming, with defined results
 * for vectors too short to have a direction. Normalized marks those with an exact zero, which
 * TurnTowards tests for before it relies on a direction.
 */
#include "engine/math/vector.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

bool IsFinite(float value) { return std::isfinite(value); }
bool IsFinite(Vec2 value) { return IsFinite(value.x) && IsFinite(value.y); }
bool IsFinite(Vec3 value) { return IsFinite(value.x) && IsFinite(value.y) && IsFinite(value.z); }
bool IsFinite(Vec4 value) { return IsFinite(Vec3(value)) && IsFinite(value.w); }

bool Near(Vec2 a, Vec2 b) { return glm::dot(a - b, a - b) < 1e-10f; }
bool Near(Vec3 a, Vec3 b) { return glm::dot(a - b, a - b) < 1e-10f; }

float Length(Vec2 v) { return glm::length(v); }
float Length(Vec3 v) { return glm::length(v); }
float Distance(Vec2 a, Vec2 b) { return glm::distance(a, b); }
float Distance(Vec3 a, Vec3 b) { return glm::distance(a, b); }
float Dot(Vec3 a, Vec3 b) { return glm::dot(a, b); }
Vec3 Cross(Vec3 a, Vec3 b) { return glm::cross(a, b); }

Vec2 Normalized(Vec2 v) {
    const float length = Length(v);
    return length > 1e-5f ? v / length : Vec2(0);
}

Vec3 Normalized(Vec3 v) {
    const float length = Length(v);
    return length > 1e-5f ? v / length : Vec3(0);
}

float AngleBetween(Vec3 a, Vec3 b) {
    const float lengths = std::sqrt(Dot(a, a) * Dot(b, b));
    if (lengths < 1e-15f) return 0;
    // Rounding may carry the cosine just outside -1..1, where acos returns NaN.
    return std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * kDegrees;
}

float Clamp(float value, float low, float high) { return std::min(std::max(value, low), high); }
float Clamp01(float value) { return Clamp(value, 0, 1); }
float Blend(float a, float b, float share) { return a + (b - a) * Clamp01(share); }
Vec2 Blend(Vec2 a, Vec2 b, float share) { return a + (b - a) * Clamp01(share); }
Vec3 Blend(Vec3 a, Vec3 b, float share) { return a + (b - a) * Clamp01(share); }

Vec3 TurnTowards(Vec3 from, Vec3 to, float maxDegrees, float maxLength) {
    const float length = Length(from), goal = Length(to);
    // The length moves separately from the direction: from 5 towards 2 with maxLength 1 gives 4,
    // and with maxLength 0 it stays 5.
    const float newLength = length + Clamp(goal - length, -maxLength, maxLength);
    const Vec3 start = Normalized(from), end = Normalized(to);
    const float angle = AngleBetween(start, end);
    // Without a goal direction the old one is kept while the length shrinks; without a start
    // direction the goal's is taken at once.
    if (angle <= maxDegrees || start == Vec3(0) || end == Vec3(0)) return (end == Vec3(0) ? start : end) * newLength;

    // What remains of end is perpendicular to start, in the plane of the turn. Cosine and sine of
    // the allowed angle then mix the two into a unit vector exactly maxDegrees from start.
    Vec3 side = end - start * Dot(start, end);
    if (Length(side) <= 1e-5f) side = Cross(start, std::abs(start.y) < 0.9f ? kUp : kRight);  // opposite directions
    const float radians = maxDegrees / kDegrees;
    return (start * std::cos(radians) + Normalized(side) * std::sin(radians)) * newLength;
}

Vec3 TransformPoint(const Mat4& matrix, Vec3 point) {
    const Vec4 result = matrix * Vec4(point, 1);
    // Only a projecting matrix gives another w and needs the division; 0 can't be divided by.
    return result.w == 1 || result.w == 0 ? Vec3(result) : Vec3(result) / result.w;
}

Vec3 TransformDirection(const Mat4& matrix, Vec3 direction) { return Vec3(matrix * Vec4(direction, 0)); }
