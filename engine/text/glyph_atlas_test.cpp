/*
 * Checks the atlas from outside: real glyphs from a TextLayout go into Quad, and the tests look at
 * the quads, the pages and the generation. Each test has an atlas of its own instead of the shared
 * one, so its pages and generation start from nothing.
 */
#include "engine/text/glyph_atlas.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

// Returned by value, because the layout ends with the function.
std::vector<TextGlyph> Glyphs(const std::string& words, float size = 22) {
    TextLayout text;
    text.SetStyle({.size = size});
    text.SetText(words);
    return text.Picture().glyphs;
}

// Turns texture coordinates back into pixels and adds up the first byte of each, which is the
// coverage on a page without colours.
int Ink(const AtlasPage& page, const Rect& picture) {
    int ink = 0;
    for (int y = static_cast<int>(picture.min.y * page.size); y < static_cast<int>(picture.max.y * page.size); ++y)
        for (int x = static_cast<int>(picture.min.x * page.size); x < static_cast<int>(picture.max.x * page.size); ++x)
            ink += page.pixels[static_cast<std::size_t>((y * page.size + x) * page.Channels())];
    return ink;
}

}  // namespace

TEST(GlyphAtlas, EachLetterHasItsOwnPartOfThePage) {
    GlyphAtlas atlas;
    std::vector<Rect> parts;
    for (const auto& glyph : Glyphs("Ação"))
        if (const auto quad = atlas.Quad(glyph, {0, 100})) {
            // Little is asked for: two fully covered pixels already make 510.
            EXPECT_GT(Ink(atlas.Pages()[0], quad->picture), 500);
            parts.push_back(quad->picture);
        }
    ASSERT_EQ(parts.size(), 4u);
    for (std::size_t i = 0; i < parts.size(); ++i)
        for (std::size_t j = 0; j < i; ++j) {
            const auto shared = parts[i].Overlap(parts[j]).Size();
            EXPECT_EQ(shared.x * shared.y, 0);
        }

    auto& page = atlas.Pages()[0];
    EXPECT_TRUE(page.HasChanged());
    page.MarkUploaded();
    // Same size and same fraction of a pixel as before, so the key is known and nothing is drawn.
    atlas.Quad(Glyphs("A")[0], {0, 100});
    EXPECT_FALSE(page.HasChanged()) << "known letters change nothing";
}

TEST(GlyphAtlas, PicturesMeetWholePixelsAtAnyScale) {
    GlyphAtlas atlas;
    // At size 22 these are 22, 14.7, 33 and 44 pixels; the last is above 40 and so takes the path
    // without quarters.
    for (const float scale : {1.f, 0.6667f, 1.5f, 2.f})
        for (const auto& glyph : Glyphs("Hxg")) {
            const auto quad = atlas.Quad(glyph, {10.3f, 200.7f}, scale);
            ASSERT_TRUE(quad);
            EXPECT_EQ(quad->area.min, glm::round(quad->area.min));
            // As wide on the screen as in the page: the picture isn't stretched.
            EXPECT_NEAR(quad->area.Size().x, quad->picture.Size().x * 1024, 0.01f);
        }
    const auto shifted = Glyphs("H")[0];
    // Half a pixel is two quarters, so the second call has another key and another place in the
    // page.
    EXPECT_NE(atlas.Quad(shifted, {0, 50})->picture, atlas.Quad(shifted, {0.5f, 50})->picture) << "quarters of a pixel";
}

TEST(GlyphAtlas, EmojiKeepTheirColors) {
    GlyphAtlas atlas;
    const auto quad = atlas.Quad(Glyphs("😀")[0], {0, 50});
    ASSERT_TRUE(quad);
    EXPECT_TRUE(atlas.Pages()[static_cast<std::size_t>(quad->page)].colored);
    EXPECT_NEAR(quad->area.Size().y, 25, 5);
}

TEST(GlyphAtlas, HugeAndBrokenSizes) {
    GlyphAtlas atlas;
    auto glyph = Glyphs("H", 2000)[0];
    const auto quad = atlas.Quad(glyph, {0, 0});
    ASSERT_TRUE(quad);
    // The picture is drawn at 256 and stretched almost 8 times, so a single row more or less
    // already makes 8 pixels.
    EXPECT_NEAR(quad->area.Size().y, 2000 * 0.727f, 20);
    for (const float size : {0.f, -3.f, std::nanf(""), INFINITY}) {
        glyph.size = size;
        EXPECT_FALSE(atlas.Quad(glyph, {0, 0}));
    }
}

TEST(GlyphAtlas, StartsAnewWhenFull) {
    GlyphAtlas atlas;
    const auto glyphs = Glyphs("ABCDEFGHIJKLMNOPQRSTUVWXYZ");
    const int first = atlas.Generation();
    // Each size adds 26 new pictures until there are more pages than the starting limit of 8. This
    // must happen before 256, where larger sizes begin to share pictures.
    for (float size = 100; atlas.Pages().size() <= 8; size += 1)
        for (auto glyph : glyphs) {
            glyph.size = size;
            ASSERT_TRUE(atlas.Quad(glyph, {0, 0}));
        }
    EXPECT_EQ(atlas.Generation(), first) << "never while quads are made";
    atlas.Trim();
    EXPECT_NE(atlas.Generation(), first);
    EXPECT_TRUE(atlas.Pages().empty());
    // The glyph was dropped with its page and has to be drawn again.
    EXPECT_TRUE(atlas.Quad(glyphs[0], {0, 0}));
}
