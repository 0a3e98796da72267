/*
 * Checks markup reading through what a caller sees: the visible text, the look at a given word,
 * the links and the logged warnings. LookAt finds a word in the tagless text and replays the
 * sorted changes up to it, so a test can name words instead of byte positions. Tests that feed in
 * faulty markup hold a Warnings object, which takes over the log sink for as long as it lives.
 */
#include "engine/text/text_markup.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"

namespace {

// The look at the first place where `part` stands in the visible text.
TextLook LookAt(const MarkedText& text, std::string_view part) {
    const auto at = text.text.find(part);
    EXPECT_NE(at, std::string::npos) << part;
    TextLook look = text.looks[0];
    // The changes are sorted by start, so the last one that begins at or before the word wins. A
    // word before the first change keeps looks[0].
    for (const auto& change : text.changes)
        if (change.start <= at) look = text.looks[change.look];
    return look;
}

class Warnings {
public:
    Warnings() {
        SetLogSink([this](LogLevel, const std::string& text) { lines.push_back(text); });
    }
    // The sink captured `this`, so it has to be gone before `lines` is destroyed.
    ~Warnings() { SetLogSink({}); }
    std::vector<std::string> lines;
};

}  // namespace

// A tag that can't be used stays visible, but a closing tag with nothing to close vanishes:
// "<color>no value</color>" keeps its first tag and loses its last. In "<<b>>" the inner <b> is
// read as a tag, which leaves "<>".
TEST(Markup, ShowsWhatIsNoTag) {
    const Warnings quiet;
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"<b>bold</b> and <I>italic</I>", "bold and italic"},
        {"1 < 2 and 3 > 2", "1 < 2 and 3 > 2"},
        {"a<b and c>d", "a<b and c>d"},
        {"one<br>two<br/>three", "one\ntwo\nthree"},
        {"<noparse><b>as it stands</b></noparse>!", "<b>as it stands</b>!"},
        {"<noparse>never <b>closed", "never <b>closed"},
        {"<strange>word</strange>", "<strange>word</strange>"},
        {"<color>no value</color>", "<color>no value"},
        {"stray</b> end", "stray end"},
        {"<", "<"},
        {"<<b>>", "<>"},
        {"cut off <color=#ff", "cut off <color=#ff"},
        {"", ""},
    };
    for (const auto& [source, visible] : cases) EXPECT_EQ(ReadMarkup(source, true).text, visible) << source;
    EXPECT_EQ(ReadMarkup("<b>plain</b>", false).text, "<b>plain</b>");
}

TEST(Markup, NestedAndCrossedTagsEndWhereTheyAreClosed) {
    // The closing </b> ends bold although the italic inside it is still open, so "three" is italic
    // without being bold.
    const auto text = ReadMarkup("<b>one <i>two</b> three</i> four", true);
    EXPECT_TRUE(LookAt(text, "one").bold);
    EXPECT_FALSE(LookAt(text, "one").italic);
    EXPECT_TRUE(LookAt(text, "two").bold && LookAt(text, "two").italic);
    EXPECT_FALSE(LookAt(text, "three").bold);
    EXPECT_TRUE(LookAt(text, "three").italic);
    EXPECT_EQ(LookAt(text, "four"), TextLook());
}

TEST(Markup, Values) {
    const auto text = ReadMarkup(
        "<color=#ff0000>hex</color> <color=\"blue\">name</color> <size=30>absolute</size> <size=+4>more "
        "<size=50%>half</size>"
        "</size> <a href='page 2'>link</a> <mark=#00ff0080>mark</mark> <align=center>middle</align>",
        true);
    EXPECT_EQ(LookAt(text, "hex").color, Color(1, 0, 0, 1));
    EXPECT_EQ(LookAt(text, "name").color, Color(0, 0, 1, 1));
    EXPECT_EQ(LookAt(text, "mark").mark, Color::FromBytes(0, 255, 0, 128));
    EXPECT_EQ(LookAt(text, "middle").align, TextAlign::Center);
    EXPECT_EQ(text.links.at(static_cast<std::size_t>(LookAt(text, "link").link)), "page 2");

    // Works out the size for a label of size 20. For "half" the outer +4 gives 24 and the inner
    // 50% halves that sum, hence 12 rather than 10 or 14.
    const auto size = [&](std::string_view part) {
        return LookAt(text, part).sizeShare * 20 + LookAt(text, part).sizeAdded;
    };
    EXPECT_EQ(size("absolute"), 30);
    EXPECT_EQ(size("more"), 24);
    EXPECT_EQ(size("half"), 12);
}

TEST(Markup, NamedStylesAndThemeColorsFollowTheirLatestMeaning) {
    DefineTextStyle("term", "<b><color=red>");
    SetTextColorNames(
        [](std::string_view name) { return name == "@accent" ? std::optional(Color(0, 1, 0, 1)) : std::nullopt; });
    const auto text = ReadMarkup("<style=term>orbit</style> <color=@accent>accent</color>", true);
    // The looks already hold resolved colours, so the name function can go before they are
    // compared. It is taken away so that it doesn't reach into other tests.
    SetTextColorNames({});
    EXPECT_TRUE(LookAt(text, "orbit").bold);
    EXPECT_EQ(LookAt(text, "orbit").color, Color(1, 0, 0, 1));
    EXPECT_EQ(LookAt(text, "accent").color, Color(0, 1, 0, 1));
}

TEST(Markup, FaultsAreLoggedOnce) {
    Warnings log;
    // Twelve reads with four different faults leave four lines, so what was reported is remembered
    // between separate calls.
    for (int i = 0; i < 3; ++i) {
        ReadMarkup("<size=huge>fault</size>", true);
        ReadMarkup("<b>left open", true);
        ReadMarkup("<icon=no_such_icon>", true);
        ReadMarkup("broken \xC3( letters \xFF", true);
    }
    EXPECT_EQ(log.lines.size(), 4u);
}

TEST(Markup, BrokenLettersKeepTheirPlaces) {
    const Warnings quiet;
    // The explicit length of 23 keeps the zero byte and the full stop after it, where a plain
    // literal would end early. The zero byte counts as unreadable too, and the "(" after \xC3
    // survives because just the byte before it is broken.
    const std::string text("ação \xC3( \xFF \xED\xA0\x80 \xF5 \xE2\x82 \0.", 23);
    const auto repaired = RepairUtf8(text);
    EXPECT_EQ(repaired, "ação ?( ? ??? ? ?? ?.");
    EXPECT_EQ(repaired.size(), text.size());
}

TEST(Markup, DeepNestingStaysFast) {
    const Warnings quiet;
    std::string text;
    // Each closing </b> meets an <i> that was opened later and is still open, so closing has to
    // reach past the innermost tag 100,000 times.
    for (int i = 0; i < 100'000; ++i) text += "<b><i>";
    text += "end";
    for (int i = 0; i < 100'000; ++i) text += "</b></i>";
    EXPECT_EQ(ReadMarkup(text, true).text, "end");
}
