#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/math/color.h"

enum class TextAlign { Left, Center, Right, Justified };

// How a whole label looks; tags change it for parts of the text.
struct TextStyle {
    std::string font = "Inter";
    float size = 22;           // of the letters, in the units of the layout
    float lineSpacing = 1.2f;  // height of a line as a share of the size
    Color color{0, 0, 0, 1};
    bool bold = false;
    bool italic = false;
    bool underline = false;
    bool tags = true;       // <b>, <color=...> and so on; without them "<" is a letter
    bool wrap = true;       // breaks lines at the width
    bool ellipsis = false;  // cuts what does not fit the box and says so with "…"
    TextAlign align = TextAlign::Left;

    bool operator==(const TextStyle&) const = default;
};

// Names for <style=name>: the tags that stand for it, such as "<b><size=150%>".
void DefineTextStyle(const std::string& name, const std::string& tags);

// Colour names beyond the common ones, such as the theme's. To be set again when the theme changes.
using ColorNames = std::function<std::optional<Color>(std::string_view)>;
void SetTextColorNames(ColorNames names);
