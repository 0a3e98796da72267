#pragma once
#include <string>

#include "engine/math/color.h"

// Something that can be highlighted in a colour. The same colour a second time switches it off.
class IMOHighlight {
public:
    virtual ~IMOHighlight() = default;
    virtual void Highlight(Color color) = 0;
    virtual void HighlightWithHex(std::string hex) = 0;  // "#RRGGBB" or "#RRGGBBAA"
    virtual void Unhighlight() = 0;
    virtual void ToggleHighlight() = 0;
};
