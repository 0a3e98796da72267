#pragma once
#include <cstdint>
#include <vector>

#include "engine/math/vector.h"

// One glyph as pixels, highest row first.
struct GlyphPicture {
    Int2 size{0};
    Vec2 offset{0};  // from the point on the baseline to the lower left corner
    bool colored = false;
    std::vector<std::uint8_t> pixels;
};

// `shift` moves the glyph to the right by a part of a pixel.
GlyphPicture DrawGlyph(std::uint16_t font, std::uint32_t glyph, float size, float shift);
