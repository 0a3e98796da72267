/*
 * Turns the points of one drawn line into a ribbon mesh and holds the geometry that evens the line
 * out. SmoothStroke thins the points with RamerDouglasPeucker, rounds the corners that remain with
 * CutCorners, and marks the graphic dirty so that Build makes its mesh from the new points.
 */
#include "lesson_scene/notebook/drawing_stroke.h"

#include <cmath>

#include "engine/ui/canvas.h"

REGISTER_COMPONENT(QelAnnotationStrokeHandler, BASE(Graphic), FIELD(thickness), FIELD(center));

void QelAnnotationStrokeHandler::Build(CustomMesh& mesh) {
    if (points.size() < 2) return;
    // Points and thickness are pixels, the mesh is in canvas units: at a scale of 2, a thickness
    // of 20 becomes 10.
    const float scale = CanvasScaleOf(*object);
    const Vec2 offset = center ? Box().Size() / 2.f : Vec2(0);
    std::vector<Vec2> line;
    line.reserve(points.size());
    for (Vec2 point : points) line.push_back(point / scale - offset);
    mesh.AddRibbon(line, thickness / scale, GetColor());
}

// ---- smoothing ----

static std::vector<Vec2> CutCorners(const std::vector<Vec2>& points) {
    std::vector<Vec2> cut{points.front()};
    // Both ends stay and each section gives two points, so n points become 2n. The list must not
    // be empty.
    for (size_t i = 1; i < points.size(); ++i) {
        const Vec2 way = points[i] - points[i - 1];
        cut.push_back(points[i - 1] + way * 0.25f);
        cut.push_back(points[i - 1] + way * 0.75f);
    }
    cut.push_back(points.back());
    return cut;
}

void QelAnnotationStrokeHandler::SmoothStroke(int iterations, float decimationTolerance) {
    // With a thickness of 10, a line shorter than 20 becomes two points 10 apart, a square dot.
    if (points.size() >= 2 && TotalStrokeLength(points) >= 2 * thickness) {
        points = RamerDouglasPeucker(points, decimationTolerance);
        for (int i = 0; i < iterations; ++i) points = CutCorners(points);
    } else {
        const Vec2 first = points.empty() ? Vec2(0) : points.front(), half(thickness / 2, 0);
        points = {first - half, first + half};
    }
    MarkDirty();
}

std::vector<Vec2> QelAnnotationStrokeHandler::RamerDouglasPeucker(const std::vector<Vec2>& points, float epsilon) {
    // Ranges that still have to be looked at; a line of many thousand points must not go as deep as it is long.
    std::vector<bool> stays(points.size(), points.size() <= 2);
    std::vector<std::pair<size_t, size_t>> open;
    if (points.size() > 2) {
        stays.front() = stays.back() = true;
        open.push_back({0, points.size() - 1});
    }
    while (!open.empty()) {
        const auto [first, last] = open.back();
        open.pop_back();
        // Starting at the tolerance means that a point must lie farther off than that to be
        // picked. Index 0 can stand for "none", because i starts at 1 or later.
        float farthest = epsilon;
        size_t at = 0;
        for (size_t i = first + 1; i < last; ++i) {
            const float distance = PerpendicularDistance(points[i], points[first], points[last]);
            if (distance > farthest) farthest = distance, at = i;
        }
        if (!at) continue;
        stays[at] = true;
        open.push_back({first, at});
        open.push_back({at, last});
    }
    std::vector<Vec2> simple;
    for (size_t i = 0; i < points.size(); ++i) {
        if (stays[i]) simple.push_back(points[i]);
    }
    return simple;
}

float QelAnnotationStrokeHandler::PerpendicularDistance(Vec2 point, Vec2 lineStart, Vec2 lineEnd) {
    const Vec2 line = lineEnd - lineStart, to = lineStart - point;
    // A closed loop has equal ends and so no direction; the plain distance to that end is used.
    if (glm::dot(line, line) < 1e-10f) return Length(to);
    return std::abs(to.y * line.x - to.x * line.y) / Length(line);
}

float QelAnnotationStrokeHandler::TotalStrokeLength(const std::vector<Vec2>& points) {
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += Length(points[i] - points[i - 1]);
    return length;
}

float QelAnnotationStrokeHandler::RotatePointTowards(Vec2 vertex, Vec2 target) {
    const Vec2 way = target - vertex;
    return glm::degrees(std::atan2(way.y, way.x));
}
