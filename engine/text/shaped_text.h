#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/text/text_markup.h"

// A text as glyphs, free of size, colour and width: all lengths are shares of the letters' size. So labels that say the
// same share one, and a new size or width shapes nothing again.

struct ShapedCharacter {
    std::uint32_t byte;  // in the paragraph
    float advance;
    std::uint32_t look : 24;
    std::uint32_t blank : 1;  // may be stretched, and vanishes at a line's end
    std::uint32_t softHyphen : 1;
    std::uint32_t breakBefore : 1;
    std::uint32_t caretBefore : 1;
    std::uint32_t wordStart : 1;
};

struct ShapedGlyph {
    std::uint32_t glyph;
    std::uint32_t character;
    float advance, x, y;
};

// Characters of one font and direction. Glyphs stand from left to right.
struct ShapedRun {
    std::uint32_t first, end;
    std::uint32_t firstGlyph, endGlyph;
    std::uint16_t font;
    std::uint8_t level;  // odd: right to left

    bool IsBackward() const { return level % 2 == 1; }
};

struct ShapedParagraph {
    std::uint32_t start = 0, length = 0;  // bytes, without the line break
    bool isShaped = false;
    std::vector<ShapedCharacter> characters;
    std::vector<ShapedGlyph> glyphs;
    std::vector<ShapedRun> runs;
};

struct ShapedText {
    MarkedText marked;
    std::string font;
    bool bold = false, italic = false;
    std::vector<ShapedParagraph> paragraphs;  // at least one

    const ShapedParagraph& Paragraph(std::size_t index);  // shapes it when it is first needed
    std::size_t ParagraphAt(std::size_t byte) const;
};

std::shared_ptr<ShapedText> ShapeText(const std::string& text, const TextStyle& style);

// After a change of what tags mean.
void ForgetShapedTexts();
std::uint32_t ShapingGeneration();
