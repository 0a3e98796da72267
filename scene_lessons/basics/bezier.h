#pragma once
#include <array>
#include <vector>

#include "engine/math/vector.h"

// Curves that lean towards points beside them.
class Bezier {
public:
    // From p0 to p2, leaning towards p1.
    static Vec3 Calculate(Vec3 p0, Vec3 p1, Vec3 p2, float t);
    // Two such curves that meet smoothly half-way between the inner points: 2 * segments + 1 points.
    static std::vector<Vec3> Bezier4(const std::array<Vec3, 4>& p, int segments);
};
