/*
 * Builds the handles of gizmos as flat lists of corners and measures how near a ray passes to
 * them. Squares, bars, arrow heads and rings append to the same points, and a ring is a chain of
 * bars. The distance methods walk that list in steps of one face, so the order and number of
 * corners written while building must fit the steps taken while measuring.
 */
#include "authoring/model_editor/gizmo_shapes.h"

#include <array>
#include <cmath>
#include <limits>

static constexpr float kOutOfReach = std::numeric_limits<float>::max();

// ---- building ----

static std::array<Vec3, 4> CornersOfSquare(Vec3 centre, Vec3 a, Vec3 b, float half) {
    // The sum and difference point at corners, not at the middles of sides, and the corners come
    // out in order around the square. With a = (1,0), b = (0,1) and half = 1 they are (1,-1),
    // (1,1), (-1,1), (-1,-1).
    const Vec3 along = (a + b) * half, across = (a - b) * half;
    return {centre + across, centre + along, centre - across, centre - along};
}

void GizmoShape::AddSquare(Vec3 centre, Vec3 a, Vec3 b, float half) {
    const auto corners = CornersOfSquare(centre, a, b, half);
    points.insert(points.end(), corners.begin(), corners.end());
}

void GizmoShape::AddBar(Vec3 start, Vec3 end, Vec3 a, Vec3 b, float half) {
    AddSquare(start, a, b, half);
    AddSquare(end, a, b, half);
    const auto near = CornersOfSquare(start, a, b, half), far = CornersOfSquare(end, a, b, half);
    for (size_t i = 0; i < 4; ++i) {
        // Wraps from the last corner to the first, so four sides close around the bar. With both
        // ends that is six faces, 24 points.
        const size_t next = (i + 1) % 4;
        points.insert(points.end(), {near[i], far[i], far[next], near[next]});
    }
}

void GizmoShape::AddArrowHead(Vec3 base, Vec3 direction, Vec3 a, Vec3 b, float size) {
    // Holds for the whole shape, so triangles and four-cornered faces can't share one.
    cornersOfFace = 3;
    const Vec3 tip = base + direction * (2 * size);
    const auto corners = CornersOfSquare(base, a, b, size / 2);
    points.insert(points.end(), {corners[0], corners[1], corners[2], corners[0], corners[2], corners[3]});
    for (size_t i = 0; i < 4; ++i) points.insert(points.end(), {corners[i], corners[(i + 1) % 4], tip});
}

void GizmoShape::AddRing(const Ring& ring) { AddSegments(ring, nullptr); }

void GizmoShape::AddRingHalf(const Ring& ring, Vec3 towards) {
    const Plane visible{ring.centre, Normalized(towards - ring.centre)};
    AddSegments(ring, &visible);
}

void GizmoShape::AddSegments(const Ring& ring, const Plane* visible) {
    const Vec3 other = std::abs(ring.axis.y) < 0.9f ? kUp : kRight;  // any that is not along the axis
    const Vec3 right = Normalized(Cross(ring.axis, other)), forward = Cross(ring.axis, right);
    const auto pointAt = [&](int step) {
        const float angle = 2 * kPi * float(step) / float(ring.detail);
        return ring.centre + (right * std::cos(angle) + forward * std::sin(angle)) * ring.radius;
    };
    for (int i = 0; i < ring.detail; ++i) {
        const Vec3 start = pointAt(i), end = pointAt(i + 1), middle = (start + end) * 0.5f;
        if (visible && visible->DistanceTo(middle) < -0.01f * ring.radius) continue;  // all of it where it is seen flat
        AddBar(start, end, Normalized(middle - ring.centre), ring.axis, ring.halfWidth);
    }
}

// ---- the pointer ----

static float DistanceToLine(const Ray& ray, Vec3 start, Vec3 end) {
    const Vec3 line = end - start, between = start - ray.origin;
    const float length2 = Dot(line, line), slope = Dot(line, ray.direction);
    const float across = length2 - slope * slope;  // 0 where they are parallel
    float share = 0;
    // Expects a ray direction of unit length. For a ray from 0 along z and a line from (-1,2,5) to
    // (3,2,5), the share is 4 / 16 = 0.25, the point (0,2,5) and the distance 2. A line without
    // length fails the test and stays at its start, so nothing is divided by zero.
    if (across > 1e-7f * length2) share = Clamp01((slope * Dot(between, ray.direction) - Dot(between, line)) / across);
    const Vec3 onLine = start + line * share;
    // The max keeps the nearest point of the ray from lying behind its origin.
    return Distance(onLine, ray.At(std::max(Dot(onLine - ray.origin, ray.direction), 0.f)));
}

float GizmoShape::DistanceToEdges(const Ray& ray) const {
    float nearest = kOutOfReach;
    for (size_t face = 0; face + cornersOfFace <= points.size(); face += cornersOfFace) {
        for (size_t i = 1; i < cornersOfFace; ++i) {
            nearest = std::min(nearest, DistanceToLine(ray, points[face + i - 1], points[face + i]));
        }
    }
    return nearest;
}

float GizmoShape::DistanceToCentres(const Ray& ray) const {
    float nearest = kOutOfReach;
    // Needs faces of four corners. Corners 0 and 2 are opposite each other, so halfway between
    // them is the centre.
    for (size_t face = 0; face + 4 <= points.size(); face += 4) {
        const Vec3 centre = (points[face] + points[face + 2]) * 0.5f;
        const Vec3 normal = Normalized(Cross(points[face + 1] - points[face], points[face + 2] - points[face]));
        if (const auto hit = Plane{centre, normal}.Hit(ray)) nearest = std::min(nearest, Distance(ray.At(*hit), centre));
    }
    return nearest;
}
