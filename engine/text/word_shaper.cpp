/*
 * Shapes a word with Pango into glyphs whose measures are shares of the letter size, so one result
 * serves all sizes. ShapeWord keeps short words of simple left-to-right scripts in a cache under
 * font and text, and shapes everything else anew. Its results live in static storage, so a caller
 * must use or copy them before calling again.
 */
#include "engine/text/word_shaper.h"

#include <pango/pango.h>

#include "engine/text/fonts.h"
#include "engine/text/recent_cache.h"

namespace {

constexpr float kUnit = 1.f / (kShapingSize * PANGO_SCALE);
constexpr float kTabWidth = 2;

std::vector<ShapedGlyph> Shape(const PangoItem& item, std::string_view word) {
    const auto length = static_cast<int>(word.size());
    const auto shaped = pango_glyph_string_new();
    pango_shape(word.data(), length, &item.analysis, shaped);

    std::vector<ShapedGlyph> glyphs;
    glyphs.reserve(static_cast<std::size_t>(shaped->num_glyphs));
    int byte = 0;
    std::uint32_t character = 0;
    for (int i = 0; i < shaped->num_glyphs; ++i) {
        const auto& [glyph, geometry, attributes] = shaped->glyphs[i];
        const int cluster = shaped->log_clusters[i];
        // The offset is negative where clusters run backwards. The unsigned sum wraps around and
        // still comes out right: from character 4 to 3 it adds 2^32 - 1.
        character += static_cast<std::uint32_t>(g_utf8_pointer_to_offset(word.data() + byte, word.data() + cluster));
        byte = cluster;
        // Pango counts y downwards and the glyphs here count it upwards, hence the minus.
        glyphs.push_back({glyph, character, static_cast<float>(geometry.width) * kUnit,
                          static_cast<float>(geometry.x_offset) * kUnit,
                          static_cast<float>(-geometry.y_offset) * kUnit});
        auto& last = glyphs.back();
        if (word[static_cast<std::size_t>(cluster)] == '\t') last.advance = kTabWidth;
        // No font has this character: glyph 0 is the empty box.
        if (glyph & PANGO_GLYPH_UNKNOWN_FLAG) last.glyph = 0, last.advance = 0.7f;
    }
    pango_glyph_string_free(shaped);
    return glyphs;
}

}  // namespace

bool HasSeparateWords(const PangoItem& item) {
    const auto script = item.analysis.script;
    const bool isSimple = script == G_UNICODE_SCRIPT_LATIN || script == G_UNICODE_SCRIPT_COMMON ||
                          script == G_UNICODE_SCRIPT_GREEK || script == G_UNICODE_SCRIPT_CYRILLIC;
    // Odd levels run from right to left.
    return isSimple && item.analysis.level % 2 == 0;
}

std::span<const ShapedGlyph> ShapeWord(const PangoItem& item, std::uint16_t font, std::string_view word) {
    static RecentCache<std::vector<ShapedGlyph>> words(4'000'000);
    static std::vector<ShapedGlyph> unkept;
    constexpr std::size_t kLongestKept = 60;
    if (word.size() > kLongestKept || !HasSeparateWords(item)) return unkept = Shape(item, word);

    static std::string key;
    // The font takes a fixed two bytes, low one first, so no font and word can run together into
    // another pair's key: font 258 gives the bytes 2 and 1.
    key.assign({static_cast<char>(font), static_cast<char>(font >> 8)});
    key += word;
    auto& glyphs = words.Find(key);
    // An empty entry means that the word hasn't been shaped yet.
    if (glyphs.empty()) glyphs = Shape(item, word);
    return glyphs;
}
