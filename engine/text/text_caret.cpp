/*
 * Translates between bytes of the visible text, caret places and points in the laid out label. An
 * index first becomes a Place, a paragraph with a character in it; LineOf then finds its line and
 * LineWalk its x, and IndexOf leads back to bytes. The steps by letter and word need no lines,
 * only the marks that shaping left on the characters.
 */
#include <algorithm>
#include <utility>

#include "engine/text/line_walk.h"

namespace {

struct Place {
    std::size_t paragraph;
    std::uint32_t character;
};

// An index inside a character moves on to the next one: with a letter at bytes 4 and 5, index 5
// gives the character at 6. Past the paragraph's end it gives the count of characters.
Place PlaceOf(ShapedText& text, std::size_t index) {
    const auto number = text.ParagraphAt(index);
    const auto& paragraph = text.Paragraph(number);
    const auto& characters = paragraph.characters;
    const auto found = std::partition_point(characters.begin(), characters.end(),
                                            [&](const ShapedCharacter& c) { return paragraph.start + c.byte < index; });
    return {number, static_cast<std::uint32_t>(found - characters.begin())};
}

std::size_t IndexOf(ShapedText& text, Place place) {
    const auto& paragraph = text.Paragraph(place.paragraph);
    const auto& characters = paragraph.characters;
    return paragraph.start +
           (place.character < characters.size() ? characters[place.character].byte : paragraph.length);
}

const TextLine& LineOf(const std::vector<TextLine>& lines, Place place) {
    const auto after = std::partition_point(lines.begin() + 1, lines.end(), [&](const TextLine& line) {
        return line.paragraph < place.paragraph || (line.paragraph == place.paragraph && line.first <= place.character);
    });
    return *std::prev(after);
}

using Mark = bool (*)(const ShapedCharacter&);

std::size_t StepForward(ShapedText& text, std::size_t index, Mark isStop) {
    auto place = PlaceOf(text, index);
    const auto& characters = text.Paragraph(place.paragraph).characters;
    // From a paragraph's end one step crosses the line break, whether it is one byte or two.
    if (place.character >= characters.size()) {
        if (place.paragraph + 1 < text.paragraphs.size()) return text.paragraphs[place.paragraph + 1].start;
        return text.marked.text.size();
    }
    // Moves at least once, so a caret already on a stop leaves it; the paragraph's end is a stop
    // too.
    do ++place.character;
    while (place.character < characters.size() && !isStop(characters[place.character]));
    return IndexOf(text, place);
}

std::size_t StepBack(ShapedText& text, std::size_t index, Mark isStop) {
    auto place = PlaceOf(text, index);
    if (place.character == 0) {
        if (place.paragraph == 0) return 0;
        return text.paragraphs[place.paragraph - 1].start + text.paragraphs[place.paragraph - 1].length;
    }
    const auto& characters = text.Paragraph(place.paragraph).characters;
    do --place.character;
    while (place.character > 0 && !isStop(characters[place.character]));
    return IndexOf(text, place);
}

bool StartsLetter(const ShapedCharacter& c) {
    return c.caretBefore;
}
bool StartsWord(const ShapedCharacter& c) {
    return c.wordStart;
}

}  // namespace

Rect TextLayout::Caret(std::size_t index) const {
    auto& text = Shaped();
    const auto place = PlaceOf(text, index);
    const auto& line = LineOf(Lines(), place);
    const auto& paragraph = text.Paragraph(line.paragraph);
    const LookSizes sizes(text, style_);
    // The last kept line can end before the place if an ellipsis dropped the rest.
    const float x = LineWalk(paragraph, sizes, line).EdgeBefore(std::min(place.character, line.end));
    return {{x, line.bottom}, {x, line.top}};
}

std::size_t TextLayout::IndexAt(Vec2 point) const {
    auto& text = Shaped();
    const auto& lines = Lines();
    const auto after =
        std::partition_point(lines.begin(), lines.end() - 1, [&](const TextLine& l) { return l.bottom > point.y; });
    const LookSizes sizes(text, style_);
    const LineWalk walk(text.Paragraph(after->paragraph), sizes, *after);
    return IndexOf(text, {after->paragraph, walk.CharacterAt(point.x)});
}

std::vector<Rect> TextLayout::Selection(std::size_t from, std::size_t to) const {
    std::vector<Rect> areas;
    if (from > to) std::swap(from, to);
    if (from == to) return areas;
    auto& text = Shaped();
    const auto& lines = Lines();
    const auto first = PlaceOf(text, from), last = PlaceOf(text, to);
    const LookSizes sizes(text, style_);
    for (auto line = &LineOf(lines, first); line != lines.data() + lines.size(); ++line) {
        const bool startsHere = line == &LineOf(lines, first), endsHere = line == &LineOf(lines, last);
        const auto& paragraph = text.Paragraph(line->paragraph);
        const LineWalk walk(paragraph, sizes, *line);
        const auto begin = startsHere ? first.character : line->first, end = endsHere ? last.character : line->end;
        // One area for each piece, as a selection across two directions can fall into parts.
        // Blanks trimmed from the line's end get none.
        for (const auto& piece : walk.Pieces()) {
            const auto low = std::max(piece.first, begin), high = std::min(piece.end, end);
            if (low >= high) continue;
            float left = piece.left, width = 0;
            for (auto i = piece.first; i < piece.end; ++i) {
                const float advance = walk.Advance(paragraph.characters[i]);
                // What lies left of the selection shifts it: characters before low in a forward
                // piece, those from high on in a backward one. Four backward characters of 10 each
                // from 0, with 1 and 2 chosen, give left 10 and width 20.
                if (i >= low && i < high)
                    width += advance;
                else if ((i < low) != piece.run->IsBackward())
                    left += advance;
            }
            areas.push_back({{left, line->bottom}, {left + width, line->top}});
        }
        if (endsHere) break;
    }
    return areas;
}

std::size_t TextLayout::Next(std::size_t index) const {
    return StepForward(Shaped(), index, StartsLetter);
}
std::size_t TextLayout::Previous(std::size_t index) const {
    return StepBack(Shaped(), index, StartsLetter);
}
std::size_t TextLayout::NextWord(std::size_t index) const {
    return StepForward(Shaped(), index, StartsWord);
}
// From the middle of a word this gives that word's own start.
std::size_t TextLayout::PreviousWord(std::size_t index) const {
    return StepBack(Shaped(), index, StartsWord);
}
