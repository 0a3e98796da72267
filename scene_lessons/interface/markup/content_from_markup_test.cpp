/*
 * Checks the pieces made from bracket markup by their names, texts, controls and log lines, then
 * the height given to a picture. The tests on markup go through Read, which fills `pieces` and
 * `title` of the fixture and returns the names of the pieces as one string. A new Read replaces
 * `pieces` and passes the same `title` again, while `clicked` only grows. The picture test calls
 * the size component directly.
 */
#include "scene_lessons/interface/markup/content_from_markup.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "foundation/widgets/text_sizes.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/markup/content_sizes.h"

class ContentFromMarkup : public testing::Test {
protected:
    ContentFromMarkup() {
        stage.SetScreen({1920, 1080});
        letters = stage.Load("<object rect=\"center\" size=\"0 20\"/>")->Get<RectTransform>();
        stage.Load("<object name=\"HtmlManager\"><SideHtmlContentManager/></object>");
    }
    std::string Read(const std::string& text) {
        pieces = ContentCreatorFromText::GetContentFromText(text, letters, title, false, {stage.Owner(), [this](const std::string& action) { clicked += action + ";"; }});
        std::string names;
        for (RectTransform* piece : pieces) names += piece->object->Name() + ";";
        return names;
    }
    std::string TextOf(size_t piece) const { return pieces[piece]->object->GetBelowWithInactive<CopyFontSize>()->Get<TextGraphic>()->Text(); }

    Stage stage;
    RectTransform* letters;
    ContentCreatorFromText::Pieces pieces;
    std::string title, clicked;
};

TEST_F(ContentFromMarkup, LinesBecomePieces) {
    // Each row holds a text, the expected names, the title and the text of the first piece. The
    // second row runs with "Fire" still in `title` and expects "", so a text without a title must
    // clear it. Its four line breaks between "two" and "three" split the text into two pieces.
    const struct { const char *text, *pieces, *title, *first; } cases[] = {
        {"[Title]Ice[/Title]\n[Title]Fire[/Title]", "", "Fire", ""},
        {" one\r\ntwo\n\n\n\nthree", "ContentText;ContentText;", "", "one\ntwo\n"},
        {"one\n[PageBreak]\ntwo", "ContentText;PageBreak;ContentText;", "", "one\n"},
        {"a {b}bold{/b} word", "ContentText;", "", "a <b>bold</b> word\n"},
        {"one[Action]a[/Action]\ntwo[Action]b[/Action]", "ContentText;", "", "one[Action]a[/Action]\ntwo[Action]b[/Action]\n"},
        {"[IndexStep]Crust[/IndexStep][Action]selectStep:C 1[/Action]", "ContentIndexStep:C 1;", "", "Crust\n"},
        {"[IndexLesson]The Earth[/IndexLesson][Action]selectLesson:E[/Action]", "ContentText;", "", "\nThe Earth\n"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Read(c.text), c.pieces) << c.text;
        EXPECT_EQ(title, c.title) << c.text;
        // A text of nothing but titles gives no piece, and TextOf would then index an empty
        // vector.
        if (!pieces.empty()) {
            EXPECT_EQ(TextOf(0), c.first);
        }
    }
    EXPECT_EQ(Read("one\n [Wrong]two"), "ContentText;");
    EXPECT_TRUE(stage.Logged("[ContentCreatorFromText] Invalid tag found: [Wrong]two"));
}

TEST_F(ContentFromMarkup, ATextRunsItsAction) {
    EXPECT_EQ(Read("Fly [Action]FlyTo:Core[/Action]down"), "ContentText;");
    EXPECT_EQ(TextOf(0), "Fly down\n");
    pieces[0]->object->Get<Button>()->Click();
    EXPECT_EQ(clicked, "FlyTo:Core;");
}

TEST_F(ContentFromMarkup, ATableHasAsManyColumnsAsItsLongestRow) {
    // The first row has three cells and the second has two, so the grid is filled up to 2 * 3 = 6
    // children; the last one, Child(5), carries an empty text.
    Read("[Table]\n[tr][td]A[/td][td]B[/td][td]C[/td][/tr]\n[tr][td]1[/td][td]2[/td][/tr]\n [/Table]\n[/Table]\nafter");
    ASSERT_EQ(pieces.size(), 3u);
    SceneObject* table = pieces[0]->object;
    EXPECT_EQ(table->Get<GridGroup>()->columns, 3);
    ASSERT_EQ(table->ChildCount(), 6);
    EXPECT_EQ(table->Child(5)->GetBelow<TextGraphic>()->Text(), "");
    EXPECT_EQ(table->Child(0)->GetBelow<TextGraphic>()->GetColor(), Color());
    EXPECT_EQ(TextOf(2), "after\n");
    Read("[Table]\n[tr][td]A[/td][/tr]");
    EXPECT_TRUE(stage.Logged("A table without an end"));
    EXPECT_TRUE(stage.Logged("Invalid tag found: [tr]"));
}

TEST_F(ContentFromMarkup, ControlsReadTheirFields) {
    EXPECT_EQ(Read("[Slider:Gap][Init:0.25]\n[Checkbox:Field][Title:Magnetic field][Init:TRUE]"), "Gap;Field;");
    // 0.25 is exact in binary, so plain equality holds here.
    EXPECT_EQ(pieces[0]->object->Get<Slider>()->Value(), 0.25f);
    auto* box = pieces[1]->object->Get<Toggle>();
    EXPECT_TRUE(box->IsOn());
    EXPECT_EQ(box->CaptionText(), "Magnetic field");
    EXPECT_EQ(Read("[Slider:Gap][Init:1][Prefab:../templates/app/App]"), "") << "names never leave the style's folder";
    EXPECT_TRUE(stage.Logged("No name of a template"));
}

TEST_F(ContentFromMarkup, PicturesKeepTheirShapeWithinTheScreen) {
    stage.SetScreen({1600, 1000});
    SceneObject* piece = stage.Load("<object rect=\"center\" size=\"300 10\"><Image/><LayoutElement/><ContentImageSizeController/></object>");
    // At a width of 300, the 400 x 200 picture shrinks to 300 * 200 / 400 = 150. The 200 x 100 one
    // isn't widened and stays 100 high. The tall one would be 2000 high and is held at 0.6 * 1000
    // = 600.
    const struct { Int2 texture; float height; } cases[] = {{{400, 200}, 150}, {{200, 100}, 100}, {{200, 2000}, 600}};
    for (const auto& c : cases) {
        piece->Get<Image>()->SetSprite(std::make_shared<Sprite>(std::make_shared<Texture>(Picture(c.texture.x, c.texture.y))));
        piece->Get<ContentImageSizeController>()->SetPreferedSize();
        EXPECT_FLOAT_EQ(piece->Get<LayoutElement>()->preferredHeight, c.height);
    }
}
