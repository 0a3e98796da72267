// globe_maps LAND.json FOLDER: paints the maps of the lessons' globe into the folder, "earth.jpg" and "clouds.png".
// The coasts are those of Natural Earth (public domain), as the npm package world-atlas has them in land-50m.json.
#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/content/json.h"
#include "engine/math/color.h"
#include "engine/platform/picture.h"

static constexpr int kWidth = 4096, kHeight = 2048;

using Grid = std::vector<float>;  // rows from the south pole to the north pole, columns from 180 degrees west to east

// ---- coasts ----

struct Outline {
    std::vector<Vec2> points;  // degrees east and north; beyond 180 degrees they go on
    bool isLake = false;
};

static Vec2 Pair(const Json& numbers) { return {float(numbers.Items()[0].Number()), float(numbers.Items()[1].Number())}; }

// Land that lies across the edge of the map stays in one piece; Antarctica, which goes all around, gets its pole.
static void Unroll(std::vector<Vec2>& points) {
    // A step from 179 to -179 becomes one from 179 to 181. The point before has already been
    // moved, so whole turns add up along the outline.
    for (size_t i = 1; i < points.size(); ++i) points[i].x -= 360 * std::round((points[i].x - points[i - 1].x) / 360);
    // An outline that comes back to its start ends near it. One that has gone around the globe
    // ends a full turn away; it is led down to the pole below its last point and along the pole to
    // below its first.
    if (std::abs(points.back().x - points.front().x) < 180) return;
    points.insert(points.end(), {{points.back().x, -90}, {points.front().x, -90}});
}

// With four rows to a pixel, the place 0, 0 lands at 2048, 4096. Places beyond 180 degrees land
// beyond the width, and PaintLand wraps them.
static Vec2 ToPixels(Vec2 place, int rows) { return (place + Vec2(180, 90)) / Vec2(360, 180) * Vec2(kWidth, kHeight * rows); }

// Corners are steps on a grid; outlines name the lines they are made of, backwards as ~number.
static std::vector<Outline> ReadCoasts(const Json& map) {
    const Vec2 scale = Pair(map["transform"]["scale"]), origin = Pair(map["transform"]["translate"]);
    std::vector<std::vector<Vec2>> lines;
    for (const Json& line : map["arcs"].Items()) {
        // Each line starts anew from zero. The steps are summed on the grid and scaled afterwards,
        // so no rounding of degrees adds up along the line.
        Vec2 at(0);
        auto& points = lines.emplace_back();
        for (const Json& step : line.Items()) {
            at += Pair(step);
            points.push_back(at * scale + origin);
        }
    }
    std::vector<Outline> coasts;
    for (const Json& land : map["objects"]["land"]["geometries"].Items()) {
        for (const Json& outlines : land["arcs"].Items()) {
            for (const Json& outline : outlines.Items()) {
                Outline& coast = coasts.emplace_back();
                // The first outline of a piece of land is its outer coast, those after it are
                // holes. Addresses are compared, so the loop must go through the list itself and
                // not through copies.
                coast.isLake = &outline != &outlines.Items().front();
                for (const Json& number : outline.Items()) {
                    const int64_t index = number.Int();
                    std::vector<Vec2> points = lines[size_t(index < 0 ? ~index : index)];
                    if (index < 0) std::ranges::reverse(points);
                    coast.points.insert(coast.points.end(), points.begin(), points.end());
                }
                Unroll(coast.points);
            }
        }
    }
    return coasts;
}

// How much of each pixel is land, from four rows of spans for each row of pixels.
static Grid PaintLand(const std::vector<Outline>& coasts) {
    static constexpr int kRows = 4;
    Grid land(size_t(kWidth) * kHeight);
    // Shared by all outlines. Each one clears the rows it has touched, or its crossings would pair
    // up with those of the next.
    std::vector<std::vector<float>> crossings(size_t(kHeight) * kRows);
    for (const Outline& coast : coasts) {
        int lowest = kHeight * kRows, highest = 0;
        for (size_t i = 0; i < coast.points.size(); ++i) {
            Vec2 a = ToPixels(coast.points[i], kRows), b = ToPixels(coast.points[(i + 1) % coast.points.size()], kRows);
            if (a.y > b.y) std::swap(a, b);
            // An edge counts for the rows whose middle it crosses, its lower end included and its
            // upper end not. From 2.5 to 4.5 these are rows 2 and 3, and the edge that goes on
            // from 4.5 takes row 4. So a corner is never counted twice, and each row gets an even
            // number of crossings.
            for (int y = std::max(0, int(std::ceil(a.y - 0.5f))); float(y) + 0.5f < b.y && y < kHeight * kRows; ++y) {
                crossings[size_t(y)].push_back(a.x + (b.x - a.x) * (float(y) + 0.5f - a.y) / (b.y - a.y));
                lowest = std::min(lowest, y);
                highest = std::max(highest, y);
            }
        }
        // An outline that crosses no row's middle leaves lowest above highest, and nothing
        // happens.
        for (int y = lowest; y <= highest; ++y) {
            auto& row = crossings[size_t(y)];
            std::ranges::sort(row);
            float* pixels = &land[size_t(y / kRows) * kWidth];
            // Sorted crossings alternate between entering and leaving, so each pair is a span
            // inside the outline.
            for (size_t i = 0; i + 1 < row.size(); i += 2) {
                for (int x = int(std::floor(row[i])); float(x) < row[i + 1]; ++x) {
                    // A span from 2.25 to 4.5 covers 0.75 of pixel 2, all of pixel 3 and half of
                    // pixel 4. Each of the four rows adds a quarter of that, and lakes take their
                    // share away again.
                    const float share = std::min(float(x + 1), row[i + 1]) - std::max(float(x), row[i]);
                    pixels[(x + 2 * kWidth) % kWidth] += share / kRows * (coast.isLake ? -1.f : 1.f);
                }
            }
            row.clear();
        }
    }
    // Clamped after the last outline, as lakes need the full sum to subtract from.
    for (float& share : land) share = std::clamp(share, 0.f, 1.f);
    return land;
}

// The mean around each pixel, equally wide on the sphere everywhere.
static Grid Blurred(Grid grid, float degrees) {
    // A second round over the first one's result turns the hard-edged mean into one that falls off
    // towards its rim.
    for (int round = 0; round < 2; ++round) {
        Grid next(grid.size());
        for (int y = 0; y < kHeight; ++y) {
            const float latitude = (float(y) + 0.5f) / kHeight * 180 - 90;
            // Columns crowd together towards the poles, so the window widens there. For 0.35
            // degrees it reaches 3 pixels to each side at the equator and 7 at about 60 degrees.
            // The limits keep it finite at the poles and within half the row.
            const int reach = std::min(kWidth / 4, int(degrees / 360 * kWidth / std::max(std::cos(latitude / kDegrees), 0.02f)));
            const float* row = &grid[size_t(y) * kWidth];
            double sum = 0;
            // The sum slides along: one pixel enters, one leaves, and the cost does not depend on
            // the window's width. It is a double so that rounding hardly builds up over the row.
            // Columns wrap around the globe.
            for (int x = -reach; x <= reach; ++x) sum += row[(x + kWidth) % kWidth];
            for (int x = 0; x < kWidth; ++x) {
                next[size_t(y) * kWidth + size_t(x)] = float(sum / (2 * reach + 1));
                sum += row[(x + reach + 1) % kWidth] - row[(x - reach + kWidth) % kWidth];
            }
        }
        const int reach = int(degrees / 180 * kHeight);
        for (int x = 0; x < kWidth; ++x) {
            // Rows do not wrap: beyond a pole the last row is repeated.
            const auto at = [&](int y) { return next[size_t(std::clamp(y, 0, kHeight - 1)) * kWidth + size_t(x)]; };
            double sum = 0;
            for (int y = -reach; y <= reach; ++y) sum += at(y);
            for (int y = 0; y < kHeight; ++y) {
                grid[size_t(y) * kWidth + size_t(x)] = float(sum / (2 * reach + 1));
                sum += at(y + reach + 1) - at(y - reach);
            }
        }
    }
    return grid;
}

// ---- noise on the sphere ----

static float Dice(int x, int y, int z) {
    // Unsigned numbers wrap on overflow, also for negative cells. The 24 bits kept at the end fit
    // into a float exactly.
    unsigned n = unsigned(x) * 374761393u + unsigned(y) * 668265263u + unsigned(z) * 2147483647u;
    n = (n ^ (n >> 13)) * 1274126177u;
    return float((n ^ (n >> 16)) & 0xffffff) / float(0xffffff);
}

static float Noise(Vec3 at) {
    const Vec3 cell = glm::floor(at);
    Vec3 f = at - cell;
    // Makes the blend level at the faces of each cell, so that no creases show there.
    f = f * f * (3.f - 2.f * f);
    const int x = int(cell.x), y = int(cell.y), z = int(cell.z);
    const auto edge = [&](int dy, int dz) { return glm::mix(Dice(x, y + dy, z + dz), Dice(x + 1, y + dy, z + dz), f.x); };
    return glm::mix(glm::mix(edge(0, 0), edge(1, 0), f.y), glm::mix(edge(0, 1), edge(1, 1), f.y), f.z);
}

// Each layer is finer and turned, so that no grid shows through.
static Vec3 Finer(Vec3 at) {
    // The three rows are a pure rotation, so lengths change by the factor 2.05 alone.
    return Vec3(0.6f * at.x + 0.8f * at.z, 0.8f * at.y + 0.36f * at.z - 0.48f * at.x, 0.48f * at.z - 0.64f * at.x - 0.6f * at.y) * 2.05f +
           Vec3(7.1f, 3.7f, 9.2f);
}

// The weights halve from 0.5, so six layers stay within 0.492 of zero. Fewer layers are quicker
// and smoother.
static float Layers(Vec3 at, int count = 6) {  // -0.5 to 0.5
    float sum = 0, weight = 0.5f;
    for (int i = 0; i < count; ++i, weight *= 0.5f) {
        sum += (Noise(at) - 0.5f) * weight;
        at = Finer(at);
    }
    return sum;
}

// Noise at 0.5 gives the full height, at 0 or 1 none. The fold leaves sharp crests along the lines
// where the noise crosses its middle.
static float Ridges(Vec3 at) {
    float sum = 0, weight = 0.5f;
    for (int i = 0; i < 6; ++i, weight *= 0.5f) {
        sum += (1 - std::abs(Noise(at) * 2 - 1)) * weight;
        at = Finer(at);
    }
    return sum;
}

// ---- what grows where ----

struct Region {
    float east, north, width, height;  // degrees
};

// Each region is an ellipse with its middle at east and north, and width and height are measured
// right across it. The result is 1 well inside and 0 well outside, and fray shifts the border.
// Overlapping regions do not add up; the strongest counts.
static float Within(const std::vector<Region>& regions, float east, float north, float fray) {
    float most = 0;
    for (const Region& region : regions) {
        // The remainder takes the short way around the globe: from 170 to -179 degrees it is 11
        // and not -349.
        const float x = std::remainder(east - region.east, 360.f) / region.width * 2, y = (north - region.north) / region.height * 2;
        most = std::max(most, 1 - glm::smoothstep(0.55f, 1.25f, std::sqrt(x * x + y * y) + fray));
    }
    return most;
}

static const std::vector<Region> kDeserts{{5, 24, 44, 17},   {27, 24, 20, 16}, {45, 23, 24, 22},  {57, 30, 16, 12},   {70, 27, 10, 8},
                                          {60, 42, 22, 10},  {83, 39, 18, 8},  {104, 42, 22, 8},  {133, -25, 34, 18}, {122, -23, 14, 14},
                                          {20, -24, 13, 14}, {14, -22, 6, 18}, {-69, -23, 5, 14}, {-68, -42, 8, 16},  {-112, 33, 14, 11},
                                          {-104, 28, 9, 9},  {44, 7, 12, 12}};
static const std::vector<Region> kRainforests{{-62, -4, 30, 18}, {-53, 2, 12, 8},  {-76, 3, 8, 12},   {21, 0, 24, 12},   {9, 5, 12, 6},
                                              {-9, 6, 8, 5},     {102, 2, 14, 14}, {114, 0, 14, 12},  {139, -5, 22, 10}, {121, -2, 8, 8},
                                              {100, 16, 12, 16}, {-85, 13, 8, 8},  {-48, -24, 7, 12}, {49, -18, 5, 16},  {123, 12, 8, 14}};
static const std::vector<Region> kMountains{
    {86, 33, 28, 9},   {72, 38, 12, 9},    {85, 43, 18, 5},    {98, 29, 10, 10},    {-72, -14, 8, 24}, {-70, -32, 5, 20},
    {-77, -2, 5, 14},  {-112, 44, 12, 18}, {-120, 52, 14, 16}, {-106, 39, 7, 8},    {-145, 62, 26, 6}, {10, 46.5f, 10, 3},
    {44, 42.5f, 9, 3}, {59, 60, 5, 22},    {38, 9, 9, 9},      {50, 33, 14, 8},     {-3, 32, 8, 4},    {14, 63, 8, 14},
    {140, 65, 26, 10}, {95, 51, 16, 6},    {138, 36, 5, 5},    {170, -43.5f, 5, 6}, {148, -35, 5, 5},  {29, -29, 4, 4}};
// Antarctica is not listed, as LandColor covers all land in the far south.
static const std::vector<Region> kIce{{-41, 73, 36, 28}, {-80, 80, 34, 10}, {-20, 65, 3, 1.5f},
                                      {60, 77, 16, 6},   {20, 79, 16, 5},   {97, 80, 14, 5}};

// The text must be a color that ParseColor can read, since its result is used at once. Parts run
// from 0 to 1, as Painted expects.
static Vec3 Paint(const char* hex) {
    const Color color = *ParseColor(hex);
    return {color.r, color.g, color.b};
}

static Vec3 LandColor(float east, float north, Vec3 at) {
    static const Vec3 rainforest = Paint("#2C8442"), green = Paint("#62A94F"), savanna = Paint("#9DB85C"), taiga = Paint("#438A5A"),
                      steppe = Paint("#B8BE74"), desert = Paint("#EBD59C"), tundra = Paint("#A9B795"), rock = Paint("#A58F72"),
                      snow = Paint("#F6FAFD");
    const float patches = Layers(at * 5.f), grain = Layers(at * 24.f, 5), fray = Layers(at * 8.f) * 1.9f + grain * 0.5f;
    // Degrees from the equator, moved by noise up to 7 either way, so that the belts of plants do
    // not end along parallels.
    const float far = std::abs(north) + patches * 14;
    // From here each mix lies over the ones before, so the order decides what covers what: belts
    // by latitude, rainforest, desert, mountains, and ice over all.
    Vec3 color = glm::mix(savanna, green, glm::smoothstep(14.f, 38.f, far));
    color = glm::mix(color, taiga, glm::smoothstep(48.f, 58.f, far));
    color = glm::mix(color, tundra, glm::smoothstep(64.f, 71.f, far));
    color = glm::mix(color, steppe, glm::smoothstep(0.05f, 0.3f, patches + grain * 0.5f) * 0.6f);
    color = glm::mix(color, rainforest, Within(kRainforests, east, north, fray));
    const float dry = Within(kDeserts, east, north, fray);
    // Steppe is complete at 0.5, while desert sets in at 0.3 and is full at 0.9. So every desert
    // gets a rim of steppe.
    color = glm::mix(color, steppe, std::min(dry * 2, 1.f));
    color = glm::mix(color, desert * (1 + grain * 0.25f), glm::smoothstep(0.3f, 0.9f, dry));
    const float height = Within(kMountains, east, north, fray * 0.7f) * Ridges(at * 30.f);
    color = glm::mix(color, rock, glm::smoothstep(0.2f, 0.75f, height) * 0.75f);
    // The snow line sinks towards the poles: at 60 degrees, 0.072 is added, and snow begins at a
    // height of about 0.67 instead of 0.74.
    color = glm::mix(color, snow, glm::smoothstep(0.74f, 0.95f, height + std::abs(north) * 0.0012f) * 0.9f);
    // The limits fall on purpose: the value rises from 0 at 61 degrees south to 1 at 64.
    const float cold = std::max(Within(kIce, east, north, fray * 0.5f), glm::smoothstep(-61.f, -64.f, north));
    return glm::mix(color, snow, glm::smoothstep(0.3f, 0.6f, cold));
}

// A point on the ball of radius 1, with y towards the north pole; 0, 0 is (0, 0, 1) and 90 degrees
// east is (1, 0, 0). Noise taken there has no seam at 180 degrees and is not squeezed at the
// poles.
static Vec3 Direction(float east, float north) {
    const float around = std::cos(north / kDegrees);
    return {std::sin(east / kDegrees) * around, std::sin(north / kDegrees), std::cos(east / kDegrees) * around};
}

// Asks color for every pixel, with its numbers, its degrees and its point on the ball, and expects
// four parts from 0 to 1. Row 0 is the southernmost, as in Grid, so PaintEarth can use the same
// index for both.
template <class Color>
static Picture Painted(int width, int height, Color color) {
    Picture picture(width, height);
    for (int y = 0; y < height; ++y) {
        const float north = (float(y) + 0.5f) / float(height) * 180 - 90;
        for (int x = 0; x < width; ++x) {
            const float east = (float(x) + 0.5f) / float(width) * 360 - 180;
            const Vec4 pixel = color(x, y, east, north, Direction(east, north));
            for (int i = 0; i < 4; ++i) picture.At(x, y)[i] = uint8_t(std::clamp(pixel[i], 0.f, 1.f) * 255 + 0.5f);
        }
    }
    return picture;
}

static Picture PaintEarth(const Grid& land) {
    static const Vec3 deep = Paint("#0E4290"), open = Paint("#1A5FB4"), shallow = Paint("#3FA9DE"), surf = Paint("#8FE0EE"),
                      ice = Paint("#E8F3F8");
    // Blurred land reaches out over the water and tells how near a coast is: the narrow one for
    // surf and the darker edge of the land, the wide one for shallow water.
    const Grid coast = Blurred(land, 0.35f), shelf = Blurred(land, 1.6f);
    return Painted(kWidth, kHeight, [&](int x, int y, float east, float north, Vec3 at) {
        const size_t i = size_t(y) * kWidth + size_t(x);
        Vec3 sea = glm::mix(deep, open, glm::smoothstep(-0.25f, 0.3f, Layers(at * 3.f) + Layers(at * 11.f) * 0.5f));
        sea = glm::mix(sea, shallow, glm::smoothstep(0.02f, 0.5f, shelf[i] + Layers(at * 12.f, 4) * 0.1f) * 0.8f);
        sea = glm::mix(sea, surf, glm::smoothstep(0.12f, 0.5f, coast[i]) * 0.55f);
        sea = glm::mix(sea, ice, glm::smoothstep(80.f, 86.f, north + Layers(at * 9.f) * 14));
        // Light from the north-west shows the relief; a darker edge sets the land off from its bright waters.
        const float relief = Ridges(at * 26.f) - Ridges(Direction(east - 0.3f, north + 0.3f) * 26.f);
        // The costly color of the land is worked out only where there is some. Elsewhere the sea
        // stands in, and the last mix gives it no share.
        Vec3 ground = land[i] > 0 ? LandColor(east, north, at) * (1 + relief * 0.45f) : sea;
        // Inland the blurred value is near 1 and nothing changes; at the coast it is about a half,
        // and the ground is darkened to 0.86.
        ground *= 0.86f + 0.14f * glm::smoothstep(0.5f, 0.85f, coast[i]);
        return Vec4(glm::mix(sea, ground, land[i]), 1);
    });
}

// Bands of weather: few clouds over the deserts, many over the southern seas, stirred by their own noise.
static Picture PaintClouds() {
    return Painted(2048, 1024, [](int, int, float, float north, Vec3 at) {
        const Vec3 stir(Layers(at * 2.5f, 4), Layers(at * 2.5f + 31.f, 4), Layers(at * 2.5f + 57.f, 4));
        // The place is stretched more along the axis than across it, which draws the clouds out
        // from east to west, and then shifted by three separate noises, which curls them.
        const Vec3 drawn = at * Vec3(3.2f, 5.5f, 3.2f) + stir * 3.4f;
        // The wave is highest at 4 degrees north and lowest 27 degrees to either side, at 31 north
        // and 23 south. The second part thickens the clouds south of 30 degrees south, fully from
        // 55 on.
        const float band = 0.10f * std::cos((north - 4) / 27 * kPi) + 0.05f * glm::smoothstep(-30.f, -55.f, north);
        const float thick = Layers(drawn, 7) + Layers(drawn * 5.f + 11.f, 4) * 0.35f + band;
        // White throughout; only the opacity varies, from nothing to 0.92.
        return Vec4(1, 1, 1, glm::smoothstep(0.10f, 0.34f, thick) * 0.92f);
    });
}

int main(int count, char** arguments) {
    const auto text = count == 3 ? ReadText(arguments[1]) : std::nullopt;
    if (!text) {
        std::fputs("globe_maps LAND.json FOLDER\n", stderr);
        return 2;
    }
    const std::string folder = arguments[2];
    const Grid land = PaintLand(ReadCoasts(Json::Parse(*text)));
    // The clouds are painted only after the earth has been written; a failure of either gives 1, a
    // wrong call or an unreadable file 2.
    const bool done =
        WriteBytes(folder + "/earth.jpg", EncodeJpeg(PaintEarth(land), 82)) && WriteBytes(folder + "/clouds.png", EncodePng(PaintClouds()));
    return done ? 0 : 1;
}
