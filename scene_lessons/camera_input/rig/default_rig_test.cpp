/*
 * Plays through the camera rig on a simulated stage: clicks, drags, touches, the wheel and keys go
 * in, and the selection, camera position and component settings are checked. The fixture loads the
 * rig and two targets anew for each test. Target A has a range and a box for its centre, while B
 * has an anchor for the camera. Time passes only through the stage, so glides need a Run that is
 * longer than their moveTime.
 */
#include "scene_lessons/camera_input/rig/default_rig.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/camera_input/rig/auto_select.h"
#include "scene_lessons/camera_input/rig/click_select.h"
#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/camera_input/rig/distance_range.h"
#include "scene_lessons/camera_input/rig/moving_centre.h"
#include "scene_lessons/camera_input/rig/orbit.h"
#include "scene_lessons/camera_input/rig/target_configurations.h"

// Two balls before the camera, and a learner with mouse, fingers and keys.
class DefaultRig : public testing::Test {
protected:
    DefaultRig() {
        stage.SetScreen({1000, 1000});
        rig = stage.Load(R"(<object tag="MainCamera" position="0 0 -10"><Camera fieldOfView="90"/><MCSGDefault/></object>)")->Get<MCam>();
        a = stage.Load(R"(<object name="A" position="-5 0 0"><PObjectReference IdU="a"/><SphereCollider radius="2"/>
            <MCTGDefault minDist="3" maxDist="12" center="Center"><centerMove cameraLimits="Box"/></MCTGDefault>
            <object name="Center"/><object name="Box" layer="2"><BoxCollider size="4 4 4"/></object></object>)");
        b = stage.Load(R"(<object name="B" position="5 0 0"><SphereCollider radius="2"/>
            <MCTGDefault cameraPosition="Anchor"/><object name="Anchor" position="0 0 -6"/></object>)");
        stage.MovePointer(nowhere);
    }

    float DistanceTo(const SceneObject* thing) const { return Distance(rig->transform->Position(), thing->transform->Position()); }
    SceneObject* Selected() const { return rig->targetObject; }

    Stage stage;
    MCam* rig;
    Ref<SceneObject> a, b;
    // At 90 degrees and a distance of 10, the picture reaches 10 to each side. A ball at x = -5
    // thus shows halfway to the left edge, at pixel 250, and the other at 750. The third point
    // passes both balls by.
    static constexpr Vec2 onA{250, 500}, onB{750, 500}, nowhere{500, 100};
};

TEST_F(DefaultRig, AClickSelectsAndTheCameraGoesThere) {
    stage.Click(onB);
    EXPECT_EQ(Selected(), b.Get());
    stage.Run(1.2f);
    // The anchor lies at 0 0 -6 below B, which is at 5 0 0. The run of 1.2 seconds outlasts the
    // default moveTime of 1.
    EXPECT_LT(Distance(rig->transform->Position(), {5, 0, -6}), 0.01f);

    stage.Click({500, 500});
    stage.Run(0.2f);
    b->Destroy();  // in the middle of whatever it does
    stage.Run(1);
    EXPECT_EQ(Selected(), nullptr);
    a->Get<MCTGDefault>()->SelectSelf();
    EXPECT_EQ(Selected(), a.Get());
}

TEST_F(DefaultRig, TheInterfaceKeepsItsClicksAndDrags) {
    // The image covers the left half of the screen, so the point on A at 250 is under it and the
    // one on B at 750 is free.
    stage.Load(R"(<object rect="fill"><Canvas/><object rect="0 0 0.5 1" size="0 0"><Image/></object></object>)");
    stage.Click(onA);
    EXPECT_EQ(Selected(), nullptr);

    stage.Click(onB);
    stage.Run(1.5f);
    const Vec3 before = rig->transform->Position();
    // The touch begins on the image and ends at 850, past its edge at 500. Where a drag began
    // decides whom it belongs to, so the camera has to stay.
    const int finger = stage.StartTouch(onA);  // scrolls what is there, and beyond
    for (int x = 300; x < 900; x += 50) stage.MoveTouch(finger, {x, 500});
    stage.EndTouch(finger);
    stage.Drag(onA, onB);
    EXPECT_LT(Distance(before, rig->transform->Position()), 0.001f);
}

TEST_F(DefaultRig, MouseAndFingersTurnZoomAndMove) {
    a->Get<MCTGDefault>()->SelectSelf();
    // Besides the glide, this waits out the timeout of MCAMoveCentre, which Setup takes from
    // moveTime.
    stage.Run(1.5f);
    const float far = DistanceTo(a);
    // Degrees around the vertical axis, 0 when the camera is straight in front. From its first
    // place it is 5 beside A and 10 before it, which gives about 27.
    const auto angle = [&] {
        const Vec3 way = rig->transform->Position() - a->transform->Position();
        return std::atan2(way.x, -way.z) * kDegrees;
    };
    float before = angle();
    stage.Drag(nowhere, nowhere + Vec2(200, 0), 10);
    EXPECT_GT(std::abs(angle() - before), 45);
    EXPECT_NEAR(DistanceTo(a), far, 0.01f);

    before = angle();
    const int finger = stage.StartTouch(nowhere);
    for (int i = 1; i <= 10; ++i) stage.MoveTouch(finger, nowhere + Vec2(30 * i, 0));
    stage.EndTouch(finger);
    EXPECT_GT(std::abs(angle() - before), 45);

    stage.Wheel(nowhere, 1);
    const float nearer = DistanceTo(a);
    EXPECT_LT(nearer, far);
    // The fingers close in from 200 pixels apart to 100, which has to take the camera farther
    // away.
    const int left = stage.StartTouch({400, 100}), right = stage.StartTouch({600, 100});
    for (int i = 1; i <= 5; ++i) {
        stage.MoveTouch(left, {400 + 10 * i, 100});
        stage.MoveTouch(right, {600 - 10 * i, 100});
    }
    EXPECT_GT(DistanceTo(a), nearer);

    const Transform& centre = *a->Get<MCAMoveCentre>()->targetCentre;
    // Now both go 200 pixels to the right and end each step 100 apart, so this is a move and no
    // pinch.
    for (int i = 1; i <= 10; ++i) {
        stage.MoveTouch(left, {450 + 20 * i, 100});
        stage.MoveTouch(right, {550 + 20 * i, 100});
    }
    EXPECT_GT(Length(centre.LocalPosition()), 0.2f);
    stage.EndTouch(left);
    stage.EndTouch(right);
}

TEST_F(DefaultRig, ASecondClickSelectsTheWhole) {
    a->Get<MCTGDefault>()->parentSelectable = b;
    // Setup hands parentSelectable on to the click component; setting the field alone after
    // creation would not reach it.
    a->Get<MCTGDefault>()->Setup();
    b->Get<MCTGDefault>()->cameraPosition = nullptr;
    rig->canSelect = true;
    auto* click = a->Get<MCAClickSelect>();
    click->DoSelect();
    click->DoSelect();  // too soon
    EXPECT_EQ(Selected(), a.Get());
    stage.Run(0.6f);
    click->DoSelect();
    EXPECT_EQ(Selected(), b.Get());
}

TEST_F(DefaultRig, WhatAppearsCanSelectItself) {
    auto* door = stage.Load(R"(<object active="false"><MCAAutoSelect snapTo="From" numberOfFramesToKeepSnapping="3"/>
                                 <object name="From" position="1 2 3"/></object>)");
    door->SetActive(true);
    EXPECT_EQ(Selected(), door);
    // Coming alive snaps once, and each of the next three frames snaps again, which makes four
    // checks. The camera is pushed away after each check, so a missing snap would show. The fourth
    // frame leaves it at 0.
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(rig->transform->Position(), Vec3(1, 2, 3)) << i;
        rig->transform->SetPosition(Vec3(0));
        stage.Frame();
    }
    EXPECT_EQ(rig->transform->Position(), Vec3(0));
    rig->Select(a);
    door->SetActive(false);
    EXPECT_EQ(Selected(), a.Get());  // no business of the door
}

TEST_F(DefaultRig, ATargetCanHaveSeveralConfigurations) {
    auto* configs = stage.Load<MCTToggleConfig>(R"(<object name="C"><SphereCollider/><MCTGDefault/>
        <MCTToggleConfig mctgDefault="" currentConfigIndex="1"><camConfigs>
          <item title="near" minDist="1" maxDist="2" center="Middle"/><item title="far" minDist="5" maxDist="9" minY="-10" maxY="10"/>
        </camConfigs></MCTToggleConfig><object name="Middle"/></object>)");
    const SceneObject& thing = *configs->object;
    stage.Frame();
    EXPECT_TRUE(stage.Logged("MCTGDefault not set"));
    // Index 1 is the configuration "far", with a maxDist of 9; the key then leads to "near", with
    // 2.
    EXPECT_EQ(thing.Get<MCTControlDistance>()->maxDistance, 9);
    stage.PressKey(Key::S);
    EXPECT_EQ(thing.Get<MCTControlDistance>()->maxDistance, 2);
    EXPECT_EQ(thing.Get<MCTRotateAround>()->center.Get(), thing.Child("Middle")->transform);
    configs->ApplyCamConfigWithTitle("far");
    // "far" names no centre. Setup clears the one on the orbit because it is the same that "near"
    // had put there.
    EXPECT_FALSE(thing.Get<MCTRotateAround>()->center);  // it belonged to the other one
    // Setup has run several times by now and must find its components again instead of adding
    // more.
    EXPECT_EQ(thing.GetAll<MCAClickSelect>().size(), 1u);
    // Titles are compared with their case. The failed call leaves index 1 in place, which the last
    // check relies on.
    configs->ApplyCamConfigWithTitle("Far");
    EXPECT_TRUE(stage.Logged("no camConfig with title 'Far'"));

    auto* field = stage.Load("<object rect=\"fill\"><Canvas/><object use=\"Controls/InputField\" name=\"Field\"/></object>")->Child("Field");
    stage.Frame();
    SetFocus(field);
    stage.PressKey(Key::S);  // a letter like any other
    EXPECT_EQ(configs->currentConfigIndex, 1);
}
