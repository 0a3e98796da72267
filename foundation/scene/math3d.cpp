/*
 * Stateless geometry on lines, planes and spheres, with most of the work in finding a way around a
 * sphere. FindSphereCirclePath asks FindSphereTgAproxHor for the point where the way meets the
 * sphere, once from each end, and CalculateRoutePoint then walks line, arc and line by length. The
 * side tests further down build on PointAbovePlane and Ccw, both of which answer false for a point
 * exactly on the border.
 */
#include "foundation/scene/math3d.h"

#include <algorithm>
#include <cmath>

#include "engine/core/transform.h"

// The points a and b must differ, because the squared distance between them is the divisor.
Vec3 Math3d::ProjectQintoAB(Vec3 q, Vec3 a, Vec3 b) { return b + (a - b) * (Dot(q - b, a - b) / Dot(a - b, a - b)); }

bool Math3d::ClosestPointsOnTwoLines(Vec3& point1, Vec3& point2, Vec3 linePoint1, Vec3 lineVec1, Vec3 linePoint2, Vec3 lineVec2) {
    point1 = point2 = Vec3(0);
    const float a = Dot(lineVec1, lineVec1), b = Dot(lineVec1, lineVec2), e = Dot(lineVec2, lineVec2);
    // This is zero for parallel lines, and also when one of the directions has no length.
    const float d = a * e - b * b;
    if (d == 0) return false;
    const Vec3 r = linePoint1 - linePoint2;
    const float c = Dot(lineVec1, r), f = Dot(lineVec2, r);
    point1 = linePoint1 + lineVec1 * ((b * f - c * e) / d);
    point2 = linePoint2 + lineVec2 * ((a * f - c * b) / d);
    return true;
}

bool Math3d::LinePlaneIntersection(Vec3& intersection, Vec3 linePoint, Vec3 lineVec, Vec3 planeNormal, Vec3 planePoint) {
    intersection = Vec3(0);
    const Vec3 normal = Normalized(planeNormal), line = Normalized(lineVec);
    const float towards = Dot(line, normal);
    if (towards == 0) return false;
    // The distance to the plane along its normal, divided by the cosine, is the distance along the
    // line. From y 10 straight up to a plane at y 4 that is -6, so planes behind the starting
    // point are found too.
    intersection = linePoint + line * (Dot(planePoint - linePoint, normal) / towards);
    return true;
}

bool Math3d::LineSphereIntersect(Vec3 center, float radius, Vec3 p1, Vec3 p2, Vec3& i1, Vec3& i2) {
    const Vec3 foot = ProjectQintoAB(center, p1, p2);
    const float away = Distance(foot, center);
    i1 = i2 = Vec3(0);
    if (away > radius) return false;
    const Vec3 half = Normalized(p1 - p2) * std::sqrt(radius * radius - away * away);
    i1 = foot + half;
    i2 = foot - half;
    return true;
}

// ---- around a sphere ----

Vec3 Math3d::FindSphereCirclePath(Vec3 p1, Vec3 p2, Vec3 centre, float radius, float prop) {
    // The second call swaps the ends. If the way misses the sphere, both calls return its middle,
    // the arc has no length, and the route is the straight line.
    const Vec3 start = FindSphereTgAproxHor(p1, p2, centre, radius), end = FindSphereTgAproxHor(p2, p1, centre, radius);
    return CalculateRoutePoint(p1, start, centre, end, p2, prop);
}

// The tangent of the sphere's horizontal circle at the height of the way, pushed onto the sphere.
Vec3 Math3d::FindSphereTgAproxHor(Vec3 p1, Vec3 p2, Vec3 centre, float radius) {
    const Vec3 middle = (p1 + p2) * 0.5f;
    const float way = Distance(p1, p2);
    if (Distance(p1, centre) <= radius || way < 0.001f) return middle;
    const Vec3 foot = ProjectQintoAB(centre, p1, p2);
    // The foot lies between the ends only if neither end is further from it than the whole way is
    // long. From x -10 to -6 with the centre at 0, the way is 4 but the foot is 10 from p1, so the
    // sphere is not reached.
    if (Distance(foot, centre) > radius || way < std::max(Distance(foot, p1), Distance(foot, p2))) return middle;

    // This is the point on the sphere's vertical axis at the height of the foot, and so the centre
    // of the horizontal circle used below.
    const Vec3 circle = ProjectQintoAB(foot, centre, centre - kUp);
    const float height = circle.y - centre.y;
    const float circleRadius = std::sqrt(std::max(0.0f, radius * radius - height * height));
    const float away = Distance(p1, circle);
    // Close to the circle p1 serves as its own tangent point, which also keeps the argument of
    // asin below 1.
    if (circleRadius / away > 0.97f) return p1;

    const float angle = std::asin(circleRadius / away);
    // The sign tells on which side of the way the centre lies, seen along y, and the turn goes
    // away from it. For a way along x at z 1 past a centre at 0 it is 20, and the route bends
    // towards greater z.
    const float side = (p2.z - p1.z) * (centre.x - p1.x) - (p2.x - p1.x) * (centre.z - p1.z);
    const Vec3 back = p1 - p2, normal = Normalized(::Cross(back, kUp)), axis = Normalized(::Cross(normal, back));
    const Vec3 towards = AboutAxis(axis, (side < 0 ? angle : -angle) * kDegrees) * Normalized(circle - p1);
    const Vec3 tangent = p1 + towards * std::sqrt(away * away - circleRadius * circleRadius);
    return centre + Normalized(tangent - centre) * radius;
}

Vec3 Math3d::CalculateRoutePoint(Vec3 startPoint, Vec3 startRot, Vec3 rotationCentre, Vec3 endRot, Vec3 endPoint, float prop) {
    const Vec3 from = startRot - rotationCentre, to = endRot - rotationCentre;
    const float angle = AngleBetween(from, to);
    const float first = Distance(startPoint, startRot), arc = Length(from) * angle / kDegrees, last = Distance(endRot, endPoint);
    const float travelled = prop * (first + arc + last);
    // The strict comparison keeps a first part of no length from dividing by zero.
    if (travelled < first) return Blend(startPoint, startRot, travelled / first);
    if (travelled <= first + arc) {
        const float share = arc > 0 ? (travelled - first) / arc : 0;
        return rotationCentre + TurnTowards(from, to, angle * share, 1);
    }
    return last > 0 ? Blend(endRot, endPoint, (travelled - first - arc) / last) : endPoint;
}

// ---- tests ----

bool Math3d::PointWithin(Vec3 point, Vec3 limit1, Vec3 limit2) {
    // The ratio is 1 on the segment and falls with the detour over the point. The tolerance grows
    // with the length: beside the middle of a segment of 10, about 1 unit off still counts.
    return Distance(limit1, limit2) / (Distance(point, limit2) + Distance(limit1, point)) >= 0.98f;
}

bool Math3d::PointAbovePlane(Vec3 point, Vec3 planePoint, Vec3 planeNormal) {
    return AngleBetween(point - planePoint, planeNormal) > 90;
}

bool Math3d::PointWithinPlanes(Vec3 point, Vec3 planeCenter1, Vec3 planeNormal1, Vec3 planeCenter2, Vec3 planeNormal2) {
    return PointAbovePlane(point, planeCenter1, planeNormal1) && PointAbovePlane(point, planeCenter2, planeNormal2);
}

bool Math3d::InsideBox(Vec3 point, Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4) {
    // Each edge direction serves as a normal pointing out of the rectangle at its corner, so the
    // corners must be given in order around it. Depth does not matter, and points on an edge are
    // outside.
    return PointAbovePlane(point, p1, p1 - p2) && PointAbovePlane(point, p2, p2 - p3) && PointAbovePlane(point, p3, p3 - p4) &&
           PointAbovePlane(point, p4, p4 - p1);
}

bool Math3d::SegmentCrossPlane(Vec3 point1, Vec3 point2, Vec3 planePoint, Vec3 planeNormal) {
    return PointAbovePlane(point1, planePoint, planeNormal) != PointAbovePlane(point2, planePoint, planeNormal);
}

bool Math3d::Ccw(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) > (b.y - a.y) * (c.x - a.x); }

bool Math3d::CcwY(Vec3 a, Vec3 b, Vec3 c) { return Ccw({a.x, a.z}, {b.x, b.z}, {c.x, c.z}); }

bool Math3d::Intersect(Vec3 a, Vec3 b, Vec3 x, Vec3 y) {
    return Ccw(Vec2(a), Vec2(x), Vec2(y)) != Ccw(Vec2(b), Vec2(x), Vec2(y)) &&
           Ccw(Vec2(a), Vec2(b), Vec2(x)) != Ccw(Vec2(a), Vec2(b), Vec2(y));
}

float Math3d::RotationFromYPlane(const Transform& target) {
    const Vec3 forward = target.Forward(), level = forward - kUp * Dot(kUp, forward);
    // Looking straight up or down leaves no level direction to measure against.
    if (Length(level) < 0.0001f) return forward.y > 0 ? 90 : -90;
    float angle = AngleBetween(level, forward);
    // Upside down, the object has tilted past the vertical: 30 degrees become 150.
    if (target.Up().y < 0) angle = 180 - angle;
    return forward.y < 0 ? -angle : angle;
}
