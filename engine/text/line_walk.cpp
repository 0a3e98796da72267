/*
 * Puts the characters of one line in the order in which they are seen and finds where the caret
 * stands among them. The constructor cuts the runs to the line's shown part, turns them round by
 * their levels and gives each piece its left edge. EdgeBefore and CharacterAt then translate
 * between a character and an x over those pieces. The walk keeps references to the paragraph, the
 * sizes and the line, so all three must outlive it.
 */
#include "engine/text/line_walk.h"

#include <algorithm>
#include <cmath>

LineWalk::LineWalk(const ShapedParagraph& paragraph, const LookSizes& sizes, const TextLine& line)
    : paragraph_(paragraph), sizes_(sizes), line_(line) {
    const auto& runs = paragraph.runs;
    auto run = std::partition_point(runs.begin(), runs.end(), [&](const ShapedRun& r) { return r.end <= line.first; });
    // With no backward run lowestOdd stays 255, above highest, so nothing gets turned.
    int highest = 0, lowest = 255, lowestOdd = 255;
    for (; run != runs.end() && run->first < line.shownEnd; ++run) {
        pieces_.push_back({&*run, std::max(run->first, line.first), std::min(run->end, line.shownEnd), 0});
        highest = std::max<int>(highest, run->level);
        lowest = std::min<int>(lowest, run->level);
        if (run->IsBackward()) lowestOdd = std::min<int>(lowestOdd, run->level);
    }
    isBackward_ = lowest == 1;
    // Every stretch of a level or above is turned round, the highest level first.
    for (int level = highest; level >= lowestOdd; --level) {
        // Levels 0 1 2 1 for pieces A B C D: level 2 turns C alone, level 1 turns B C D, which
        // gives A D C B.
        for (auto from = pieces_.begin(); from != pieces_.end();) {
            const auto isHigh = [&](const Piece& piece) { return piece.run->level >= level; };
            from = std::find_if(from, pieces_.end(), isHigh);
            const auto to = std::find_if_not(from, pieces_.end(), isHigh);
            std::reverse(from, to);
            from = to;
        }
    }
    right_ = line.left;
    for (auto& piece : pieces_) {
        piece.left = right_;
        for (auto i = piece.first; i < piece.end; ++i) right_ += Advance(paragraph.characters[i]);
    }
}

float LineWalk::Advance(const ShapedCharacter& c) const {
    return c.advance * sizes_.letters[c.look] + (c.blank ? line_.stretch : 0);
}

float LineWalk::EdgeBefore(std::uint32_t character) const {
    for (const auto& piece : pieces_) {
        if (character < piece.first || character >= piece.end) continue;
        float x = piece.left;
        const bool backward = piece.run->IsBackward();
        // In a backward piece the edge before a character is its right side, so the character and
        // those after it lie to the left. With three of 10 each from 0, the edge before the first
        // is 30.
        const auto from = backward ? character : piece.first, to = backward ? piece.end : character;
        for (auto i = from; i < to; ++i) x += Advance(paragraph_.characters[i]);
        return x;
    }
    // Behind the letters: the blanks there are not shown, but a caret moves over them.
    float blanks = 0;
    for (auto i = line_.shownEnd; i < std::min(character, line_.end); ++i) blanks += Advance(paragraph_.characters[i]);
    return isBackward_ ? line_.left - blanks : right_ + blanks;
}

std::uint32_t LineWalk::CharacterAt(float x) const {
    auto best = line_.first;
    float nearest = std::abs(EdgeBefore(best) - x);
    const auto consider = [&](std::uint32_t character, float edge) {
        const bool isPlace = character >= paragraph_.characters.size() || paragraph_.characters[character].caretBefore;
        if (isPlace && std::abs(edge - x) < nearest) nearest = std::abs(edge - x), best = character;
    };
    for (const auto& piece : pieces_) {
        float edge = piece.left;
        const auto count = piece.end - piece.first;
        for (std::uint32_t i = 0; i < count; ++i) {
            const bool backward = piece.run->IsBackward();
            const auto character = backward ? piece.end - 1 - i : piece.first + i;
            // A forward character has its caret edge on the left, before its width is added, a
            // backward one on the right.
            if (!backward) consider(character, edge);
            edge += Advance(paragraph_.characters[character]);
            if (backward) consider(character, edge);
        }
    }
    // The place after the last letter belongs to this line only where the paragraph ends or a blank was the break.
    const bool isLast = line_.end == paragraph_.characters.size();
    // With blanks 5 and 6 before a break at 7, places 5 and 6 count here and 7 goes to the next
    // line.
    const auto last = isLast ? line_.end : line_.end - 1;
    float edge = EdgeBefore(line_.shownEnd);
    for (auto character = line_.shownEnd; character <= last; ++character) {
        consider(character, edge);
        if (character < last) edge += (isBackward_ ? -1.f : 1.f) * Advance(paragraph_.characters[character]);
    }
    return best;
}
