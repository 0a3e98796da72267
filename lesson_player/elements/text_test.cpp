/*
 * Reads short marked-up lesson snippets through a LessonPage and checks the labels they produce.
 * The shared sizes and the learner's factor are static in QelMCText and so outlive a single text.
 * After changing the screen or the factor, the tests run a frame so that a text already shown can
 * follow before its label is read.
 */
#include <gtest/gtest.h>

#include "engine/platform/preferences.h"
#include "engine/ui/canvas.h"
#include "lesson_player/elements/lesson_page.h"

using Sizes = std::vector<int>;

static Sizes SharedSizes() {
    return {QelMCText::h1FontSize,    QelMCText::h2FontSize,   QelMCText::h3FontSize,  QelMCText::h4FontSize,
            QelMCText::smallFontSize, QelMCText::tinyFontSize, QelMCText::bodyFontSize};
}

TEST(LessonText, SharedSizesFollowTheScreensHeight) {
    LessonPage page;
    // Halves are expected to go to the even neighbour: at 1100, h2 is 38.5 and gives 38; at 1250,
    // h3 is 37.5 and also gives 38, while h4 is 32.5 and gives 32.
    const std::pair<int, Sizes> cases[] = {{1080, {43, 38, 32, 28, 19, 16, 22}},
                                           {1000, {40, 35, 30, 26, 18, 15, 20}},
                                           {1100, {44, 38, 33, 29, 20, 16, 22}},
                                           {1250, {50, 44, 38, 32, 22, 19, 25}}};
    auto* text = page.Read<QelMCText>("[Text]\nseen");
    for (const auto& [height, sizes] : cases) {
        page.stage.SetScreen({height * 2, height});
        page.stage.Frame();
        EXPECT_EQ(SharedSizes(), sizes) << height;
        EXPECT_EQ(text->text->FontSize(), QelMCText::BodySize()) << height;
    }
}

TEST(LessonText, FirstStartChoosesTheFactorByTheScreensShape) {
    // The factor grows with the ratio of width to height, from 0.6 at 4:3 to 1 at about 2.3. An
    // upright screen gets 1, although its ratio is the smallest.
    const std::pair<Int2, float> cases[] = {
        {{1280, 800}, 0.678f}, {{1920, 1080}, 0.770f}, {{2500, 1080}, 1}, {{1024, 768}, 0.6f}, {{800, 1280}, 1}};
    for (const auto& [screen, factor] : cases) {
        LessonPage page(screen);
        EXPECT_NEAR(QelMCText::GetPreferredSizeMultiplyer(), factor, 0.001f) << screen.x;
    }
}

TEST(LessonText, TheLearnersFactorIsKeptWithinBoundsAndAcrossStarts) {
    LessonPage page;
    auto* text = page.Read<QelMCText>("[Text | font-size = h2]\nseen");
    QelMCText::SetPreferredSizeMultiplyer(3);
    // The setter holds the factor between 0.15 and 2, so 3 is stored as 2.
    EXPECT_EQ(GetFloatPreference(QelMCText::kSizePreference), 2);
    page.stage.Frame();
    EXPECT_EQ(text->text->FontSize(), 2 * 38);
    QelMCText::SetPreferredSizeMultiplyer(0.1f);
    EXPECT_EQ(GetFloatPreference(QelMCText::kSizePreference), 0.15f);

    SetPreference(QelMCText::kSizePreference, 3.0f);
    // Zero marks the sizes as not worked out, so the next call reads the stored factor again. The
    // bounds apply on setting, not on reading.
    QelMCText::h1FontSize = 0;
    EXPECT_EQ(QelMCText::GetPreferredSizeMultiplyer(), 3) << "as it is stored";

    text->ClearSizePref();
    EXPECT_FALSE(HasPreference(QelMCText::kSizePreference));
}

TEST(LessonText, ShowsNoBlankThatOnlyTheFileNeeds) {
    LessonPage page;
    // One blank goes before a bracket or a double slash at the start of a line; the blank before z
    // stays.
    EXPECT_EQ(page.Read<QelMCText>("[Text | h-align = left]\nOn\n [x]\n  // y\n z")->text->Text(), "On\n[x]\n // y\n z");
}

// The canvas of an upright phone is scaled up as a whole; its letters must not grow twice.
TEST(LessonText, LettersOfAnUprightPhoneFitItsLines) {
    LessonPage page({1080, 2160});
    page.root->Add<CanvasScaler>()->SetScaleFactor(2);
    // One and a half screen widths times 0.02 is 32.4; the canvas doubles it, so the label gets
    // half, rounded to 16.
    EXPECT_EQ(page.Read<QelMCText>("[Text]\nseen")->text->FontSize(), std::round(0.02f * 1.5f * 1080 / 2));
}

TEST(LessonText, KeysSetTheLook) {
    LessonPage page;
    QelMCText::SetPreferredSizeMultiplyer(1);
    // At a height of 1080, 0.5 is cut to 0.25 and gives 270, and 0.001 is raised to 0.005 and
    // gives 5. A decimal comma reads like a point, and an unreadable size falls back to the body's
    // 22.
    const struct {
        const char* keys;
        float size;
        TextAlign align;
        bool bold;
    } cases[] = {
        {"font-size = H1 | h-align = left | bold = True", 43, TextAlign::Left, true},
        {"font-size = 0.5 | h-align = right | bold = yes", 270, TextAlign::Right, false},
        {"font-size = 0.001 | h-align = center | bold = false", 5, TextAlign::Center, false},
        {"font-size = 0,03 | h-align = Center", 32, TextAlign::Left, false},
        {"font-size = huge", 22, TextAlign::Justified, false},
    };
    for (const auto& c : cases) {
        const auto* text = page.Read<QelMCText>(std::string("[Text | ") + c.keys + "]\nseen")->text.Get();
        EXPECT_EQ(text->FontSize(), c.size) << c.keys;
        EXPECT_EQ(text->Align(), c.align) << c.keys;
        EXPECT_EQ(text->IsBold(), c.bold) << c.keys;
    }
    auto* colored = page.Read<QelMCText>("[Text | color = #FF000080]\nseen");
    EXPECT_EQ(colored->text->GetColor(), Color::FromBytes(255, 0, 0, 128));
    const Color usual = page.Read<QelMCText>("[Text]\nseen")->text->GetColor();
    EXPECT_EQ(page.Read<QelMCText>("[Text | color = nonsense]\nseen")->text->GetColor(), usual);
}

TEST(LessonText, LinesAreJoinedTrimmedAndHyphenatedWhereJustified) {
    LessonPage page;
    const std::string lines = "\n\n  extraordinary\n\nlast \n\n";
    EXPECT_EQ(page.Read<QelMCText>("[Text | h-align = left]" + lines)->text->Text(), "extraordinary\n\nlast");
    // Without h-align the text is justified, and then soft hyphens are put into long words.
    EXPECT_NE(page.Read<QelMCText>("[Text]" + lines)->text->Text().find("\u00AD"), std::string::npos);
}
