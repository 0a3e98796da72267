/*
 * Plays presses, drags, flicks and wheel turns on a simulated stage and checks where the scroll
 * views end up. The nested tests share a fixture with a page and a row of screens inside it, and
 * look at which of the two moved and at which screen the row came to rest. The others load a small
 * tree of their own for the swipe detector and the scroll helpers. Time passes only through the
 * stage, so the waits between the steps are part of what is tested.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "foundation/widgets/nested_scroll.h"
#include "foundation/widgets/scroll_helpers.h"
#include "foundation/widgets/scroll_indicator.h"
#include "foundation/widgets/swipe_detector.h"

// A page that scrolls down, with a row of four screens in it that scrolls sideways.
class NestedScrollTest : public testing::Test {
protected:
    // The page shows 2000 of 4000 pixels, so 100 pixels of drag are 0.05 of its way. The row shows
    // 1000 of 4000, so 3000 are hidden and its screens rest at 0, 1/3, 2/3 and 1. It fills the
    // upper half of the screen, as y grows upwards, which is why the tests press at y 1500. The
    // path ../.. leads from Row over Content to Page.
    NestedScrollTest() {
        stage.SetScreen({1000, 2000});
        stage.Load(R"(<object rect="fill"><Canvas/>
            <object name="Page" rect="fill"><Image/><ScrollView content="Content"/>
              <object name="Content" rect="top-fill" size="0 4000">
                <object name="Row" rect="top-fill" size="0 1000"><Image/>
                  <ScrollView content="Cards" horizontal="true" vertical="false"/><NestedScrollRect parentScrollRect="../.." snap="true"/>
                  <object name="Cards" rect="left-fill" size="4000 0"/>
                </object></object></object></object>)");
        page = FindObject("Page")->Get<ScrollView>();
        row = FindObject("Row")->Get<ScrollView>();
        stage.Frame();
    }
    // The rests before the first move and before the release keep this from counting as a flick.
    void DragSlowly(Vec2 from, Vec2 to) {
        stage.Press(from);
        stage.Run(0.3f);
        for (int i = 1; i <= 10; ++i) stage.MovePointer(from + (to - from) * float(i) / 10.f);
        stage.Run(0.1f);
        stage.Release();
    }
    Stage stage;
    ScrollView *page, *row;
};

TEST_F(NestedScrollTest, EachDragMovesOneView) {
    stage.Press({500, 1500});
    stage.MovePointer({520, 1503});  // too short to belong to anybody
    stage.MovePointer({525, 1503});
    EXPECT_FLOAT_EQ(row->HorizontalPosition(), 0);
    // From the press this is 100 to the left and 20 up, so the drag becomes the row's and stays so
    // when the finger climbs further.
    stage.MovePointer({400, 1520});
    stage.MovePointer({300, 1600});
    EXPECT_GT(row->HorizontalPosition(), 0.05f);
    EXPECT_FLOAT_EQ(page->VerticalPosition(), 1);
    stage.Release();
    // The row has to finish its snap first, or the value kept in before would still be changing.
    stage.Run(1);

    const float before = row->HorizontalPosition();
    stage.Press({500, 1500});
    // 10 across and 40 up gives this drag to the page.
    stage.MovePointer({510, 1540});
    stage.MovePointer({300, 1700});  // sideways now, but it is the page's
    EXPECT_LT(page->VerticalPosition(), 0.95f);
    EXPECT_FLOAT_EQ(row->HorizontalPosition(), before);
    stage.Release();
    stage.Run(1);

    page->SetVerticalPosition(1);
    stage.Frame();
    // A drag given to the page must not leave the row deaf to later input; how far the wheel moves
    // it is left open.
    stage.Wheel({500, 1500}, -1);  // the row moves by the wheel after a drag of the page
    EXPECT_NE(row->HorizontalPosition(), before);
}

TEST_F(NestedScrollTest, ComesToRestOnAPage) {
    // Slow drags go to the nearest screen: 60 pixels are 0.02, and 0.38 lies closest to 1/3. A
    // flick goes on in its direction even when it is short: 0.42 is still closest to 1/3 but has
    // to end at 2/3. A hard flick of 650 pixels turns one screen and no more, and one back near
    // the start ends at 0.
    const struct { const char* what; float from, way; bool flick; float page; } cases[] = {
        {"slowly", 0.4f, 60, false, 1 / 3.f}, {"a flick on", 0.4f, -60, true, 2 / 3.f}, {"a short flick back", 2 / 3.f, 38, true, 1 / 3.f}, {"a flick back at the start", 0.1f, 60, true, 0},
        {"a hard flick on", 0, -650, true, 1 / 3.f}, {"a hard flick back", 1, 650, true, 2 / 3.f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        row->SetHorizontalPosition(c.from);
        stage.Run(0.2f);
        if (c.flick) {
            stage.Drag({500, 1500}, {500 + c.way, 1500}, 4);
        } else {
            DragSlowly({500, 1500}, {500 + c.way, 1500});
        }
        stage.Run(0.7f);
        EXPECT_NEAR(row->HorizontalPosition(), c.page, 1e-3f);
    }
    // No pointer is involved here, yet the row must still snap to the nearest screen.
    row->SetHorizontalPosition(0.7f);  // as the keyboard's focus does it
    stage.Run(1);
    EXPECT_NEAR(row->HorizontalPosition(), 2 / 3.f, 1e-3f);
}

TEST_F(NestedScrollTest, ANewTouchStopsTheTurningOfAPage) {
    stage.Drag({500, 1500}, {400, 1500}, 4);
    stage.Run(0.1f);
    stage.Press({500, 1500});
    stage.MovePointer({480, 1500});
    const float stopped = row->HorizontalPosition();
    // The bounds show that the row was caught on its way, past the start and short of the screen
    // at 1/3. The finger then rests without a release, so nothing may move it on.
    EXPECT_GT(stopped, 0.05f);
    EXPECT_LT(stopped, 0.32f);
    stage.Run(0.5f);
    EXPECT_FLOAT_EQ(row->HorizontalPosition(), stopped);
}

TEST(NestedScroll, WithoutAnOuterViewTheInnerOneScrollsAlone) {
    Stage stage;
    auto* nested = stage.Load<NestedScrollRect>("<object rect=\"fill\"><ScrollView/><NestedScrollRect/></object>");
    // The error is expected right after loading, without a frame in between.
    EXPECT_TRUE(stage.Logged("Improperly setup NestedScrollRect. Make sure to add this to a ScrollRect and to inject parent scroll"));
    EXPECT_FALSE(nested->IsEnabled());
}

TEST(SwipeDetector, TellsQuickSwipesByTheirDirection) {
    Stage stage;
    stage.SetScreen({1080, 1920});
    auto* detector = stage.Load<SwipperDetector>(R"(<object rect="fill"><Canvas/><object rect="fill"><Image/>
        <ScrollRectWithSwipperSupport content="Text"/><SwipperDetector/><object name="Text" rect="top-fill" size="0 5000"/></object></object>)");
    std::string heard;
    // The listeners append their words to one string, so it shows how many were called and in
    // which order.
    const auto say = [&](const char* what) { return Callback<>(stage.Owner(), [&heard, what] { heard += what; }); };
    detector->AddLeftSwipeListener(say("left"));
    detector->AddRightSwipeListener(say("right"));
    detector->AddUpSwipeListener(say("up"));
    detector->AddDownSwipeListener(say("down"));
    detector->AddDownSwipeListener(say(" twice"));
    stage.Frame();

    // The shorter side is 1080, so a swipe needs more than 54 pixels, and 1.5 times as many along
    // its main direction as across it. For 90 by 75 that would take 112.5, so no listener is
    // called. The last case covers its whole way in one frame and still counts, because the way is
    // measured from the press.
    const struct { Vec2 way; int frames; const char* swipe; } cases[] = {
        {{-90, 30}, 10, "left"}, {{90, 0}, 10, "right"}, {{20, -120}, 10, "down twice"}, {{0, 100}, 10, "up"},
        {{-90, 75}, 10, ""},  // neither way
        {{-40, 0}, 10, ""},   // too short
        {{-400, 0}, 40, ""},  // too slow
        {{-400, 0}, 1, "left"},
    };
    for (const auto& c : cases) {
        heard.clear();
        stage.Drag({500, 900}, Vec2(500, 900) + c.way, c.frames);
        EXPECT_EQ(heard, c.swipe) << c.way.x << " " << c.way.y;
    }
    EXPECT_LT(detector->Get<ScrollView>()->VerticalPosition(), 1);  // and it scrolls as always
}

TEST_F(NestedScrollTest, AnArrowPressedTwiceTurnsTwoPages) {
    auto* arrow = stage.Load<UIScrollIndicator>("<object><UIScrollIndicator vertical=\"false\" tweenTime=\"0.3\"/></object>");
    arrow->scroller = row;
    stage.Run(0.3f);
    arrow->Clicked();
    stage.Run(0.15f);
    arrow->Clicked();
    stage.Run(1);
    EXPECT_NEAR(row->HorizontalPosition(), 2 / 3.f, 1e-3f);

    // The flick back from 2/3 is heading for 1/3 when the click comes. One page on from there is
    // 2/3 again; counted from the place reached so far, the arrow would aim beyond it.
    stage.Drag({500, 1500}, {540, 1500}, 4);  // and while a page still turns
    stage.Run(0.1f);
    arrow->Clicked();
    stage.Run(1);
    EXPECT_NEAR(row->HorizontalPosition(), 2 / 3.f, 1e-3f);
}

TEST(ScrollHelpers, AViewWithoutDragMovesByTheWheel) {
    Stage stage;
    stage.SetScreen({800, 600});
    auto* view = stage.Load<ScrollView>(R"(<object rect="fill"><Canvas/><object rect="fill"><Image/>
        <ScrollrectWithoutDrag content="Text"/><object name="Text" rect="top-fill" size="0 2000"/></object></object>)");
    stage.Frame();
    // 300 pixels upwards would scroll an ordinary view, as 1400 are hidden.
    stage.Drag({400, 100}, {400, 400});
    EXPECT_FLOAT_EQ(view->VerticalPosition(), 1);
    stage.Wheel({400, 300}, -2);
    EXPECT_LT(view->VerticalPosition(), 1);
}

TEST(ScrollHelpers, APositionIsHeldWhileTheContentGrows) {
    Stage stage;
    stage.SetScreen({800, 600});
    auto* view = stage.Load<ScrollView>(R"(<object rect="fill"><Canvas/><object rect="fill"><Image/>
        <ScrollView content="Text"/><ForceScrollToInitialPosition initialPosition="0 0.25"/>
        <object name="Text" rect="top-fill" size="0 100"/></object></object>)");
    stage.Frame(5);
    view->content->SetHeight(3000);
    // At first the text is shorter than the view and there is nothing to scroll. Eight of the ten
    // held frames have passed by now, so the position is still being written after the growth; the
    // twelve frames further down outlast the hold, and the wheel works again.
    stage.Frame(3);
    EXPECT_NEAR(view->VerticalPosition(), 0.25f, 1e-3f);
    stage.Frame(12);
    stage.Wheel({400, 300}, 1);
    EXPECT_GT(view->VerticalPosition(), 0.26f);
}

TEST(ScrollHelpers, ABarHidesWhileAllIsSeen) {
    Stage stage;
    stage.SetScreen({800, 600});
    auto* hider = stage.Load<HideUnusedScrollbar>(R"(<object rect="fill"><Canvas/><object name="View" rect="fill"><Image/>
        <ScrollView content="Text"/><HideUnusedScrollbar contentHolder="." scrollableContent="Text" sliderGroup="Bar" initialAlpha="0.8"/>
        <object name="Text" rect="top-fill" size="0 100"/><object name="Bar"><CanvasGroup/></object></object></object>)");
    stage.Frame();
    EXPECT_FALSE(hider->IsEnabled());
    hider->SetEnabled(true);
    stage.Frame();
    EXPECT_FLOAT_EQ(hider->sliderGroup->alpha, 0);
    EXPECT_FALSE(hider->Get<ScrollView>()->IsEnabled());
    hider->scrollableContent->SetHeight(900);
    stage.Frame();
    EXPECT_FLOAT_EQ(hider->sliderGroup->alpha, 0.8f);
    EXPECT_TRUE(hider->Get<ScrollView>()->IsEnabled());
    // The text keeps its height of 900, so the bar has to hide because the content is inactive and
    // not because it fits.
    hider->scrollableContent->object->SetActive(false);
    stage.Frame();
    EXPECT_FALSE(hider->sliderGroup->interactable);

    stage.Load("<object><HideUnusedScrollbar/></object>");
    stage.Frame();
    EXPECT_TRUE(stage.Logged("HideUnusedScrollbar not properly setup"));
}

TEST(ScrollHelpers, AColumnIsAsHighAsItsChildrenWillBe) {
    Stage stage;
    auto* column = stage.Load<RectTransform>(R"(<object rect="top-fill"><VerticalGroup/><ScrollSizeAdjuster baseForSizeOfChildren="Row"/>
        <object name="Row"><LayoutElement preferredHeight="40"/></object></object>)");
    column->object->Child("Row")->Get<RectTransform>()->SetHeight(40);
    stage.Frame(2);
    EXPECT_FLOAT_EQ(column->Get<VerticalGroup>()->spacing, 4);
    // Twelve children of 40 with a spacing of 4 make 528, although a single row is there.
    EXPECT_FLOAT_EQ(column->Height(), 528);
}
