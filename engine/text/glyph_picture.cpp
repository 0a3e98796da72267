/*
 * Draws one glyph with FreeType into a picture of its own, top row first. Outlines are sized,
 * changed where the font lacks a style, shifted and rendered to one byte of coverage per pixel;
 * fonts that consist only of pictures go through DrawEmoji and give four bytes. Both work in the
 * face's single glyph slot, which the next load overwrites, so the pixels are copied out before
 * returning. Whatever fails gives an empty picture.
 */
#include "engine/text/glyph_picture.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>

#include "engine/text/fonts.h"

namespace {

// Half covered pixels look paler than half on a bright page, so they get a little more ink.
std::uint8_t Inked(std::uint8_t coverage) {
    // Computed once. 0 and 255 stay as they are, and 128 becomes 142.
    static const auto table = [] {
        std::array<std::uint8_t, 256> inked;
        for (std::size_t i = 0; i < inked.size(); ++i)
            inked[i] = static_cast<std::uint8_t>(std::lround(255 * std::pow(static_cast<float>(i) / 255, 0.85f)));
        return inked;
    }();
    return table[coverage];
}

GlyphPicture CopyCoverage(FT_GlyphSlot slot) {
    const auto& bitmap = slot->bitmap;
    GlyphPicture picture;
    picture.size = {static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)};
    // FreeType measures from the baseline up to the top row, while the offset is to the lower
    // edge: top 16 with 21 rows gives -5.
    picture.offset = {slot->bitmap_left, slot->bitmap_top - picture.size.y};
    picture.pixels.reserve(static_cast<std::size_t>(picture.size.x) * static_cast<std::size_t>(picture.size.y));
    for (int y = 0; y < picture.size.y; ++y) {
        // Rows can be padded, so the step is the pitch and not the width.
        const auto row = bitmap.buffer + static_cast<std::ptrdiff_t>(y) * bitmap.pitch;
        std::transform(row, row + picture.size.x, std::back_inserter(picture.pixels), Inked);
    }
    return picture;
}

// Emoji come as one large picture, which is made smaller by averaging.
GlyphPicture DrawEmoji(FT_Face face, std::uint32_t glyph, float size) {
    // The largest strike, since shrinking keeps more detail than enlarging. The caller has made
    // sure that there is at least one.
    int strike = 0;
    for (int i = 1; i < face->num_fixed_sizes; ++i)
        if (face->available_sizes[i].y_ppem > face->available_sizes[strike].y_ppem) strike = i;
    if (FT_Select_Size(face, strike) != 0 || FT_Load_Glyph(face, glyph, FT_LOAD_COLOR) != 0) return {};
    const auto& bitmap = face->glyph->bitmap;
    // The sums below read four bytes per pixel, which holds for this format only.
    if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || bitmap.width == 0 || bitmap.rows == 0) return {};

    // `y_ppem` is in 64ths of a pixel, hence the 64. For size 22 and a strike of 109 pixels it is
    // about 0.202, so 136 x 128 becomes 28 x 26.
    const float shrink = size * 64 / static_cast<float>(face->available_sizes[strike].y_ppem);
    const float width = static_cast<float>(bitmap.width), height = static_cast<float>(bitmap.rows);
    GlyphPicture picture;
    picture.colored = true;
    picture.size = {std::max(1, static_cast<int>(std::ceil(width * shrink))),
                    std::max(1, static_cast<int>(std::ceil(height * shrink)))};
    picture.offset = {std::round(static_cast<float>(face->glyph->bitmap_left) * shrink),
                      std::round((static_cast<float>(face->glyph->bitmap_top) - height) * shrink)};
    // The source pixels behind target pixel `i`: 10 pixels in 3 parts are 0-3, 3-6 and 6-10. When
    // the picture is enlarged a part could be empty; `from + 1` gives it one pixel and keeps the
    // division below from being by zero.
    const auto range = [](int i, int parts, unsigned whole) {
        const auto from = static_cast<unsigned>(i) * whole / static_cast<unsigned>(parts);
        return std::pair(from, std::max(from + 1, static_cast<unsigned>(i + 1) * whole / static_cast<unsigned>(parts)));
    };
    for (int y = 0; y < picture.size.y; ++y) {
        const auto [top, bottom] = range(y, picture.size.y, bitmap.rows);
        for (int x = 0; x < picture.size.x; ++x) {
            const auto [left, right] = range(x, picture.size.x, bitmap.width);
            // FreeType's colours are already multiplied by their opacity, so a plain average is
            // right and clear pixels don't tint the edges.
            unsigned sums[4] = {};
            for (auto row = top; row < bottom; ++row)
                for (auto column = left; column < right; ++column)
                    for (unsigned channel = 0; channel < 4; ++channel)
                        sums[channel] +=
                            bitmap.buffer[row * static_cast<unsigned>(bitmap.pitch) + column * 4 + channel];
            // From blue, green, red, opacity to red, green, blue, opacity, the order of the atlas
            // pages.
            for (const int channel : {2, 1, 0, 3})
                picture.pixels.push_back(static_cast<std::uint8_t>(sums[channel] / ((bottom - top) * (right - left))));
        }
    }
    return picture;
}

}  // namespace

GlyphPicture DrawGlyph(std::uint16_t font, std::uint32_t glyph, float size, float shift) {
    const auto& known = FaceOf(font);
    const auto face = known.face;
    if (!face) return {};
    // `shift` has no effect on these.
    if (FT_HAS_FIXED_SIZES(face) && !FT_IS_SCALABLE(face)) return DrawEmoji(face, glyph, size);

    // FreeType counts in 64ths, and at 72 dots per inch a point is a pixel: 22.3125 becomes 1428.
    const auto points = static_cast<FT_F26Dot6>(std::lround(size * 64));
    if (FT_Set_Char_Size(face, 0, std::max<FT_F26Dot6>(points, 1), 72, 72) != 0) return {};
    // Fitted to the pixels in height only: horizontal strokes get sharp, and widths stay as they were laid out.
    if (FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return {};
    const auto slot = face->glyph;
    // A space has no points and ends here.
    if (slot->format != FT_GLYPH_FORMAT_OUTLINE || slot->outline.n_points == 0) return {};
    // Grows with the size: at 24 pixels it is 64 units, one whole pixel.
    if (known.embolden) FT_Outline_Embolden(&slot->outline, points / 24);
    if (known.slant) {
        // In 16.16 fixed point 0x3400 is about 0.2, so a point 10 pixels above the baseline moves
        // 2 to the right, and the baseline stays.
        const FT_Matrix lean{0x10000, 0x3400, 0, 0x10000};
        FT_Outline_Transform(&slot->outline, &lean);
    }
    // Must come before rendering: only an outline can move by part of a pixel. A quarter is 16
    // units.
    FT_Outline_Translate(&slot->outline, std::lround(shift * 64), 0);
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) return {};
    return CopyCoverage(slot);
}
