#include "engine/text/text_layout.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/text/fonts.h"
#include "engine/text/line_breaker.h"
#include "engine/text/line_walk.h"

void TextLayout::SetText(std::string text) {
    if (text == text_) return;
    text_ = std::move(text);
    shaped_.reset();
    linesValid_ = false;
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
    before.color = style_.color;
    before.underline = style_.underline;
    if (!(before == style_)) linesValid_ = false;
}

void TextLayout::SetBox(float width, float height) {
    width = std::isnan(width) ? kUnlimited : std::max(width, 0.f);
    height = std::isnan(height) ? kUnlimited : std::max(height, 0.f);
    if (width != width_ || (height != height_ && style_.ellipsis)) linesValid_ = false;
    width_ = width;
    height_ = height;
}

ShapedText& TextLayout::Shaped() const {
    if (generation_ != ShapingGeneration()) {
        generation_ = ShapingGeneration();
        shaped_.reset();
        linesValid_ = false;
    }
    if (!shaped_) shaped_ = ShapeText(text_, style_);
    return *shaped_;
}

Vec2 TextLayout::PreferredSize() const {
    const auto broken = BreakLines(Shaped(), style_, kUnlimited, kUnlimited);
    return {std::ceil(broken.width * 100) / 100, broken.Height()};
}

float TextLayout::HeightAt(float width) const {
    if (width == width_ && linesValid_ && !style_.ellipsis) return Size().y;
    return BreakLines(Shaped(), style_, width, kUnlimited).Height();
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
    while (high - low > 1) {
        const int middle = (low + high) / 2;
        (fits(smallest + static_cast<float>(middle) / 2) ? low : high) = middle;
    }
    return smallest + static_cast<float>(low) / 2;
}

const std::vector<TextLine>& TextLayout::Lines() const {
    auto& shaped = Shaped();
    if (!linesValid_) {
        auto broken = BreakLines(shaped, style_, width_, height_);
        lines_ = std::move(broken.lines);
        linesWidth_ = broken.width;
        linesValid_ = true;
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

const std::string& TextLayout::VisibleText() const {
    return Shaped().marked.text;
}
