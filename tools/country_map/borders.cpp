/*
 * Turns a world map made of shared lines into countries with filled outlines, areas and borders.
 * Each line is simplified and bent once, before any country uses it, so neighbours fit without
 * gaps. Outlines are then put together from these lines, unrolled across the date line, projected
 * and given a direction: rims clockwise, holes the other way. The sign of Area carries that
 * direction through the sums, the sorting and the removal of small islands. A record of who uses
 * which line yields the borders at the end.
 */
#include "tools/country_map/borders.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>

#include "engine/platform/files.h"
#include "tools/country_map/projection.h"

Json ReadJson(const std::string& path) {
    const auto text = ReadText(path);
    if (text) return Json::Parse(*text);
    std::fprintf(stderr, "There is no %s\n", path.c_str());
    std::exit(1);
}

// Takes two-letter codes that have both a name in the list of territories and a number. The number
// loses its leading zeros, "076" becoming 76, and IdOf reads the map's numbers in the same way, so
// the two compare equal.
Codes ReadCodes(const std::string& sources) {
    const Json file = ReadJson(sources + "/codeMappings.json"), names = ReadJson(sources + "/territories_en.json");
    Codes codes;
    for (const auto& [id, code] : file["supplemental"]["codeMappings"].Members()) {
        const bool isInUse = names["main"]["en"]["localeDisplayNames"]["territories"].Has(id);
        if (id.size() == 2 && isInUse && code.Has("_numeric")) codes.push_back({id, code["_alpha3"].Text(), std::atoi(code["_numeric"].Text().c_str())});
    }
    return codes;
}

// Whose land it is, as the United Nations count. What belongs to nobody, or is claimed by many, goes with Antarctica.
static const std::string kNobody = "AQ";
// Goes by number where the shape has one and by name where it has none. Whatever neither finds
// becomes nobody's land.
static std::string IdOf(const Json& shape, const Codes& codes) {
    static const std::map<std::string, std::string> kWithoutNumber{
        {"Kosovo", "XK"},         {"Somaliland", "SO"},   {"N. Cyprus", "CY"},          {"Cyprus U.N. Buffer Zone", "CY"},
        {"Baikonur", "KZ"},       {"Dhekelia", "CY"},     {"USNB Guantanamo Bay", "CU"}, {"Akrotiri", "CY"},
        {"Indian Ocean Ter.", "AU"}};
    const std::string& number = shape["id"].Text();
    if (number.empty()) {
        const auto known = kWithoutNumber.find(shape["properties"]["name"].Text());
        return known == kWithoutNumber.end() ? kNobody : known->second;
    }
    const auto code = std::ranges::find(codes, std::atoi(number.c_str()), &Code::number);
    return code == codes.end() ? kNobody : code->id;
}

// ---- lines that countries share ----

using Line = std::vector<Vec2>;  // degrees east and north

// Distance from a point to a stretch of line, in degrees of latitude. Degrees east shrink with the
// cosine of the latitude, so at 60 north one counts half. Beyond an end, the distance to that end
// counts, and if both ends are the same place, as in a closed line, the distance to it.
static float AwayFrom(Vec2 point, Vec2 a, Vec2 b) {
    const Vec2 narrower(std::cos(point.y / kDegrees), 1), way = (b - a) * narrower, to = (point - a) * narrower;
    const float length = glm::dot(way, way);
    return glm::length(length > 0 ? to - way * std::clamp(glm::dot(to, way) / length, 0.f, 1.f) : to);
}

// Keeps the points that matter; both countries get the same ones.
static void Simplify(const Line& line, size_t from, size_t to, float fineness, Line& kept) {
    // Looks for the point farthest from the straight way, splits there and goes on with both
    // halves. Starting at the fineness means that nearer points never become a corner. A corner of
    // 0 stands for none, as the search begins at 1 or later. Only the end of a stretch is added;
    // the caller has its start already, so no corner comes twice.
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
        // From 1 to 5.5 north this adds 2 and 4. From 5.5 down to 1 the sign turns the count
        // around, from -4 to -2, and adds 4 and 2. A start on a step isn't repeated, and a level
        // stretch gets no points, so nothing is divided by 0.
        for (float north = std::floor(a.y * sign / kStep + 1) * kStep; north < b.y * sign; north += kStep) {
            bent.push_back({std::lerp(a.x, b.x, (north * sign - a.y) / (b.y - a.y)), north * sign});
        }
        bent.push_back(b);
    }
    return bent;
}

// Each stretch must have the other's ends strictly on both sides. Stretches that merely touch or
// share an end don't count, so a closed line doesn't cross itself where it closes.
static bool DoCross(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    const auto side = [](glm::dvec2 point, glm::dvec2 from, glm::dvec2 to) {
        return (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x);
    };
    return side(a, c, d) * side(b, c, d) < 0 && side(c, a, b) * side(d, a, b) < 0;
}

// With fewer corners, a coast may cross itself at a narrow inlet, and such an outline can't be filled. The other way round the
// loop behind it, all points stay and the line gets shorter.
static void Uncross(Line& line) {
    for (bool hasCrossed = true; hasCrossed;) {
        hasCrossed = false;
        for (size_t i = 0; i + 3 < line.size(); ++i) {
            for (size_t j = i + 2; j + 1 < line.size(); ++j) {
                if (!DoCross(line[i], line[i + 1], line[j], line[j + 1])) continue;
                // Turns round the points from i + 1 to j: with i = 0 and j = 3, the points 0 1 2 3
                // 4 become 0 3 2 1 4. Both ends of the line stay, so it still meets its
                // neighbours. The new stretches may cross others, hence another pass.
                std::reverse(line.begin() + std::ptrdiff_t(i) + 1, line.begin() + std::ptrdiff_t(j) + 1);
                hasCrossed = true;
            }
        }
    }
}

// Small islands keep their shape.
static Line Simplified(const Line& line, float fineness) {
    float wide = 0;
    for (Vec2 point : line) wide = std::max(wide, glm::distance(point, line[0]));
    Line kept{line[0]};
    // With a fineness of 0.1, an island that reaches 0.6 degrees from its first point is
    // simplified at 0.05 instead.
    Simplify(line, 0, line.size() - 1, std::min(fineness, wide / 12), kept);
    Uncross(kept);
    return kept;
}

static std::vector<Line> ReadLines(const Json& map, float fineness) {
    const auto pair = [](const Json& numbers) { return glm::dvec2(numbers.Items()[0].Number(), numbers.Items()[1].Number()); };
    const glm::dvec2 scale = pair(map["transform"]["scale"]), origin = pair(map["transform"]["translate"]);
    std::vector<Line> lines;
    for (const Json& steps : map["arcs"].Items()) {
        glm::dvec2 at(0);
        Line line;
        for (const Json& step : steps.Items()) {
            // Each step counts from the one before. They are summed in doubles before scaling, so
            // that rounding errors don't add up along a line.
            Vec2 place = (at += pair(step)) * scale + origin;
            if (!line.empty()) place.x -= 360 * std::round((place.x - line.back().x) / 360);  // on across the date line
            line.push_back(place);
        }
        // Bending comes last: its points lie on straight stretches, and simplifying would take
        // them out again.
        lines.push_back(Bent(Simplified(line, fineness)));
    }
    return lines;
}

// ---- countries ----

float Area(const std::vector<Vec2>& rim) {
    // Sums signed triangles from the origin; the remainder joins the last point to the first. The
    // unit square by way of (0,0), (0,1), (1,1), (1,0) runs clockwise and gives -1.
    float area = 0;
    for (size_t i = 0; i < rim.size(); ++i) {
        const Vec2 a = rim[i], b = rim[(i + 1) % rim.size()];
        area += (a.x * b.y - b.x * a.y) / 2;
    }
    return area;
}

// Antarctica's coast runs all around the pole: it is cut at the map's edge, and closed below.
static void CloseAtPole(Line& coast) {
    // The coast is made to run from west to east. Then it is turned so that it starts just after
    // passing the map's edge, which leaves a jump of 360 degrees where its old end meets its old
    // start, and the loop takes that out. The lines below go down the east edge, along the pole
    // and up the west edge.
    if (coast.back().x < coast[0].x) std::ranges::reverse(coast);
    const auto turns = [](Vec2 place) { return std::floor((place.x - kWestEdge) / 360); };
    const auto cut = std::ranges::adjacent_find(coast, std::less(), turns);
    if (cut != coast.end()) std::ranges::rotate(coast, cut + 1);
    for (size_t i = 1; i < coast.size(); ++i) coast[i].x -= 360 * std::round((coast[i].x - coast[i - 1].x) / 360);
    const float shift = 360 * turns(coast[0]);
    for (Vec2& place : coast) place.x = std::clamp(place.x - shift, kWestEdge, kWestEdge + 360);
    const Line below = Bent({{kWestEdge + 360, coast.back().y}, {kWestEdge + 360, -90}, {kWestEdge, -90}, {kWestEdge, coast[0].y}});
    coast.insert(coast.end(), below.begin(), below.end());
}

// Outlines name the lines that they are made of, backwards as ~number. What lies west of the map's edge comes to its east.
static std::vector<Vec2> Rim(const Json& outline, const std::vector<Line>& lines, bool clockwise) {
    Line places;
    for (const Json& number : outline.Items()) {
        const int64_t index = number.Int();
        // A copy, since the neighbour needs the same line the other way round. ~index turns -1
        // into 0 and -3 into 2. Later lines leave out their first point, which the line before has
        // brought.
        Line line = lines[size_t(index < 0 ? ~index : index)];
        if (index < 0) std::ranges::reverse(line);
        places.insert(places.end(), line.begin() + (places.empty() ? 0 : 1), line.end());
    }
    places.pop_back();  // the first one again
    for (size_t i = 1; i < places.size(); ++i) places[i].x -= 360 * std::round((places[i].x - places[i - 1].x) / 360);
    // After unrolling, an ordinary outline ends near its start. One that ends a turn away has gone
    // around the pole.
    if (std::abs(places.back().x - places[0].x) > 180) CloseAtPole(places);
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

// The pointers lead into the shape's own JSON and last no longer than it does.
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
        // Several shapes may have the same id, and their lands gather in one country.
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
            // The rim runs clockwise and counts below 0, the holes above: a rim of -10 with a hole
            // of 2 leaves 8. The country's area is summed here, before small islands go, so they
            // still count in it.
            float area = -Area(land.rim);
            for (const auto& hole : land.holes) area -= Area(hole);
            country.area += area * kSquareKilometres;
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
        // A border goes to just one side, or it would be drawn twice: to AR for AR and CL.
        // Nobody's land is taken out of the list later, so for AQ and EG it goes to EG.
        const std::string& side = *sides.begin() == kNobody ? *sides.rbegin() : *sides.begin();
        std::ranges::find(all, side, &Country::id)->borders.push_back(std::move(border));
    }
    return all;
}

// Moves nobody's land out of the list, so that what follows sees only countries. Without any, the
// result is an empty country.
Country TakeNobodysLand(std::vector<Country>& countries) {
    const auto found = std::ranges::find(countries, kNobody, &Country::id);
    if (found == countries.end()) return {};
    Country land = std::move(*found);
    countries.erase(found);
    return land;
}
