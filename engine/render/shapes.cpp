/*
 * Builds simple meshes by name and keeps each for later calls. Round shapes start in OutlineOf as
 * points with normals, which TurnedShape wraps around the y axis; flat ones come from Faces as
 * separate squares. FindShape tries both ways, and a name that neither knows ends as a null mesh.
 */
#include "engine/render/shapes.h"

#include <cmath>
#include <map>

#include "engine/math/rotation.h"
#include "engine/render/mesh_builder.h"

static constexpr int kSides = 72, kGlobeSides = 144;

// Adds one column of vertices for each step round. There are sides + 1 columns: on a full turn the
// last lies on the first, but needs 1 instead of 0 as its texture share. The outline needs at
// least two points, since the height share divides by rows - 1.
std::shared_ptr<Mesh> TurnedShape(const std::vector<OutlinePoint>& outline, int sides, float from) {
    MeshBuilder builder;
    const auto rows = uint32_t(outline.size());
    for (int side = 0; side <= sides; ++side) {
        const float share = from + (1 - from) * float(side) / float(sides), angle = share * 2 * kPi;
        const float x = std::sin(angle), z = -std::cos(angle);  // starts in front, goes round to the right
        for (uint32_t row = 0; row < rows; ++row) {
            const auto& [place, normal] = outline[row];
            const uint32_t here = builder.Add({place.x * x, place.y, place.x * z}, {normal.x * x, normal.y, normal.x * z},
                                              {share, 1 - float(row) / float(rows - 1)});
            // Two outline points at the same place mark a sharp edge: only the normal changes, so
            // no strip belongs between them.
            if (side == 0 || row == 0 || outline[row - 1].place == place) continue;
            // The same row one column back is `rows` numbers earlier. With the cylinder's 6 rows,
            // side 1 and row 1 give here = 7 and left = 1, so the triangles are 0, 6, 7 and 0, 7,
            // 1. On the axis one of the two has no area.
            const uint32_t left = here - rows;
            builder.Triangle(left - 1, here - 1, here);
            builder.Triangle(left - 1, here, left);
        }
    }
    return builder.Finish();
}

// Part of a circle around (0, y), from `top` to `bottom` degrees above the level.
static void AddArc(std::vector<OutlinePoint>& outline, float y, float top, float bottom, int steps, Vec2 center = {}) {
    for (int i = 0; i <= steps; ++i) {
        const float angle = (top + (bottom - top) * float(i) / float(steps)) / kDegrees;
        const Vec2 direction(std::cos(angle), std::sin(angle));
        // A centre off the axis gets the torus's thin radius: 0.35 + 0.15 = 0.5, so it too
        // measures 1 across.
        outline.push_back({center + direction * (center.x > 0 ? 0.15f : 0.5f) + Vec2(0, y), direction});
    }
}

static std::vector<OutlinePoint> OutlineOf(std::string_view name) {
    std::vector<OutlinePoint> outline;
    const Vec2 up(0, 1), down(0, -1), out(1, 0);
    if (name == "sphere") {
        AddArc(outline, 0, 90, -90, kSides / 2);
    } else if (name == "globe") {
        AddArc(outline, 0, 90, -90, kGlobeSides / 2);
    } else if (name == "capsule") {
        // The wall needs no points of its own: it is the strip between the end of the upper arc
        // and the start of the lower one.
        AddArc(outline, 0.5f, 90, 0, kSides / 4);
        AddArc(outline, -0.5f, 0, -90, kSides / 4);
    } else if (name == "torus") {
        // Begins and ends at the inner side, 0.2 from the axis, passing over the top and the
        // outside, which closes the ring.
        AddArc(outline, 0, 180, -180, kSides / 2, {0.35f, 0});
    } else if (name == "cylinder") {
        // Rims are listed twice, with one normal for each of the faces that meet there, so the
        // light breaks sharply at the edge.
        outline = {{{0, 0.5f}, up},      {{0.5f, 0.5f}, up},    {{0.5f, 0.5f}, out},
                   {{0.5f, -0.5f}, out}, {{0.5f, -0.5f}, down}, {{0, -0.5f}, down}};
    } else if (name == "cone") {
        // At right angles to the side, which runs 0.5 out for 1 down: 1 * 0.5 - 0.5 * 1 = 0.
        const Vec2 slope(1, 0.5f);
        outline = {{{0, 0.5f}, slope}, {{0.5f, -0.5f}, slope}, {{0.5f, -0.5f}, down}, {{0, -0.5f}, down}};
    }
    return outline;
}

// Flat faces that look along `directions`, each a square at `distance` from the middle.
static std::shared_ptr<Mesh> Faces(const std::vector<Vec3>& directions, float distance) {
    MeshBuilder builder;
    for (Vec3 direction : directions) {
        // Whoever looks at the face from outside sees its upper edge above.
        const Quat view = LookAlong(-direction, std::abs(direction.y) > 0.5f ? kForward : kUp);
        const auto first = uint32_t(builder.positions.size());
        for (Vec2 corner : {Vec2(0, 1), Vec2(1, 1), Vec2(0, 0), Vec2(1, 0)}) {
            builder.Add(direction * distance + view * Vec3(corner - 0.5f, 0), direction, corner);
        }
        builder.Sheet(first, 2, 2);
    }
    return builder.Finish();
}

std::shared_ptr<Mesh> FindShape(std::string_view name) {
    // Never deleted, so statics destroyed at exit can still use it. Callers share the meshes: a
    // change to one shows wherever that shape is used.
    static auto& made = *new std::map<std::string, std::shared_ptr<Mesh>, std::less<>>;
    if (const auto found = made.find(name); found != made.end()) return found->second;
    std::shared_ptr<Mesh> mesh;
    if (name == "box") mesh = Faces({-kForward, kRight, kForward, -kRight, kUp, -kUp}, 0.5f);
    if (name == "plane") mesh = Faces({kUp}, 0);
    if (name == "quad") mesh = Faces({-kForward}, 0);
    if (const auto outline = OutlineOf(name); !outline.empty()) mesh = TurnedShape(outline, name == "globe" ? kGlobeSides : kSides);
    if (mesh) mesh->name = name;
    if (mesh) made[std::string(name)] = mesh;
    return mesh;
}
