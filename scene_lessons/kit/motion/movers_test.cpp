/*
 * Tests for the components that change speeds, bring movers back, blend colours, orbit and rotate.
 * Each test loads small scenes onto a stage, lets frames or seconds pass, and compares the state
 * with numbers worked out by hand. Time passes only through the stage's calls, so what is checked
 * directly after a setter must have happened at once.
 */
#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"
#include "scene_lessons/kit/motion/by_hand.h"
#include "scene_lessons/kit/motion/color_movers.h"
#include "scene_lessons/kit/motion/mover_helpers.h"
#include "scene_lessons/kit/motion/orbit.h"
#include "scene_lessons/kit/motion/rotation_speeds.h"

// End stands at x = 4 in each test. It has no renderer, which the colour test makes use of, and it
// is the one root object that may remain after the return test.
struct KitMovers : testing::Test {
    Stage stage;
    KitMovers() { stage.Load("<object name='End' position='4 0 0'/>"); }
};

TEST_F(KitMovers, GainAndLoseSpeed) {
    struct Case {
        const char* fields;
        float afterHalfASecond, afterTwo, halfASecondAfterOff;
    };
    // In the third case speed grows by 2 a second and has reached 1 before the first check.
    // Switched off, it loses 2 / 4 = 0.5 a second, so half a second later it is 1 - 0.25 = 0.75.
    const Case cases[] = {
        {"", 0.5f, 1, 0.5f},
        {"finalSpeed='-1'", -0.5f, -1, -0.5f},
        {"acceleration='2' inertia='4'", 1, 1, 0.75f},
        {"autoRun='false'", 0, 0, 0},
    };
    for (const Case& each : cases) {
        auto* motor = stage.Load<MoverAcceleration>(
            Concat("<object><Mover setEndPos='/End' endTime='9'/><MoverAcceleration ", each.fields, "/></object>"));
        const auto speed = [&] { return motor->targetMover->speed; };
        stage.Run(0.5f);
        EXPECT_NEAR(speed(), each.afterHalfASecond, 0.02f) << each.fields;
        stage.Run(1.5f);
        EXPECT_NEAR(speed(), each.afterTwo, 0.02f) << each.fields;
        EXPECT_TRUE(motor->AtFinalSpeed());
        motor->SetOff();
        stage.Run(0.5f);
        EXPECT_NEAR(speed(), each.halfASecondAfterOff, 0.02f) << each.fields;
        // No frame passes before the check: OnEnable itself has to set the speed to zero.
        motor->object->SetActive(false);
        motor->object->SetActive(true);
        EXPECT_EQ(speed(), 0) << each.fields;
    }
    // Held by a Ref, which turns empty when OnStart destroys the component for want of a mover. A
    // plain pointer would dangle.
    const Ref<MoverAcceleration> lost = stage.Load<MoverAcceleration>("<object><MoverAcceleration/></object>");
    stage.Frame();
    EXPECT_FALSE(lost);
}

TEST_F(KitMovers, ComeBackFromWhereTheyWereStopped) {
    auto* ball = stage.Load("<object><Mover setEndPos='/End' endTime='2'/><MoverReturner/></object>");
    auto* mover = ball->Get<Mover>();
    const auto x = [&] { return ball->transform->Position().x; };
    // Nothing may start by itself: the returner waits until the mover has played once.
    stage.Run(0.5f);
    EXPECT_EQ(x(), 0);
    mover->Play();
    // The way is 4 units in 2 seconds, so it is stopped at x = 2. Half of the one second that the
    // return takes then brings it to 1.
    stage.Run(1);
    mover->SetEnabled(false);
    stage.Run(0.5f);
    EXPECT_NEAR(x(), 1, 0.1f) << "half-way home";
    mover->SetEnabled(true);
    mover->Play();  // once more, on its way back
    stage.Run(0.5f);
    EXPECT_NEAR(x(), 1, 0.1f) << "nothing pulls it back meanwhile";
    // The rest of the way out takes 1.5 seconds and the return 1, so 3 seconds are enough for
    // both.
    stage.Run(3);
    EXPECT_NEAR(x(), 0, 1e-4f);
    ball->SetActive(false);
    ball->transform->SetPosition({7, 0, 0});
    ball->SetActive(true);
    stage.Frame(2);
    // The ball has no parent, so the two points of its returner are root objects too and must be
    // destroyed along with it.
    ball->Destroy();
    stage.Frame(2);
    EXPECT_EQ(RootObjects().size(), 1u) << "nothing is left over";
}

TEST_F(KitMovers, BlendColoursInsteadOfPlaces) {
    const auto key = [](const char* name, Color color) {
        SceneObject* made = SceneObject::Create(name);
        made->Add<MeshRenderer>()->SetMaterial(std::make_shared<Material>("Diffuse"));
        made->Get<Renderer>()->OwnMaterial()->SetColor(color);
        return made;
    };
    key("Red", {1, 0, 0, 1});
    key("Clear", {0, 0, 1, 0});
    SceneObject* thing = key("Thing", {0, 0, 0, 1});
    auto* mover = thing->Add<ColorMover>();
    auto* smoke = stage.Load<ColorParticleMover>(
        "<object><ParticleSystem/><ColorParticleMover setStartPos='/Red' setEndPos='/Clear' endTime='2'/></object>");
    mover->SetStart(FindObject("Red")->transform);
    mover->SetEnd(FindObject("Clear")->transform);
    mover->endTime = 2;
    stage.Frame();
    // A quarter of the way from opaque red to clear blue leaves 1 - 0.25 = 0.75 of red and of
    // alpha, and brings 0.25 of blue. The particles, at one half, have 0.5 of each.
    mover->SetPercent(0.25f);
    smoke->SetPercent(0.5f);
    EXPECT_EQ(thing->Get<Renderer>()->OwnMaterial()->GetColor(), (Color{0.75f, 0, 0.25f, 0.75f}));
    EXPECT_EQ(smoke->targetParticle->color, (Color{0.5f, 0, 0.5f, 0.5f}));
    // A plain mover would have changed the place as well; this one may touch the colour only.
    EXPECT_EQ(thing->transform->Position(), Vec3(0));
    // With no renderer at the end there is no colour to blend to: the mover logs that and keeps
    // the red of 0.75 from before.
    mover->SetEnd(FindObject("End")->transform);
    mover->SetPercent(1);
    EXPECT_TRUE(stage.Logged("Renderer not found! Thing"));
    EXPECT_EQ(thing->Get<Renderer>()->OwnMaterial()->GetColor().r, 0.75f);
}

TEST_F(KitMovers, OrbitOnceAndLeaveATrail) {
    stage.AddResource("Dust.xml", "<object scale='2 2 2'><ParticleSystem/></object>");
    SceneObject* star = stage.Load("<object position='1 0 0'><Orbit pointMultiplier='0.2' pointEffect='template:Dust' "
                                   "effectColor='#FF0000'/></object>");
    // The orbit begins one second after the start, so until then the orbiter is the only child.
    stage.Run(0.9f);
    EXPECT_EQ(star->ChildCount(), 1);
    stage.Run(2);
    const int points = star->ChildCount() - 1;
    // The steps end once their frame times add up to 0.2 * 1.1 = 0.22. With frames of 1/60 s, 13
    // of them make 0.217 and 14 make 0.233.
    EXPECT_EQ(points, 14) << "0.22 s of frames";
    stage.Run(1);
    EXPECT_EQ(star->ChildCount() - 1, points);
    const SceneObject* last = star->Child(points);
    // The default orbitDistance holds in world units, whatever the scale of the template.
    EXPECT_NEAR(Distance(last->transform->Position(), star->transform->Position()), 6, 1e-3f);
    EXPECT_EQ(last->Get<ParticleSystem>()->color, (Color{1, 0, 0, 1}));
    EXPECT_NEAR(last->Get<ParticleSystem>()->lifetime, 0.22f, 1e-5f);
}

TEST_F(KitMovers, TurnFasterBetweenSomeAngles) {
    auto* wheel = stage.Load<RotateConstantlyControl>(R"(<object><RotateConstantlyControl degreesPerSecond="5"><intervals>
        <AngleInterval minAngle="0" maxAngle="90" speed="10"/><AngleInterval minAngle="45" maxAngle="180" speed="20"/>
        </intervals></RotateConstantlyControl></object>)");
    // At 60 both intervals match and the later one counts. 200 lies in none, so the speed goes
    // back to the 5 it started with, and 0 shows that the ends belong to an interval.
    for (const auto& [angle, speed] : {std::pair(30.f, 10.f), {60, 20}, {200, 5}, {0, 10}}) {
        wheel->currAngle = angle;
        stage.Frame();
        EXPECT_EQ(wheel->degreesPerSecond, speed) << angle;
    }
}

TEST_F(KitMovers, TurnByDoubleClicksAndMoveBySliders) {
    stage.SetScreen({800, 600});
    stage.Load("<object tag='MainCamera' position='0 0 -5'><Camera/></object>");
    SceneObject* wheel = stage.Load("<object name='Wheel' position='9 0 0' rotation='0 0 90'/>");
    stage.Load("<object><BoxCollider/><ClickToRotate Rolette='/Wheel' axis='front' targetDegree='45'/></object>");
    const auto clickTwice = [&](float pause) {
        // The middle of the screen, where the camera looks straight at the box.
        stage.Click({400, 300});
        stage.Run(pause);
        stage.Click({400, 300});
        stage.Frame();
        const float angle = wheel->transform->Euler().z;
        // A second of rest keeps this click from pairing with the first one of the next call.
        stage.Run(1);
        return std::round(angle);
    };
    stage.Frame(2);
    // Clicks 0.6 s apart are no double click and leave the wheel at 90. Those 0.2 s apart turn it
    // to 90 + 45 = 135, and the next pair must not add another 45.
    EXPECT_EQ(clickTwice(0.6f), 90);
    EXPECT_EQ(clickTwice(0.2f), 135);
    EXPECT_EQ(clickTwice(0.2f), 135) << "not further and further";

    SceneObject* panel = stage.Load("<object><Slider min='-5' max='5'/><MoveBySlider slider='.' toMove='/Wheel' axis='Y'/></object>");
    // The value goes to y alone; x stays at 9.
    panel->Get<Slider>()->SetValue(-2);
    stage.Frame();
    EXPECT_EQ(wheel->transform->Position(), Vec3(9, -2, 0));
}
