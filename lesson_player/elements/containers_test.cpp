/*
 * Checks the lesson's containers (panel, table, carousel and tabs) by reading lesson markup into a
 * LessonPage and looking at the objects that come out. Sizes and animations need time, so a test
 * changes something, lets the stage run some frames or seconds, and then compares. Mistakes in the
 * markup are checked through the messages they log. The carousel tests share a fixture that spells
 * out the holders as a string such as "cn-".
 */
#include <gtest/gtest.h>

#include "engine/ui/layout_group.h"
#include "lesson_player/elements/carousel.h"
#include "lesson_player/elements/lesson_page.h"
#include "lesson_player/elements/panel.h"
#include "lesson_player/elements/table.h"
#include "lesson_player/elements/tabs_screen.h"

// ---- panels ----

TEST(LessonPanel, GrowsWithItsContentAndScrollsOnlyWhereItsHeightIsFixed) {
    LessonPage page;
    // Seven lines are few enough for 260 units at half letter size and too many at double size, so
    // one text serves both checks below.
    const std::string text = "[Text | h-align = left]\none\ntwo\nthree\nfour\nfive\nsix\nseven";
    auto* grown = page.Read("[Panel]\n" + text + "\n[End]")->Child("Content")->Child(0)->Get<QelMCSingleScreenPanel>();
    EXPECT_FALSE(grown->scrollRect->vertical);
    EXPECT_EQ(grown->Get<RectTransform>()->Height(), grown->contentHolder->Height());

    auto* fixed = page.Read("[Panel | height-px = 260]\n" + text + "\n[End]")->Child("Content")->Child(0)->Get<QelMCSingleScreenPanel>();
    QelMCText::SetPreferredSizeMultiplyer(0.5f);
    page.stage.Frame(3);
    EXPECT_EQ(fixed->Get<RectTransform>()->Height(), 260);
    EXPECT_FALSE(fixed->scrollRect->vertical);
    QelMCText::SetPreferredSizeMultiplyer(2);
    page.stage.Frame(3);
    EXPECT_TRUE(fixed->scrollRect->vertical) << "larger letters are not cut";
}

TEST(LessonPanel, ContentForAnUnknownPlaceIsLeftOut) {
    LessonPage page;
    // The second text names no parent and lands in the panel's default place, which shows that one
    // wrong element doesn't stop the next.
    SceneObject* panel = page.Read("[Text | parent = nowhere]\nlost\n[Text]\nseen");
    EXPECT_TRUE(page.stage.Logged("Could not find requested parent of ID nowhere for element QelMCText"));
    EXPECT_EQ(panel->Get<QelMCSingleScreenPanel>()->myContent.size(), 1u);
    EXPECT_EQ(panel->Child("Content")->ChildCount(), 1);
    EXPECT_EQ(FindObject("QelMCText")->Parent()->Name(), "Content") << "nothing is left lying in the scene";
}

// ---- tables ----

TEST(LessonTable, ColumnsAreAsWideAsTheirWidestCell) {
    LessonPage page;
    // The rows have two and three cells on purpose. The widest texts are in row 1, row 0 and row 1
    // again, so the maximum has to be taken over both rows, and the last column exists in one of
    // them.
    auto* table = page.Read<QelMCTable>(
        "[Table]\n[tr]\n[td]\na\n[td | h-align = left]\nlonger\n[End]\n"
        "[tr]\n[td]\nthe longest\n[td]\nb\n[td]\nalone\n[End]\n[End]");
    EXPECT_TRUE(page.stage.Logged("Different column count in Table"));
    const auto cell = [&](int row, int column) { return table->myRows[row]->cells[column].Get(); };
    const auto width = [&](int row, int column) { return cell(row, column)->text->PreferredWidth(); };
    const float widths[] = {width(1, 0), width(0, 1), width(1, 2)};
    for (int row : {0, 1}) {
        for (int column = 0; column < int(table->myRows[row]->cells.size()); ++column) {
            // Both rows share the widest text of the column plus 40 units; the cell marked h-align
            // = left is expected to be centred like the others.
            EXPECT_EQ(cell(row, column)->layout->preferredWidth, widths[column] + 40);
            EXPECT_EQ(cell(row, column)->text->Align(), TextAlign::Center);
        }
    }
    EXPECT_TRUE(table->myRows[0]->headerBackgroudGO->IsActive());
    EXPECT_FALSE(table->myRows[1]->headerBackgroudGO->IsActive());

    const float former = cell(1, 0)->layout->preferredWidth;
    QelMCText::SetPreferredSizeMultiplyer(2);
    page.stage.Frame(2);
    // The bound is 1.5 and not 2 because the 40 units needn't grow with the letters: 100 of text
    // makes 140, then 240, which is about 1.7 times as much.
    EXPECT_GT(cell(1, 0)->layout->preferredWidth, former * 1.5f) << "columns follow the learner's letters";
    for (QelModularContent* element : table->object->GetAllBelow<QelModularContent>()) element->ScreenChanged();
    page.stage.Frame(2);
    EXPECT_GT(cell(1, 0)->layout->preferredWidth, former * 1.5f) << "and survive a turned screen";
}

TEST(LessonTable, OneThatIsTooWideWrapsAndThenScrolls) {
    LessonPage page;
    std::string row = "[tr]\n";
    for (int i = 0; i < 12; ++i) row += "[td]\nUnbreakable words and more of them\n";
    SceneObject* panel = page.Read("[Table]\n" + row + "[End]\n[End]");
    panel->Get<RectTransform>()->SetWidth(600);
    page.stage.Frame(3);
    auto* table = panel->GetBelow<QelMCTable>();
    EXPECT_NEAR(table->Get<RectTransform>()->Width(), 600, 30);
    // More than twice the 600 units of the view, so the table must scroll, yet below twelve
    // unwrapped cells, so the texts did wrap.
    EXPECT_GT(table->contentHolder->Width(), 1200);
    EXPECT_LT(table->contentHolder->Width(), table->myRows[0]->cells[0]->layout->preferredWidth * 12);
}

TEST(LessonTable, MistakesAreSaidAndDoNoHarm) {
    LessonPage page;
    // In order: a table with nothing in it, a table with a loose line and a text outside any row,
    // and a row with a loose line and an element that isn't a text.
    page.Read("[Table]\n[End]\n[Table]\nstray\n[Text]\nno row\n[End]\n[tr]\nstray\n[LineBr]\n[End]");
    EXPECT_TRUE(page.stage.Logged("No rows in table, this seems to be an error."));
    EXPECT_TRUE(page.stage.Logged("A [Table] should not receive extra text content"));
    EXPECT_TRUE(page.stage.Logged("Adding content to table that is not a Row"));
    EXPECT_TRUE(page.stage.Logged("No rows in table"));
    EXPECT_TRUE(page.stage.Logged("A [tr] row should not receive extra text content"));
    EXPECT_TRUE(page.stage.Logged("Adding a content to a row that doesn't have a QelMCText?"));
}

// ---- carousels ----

class LessonCarousel : public testing::Test {
protected:
    std::string Places() const {  // where each element is: p, c, n or - for the others
        std::string places;
        for (const auto& each : carousel->myContent) {
            const SceneObject* at = each->GetGO()->Parent();
            places += at == carousel->prevHolder->object   ? 'p'
                      : at == carousel->currHolder->object ? 'c'
                      : at == carousel->nextHolder->object ? 'n'
                                                           : '-';
        }
        return places;
    }
    // 1 is the carousel's kButtonLayer, which is private and can't be named here.
    std::string Buttons() const { return carousel->myAnimator->StateName(1); }

    LessonPage page;
    // Each test must set it before it calls Places or Buttons, which don't check for null.
    QelMCPopupCarousel* carousel = nullptr;
};

TEST_F(LessonCarousel, GoesFromOneElementToTheNext) {
    carousel = page.Read<QelMCPopupCarousel>("[TextCarousel]\n[Label | btn = prev]\nBack\n[Text]\na\n[Text]\nb\n[Text]\nc\n[End]");
    EXPECT_EQ(carousel->prevButton->CaptionText(), "Back");
    EXPECT_EQ(Places(), "cn-");
    EXPECT_EQ(Buttons(), "ButtonInit");
    EXPECT_FALSE(carousel->prevButton->Interactable());

    page.Click(carousel->nextButton);
    page.Click(carousel->nextButton);  // too early
    // 0.6 seconds outlast the default transition of 0.5. The elements have moved by one place, so
    // the second click was dropped while the first was under way.
    page.stage.Run(0.6f);
    EXPECT_EQ(Places(), "pcn");
    EXPECT_EQ(Buttons(), "ButtonMiddle");
    page.Click(carousel->nextButton);
    page.stage.Run(0.6f);
    EXPECT_EQ(Places(), "-pc");
    EXPECT_EQ(Buttons(), "ButtonEnd");
    // Called directly, past the button: at the last element Go returns before it starts a routine.
    carousel->NextBtnPress();
    EXPECT_FALSE(carousel->transitioning);

    carousel->Show();
    EXPECT_EQ(Places(), "cn-");
}

TEST_F(LessonCarousel, TurnsWhenItIsDraggedToTheSide) {
    carousel = page.Read<QelMCPopupCarousel>("[TextCarousel]\n[Text]\na\n[Text]\nb\n[Text]\nc\n[End]");
    const Vec2 middle = carousel->Get<RectTransform>()->WorldRect().Center();
    page.stage.Drag(middle, middle - Vec2(200, 0));
    page.stage.Run(0.6f);
    EXPECT_EQ(Places(), "pcn");
    page.stage.Drag(middle, middle - Vec2(0, 200));
    page.stage.Run(0.6f);
    EXPECT_EQ(Places(), "pcn");
    page.stage.Drag(middle, middle + Vec2(200, 0));
    page.stage.Run(0.6f);
    EXPECT_EQ(Places(), "cn-");
}

TEST_F(LessonCarousel, HidingWithinATransitionLeavesItUsable) {
    carousel = page.Read<QelMCPopupCarousel>("[TextCarousel]\n[Text]\na\n[Text]\nb\n[Text]\nc\n[End]");
    carousel->NextBtnPress();
    // Stops at 0.2 of 0.5 seconds: currIndex is 1 already, but the elements haven't been seated
    // yet.
    page.stage.Run(0.2f);
    carousel->object->SetActive(false);
    page.stage.Frame(3);
    carousel->object->SetActive(true);
    page.stage.Frame(3);
    EXPECT_EQ(Places(), "pcn");
    // This step would be refused if transitioning had stayed true after hiding.
    carousel->NextBtnPress();
    page.stage.Run(0.6f);
    EXPECT_EQ(Places(), "-pc");
}

TEST_F(LessonCarousel, IsAsHighAsItsHighestElementAndHidesButtonsItDoesNotNeed) {
    // The highest text is the third, which waits in the inactive holder at first, so hidden
    // elements must count for the height.
    carousel = page.Read<QelMCPopupCarousel>("[TextCarousel]\n[Text]\na\n[Text]\nb\n[Text]\none\ntwo\nthree\nfour\nfive\n[End]");
    const float letters = QelMCText::BodySize();
    EXPECT_GT(carousel->currHolder->Height(), 5 * letters);
    QelMCText::SetPreferredSizeMultiplyer(2);
    page.stage.Frame(3);
    EXPECT_GT(carousel->currHolder->Height(), 5 * QelMCText::BodySize());

    carousel = page.Read<QelMCPopupCarousel>("[Carousel]\n[Text]\nonly\n[End]");
    EXPECT_EQ(Buttons(), "ButtonSingle");
    EXPECT_FALSE(carousel->nextButton->object->IsActive());

    page.Read("[Carousel]\n[End]");
    EXPECT_TRUE(page.stage.Logged("QelMCPopupCarousel without any content"));
}

// ---- tabs ----

TEST(LessonTabs, ShowTheContentOfTheChosenOne) {
    LessonPage page;
    // Tab a is declared twice, and the texts go to a, to b, to a tab that isn't there and to none.
    auto* tabs = page.Read<QelMCTabsScreen>(
        "[TabsScreen]\n[Config | type = tab | id = a]\nFirst\n[Config | type = tab | id = b | width = 150]\nSecond\n"
        "[Config | type = tab | id = a]\nagain\n[Text | parent-tab = a]\nin a\n[Text | parent-tab = b]\nin b\n"
        "[Text | parent-tab = x]\nlost\n[Text]\nin the last\n[End]");
    EXPECT_TRUE(page.stage.Logged("Make sure to specify a UNIQUE tab id"));
    EXPECT_TRUE(page.stage.Logged("Parent-tab x does not exist"));
    EXPECT_TRUE(page.stage.Logged("without a 'parent-tab' property"));
    ASSERT_EQ(tabs->tabTogglesByID.size(), 2u);
    EXPECT_EQ(tabs->tabTogglesByID["b"]->CaptionText(), "Second");
    EXPECT_EQ(tabs->tabTogglesByID["b"]->Get<RectTransform>()->Width(), 150);
    // The text meant for b and the one without a parent-tab, which falls to the last tab.
    EXPECT_EQ(tabs->tabContentHoldersByID["b"]->object->ChildCount(), 2);

    const auto isSeen = [&](const char* id) { return tabs->tabContentHoldersByID[id]->object->IsActive(); };
    EXPECT_TRUE(isSeen("a") && !isSeen("b")) << "the first one from the start";
    page.Click(tabs->tabTogglesByID["b"]);
    EXPECT_TRUE(!isSeen("a") && isSeen("b"));
    page.Click(tabs->tabTogglesByID["b"]);
    EXPECT_TRUE(!isSeen("a") && isSeen("b"));
}
