#pragma once
#include <vector>

#include "engine/text/line_breaker.h"

// One line from left to right, whatever the directions in it.
class LineWalk {
public:
    struct Piece {
        const ShapedRun* run;
        std::uint32_t first, end;  // characters
        float left;
    };

    LineWalk(const ShapedParagraph& paragraph, const LookSizes& sizes, const TextLine& line);

    const std::vector<Piece>& Pieces() const { return pieces_; }
    float Advance(const ShapedCharacter& c) const;
    float Right() const { return right_; }

    float EdgeBefore(std::uint32_t character) const;  // where the caret stands
    std::uint32_t CharacterAt(float x) const;         // the caret's place that is nearest

private:
    const ShapedParagraph& paragraph_;
    const LookSizes& sizes_;
    const TextLine& line_;
    std::vector<Piece> pieces_;
    float right_ = 0;
    bool isBackward_ = false;  // the line ends on the left
};
