/*
 * Builds meshes for boxes, lathe shapes, shells, plates and tubes, and joins meshes into one.
 * Boxes, plates and tubes add rows of vertices to a MeshBuilder, whose Sheet connects them; lathe
 * shapes hand their profile to TurnedShape. The flat faces of plates and of cut lathe shapes go
 * through CutToTriangles, which needs a clockwise outline, so both callers reverse one with a
 * positive Area. At sharp edges a point is added once for each side, so that each side keeps its
 * own normal.
 */
#include "engine/render/shape_kit.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/math/rotation.h"
#include "engine/render/mesh_builder.h"
#include "engine/render/shapes.h"

// Compared with the dot product of two unit normals. Edges of a regular outline with 10 sides turn
// by 36 degrees (0.81) and look round; with 8 sides it is 45 degrees (0.71) and they stay sharp.
static constexpr float kSmooth = 0.766f;  // cosine of 40 degrees

// ---- boxes ----

std::shared_ptr<Mesh> MakeBox(Vec3 size, float rounding) {
    const Vec3 half = glm::abs(size) * 0.5f;
    const float r = std::clamp(rounding, 0.f, std::min({half.x, half.y, half.z}));
    // A rounded side has 12 x 12 vertices, a sharp one just its 4 corners.
    const int steps = r > 0 ? 5 : 0, perRow = 2 * (steps + 1);
    MeshBuilder builder;
    for (Vec3 normal : {-kForward, kRight, kForward, -kRight, kUp, -kUp}) {
        // Top and bottom need another up direction, as kUp is parallel to their normal.
        const Quat view = LookAlong(-normal, std::abs(normal.y) > 0.5f ? kForward : kUp);
        const Vec3 across = view * kRight, up = view * kUp;
        const auto first = uint32_t(builder.positions.size());
        // Each side begins in the middle of one rounded edge and ends in the middle of the other.
        const auto lean = [&](int i) {
            // With 5 steps, columns 0 to 5 lean from -45 degrees to 0 and belong to the low edge;
            // 6 to 11 lean from 0 to 45 and belong to the high one. Columns 5 and 6 both lean by
            // 0, and the flat middle lies between them. The tangent makes the angles even.
            const int side = i <= steps ? -1 : 1, step = i <= steps ? i - steps : i - steps - 1;
            return std::pair{float(side), steps ? std::tan(float(step) / float(steps) * kPi / 4) : 0.f};
        };
        for (int row = perRow - 1; row >= 0; --row) {
            for (int column = 0; column < perRow; ++column) {
                const auto [x, leanX] = lean(column);
                const auto [y, leanY] = lean(row);
                const Vec3 direction = Normalized(normal + across * leanX + up * leanY);
                // The center of the ball that rounds this corner: each part is half - r with the
                // sign of its side. With a half of 1 and r of 0.2 it is at 0.8, and the flat part
                // ends up at 0.8 + 0.2 = 1.
                const Vec3 corner = (normal + across * x + up * y) * (half - r);
                const Vec3 place = corner + direction * r;
                // From -1 to 1 across the side, and moved to 0 to 1 below. The lower limit keeps a
                // box without extent from dividing by zero.
                const Vec2 uv(Dot(place, across) / std::max(Dot(glm::abs(across), half), 1e-6f),
                              Dot(place, up) / std::max(Dot(glm::abs(up), half), 1e-6f));
                builder.Add(place, direction, uv * 0.5f + 0.5f);
            }
        }
        builder.Sheet(first, perRow, perRow);
    }
    return builder.Finish();
}

// ---- outlines ----

static float Area(const std::vector<Vec2>& outline) {
    // Signed, with the edge from the last point to the first included: positive for an outline
    // that runs counterclockwise with y up, negative for a clockwise one.
    float area = 0;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        area += (a.x * b.y - b.x * a.y) / 2;
    }
    return area;
}

static bool IsWithin(Vec2 p, Vec2 a, Vec2 b, Vec2 c) {
    // For a clockwise triangle the inside is to the right of every edge, where side is negative.
    // Points on an edge count as within.
    const auto side = [&](Vec2 from, Vec2 to) { return (to.x - from.x) * (p.y - from.y) - (to.y - from.y) * (p.x - from.x); };
    return side(a, b) <= 0 && side(b, c) <= 0 && side(c, a) <= 0;
}

// Cuts off one corner after another. Where none is free the outline crosses itself: then the smallest goes.
std::vector<uint32_t> CutToTriangles(const std::vector<Vec2>& outline) {
    // Gives three indices into outline for each triangle; left holds the points not yet cut off.
    // Fewer than three points give nothing, and a simple outline of four gives two triangles.
    std::vector<uint32_t> left(outline.size()), corners;
    for (uint32_t i = 0; i < left.size(); ++i) left[i] = i;
    const auto cornerAt = [&](size_t at) {
        const size_t count = left.size();
        return std::array{left[(at + count - 1) % count], left[at % count], left[(at + 1) % count]};
    };
    // Twice the area of the triangle at this corner: positive where a clockwise outline bulges
    // outwards, 0 where it is straight, negative where it bends inwards.
    const auto bulge = [&](size_t at) {
        const auto [a, b, c] = cornerAt(at);
        const Vec2 one = outline[b] - outline[a], two = outline[c] - outline[b];
        return one.y * two.x - one.x * two.y;
    };
    const auto isFree = [&](size_t at) {
        const auto [a, b, c] = cornerAt(at);
        // Points at the same place as one of the corners don't count, or an outline that touches
        // itself there could block its own corners.
        return bulge(at) > 0 && std::ranges::none_of(left, [&, a = outline[a], b = outline[b], c = outline[c]](uint32_t i) {
            const Vec2 point = outline[i];
            return point != a && point != b && point != c && IsWithin(point, a, b, c);
        });
    };
    // tried counts the corners refused in a row. Once it exceeds the number of points left, a
    // whole round has found no free one. Every other pass removes a point, so the loop ends.
    size_t at = 0, tried = 0;
    while (left.size() > 3) {
        if (tried <= left.size() && !isFree(at)) {
            ++at, ++tried;
            continue;
        }
        if (tried > left.size()) {
            at = 0;
            for (size_t i = 1; i < left.size(); ++i) {
                // The smallest corner that bulges outwards wins; if there is none, at stays 0.
                if (bulge(i) > 0 && (bulge(at) <= 0 || bulge(i) < bulge(at))) at = i;
            }
        }
        const auto corner = cornerAt(at);
        // A straight or inward corner is dropped without a triangle.
        if (bulge(at) > 0) corners.insert(corners.end(), corner.begin(), corner.end());
        // at may have run past the end, hence the remainder. It isn't set back, so the search goes
        // on from here.
        left.erase(left.begin() + std::ptrdiff_t(at % left.size()));
        tried = 0;
    }
    if (left.size() == 3) corners.insert(corners.end(), left.begin(), left.end());
    return corners;
}

// ---- turned on a lathe ----

static std::shared_ptr<Mesh> CutFaces(std::vector<Vec2> outline, float cut) {
    // A repeated first point would be an edge without length.
    if (outline.size() > 3 && outline.front() == outline.back()) outline.pop_back();
    if (Area(outline) > 0) std::ranges::reverse(outline);
    float wide = 1e-6f, low = outline[0].y, high = low;
    for (Vec2 point : outline) wide = std::max(wide, point.x), low = std::min(low, point.y), high = std::max(high, point.y);
    const float tall = std::max(high - low, 1e-6f);
    const std::vector<uint32_t> corners = CutToTriangles(outline);
    MeshBuilder builder;
    for (float angle : {0.f, cut / kDegrees}) {
        const auto first = uint32_t(builder.positions.size());
        // Both faces look into the gap. At angle 0 the face lies along -z and its normal is +x; at
        // a cut of 90 degrees it lies along +x and its normal is -z. As they look opposite ways
        // round, their triangles wind differently too.
        const float x = std::sin(angle), z = -std::cos(angle), side = angle == 0 ? 1.f : -1.f;
        for (Vec2 point : outline) {
            builder.Add({point.x * x, point.y, point.x * z}, Vec3(-z, 0, x) * side, {point.x / wide, (point.y - low) / tall});
        }
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
            const uint32_t a = first + corners[i], b = first + corners[i + 1], c = first + corners[i + 2];
            side < 0 ? builder.Triangle(a, b, c) : builder.Triangle(a, c, b);
        }
    }
    return builder.Finish();
}

// Each surface has a picture of its own around it.
static std::shared_ptr<Mesh> Turned(const std::vector<std::vector<OutlinePoint>>& surfaces, const std::vector<Vec2>& outline, int sides,
                                    float cut) {
    // The share of the circle that is left out: 0.25 for a cut of 90 degrees. A cut of 0 or less,
    // or of 360 or more, leaves the shape whole.
    const float from = cut > 0 && cut < 360 ? cut / 360 : 0;
    // Fewer sides for a shorter way round, so that each stays about as wide: 32 with a quarter cut
    // away become 24.
    sides = std::max(3, int(std::lround(float(std::clamp(sides, 3, 256)) * (1 - from))));
    const auto mesh = TurnedShape(surfaces[0], sides, from);
    if (surfaces.size() == 1 && from == 0) return mesh;
    for (size_t i = 1; i < surfaces.size(); ++i) AppendMesh(*mesh, *TurnedShape(surfaces[i], sides, from), Mat4(1), {}, 0);
    // The cut faces go into slot 1, apart from the surfaces in slot 0, so they can have a material
    // of their own.
    if (from > 0) AppendMesh(*mesh, *CutFaces(outline, cut), Mat4(1), {}, 1);
    // Last, because AppendMesh brings no tangents along.
    mesh->ComputeTangents();
    return mesh;
}

std::shared_ptr<Mesh> MakeTurned(const std::vector<Vec2>& points, int sides, float cut) {
    std::vector<OutlinePoint> outline;
    std::vector<Vec2> normals;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vec2 way = points[i + 1] - points[i];
        // To the left of the way, so a profile has to run from top to bottom for its normals to
        // point away from the axis: down (0, -1) gives (1, 0).
        normals.push_back(Normalized(Vec2(-way.y, way.x)));
    }
    if (normals.empty()) return std::make_shared<Mesh>();
    for (size_t i = 0; i < points.size(); ++i) {
        // The first and last point have just one edge, which then stands for both.
        const Vec2 before = normals[i ? i - 1 : 0], after = normals[std::min(i, normals.size() - 1)];
        if (glm::dot(before, after) > kSmooth) {
            outline.push_back({points[i], Normalized(before + after)});
        } else {
            outline.push_back({points[i], before});
            outline.push_back({points[i], after});
        }
    }
    return Turned({outline}, points, sides, cut);
}

std::shared_ptr<Mesh> MakeShell(float inner, float outer, int sides, float cut) {
    constexpr int kSteps = 64;
    std::vector<OutlinePoint> skin, inside;
    std::vector<Vec2> ring;
    for (int i = 0; i <= kSteps; ++i) {
        const float angle = float(i) / kSteps * kPi;
        // The sine of pi isn't quite 0 in floats; the poles have to lie exactly on the axis.
        const Vec2 direction(i % kSteps ? std::sin(angle) : 0, std::cos(angle));
        skin.push_back({direction * outer, direction});
        // Put in front, so the inside runs from bottom to top and its surface faces the center.
        // Appended to ring, it also closes the outline of the wall.
        inside.insert(inside.begin(), {direction * inner, -direction});
        ring.push_back(direction * outer);
    }
    if (inner <= 0) return Turned({skin}, ring, sides, cut);
    for (const OutlinePoint& point : inside) ring.push_back(point.place);
    return Turned({skin, inside}, ring, sides, cut);
}

// ---- plates ----

std::shared_ptr<Mesh> MakePlate(std::vector<Vec2> outline, float depth, float rounding) {
    MeshBuilder builder;
    if (outline.size() < 3) return builder.Finish();
    if (Area(outline) > 0) std::ranges::reverse(outline);
    const size_t count = outline.size();
    const float half = std::abs(depth) / 2, r = std::clamp(rounding, 0.f, half);
    std::vector<Vec2> sides(count), inwards(count);  // of the edge from each point on; of the point itself
    for (size_t i = 0; i < count; ++i) {
        const Vec2 way = outline[(i + 1) % count] - outline[i];
        // Points outwards, as the outline is clockwise by now.
        sides[i] = Normalized(Vec2(-way.y, way.x));
    }
    for (size_t i = 0; i < count; ++i) {
        const Vec2 before = sides[(i + count - 1) % count], sum = before + sides[i];
        // Moving a point by this times an inset moves both its edges by that inset: (-1, -1) at a
        // right angle, length 1 on a straight line. The limit of 0.4 applies to turns beyond about
        // 127 degrees and keeps sharp tips from shooting far inwards.
        inwards[i] = -sum / std::max(glm::dot(sum, sides[i]), 0.4f);
    }

    const int steps = r > 0 ? 3 : 0;
    struct Ring {
        float inset, z, lean;  // lean: 0 looks along the plate, 1 across
    };
    std::vector<Ring> rings;
    for (int i = 0; i <= steps; ++i) {
        // A quarter circle from the face to the side. With half 1 and r 0.3 it goes from inset 0.3
        // at z -1 to inset 0 at z -0.7. Without rounding a single ring is left, at the very edge.
        const float angle = steps ? float(i) / float(steps) * kPi / 2 : kPi / 2;
        rings.push_back({r * (1 - std::sin(angle)), -half + r * (1 - std::cos(angle)), std::cos(angle)});
    }
    // The back is the front mirrored and in reverse, so the rings run on from front to back.
    for (int i = int(rings.size()) - 1; i >= 0; --i) rings.push_back({rings[size_t(i)].inset, -rings[size_t(i)].z, -rings[size_t(i)].lean});

    // Scales the picture by the plate's size: a square of side 2 around the origin has area 4, so
    // wide is 2 and its corners get 0 and 1.
    const float wide = std::max(std::sqrt(std::abs(Area(outline))), 1e-6f);
    const auto uvOf = [&](Vec2 place) { return place / wide + 0.5f; };
    for (size_t i = 0; i < count; ++i) {  // one strip for each edge, from front to back
        const size_t next = (i + 1) % count;
        const auto normalAt = [&](size_t point, size_t other) {
            return glm::dot(sides[i], sides[other]) > kSmooth ? Normalized(sides[i] + sides[other]) : (void(point), sides[i]);
        };
        const Vec2 from = normalAt(i, (i + count - 1) % count), to = normalAt(next, next);
        const auto first = uint32_t(builder.positions.size());
        for (const Ring& ring : rings) {
            const float flat = std::sqrt(1 - ring.lean * ring.lean);
            const Vec2 a = outline[i] + inwards[i] * ring.inset, b = outline[next] + inwards[next] * ring.inset;
            builder.Add(Vec3(b, ring.z), Vec3(to * flat, -ring.lean), uvOf(b));
            builder.Add(Vec3(a, ring.z), Vec3(from * flat, -ring.lean), uvOf(a));
        }
        builder.Sheet(first, int(rings.size()), 2);
    }
    for (float face : {-1.f, 1.f}) {
        const auto first = uint32_t(builder.positions.size());
        std::vector<Vec2> rim(count);
        for (size_t i = 0; i < count; ++i) {
            // The same inset as the first and last ring, so the face meets the strips without a
            // gap.
            rim[i] = outline[i] + inwards[i] * r;
            builder.Add(Vec3(rim[i], half * face), Vec3(0, 0, face), uvOf(rim[i]));
        }
        const auto corners = CutToTriangles(rim);
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
            const uint32_t a = first + corners[i], b = first + corners[i + 1], c = first + corners[i + 2];
            face < 0 ? builder.Triangle(a, b, c) : builder.Triangle(a, c, b);
        }
    }
    return builder.Finish();
}

std::vector<Vec2> GearOutline(int teeth, float radius, float toothHeight) {
    std::vector<Vec2> outline;
    teeth = std::clamp(teeth, 3, 200);
    // radius is halfway up a tooth: 1 with a height of 0.2 gives 0.9 to 1.1.
    const float low = radius - toothHeight / 2, high = radius + toothHeight / 2;
    for (int i = 0; i < teeth; ++i) {
        // Across one tooth, in shares of its distance to the next.
        for (const auto& [share, reach] : {std::pair{-0.29f, low}, {-0.15f, high}, {0.f, high * 1.004f}, {0.15f, high}, {0.29f, low}}) {
            // Begins at the top and runs clockwise, with five points for each tooth.
            const float angle = -(float(i) + share) / float(teeth) * 2 * kPi;
            outline.push_back(Vec2(std::sin(-angle), std::cos(angle)) * reach);
        }
    }
    return outline;
}

// ---- tubes ----

std::vector<Vec3> SmoothPath(const std::vector<Vec3>& points, bool closed, int steps) {
    const int count = int(points.size());
    if (count < 3 || steps < 2) return points;
    // Beyond the ends a closed path goes round, while an open one repeats its end point.
    const auto at = [&](int i) { return points[size_t(closed ? (i + count) % count : std::clamp(i, 0, count - 1))]; };
    std::vector<Vec3> path;
    for (int i = 0; i < (closed ? count : count - 1); ++i) {
        const Vec3 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
        for (int step = 0; step < steps; ++step) {
            const float t = float(step) / float(steps), t2 = t * t, t3 = t2 * t;
            // A Catmull-Rom curve: at t = 0 it is exactly b, so the path goes through every given
            // point. Four open points with 12 steps make 37 points.
            path.push_back(0.5f * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * t2 + (3.f * b - a - 3.f * c + d) * t3));
        }
    }
    // A closed path ends with its first point again, which MakeTube counts on when it looks past
    // the ends.
    path.push_back(closed ? points[0] : points.back());
    return path;
}

std::shared_ptr<Mesh> MakeTube(const std::vector<Vec3>& points, float radius, bool closed) {
    static constexpr int kSides = 16, kCap = 4;
    MeshBuilder builder;
    const std::vector<Vec3> path = SmoothPath(points, closed, 12);
    if (path.size() < 2) return builder.Finish();
    Vec3 across(0);
    const auto ring = [&](Vec3 middle, Vec3 way, float wide, float lean, float share) {
        // Only the first ring chooses a direction, from an axis that isn't nearly parallel to the
        // way. Later ones keep the last, less its part along the way, so the tube doesn't twist.
        if (across == Vec3(0)) across = Normalized(Cross(way, std::abs(way.y) < 0.9f ? kUp : kRight));
        across = Normalized(across - way * Dot(across, way));  // turns with the path, no more
        const Vec3 up = Cross(way, across);
        // One vertex more than there are sides: the last lies on the first but has u = 1 instead
        // of 0.
        for (int side = 0; side <= kSides; ++side) {
            const float angle = float(side) / kSides * 2 * kPi;
            const Vec3 out = across * std::cos(angle) + up * std::sin(angle);
            builder.Add(middle + out * wide, out * std::sqrt(std::max(1 - lean * lean, 0.f)) + way * lean, {float(side) / kSides, share});
        }
    };
    int rings = 0;
    const auto cap = [&](Vec3 end, Vec3 way, float sign) {  // half a ball
        for (int i = 0; i < kCap; ++i, ++rings) {
            // The first cap opens at 0, 22.5, 45 and 67.5 degrees, the last closes in reverse. The
            // full 90 is the path's own end ring.
            const float angle = (sign < 0 ? float(i) : float(kCap - 1 - i)) / kCap * kPi / 2;
            ring(end + way * (sign * radius * std::cos(angle)), way, radius * std::sin(angle), sign * std::cos(angle), sign < 0 ? 0.f : 1.f);
        }
    };
    const Vec3 firstWay = Normalized(path[1] - path[0]), lastWay = Normalized(path.back() - path[path.size() - 2]);
    if (!closed) cap(path[0], firstWay, -1);
    for (size_t i = 0; i < path.size(); ++i, ++rings) {
        // Both rings at the seam of a closed tube look across it, so they get the same direction.
        const Vec3 before = i ? path[i - 1] : closed ? path[path.size() - 2] : path[0];
        const Vec3 after = i + 1 < path.size() ? path[i + 1] : closed ? path[1] : path.back();
        ring(path[i], Normalized(after - before), radius, 0, float(i) / float(path.size() - 1));
    }
    if (!closed) cap(path.back(), lastWay, 1);
    // One sheet for everything, so caps and path must have added their rings in order and counted
    // each of them.
    builder.Sheet(0, rings, kSides + 1);
    return builder.Finish();
}

// ---- together ----

void AppendMesh(Mesh& to, const Mesh& part, const Mat4& place, Color color, int slot) {
    const auto first = uint32_t(to.Positions().size());
    // Normals need the inverse transposed to stay upright on their surface under uneven scaling,
    // so place must be invertible.
    const Mat4 turn = glm::transpose(glm::inverse(place));
    auto positions = to.Positions(), normals = to.Normals();
    auto uvs = to.Uvs();
    auto colors = to.Colors();
    // Fills up missing colors, or those of the part would land on earlier vertices.
    colors.resize(first);
    for (Vec3 position : part.Positions()) positions.push_back(TransformPoint(place, position));
    for (Vec3 normal : part.Normals()) normals.push_back(Normalized(TransformDirection(turn, normal)));
    uvs.insert(uvs.end(), part.Uvs().begin(), part.Uvs().end());
    for (size_t i = 0; i < part.Positions().size(); ++i) {
        const Color own = i < part.Colors().size() ? part.Colors()[i] : Color{};
        colors.push_back({own.r * color.r, own.g * color.g, own.b * color.b, own.a * color.a});
    }
    // Mirroring turns triangles inside out; swapping their last two corners undoes that.
    const bool mirrored = glm::determinant(place) < 0;
    for (int i = 0; i < part.PartCount(); ++i) {
        // Keeps what the slot already has. The part's indices move up by first: with 24 vertices
        // before it, its 0 becomes 24.
        std::vector<uint32_t> corners = to.Triangles(slot + i);
        const auto& added = part.Triangles(i);
        for (size_t corner = 0; corner + 2 < added.size(); corner += 3) {
            corners.insert(corners.end(), {first + added[corner], first + added[corner + (mirrored ? 2 : 1)], first + added[corner + (mirrored ? 1 : 2)]});
        }
        to.SetTriangles(std::move(corners), slot + i);
    }
    to.SetPositions(std::move(positions));
    to.SetNormals(std::move(normals));
    to.SetUvs(std::move(uvs));
    to.SetColors(std::move(colors));
}
