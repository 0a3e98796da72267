#pragma once
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// Left-handed space: x right, y up, z forward. Angles are degrees, numbers single precision.
// == compares exactly; Near() has the tolerance.
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Int2 = glm::ivec2;
using Mat4 = glm::mat4;

inline constexpr Vec3 kRight{1, 0, 0};
inline constexpr Vec3 kUp{0, 1, 0};
inline constexpr Vec3 kForward{0, 0, 1};
inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kDegrees = 57.29578f;  // in one radian

bool IsFinite(float value);
bool IsFinite(Vec2 value);
bool IsFinite(Vec3 value);
bool IsFinite(Vec4 value);

// Equal but for rounding: the squared distance is below 1e-10.
bool Near(Vec2 a, Vec2 b);
bool Near(Vec3 a, Vec3 b);

float Length(Vec2 v);
float Length(Vec3 v);
float Distance(Vec2 a, Vec2 b);
float Distance(Vec3 a, Vec3 b);
float Dot(Vec3 a, Vec3 b);
Vec3 Cross(Vec3 a, Vec3 b);

// Zero where the length is 1e-5 or less.
Vec2 Normalized(Vec2 v);
Vec3 Normalized(Vec3 v);

// 0 to 180 degrees; 0 where a vector is too short to have a direction.
float AngleBetween(Vec3 a, Vec3 b);

// Blends clamp the share to 0..1.
float Blend(float a, float b, float share);
Vec2 Blend(Vec2 a, Vec2 b, float share);
Vec3 Blend(Vec3 a, Vec3 b, float share);
float Clamp(float value, float low, float high);
float Clamp01(float value);

// Turns `from` towards `to` by at most `maxDegrees`, changing its length by at most `maxLength`.
Vec3 TurnTowards(Vec3 from, Vec3 to, float maxDegrees, float maxLength = 0);

// Points through a 4x4 matrix; directions leave the translation out.
Vec3 TransformPoint(const Mat4& matrix, Vec3 point);
Vec3 TransformDirection(const Mat4& matrix, Vec3 direction);
