#pragma once
#include <cstdint>
#include <string>
#include <string_view>

typedef struct _PangoFont PangoFont;
typedef struct _PangoContext PangoContext;
struct FT_FaceRec_;

// Fonts as the rest of the module sees them: each has a small number, and shaping happens at one size only, because
// letters are never fitted to the pixels sideways. All fallback between fonts is fontconfig's.
inline constexpr int kShapingSize = 100;

// A single sign, such as the hyphen at a line's end. `glyph` is 0 where the font lacks it.
struct FontSign {
    std::uint32_t glyph = 0;
    float advance = 0;  // as a share of the size
};

struct FontFace {
    FT_FaceRec_* face = nullptr;
    bool embolden = false;  // the font has no bold or no italic of its own
    bool slant = false;
    FontSign hyphen, ellipsis;
};

PangoContext* ShapingContext(const std::string& family, bool bold, bool italic);
std::uint16_t FontNumber(PangoFont* font);
std::uint16_t FamilyFont(const std::string& family);  // its upright, regular one
const FontFace& FaceOf(std::uint16_t font);

// Shares of the size above and below the baseline.
struct FontHeight {
    float ascent = 0, descent = 0;
};
FontHeight HeightOf(const std::string& family);

// Icons are characters of their own font, a little larger than letters and centred on the capitals.
inline constexpr const char* kIconFont = "Material Icons";
inline constexpr float kIconSize = 1.2f;
inline constexpr float kIconRise = 0.364f - 0.5f * kIconSize;

// The character of an icon, found by its name; a question mark in a circle for an unknown one.
std::string IconText(std::string_view name);
