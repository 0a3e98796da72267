// earth_layers FOLDER: paints what the lesson "Inside the Earth" shows: the faces of the cut through each layer, and the
// pictures of its texts. All from formulas.
#include <cmath>
#include <cstdio>
#include <functional>

#include "engine/math/color.h"
#include "engine/platform/picture.h"

namespace {


// The same numbers give the same result, from 0 to 1 with both ends included. The unsigned
// arithmetic may overflow and simply wraps, also for negative places.
float Hash(int x, int y, int z = 0) {
    uint32_t h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + uint32_t(z) * 2246822519u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return float((h ^ (h >> 16)) & 0xffff) / 65535.f;
}

// Goes from 0 at from to 1 at to, level at both ends. The limits may also fall: Soft(-0.3, -0.6,
// -0.45) is 0.5. They must not be equal.
float Soft(float from, float to, float x) {
    const float t = std::clamp((x - from) / (to - from), 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

// Blends the random values at the eight corners of a cell. Soft is level at 0 and 1, so no creases
// show where cells meet, and floor rather than a plain cast keeps the cells even below zero.
float Noise(Vec3 at) {
    const Vec3 cell = glm::floor(at), rest = at - cell;
    const int x = int(cell.x), y = int(cell.y), z = int(cell.z);
    const float right = Soft(0, 1, rest.x), up = Soft(0, 1, rest.y);
    const auto layer = [&](int i) {
        return std::lerp(std::lerp(Hash(x, y, i), Hash(x + 1, y, i), right), std::lerp(Hash(x, y + 1, i), Hash(x + 1, y + 1, i), right), up);
    };
    return std::lerp(layer(z), layer(z + 1), Soft(0, 1, rest.z));
}
float Noise(Vec2 at) { return Noise(Vec3(at, 0)); }

// Five layers weigh 0.5, 0.25 and so on, together 0.969, hence the division. The factor is not
// quite 2 and each layer is shifted, so that the corners of their cells do not lie on top of each
// other.
float Clouds(Vec3 at) {  // from 0 to 1
    float sum = 0, share = 0.5f;
    for (int i = 0; i < 5; ++i, share /= 2, at = at * 2.03f + Vec3(17.3f, 9.1f, 4.7f)) sum += Noise(at) * share;
    return sum / 0.97f;
}
float Clouds(Vec2 at) { return Clouds(Vec3(at, 0)); }

struct Shade {
    float at;
    Vec3 color;
};

// The shades must be sorted by at, and there must be at least one. Below the first and above the
// last, their own colors hold. In the mantle's cut, 0.6 lies between 0.55 and 0.68, so the second
// color has a share of 0.38.
Vec3 Mixed(const std::vector<Shade>& shades, float at) {
    for (size_t i = 1; i < shades.size(); ++i) {
        if (at > shades[i].at) continue;
        const float share = std::clamp((at - shades[i - 1].at) / (shades[i].at - shades[i - 1].at), 0.f, 1.f);
        return glm::mix(shades[i - 1].color, shades[i].color, share);
    }
    return shades.back().color;
}

void Paint(const std::string& path, Int2 size, const std::function<Vec3(Vec2 place)>& colorOf) {  // place: 0 to 1, from below
    Picture picture(size.x, size.y);
    for (int y = 0; y < size.y; ++y) {
        for (int x = 0; x < size.x; ++x) {
            // Taken at the middle of the pixel. Colors run from 0 to 255 and may go beyond; they
            // are clamped before the half for rounding is added, so that 255.5 still becomes 255.
            const Vec3 color = colorOf({(float(x) + 0.5f) / float(size.x), (float(y) + 0.5f) / float(size.y)});
            uint8_t* pixel = picture.At(x, y);
            for (int channel : {0, 1, 2}) pixel[channel] = uint8_t(std::clamp(color[channel], 0.f, 255.f) + 0.5f);
            pixel[3] = 255;
        }
    }
    WriteBytes(path, EncodeJpeg(picture, 90));
}

// Half a disc, as far as the layer reaches: the distance from the middle is 1 at its rim. Streams of hot and cooler
// matter are drawn out of the noise by bending it.
void PaintCut(const std::string& path, const std::vector<Shade>& shades, float streams, float fineness) {
    Paint(path, {512, 1024}, [&](Vec2 place) {
        // The middle of the disc is at the left edge, halfway up. The picture is twice as high as
        // wide, so the rim stays round.
        const Vec2 at(place.x, place.y * 2 - 1);
        const float away = Length(at);
        const Vec2 bend(Clouds(at * fineness), Clouds(at * fineness + Vec2(5, 31)));
        const float flow = Clouds(at * fineness * 1.3f + bend * 2.6f) - 0.5f;
        // The flow lies between -0.5 and 0.5 and moves the place where the shade is looked up.
        // With streams at 0.1 that is at most 0.05, and the mantle keeps its rings; with 0.8 it is
        // up to 0.4, and the outer core is stirred through.
        return Mixed(shades, away + flow * streams) * (1 + flow * 0.15f);
    });
}

// Wraps around a ball without a seam.
void PaintSkin(const std::string& path, Vec3 dark, Vec3 bright, float fineness) {
    Paint(path, {1024, 512}, [&](Vec2 place) {
        const float east = place.x * 2 * kPi, north = (place.y - 0.5f) * kPi;
        // The noise is taken on a ball in space. The left and right edges of the picture meet
        // there, and each pole is one point.
        const Vec3 at = Vec3(std::cos(east) * std::cos(north), std::sin(north), std::sin(east) * std::cos(north)) * fineness;
        const Vec3 bend(Clouds(at), Clouds(at + Vec3(7)), Clouds(at + Vec3(19)));
        return glm::mix(dark, bright, Soft(0.25f, 0.75f, Clouds(at + bend * 2.2f)));
    });
}

// Curtains of green light behind hills, mirrored in a lake.
Vec3 Aurora(Vec2 place) {
    constexpr float kShore = 0.3f;
    const bool isWater = place.y < kShore;
    // Below the shore the sky is read upside down: 0.1 shows what stands at 0.5. The noise changes
    // much faster upwards than sideways, which makes flat ripples.
    const Vec2 at(place.x, isWater ? 2 * kShore - place.y + (Noise(Vec2(place.x * 9, place.y * 160)) - 0.5f) * 0.03f : place.y);
    const float hills = kShore + 0.05f + 0.13f * Clouds(Vec2(at.x * 3.1f, 4)), wood = kShore + 0.012f + 0.035f * Clouds(Vec2(at.x * 40, 8));
    Vec3 color = glm::mix(Vec3(30, 62, 84), Vec3(9, 16, 38), Soft(kShore, 1, at.y));
    // Stars fall on about one in 660 cells of a grid as fine as the picture.
    if (Hash(int(at.x * 960), int(at.y * 540)) > 0.9985f) color += Vec3(130);
    for (int i = 0; i < 3; ++i) {
        const float number = float(i), foot = 0.5f + 0.1f * number + 0.12f * std::sin(at.x * (4 + number * 1.7f) + number * 2.1f);
        const float rays = 0.55f + 0.45f * Noise(Vec2(at.x * (70 - 16 * number) + at.y * 3, number * 9));
        // Light sets in sharply around the curtain's foot and fades slowly upwards, so the lower
        // edge is the crisp one.
        const float light = Soft(foot - 0.03f, foot + 0.02f, at.y) * std::exp(-(at.y - foot) * (5.5f - number)) * rays;
        color += glm::mix(Vec3(70, 235, 150), Vec3(150, 80, 190), Soft(foot + 0.1f, foot + 0.45f, at.y)) * light * 0.75f;
    }
    // Hills and wood come after stars and curtains in order to hide them. The wood stays below
    // 0.35, where the lowest hills begin, so it must be painted last.
    if (at.y < hills) color = Vec3(15, 33, 44);
    if (at.y < wood) color = Vec3(7, 15, 20);
    return isWater ? color * 0.62f + Vec3(3, 8, 12) : color;
}

// The two kinds of crust, not to scale: a thin dark floor under the sea, thick light land with mountains and their roots.
Vec3 Crust(Vec2 place) {
    // The same peaks raise the surface and, by nine tenths, push the root down. Crust is 0.1 thick
    // under the sea, 0.38 under flat land and almost 0.8 under the highest mountains.
    const float land = Soft(0.42f, 0.6f, place.x), peaks = land * (0.05f + 0.16f * Soft(0.66f, 0.82f, place.x) * (1 - Soft(0.84f, 0.98f, place.x)));
    const float rough = (Clouds(Vec2(place.x * 14, 3)) - 0.5f) * 0.05f * land;
    const float sea = 0.7f, floor = std::lerp(0.56f, 0.72f, land) + peaks + rough;
    const float root = std::lerp(0.46f, 0.34f, land) - peaks * 0.9f;
    // From here on the order of the questions matters: sky, water, crust, then what lies below.
    // Water is reached only where the floor is below the sea's level, so the limits of its Soft
    // never coincide.
    if (place.y > std::max(floor, sea)) return glm::mix(Vec3(214, 236, 246), Vec3(126, 188, 224), Soft(sea, 1, place.y));
    if (place.y > floor) return glm::mix(Vec3(16, 62, 108), Vec3(44, 132, 186), Soft(floor, sea, place.y));
    const float grain = Clouds(place * Vec2(26, 18)) - 0.5f, layers = std::sin((place.y - floor) * 130 + Clouds(place * 5.f) * 5);
    if (place.y > root) {
        const Vec3 stone = glm::mix(Vec3(92, 88, 92), Vec3(205, 168, 128), land) + Vec3(grain * 46 + layers * 8);
        // A thin skin on the land alone: snow where the surface is above 0.84, grass elsewhere.
        return place.y > floor - 0.012f && land > 0.6f ? (floor > 0.84f ? Vec3(244, 247, 250) : Vec3(104, 152, 74)) : stone;
    }
    return glm::mix(Vec3(196, 74, 36), Vec3(132, 42, 28), Soft(0, root, place.y)) * (1 + grain * 0.3f);
}

// Half of a cut volcano, from its axis outwards: layers of ash and lava, the vent, and the chamber below. It fits the
// shape in InsideTheEarth/mountain.xml.
Vec3 Volcano(Vec2 place) {
    constexpr float kBottom = -1.1f, kTop = 0.95f;
    const float x = place.x * 2, y = kBottom + place.y * (kTop - kBottom);
    const float slope = kTop * std::exp(-std::max(x - 0.16f, 0.f) * 1.55f), grain = Clouds(Vec2(x, y) * 14.f) - 0.5f;
    const float rough = Clouds(Vec2(x, y) * 3.f) * 0.12f;

    const float vent = 0.05f + 0.025f * Noise(Vec2(y * 7, 3)) + 0.05f * Soft(-0.3f, -0.6f, y);
    const float chamber = Length(Vec2(x / 0.95f, (y + 0.78f) / 0.25f)) - 0.14f * Clouds(Vec2(x * 4, y * 4));
    // Below zero inside the vent or the chamber; the smaller of the two values joins both into one
    // body. Outside, it grows with the distance and fades the glow in the last line.
    const float hot = std::min((x - vent) * 9, (chamber - 0.9f) * 2.4f);
    if (hot < 0) return glm::mix(Vec3(255, 150, 24), Vec3(255, 226, 110), Soft(0, -0.7f, hot + grain * 0.5f));

    const bool isCone = y > 0.02f - x * 0.03f;
    // In the cone the layers are counted down from the slope, so they run parallel to it; below
    // they lie nearly flat. Every whole number begins a new layer.
    const float layer = isCone ? (slope - y) * 15 + rough * 10 : (y + 0.06f * std::sin(x * 2.2f)) * 17 + rough * 6;
    // Odd layers are dark. Taking the floor before the absolute value keeps the layers around zero
    // equally thick: -2.4 belongs to layer -3.
    const bool isDark = std::fmod(std::abs(std::floor(layer)), 2.f) > 0.5f;
    const Vec3 stone = isCone ? (isDark ? Vec3(92, 70, 66) : Vec3(158, 122, 100)) : (isDark ? Vec3(176, 146, 112) : Vec3(206, 180, 142));
    return glm::mix(Vec3(226, 84, 30), stone * (1 + grain * 0.3f), Soft(0, 0.3f, hot));
}

// The mountain from outside, from its foot below to the crater above: earth, woods, bare rock, fresh lava.
Vec3 Slope(Vec2 place) {
    // The picture's width is bent into a ring, so its left and right edges fit together around the
    // mountain.
    const Vec3 ring(std::cos(place.x * 2 * kPi) * 3, place.y * 9, std::sin(place.x * 2 * kPi) * 3);
    // Noise moves the height by up to 0.15 either way, which frays the borders between the zones.
    const float high = place.y + (Clouds(ring) - 0.5f) * 0.3f, grain = Clouds(ring * 5.f) - 0.5f;
    const Vec3 color = Mixed({{0.08f, {150, 122, 92}}, {0.12f, {96, 134, 66}}, {0.5f, {72, 112, 58}}, {0.62f, {128, 106, 86}}, {0.86f, {96, 78, 74}}, {1, {62, 50, 52}}}, high);
    return color * (1 + grain * 0.5f);
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::fprintf(stderr, "earth_layers FOLDER\n");
        return 2;
    }
    const std::string folder = std::string(arguments[1]) + "/";
    PaintCut(folder + "mantle_cut.jpg", {{0.55f, {247, 176, 72}}, {0.68f, {228, 122, 48}}, {0.84f, {196, 74, 40}}, {0.93f, {158, 48, 32}}, {1, {112, 32, 26}}}, 0.1f, 3);
    PaintCut(folder + "outer_core_cut.jpg", {{0.3f, {255, 236, 120}}, {0.6f, {255, 212, 40}}, {1, {255, 178, 20}}}, 0.8f, 3.4f);
    PaintSkin(folder + "mantle.jpg", {112, 30, 24}, {206, 76, 40}, 2.6f);
    PaintSkin(folder + "outer_core.jpg", {244, 150, 16}, {255, 226, 80}, 2);
    PaintSkin(folder + "inner_core.jpg", {244, 222, 158}, {255, 252, 238}, 3);
    Paint(folder + "aurora.jpg", {960, 540}, Aurora);
    Paint(folder + "crust.jpg", {960, 540}, Crust);
    Paint(folder + "slope.jpg", {1024, 512}, Slope);
    Paint(folder + "volcano_cut.jpg", {1024, 1024}, Volcano);
    return 0;
}
