/*
 * Gives fonts small numbers and finds their faces, heights and icons. A family goes to
 * ShapingContext, whose Pango context picks a PangoFont; FontNumber turns that into an index into
 * Faces(), opening the file with FreeType on first sight, and FaceOf leads from the number back to
 * the face. Icon names are shaped in the same kind of context and then matched by glyph. The
 * tables are static and no face is ever taken out, so a number stays valid until the program ends.
 */
#include "engine/text/fonts.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <pango/pangofc-font.h>
#include <pango/pangoft2.h>

#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/core/log.h"

namespace {

// At 72 dots per inch a point is a pixel. The contexts share this one map.
PangoFontMap* FontMap() {
    static PangoFontMap* const map = [] {
        auto fonts = pango_ft2_font_map_new();
        pango_ft2_font_map_set_resolution(PANGO_FT2_FONT_MAP(fonts), 72, 72);
        return fonts;
    }();
    return map;
}

// What tells one opened face from another, and the key of the map in FontNumber. Size isn't part
// of it, so one file at two sizes is one face.
struct PatternFont {
    std::string file;
    int index = 0;
    bool embolden = false, slant = false;
    auto operator<=>(const PatternFont&) const = default;
};

// The pattern belongs to the font, so the file's name is copied out of it. What the pattern lacks
// keeps its default.
PatternFont Describe(PangoFont* font) {
    const auto pattern = pango_fc_font_get_pattern(PANGO_FC_FONT(font));
    PatternFont description;
    FcChar8* file = nullptr;
    FcBool embolden = FcFalse;
    FcMatrix* matrix = nullptr;
    if (FcPatternGetString(pattern, FC_FILE, 0, &file) == FcResultMatch)
        description.file = reinterpret_cast<const char*>(file);
    FcPatternGetInteger(pattern, FC_INDEX, 0, &description.index);
    if (FcPatternGetBool(pattern, FC_EMBOLDEN, 0, &embolden) == FcResultMatch) description.embolden = embolden;
    // Where a family has no italic, fontconfig can lean the upright font by a matrix; `xy` is the
    // sideways share, 0 for upright.
    if (FcPatternGetMatrix(pattern, FC_MATRIX, 0, &matrix) == FcResultMatch) description.slant = matrix->xy != 0;
    return description;
}

FT_Face OpenFace(const PatternFont& font) {
    static FT_Library library = nullptr;
    if (!library) FT_Init_FreeType(&library);
    FT_Face face = nullptr;
    // The face stays null then, and FontNumber stores it like any other, so the file isn't tried
    // again.
    if (FT_New_Face(library, font.file.c_str(), font.index, &face) != 0)
        LogOnce(LogLevel::Error, Concat("RichText: the font file \"", font.file, "\" can't be read"));
    return face;
}

FontSign FindSign(FT_Face face, char32_t sign) {
    const auto glyph = face ? FT_Get_Char_Index(face, sign) : 0;
    if (!glyph || FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE) != 0) return {};
    // Unscaled metrics are in font units and need no size set on the face: 333 units of 1000 give
    // an advance of 0.333.
    return {glyph, static_cast<float>(face->glyph->metrics.horiAdvance) / static_cast<float>(face->units_per_EM)};
}

FontFace MakeFace(const PatternFont& font) {
    const auto face = OpenFace(font);
    auto hyphen = FindSign(face, 0x2010);
    // Many fonts have only the ASCII hyphen and lack U+2010.
    if (!hyphen.glyph) hyphen = FindSign(face, '-');
    return {face, font.embolden, font.slant, hyphen, FindSign(face, 0x2026)};
}

std::vector<FontFace>& Faces() {
    static std::vector<FontFace> faces;
    return faces;
}

// A font's name may end with a weight: "Inter Bold" is bold whatever the style says.
PangoFontDescription* Description(const std::string& name, bool bold, bool italic) {
    const auto description = pango_font_description_from_string(name.c_str());
    pango_font_description_set_absolute_size(description, kShapingSize * PANGO_SCALE);
    if (bold) pango_font_description_set_weight(description, PANGO_WEIGHT_BOLD);
    // Set in both cases, so unlike a weight, an "Italic" in the name has no effect.
    pango_font_description_set_style(description, italic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);
    return description;
}

// Icon names are ligatures: the name is shaped once, and the character that has the same glyph stands for it.
std::string FindIcon(std::string_view name) {
    // From glyph back to character, built at the first icon. Codes up to 0x7F are left out,
    // because those are the letters that names are spelled with; of several codes for one glyph
    // the lowest stays.
    static const std::unordered_map<std::uint32_t, char32_t> characters = [] {
        std::unordered_map<std::uint32_t, char32_t> found;
        const auto face = FaceOf(FamilyFont(kIconFont)).face;
        FT_UInt glyph = 0;
        if (face)
            for (auto code = FT_Get_First_Char(face, &glyph); glyph; code = FT_Get_Next_Char(face, code, &glyph))
                if (code > 0x7F) found.emplace(glyph, static_cast<char32_t>(code));
        return found;
    }();

    const auto items = pango_itemize(ShapingContext(kIconFont, false, false), name.data(), 0,
                                     static_cast<int>(name.size()), nullptr, nullptr);
    std::string text;
    // A name that falls into several items, by script or font, can't be one ligature.
    if (items && !items->next) {
        const auto glyphs = pango_glyph_string_new();
        pango_shape(name.data(), static_cast<int>(name.size()), &static_cast<PangoItem*>(items->data)->analysis,
                    glyphs);
        int shown = 0;
        std::uint32_t glyph = 0;
        // Empty glyphs don't count. A known name leaves exactly one visible glyph; an unknown one
        // usually leaves one for each letter.
        for (int i = 0; i < glyphs->num_glyphs; ++i)
            if (glyphs->glyphs[i].glyph != PANGO_GLYPH_EMPTY) ++shown, glyph = glyphs->glyphs[i].glyph;
        if (const auto found = characters.find(glyph); shown == 1 && found != characters.end()) {
            char utf8[8];
            // g_unichar_to_utf8 returns the length and writes no closing zero, so the length must
            // be passed on.
            text.assign(utf8, g_unichar_to_utf8(found->second, utf8));
        }
        pango_glyph_string_free(glyphs);
    }
    g_list_free_full(items, [](void* item) { pango_item_free(static_cast<PangoItem*>(item)); });
    return text;
}

}  // namespace

PangoContext* ShapingContext(const std::string& family, bool bold, bool italic) {
    static std::map<std::string, PangoContext*> contexts;
    // The key for bold italic Inter is "Inter/bi", for the plain one "Inter/". A new slot is null
    // and is filled below; the context is then kept for good, so callers don't release it.
    auto& context = contexts[family + (bold ? "/b" : "/") + (italic ? "i" : "")];
    if (context) return context;

    const auto description = Description(family, bold, italic);
    // Only a warning: fontconfig puts another font in its place.
    if (!pango_font_map_get_family(FontMap(), pango_font_description_get_family(description)))
        LogOnce(LogLevel::Warning, Concat("RichText: the font \"", family, "\" is not installed"));
    context = pango_font_map_create_context(FontMap());
    // Advances must keep their fractions, because they are scaled from the shaping size to the
    // real one, and rounding errors would grow with them.
    pango_context_set_round_glyph_positions(context, FALSE);
    pango_context_set_language(context, pango_language_from_string("pt"));
    pango_context_set_font_description(context, description);
    pango_font_description_free(description);
    return context;
}

// Two steps: by pointer, which is quick, then by file and style, so that different PangoFonts of
// one face share a number.
std::uint16_t FontNumber(PangoFont* font) {
    static std::unordered_map<PangoFont*, std::uint16_t> numbers;
    static std::map<PatternFont, std::uint16_t> opened;
    if (const auto known = numbers.find(font); known != numbers.end()) return known->second;

    const auto description = Describe(font);
    // The size is read before the push below, so the number is the index the new face will get.
    const auto [entry, isNew] = opened.emplace(description, static_cast<std::uint16_t>(Faces().size()));
    if (isNew) Faces().push_back(MakeFace(description));
    // The reference keeps the font alive. Otherwise a later font could get the same address and
    // with it the wrong number.
    numbers.emplace(static_cast<PangoFont*>(g_object_ref(font)), entry->second);
    return entry->second;
}

std::uint16_t FamilyFont(const std::string& family) {
    const auto context = ShapingContext(family, false, false);
    const auto font = pango_context_load_font(context, pango_context_get_font_description(context));
    if (!font) return 0;
    const auto number = FontNumber(font);
    g_object_unref(font);
    return number;
}

// An unknown number gives an empty face. The reference points into a vector, so it holds only
// until FontNumber adds a face.
const FontFace& FaceOf(std::uint16_t font) {
    static const FontFace none;
    return font < Faces().size() ? Faces()[font] : none;
}

FontHeight HeightOf(const std::string& family) {
    static std::map<std::string, FontHeight> heights;
    // The default shares stay when no face can be opened, and are remembered too.
    const auto [entry, isNew] = heights.emplace(family, FontHeight{0.97f, 0.24f});
    const auto face = isNew ? FaceOf(FamilyFont(family)).face : nullptr;
    if (face && face->units_per_EM > 0) {
        const float em = face->units_per_EM;
        // FreeType's descender is negative below the baseline: 800 and -200 of 1000 units become
        // 0.8 and 0.2.
        entry->second = {face->ascender / em, -face->descender / em};
    }
    return entry->second;
}

std::string IconText(std::string_view name) {
    static std::map<std::string, std::string, std::less<>> icons;
    if (const auto known = icons.find(name); known != icons.end()) return known->second;
    // Longer names are not shaped at all and count as unknown.
    auto text = name.size() < 100 ? FindIcon(name) : "";
    if (text.empty()) {
        LogOnce(LogLevel::Warning, Concat("RichText: there is no icon \"", name.substr(0, 100), "\""));
        text = "\uE8FD";  // help_outline
    }
    // Unknown names are remembered as well. Once 5000 are stored, further names still work but are
    // looked up each time.
    return icons.size() < 5000 ? icons.emplace(name, text).first->second : text;
}
