/*
 * Checks runs by stepping a stage through frames and comparing place, speed, clock and marker with
 * values worked out by hand. The fixture builds a track, a figure, the constants and a stopwatch
 * from text, but no graph panel, so its runs go without graphs. The last tests need no run: they
 * cover the panel's users, the runner's trail and the time for a distance.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/basics/annotation_editing.h"
#include "simulations/science/kinematics/simulation_panel.h"

// A run along a track without anything to see.
class Run : public testing::Test {
protected:
    // `fields` become attributes of the run and `parts` its cycleParts. Each call sets `run` and
    // `marker` anew, so a test must load before it uses them.
    void Load(const char* fields, const char* parts = "") {
        const auto* scene = stage.Load(Concat(
            "<object><object name='Track'><Animator controller='TheRunner/Track'/><object name='PlayerPos'/></object><object name='Figure'><Animator controller='TheRunner/Gait'/></object>"
            "<object name='S'><Fnc_FConstante/></object><object name='V'><Fnc_FConstante/></object><object name='A'><Fnc_FConstante/></object><object name='T'><Fnc_FCProduto/></object>"
            "<object name='Clock' rect='fill'><UICronometro myText='Time'/><object name='Time' rect='fill'><Label/></object></object><object name='Sparks' active='false'/>"
            "<object name='Run'><CinematicaRunCycleStep myCronometro='../Clock' runCycleAnimator='../Track' runnerAnimator='../Figure' s0Fnc='../S' v0Fnc='../V' aFnc='../A' "
            "timeScaleFnc='../T' runnerFastParticles='../Sparks' ", fields, "><cycleParts>", parts, "</cycleParts></CinematicaRunCycleStep></object></object>"));
        run = scene->GetBelow<CinematicaRunCycleStep>();
        marker = scene->FindWithInactive("PlayerPos")->transform;
        stage.Frame(3);  // until the run has settled
    }
    std::string Clock() const { return run->myCronometro->myText->Text(); }

    Stage stage;
    CinematicaRunCycleStep* run = nullptr;
    Transform* marker = nullptr;
};

TEST_F(Run, GoesThroughItsPartsAndEndsWithTheSpeedFromBefore) {
    Load("currSpeed='1' initialPosition='0.01'", "<item initialSpeed='2' duration='2'/><item initialSpeed='2' acceleration='1' duration='2'/>");
    // The times add up: at 3 s the second part has lasted 1 s, so 2 + 1 = 3 m/s, and at 3.9 s it
    // is 3.9. At 4.4 s both parts are over and currSpeed is back at 1.
    const std::pair<float, float> speeds[] = {{1, 2}, {2, 3}, {0.9f, 3.9f}, {0.5f, 1}};  // after so many more seconds
    for (const auto& [seconds, speed] : speeds) {
        stage.Run(seconds);
        EXPECT_NEAR(run->currSpeed, speed, 0.05f) << seconds;
    }
    EXPECT_EQ(Clock(), "04:00") << "it stops with the last part";
    // 4 m in the first part, 4 + 2 m in the second, then 0.4 s at 1 m/s.
    EXPECT_NEAR(marker->Position().x, 2 * 2 + 2 * 2 + 2 + 0.4f, 0.15f);
}

TEST_F(Run, BeginsWhereItIsTold) {
    // The marker isn't expected exactly at the given place everywhere: 36 leads to 36.88, and 400
    // to 394.6.
    const std::pair<const char*, float> places[] = {{"0.01", 0}, {"20", 20}, {"36", 36.88f}, {"200", 200}, {"400", 394.6f}};
    for (const auto& [place, x] : places) {
        Load(Concat("initialPosition='", place, "'").c_str());
        EXPECT_NEAR(marker->Position().x, x, 0.1f) << place;
    }
}

TEST_F(Run, ASimulatorCountsPlaceAndSpeedAsByHand) {
    Load("canShowMultiple='true'");
    run->Simulate(100, 4, -1, 6);  // 80 is the farthest start
    stage.Run(3);
    // 80 + 12 - 4.5 = 87.5 m after 3 s.
    EXPECT_NEAR(run->GetCurrentSpace(), 80 + 4 * 3 - 4.5f, 0.1f);
    EXPECT_NEAR(marker->Position().x, run->GetCurrentSpace(), 0.3f);
    // That makes 7 s, one more than the run lasts. Place and speed must stay at their values for 6
    // s: 86 m and 4 - 6 = -2 m/s.
    stage.Run(4);
    EXPECT_FLOAT_EQ(run->GetCurrentSpace(), 80 + 24 - 18);
    EXPECT_FLOAT_EQ(run->GetCurrentSpeed(), -2);
    EXPECT_TRUE(run->IsOver());
    EXPECT_NEAR(marker->Position().x, 86, 0.3f) << "he stays where the run ends";

    // A run of no duration stays at its start, and the clock at zero.
    run->Simulate(0, 5, 2, 0);
    stage.Run(1);
    EXPECT_EQ(run->GetCurrentSpace(), 0);
    EXPECT_EQ(Clock(), "00:00");
    EXPECT_NEAR(marker->Position().x, 0, 0.1f);
}

TEST_F(Run, StartingTwiceWithinAMomentIsOneStart) {
    Load("canShowMultiple='true'");
    run->Simulate(0, 3, 0, 10);
    stage.Run(2);
    run->Simulate(0, 5, 0, 10);
    stage.Frame();
    // Comes one frame after the last start, while that one still settles.
    run->Simulate(0, 5, 0, 10);
    stage.Frame();
    EXPECT_FALSE(run->IsOver()) << "it still settles";
    stage.Frame(61);
    // One second at 5 m/s. The 6 m of the first run must not be left in it.
    EXPECT_NEAR(run->GetCurrentSpace(), 5, 0.1f);
}

TEST_F(Run, StandsStillWhilePausedOrAnnotated) {
    Load("canShowMultiple='true'");
    run->Simulate(0, 20, 0, 8);
    stage.Run(1);
    EXPECT_EQ(run->runnerAnimator->speed, 3);
    EXPECT_TRUE(run->runnerFastParticles[0]->IsActive());
    // Tells whether the place stayed the same for half a second, and expects the gait stopped and
    // the sparks hidden meanwhile.
    const auto standsStill = [&] {
        const float before = run->GetCurrentSpace();
        stage.Run(0.5f);
        EXPECT_FALSE(run->runnerFastParticles[0]->IsActive());
        EXPECT_EQ(run->runnerAnimator->speed, 0);
        return run->GetCurrentSpace() == before;
    };
    run->myCronometro->ClickOnMyButton();
    EXPECT_TRUE(standsStill());
    run->myCronometro->ClickOnMyButton();
    AnnotationEditing::editing = true;
    // Gives the run a frame to notice the flag before the place is read.
    stage.Frame();
    EXPECT_TRUE(standsStill());
    // The flag isn't part of the stage and would stay set for later tests.
    AnnotationEditing::editing = false;
    stage.Run(1);
    // Two seconds of running at 20 m/s. Each half second of standing would have added 10 m.
    EXPECT_NEAR(run->GetCurrentSpace(), 40, 1);
}

TEST(GraphPanel, StaysAsLongAsOneRunUsesIt) {
    Stage stage;
    auto* plotter = stage.Load<CinematicaGraphPlotter>(
        "<object rect='fill'><CinematicaGraphPlotter graphPlane='Plane'/><object name='Plane' rect='fill'><object name='Dragger' rect='fill'><DragPanel/></object>"
        "<object name='SpaceToggle' rect='fill'><Toggle/></object></object></object>");
    // B asks twice, yet one release is enough for it: users count by name, not by request. An
    // unknown name releases nothing.
    for (const char* user : {"A", "B", "B"}) plotter->RequestGraphPanel(user);
    plotter->ReleaseGraphPanel("B");
    plotter->ReleaseGraphPanel("Nobody");
    EXPECT_TRUE(plotter->graphPlane->IsActive());
    plotter->ReleaseGraphPanel("A");
    EXPECT_FALSE(plotter->graphPlane->IsActive());
}

TEST(RunnerTrail, FollowsItsEndsOnceTheyHaveSettled) {
    Stage stage;
    auto* trail = stage.Load<CinematicaRunnerTrail>(
        "<object><CinematicaRunnerTrail lineMaterial='materials/gold' init='From' end='To' maxDist='2'/><object name='From'/><object name='To' position='5 0 0'/></object>");
    const auto length = [&] { return Distance(trail->Get<LineRenderer>()->Points()[0], trail->Get<LineRenderer>()->Points()[1]); };
    // Both points still coincide after three frames; the fourth draws the line, and the 5 units
    // between the ends are cut to maxDist.
    stage.Frame(3);
    EXPECT_EQ(length(), 0);
    stage.Frame();
    EXPECT_FLOAT_EQ(length(), 2);
    trail->end->SetPosition({-1, 0, 0});
    stage.Frame();
    EXPECT_EQ(length(), 0) << "he runs the other way";
    // Now the direction no longer matters, and the distance of 1 is below the limit.
    trail->onlyPositiveDeltaX = false;
    stage.Frame();
    EXPECT_FLOAT_EQ(length(), 1);
}

TEST(TimeForDistance, IsNoneWhereTheRunnerStandsBefore) {
    struct {
        float speed, acceleration, distance;
        // With 8 m/s and -2 m/s2 the runner stops at 16 m after 4 s. He passes 12 m after 2 s and
        // again after 6 s on his way back, and the first time counts. He never gets to 17 m.
        std::optional<float> time;
    } const cases[] = {{0, 2, 16, 4}, {4, 0, 20, 5}, {0, 0, 10, 0}, {8, -2, 16, 4}, {8, -2, 12, 2}, {8, -2, 17, {}}, {0, -1, 5, {}}, {-2, 0, 5, {}}};
    for (const auto& each : cases) EXPECT_EQ(TimeForDistance(each.speed, each.acceleration, each.distance), each.time) << each.speed << " " << each.distance;
}
