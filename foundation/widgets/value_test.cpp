/*
 * Checks the widgets that pass values between controls, on small scenes loaded from markup.
 * Frames, time and pointer are driven by the stage, so each test first lets the scene settle, then
 * acts, runs some frames or seconds and compares. The scroll tests share one fixture whose sizes
 * give round numbers: a view of 400 over a text of 2000 leaves 1600 to scroll. The colour tests
 * cover fades and a palette of buttons.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "foundation/widgets/color_controls.h"
#include "foundation/widgets/scroll_fling.h"
#include "foundation/widgets/scroll_helpers.h"
#include "foundation/widgets/scroll_indicator.h"
#include "foundation/widgets/value_relays.h"

// ---- sliders and toggles ----

TEST(ValueRelays, MoveTheSliderBesideThem) {
    Stage stage;
    auto* slider = stage.Load<Slider>(R"(<object rect="center"><Slider max="20" value="5"/><SliderController/><SliderInteraction/>
        <SliderRelay coeficiente="2" constante="1"/></object>)");
    stage.Frame();
    // The steps build on each other. From 5, SetMax 3 gives 3 and SetMax 8 changes nothing; SetMin
    // 4 lifts it to 4. The reference 10 only stores 4 - 10 = -6, so 12 gives 6, and 99 asks for
    // 93, which the slider cuts to its max of 20.
    const struct { const char* method; float value, expected; } steps[] = {
        {"SetMax", 3, 3}, {"SetMax", 8, 3}, {"SetMin", 4, 4}, {"SetRelativeReference", 10, 4}, {"SetRelative", 12, 6}, {"SetRelative", 99, 20}};
    for (const auto& step : steps) {
        EXPECT_TRUE(slider->Get<SliderInteraction>()->Call(step.method, step.value));
        EXPECT_FLOAT_EQ(slider->Value(), step.expected) << step.method;
    }
    slider->Get<SliderController>()->UpdateValue(2);
    EXPECT_FLOAT_EQ(slider->Value(), 2);
    slider->Get<SliderRelay>()->SetValue(3);
    // The relay's line: 1 + 2 * 3 = 7.
    EXPECT_FLOAT_EQ(slider->Value(), 7);
}

TEST(ValueRelays, ShownAgainThingsAreAsAtTheBeginning) {
    Stage stage;
    auto* root = stage.Load(R"(<object rect="fill"><object name="Slider"><Slider value="0.3"/><SliderReset/><SliderStartRelay/></object>
        <object name="Toggle"><Toggle isOn="true"/><ToggleReset/></object><object name="Empty"><SliderReset/><ToggleReset/><SliderStartRelay/></object></object>)");
    auto* slider = root->Child("Slider")->Get<Slider>();
    auto* toggle = root->Child("Toggle")->Get<Toggle>();
    // The resets noted 0.3 and true at creation, so these changes must not become the values they
    // go back to.
    slider->SetValue(0.9f);
    toggle->SetOn(false);
    int told = 0;
    slider->onChange.Add(stage.Owner(), [&](float) { ++told; });
    root->SetActive(false);
    root->SetActive(true);
    EXPECT_FLOAT_EQ(slider->Value(), 0.3f);
    EXPECT_EQ(told, 2);  // the change, and the relay
    EXPECT_TRUE(toggle->IsOn());
    stage.Frame();
    // None of the three components finds a control to act on, so each destroys itself, and a
    // single component is left on the object.
    EXPECT_EQ(root->Child("Empty")->Components().size(), 1u);
}

// ---- scroll views ----

class ScrollHelpersTest : public testing::Test {
protected:
    ScrollHelpersTest() {
        // The view fills the left 400 of the 800 pixels, with the slider and the arrow at the
        // right, so the strokes at x = 200 land on the view alone.
        stage.SetScreen({800, 500});
        root = stage.Load(R"(<object rect="fill"><Canvas/>
            <object name="View" rect="left-bottom" size="400 400"><Image/><ScrollView content="Text" deceleration="1"/><ScrollRectSwipper/>
              <object name="Text" rect="top-fill" size="0 2000">
                <object name="Entry" rect="fill"><Image/><ScrollRectSwipperElement swipper="../.."/></object></object></object>
            <object name="Slider" rect="right-bottom" size="200 40"><Image/><Slider value="1"/><SliderHandlerForScrollRect myScrollRect="../View"/></object>
            <object name="Down" rect="right-top" size="60 60"><Image/><Button onClick=":UIScrollIndicator.Clicked"/>
              <UIScrollIndicator scroller="../View" incrementMultiplier="-1" inactiveBelow="0" inactiveAbove="2"/></object></object>)");
        view = root->Child("View")->Get<ScrollView>();
        stage.Frame(2);
    }
    Stage stage;
    SceneObject* root;
    ScrollView* view;
};

// Both strokes cover nearly the same distance, 50 and 4 * 12 = 48 pixels. The second is held for
// half a second before the release, and that must leave hardly any speed.
TEST_F(ScrollHelpersTest, AShortStrokeFlings) {
    stage.Press({200, 100});
    stage.MovePointer({200, 150});
    stage.Release();
    EXPECT_NEAR(view->Velocity().y, 1000, 30);
    stage.Press({200, 100});
    for (int i = 1; i <= 4; ++i) stage.MovePointer({200, 100 + i * 12});
    stage.Run(0.5f);
    stage.Release();
    EXPECT_LT(view->Velocity().y, 100);  // an ordinary drag
}

TEST_F(ScrollHelpersTest, SliderAndViewFollowEachOther) {
    auto* slider = root->Child("Slider")->Get<Slider>();
    int told = 0;
    slider->onChange.Add(stage.Owner(), [&](float) { ++told; });
    slider->SetValue(0.4f);
    stage.Frame(6);
    EXPECT_NEAR(view->VerticalPosition(), 0.4f, 1e-3f);
    // One call is the change made above. A second would mean that the view, while following, had
    // sent its position back as a new change.
    EXPECT_EQ(told, 1);
    view->SetVerticalPosition(0.8f);
    stage.Frame(6);
    EXPECT_NEAR(slider->Value(), 0.8f, 1e-3f);
}

TEST_F(ScrollHelpersTest, AnArrowTurnsPagesUntilTheEnd) {
    auto* arrow = root->Child("Down")->Get<UIScrollIndicator>();
    const auto* group = arrow->Get<CanvasGroup>();
    EXPECT_EQ(group->alpha, 1);
    arrow->Clicked();
    stage.Run(0.2f);
    // Comes 0.2 seconds after the first click, and both pages must still count.
    arrow->Clicked();
    stage.Run(1);
    // The view starts at the top, position 1, and each page takes 400 / 1600 = 0.25 from it.
    EXPECT_NEAR(view->VerticalPosition(), 0.5f, 1e-3f);  // two pages of 400 out of 1600

    // Holding the arrow scrolls without clicks: 1.35 seconds take the view from 0.5 to about 0.25.
    arrow->PressedDown();
    stage.Run(1.35f);
    arrow->PressedUp();
    EXPECT_NEAR(view->VerticalPosition(), 0.25f, 0.02f);
    // A button reports a click after a long press too; this one must not turn another page.
    arrow->Clicked();  // the end of holding it
    stage.Run(1);
    EXPECT_NEAR(view->VerticalPosition(), 0.25f, 0.02f);
    view->SetVerticalPosition(0);
    stage.Frame(2);
    // At position 0 there is nothing further down, so the arrow fades out completely.
    EXPECT_EQ(group->alpha, 0);

    // The content is now lower than the view's 400, so neither holding nor clicking may turn the
    // position into infinity or NaN.
    view->content->SetHeight(300);  // nothing to scroll
    arrow->PressedDown();
    arrow->PressedUp();
    arrow->Clicked();
    stage.Run(1);
    EXPECT_TRUE(IsFinite(view->content->AnchoredPosition()));
}

TEST_F(ScrollHelpersTest, AViewShrinksToItsContent) {
    auto* holder = stage.Load<ReduceScrollHolderBasedOnChild>(R"(<object rect="center" size="10 50"><ScrollView content="Row"/>
        <ReduceScrollHolderBasedOnChild childContent="Row"/><object name="Row" rect="left" size="120 20"/></object>)");
    holder->maxSizeRef = root->Get<RectTransform>();
    stage.Frame();
    // Only the width follows the child, from 10 to 120; the height stays 50.
    EXPECT_EQ(holder->Get<RectTransform>()->Size(), Vec2(120, 50));
    holder->childContent->SetWidth(3000);
    stage.Frame();
    // The row asks for 3000, but the reference rectangle fills the screen, so its width of 800 is
    // the limit.
    EXPECT_EQ(holder->Get<RectTransform>()->Size(), Vec2(800, 50));
}

// ---- colours ----

TEST(ColorControls, FadesLeaveOutWhatTheyAreNotAskedFor) {
    Stage stage;
    auto* fader = stage.Load<UIImageColorController>("<object rect=\"center\"><Image color=\"#FF000080\"/><UIImageColorController/></object>");
    stage.Frame();
    const auto color = [&] { return fader->Get<Image>()->GetColor(); };
    // With game time stopped, the fades can only finish if they run on real time. The clock is
    // shared, so its scale goes back to 1 before the test ends.
    TheClock().timeScale = 0;
    fader->TweenToHexColor("00000000");
    stage.Run(0.4f);
    // The hex fade changes red, green and blue but keeps the alpha of 0x80, although its text ends
    // in 00. The alpha fade then does the reverse, and only TweenToColor sets all four.
    EXPECT_EQ(color(), (Color{0, 0, 0, 128 / 255.f}));
    fader->TweenToAlpha(0.25f);
    stage.Run(0.4f);
    EXPECT_EQ(color(), (Color{0, 0, 0, 0.25f}));
    fader->TweenToColor({1, 1, 1, 0});
    stage.Run(0.4f);
    TheClock().timeScale = 1;
    EXPECT_EQ(color(), (Color{1, 1, 1, 0}));
}

TEST(ColorControls, APaletteWithoutListenersSaysSo) {
    Stage stage;
    auto* palette = stage.Load<UIColorPicker>(R"(<object rect="center"><UIColorPicker/><object name="Red ColorBtn"><Image color="#F00"/><Button/></object>
        <object name="OKBtn" active="false"><Button/></object><object name="The CancelBtn"><Button/></object></object>)");
    stage.Frame();
    // The inactive OK button has to be included, or its message would not appear.
    for (Button* button : palette->object->GetAllBelowWithInactive<Button>()) button->Click();
    EXPECT_TRUE(stage.Logged("No pick listener was set!"));
    EXPECT_TRUE(stage.Logged("No done listener was set!"));
    EXPECT_TRUE(stage.Logged("No cancel listener was set!"));
    Color picked;
    palette->pickListener = {stage.Owner(), [&](Color color) { picked = color; }};
    palette->object->GetBelow<Button>()->Click();
    // The colour picked is that of the button's own image, #F00 with full alpha.
    EXPECT_EQ(picked, (Color{1, 0, 0, 1}));
}
