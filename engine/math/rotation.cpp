/*
 * Builds, reads back and blends rotations, taking and giving angles in degrees. AboutAxis makes
 * the single turns from which FromEuler and FromTo get their results, and LookAlong falls back on
 * FromTo when its up vector gives no side. Input without a usable direction ends in kNoRotation.
 */
#include "engine/math/rotation.h"

#include <algorithm>
#include <cmath>

Quat FromEuler(Vec3 degrees) {
    return AboutAxis(kUp, degrees.y) * AboutAxis(kRight, degrees.x) * AboutAxis(kForward, degrees.z);
}

static float Positive(float degrees) { return degrees < 0 ? degrees + 360 : degrees; }

Vec3 ToEuler(const Quat& q) {
    // Rounding can push the sine slightly past 1, where asin would give NaN.
    const float sinX = std::clamp(2 * (q.w * q.x - q.y * q.z), -1.0f, 1.0f);
    if (std::abs(sinX) > 0.999999f) {  // looking straight up or down: the whole turn is told as y
        // Here y and z turn about the same line, so z is set to 0. The atan2 gives half the turn,
        // hence the doubling, which can reach 360 either way.
        const float y = 2 * std::atan2(q.y, q.w) * kDegrees;
        return {std::copysign(90.0f, sinX), Positive(std::fmod(y, 360.0f)), 0};
    }
    const float y = std::atan2(2 * (q.x * q.z + q.w * q.y), 1 - 2 * (q.x * q.x + q.y * q.y));
    const float z = std::atan2(2 * (q.x * q.y + q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z));
    return {std::asin(sinX) * kDegrees, Positive(y * kDegrees), Positive(z * kDegrees)};
}

Quat AboutAxis(Vec3 axis, float degrees) {
    const Vec3 unit = Normalized(axis);
    if (unit == Vec3(0)) return kNoRotation;
    const float half = degrees / kDegrees / 2;
    return Quat(std::cos(half), unit * std::sin(half));
}

Quat FromTo(Vec3 from, Vec3 to) {
    Vec3 axis = Cross(from, to);
    const float angle = AngleBetween(from, to);
    // Parallel and opposite vectors both have no cross product; the angle tells them apart. For a
    // half turn any perpendicular axis will do: from (0, 1, 0) is too close to kUp, so kRight
    // gives the axis (0, 0, -1).
    if (Normalized(axis) == Vec3(0)) {
        if (angle < 90) return kNoRotation;
        axis = Cross(from, std::abs(Normalized(from).y) < 0.9f ? kUp : kRight);
    }
    return AboutAxis(axis, angle);
}

Quat LookAlong(Vec3 forward, Vec3 up) {
    const Vec3 z = Normalized(forward);
    if (z == Vec3(0)) return kNoRotation;
    const Vec3 x = Normalized(Cross(up, z));
    if (x == Vec3(0)) return FromTo(kForward, z);
    return glm::normalize(glm::quat_cast(glm::mat3(x, Cross(z, x), z)));
}

Quat Slerp(const Quat& a, const Quat& b, float share) { return glm::slerp(a, b, Clamp01(share)); }

Quat NormalizedBlend(const Quat& a, const Quat& b, float share) {
    // A quaternion and its negative are the same turn. Flipping b when the dot is negative makes
    // the blend take the shorter way.
    const float t = Clamp01(share), sign = glm::dot(a, b) < 0 ? -1.0f : 1.0f;
    return glm::normalize(a * (1 - t) + b * (sign * t));
}

float AngleBetween(const Quat& a, const Quat& b) {
    // The dot is the cosine of half the angle, and its sign doesn't matter to the turn.
    const float dot = std::min(std::abs(glm::dot(a, b)), 1.0f);
    return dot > 0.999999f ? 0 : std::acos(dot) * 2 * kDegrees;
}

Quat TurnTowards(const Quat& from, const Quat& to, float maxDegrees) {
    const float angle = AngleBetween(from, to);
    // Equal rotations return here before the division. With 90 degrees to go and 30 allowed, the
    // share is a third.
    return angle <= maxDegrees ? to : Slerp(from, to, maxDegrees / angle);
}

bool Near(const Quat& a, const Quat& b) { return glm::dot(a, b) > 0.999999f; }
bool IsFinite(const Quat& q) { return IsFinite(Vec4(q.x, q.y, q.z, q.w)); }
