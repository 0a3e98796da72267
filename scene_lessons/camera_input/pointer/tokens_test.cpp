/*
 * Plays a small quiz through the real pointer path: clicks, drags and touches at screen points,
 * then a look at the group, the slot and the objects. The scene has one slot, which wants the id
 * Iron, and two tokens. Iron has a thing in the scene and is the right answer; Gold has none and
 * is the wrong one.
 */
#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "scene_lessons/camera_input/pointer/token_slot.h"

struct Tokens : testing::Test {
    Stage stage;
    Camera* camera;
    OMUIGroup* group;
    OMUIToken *iron, *gold;
    OMSlotQuiz* slot;

    Tokens() {
        stage.SetScreen({800, 600});
        camera = stage.Load<Camera>(R"(<object name="Eye" tag="MainCamera" position="0 0 -10"><Camera/></object>)");
        slot = stage.Load<OMSlotQuiz>(R"(<object name="Iron"><BoxCollider/><OMSlotQuiz/></object>)");
        stage.Load(R"(<object name="Thing" position="2 2 0"><BoxCollider/><OMWorldToken/></object>)");
        group = stage.Load<OMUIGroup>(R"(<object rect="fill"><Canvas/><OMUIGroup slots="/Iron" display="Words"/>
            <object name="Words" rect="top" size="400 40"><Label/></object>
            <object name="Iron" rect="left-bottom" size="100 100"><Image/><Button/><OMUIToken description="A metal" dragToken="." worldToken="/Thing"/></object>
            <object name="Gold" rect="left-bottom" size="100 100" position="150 0"><Image/><Button/><OMUIToken dragToken="."/></object></object>)");
        // The thing is loaded before the menu, so its link to the token is set here by hand.
        FindObject("Thing")->Get<OMWorldToken>()->uiToken = iron = group->object->Child("Iron")->Get<OMUIToken>();
        gold = group->object->Child("Gold")->Get<OMUIToken>();
        // Lets the start code run, which fills in the groups and registers the gestures that the
        // tests rely on.
        stage.Frame(2);
    }
    // The buttons are 100 wide from the left-bottom corner, so Iron's middle is at 50 and Gold's,
    // moved by 150, at 200. The slot stands at the origin in front of the camera, in the middle of
    // the 800 by 600 screen.
    static constexpr Vec2 kIron{50, 50}, kGold{200, 50}, kSlot{400, 300}, kNothing{700, 100};
    void Click(Vec2 at) {
        stage.Click(at);
        stage.Frame();
    }
};

TEST_F(Tokens, AreSelectedAndGivenByClicks) {
    Click(kIron);
    EXPECT_EQ(group->Selected(), iron);
    EXPECT_EQ(group->display->Text(), "A metal");
    Click(kIron);
    EXPECT_EQ(group->Selected(), nullptr);
    EXPECT_EQ(group->display->Text(), "");
    Click(kGold);
    // No collider lies there, so UnselectCheck clears the selection.
    Click(kNothing);
    EXPECT_EQ(group->Selected(), nullptr);
    Click(kGold);
    Click(kSlot);
    EXPECT_EQ(slot->TokenOn(), nullptr) << "the wrong one";
    // A click on the thing selects the token it stands for, just as the button does.
    Click(Vec2(camera->WorldToScreen({2, 2, 0})));
    EXPECT_EQ(group->Selected(), iron);
    Click(kSlot);
    EXPECT_EQ(slot->TokenOn(), iron);
    EXPECT_FALSE(iron->object->IsActive());
    // The thing has left (2, 2, 0) for the slot's place.
    EXPECT_EQ(FindObject("Thing")->transform->Position(), Vec3(0));
    group->Reset();
    EXPECT_TRUE(iron->object->IsActive() && iron->TokenEnabled());
}

TEST_F(Tokens, AreDraggedOntoSlotsByMouseAndByTouch) {
    const Vec2 before = iron->dragToken->AnchoredPosition();
    // The drag selects Iron at its start and has to undo that, as no slot took it.
    stage.Drag(kIron, kNothing);
    EXPECT_EQ(group->Selected(), nullptr);
    EXPECT_EQ(iron->dragToken->AnchoredPosition(), before);
    stage.Drag(kIron, kSlot);
    EXPECT_EQ(slot->TokenOn(), iron);
    group->Reset();

    const int finger = stage.StartTouch(kIron);
    stage.MoveTouch(finger, {200, 200});
    stage.MoveTouch(finger, kSlot);
    stage.EndTouch(finger);
    EXPECT_EQ(slot->TokenOn(), iron);
    group->Reset();

    stage.Press(kIron);
    stage.MovePointer(kNothing);
    // Switching the token off in mid-drag puts the picture back and enables the button; the
    // release that follows must change nothing.
    iron->object->SetActive(false);
    iron->object->SetActive(true);
    stage.Release();
    EXPECT_EQ(iron->dragToken->AnchoredPosition(), before);
    EXPECT_TRUE(iron->button->IsEnabled());
}

TEST_F(Tokens, AnAnswerCanWaitForItsConfirmation) {
    slot->needConfirmation = true;
    stage.Drag(kGold, kSlot);
    // With confirmation wanted, the slot takes Gold although its id is wrong, and Confirmed then
    // empties the slot for Iron.
    EXPECT_EQ(slot->TokenOn(), gold);
    EXPECT_FALSE(slot->Confirmed());
    EXPECT_EQ(slot->TokenOn(), nullptr);
    stage.Drag(kIron, kSlot);
    EXPECT_TRUE(slot->Confirmed());
}
