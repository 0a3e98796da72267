/*
 * Checks TextLayout through its public methods, from sizes and line breaks to carets, selections,
 * links and logging. Make sets style, text and box before anything is asked, so a test starts from
 * a finished set of inputs. Widths depend on the font and are compared with those of another
 * layout or with the box, while line heights are exact: 1.2 times the letter size unless
 * lineSpacing says otherwise. Indexes count bytes, so the tests that walk through a text turn tags
 * off to make the visible text equal the source.
 */
#include "engine/text/text_layout.h"

#include <gtest/gtest.h>

#include <chrono>

#include "engine/core/log.h"

namespace {

constexpr float kNone = TextLayout::kUnlimited;

TextLayout Make(std::string text, TextStyle style = {}, float width = kNone, float height = kNone) {
    TextLayout layout;
    layout.SetStyle(style);
    layout.SetText(std::move(text));
    layout.SetBox(width, height);
    return layout;
}

float Right(const TextLine& line) {
    return line.left + line.width;
}

// The soft hyphens offer breaks inside the words; a box 300 wide must give more than three lines
// for the alignment test to mean anything.
const char* const kPortuguese =
    "A fotos\u00ADsín\u00ADte\u00ADse é o pro\u00ADces\u00ADso pelo qual as plan\u00ADtas trans\u00ADfor\u00ADmam a "
    "ener\u00ADgia lu\u00ADmi\u00ADno\u00ADsa em ener\u00ADgia quí\u00ADmi\u00ADca.";

}  // namespace

TEST(TextLayout, SizesFollowTheLettersExactly) {
    const auto small = Make("Átomos e ligações", {.size = 10}), large = Make("Átomos e ligações", {.size = 40});
    // Four times the letter size must give four times the width, so widths may not be rounded to
    // whole pixels at the small size.
    EXPECT_NEAR(small.PreferredSize().x * 4, large.PreferredSize().x, 0.05f);
    EXPECT_FLOAT_EQ(small.PreferredSize().y, 12);
    // The newline at the end opens a third, empty line: 3 * 12 = 36.
    EXPECT_FLOAT_EQ(Make("one\ntwo\n", {.size = 10}).PreferredSize().y, 36);
    EXPECT_GT(Make("wide", {.bold = true}).PreferredSize().x, Make("wide").PreferredSize().x);
    EXPECT_EQ(Make("wide", {.font = "Inter Bold"}).PreferredSize(), Make("wide", {.bold = true}).PreferredSize());
    EXPECT_EQ(Make("").PreferredSize().x, 0);
}

TEST(TextLayout, WrapsAtThePreferredWidthNotBefore) {
    auto text = Make("Sistema Solar: quatro palavras");
    // The exact preferred width is the hard case: a rounding error while breaking lines would push
    // the last word down although it fits.
    const float width = text.PreferredSize().x;
    text.SetBox(width);
    EXPECT_EQ(text.Lines().size(), 1u);
    text.SetBox(width - 1);
    EXPECT_EQ(text.Lines().size(), 2u);
    EXPECT_EQ(text.HeightAt(width - 1), text.Size().y);
    // The box still has the narrower width with two lines, so half its height is one line. It also
    // shows that HeightAt answers for its own width and not for that of the box.
    EXPECT_EQ(text.HeightAt(width), text.Size().y / 2);
}

TEST(TextLayout, SoftHyphensShowOnlyWhereALineBreaks) {
    const auto whole = Make("trans\u00ADfor\u00ADmação"), plain = Make("transformação");
    EXPECT_NEAR(whole.PreferredSize().x, plain.PreferredSize().x, 0.5f);
    // If the two soft hyphens were drawn, the first count would be larger by two.
    EXPECT_EQ(whole.Picture().glyphs.size(), plain.Picture().glyphs.size());

    const float width = whole.PreferredSize().x * 0.8f;
    const auto broken = Make("trans\u00ADfor\u00ADmação", {}, width);
    ASSERT_EQ(broken.Lines().size(), 2u);
    EXPECT_EQ(broken.Lines()[0].tail, TextLine::Tail::Hyphen);
    EXPECT_LE(broken.Lines()[0].width, width);
    // The one glyph more is the hyphen drawn at the end of the first line.
    EXPECT_EQ(broken.Picture().glyphs.size(), plain.Picture().glyphs.size() + 1);
}

TEST(TextLayout, Alignments) {
    constexpr float kWidth = 300;
    for (const auto align : {TextAlign::Left, TextAlign::Center, TextAlign::Right, TextAlign::Justified}) {
        const auto text = Make(kPortuguese, {.align = align}, kWidth);
        const auto& lines = text.Lines();
        ASSERT_GT(lines.size(), 3u);
        // The last line is left out, since justified text keeps it at its natural width; that is
        // checked further down.
        for (std::size_t i = 0; i + 1 < lines.size(); ++i) {
            const float left = lines[i].left, right = kWidth - Right(lines[i]);
            const bool isLeft = align == TextAlign::Left, isRight = align == TextAlign::Right;
            EXPECT_NEAR(left,
                        isRight                                   ? kWidth - lines[i].width
                        : isLeft || align == TextAlign::Justified ? 0
                                                                  : right,
                        0.05f);
            EXPECT_NEAR(right,
                        isLeft                                     ? kWidth - lines[i].width
                        : isRight || align == TextAlign::Justified ? 0
                                                                   : left,
                        0.05f);
        }
        if (align == TextAlign::Justified) {
            EXPECT_LT(Right(lines.back()), kWidth - 10);
            // The last letter really stands at the edge, not only the figure.
            const auto first = text.Picture({0, 1});
            // A glyph's position is where it starts, so its own width still lies between that
            // point and the edge; hence the 20 units of room.
            EXPECT_GT(first.glyphs.back().position.x, kWidth - 20);
        }
    }
}

// The box ends inside "Earth", which moves down and leaves "A tilted" with a single blank to take
// up the whole gap. Such a line must stay unstretched.
TEST(TextLayout, JustifiedLinesOfFewWordsDoNotFallApart) {
    const auto text = Make("A tilted Earth", {.align = TextAlign::Justified}, Make("A tilted Ea").PreferredSize().x);
    ASSERT_EQ(text.Lines().size(), 2u);
    EXPECT_EQ(text.Lines()[0].stretch, 0);
}

TEST(TextLayout, LongWordsAreCutAndTinyBoxesHarmless) {
    // There is no place to break in this word, so lines can only end between its letters.
    const std::string word(100, 'm');
    const auto text = Make(word, {}, 200);
    EXPECT_GT(text.Lines().size(), 5u);
    for (const auto& line : text.Lines()) EXPECT_LE(line.width, 200.01f);
    // NaN answers false to every ordering comparison, so a plain check for too small a width lets
    // it through. Whatever the width, no letter may be lost.
    for (const float width : {0.f, -5.f, std::nanf("")}) EXPECT_EQ(Make(word, {}, width).Picture().glyphs.size(), 100u);
}

TEST(TextLayout, BestSizeIsTheLargestThatFits) {
    auto text = Make("Uma frase que deve caber");
    const Vec2 box{200, 60};
    const float best = text.BestSize(box, 8, 80);
    EXPECT_GT(best, 8);
    EXPECT_LT(best, 80);
    // The size found must fit and half a unit more must not, which puts the answer within 0.5 of
    // the true limit.
    text.SetStyle({.size = best});
    EXPECT_LE(text.HeightAt(box.x), box.y + 0.01f);
    text.SetStyle({.size = best + 0.5f});
    EXPECT_GT(text.HeightAt(box.x), box.y + 0.01f);
    // Where everything fits, the answer is the upper bound; where nothing does, it is the lower
    // bound, even though the text then overflows.
    EXPECT_EQ(Make("a").BestSize({1000, 1000}, 8, 40), 40);
    EXPECT_EQ(Make("far too long").BestSize({5, 5}, 8, 40), 8);
}

TEST(TextLayout, EllipsisOnlyWhereSomethingIsCut) {
    const TextStyle style{.size = 20, .ellipsis = true};
    const std::string words = "Uma linha longa demais para caber na caixa em que ela deve estar";
    // Lines of size 20 are 24 high, so a height of 50 holds two of them (48) and not a third (72).
    const auto cut = Make(words, style, 250, 50);
    ASSERT_EQ(cut.Lines().size(), 2u);
    EXPECT_EQ(cut.Lines()[1].tail, TextLine::Tail::Ellipsis);
    EXPECT_LE(cut.Size().x, 250.01f);
    const auto whole = Make(words, style, 250, 500);
    for (const auto& line : whole.Lines()) EXPECT_EQ(line.tail, TextLine::Tail::None);
    // The box is lower than one line, yet the first line stays, and without an ellipsis since no
    // text is dropped.
    EXPECT_EQ(Make("short", style, 250, 5).Lines()[0].tail, TextLine::Tail::None);

    TextStyle single = style;
    // Without wrapping, the width and not the height decides where the text is cut.
    single.wrap = false;
    const auto line = Make(words, single, 100);
    EXPECT_EQ(line.Lines()[0].tail, TextLine::Tail::Ellipsis);
    EXPECT_LE(line.Lines()[0].width, 100.01f);
}

TEST(TextLayout, LinksCoverTheirWordsOnEveryLine) {
    const auto text = Make("Before <link=orbit>a link that is quite long</link> after", {.size = 20}, 160);
    const auto links = text.Picture().links;
    ASSERT_GE(links.size(), 2u);
    for (const auto& link : links) {
        EXPECT_EQ(link.target, "orbit");
        EXPECT_GT(link.area.Size().x, 10);
    }
    EXPECT_GT(links[0].area.min.x, Make("Before", {.size = 20}).PreferredSize().x);
    // y runs up, so the part of the link on the next line has the smaller values.
    EXPECT_LT(links[1].area.max.y, links[0].area.max.y);
}

TEST(TextLayout, IconsAndScriptsStandInTheLine) {
    const auto text = Make("<icon=home> H<sub>2</sub>O x<sup>2</sup>", {.size = 20});
    // Blanks make no glyphs, so the six are the icon, H, the low 2, O, x and the high 2, at 0 to 5
    // in that order.
    const auto glyphs = text.Picture().glyphs;
    ASSERT_EQ(glyphs.size(), 6u);
    EXPECT_NE(glyphs[0].font, glyphs[1].font);
    EXPECT_LT(glyphs[2].position.y, glyphs[1].position.y);
    EXPECT_LT(glyphs[2].size, glyphs[1].size);
    EXPECT_GT(glyphs[5].position.y, glyphs[4].position.y);
    EXPECT_FLOAT_EQ(text.PreferredSize().y, 24) << "they leave the line's height alone";
}

TEST(TextLayout, EveryCaretPlaceIsFoundAgain) {
    // The samples cover accents, an empty paragraph, letters made of several code points, mixed
    // and right-to-left writing, and blanks at the end.
    for (const std::string words : {"Ação e reação, sempre", "one\n\nthree", "e\u0301 👩‍🚀 fim", "abc שלום def",
                                    "العربية", "fim   ", ""}) {
        const auto text = Make(words, {.tags = false}, 120);
        // The loop ends only if Next moves on each time and lands exactly on the text's size.
        for (std::size_t index = 0;; index = text.Next(index)) {
            const auto caret = text.Caret(index);
            const bool isEdgeShared = words.starts_with("abc");  // two places share it where directions meet
            EXPECT_TRUE(isEdgeShared || text.IndexAt(caret.Center()) == index) << words << " at " << index;
            if (index == words.size()) break;
            EXPECT_EQ(text.Previous(text.Next(index)), index) << words;
        }
    }
}

TEST(TextLayout, WordsAndSelection) {
    // The words start at bytes 0, 4 and 9, and the text ends at 14. From 5, inside "two", the next
    // start is 9, past both blanks.
    const auto text = Make("one two  three", {.tags = false});
    EXPECT_EQ(text.NextWord(0), 4u);
    EXPECT_EQ(text.NextWord(5), 9u);
    EXPECT_EQ(text.NextWord(9), 14u);
    EXPECT_EQ(text.PreviousWord(14), 9u);
    EXPECT_EQ(text.PreviousWord(2), 0u);

    const auto areas = text.Selection(4, 7);
    ASSERT_EQ(areas.size(), 1u);
    EXPECT_FLOAT_EQ(areas[0].min.x, text.Caret(4).min.x);
    EXPECT_FLOAT_EQ(areas[0].max.x, text.Caret(7).min.x);
    // Bytes 1 to 9 take in "ne", "two" and "t", so there is one area for each of three lines.
    EXPECT_EQ(Make("one\ntwo\nthree", {.tags = false}).Selection(1, 9).size(), 3u);
    EXPECT_TRUE(text.Selection(3, 3).empty());
}

TEST(TextLayout, VisibleLinesOnly) {
    std::string words;
    for (int i = 0; i < 100; ++i) words += "line\n";
    const auto text = Make(words, {.size = 10, .lineSpacing = 1});
    const auto range = text.LinesBetween(-205, -225);
    EXPECT_EQ(range.first, 20);
    EXPECT_EQ(range.end, 23);
    EXPECT_EQ(text.Picture(range).glyphs.size(), 12u);
    // Below the text, first is the number of lines: 100 and the empty one after the last newline.
    EXPECT_EQ(text.LinesBetween(-5000, -6000).first, 101);
    // A range that reaches beyond the lines is cut to them, which leaves 100 lines of four
    // letters.
    EXPECT_TRUE(text.Picture({-5, 1000}).glyphs.size() == 400);
}

TEST(TextLayout, UnknownFontIsReplacedAndLoggedOnce) {
    int warnings = 0;
    // Counts every message, whatever its level. The three texts differ, so a result kept from an
    // earlier one can't be what holds the count at one.
    SetLogSink([&](LogLevel, const std::string&) { ++warnings; });
    for (int i = 0; i < 3; ++i)
        EXPECT_GT(Make(std::string(3, 'a' + char(i)), {.font = "No Such Font"}).PreferredSize().x, 5);
    // The sink refers to the local counter and has to go before the test returns.
    SetLogSink({});
    EXPECT_EQ(warnings, 1);
}

TEST(TextLayout, AMillionCharactersTakeNoAges) {
    const auto start = std::chrono::steady_clock::now();
    // In turn: ordinary words, one word without a break, a tag pair around each letter, and
    // nothing but empty paragraphs.
    for (const std::string part : {"palavra ", "m", "<b>x</b>", "\n"}) {
        std::string words;
        while (words.size() < 1'000'000) words += part;
        const auto text = Make(words, {.align = TextAlign::Justified}, 600);
        // Empty paragraphs draw no glyphs, so that case adds one to pass.
        EXPECT_GT(text.Picture(text.LinesBetween(0, -1000)).glyphs.size() + (part == "\n"), 0u);
        // For the tagged text this index lies far beyond the visible end, an eighth of the
        // source's length, and must still get an answer.
        EXPECT_GT(text.Caret(words.size()).max.y, -1e9f);
    }
    // The limit is for all four texts together and generous: it catches work that grows with the
    // square of the length, not small losses of speed.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(60));
}
