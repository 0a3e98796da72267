/*
 * Cuts the shaped characters of a text into lines for a given box and gives each line its width,
 * height and place. Run goes paragraph by paragraph: BreakParagraph measures characters and hands
 * finished ranges to AddLine, which stacks each line under those already in the result. The
 * ellipsis, the width of the widest line and the alignment follow in this order, as each builds on
 * the one before. Vertical positions start at 0 and go down into the negative.
 */
#include "engine/text/line_breaker.h"

#include <algorithm>

#include "engine/text/fonts.h"

namespace {

constexpr float kWidestStretch = 0.9f;  // of a blank in a justified line, as a share of the letters' size

constexpr float kRounding = 0.01f;  // a text fits the width that it asked for

class LineBreaker {
public:
    LineBreaker(ShapedText& text, const TextStyle& style, float width, float height)
        : text_(text),
          style_(style),
          sizes_(text, style),
          font_(HeightOf(style.font)),
          width_(width),
          height_(height) {}

    BrokenText Run() {
        const bool limited = style_.ellipsis && height_ < TextLayout::kUnlimited;
        for (std::size_t i = 0; i < text_.paragraphs.size(); ++i) {
            BreakParagraph(i);
            // Leaving the loop here keeps the paragraphs below the box from being shaped, since
            // Paragraph shapes on first use.
            if (limited && Bottom() > height_ + kRounding) {
                KeepWhatFits();
                break;
            }
        }
        // Without wrapping the limit is endless, so a line can be wider than the box and is cut
        // here instead.
        if (style_.ellipsis && !style_.wrap)
            for (auto& line : result_.lines)
                if (line.width > width_ + kRounding) Shorten(line);
        // Taken before Align, which measures against this width when the box has none, and which
        // widens justified lines.
        for (const auto& line : result_.lines) result_.width = std::max(result_.width, line.width);
        for (auto& line : result_.lines) Align(line);
        return std::move(result_);
    }

private:
    float Bottom() const { return result_.lines.empty() ? 0 : result_.Height(); }
    float Width(const ShapedCharacter& c) const { return c.advance * sizes_.letters[c.look]; }

    void BreakParagraph(std::size_t index) {
        const auto& paragraph = text_.Paragraph(index);
        const auto& characters = paragraph.characters;
        const auto count = static_cast<std::uint32_t>(characters.size());
        const float limit = style_.wrap ? width_ + kRounding : TextLayout::kUnlimited;

        std::uint32_t first = 0, lastBreak = 0;
        float width = 0;
        for (std::uint32_t i = 0; i < count; ++i) {
            const auto& c = characters[i];
            // A break after a soft hyphen counts only if the hyphen that it would show fits too;
            // width still ends before character i here.
            if (c.breakBefore && i > first &&
                (!characters[i - 1].softHyphen || width + HyphenWidth(paragraph, i) <= limit))
                lastBreak = i;
            width += Width(c);
            // Blanks may hang over the edge, and a line takes its first character even when that
            // is too wide, so the loop always moves on.
            if (width <= limit || c.blank || i == first) continue;

            auto end = lastBreak;
            // No break since the line's start: cut before the character that went over, or further
            // back where a caret may stand, as long as the line keeps one character.
            if (end <= first) {
                result_.splitWord = true;
                for (end = i; end > first + 1 && !characters[end].caretBefore;) --end;
            }
            AddLine(index, first, end);
            first = end;
            width = 0;
            // The loop's own step brings i to end. With a break at 5 and the overflow at 8,
            // characters 5 to 8 are measured again for the new line.
            i = end - 1;
        }
        // Also runs for an empty paragraph, which so gets a line of its own.
        AddLine(index, first, count);
    }

    float HyphenWidth(const ShapedParagraph& paragraph, std::uint32_t end) const {
        const auto run = std::prev(std::upper_bound(paragraph.runs.begin(), paragraph.runs.end(), end - 1,
                                                    [](std::uint32_t c, const ShapedRun& r) { return c < r.first; }));
        return FaceOf(run->font).hyphen.advance * sizes_.letters[paragraph.characters[end - 1].look];
    }

    void AddLine(std::size_t index, std::uint32_t first, std::uint32_t end) {
        const auto& paragraph = text_.Paragraph(index);
        const auto& characters = paragraph.characters;
        TextLine line{.paragraph = static_cast<std::uint32_t>(index), .first = first, .end = end, .shownEnd = end};
        while (line.shownEnd > first && characters[line.shownEnd - 1].blank) --line.shownEnd;

        float largest = 0;
        for (auto i = first; i < line.shownEnd; ++i) {
            line.width += Width(characters[i]);
            largest = std::max(largest, sizes_.line[characters[i].look]);
        }
        if (largest == 0) largest = first < characters.size() ? sizes_.line[characters[first].look] : style_.size;
        if (end < characters.size() && line.shownEnd > first && characters[line.shownEnd - 1].softHyphen) {
            line.tail = TextLine::Tail::Hyphen;
            line.width += HyphenWidth(paragraph, line.shownEnd);
        }

        // The space beyond the font's own height is split evenly above and below. Size 20, spacing
        // 1.5, ascent 0.8 and descent 0.2 give a height of 30, 5 above the letters, and a baseline
        // 21 below the top.
        const float height = largest * style_.lineSpacing;
        line.top = -Bottom();
        line.bottom = line.top - height;
        line.baseline = line.top - (height - (font_.ascent + font_.descent) * largest) / 2 - font_.ascent * largest;
        result_.lines.push_back(line);
    }

    void KeepWhatFits() {
        auto& lines = result_.lines;
        if (lines.size() == 1) return;
        while (lines.size() > 1 && Bottom() > height_ + kRounding) lines.pop_back();
        lines.back().tail = TextLine::Tail::None;
        Shorten(lines.back());
    }

    // Takes letters away until the ellipsis fits.
    void Shorten(TextLine& line) {
        const auto& characters = text_.Paragraph(line.paragraph).characters;
        const auto sign = FaceOf(FontOf(line)).ellipsis;
        line.width = 0;
        for (auto i = line.first; i < line.shownEnd; ++i) line.width += Width(characters[i]);
        const auto dots = [&] {
            const auto last = std::min<std::size_t>(std::max(line.shownEnd, line.first + 1) - 1, characters.size() - 1);
            return sign.advance * (characters.empty() ? style_.size : sizes_.letters[characters[last].look]);
        };
        // If nothing fits, all letters go and the dots stand alone, even if they are wider than
        // the box.
        while (line.shownEnd > line.first) {
            const auto& last = characters[line.shownEnd - 1];
            const bool inside = line.shownEnd < characters.size() && !characters[line.shownEnd].caretBefore;
            if (line.width + dots() <= width_ + kRounding && !last.blank && !inside) break;
            line.width -= Width(last);
            --line.shownEnd;
        }
        line.width += dots();
        line.tail = TextLine::Tail::Ellipsis;
    }

    std::uint16_t FontOf(const TextLine& line) const {
        const auto& runs = text_.paragraphs[line.paragraph].runs;
        return runs.empty() ? 0 : runs.front().font;
    }

    void Align(TextLine& line) {
        const auto& characters = text_.paragraphs[line.paragraph].characters;
        const auto look = line.first < characters.size() ? characters[line.first].look : 0u;
        const auto align = text_.marked.looks[look].align.value_or(style_.align);
        const float room = (width_ < TextLayout::kUnlimited ? width_ : result_.width) - line.width;
        if (align == TextAlign::Center) line.left = room / 2;
        if (align == TextAlign::Right) line.left = room;
        if (align != TextAlign::Justified || room <= 0 || line.end == characters.size() ||
            line.tail == TextLine::Tail::Ellipsis)
            return;
        const auto blanks = std::count_if(characters.begin() + line.first, characters.begin() + line.shownEnd,
                                          [](const ShapedCharacter& c) { return c.blank; });
        // A line of few words would fall apart.
        if (static_cast<float>(blanks) * style_.size * kWidestStretch < room) return;
        line.stretch = room / static_cast<float>(blanks);
        line.width += room;
    }

    ShapedText& text_;
    const TextStyle& style_;
    const LookSizes sizes_;
    const FontHeight font_;
    const float width_, height_;
    BrokenText result_;
};

}  // namespace

// A look's share and its extra give the line size, and script then scales the letters alone: share
// 1, size 20, 4 more and script 0.5 make 24 for the line and 12 for the letters.
LookSizes::LookSizes(const ShapedText& text, const TextStyle& style) {
    for (const auto& look : text.marked.looks) {
        line.push_back(std::max(0.f, look.sizeShare * style.size + look.sizeAdded));
        letters.push_back(line.back() * look.script);
    }
}

BrokenText BreakLines(ShapedText& text, const TextStyle& style, float width, float height) {
    return LineBreaker(text, style, width, height).Run();
}
