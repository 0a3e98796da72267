/*
 * Turns laid out lines into a picture: a flat list of glyphs, bars and link areas. For each line,
 * LineWalk yields pieces of runs from which PaintPiece places the glyphs, moving x along by their
 * advances. Each advance is also given to Extend, which joins neighbours of one look into a
 * stretch, and EndStretch turns that stretch into bars and a link area. One LinePainter serves all
 * lines of a call, so the stretch must be closed at the end of each line.
 */
#include <algorithm>
#include <utility>

#include "engine/text/fonts.h"
#include "engine/text/line_walk.h"

namespace {

// Puts the glyphs of single lines into a picture, and the bars and link areas that run along with them.
class LinePainter {
public:
    LinePainter(ShapedText& text, const TextStyle& style, TextPicture& picture)
        : text_(text), style_(style), sizes_(text, style), picture_(picture) {}

    void Paint(const TextLine& line) {
        const auto& paragraph = text_.Paragraph(line.paragraph);
        const LineWalk walk(paragraph, sizes_, line);
        // Set before any piece is painted: the baseline, the widening of blanks and the bars are
        // all read from line_.
        line_ = &line;
        for (const auto& piece : walk.Pieces()) PaintPiece(paragraph, piece);
        // The tail comes before the last EndStretch, so a hyphen or an ellipsis shares the
        // underline and link area of the letters before it.
        if (line.tail != TextLine::Tail::None) PaintTail(paragraph, walk);
        EndStretch();
    }

private:
    Color ColorOf(const TextLook& look) const { return look.color.value_or(style_.color); }

    void PaintPiece(const ShapedParagraph& paragraph, const LineWalk::Piece& piece) {
        const auto& run = *piece.run;
        const auto begin = paragraph.glyphs.begin() + run.firstGlyph, end = paragraph.glyphs.begin() + run.endGlyph;
        // Characters rise along a forward run and fall along a backward one, and the binary search
        // needs the matching test. With a piece of characters 5 to 7 (first 5, end 8) in a
        // backward run 9, 8, 7, 6, 5, it skips 9 and 8, and the loop paints 7, 6 and 5.
        const auto isBefore = [&](const ShapedGlyph& glyph) {
            return run.IsBackward() ? glyph.character >= piece.end : glyph.character < piece.first;
        };
        float x = piece.left;
        for (auto glyph = std::partition_point(begin, end, isBefore); glyph != end; ++glyph) {
            if (glyph->character < piece.first || glyph->character >= piece.end) break;
            const auto& character = paragraph.characters[glyph->character];
            const float size = sizes_.letters[character.look];
            const float advance = glyph->advance * size + (character.blank ? line_->stretch : 0);
            // Blanks are part of the stretch although they draw no glyph, so underlines and links
            // run on between words.
            Extend(character.look, x, x + advance);
            // A soft hyphen inside the line stays unseen; the one at a break is drawn by
            // PaintTail.
            if (!character.blank && !character.softHyphen) {
                const Vec2 shift = Vec2(glyph->x, glyph->y) * size;
                picture_.glyphs.push_back({run.font, glyph->glyph, size, Vec2(x, Baseline(character.look)) + shift,
                                           ColorOf(text_.marked.looks[character.look])});
            }
            x += advance;
        }
    }

    float Baseline(std::uint32_t look) const {
        // The rise is measured by the size for the line, not by the size of the letters that the
        // glyphs use.
        return line_->baseline + text_.marked.looks[look].rise * sizes_.line[look];
    }

    void PaintTail(const ShapedParagraph& paragraph, const LineWalk& walk) {
        if (paragraph.runs.empty()) return;
        // The last shown character lends the sign its look and font. If nothing is shown, the
        // line's first character does: first 10 and shownEnd 10 give 10, while shownEnd 14 gives
        // 13.
        const auto last = std::max(line_->shownEnd, line_->first + 1) - 1;
        const auto look = paragraph.characters[last].look;
        // Runs lie in order of their ends, so the first one that ends after the character contains
        // it.
        const auto run = std::partition_point(paragraph.runs.begin(), paragraph.runs.end(),
                                              [&](const ShapedRun& r) { return r.end <= last; });
        const auto& face = FaceOf(run->font);
        const auto sign = line_->tail == TextLine::Tail::Hyphen ? face.hyphen : face.ellipsis;
        const float size = sizes_.letters[look];
        Extend(look, walk.Right(), walk.Right() + sign.advance * size);
        picture_.glyphs.push_back(
            {run->font, sign.glyph, size, {walk.Right(), Baseline(look)}, ColorOf(text_.marked.looks[look])});
    }

    // Neighbours of one look share their bars.
    void Extend(std::uint32_t look, float left, float right) {
        // left_ is set when a stretch opens and then kept, while right_ moves on: advances from 0
        // to 5 and from 5 to 9 in one look make a single bar from 0 to 9.
        if (!isOpen_ || look != look_) {
            EndStretch();
            isOpen_ = true;
            look_ = look;
            left_ = left;
        }
        right_ = right;
    }

    void EndStretch() {
        // Tests and clears the flag in one step, so a call without an open stretch, as on a line
        // without glyphs, adds nothing.
        if (!std::exchange(isOpen_, false)) return;
        const auto& look = text_.marked.looks[look_];
        const float size = sizes_.line[look_];
        // Heights are shares of the line size, counted upwards from the baseline: at size 20 the
        // strike bar runs from 4.8 to 6.2 above it.
        const auto band = [&](float bottom, float top) {
            return Rect{{left_, line_->baseline + bottom * size}, {right_, line_->baseline + top * size}};
        };
        if (look.mark) picture_.bars.push_back({band(-0.24f, 0.97f), *look.mark, true});
        if (look.underline || style_.underline) picture_.bars.push_back({band(-0.19f, -0.12f), ColorOf(look), false});
        if (look.strike) picture_.bars.push_back({band(0.24f, 0.31f), ColorOf(look), false});
        // The area takes the line's full height, so it is easier to hit than the letters. A link
        // that spans several looks or lines yields several areas with the same target.
        if (look.link >= 0)
            picture_.links.push_back({{{left_, line_->bottom}, {right_, line_->top}},
                                      text_.marked.links[static_cast<std::size_t>(look.link)]});
    }

    ShapedText& text_;
    const TextStyle& style_;
    const LookSizes sizes_;
    TextPicture& picture_;
    const TextLine* line_ = nullptr;
    bool isOpen_ = false;
    std::uint32_t look_ = 0;
    float left_ = 0, right_ = 0;
};

}  // namespace

TextPicture TextLayout::Picture() const {
    return Picture({0, static_cast<int>(Lines().size())});
}

TextPicture TextLayout::Picture(LineRange range) const {
    TextPicture picture;
    const auto& lines = Lines();
    const int end = std::min(range.end, static_cast<int>(lines.size()));
    LinePainter painter(Shaped(), style_, picture);
    for (int i = std::max(range.first, 0); i < end; ++i) painter.Paint(lines[static_cast<std::size_t>(i)]);
    return picture;
}
