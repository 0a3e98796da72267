#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/math/vector.h"

// Red, green, blue and opacity from 0 to 1, as an author sees them on the screen.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static Color FromBytes(int r, int g, int b, int a = 255) { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }
    Vec4 AsVector() const { return {r, g, b, a}; }
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    bool operator==(const Color&) const = default;
};

Color Blend(Color a, Color b, float share);

// "#" with 3, 4, 6 or 8 digits, or a common colour name in any case.
std::optional<Color> ParseColor(std::string_view text);
std::string FormatColor(Color color);  // "#RRGGBBAA"
