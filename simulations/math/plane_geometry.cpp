/*
 * Stateless helpers on which the polygon code builds its crossings, turns and arcs; the sign of a
 * cross product tells left from right.
 */
#include "simulations/math/plane_geometry.h"

#include <cmath>

bool Ccw(Vec2 a, Vec2 b, Vec2 c) {
    return (b.x - a.x) * (c.y - a.y) > (b.y - a.y) * (c.x - a.x);
}

bool Intersect(Vec2 a, Vec2 b, Vec2 x, Vec2 y) {
    return Ccw(a, x, y) != Ccw(b, x, y) && Ccw(a, b, x) != Ccw(a, b, y);
}

float Cross(Vec2 a, Vec2 b) {
    return a.x * b.y - a.y * b.x;
}

Vec2 IntersectPoint(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    // The quotient is the place along ab, 0 at a and 1 at b. For (0,0)-(2,0) and (1,-1)-(1,1) it
    // is 2 / 4, so (1,0).
    return a + (b - a) * (Cross(c - a, d - c) / Cross(b - a, d - c));
}

Vec3 ProjectQintoAB(Vec3 q, Vec3 a, Vec3 b) {
    return b + (a - b) * (Dot(q - b, a - b) / Dot(a - b, a - b));
}

Vec3 TurnedAbout(Vec3 center, Vec3 point, float degrees) {
    const float cosine = std::cos(degrees / kDegrees), sine = std::sin(degrees / kDegrees);
    const Vec3 arm = point - center;
    return center + Vec3(arm.x * cosine - arm.y * sine, arm.x * sine + arm.y * cosine, arm.z);
}

std::vector<Vec3> ArcFrom(Vec3 start, Vec3 center, int degrees) {
    std::vector<Vec3> points;
    // Both ends are included: 360 degrees give 361 points, and the last closes the circle.
    for (int i = 0; i <= degrees; ++i) points.push_back(TurnedAbout(center, start, float(i)));
    return points;
}
