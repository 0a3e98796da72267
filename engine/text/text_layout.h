#pragma once
#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/shapes.h"
#include "engine/text/text_style.h"

struct ShapedText;

// All positions count from the upper left corner of the text's box: x to the right, y up, so text lies below 0.
// An index is a byte position in VisibleText(), which without tags is the text itself.

struct TextGlyph {
    std::uint16_t font = 0;
    std::uint32_t glyph = 0;
    float size = 0;
    Vec2 position{0};  // where it stands on its baseline
    Color color;
};

// Underlines, strikes and marks.
struct TextBar {
    Rect area;
    Color color;
    bool behind = false;  // to be drawn before the letters
};

struct TextLink {
    Rect area;
    std::string target;
};

struct TextPicture {
    std::vector<TextGlyph> glyphs;
    std::vector<TextBar> bars;
    std::vector<TextLink> links;  // one for each line that a link runs over
};

struct TextLine {
    std::uint32_t paragraph = 0;
    std::uint32_t first = 0, end = 0, shownEnd = 0;  // characters of the paragraph; blanks at the end are not shown
    float left = 0, width = 0;
    float top = 0, baseline = 0, bottom = 0;
    float stretch = 0;  // added to each blank of a justified line
    enum class Tail : std::uint8_t { None, Hyphen, Ellipsis } tail = Tail::None;
};

struct LineRange {
    int first = 0, end = 0;
};

// A text as lines of glyphs. Setters only note the change: nothing is shaped before a size, a line or a picture is
// asked for, and a new size, width or colour never shapes again.
class TextLayout {
public:
    static constexpr float kUnlimited = std::numeric_limits<float>::infinity();

    void SetText(std::string text);
    void SetStyle(const TextStyle& style);
    void SetBox(float width, float height = kUnlimited);  // the height only matters to the ellipsis
    const std::string& Text() const { return text_; }
    const TextStyle& Style() const { return style_; }

    Vec2 PreferredSize() const;                                     // with every paragraph on one line
    float LongestWord() const;                                      // the widest part that no line break may cut
    float HeightAt(float width) const;                              // leaves the box as it is
    float BestSize(Vec2 box, float smallest, float largest) const;  // the largest letters that fit

    Vec2 Size() const;  // of the lines in the box
    const std::vector<TextLine>& Lines() const;
    LineRange LinesBetween(float top, float bottom) const;
    TextPicture Picture() const;
    TextPicture Picture(LineRange lines) const;

    const std::string& VisibleText() const;
    Rect Caret(std::size_t index) const;  // without width
    std::size_t IndexAt(Vec2 point) const;
    std::vector<Rect> Selection(std::size_t from, std::size_t to) const;
    std::size_t Next(std::size_t index) const;  // one letter on, whatever it is made of
    std::size_t Previous(std::size_t index) const;
    std::size_t NextWord(std::size_t index) const;  // the start of the next word, or the end
    std::size_t PreviousWord(std::size_t index) const;

private:
    ShapedText& Shaped() const;
    void ForgetLines() const;

    std::string text_;
    TextStyle style_;
    float width_ = kUnlimited, height_ = kUnlimited;
    mutable std::shared_ptr<ShapedText> shaped_;
    mutable std::vector<TextLine> lines_;
    mutable float linesWidth_ = 0;
    mutable std::optional<Vec2> preferred_;
    mutable std::optional<Vec2> heightAt_;  // the width last asked for, and the height there
    mutable std::uint32_t generation_ = 0;
};
