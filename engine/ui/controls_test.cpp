/*
 * Drives buttons, toggles, sliders and progress bars through a stage, by pointer, keys and direct
 * calls, and checks what their listeners are told and how they look. ControlsTest makes an empty
 * page with a canvas; Put() loads a control, moves it there and runs a frame, so that it has its
 * place before it is pressed. The middle of the stage's screen is (960, 540) there, and the clicks
 * count from that. Toggle listeners write + or - and a name into a string that Written() hands
 * over and empties.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

class ControlsTest : public testing::Test {
protected:
    ControlsTest() { page = stage.Load(R"(<object name="Page" rect="fill"><Canvas/></object>)"); }

    SceneObject* Put(std::string_view xml) {
        SceneObject* object = stage.Load(xml);
        object->SetParent(page);
        stage.Frame();
        return object;
    }
    std::string Written() { return std::exchange(written, {}); }

    std::string written;  // outlives the stage
    Stage stage;
    SceneObject* page;
};

TEST(Button, MakesTheLabelBesideItCatchThePointerAndHearsNoMessages) {
    Stage stage;
    stage.SetScreen({400, 300});
    auto* words = stage.Load<Label>(R"(<object rect="fill"><Canvas/><object rect="center" size="200 60"><Label text="More"/></object></object>)");
    // The button comes after the label was loaded and must make it react to the pointer.
    auto* button = words->object->Add<Button>();
    int clicks = 0;
    button->onClick.Add(stage.Owner(), [&] { ++clicks; });
    stage.Frame();
    stage.Click({200, 150});
    EXPECT_EQ(clicks, 1);
    EXPECT_FALSE(words->object->SendMessage("Click")) << "that is for bound events and clips";
    EXPECT_TRUE(words->object->CallByName("Click"));
    EXPECT_EQ(clicks, 2);
}

TEST_F(ControlsTest, AToggleGroupSwitchesTheOthersOffAndTellsThemFirst) {
    SceneObject* all = Put(R"(<object rect="fill"><ToggleGroup/>
        <object name="a"><Toggle group=".." isOn="true"/></object>
        <object name="b"><Toggle group=".."/></object>
        <object name="c"><Toggle group=".."/></object></object>)");
    const auto toggles = all->GetAllBelow<Toggle>();
    for (Toggle* toggle : toggles) {
        toggle->onChange.Add(stage.Owner(), [this, toggle](bool on) { written += (on ? "+" : "-") + toggle->object->Name(); });
    }
    auto* group = all->Get<ToggleGroup>();
    toggles[1]->SetOn(true);
    EXPECT_EQ(Written(), "-a+b");
    toggles[1]->SetOn(true);
    EXPECT_EQ(Written(), "");
    toggles[1]->SetOn(false);  // the last one stays on
    EXPECT_EQ(Written(), "");
    EXPECT_EQ(group->FirstOn(), toggles[1]);
    // Setting c silently also takes b off, with no word from either.
    toggles[2]->SetOnSilently(true);
    EXPECT_EQ(Written(), "");
    EXPECT_EQ(group->AllOn(), std::vector<Toggle*>{toggles[2]});

    // Works although allowAllOff is still false: that rule binds single toggles, not this call.
    group->SetAllOff();
    EXPECT_EQ(Written(), "-c");
    EXPECT_EQ(group->FirstOn(), nullptr);
    group->allowAllOff = true;
    // With allowAllOff the second Switch() may take the last one off.
    toggles[0]->Switch();
    toggles[0]->Switch();
    EXPECT_EQ(Written(), "+a-a");
}

TEST_F(ControlsTest, ListenersOfAGroupMaySwitchAgainOrDestroy) {
    SceneObject* all = Put(R"(<object rect="fill"><ToggleGroup/>
        <object name="a"><Toggle group=".." isOn="true"/></object>
        <object name="b"><Toggle group=".."/></object>
        <object name="c"><Toggle group=".."/></object></object>)");
    const auto toggles = all->GetAllBelow<Toggle>();
    toggles[0]->onChange.Add(stage.Owner(), [&](bool on) {
        // Runs when a hears that it goes off, while b is still being switched on. Both b and c now
        // want to be the one, and the group must end with exactly one.
        if (!on) toggles[2]->SetOn(true);  // against the one that is being switched on
    });
    toggles[1]->SetOn(true);
    EXPECT_EQ(all->Get<ToggleGroup>()->AllOn().size(), 1u);

    // The group and its toggles vanish while a toggle is still being switched, so the switching
    // code must not count on them after a listener has run.
    toggles[2]->onChange.Add(stage.Owner(), [&](bool) { all->DestroyNow(); });
    toggles[2]->Switch();
    toggles[2]->IsOn() ? toggles[0]->SetOn(true) : toggles[2]->SetOn(true);
    EXPECT_EQ(page->ChildCount(), 0);
}

TEST_F(ControlsTest, ValuesFitTheirRangeAndTellRealChangesOnly) {
    auto* slider = Put(R"(<object rect="center" size="200 20"><Image/><Slider min="10" max="20" value="3"/></object>)")->Get<Slider>();
    std::vector<float> told;
    slider->onChange.Add(stage.Owner(), [&](float value) { told.push_back(value); });
    EXPECT_EQ(slider->Value(), 10);
    slider->SetValue(15);
    slider->SetValue(15);
    slider->SetValue(100);
    slider->SetValue(NAN);
    slider->SetValueSilently(12);
    slider->SetMin(14);  // the value has to move along
    slider->SetMin(11);
    slider->SetNormalizedValue(1);
    // The 3 from the file was raised to 10 before anyone listened. 15 is told once, 100 becomes
    // 20, NAN is ignored and the silent 12 stays unheard. Raising the minimum to 14 pushes 12 up,
    // lowering it to 11 changes nothing, and the normalized 1 is the maximum of 20.
    EXPECT_EQ(told, (std::vector<float>{15, 20, 14, 20}));

    // The slider is 200 wide around x 960 and so begins at 860; 50 further is a quarter.
    stage.Click({860 + 50, 540});
    EXPECT_NEAR(slider->NormalizedValue(), 0.25f, 0.01f);
    stage.Drag({860 + 50, 540}, {2000, 900});
    EXPECT_EQ(slider->Value(), 20);
    stage.PressKey(Key::Left);
    EXPECT_LT(slider->Value(), 20);
}

TEST_F(ControlsTest, ButtonsThatCantBeUsedAreOnlyPressedByCode) {
    SceneObject* object = Put(R"(<object rect="center" size="100 50"><CanvasGroup/><Image/><Button/></object>)");
    auto* button = object->Get<Button>();
    int clicks = 0;
    button->onClick.Add(stage.Owner(), [&] { ++clicks; });
    stage.Click({960, 540});
    EXPECT_EQ(clicks, 1);
    object->Get<CanvasGroup>()->SetInteractable(false);
    stage.Click({960, 540});
    object->Get<CanvasGroup>()->SetInteractable(true);
    stage.Press({960, 540});
    button->SetInteractable(false);  // while it is held
    stage.Release();
    // Neither the click under the forbidding group nor the release of a button disabled meanwhile
    // has counted.
    EXPECT_EQ(clicks, 1);
    button->Click();
    EXPECT_EQ(clicks, 2);
}

TEST_F(ControlsTest, StatesColourWhatIsBelowTheControl) {
    SceneObject* object = Put(R"(<object rect="center" size="100 50"><Image/><StateColor normal="#101010" hover="#202020"
        pressed="#303030" disabled="#404040"/><Toggle/><object name="Inner" rect="fill"><Image catchesPointer="false"/>
        <StateColor normal="#111111" onNormal="#AAAAAA"/></object></object>)");
    const auto* image = object->Get<Image>();
    const auto* inner = object->Child("Inner")->Get<Image>();
    const auto shade = [](const Image* of) { return FormatColor(of->GetColor()).substr(1, 2); };
    EXPECT_EQ(shade(image), "10");
    stage.MovePointer({960, 540});
    // Longer than the fade of 0.1, so the colour has arrived.
    stage.Run(0.2f);
    EXPECT_EQ(shade(image), "20");
    stage.Press({960, 540});
    stage.Run(0.2f);
    EXPECT_EQ(shade(image), "30");
    EXPECT_EQ(shade(inner), "11");
    stage.Release();
    stage.Run(0.2f);
    // The release has switched the toggle on. The outer part has no colours for on and shows
    // hover, the inner one takes onNormal and keeps it when disabled, as it has no colour for
    // that.
    EXPECT_EQ(shade(image), "20");
    EXPECT_EQ(shade(inner), "AA");
    object->Get<Toggle>()->SetInteractable(false);
    stage.Run(0.2f);
    EXPECT_EQ(shade(image), "40");
    EXPECT_EQ(shade(inner), "AA");
}

// ---- the shared controls ----

TEST_F(ControlsTest, SharedControlsTakeTheirCaptionAndIconInOnePlace) {
    auto* button = Put(R"(<object use="Controls/PrimaryButton"><Button text="Next"/></object>)")->Get<Button>();
    EXPECT_EQ(button->CaptionText(), "Next");
    // Without an icon its object is off; SetIcon() switches it on, and the button has to grow.
    EXPECT_FALSE(button->object->FindWithInactive("Icon")->IsActive());
    auto& box = *static_cast<RectTransform*>(button->transform);
    const float plain = box.Width();
    EXPECT_EQ(box.Height(), 56);
    button->SetIcon("arrow_forward");
    stage.Frame();
    EXPECT_GT(box.Width(), plain + 20);
    // A long caption must widen the button rather than eat into its padding.
    button->SetCaptionText("Zusammenfassungsseite");
    stage.Frame();
    EXPECT_GT(box.Width(), 250);
    EXPECT_GE(box.Width() - button->caption->Box().Width(), 48);  // padding on both sides
}

TEST_F(ControlsTest, SharedControlsWorkInBothThemes) {
    for (const char* theme : {"", "theme=\"dark\""}) {
        const std::string xml = Concat("<object rect=\"fill\" ", theme, R"(><VerticalGroup/>
            <object use="Controls/Switch"><Toggle text="Sound"/></object><object use="Controls/CheckBox"/>
            <object use="Controls/Radio"/><object use="Controls/Tab"/><object use="Controls/Chip"/>
            <object use="Controls/IconToggle"/></object>)");
        SceneObject* all = Put(xml);
        for (Toggle* toggle : all->GetAllBelow<Toggle>()) {
            const Rect area = static_cast<RectTransform*>(toggle->transform)->WorldRect();
            EXPECT_GE(area.Size().y, 48) << toggle->object->Name();
            // Only 10 from the left edge, so the area has to react there too and not just in its
            // middle.
            stage.Click(Vec2(area.min.x + 10, area.Center().y));
            EXPECT_TRUE(toggle->IsOn()) << toggle->object->Name();
        }
        // Clears the page, or the next theme's controls would share it with these.
        all->DestroyNow();
    }
}

TEST_F(ControlsTest, AProgressBarFillsItsShare) {
    auto* bar = Put(R"(<object use="Controls/ProgressBar" size="200 10"><ProgressBar value="0.25"/></object>)")->Get<ProgressBar>();
    // A quarter of 200; the 7 below is cut to 1 and fills the whole bar.
    EXPECT_EQ(bar->fill->Width(), 50);
    bar->SetValue(7);
    EXPECT_EQ(bar->fill->Width(), 200);
}
