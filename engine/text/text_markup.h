#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/text_style.h"

// What tags ask for at one place in a text. Sizes stay relative to the label's, so one reading serves all sizes.
struct TextLook {
    bool bold = false, italic = false, underline = false, strike = false, icon = false;
    float sizeShare = 1, sizeAdded = 0;  // size = share * size of the label + added
    float script = 1;                    // smaller letters that leave the line's height alone
    float rise = 0;                      // above the baseline, as a share of the size
    std::optional<Color> color, mark;
    std::optional<TextAlign> align;
    int link = -1;

    bool operator==(const TextLook&) const = default;
};

struct MarkedText {
    struct Change {
        std::uint32_t start;  // byte in text
        std::uint32_t look;
    };

    std::string text;  // valid UTF-8, without tags
    std::vector<TextLook> looks{TextLook()};
    std::vector<Change> changes;  // sorted; before the first one holds looks[0]
    std::vector<std::string> links;
};

// Reads b, i, u, s, color, size, sub, sup, link, a, align, style, mark, br, icon and noparse. Other words in angle
// brackets stay as they are written.
MarkedText ReadMarkup(std::string_view source, bool tags);

// Each byte that can't be read becomes one "?", so positions stay the same.
std::string RepairUtf8(std::string_view text);
