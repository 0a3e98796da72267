#include "engine/math/color.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

Color Blend(Color a, Color b, float share) {
    const float t = Clamp01(share);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

static constexpr std::pair<std::string_view, unsigned> kNames[] = {
    {"aqua", 0x00FFFF},    {"black", 0x000000},  {"blue", 0x0000FF},   {"brown", 0xA52A2A},  {"cyan", 0x00FFFF},
    {"darkblue", 0x0000A0}, {"fuchsia", 0xFF00FF}, {"gray", 0x808080}, {"green", 0x008000}, {"grey", 0x808080},
    {"lightblue", 0xADD8E6}, {"lime", 0x00FF00}, {"magenta", 0xFF00FF}, {"maroon", 0x800000}, {"navy", 0x000080},
    {"olive", 0x808000},   {"orange", 0xFFA500}, {"pink", 0xFFC0CB},   {"purple", 0x800080}, {"red", 0xFF0000},
    {"silver", 0xC0C0C0},  {"teal", 0x008080},   {"violet", 0xEE82EE}, {"white", 0xFFFFFF},  {"yellow", 0xFFFF00},
};

static int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

std::optional<Color> ParseColor(std::string_view text) {
    while (!text.empty() && (text.front() == ' ' || text.front() == '\t')) text.remove_prefix(1);
    while (!text.empty() && (text.back() == ' ' || text.back() == '\t' || text.back() == '\r')) text.remove_suffix(1);
    if (text.empty()) return {};

    if (text.front() != '#') {
        std::string name(text);
        std::ranges::transform(name, name.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
        if (name == "transparent") return Color{0, 0, 0, 0};
        const auto found = std::ranges::find(kNames, name, &std::pair<std::string_view, unsigned>::first);
        if (found == std::end(kNames)) return {};
        return Color::FromBytes(found->second >> 16, found->second >> 8 & 255, found->second & 255);
    }

    text.remove_prefix(1);
    const bool brief = text.size() == 3 || text.size() == 4;
    if (!brief && text.size() != 6 && text.size() != 8) return {};
    std::array<int, 4> bytes{0, 0, 0, 255};
    const size_t width = brief ? 1 : 2;
    for (size_t i = 0; i * width < text.size(); ++i) {
        const int high = HexDigit(text[i * width]), low = HexDigit(text[i * width + width - 1]);
        if (high < 0 || low < 0) return {};
        bytes[i] = high * 16 + low;
    }
    return Color::FromBytes(bytes[0], bytes[1], bytes[2], bytes[3]);
}

std::string FormatColor(Color color) {
    static constexpr char kDigits[] = "0123456789ABCDEF";
    std::string text = "#";
    for (float part : {color.r, color.g, color.b, color.a}) {
        const int byte = int(std::lround(Clamp01(part) * 255));
        text += {kDigits[byte >> 4], kDigits[byte & 15]};
    }
    return text;
}
