#pragma once
#include <vector>

#include "engine/text/shaped_text.h"
#include "engine/text/text_layout.h"

// The size of each look for one label.
struct LookSizes {
    LookSizes(const ShapedText& text, const TextStyle& style);
    std::vector<float> letters;  // sub- and superscript are smaller
    std::vector<float> line;     // what the line's height follows
};

struct BrokenText {
    std::vector<TextLine> lines;  // at least one
    float width = 0;              // of the longest line
    bool splitWord = false;       // a word longer than the line had to be cut

    float Height() const { return -lines.back().bottom; }
};

BrokenText BreakLines(ShapedText& text, const TextStyle& style, float width, float height);
