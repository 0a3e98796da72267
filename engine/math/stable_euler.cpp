/*
 * Keeps former degrees that still give the rotation, compared with both signs because a quaternion
 * and its negative are one turn.
 */
#include "engine/math/stable_euler.h"

Vec3 StableEuler(const Quat& rotation, Vec3 former) {
    constexpr float kRounding = 1e-5f;  // about a thousandth of a degree
    const Quat before = FromEuler(former);
    const bool isSame = glm::length(rotation - before) < kRounding || glm::length(rotation + before) < kRounding;
    return isSame ? former : ToEuler(rotation);
}
