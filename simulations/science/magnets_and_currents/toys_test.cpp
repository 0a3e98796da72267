/*
 * Tests the toys one by one in small scenes written as text, without the lesson, its camera or a
 * pointer. A test sets places and switches directly, lets the stage run for some frames or
 * seconds, and compares the result with numbers worked out by hand. The fixtures for magnets and
 * motor run one frame first, so that the components have started before anything is moved.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "simulations/science/magnets_and_currents/comb.h"
#include "simulations/science/magnets_and_currents/lamp.h"
#include "simulations/science/magnets_and_currents/magnet.h"
#include "simulations/science/magnets_and_currents/motor.h"

static constexpr float kFrame = 1 / 60.f;

// Two magnets that lie alike on a bench from -5 to 5, and reach each other over 2.5.
struct Magnets : testing::Test {
    Stage stage;
    AproxIma *left = nullptr, *right = nullptr;

    Magnets() {
        stage.Load(R"(<scene>
            <object name="Bench"><BoxCollider size="10 1 1"/></object>
            <object name="Left"><AproxIma pair="/Right" target1="." target2="/Right" minDist="0.5" maxDist="2.5" minMagDist="0.4" lockAxis="X" moveLimit="/Bench"/></object>
            <object name="Right" position="3 0 0"><AproxIma pair="/Left" target1="." target2="/Left" minDist="0.5" maxDist="2.5" minMagDist="0.4" lockAxis="X" moveLimit="/Bench"/></object>
          </scene>)");
        left = FindObject("Left")->Get<AproxIma>();
        right = FindObject("Right")->Get<AproxIma>();
        // Both magnets start here, while they are 3 apart and so out of each other's reach of 2.5.
        stage.Frame();
    }
    void Place(float leftX, float rightX, float y = 0) {
        left->transform->SetPosition({leftX, 0, 0});
        right->transform->SetPosition({rightX, y, 0});
    }
    float Moved(AproxIma* magnet, float from) { return magnet->transform->Position().x - from; }
};

TEST_F(Magnets, PullAndPushTheMoreTheNearerTheyAre) {
    const struct {
        float distance, amount;
        bool alike;
        // At 1.5 the amount is 1 - (1.5 - 0.5) / 2 = 0.5. At 0.45 they are nearer than minDist and
        // it is 1, yet still farther apart than the 0.4 where CheckBounds would step in. At 3 it
        // is 0. Those that lie unlike move away at 0.95 of the pull.
        float moved;  // by the left one, in one frame at a speed of 1
    } cases[] = {{1.5f, 0.5f, true, 0.5f * kFrame}, {1.5f, 0.5f, false, -0.95f * 0.5f * kFrame}, {0.45f, 1, false, -0.95f * kFrame}, {3, 0, true, 0}};
    for (const auto& [distance, amount, alike, moved] : cases) {
        Place(0, distance);
        EXPECT_NEAR(left->Amount(), amount, 1e-5f);
        right->positive = alike;
        stage.Frame();
        EXPECT_NEAR(Moved(left, 0), moved, 1e-6f) << distance;
    }
    right->positive = true;
    // The amount is 0.75 at this distance of 1, but GetDirection gives zero for a way without an x
    // part, so nothing moves.
    Place(0, 0, 1);  // one above the other: there is no way along the axis
    stage.Frame();
    EXPECT_EQ(left->transform->Position(), Vec3(0));
}

TEST_F(Magnets, StayOnTheirBenchAndApart) {
    // The left one is 0.001 from the end of the bench, less than its first push of about 0.012, so
    // the limit has to stop it.
    Place(-4.999f, -4);
    right->positive = false;
    stage.Run(1);
    EXPECT_FLOAT_EQ(left->transform->Position().x, -5);
    right->positive = true;
    stage.Run(5);
    // The pull is at its full strength here, and it is CheckBounds that holds them 0.4 apart.
    EXPECT_NEAR(Moved(right, left->transform->Position().x), 0.4f, 1e-5f);
}

TEST_F(Magnets, TurnedRoundTheyChangeTheirPolesHalfWay) {
    left->SingleClick();
    // Without a flipMover totalTime keeps its default of 1 second, so the poles are still the old
    // ones after 0.9 and changed after 1.1.
    stage.Run(0.9f);
    EXPECT_TRUE(left->positive);
    stage.Run(0.2f);
    EXPECT_FALSE(left->positive);
    left->SingleClick();
    stage.Run(0.5f);
    // Counting down from 1 again, 0.1 is left after the next 0.9 seconds. Had the first count gone
    // on, the turn would have ended by then.
    left->SingleClick();  // begins anew
    stage.Run(0.9f);
    EXPECT_FALSE(left->positive);
    left->object->SetActive(false);  // in the middle of the turn
    left->object->SetActive(true);
    // Longer than a whole turn, to show that the broken one doesn't go on and change the poles
    // after OnEnable has set them.
    stage.Run(2);
    EXPECT_TRUE(left->positive);
}

TEST_F(Magnets, OneThatIsHeldRestsWhileTheOtherOneComes) {
    Place(0, 1.5f);
    // SetPosition returns at once for the held one, while the other one still sees an amount of
    // 0.5 and comes nearer.
    left->WasDragged();
    stage.Run(0.5f);
    EXPECT_EQ(left->transform->Position(), Vec3(0));
    EXPECT_LT(right->transform->Position().x, 1.5f);
    left->DragEnd();
    stage.Frame(2);
    EXPECT_GT(left->transform->Position().x, 0);
}

struct Motor : testing::Test {
    Stage stage;
    MotorRudimentarController* motor = nullptr;

    Motor() {
        stage.AddResource("Circuit.xml", R"(<AnimatorController><parameters><AnimatorParameter name="CircuitOn" kind="Truth"/></parameters>
            <layers><AnimatorLayer><states><AnimatorState name="Any"/></states></AnimatorLayer></layers></AnimatorController>)");
        motor = stage.Load<MotorRudimentarController>(R"(<object name="Motor">
            <Animator controller="Circuit"/>
            <MotorRudimentarController fio="Loop" top="Loop/Top" bottom="Loop/Bottom" ima="Magnet" imaEndPos="End" setaTop="ArrowTop" setaBottom="ArrowBottom"
                                       eletricityOns="On" eletricityOffs="Off"/>
            <object name="Loop"><object name="Top" position="0 1 0"/><object name="Bottom" position="0 -1 0"/></object>
            <object name="Magnet" position="0 0 -2"/><object name="End"/><object name="ArrowTop"/><object name="ArrowBottom"/><object name="On"/><object name="Off"/>
          </object>)");
        // The motor measures its farthest distance in this frame, with the magnet at -2, so
        // BringMagnet may be used only afterwards.
        stage.Frame();
    }
    void Close(bool closed) { motor->Get<Animator>()->SetBool("CircuitOn", closed); }
    void BringMagnet(float distance) { motor->ima->SetPosition({0, 0, -distance}); }
};

TEST_F(Motor, RunsWithCurrentAndMagnetOnly) {
    const struct {
        bool closed;
        float distance, acceleration;
    } cases[] = {{true, 2, -160}, {true, 1, 20}, {true, 0, 200}, {false, 0, -160}};
    for (const auto& [closed, distance, acceleration] : cases) {
        Close(closed);
        BringMagnet(distance);
        stage.Frame();
        EXPECT_NEAR(motor->fioAcc, acceleration, 1e-3f);
    }
    // The cases have left about 1 degree a second, and 0.1 seconds of braking could take 16, so
    // the speed would be negative without the clamp.
    stage.Run(0.1f);
    EXPECT_EQ(motor->fioSpeed, 0) << "it never runs backwards";
    Close(true);
    BringMagnet(0);
    // Sets the speed to 0 and the loop upright, so that one second at 200 gives about 200; the
    // tolerance of 5 covers a frame more or less.
    motor->SetRotationTimeScale(1);
    stage.Run(1);
    EXPECT_NEAR(motor->fioSpeed, 200, 5);
    // The top speed is reached 3.6 seconds after the start, and the rest of the time shows that it
    // isn't passed.
    stage.Run(5);
    EXPECT_EQ(motor->fioSpeed, 720);
    Close(false);
    stage.Run(4.6f);
    EXPECT_EQ(motor->fioSpeed, 0);
}

TEST_F(Motor, ShowsInWhichHalfOfATurnTheCurrentPushes) {
    Close(true);
    BringMagnet(0);
    stage.Frame();
    EXPECT_TRUE(motor->setaTop->object->IsActive());
    EXPECT_TRUE(Near(motor->setaTop->Position(), motor->top->Position() + Vec3(0, 0, 0.028f)));
    EXPECT_TRUE(Near(motor->setaBottom->Position(), motor->bottom->Position() - Vec3(0, 0, 0.028f)));
    // One or two frames turn the loop by a small fraction of a degree, so only the sign is
    // checked.
    EXPECT_LT(motor->top->Position().z, 0) << "its upper side comes forwards";
    for (bool isUp : {true, false}) {
        // At 170 degrees the upper side hangs below the other one, and the little that the loop
        // turns in a frame doesn't bring it up again.
        motor->fio->SetLocalEuler({isUp ? 0 : 170.f, 0, 0});
        stage.Frame();
        EXPECT_EQ(motor->setaTop->object->IsActive(), isUp);
        EXPECT_EQ(motor->eletricityOns[0]->IsActive(), isUp);
        EXPECT_EQ(motor->eletricityOffs[0]->IsActive(), !isUp);
    }
}

TEST(ChargedComb, IsChargedByTheWayOfTheWoolAndLosesItAgain) {
    Stage stage;
    auto* comb = stage.Load<PenteEstaticaControlador>(R"(<object><PenteEstaticaControlador woolMovingPart="Wool" symbols="Minus"/>
        <object name="Wool"/><object name="Minus"><MeshRenderer mesh="shapes/box" material="materials/blink"/></object></object>)");
    stage.Frame();
    comb->woolMovingPart->Move({0, 2, 0});
    stage.Frame();
    // A way of 2 gives 60, so the wool charges by 30 for each unit.
    EXPECT_FLOAT_EQ(comb->potencial, 60);
    const Material& minus = *comb->symbols[0]->OwnMaterial();
    EXPECT_FLOAT_EQ(minus.GetColor().a, 0.6f);
    // Only the alpha follows the charge, as 60 / 100; the red stays that of the shared material.
    EXPECT_EQ(minus.GetColor().r, FindAsset<Material>("materials/blink")->GetColor().r);
    stage.Run(1);
    // It loses about 10 a second.
    EXPECT_NEAR(comb->potencial, 50, 0.3f);
    comb->woolMovingPart->Move({9, 0, 0});
    stage.Frame();
    // A way of 9 would give 270 more, but the charge ends at 100, which takes 10 seconds to go.
    EXPECT_EQ(comb->potencial, 100);
    stage.Run(10.1f);
    EXPECT_EQ(comb->potencial, 0);
}

TEST(LampInItsSocket, GoesOnSoftlyAndOutAtOnce) {
    Stage stage;
    auto* lamp = stage.Load<LampExperimentItem>(R"(<object><LampExperimentItem lightComponent="Light" lightIntensity="2"/>
        <object name="Light" active="false"><Light kind="Point" enabled="false"/></object></object>)");
    const Light& light = *lamp->lightComponent;
    // The first round takes the lamp out in the middle of the rise, the second leaves it there, so
    // that the object can be switched off during the fade.
    for (int time = 0; time < 2; ++time) {
        lamp->OnReceiveEnd();
        EXPECT_TRUE(light.IsRunning());
        EXPECT_EQ(light.intensity, 0);
        stage.Run(0.25f);
        EXPECT_NEAR(light.intensity, 1, 0.1f);
        if (time == 1) break;
        lamp->OnRemove();
        // Long enough for the rise to have ended, so a fade that went on after OnRemove would show
        // in the intensity.
        stage.Run(0.5f);
        EXPECT_TRUE(light.intensity == 0 && !light.IsEnabled());
    }
    lamp->object->SetActive(false);  // left in the middle
    lamp->object->SetActive(true);
    // The lamp wasn't removed, so its light has to be at the full 2 after the object comes back.
    stage.Run(1);
    EXPECT_EQ(light.intensity, 2);

    stage.Load("<object name=\"Dark\"><LampExperimentItem/></object>");
    EXPECT_TRUE(stage.Logged("Dark has no light"));
}
