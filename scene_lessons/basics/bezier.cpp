/*
 * Evaluates quadratic curves and samples two of them into one row of points.
 */
#include "scene_lessons/basics/bezier.h"

Vec3 Bezier::Calculate(Vec3 p0, Vec3 p1, Vec3 p2, float t) {
    const float rest = 1 - t;
    return rest * rest * p0 + 2 * t * rest * p1 + t * t * p2;
}

std::vector<Vec3> Bezier::Bezier4(const std::array<Vec3, 4>& p, int segments) {
    std::vector<Vec3> points;
    if (segments < 1) return points;
    // The joint lies on the line from p[1] to p[2], so both halves have the same direction there.
    const Vec3 middle = (p[1] + p[2]) * 0.5f;
    for (int i = 0; i <= segments; ++i) points.push_back(Calculate(p[0], p[1], middle, float(i) / float(segments)));
    // Starts at 1, as the first loop has already added the joint.
    for (int i = 1; i <= segments; ++i) points.push_back(Calculate(middle, p[2], p[3], float(i) / float(segments)));
    return points;
}
