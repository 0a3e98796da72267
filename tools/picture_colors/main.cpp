/*
 * Decodes a picture and counts its distinct RGBA values, so pixels that differ only in alpha count
 * as two colours.
 */
#include <cstdio>
#include <cstring>
#include <unordered_set>

#include "engine/core/text.h"
#include "engine/platform/picture.h"

// picture_colors FILE LEAST: fails when the picture has fewer colours, as an empty screen has.
int main(int count, char** arguments) {
    // A wrong argument count or an unreadable number becomes 0, so one check catches both.
    const int least = count == 3 ? ParseInt(arguments[2]).value_or(0) : 0;
    if (least < 1) {
        std::fputs("picture_colors FILE LEAST\n", stderr);
        return 2;
    }
    std::string error;
    const auto bytes = ReadBytes(arguments[1], &error);
    const auto picture = bytes ? DecodePicture(*bytes, &error) : std::nullopt;
    if (!picture) {
        std::fprintf(stderr, "%s\n", error.c_str());
        return 1;
    }
    std::unordered_set<uint32_t> colors;
    for (size_t i = 0; i < picture->rgba.size(); i += 4) {
        uint32_t color = 0;
        std::memcpy(&color, &picture->rgba[i], 4);
        colors.insert(color);
    }
    std::printf("%dx%d pixels, %zu colours\n", picture->width, picture->height, colors.size());
    // True becomes exit code 1: one colour with LEAST 2 fails, two colours pass with 0.
    return colors.size() < size_t(least);
}
