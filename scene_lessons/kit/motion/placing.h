#pragma once
#include "engine/core/transform.h"

// For poses that are worked out from the thing's own. Reading and writing one rounds it: the thing would creep, and be drawn
// anew in each frame.
inline void PutAt(Transform& moved, Vec3 place) {
    if (!Near(moved.Position(), place)) moved.SetPosition(place);
}

inline void TurnTo(Transform& turned, const Quat& rotation) {
    const Quat now = turned.Rotation(), off = now - rotation * (glm::dot(now, rotation) < 0 ? -1.f : 1.f);
    if (glm::dot(off, off) > 1e-12f) turned.SetRotation(rotation);
}
