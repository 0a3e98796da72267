/*
 * Gives colour to clear pixels that have none, so that blending neighbours at an edge does not mix
 * in black or white. FillClearPixels() halves the picture again and again, then fills the gaps of
 * each size from the next coarser one.
 */
#include "engine/render/texture_edges.h"

#include <algorithm>
#include <cstring>

// A clear pixel of another colour, such as (0, 90, 0, 0), counts as coloured and is kept.
static bool IsBlank(const uint8_t* pixel) {
    return pixel[3] == 0 && pixel[0] == pixel[1] && pixel[1] == pixel[2] && (pixel[0] == 0 || pixel[0] == 255);
}

// Half the size; each pixel is the mean of those of the four below it that have a colour.
static Picture Halved(const Picture& picture) {
    // Rounded up: a width of 3 gives 2, and the last column is then read twice.
    Picture half((picture.width + 1) / 2, (picture.height + 1) / 2);
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            int sum[3] = {}, count = 0;
            for (int i = 0; i < 4; ++i) {
                const uint8_t* from =
                    picture.At(std::min(2 * x + i % 2, picture.width - 1), std::min(2 * y + i / 2, picture.height - 1));
                if (IsBlank(from)) continue;
                for (int c = 0; c < 3; ++c) sum[c] += from[c];
                ++count;
            }
            uint8_t* to = half.At(x, y);
            if (!count) continue;
            for (int c = 0; c < 3; ++c) to[c] = uint8_t(sum[c] / count);
            // Opaque, so that a mean of pure black does not count as blank.
            to[3] = 255;
        }
    }
    return half;
}

bool HasClearPixels(const Picture& picture) {
    for (size_t i = 0; i < picture.rgba.size(); i += 4) {
        if (IsBlank(&picture.rgba[i])) return true;
    }
    return false;
}

void FillClearPixels(Picture& picture) {
    // A single pixel ends the recursion, as does a size without gaps.
    if (picture.width * picture.height < 2 || !HasClearPixels(picture)) return;

    Picture coarse = Halved(picture);
    FillClearPixels(coarse);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            uint8_t* pixel = picture.At(x, y);
            // Copies three bytes only: the pixel takes the colour but stays clear.
            if (IsBlank(pixel)) std::memcpy(pixel, coarse.At(x / 2, y / 2), 3);
        }
    }
}
