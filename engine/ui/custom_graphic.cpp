/*
 * Builds triangles for graphics that code describes and keeps them until they no longer fit.
 * Paint() calls the subclass's Build() with an empty mesh when the graphic is dirty or its
 * rectangle, its colour or the size of a pixel has changed; otherwise the stored mesh goes to the
 * painter again. Ribbons and discs end in a rim one pixel wide that fades to clear, which is why
 * the mesh knows that size.
 */
#include "engine/ui/custom_graphic.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(CustomGraphic, BASE(Graphic), METHOD(MarkDirty));

// ---- mesh ----

void CustomMesh::AddTriangle(Vec2 a, Vec2 b, Vec2 c, Color color) {
    for (const Vec2 point : {a, b, c}) {
        corners.push_back(int(vertices.size()));
        vertices.push_back({point, color});
    }
}

static Vec2 Across(Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    const float length = glm::length(way);
    return length > 0 ? Vec2(-way.y, way.x) / length : Vec2(0);
}

// At each point four vertices across the line: the outer ones are clear, so that the edge is smooth.
void CustomMesh::AddRibbon(std::span<const Vec2> all, float width, Color color) {
    std::vector<Vec2> points(all.begin(), all.end());
    // A doubled point has no direction to the next, and Across() would give zero.
    points.erase(std::unique(points.begin(), points.end()), points.end());
    if (points.size() < 2 || width <= 0) return;
    // Width 10 with pixel 1 gives 4.5 and 5.5, so the edge is half clear at 5. Up to a width of
    // one pixel the solid part is 0 and the rim alone remains.
    const float solid = std::max(width - pixel, 0.0f) / 2, outer = solid + pixel;
    const auto first = int(vertices.size());
    for (size_t i = 0; i < points.size(); ++i) {
        const Vec2 before = Across(points[i ? i - 1 : 0], points[i ? i : 1]);
        const Vec2 after = i + 1 < points.size() ? Across(points[i], points[i + 1]) : before;
        // When the line turns straight back the two directions cancel out, and zero can't be
        // normalized.
        const Vec2 middle = glm::length(before + after) > 0.01f ? glm::normalize(before + after) : after;
        // At a right angle the dot product is 0.71 and the side 1.41 long; the limit of 0.4 keeps
        // sharp bends within 2.5.
        const Vec2 side = middle / std::max(glm::dot(middle, after), 0.4f);  // as wide on the outside of a bend
        for (const float reach : {outer, solid, -solid, -outer}) {
            vertices.push_back({points[i] + side * reach, std::abs(reach) == outer ? color.WithAlpha(0) : color});
        }
    }
    for (int i = 0; i + 1 < int(points.size()); ++i) {
        for (int strip = 0; strip < 3; ++strip) {
            const int a = first + i * 4 + strip, b = a + 4;
            corners.insert(corners.end(), {a, b, a + 1, a + 1, b, b + 1});
        }
    }
}

void CustomMesh::AddDisc(Vec2 center, float radius, Color color) {
    const float solid = std::max(radius - pixel / 2, 0.0f), outer = solid + pixel;
    // Radius 10 at pixel 1 gives 20 sides.
    const int sides = std::clamp(int(radius / pixel * 2), 8, 64), middle = int(vertices.size());
    vertices.push_back({center, color});
    for (int i = 0; i < sides; ++i) {
        const float angle = float(i) * 2 * kPi / float(sides);
        const Vec2 way{std::cos(angle), std::sin(angle)};
        vertices.push_back({center + way * solid, color});
        vertices.push_back({center + way * outer, color.WithAlpha(0)});
        const int here = middle + 1 + i * 2, next = middle + 1 + (i + 1) % sides * 2;
        corners.insert(corners.end(), {middle, here, next, here, here + 1, next, next, here + 1, next + 1});
    }
}

// ---- graphic ----

void CustomGraphic::MarkDirty() {
    isDirty_ = true;
    MarkChanged();
}

void CustomGraphic::OnFieldsChanged() {
    isDirty_ = true;
    Graphic::OnFieldsChanged();
}

void CustomGraphic::Paint(Painter& painter) {
    // At scale 2 a pixel is half a unit, so a new scale means a new mesh with a rim of the right
    // width.
    const float pixel = painter.Scale() > 0 ? 1 / painter.Scale() : 1;
    if (isDirty_ || builtFor_ != Box().LocalRect() || builtIn_ != GetColor() || mesh_.pixel != pixel) {
        mesh_ = {.pixel = pixel};
        Build(mesh_);
        builtFor_ = Box().LocalRect();
        builtIn_ = GetColor();
        isDirty_ = false;
    }
    painter.Triangles(mesh_.vertices, mesh_.corners, nullptr);
}
