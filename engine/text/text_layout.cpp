/*
 * Keeps a label's text, style and box and works out glyphs and lines only when they are asked for.
 * The setters just drop what their change makes stale; Shaped and Lines fill it again. Sizes for
 * other boxes are tried out with BreakLines and leave the label's own lines alone. The caches are
 * filled from const methods, so even a query can do the whole work.
 */
#include "engine/text/text_layout.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/text/line_breaker.h"

void TextLayout::SetText(std::string text) {
    if (text == text_) return;
    text_ = std::move(text);
    shaped_.reset();
    ForgetLines();
}

void TextLayout::SetStyle(const TextStyle& style) {
    if (style == style_) return;
    if (style.font != style_.font || style.bold != style_.bold || style.italic != style_.italic ||
        style.tags != style_.tags)
        shaped_.reset();
    TextStyle before = std::exchange(style_, style);
    if (!std::isfinite(style_.size)) style_.size = before.size;
    if (!std::isfinite(style_.lineSpacing)) style_.lineSpacing = before.lineSpacing;
    style_.size = std::clamp(style_.size, 0.f, 10'000.f);
    // Colour and underline move no line, so they are made equal before the comparison.
    before.color = style_.color;
    before.underline = style_.underline;
    if (!(before == style_)) ForgetLines();
}

void TextLayout::SetBox(float width, float height) {
    width = std::isnan(width) ? kUnlimited : std::max(width, 0.f);
    height = std::isnan(height) ? kUnlimited : std::max(height, 0.f);
    // The height matters only to the ellipsis. The other cached sizes do not depend on the box and
    // stay.
    if (width != width_ || (height != height_ && style_.ellipsis)) lines_.clear();
    width_ = width;
    height_ = height;
}

ShapedText& TextLayout::Shaped() const {
    // Checked before the pointer is used, or a layout would go on with glyphs from before
    // ForgetShapedTexts.
    if (generation_ != ShapingGeneration()) {
        generation_ = ShapingGeneration();
        shaped_.reset();
        ForgetLines();
    }
    if (!shaped_) shaped_ = ShapeText(text_, style_);
    return *shaped_;
}

void TextLayout::ForgetLines() const {
    lines_.clear();
    preferred_.reset();
    heightAt_.reset();
}

Vec2 TextLayout::PreferredSize() const {
    auto& text = Shaped();
    if (!preferred_) {
        const auto broken = BreakLines(text, style_, kUnlimited, kUnlimited);
        // Rounded up, 12.341 to 12.35, so that a box of this width does not wrap the line.
        preferred_ = Vec2(std::ceil(broken.width * 100) / 100, broken.Height());
    }
    return *preferred_;
}

float TextLayout::LongestWord() const {
    ShapedText& text = Shaped();
    const LookSizes sizes(text, style_);
    float longest = 0;
    for (std::size_t i = 0; i < text.paragraphs.size(); ++i) {
        float width = 0;
        for (const auto& c : text.Paragraph(i).characters) {
            if (c.breakBefore || c.blank) width = 0;
            if (!c.blank) width += c.advance * sizes.letters[c.look];
            longest = std::max(longest, width);
        }
    }
    return longest;
}

float TextLayout::HeightAt(float width) const {
    auto& text = Shaped();
    // Lines cut by an ellipsis could give too small a height, so those are not reused.
    if (width == width_ && !lines_.empty() && !style_.ellipsis) return Size().y;
    if (!heightAt_ || heightAt_->x != width)
        heightAt_ = Vec2(width, BreakLines(text, style_, width, kUnlimited).Height());
    return heightAt_->y;
}

float TextLayout::BestSize(Vec2 box, float smallest, float largest) const {
    auto style = style_;
    style.ellipsis = false;
    const auto fits = [&](float size) {
        style.size = size;
        const auto broken = BreakLines(Shaped(), style, box.x, kUnlimited);
        return !broken.splitWord && broken.width <= box.x + 0.01f && broken.Height() <= box.y + 0.01f;
    };
    if (!(largest > smallest) || fits(largest)) return largest;
    // Steps of half a unit: finer ones would only make neighbouring labels differ.
    int low = 0, high = static_cast<int>(std::ceil((largest - smallest) * 2));
    // high is a step that does not fit, low is one that fits or the smallest size, which is
    // returned untested. From 10 to 20 with 14.5 the last to fit, low ends at 9 and gives 14.5.
    while (high - low > 1) {
        const int middle = (low + high) / 2;
        (fits(smallest + static_cast<float>(middle) / 2) ? low : high) = middle;
    }
    return smallest + static_cast<float>(low) / 2;
}

const std::vector<TextLine>& TextLayout::Lines() const {
    auto& shaped = Shaped();
    // Empty means not broken yet, as BreakLines gives at least one line.
    if (lines_.empty()) {
        auto broken = BreakLines(shaped, style_, width_, height_);
        lines_ = std::move(broken.lines);
        linesWidth_ = broken.width;
    }
    return lines_;
}

Vec2 TextLayout::Size() const {
    const float height = -Lines().back().bottom;
    return {linesWidth_, height};
}

LineRange TextLayout::LinesBetween(float top, float bottom) const {
    const auto& lines = Lines();
    const auto first =
        std::partition_point(lines.begin(), lines.end(), [&](const TextLine& l) { return l.bottom >= top; });
    const auto end = std::partition_point(first, lines.end(), [&](const TextLine& l) { return l.top > bottom; });
    return {static_cast<int>(first - lines.begin()), static_cast<int>(end - lines.begin())};
}

// What reading the markup left, not the text given to SetText; indexes for the caret count bytes
// of this one.
const std::string& TextLayout::VisibleText() const {
    return Shaped().marked.text;
}
