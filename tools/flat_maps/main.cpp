// flat_maps EARTH.jpg FOLDER: draws the globe's map in other projections for the lesson about maps, with circles that
// are all equally large on the globe.
#include <cmath>
#include <cstdio>
#include <functional>

#include "engine/math/color.h"
#include "engine/platform/picture.h"

namespace {

constexpr float kPi = 3.14159265f;
constexpr float kCircle = 6.5f * kPi / 180;  // radius
constexpr float kStep = 30 * kPi / 180;      // between the circles and between the lines

struct Place {
    float longitude, latitude;
};
// Which place a point of the paper shows; none beyond the map's edge. x and y go from -1 to 1.
using Projection = std::function<std::optional<Place>(Vec2 point)>;

std::optional<Place> Mercator(Vec2 point) {
    const float top = std::asinh(std::tan(82 * kPi / 180));
    return Place{point.x * kPi, std::atan(std::sinh(point.y * top))};
}

// Keeps areas: B. Šavrič, T. Patterson and B. Jenny described it in 2018.
std::optional<Place> EqualEarth(Vec2 point) {
    constexpr float a = 1.340264f, b = -0.081106f, c = 0.000893f, d = 0.003796f;
    const auto height = [&](float t) { return t * (a + b * t * t + std::pow(t, 6.f) * (c + d * t * t)); };
    const auto slope = [&](float t) { return a + 3 * b * t * t + std::pow(t, 6.f) * (7 * c + 9 * d * t * t); };
    const float most = kPi / 3, y = point.y * height(most);
    float t = y / a;
    for (int i = 0; i < 8; ++i) t -= (height(t) - y) / slope(t);
    const float x = point.x * 2 * std::sqrt(3.f) * kPi / (3 * slope(0));
    const float longitude = x * 3 * slope(t) / (2 * std::sqrt(3.f) * std::cos(t));
    if (std::abs(longitude) > kPi) return {};
    return Place{longitude, std::asin(std::sin(t) * 2 / std::sqrt(3.f))};
}

// Twelve pieces of peel, as makers of globes print them.
std::optional<Place> Peel(Vec2 point) {
    constexpr float width = kPi / 6;
    const float latitude = point.y * kPi / 2;
    const float middle = (std::floor(point.x * kPi / width) + 0.5f) * width;
    const float away = (point.x * kPi - middle) / std::max(std::cos(latitude), 1e-4f);
    if (std::abs(away) > width / 2) return {};
    return Place{middle + away, latitude};
}

// From above the North Pole: distances and directions from there are true.
std::optional<Place> FromThePole(Vec2 point) {
    const float away = Length(point);
    if (away > 1) return {};
    return Place{std::atan2(point.x, -point.y), kPi / 2 - away * kPi};
}

Vec3 OnBall(Place place) {
    const float ring = std::cos(place.latitude);
    return {ring * std::cos(place.longitude), ring * std::sin(place.longitude), std::sin(place.latitude)};
}

bool IsInCircle(Place place) {
    const float longitude = std::round(place.longitude / kStep) * kStep, latitude = std::round(place.latitude / kStep) * kStep;
    if (std::abs(latitude) > 61 * kPi / 180) return false;
    return std::acos(std::clamp(Dot(OnBall(place), OnBall({longitude, latitude})), -1.f, 1.f)) < kCircle;
}

Vec3 ColorOf(const Picture& earth, Place place) {
    const int x = std::clamp(int((place.longitude / (2 * kPi) + 0.5f) * earth.width), 0, earth.width - 1);
    const int y = std::clamp(int((place.latitude / kPi + 0.5f) * earth.height), 0, earth.height - 1);
    const uint8_t* pixel = earth.At(x, y);
    const Vec3 color(pixel[0], pixel[1], pixel[2]);
    return IsInCircle(place) ? color * 0.35f + Vec3(255, 198, 77) * 0.65f : color;
}

void Draw(const Picture& earth, const Projection& projection, Int2 size, const std::string& path) {
    constexpr int kFine = 3;  // samples a side for each pixel
    Picture map(size.x, size.y);
    for (int y = 0; y < size.y; ++y) {
        for (int x = 0; x < size.x; ++x) {
            Vec3 sum(0);
            for (int i = 0; i < kFine * kFine; ++i) {
                const Vec2 at((float(x) + (i % kFine + 0.5f) / kFine) / size.x, (float(y) + (i / kFine + 0.5f) / kFine) / size.y);
                const auto place = projection(at * 2.f - Vec2(1));
                sum += place ? ColorOf(earth, *place) : Vec3(255);
            }
            uint8_t* pixel = map.At(x, y);
            for (int channel : {0, 1, 2}) pixel[channel] = uint8_t(sum[channel] / (kFine * kFine) + 0.5f);
            pixel[3] = 255;
        }
    }
    WriteBytes(path, EncodePng(map, PictureChannels::Rgb));
}

}  // namespace

int main(int count, char** arguments) {
    const auto bytes = count == 3 ? ReadBytes(arguments[1]) : std::nullopt;
    const auto earth = bytes ? DecodePicture(*bytes) : std::nullopt;
    if (!earth) {
        std::fprintf(stderr, "flat_maps EARTH.jpg FOLDER\n");
        return 2;
    }
    const std::string folder = std::string(arguments[2]) + "/";
    Draw(*earth, Mercator, {800, 700}, folder + "mercator.png");
    Draw(*earth, EqualEarth, {900, 438}, folder + "equal-area.png");
    Draw(*earth, Peel, {900, 450}, folder + "peel.png");
    Draw(*earth, FromThePole, {640, 640}, folder + "from-the-pole.png");
    return 0;
}
