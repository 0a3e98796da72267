/*
 * Drives a scroll list through simulated frames, pointer, wheel and keys, and checks where its
 * content ends up. Most tests share a view 400 high with 20 rows of 100, so the content is 2000
 * high and the way is 1600: Top() is 0 at the top and 1600 at the bottom. Frame() lets layouts and
 * holds pass, while Run() gives flings and the pull back time to finish.
 */
#include "engine/ui/scroll_view.h"
#include "engine/ui/focus.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/layout_group.h"

class ScrollViewTest : public testing::Test {
protected:
    ScrollViewTest() {
        page = stage.Load(R"(<object name="Page" rect="fill"><Canvas/></object>)");
        SceneObject* object = stage.Load(R"(<object use="Controls/ScrollList" size="400 400"/>)");
        object->SetParent(page);
        view = object->Get<ScrollView>();
        // Without inertia a drag leaves no speed behind, so the places after it can be checked
        // exactly; the test of throwing turns it on again.
        view->inertia = false;
        AddRows(20);
        // The first Settle() notes the position silently, so these frames must pass before a test
        // listens to onChange.
        stage.Frame(2);
    }
    void AddRows(int count) {
        for (int i = 0; i < count; ++i) {
            auto* row = SceneObject::Create("Row", view->content->object);
            static_cast<RectTransform*>(row->transform)->SetSizeDelta({0, 100});
        }
    }
    // Grows as the content moves up, that is, as lower rows come into view.
    float Top() const { return view->content->AnchoredPosition().y; }

    Stage stage;
    SceneObject* page;
    ScrollView* view;
};

TEST_F(ScrollViewTest, APositionSetBesideNewContentHoldsThroughTheLayout) {
    EXPECT_EQ(view->VerticalPosition(), 1);  // the top
    view->SetVerticalPosition(0);
    EXPECT_NEAR(Top(), 1600, 0.1f);
    // The position is set while the new rows still wait for their layout; the hold has to carry it
    // over to the new height.
    AddRows(10);
    view->SetVerticalPosition(1);
    stage.Frame(3);
    EXPECT_NEAR(Top(), 0, 0.1f);
    AddRows(10);
    view->SetVerticalPosition(0);
    stage.Frame(3);
    // 40 rows are 4000 high, less the 400 of the view.
    EXPECT_NEAR(Top(), 3600, 0.1f);

    view->content->object->Child(0)->Destroy();  // later changes of the content move nothing
    view->SetVerticalPosition(1);
    // Ten frames outlast the hold of four layouts, so no held position can help when the next rows
    // come.
    stage.Frame(10);
    AddRows(5);
    stage.Frame(3);
    EXPECT_NEAR(Top(), 0, 0.1f);
}

TEST_F(ScrollViewTest, CodeMayLeaveItBeyondItsEnds) {
    view->SetVerticalPosition(-0.5f);
    stage.Run(2);
    // Once the hold has run out, the elastic view returns to its end.
    EXPECT_NEAR(Top(), 1600, 0.5f);
    view->bounded = false;
    view->SetVerticalPosition(-0.5f);
    stage.Run(2);
    // Half a way of 1600 beyond the bottom, 1600 + 800, and nothing pulls it back.
    EXPECT_NEAR(Top(), 2400, 0.5f);
}

TEST_F(ScrollViewTest, EveryMoveIsToldOnce) {
    std::vector<float> told;
    view->onChange.Add(stage.Owner(), [&](Vec2 position) { told.push_back(position.y); });
    stage.Frame(3);
    EXPECT_TRUE(told.empty());
    view->SetVerticalPosition(0.5f);
    stage.Frame(5);
    // The hold sets the same position after several layouts, but Settle() compares it with the
    // last one told.
    ASSERT_EQ(told.size(), 1u);
    EXPECT_NEAR(told[0], 0.5f, 0.001f);
}

TEST_F(ScrollViewTest, WheelBarAndFingerMoveIt) {
    stage.Wheel({960, 540}, -1);
    // A negative turn moves the content up by one step.
    EXPECT_NEAR(Top(), view->wheelStep, 0.1f);
    // 100 notches would be 8000 units; the move is cut off at the top.
    stage.Wheel({960, 540}, 100);
    EXPECT_NEAR(Top(), 0, 0.1f);

    const Rect bar = static_cast<RectTransform*>(view->verticalBar->transform)->WorldRect();
    // Takes the handle near its upper end and pulls it down past the end of the track, where the
    // value is clamped to 0.
    stage.Drag({bar.Center().x, bar.max.y - 20}, {bar.Center().x, bar.min.y});
    EXPECT_NEAR(view->VerticalPosition(), 0, 0.01f);

    stage.Drag({900, 400}, {900, 500});
    EXPECT_GT(Top(), 1600);  // pulled beyond its end
    stage.Run(1);
    EXPECT_NEAR(Top(), 1600, 0.5f);

    view->object->Get<ScrollView>()->SetEnabled(false);
    stage.Drag({900, 400}, {900, 600});
    EXPECT_NEAR(Top(), 1600, 0.5f);
}

TEST_F(ScrollViewTest, AThrownListRunsOutAndAPressStopsIt) {
    view->inertia = true;
    stage.Drag({900, 400}, {900, 700}, 3);
    const float released = Top();
    stage.Run(0.1f);
    EXPECT_GT(Top(), released + 20);
    // The press alone has to stop the fling, through OnPotentialDrag(), before any drag begins.
    stage.Press({900, 500});
    const float caught = Top();
    stage.Run(0.2f);
    EXPECT_NEAR(Top(), caught, 0.1f);
    stage.Release();
    EXPECT_EQ(view->Velocity(), Vec2(0));
}

TEST_F(ScrollViewTest, AThrowNeverMovesItWhereItDoesNotScroll) {
    const float left = view->content->AnchoredPosition().x;
    view->SetVelocity({3000, 3000});
    stage.Run(1);
    EXPECT_GT(Top(), 100);
    // Compared exactly: the sideways speed is dropped before it can move anything.
    EXPECT_EQ(view->content->AnchoredPosition().x, left);
}

TEST_F(ScrollViewTest, TheBarShowsOnlyWhereThereIsMoreToSee) {
    EXPECT_TRUE(view->verticalBar->object->IsActive());
    for (SceneObject* row : view->content->object->Children()) {
        // Two rows stay, 200 high in a view of 400, so there is nothing to scroll and the content
        // rests at the top.
        if (row->SiblingIndex() > 1) row->Destroy();
    }
    stage.Frame(2);
    EXPECT_FALSE(view->verticalBar->object->IsActive());
    stage.Run(1);
    EXPECT_NEAR(Top(), 0, 0.1f);
}

TEST_F(ScrollViewTest, OneInsideAnotherHandsOnWhatIsNotItsOwn) {
    SceneObject* strip = stage.Load(R"(<object rect="top-fill" size="0 100"><Image/><ScrollView content="Content" horizontal="true" vertical="false"/>
        <object name="Content" rect="left-fill" size="2000 0"/></object>)");
    strip->SetParent(view->content->object);
    strip->MoveToFirst();
    stage.Frame(2);
    const auto* content = static_cast<RectTransform*>(strip->Child("Content")->transform);
    // 100 sideways against 5 upwards: the strip keeps this drag and the list stays where it is.
    stage.Drag({960, 700}, {860, 705});
    EXPECT_LT(content->AnchoredPosition().x, -50);
    EXPECT_NEAR(Top(), 0, 0.1f);
    const float before = content->AnchoredPosition().x;
    // Now the upward part is longer, which the strip doesn't scroll, so the list around it gets
    // the drag.
    stage.Drag({960, 700}, {955, 800});
    EXPECT_NEAR(content->AnchoredPosition().x, before, 0.1f);
    EXPECT_GT(Top(), 50);
    view->SetVerticalPosition(1);
    // Enough frames for the hold to end before the wheel is tried.
    stage.Frame(6);
    stage.Wheel({960, 700}, 1);  // to the left end, and no farther
    stage.Wheel({960, 700}, 100);
    EXPECT_NEAR(content->AnchoredPosition().x, 0, 0.1f);

    strip->Get<ScrollView>()->wheelTurns = false;
    // Without turning, the strip has no use for an upright wheel and passes it on, so the list
    // moves by its own step.
    stage.Wheel({960, 700}, -1);
    EXPECT_NEAR(content->AnchoredPosition().x, 0, 0.1f);
    EXPECT_GT(Top(), 50) << "a page doesn't get stuck on it";
}

TEST_F(ScrollViewTest, KeysScrollWhatIsSeenLargest) {
    stage.PressKey(Key::Down);
    stage.Frame(2);
    const float line = Top();
    EXPECT_GT(line, 50);
    stage.PressKey(Key::PageDown);
    stage.Frame(2);
    EXPECT_GT(Top(), line + 100);
    stage.PressKey(Key::Home);
    stage.Frame(2);
    EXPECT_NEAR(Top(), 0, 0.1f);

    // With the vertical axis off, the key must leave the content where Home has put it.
    view->vertical = false;
    stage.PressKey(Key::Down);
    stage.Frame(2);
    EXPECT_NEAR(Top(), 0, 0.1f);
}

TEST(ScrollViews, KeepTheFocusOnTheirPageWhereButtonsTurnIt) {
    for (const bool reveals : {true, false}) {
        Stage stage;
        // The view is 200 wide and the second button starts at 300, so it is out of sight until
        // the content is scrolled.
        stage.SetScreen({200, 100});
        const auto root = stage.Load(Concat(R"(<object rect="fill"><Canvas/><object name="View" rect="fill"><Image/>
            <ScrollView content="Content" horizontal="true" vertical="false" keysReveal=")", reveals ? "true" : "false", R"("/>
            <object name="Content" rect="left-fill" size="400 0">
              <object name="Shown" rect="left" size="50 50" position="50 0"><Image/><Button/></object>
              <object name="Hidden" rect="left" size="50 50" position="300 0"><Image/><Button/></object></object></object></object>)"));
        stage.Frame(2);
        stage.PressKey(Key::Tab);
        EXPECT_EQ(FocusedObject(), root->Find("Shown"));
        stage.PressKey(Key::Tab);
        // With keysReveal off, Tab finds no other button in sight and the focus stays.
        EXPECT_EQ(FocusedObject(), root->Find(reveals ? "Hidden" : "Shown"));
    }
}
