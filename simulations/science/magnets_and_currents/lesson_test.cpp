/*
 * Plays the shipped scene through simulated input, once with the mouse and once with a finger, and
 * then reads the components and objects back. The fixture loads the scene for a test, Show picks a
 * step, and Press, Move and Release send one gesture to the device that the parameter chooses.
 * Places in the scene are projected to pixels first, so a gesture goes through the camera as a
 * learner's would. Most checks follow a run of simulated time that is long enough for a motion, a
 * fade or a charge to finish.
 */
#include <gtest/gtest.h>

#include "engine/math/random.h"
#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "foundation/text/translator.h"
#include "scene_lessons/framework/track_manager.h"
#include "simulations/science/magnets_and_currents/comb.h"
#include "simulations/science/magnets_and_currents/lamp.h"
#include "simulations/science/magnets_and_currents/magnet.h"
#include "simulations/science/magnets_and_currents/motor.h"

// The lesson as it ships, with the mouse and with a finger.
struct MagnetsAndCurrents : testing::TestWithParam<bool> {
    Stage stage;

    // The load may take many frames, so the stage runs until it is done before a test looks up
    // objects.
    MagnetsAndCurrents() {
        stage.SetScreen({1280, 720});
        QelTranslator::Initialize();
        const auto load = LoadScene("MagnetsAndCurrents");
        EXPECT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Run(2.5f);  // the panel has opened, and the camera has arrived
    }
    ~MagnetsAndCurrents() override { QelTranslator::ForgetForTests(); }

    void Show(const char* step) {
        TrackManager::SelectStepById(step);
        stage.Run(1.5f);
    }
    static Vec2 Pixel(Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); }
    static Vec3 PlaceOf(const char* thing) { return FindObject(thing)->transform->Position(); }
    // StartTouch gives back an id that Move and Release need, while stage.Press gives nothing; the
    // cast to void lets both stand in one conditional expression.
    void Press(Vec2 at) {
        stage.Run(0.2f);
        GetParam() ? void(finger = stage.StartTouch(at)) : stage.Press(at);
    }
    void Move(Vec2 to) { GetParam() ? stage.MoveTouch(finger, to) : stage.MovePointer(to); }
    void Release() { GetParam() ? stage.EndTouch(finger) : stage.Release(); }
    // Goes in quarters of the way, and the last one, 4 / 4, ends on the target itself. The blend
    // is made in the scene and projected afterwards, so the steps are equal there even where
    // perspective makes them unequal on the screen.
    void Drag(Vec3 from, Vec3 to) {
        Press(Pixel(from));
        for (int i = 1; i <= 4; ++i) Move(Pixel(Blend(from, to, float(i) / 4)));
        Release();
    }
    void Click(Vec3 place) { Press(Pixel(place)), Release(); }

    int finger = 0;
};
// Bool gives false, which means the mouse here, and true, which means the finger.
INSTANTIATE_TEST_SUITE_P(MouseAndTouch, MagnetsAndCurrents, testing::Bool());

TEST_P(MagnetsAndCurrents, OneMagnetDrivesTheOtherAndNeverPassesThroughIt) {
    auto *left = FindObject("LeftMagnet")->Get<AproxIma>(), *right = FindObject("RightMagnet")->Get<AproxIma>();
    // Signed, so that a left magnet that got past the right one would make it negative and fail
    // the checks below.
    const auto gap = [&] { return right->transform->Position().x - left->transform->Position().x; };
    // They begin 4.5 apart, so this leaves about 2.9 between them, and the pull has to do the
    // rest.
    Drag(PlaceOf("LeftMagnet"), PlaceOf("LeftMagnet") + Vec3(1.6f, 0, 0));
    stage.Run(3);
    EXPECT_NEAR(gap(), left->minMagDist, 1e-3f) << "they have pulled each other together";

    Click(PlaceOf("RightMagnet"));
    stage.Run(2.5f);
    EXPECT_FALSE(right->positive);
    EXPECT_GT(gap(), 3);

    // Thrown right through the other one, turned while it is held, and over the edge of the table.
    for (float throwTo : {6.f, -6.f, 2.f}) {
        const Vec3 from = PlaceOf("LeftMagnet");
        Press(Pixel(from));
        Move(Pixel(from + Vec3(throwTo, 0, 0)));
        right->Flip();
        Move(Pixel(from + Vec3(throwTo, 0, 0.5f)));
        EXPECT_GE(gap(), left->minMagDist - 1e-3f);
        EXPECT_LE(PlaceOf("RightMagnet").x, 2.5f + 1e-3f);
        Release();
        stage.Run(0.5f);
        EXPECT_GE(gap(), left->minMagDist - 1e-3f);
    }

    // The toy succeeds only while the other magnet is in the hand, yet the sign is still there
    // after the release, because TaskSign leaves it on until its Reset.
    EXPECT_TRUE(FindObject("Done")) << "it was driven to the edge";

    Press(Pixel(PlaceOf("LeftMagnet")));  // left in the middle of a drag and of a turn
    Move(Pixel(PlaceOf("LeftMagnet") + Vec3(0.5f, 0, 0)));
    right->Flip();
    // The step is left before the release, so the magnets can't count on DragEnd or on the end of
    // the turn: OnEnable has to clear both.
    Show("ChargedComb");
    Release();
    Show("TwoMagnets");
    EXPECT_TRUE(left->positive && right->positive && !left->dragging && !right->rotating);
    EXPECT_NEAR(gap(), 4.5f, 1e-3f) << "all begins anew";
    EXPECT_FALSE(FindObject("Done"));
}

TEST_P(MagnetsAndCurrents, TheRubbedCombAttractsPaperAndWater) {
    Show("ChargedComb");
    const auto* comb = FindComponent<PenteEstaticaControlador>();
    const auto height = [](const char* scrap) { return FindObject("Scraps")->Child(scrap)->transform->Position().y; };
    const float jet = FindObject("Jet")->Child("4")->transform->Position().x;
    EXPECT_LT(height("0"), 0.1f);
    const Vec3 wool = PlaceOf("Wool");
    // Out by 2.3, back, and out again: 6.9 of rubbing in all. The start is looked up afresh for
    // each stroke, because the wool stays where the last one left it.
    for (int i = 0; i < 3; ++i) Drag(PlaceOf("Wool"), wool + Vec3(i % 2 ? 0 : 2.3f, 0, 0));
    EXPECT_GT(comb->potencial, 75);
    EXPECT_TRUE(FindObject("Done"));
    stage.Run(0.7f);
    for (const char* scrap : {"0", "4", "8"}) EXPECT_GT(height(scrap), 0.8f) << scrap;
    EXPECT_LT(FindObject("Jet")->Child("4")->transform->Position().x, jet - 0.3f);
    stage.Run(10);
    EXPECT_EQ(comb->potencial, 0);
    for (const char* scrap : {"0", "4", "8"}) EXPECT_LT(height(scrap), 0.1f) << scrap;
}

TEST_P(MagnetsAndCurrents, EachLampShinesInItsOwnSocketOnly) {
    Show("RightSocket");
    const auto shines = [](const char* socket) {
        const Light& light = *FindObject(socket)->Get<LampExperimentItem>()->lightComponent;
        // A light that has just been switched on still has an intensity of 0, so it isn't enough
        // that it runs.
        return light.IsRunning() && light.intensity > 1;
    };
    // Lamps are gripped 0.4 above their origin. Their first place is kept, because a lamp in the
    // wrong socket has to come back to it.
    const Vec3 middle(0, 0.4f, 0), home = PlaceOf("LargeLamp");
    Drag(home + middle, PlaceOf("SmallSocket") + middle);
    stage.Run(1.5f);
    EXPECT_FALSE(shines("SmallSocket") || FindObject("Done"));
    EXPECT_TRUE(Near(PlaceOf("LargeLamp"), home));

    const std::pair<const char*, const char*> pairs[] = {{"LargeLamp", "LargeSocket"}, {"PinLamp", "PinSocket"}, {"SmallLamp", "SmallSocket"}};
    for (const auto& [lamp, socket] : pairs) Drag(PlaceOf(lamp) + middle, PlaceOf(socket) + middle);
    stage.Run(1.5f);
    for (const auto& [lamp, socket] : pairs) EXPECT_TRUE(shines(socket)) << socket;
    EXPECT_TRUE(FindObject("Done"));
    Drag(PlaceOf("PinLamp") + middle, {0, 0.4f, -1.5f});
    stage.Run(1);
    EXPECT_TRUE(shines("LargeSocket") && !shines("PinSocket") && shines("SmallSocket"));

    Drag(PlaceOf("PinLamp") + middle, PlaceOf("PinSocket") + middle);
    stage.Run(0.8f);  // in the middle of going on
    // Leaving the step breaks off the fade. On return the lamp still sits in its socket, so its
    // light has to be on.
    Show("SmallMotor");
    Show("RightSocket");
    EXPECT_TRUE(shines("PinSocket"));
}

TEST_P(MagnetsAndCurrents, TheMotorNeedsItsSwitchAndItsMagnet) {
    Show("SmallMotor");
    const auto* motor = FindComponent<MotorRudimentarController>();
    const auto clickSwitch = [&] { Click(PlaceOf("Switch") + Vec3(0, 0.2f, 0)); };
    clickSwitch();
    stage.Run(1);
    // The circuit is closed, but at its first distance the magnet adds nothing to the constant
    // braking, so the loop stands still although the current is shown.
    EXPECT_EQ(motor->fioSpeed, 0);
    EXPECT_TRUE(FindObject("Loop")->Find("Current"));
    Drag(PlaceOf("Magnet"), PlaceOf("MagnetEnd"));
    EXPECT_FALSE(FindObject("Done"));
    // With the defaults of the header the loop gains 360 - 160 = 200 a second and reaches 720
    // after 3.6 seconds. The clamp makes the equality exact.
    stage.Run(4);
    EXPECT_EQ(motor->fioSpeed, motor->fioTopSpeed);
    EXPECT_TRUE(FindObject("Done"));
    clickSwitch();
    // With the same defaults, braking from 720 at 160 a second takes 4.5 seconds.
    stage.Run(4.6f);
    EXPECT_EQ(motor->fioSpeed, 0);
    clickSwitch();
    stage.Run(1);
    Show("TwoMagnets");
    Show("SmallMotor");
    EXPECT_EQ(motor->fioSpeed, 0) << "it begins with an open switch";
}

// The stage fails at any error in the log.
TEST_P(MagnetsAndCurrents, SurvivesAMinuteOfClicksAndDragsAnywhere) {
    // A fixed seed makes a failure repeatable.
    SeedRandom(7);
    const auto anywhere = [] { return Vec2(RandomFloat(360, 1270), RandomFloat(90, 640)); };
    const char* steps[] = {"TwoMagnets", "ChargedComb", "RightSocket", "SmallMotor", "UboQuizMagnets"};
    for (int second = 0; second < 60; ++second) {
        // Rounds are counted here, not measured seconds: a step is drawn in rounds 0, 6, 12 and so
        // on, ten times in all.
        if (second % 6 == 0) TrackManager::SelectStepById(steps[RandomInt(0, 5)]);
        for (int i = 0; i < 4; ++i) {
            // Goes round Press and its wait of 0.2 seconds, so that gestures can follow each other
            // closely.
            GetParam() ? void(finger = stage.StartTouch(anywhere())) : stage.Press(anywhere());
            for (int move = RandomInt(0, 5); move > 0; --move) Move(anywhere());
            Release();
            stage.Frame(RandomInt(1, 12));
        }
    }
    Show("TwoMagnets");
    EXPECT_GE(PlaceOf("RightMagnet").x - PlaceOf("LeftMagnet").x, 1.7f);
}
