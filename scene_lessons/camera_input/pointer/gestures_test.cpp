/*
 * Plays presses, clicks and touches on a simulated stage and compares the words that the listeners
 * left behind. The fixture sets up a camera that looks at one box in the middle of an 800 by 600
 * screen. Callbacks made by Say add their word to a shared string, and Take hands it over and
 * empties it. An expectation therefore covers what was heard since the last Take, in the order of
 * the calls.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/camera_input/pointer/interactivity_handler.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"

static constexpr Vec2 kMiddle(400, 300), kBeside(40, 40);

struct Gestures : testing::Test {
    Stage stage;
    Collider* box;
    std::string heard;

    Gestures() {
        stage.SetScreen({800, 600});
        stage.Load(R"(<object name="Eye" tag="MainCamera" position="0 0 -5"><Camera/></object>)");
        box = stage.Load<Collider>("<object name=\"Box\"><BoxCollider/></object>");
        stage.MovePointer(kMiddle);
    }
    Callback<> Say(const std::string& word) {
        return {stage.Owner(), [this, word] { heard += word + " "; }};
    }
    std::string Take() { return std::exchange(heard, {}); }

    // The pointer travels right after the press and before the time runs, so a press with travel
    // is a drag for nearly its whole length.
    void Press(float seconds, float travel) {
        stage.Press(kMiddle);
        if (travel > 0) stage.MovePointer(kMiddle + Vec2(travel, 0));
        stage.Run(seconds);
        stage.Release();
        stage.Frame();
    }
};

// The cases lie on both sides of the dispatcher's bounds of 0.5 s, 2 s and 6 pixels. 4 pixels
// still make a click and 7 a drag; 1 s is too long for a short click and gives a long one, while 3
// s is too long for that as well and leaves the hold alone.
TEST_F(Gestures, APressIsToldByItsTimeAndItsWay) {
    ScreenInput::ShortClick(Say("short"), box);
    ScreenInput::LongClick(Say("long"), box);
    ScreenInput::DragStart(Say("start"), box);
    ScreenInput::DragEnd(Say("end"), box);
    ScreenInput::HoldOnce(Say("hold"), box);
    struct {
        float seconds, travel;
        const char* expected;
    } cases[] = {{0.3f, 0, "start short "},   {0.3f, 4, "start short "}, {1, 0, "start hold long "},
                 {0.3f, 7, "start end "}, {1, 7, "start end "},      {3, 0, "start hold "}};
    for (const auto& c : cases) {
        Press(c.seconds, c.travel);
        EXPECT_EQ(Take(), c.expected) << c.seconds << " s, " << c.travel << " px";
    }
    stage.Click(kBeside);
    stage.Frame();
    EXPECT_EQ(Take(), "");
}

// Asking for an instance with a second camera must not double the calls: three frames give three
// drags, not six.
TEST_F(Gestures, ADragIsToldInEachFrameEvenIfTheCameraHasTwoDispatchers) {
    auto* other = stage.Load<Camera>("<object><Camera/></object>");
    ScreenInput::Instance(other);
    int drags = 0;
    ScreenInput::Drag({stage.Owner(), [&] { ++drags; }}, box);
    stage.Press(kMiddle);
    stage.MovePointer(kMiddle + Vec2(10, 0));
    // Moving the pointer calls nobody by itself; the drag is told when a frame runs.
    EXPECT_EQ(drags, 0);
    stage.Frame(3);
    EXPECT_EQ(drags, 3);
    stage.Release();
    EXPECT_EQ(drags, 4) << "the last place counts, too";
    stage.Frame();
    EXPECT_EQ(drags, 4);
}

// The click that completes a pair is used up, so a third one right after it stays silent. After a
// pause of half a second, two more clicks give one call again.
TEST_F(Gestures, TwoQuickClicksMakeADoubleClick) {
    ScreenInput::DoubleClick(Say("double"), box);
    Press(0.05f, 0);
    EXPECT_EQ(Take(), "");
    Press(0.05f, 0);
    EXPECT_EQ(Take(), "double ");
    Press(0.05f, 0);
    EXPECT_EQ(Take(), "") << "the third one";
    stage.Run(0.5f);
    Press(0.05f, 0);
    Press(0.05f, 0);
    EXPECT_EQ(Take(), "double ");
}

TEST_F(Gestures, OnlyTheFirstThingsAreHit) {
    auto click = ScreenInput::ShortClick(Say("box"), box);
    ScreenInput::ShortClick(Say("any"));
    // At z -2 the wall stands between the camera at -5 and the box at 0. The box is then the
    // second thing hit, which a depth of 0 refuses and a depth of 1 allows.
    auto* wall = stage.Load("<object position=\"0 0 -2\"><BoxCollider/></object>");
    Press(0.05f, 0);
    EXPECT_EQ(Take(), "any ");
    click->SetMaxDepth(1);
    Press(0.05f, 0);
    EXPECT_EQ(Take(), "box any ");
    wall->DestroyNow();
    box->object->DestroyNow();
    Press(0.05f, 0);
    EXPECT_EQ(Take(), "any ") << "a thing that is gone can't be clicked, and not the whole screen instead of it";
}

// A callback takes itself off, adds a listener and adds another that it removes at once. The press
// under way must not reach the new one, which first hears the next press.
TEST_F(Gestures, ListenersMayChangeWhileTheyAreCalled) {
    // Declared ahead of the registration because the callback captures it by reference: it gets
    // its value before any press can run the callback.
    ScreenInput::Handler once;
    once = ScreenInput::DragStart({stage.Owner(), [&] {
        heard += "once ";
        ScreenInput::RemoveEvent(once);
        ScreenInput::DragStart(Say("new"), box);
        ScreenInput::RemoveEvent(ScreenInput::DragStart(Say("never"), box));
    }}, box);
    Press(0.05f, 0);
    EXPECT_EQ(Take(), "once ");
    Press(0.05f, 0);
    EXPECT_EQ(Take(), "new ");
}

TEST_F(Gestures, ClicksOfSlowFramesCount) {
    ScreenInput::ShortClick(Say("short"), box);
    InputSnapshot input = Input();
    // Press and release arrive in one snapshot, as when a whole click falls between two frames.
    input.mouse.left = {.pressed = true, .released = true};
    SetInput(input);
    stage.Frame();
    input.mouse.left = {};
    SetInput(input);
    stage.Frame();
    EXPECT_EQ(Take(), "short ");
    // The jump to the middle is about 444 pixels, far over the 6 that a click may travel, so the
    // click would be lost if it counted.
    stage.MovePointer(kBeside);
    stage.Click(kMiddle);  // the way there belongs to no press
    stage.Frame();
    EXPECT_EQ(Take(), "short ");
}

// On touch the bound is a tenth of the smaller side, here 60 pixels. A travel of 0.05 is 30 pixels
// and still a click; 0.11 is 66 and a drag, at whose end the box must still be found under the
// finger's last place.
TEST_F(Gestures, AFingerClicksAndDragsWithMoreRoom) {
    ScreenInput::ShortClick(Say("short"), box);
    ScreenInput::DragEnd({stage.Owner(), [&] { heard += Concat("end on ", ScreenInput::GetHits().size(), " "); }}, box);
    for (const auto& [travel, expected] : {std::pair(0.05f, "short "), std::pair(0.11f, "end on 1 ")}) {
        const Vec2 from = kMiddle - Vec2(40, 0);
        const int finger = stage.StartTouch(from);
        stage.MoveTouch(finger, from + Vec2(600 * travel, 0));
        stage.EndTouch(finger);
        stage.Frame(2);
        EXPECT_EQ(Take(), expected);
    }
}

TEST_F(Gestures, PinchingTurnsTheWheelAndClicksNothing) {
    float wheel = 0;
    for (int button = 0; button < 3; ++button) ScreenInput::ShortClick(Say(Concat("click", button)), box, button);
    ScreenInput::Wheel({stage.Owner(), [&] { wheel += ScreenInput::MouseWheel(); }}, box);
    const int first = stage.StartTouch(kMiddle - Vec2(20, 0)), second = stage.StartTouch(kMiddle + Vec2(20, 0));
    InputSnapshot input = Input();
    // Both fingers move in the same snapshot, from 20 to 100 pixels off the middle. The spread is
    // expected to grow by these 80, which at 0.02 a pixel turns the wheel by 1.6.
    for (Touch& touch : input.touches) touch.position += (touch.position - kMiddle) * 4.0f;
    SetInput(input);
    stage.Frame();
    stage.EndTouch(first);
    stage.EndTouch(second);
    stage.Frame(2);
    EXPECT_NEAR(wheel, 80 * 0.02f, 0.001f) << "the fingers' coming and leaving is no pinch";
    EXPECT_EQ(Take(), "");

    // Two fingers press button 1. They leave one after the other, and the one that stays behind
    // must not add a click of button 0.
    const int one = stage.StartTouch(kMiddle), two = stage.StartTouch(kMiddle + Vec2(9, 0));
    stage.EndTouch(one);
    stage.EndTouch(two);
    stage.Frame(2);
    EXPECT_EQ(Take(), "click1 ") << "a tap with two fingers";
}

TEST_F(Gestures, WhatTheInterfaceHasIsNoGesture) {
    ScreenInput::DragStart(Say("start"));
    ScreenInput::Drag(Say("drag"));
    stage.Load(R"(<object rect="fill"><Canvas/><object rect="left" size="200 600"><Image/></object></object>)");
    stage.Frame();
    // The image covers the left 200 pixels, so this drag and the finger after it begin on the
    // interface. They stay with it even when they reach the scene.
    stage.Drag({100, 300}, kMiddle);
    const int finger = stage.StartTouch({100, 300});
    stage.MoveTouch(finger, kMiddle);
    stage.MoveTouch(finger, kBeside);
    stage.Frame(3);
    EXPECT_EQ(Take(), "");
    const int other = stage.StartTouch(kMiddle);
    EXPECT_EQ(Take(), "start ") << "the other hand may use the scene";
    stage.EndTouch(other);
    stage.EndTouch(finger);
}

TEST_F(Gestures, ABlockHoldsTwoFramesAndForOneDispatcherOnly) {
    ScreenInput::DragStart(Say("screen"), box);
    QelInteractivityHandler::DragStart(Say("other"), box);
    auto* block = stage.Load("<object><BlockScrIn/></object>");
    stage.Frame(2);
    Press(0, 0);
    EXPECT_EQ(Take(), "other ");
    block->DestroyNow();
    // BlockCycle sets a count of 2, so two frames must pass before ScreenInput hears presses
    // again.
    stage.Frame(2);
    Press(0, 0);
    EXPECT_EQ(Take(), "screen other ");
}

TEST_F(Gestures, AClickRunsWhatTheSceneBindsToIt) {
    // Placed at z -1, the switch is nearer to the camera than the fixture's box and gets the
    // click. A press of 0.6 s exceeds the 0.5 of a short click and leaves the lamp on.
    auto* thing = stage.Load(R"xml(<object name="Switch" position="0 0 -1"><BoxCollider/>
        <HandleClickExecuteSceneAction onClickEvent="Lamp.SetActive(false)"/><object name="Lamp"/></object>)xml");
    Press(0.6f, 0);
    EXPECT_TRUE(thing->Child("Lamp")->IsActiveSelf());
    Press(0.1f, 0);
    EXPECT_FALSE(thing->Child("Lamp")->IsActiveSelf());
}
