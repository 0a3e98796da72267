/*
 * Builds models from outlines on the flat map: the countries with their borders, and the ground
 * below them. Land goes through ShapeOf, which hangs the holes on the rim, cuts the rim into
 * triangles and evens these out; borders, net and edge go through AddLine, which makes ribbons.
 * Both fill a Shape, where x is mirrored. A ModelFile collects the shapes as pairs of nodes, and
 * File puts the lists into the model, so it comes after the last Add.
 */
#include "tools/country_map/map_model.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <map>

#include "engine/assets/made_model.h"
#include "engine/render/shape_kit.h"
#include "tools/country_map/projection.h"

// Holes hang on the rim by a cut to its nearest point.
static std::vector<Vec2> WithoutHoles(const Country::Land& land) {
    // With a rim r0 r1 r2 and a hole h0 h1 h2 whose h1 lies nearest to r0, the result is r0 h1 h2
    // h0 h1 r0 r1 r2. The cut is walked there and back, so both of its ends occur twice. Later
    // holes are measured against the grown rim and may hang on an earlier hole.
    std::vector<Vec2> rim = land.rim;
    for (const auto& hole : land.holes) {
        size_t outer = 0, inner = 0;
        float nearest = INFINITY;
        for (size_t i = 0; i < rim.size(); ++i) {
            for (size_t j = 0; j < hole.size(); ++j) {
                const float away = glm::distance(rim[i], hole[j]);
                if (away < nearest) nearest = away, outer = i, inner = j;
            }
        }
        std::vector<Vec2> way(hole.begin() + std::ptrdiff_t(inner), hole.end());
        way.insert(way.end(), hole.begin(), hole.begin() + std::ptrdiff_t(inner) + 1);
        way.push_back(rim[outer]);
        rim.insert(rim.begin() + std::ptrdiff_t(outer) + 1, way.begin(), way.end());
    }
    return rim;
}

// Cutting off corners leaves slivers across whole countries, which take a processor long to draw. Where two triangles meet, the
// shorter way across both divides them.
static void ShortenEdges(const std::vector<Vec2>& places, std::vector<uint32_t>& corners) {
    // Three corners in a row are one triangle, so the corner after 5 is 3.
    const auto next = [](size_t corner) { return corner % 3 == 2 ? corner - 2 : corner + 1; };
    // Positive for a clockwise turn. The small threshold also refuses triangles that are nearly
    // flat.
    const auto isClockwise = [&](uint32_t a, uint32_t b, uint32_t c) {
        const glm::dvec2 one = places[b] - places[a], two = places[c] - places[b];
        return one.y * two.x - one.x * two.y > 1e-9;
    };
    // Each swap replaces an edge by a clearly shorter one, so the rounds come to an end.
    for (bool hasChanged = true; hasChanged;) {
        hasChanged = false;
        std::map<std::pair<uint32_t, uint32_t>, size_t> edges;
        // Neighbouring triangles run along their common edge in opposite directions, so the
        // partner of a-b is found as b-a. Outer edges have no partner, nor do the two sides of a
        // cut, whose places have separate numbers.
        for (size_t i = 0; i < corners.size(); ++i) edges[{corners[i], corners[next(i)]}] = i;
        std::vector<bool> isNew(corners.size() / 3);
        for (size_t i = 0; i < corners.size(); ++i) {
            const uint32_t a = corners[i], b = corners[next(i)], c = corners[next(next(i))];
            const auto other = edges.find({b, a});
            // The table still holds the edges from the start of the round. A triangle that has
            // been rewritten must wait for the next round's table.
            if (isNew[i / 3] || other == edges.end() || isNew[other->second / 3]) continue;
            const size_t j = other->second;
            const uint32_t d = corners[next(next(j))];
            // With a (0,0), b (0,4), c (1,2) and d (-1,2), the edge of length 4 gives way to c-d
            // of length 2. The factor keeps two equally long ways from being swapped back and
            // forth by rounding. Both new triangles must be clockwise, or the four places form no
            // convex shape and c-d would leave it.
            const bool isShorter = glm::distance(places[c], places[d]) < glm::distance(places[a], places[b]) * 0.999f;
            if (!isShorter || !isClockwise(a, d, c) || !isClockwise(d, b, c)) continue;
            std::ranges::copy(std::array{a, d, c}, corners.begin() + std::ptrdiff_t(i / 3 * 3));
            std::ranges::copy(std::array{d, b, c}, corners.begin() + std::ptrdiff_t(j / 3 * 3));
            isNew[i / 3] = isNew[j / 3] = hasChanged = true;
        }
    }
}

// The centre of gravity: triangles from the first point to each edge, weighted by their signed
// areas. The rim (0,0), (3,0), (0,3) sums up to (27,27), and divided by 6 times 4.5 that is (1,1).
// Area must have the sign of this cross product. Measuring from the first point keeps the products
// small.
static Vec2 Middle(const std::vector<Vec2>& rim) {
    Vec2 sum(0);
    for (size_t i = 0; i + 1 < rim.size(); ++i) {
        const Vec2 a = rim[i] - rim[0], b = rim[i + 1] - rim[0];
        sum += (a + b) * (a.x * b.y - b.x * a.y);
    }
    return rim[0] + sum / (6 * Area(rim));
}

namespace {

// What a file holds is seen from its other side: there x runs to the left.
struct Shape {
    // Both lists grow together in Add, and corners holds indices into them.
    std::vector<Vec3> places, normals;
    std::vector<uint32_t> corners;

    void Add(Vec2 place, Vec3 normal) {
        places.emplace_back(-place.x, place.y, 0);
        normals.emplace_back(-normal.x, normal.y, normal.z);
    }
    // Takes corners that are clockwise on the map. Mirroring x turns them round and swapping b and
    // c turns them back, so that they run counterclockwise when seen from the side of negative z,
    // where the normals of the land point.
    void Triangle(uint32_t a, uint32_t b, uint32_t c) { corners.insert(corners.end(), {a, c, b}); }  // clockwise
};

class ModelFile {
public:
    ModelFile() { model_.json.Set("materials", Json::Array({Json::Object({{"name", "Country"}})})); }

    void Add(const std::string& name, Vec2 place, const Shape& shape, const char* part) {
        // Every shape takes two nodes, an outer one with name and place and an inner one with the
        // mesh. The second shape has mesh 1 and nodes 2 and 3; the child's number is right because
        // both nodes are added directly after each other.
        const int mesh = int(meshes_.Items().size()), node = int(nodes_.Items().size());
        const Json attributes = Json::Object({{"POSITION", model_.Add(shape.places)}, {"NORMAL", model_.Add(shape.normals)}});
        const int corners = model_.Add(shape.corners, "SCALAR", 5125, int(shape.corners.size()));
        meshes_.Add(Json::Object({{"primitives", Json::Array({Json::Object({{"attributes", attributes}, {"indices", corners}, {"material", 0}})})}}));
        nodes_.Add(Json::Object({{"name", name}, {"translation", Json::Array({-place.x, place.y, 0})}, {"children", Json::Array({node + 1})}}));
        nodes_.Add(Json::Object({{"name", part}, {"mesh", mesh}}));
        tops_.Add(node);
    }
    std::string File() {
        model_.json.Set("nodes", nodes_).Set("meshes", meshes_).Set("scenes", Json::Array({Json::Object({{"nodes", tops_}})}));
        return model_.File();
    }

private:
    MadeModel model_;
    Json nodes_ = Json::Array(), meshes_ = Json::Array(), tops_ = Json::Array();
};

}  // namespace

// A ribbon without width: its normals say where its two sides belong.
static void AddLine(Shape& shape, std::vector<Vec2> line) {
    // Points that nearly coincide would give a way without direction, so they go first. The list
    // is a copy, and the caller's line stays as it is.
    const auto [same, end] = std::ranges::unique(line, [](Vec2 a, Vec2 b) { return glm::distance(a, b) < 1e-4f; });
    line.erase(same, end);
    if (line.size() < 2) return;
    for (size_t i = 0; i < line.size(); ++i) {
        // A point between two others takes the direction from the one before to the one after, so
        // the ribbon bends evenly. At a hairpin these two coincide, and the way by which the line
        // arrived counts instead. The ends cannot get there, as their neighbour is far enough
        // away.
        Vec2 way = line[std::min(i + 1, line.size() - 1)] - line[i ? i - 1 : 0];
        if (glm::length(way) < 1e-4f) way = line[i] - line[i - 1];  // it turns back
        const Vec3 left(Normalized(Vec2(-way.y, way.x)), 0);
        const auto at = uint32_t(shape.places.size());
        shape.Add(line[i], left);
        shape.Add(line[i], -left);
        if (i + 1 == line.size()) break;
        shape.Triangle(at, at + 2, at + 1);
        shape.Triangle(at + 1, at + 2, at + 3);
    }
}

// Two points are enough: in this projection the height depends on the latitude alone, so parallels
// are straight.
static std::vector<Vec2> Parallel(float north) { return {OnMap({kWestEdge, north}), OnMap({kWestEdge + 360, north})}; }

static std::vector<Vec2> Meridian(float east) {
    static constexpr int kStep = 3;
    std::vector<Vec2> line;
    for (int north = -90; north <= 90; north += kStep) line.push_back(OnMap({east, float(north)}));
    return line;
}

static Shape ShapeOf(const Country& country, Vec2 middle) {
    Shape shape;
    for (const Country::Land& land : country.lands) {
        std::vector<Vec2> rim = WithoutHoles(land);
        const auto first = uint32_t(shape.places.size());
        // The rim itself is moved too, so that the triangles are cut from the same places, in the
        // same order, as the shape has got them. That is why adding first to their indices is
        // enough.
        for (Vec2& place : rim) shape.Add(place -= middle, {0, 0, -1});
        auto triangles = CutToTriangles(rim);
        ShortenEdges(rim, triangles);
        for (size_t i = 0; i < triangles.size(); i += 3) {
            shape.Triangle(first + triangles[i], first + triangles[i + 1], first + triangles[i + 2]);
        }
    }
    return shape;
}

std::string MapModel(const std::vector<Country>& countries, bool withCircles) {
    ModelFile file;
    Shape borders;
    size_t corners = 0;
    for (const Country& country : countries) {
        // Needs at least one land in every country. The shape is stored relative to this point,
        // and the node moves it back.
        const Vec2 middle = Middle(country.lands[0].rim);
        const Shape shape = ShapeOf(country, middle);
        corners += shape.corners.size();
        file.Add(country.id, middle, shape, "Mesh");
        for (const auto& border : country.borders) AddLine(borders, border);
    }
    file.Add("Borders", Vec2(0), borders, "Lines");
    std::printf("%zu countries, %zu triangles, %zu in their borders\n", countries.size(), corners / 3, borders.corners.size() / 3);
    if (!withCircles) return file.File();
    Shape circles;
    for (float north : {66.56f, 23.44f, 0.f, -23.44f, -66.56f}) AddLine(circles, Parallel(north));
    file.Add("Circles", Vec2(0), circles, "Lines");
    return file.File();
}

// ---- below the countries ----

static Shape Sea() {
    // A ladder of strips between the two edges of the map: 61 rungs, which make 120 triangles. Its
    // rungs may be straight because parallels are.
    Shape sea;
    const std::vector<Vec2> west = Meridian(kWestEdge), east = Meridian(kWestEdge + 360);
    for (size_t i = 0; i < west.size(); ++i) {
        const auto at = uint32_t(sea.places.size());
        sea.Add(west[i], {0, 0, -1});
        sea.Add(east[i], {0, 0, -1});
        if (i + 1 == west.size()) break;
        sea.Triangle(at, at + 2, at + 1);
        sea.Triangle(at + 1, at + 2, at + 3);
    }
    return sea;
}

std::string GroundModel(const Country& nobodysLand) {
    static constexpr int kStep = 30;  // degrees
    ModelFile file;
    file.Add("Sea", Vec2(0), Sea(), "Water");
    Shape net, edge;
    for (int north = kStep - 90; north < 90; north += kStep) AddLine(net, Parallel(float(north)));
    // From -150 to 180, which all lies between the map's edges at -168.4 and 191.6. A line at -180
    // would fall outside.
    for (int east = kStep - 180; east <= 180; east += kStep) AddLine(net, Meridian(float(east)));
    file.Add("Net", Vec2(0), net, "Lines");
    // Up the western edge, along the pole's line, down the eastern edge and back to the start. The
    // poles are lines on this map, not points.
    std::vector<Vec2> around = Meridian(kWestEdge), back = Meridian(kWestEdge + 360);
    around.insert(around.end(), back.rbegin(), back.rend());
    around.push_back(around[0]);
    AddLine(edge, around);
    file.Add("Edge", Vec2(0), edge, "Lines");
    file.Add("NobodysLand", Vec2(0), ShapeOf(nobodysLand, Vec2(0)), "Ice");
    return file.File();
}
