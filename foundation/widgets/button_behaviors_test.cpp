/*
 * Checks the delayed click, the shared action lists and the two looks of a button on a small stage
 * whose time the tests advance themselves. Clicks are counted and actions write digits into a
 * string, so both number and order can be compared. Frames are run where a component has to start
 * before it is used.
 */
#include "foundation/widgets/button_behaviors.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"

TEST(Autoclick, PressesOnceInRealTimeUnlessHiddenBefore) {
    Stage stage;
    auto* clicker = stage.Load<AutoclickButtonAfterSeconds>("<object rect=\"center\"><Button/><AutoclickButtonAfterSeconds/></object>");
    int clicks = 0;
    clicker->Get<Button>()->onClick.Add(stage.Owner(), [&] { ++clicks; });
    clicker->Get<Button>()->SetInteractable(false);
    // With game time halted, only a wait in real time can still end.
    TheClock().timeScale = 0;
    stage.Run(2);
    // Two of the three seconds have passed. Without the restart the next 2.9 would bring the
    // click; with it the click falls into the 0.2 after them.
    clicker->ForceRefresh();
    stage.Run(2.9f);
    EXPECT_EQ(clicks, 0);
    stage.Run(0.2f);
    EXPECT_EQ(clicks, 1);
    TheClock().timeScale = 1;

    clicker->object->SetActive(false);
    clicker->object->SetActive(true);
    stage.Run(2);
    // Hidden at 2 of 3 seconds: the countdown must end with the object, not click later.
    clicker->object->SetActive(false);
    stage.Run(5);
    EXPECT_EQ(clicks, 1);
    clicker->secondsBeforeClick = 0;
    // No time is run before the check, as a delay of 0 clicks inside SetActive.
    clicker->object->SetActive(true);
    EXPECT_EQ(clicks, 2);
    clicker->secondsBeforeClick = -1;
    clicker->ForceRefresh();
    stage.Run(5);
    EXPECT_EQ(clicks, 2);
}

TEST(SharedButtonBehaviors, RunByNameAndInTurn) {
    Stage stage;
    auto* shared = stage.Load<SharedButtonBehaviors>("<object><SharedButtonBehaviors/></object>");
    std::string ran;
    for (const char* name : {"a", "b", "b"}) {
        shared->buttons.push_back({name, {}});
        // The size is taken after the push, so the entries write 1, 2 and 3.
        shared->buttons.back().buttonBehaviors.Add(stage.Owner(), [&ran, i = shared->buttons.size()] { ran += char('0' + i); });
    }
    for (int i = 0; i < 4; ++i) shared->ClickNextButton();
    EXPECT_EQ(ran, "2312");
    shared->ClickButton("b");
    shared->ClickButton("unknown");
    // "b" ran entries 2 and 3 and left the position on the last, so the next one wraps to 1.
    shared->ClickNextButton();
    EXPECT_EQ(ran, "2312231");
}

TEST(ToggleButtonInfo, SwapsTheLooksOfAButton) {
    Stage stage;
    // The icon's label stands before the caption's, so taking the first label below the button
    // would change the wrong one.
    auto* info = stage.Load<ToggleButtonInfo>(R"(<object rect="center"><Image color="#102030"/><Button caption="Caption"/>
        <ToggleButtonInfo text="Hide" textColor="#F00" bgColor="#0F0" textTranslationToken="hide"/>
        <object name="Icon"><Label icon="visibility"/></object><object name="Caption"><Label text="Show" color="#00F"/></object></object>)");
    stage.Frame();
    EXPECT_TRUE(stage.Logged("[ToggleButtonInfoOnClick] Trying to set token for button w/o TextXMLToken component."));
    const auto* label = info->object->Child("Caption")->Get<Label>();
    info->Toggle();
    EXPECT_EQ(label->Text(), "Hide");
    EXPECT_EQ(label->GetColor(), (Color{1, 0, 0, 1}));
    EXPECT_EQ(info->Get<Image>()->GetColor(), (Color{0, 1, 0, 1}));
    info->Toggle();
    EXPECT_EQ(label->Text(), "Show");
    EXPECT_EQ(info->Get<Image>()->GetColor(), Color::FromBytes(0x10, 0x20, 0x30));

    stage.Load("<object><ToggleButtonInfo/></object>");
    stage.Frame();
    EXPECT_TRUE(stage.Logged("[ToggleButtonInfoOnClick] Field 'button' cannot be null."));
}
