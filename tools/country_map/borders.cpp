#include "tools/country_map/borders.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>

#include "engine/assets/made_model.h"
#include "engine/platform/files.h"
#include "engine/render/shape_kit.h"

Json ReadJson(const std::string& path) {
    const auto text = ReadText(path);
    if (text) return Json::Parse(*text);
    std::fprintf(stderr, "There is no %s\n", path.c_str());
    std::exit(1);
}

Codes ReadCodes(const std::string& sources) {
    const Json file = ReadJson(sources + "/codeMappings.json"), names = ReadJson(sources + "/territories_en.json");
    Codes codes;
    for (const auto& [id, code] : file["supplemental"]["codeMappings"].Members()) {
        const bool isInUse = names["main"]["en"]["localeDisplayNames"]["territories"].Has(id);
        if (id.size() == 2 && isInUse && code.Has("_numeric")) codes.push_back({id, code["_alpha3"].Text(), std::atoi(code["_numeric"].Text().c_str())});
    }
    return codes;
}

// Whose land it is, as the United Nations count; none for what belongs to nobody, and for rocks that many claim.
static std::string IdOf(const Json& shape, const Codes& codes) {
    static const std::map<std::string, std::string> kWithoutNumber{
        {"Kosovo", "XK"},         {"Somaliland", "SO"},   {"N. Cyprus", "CY"},          {"Cyprus U.N. Buffer Zone", "CY"},
        {"Baikonur", "KZ"},       {"Dhekelia", "CY"},     {"USNB Guantanamo Bay", "CU"}, {"Akrotiri", "CY"},
        {"Indian Ocean Ter.", "AU"}};
    const std::string& number = shape["id"].Text();
    if (number.empty()) {
        const auto known = kWithoutNumber.find(shape["properties"]["name"].Text());
        return known == kWithoutNumber.end() ? "" : known->second;
    }
    const auto code = std::ranges::find(codes, std::atoi(number.c_str()), &Code::number);
    return code == codes.end() || code->id == "AQ" ? "" : code->id;
}

// ---- the flat map ----

static constexpr float kWestEdge = -168.4f;  // through the Bering Strait
static constexpr float kHalfWidth = 10;      // of the map, at the equator

// The "Equal Earth" projection of Šavrič, Patterson and Jenny, in radii of the Earth.
static glm::dvec2 Flat(double east, double north) {
    constexpr double a1 = 1.340264, a2 = -0.081106, a3 = 0.000893, a4 = 0.003796;
    const double t = std::asin(std::sqrt(3) / 2 * std::sin(north / kDegrees)), t2 = t * t, t6 = t2 * t2 * t2;
    const double x = 2 * std::sqrt(3) * (east / kDegrees) * std::cos(t) / (3 * (9 * a4 * t6 * t2 + 7 * a3 * t6 + 3 * a2 * t2 + a1));
    return {x, t * (a1 + a2 * t2 + t6 * (a3 + a4 * t2))};
}
static const double kRadius = kHalfWidth / Flat(180, 0).x;  // of the Earth on the map

static Vec2 OnMap(Vec2 place) { return Flat(place.x - (kWestEdge + 180), place.y) * kRadius; }

// ---- lines that countries share ----

using Line = std::vector<Vec2>;  // degrees east and north

static float AwayFrom(Vec2 point, Vec2 a, Vec2 b) {
    const Vec2 narrower(std::cos(point.y / kDegrees), 1), way = (b - a) * narrower, to = (point - a) * narrower;
    const float length = glm::dot(way, way);
    return glm::length(length > 0 ? to - way * std::clamp(glm::dot(to, way) / length, 0.f, 1.f) : to);
}

// Keeps the points that matter; both countries get the same ones.
static void Simplify(const Line& line, size_t from, size_t to, float fineness, Line& kept) {
    float farthest = fineness;
    size_t corner = 0;
    for (size_t i = from + 1; i < to; ++i) {
        const float away = AwayFrom(line[i], line[from], line[to]);
        if (away > farthest) farthest = away, corner = i;
    }
    if (corner) {
        Simplify(line, from, corner, fineness, kept);
        Simplify(line, corner, to, fineness, kept);
    } else {
        kept.push_back(line[to]);
    }
}

// Meridians are bent on the map: long lines get points at whole steps, the same from both sides.
static Line Bent(const Line& line) {
    static constexpr float kStep = 2;
    Line bent{line[0]};
    for (size_t i = 1; i < line.size(); ++i) {
        const Vec2 a = line[i - 1], b = line[i];
        const float sign = b.y > a.y ? 1.f : -1.f;
        for (float north = std::floor(a.y * sign / kStep + 1) * kStep; north < b.y * sign; north += kStep) {
            bent.push_back({std::lerp(a.x, b.x, (north * sign - a.y) / (b.y - a.y)), north * sign});
        }
        bent.push_back(b);
    }
    return bent;
}

// Small islands keep their shape.
static Line Simplified(const Line& line, float fineness) {
    float wide = 0;
    for (Vec2 point : line) wide = std::max(wide, glm::distance(point, line[0]));
    Line kept{line[0]};
    Simplify(line, 0, line.size() - 1, std::min(fineness, wide / 12), kept);
    return kept;
}

static std::vector<Line> ReadLines(const Json& map, float fineness) {
    const auto pair = [](const Json& numbers) { return glm::dvec2(numbers.Items()[0].Number(), numbers.Items()[1].Number()); };
    const glm::dvec2 scale = pair(map["transform"]["scale"]), origin = pair(map["transform"]["translate"]);
    std::vector<Line> lines;
    for (const Json& steps : map["arcs"].Items()) {
        glm::dvec2 at(0);
        Line line;
        for (const Json& step : steps.Items()) line.emplace_back((at += pair(step)) * scale + origin);
        lines.push_back(Bent(Simplified(line, fineness)));
    }
    return lines;
}

// ---- countries ----

static float Area(const std::vector<Vec2>& rim) {
    float area = 0;
    for (size_t i = 0; i < rim.size(); ++i) {
        const Vec2 a = rim[i], b = rim[(i + 1) % rim.size()];
        area += (a.x * b.y - b.x * a.y) / 2;
    }
    return area;
}

// Outlines name the lines that they are made of, backwards as ~number. What lies west of the map's edge comes to its east.
static std::vector<Vec2> Rim(const Json& outline, const std::vector<Line>& lines, bool clockwise) {
    Line places;
    for (const Json& number : outline.Items()) {
        const int64_t index = number.Int();
        Line line = lines[size_t(index < 0 ? ~index : index)];
        if (index < 0) std::ranges::reverse(line);
        places.insert(places.end(), line.begin() + (places.empty() ? 0 : 1), line.end());
    }
    places.pop_back();  // the first one again
    for (size_t i = 1; i < places.size(); ++i) places[i].x -= 360 * std::round((places[i].x - places[i - 1].x) / 360);
    const bool isBeyond = std::ranges::all_of(places, [](Vec2 place) { return place.x < kWestEdge; });
    std::vector<Vec2> rim;
    for (Vec2 place : places) rim.push_back(OnMap({place.x + (isBeyond ? 360.f : 0.f), place.y}));
    if (rim.size() < 3) {  // the map's source knows no more of the Vatican than where it lies
        static constexpr float kTiny = 0.0003f;
        rim = {rim[0] + Vec2(0, kTiny), rim[0] + Vec2(kTiny, 0), rim[0] - Vec2(0, kTiny), rim[0] - Vec2(kTiny, 0)};
    }
    if ((Area(rim) < 0) != clockwise) std::ranges::reverse(rim);
    return rim;
}

static std::vector<const Json*> Polygons(const Json& shape) {
    std::vector<const Json*> polygons;
    if (shape["type"].Text() == "Polygon") return {&shape["arcs"]};
    for (const Json& polygon : shape["arcs"].Items()) polygons.push_back(&polygon);
    return polygons;
}

std::vector<Country> ReadCountries(const std::string& sources, const Codes& codes, float fineness) {
    const Json map = ReadJson(sources + "/countries-10m.json");
    const std::vector<Line> lines = ReadLines(map, fineness);
    std::map<std::string, Country> countries;
    std::map<size_t, std::set<std::string>> owners;  // of each line
    for (const Json& shape : map["objects"]["countries"]["geometries"].Items()) {
        const std::string id = IdOf(shape, codes);
        if (id.empty()) continue;
        Country& country = countries[id];
        country.id = id;
        for (const Json* polygon : Polygons(shape)) {
            Country::Land land;
            for (const Json& outline : polygon->Items()) {
                for (const Json& number : outline.Items()) owners[size_t(number.Int() < 0 ? ~number.Int() : number.Int())].insert(id);
                auto rim = Rim(outline, lines, &outline == &polygon->Items()[0]);
                if (rim.size() < 3) continue;
                land.rim.empty() ? land.rim = std::move(rim) : land.holes.emplace_back(std::move(rim));
            }
            if (land.rim.empty()) continue;
            float area = -Area(land.rim);
            for (const auto& hole : land.holes) area -= Area(hole);
            country.area += area * float(6371.0 * 6371.0 / (kRadius * kRadius));
            country.lands.push_back(std::move(land));
        }
    }

    std::vector<Country> all;
    for (auto& [id, country] : countries) {
        if (country.lands.empty()) continue;
        std::ranges::sort(country.lands, {}, [](const Country::Land& land) { return Area(land.rim); });  // clockwise ones are below 0
        // Islands too small to be seen go, unless the country is made of them.
        const float smallest = std::max(-0.1f * fineness * fineness, Area(country.lands[0].rim) * 0.04f);
        std::erase_if(country.lands, [&](const Country::Land& land) { return Area(land.rim) > smallest; });
        all.push_back(std::move(country));
    }
    for (const auto& [number, sides] : owners) {
        if (sides.size() < 2) continue;
        std::vector<Vec2> border;
        for (Vec2 place : lines[number]) border.push_back(OnMap(place));
        std::ranges::find(all, *sides.begin(), &Country::id)->borders.push_back(std::move(border));
    }
    return all;
}

// ---- the model ----

// Holes hang on the rim by a cut to its nearest point.
static std::vector<Vec2> WithoutHoles(const Country::Land& land) {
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
    std::vector<Vec3> places, normals;
    std::vector<uint32_t> corners;

    void Add(Vec2 place, Vec3 normal) {
        places.emplace_back(-place.x, place.y, 0);
        normals.emplace_back(-normal.x, normal.y, normal.z);
    }
    void Triangle(uint32_t a, uint32_t b, uint32_t c) { corners.insert(corners.end(), {a, c, b}); }  // clockwise
};

class ModelFile {
public:
    ModelFile() { model_.json.Set("materials", Json::Array({Json::Object({{"name", "Country"}})})); }

    void Add(const std::string& name, Vec2 place, const Shape& shape, const char* part) {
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
    const auto [same, end] = std::ranges::unique(line, [](Vec2 a, Vec2 b) { return glm::distance(a, b) < 1e-4f; });
    line.erase(same, end);
    if (line.size() < 2) return;
    for (size_t i = 0; i < line.size(); ++i) {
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

std::string MapModel(const std::vector<Country>& countries, bool withCircles) {
    ModelFile file;
    Shape borders;
    size_t corners = 0;
    for (const Country& country : countries) {
        const Vec2 middle = Middle(country.lands[0].rim);
        Shape shape;
        for (const Country::Land& land : country.lands) {
            std::vector<Vec2> rim = WithoutHoles(land);
            const auto first = uint32_t(shape.places.size());
            for (Vec2& place : rim) shape.Add(place -= middle, {0, 0, -1});
            const auto triangles = CutToTriangles(rim);
            for (size_t i = 0; i < triangles.size(); i += 3) {
                shape.Triangle(first + triangles[i], first + triangles[i + 1], first + triangles[i + 2]);
            }
        }
        corners += shape.corners.size();
        file.Add(country.id, middle, shape, "Mesh");
        for (const auto& border : country.borders) AddLine(borders, border);
    }
    file.Add("Borders", Vec2(0), borders, "Lines");
    std::printf("%zu countries, %zu triangles, %zu in their borders\n", countries.size(), corners / 3, borders.corners.size() / 3);
    if (!withCircles) return file.File();
    Shape circles;
    for (float north : {66.56f, 23.44f, 0.f, -23.44f}) AddLine(circles, {OnMap({kWestEdge, north}), OnMap({kWestEdge + 360, north})});
    file.Add("Circles", Vec2(0), circles, "Lines");
    return file.File();
}
