#pragma once
#include <glm/gtc/quaternion.hpp>

#include "engine/math/vector.h"

// A positive turn about z takes x towards y, about y takes z towards x, about x lowers the view.
using Quat = glm::quat;

inline constexpr Quat kNoRotation{1, 0, 0, 0};  // w first

// Euler degrees turn about z, then x, then y. Read back: x in -90..90, y and z in 0..360.
Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(const Quat& rotation);

Quat AboutAxis(Vec3 axis, float degrees);
Quat FromTo(Vec3 from, Vec3 to);

// Looks along `forward`; a zero direction gives no rotation.
Quat LookAlong(Vec3 forward, Vec3 up = kUp);

Quat Slerp(const Quat& a, const Quat& b, float share);
Quat NormalizedBlend(const Quat& a, const Quat& b, float share);
Quat TurnTowards(const Quat& from, const Quat& to, float maxDegrees);
float AngleBetween(const Quat& a, const Quat& b);
bool Near(const Quat& a, const Quat& b);
bool IsFinite(const Quat& rotation);
