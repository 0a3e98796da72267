/*
 * Plays the runner's lesson as a learner would, with clicks, drags and touches on a simulated
 * screen, and checks labels, curves, camera and runner. The fixture loads the scene for each test
 * and offers helpers that find parts by name below "Panels", set sliders and read the curves back
 * in seconds. Time passes only through the stage, so a test has to let a run last long enough
 * before it reads the result. The last two tests use random input with fixed seeds, so that a
 * failure can be repeated.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/data/scene_library.h"
#include "engine/math/random.h"
#include "engine/testing/stage.h"
#include "foundation/text/translator.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "simulations/science/kinematics/challenges.h"
#include "simulations/science/kinematics/simulation_panel.h"

// The lesson as it ships.
class TheRunner : public testing::Test {
protected:
    // The tracks and the translator are static and outlive a single test, so the tracks are
    // cleared before the scene loads and the translator is reset in the destructor.
    TheRunner() {
        stage.SetScreen({1920, 1080});
        QelTranslator::Initialize();
        TrackManager::ClearLoadedTracks();
        TrackManager::trackToUse.clear();
        Open();
    }
    ~TheRunner() override { QelTranslator::ForgetForTests(); }

    // ASSERT_TRUE returns from the function it stands in, which must therefore be void. It could
    // not stand in the constructor itself.
    void Open() {
        const auto load = LoadScene("TheRunner");
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Run(1.5f);
    }
    // The wait lets the step finish opening before a part of it is looked for.
    void Show(const std::string& step) {
        TrackManager::SelectStepById(step);
        stage.Run(1.2f);
    }
    static SceneObject* Part(const char* name) {  // of the panel that is shown
        SceneObject* found = FindObject("Panels")->Find(name);
        EXPECT_TRUE(found) << name;
        return found;
    }
    // Finds the slider below the named child of "Fields", so "Speed" here is the setting and not
    // the graph or the number of that name.
    void Set(const char* value, float to) {
        Part("Fields")->Child(value)->GetBelow<Slider>()->SetValue(to);
        stage.Frame(2);  // the panel may get smaller
    }
    static Vec2 Middle(const char* part) { return static_cast<RectTransform*>(Part(part)->transform)->WorldRect().Center(); }
    void Click(const char* part) { stage.Click(Middle(part)); }

    // Expects the space graph to be the first drawer below "Graphs" and the speed graph the
    // second. Any name but "Space" gives the second.
    static std::vector<Vec2> Curve(const char* graph) {  // seconds and values
        auto* drawer = FindObject("Graphs")->GetAllBelow<Fnc_DesenhadorDeFuncao>()[std::string(graph) == "Space" ? 0 : 1];
        // The drawn domain runs to 7 however long the run takes. For 4 s the factor is 4/7, so the
        // curve's end at 7 becomes 4 s again.
        const float seconds = FindObject("Time")->Get<Fnc_FCProduto>()->coeficiente;
        std::vector<Vec2> points;
        for (Vec3 inWorld : drawer->object->GetBelow<LineRenderer>()->Points()) {
            points.push_back(Vec2(drawer->plano->PlanoPonto(inWorld)) * Vec2(seconds, 1));
        }
        return points;
    }

    const std::vector<const char*> steps{"SteadyRun", "SpeedingUp", "Braking", "GuessThePlace", "AStoryInCurves", "RunTheCurve", "BendingCurves", "UboQuizMotion"};
    Stage stage;
};

TEST_F(TheRunner, TheAreaBelowTheSpeedIsTheWayAndTheSlopeOfTheWayIsTheSpeed) {
    Show("SpeedingUp");
    Set("Speed", 2);
    Set("Acceleration", 1);
    Set("Time", 4);
    Click("Start");
    // One second more than the run takes, so both curves have grown to their full length.
    stage.Run(5);
    const auto speed = Curve("Speed"), space = Curve("Space");
    float area = 0;
    // Adds up trapezoids between neighbouring points: the width in seconds times the mean of the
    // two speeds.
    for (size_t i = 1; i < speed.size(); ++i) area += (speed[i].x - speed[i - 1].x) * (speed[i].y + speed[i - 1].y) / 2;
    // 2 m/s for 4 s makes 8 m, and half of 1 m/s2 times 16 s2 adds another 8.
    EXPECT_NEAR(area, 2 * 4 + 8, 0.05f);
    EXPECT_NEAR(space.back().y, 16, 0.01f);
    const size_t middle = space.size() / 2;
    const Vec2 way = space[middle + 1] - space[middle - 1];
    // The slope is taken across the two neighbours of the middle point. At time t it should be 2 +
    // t, the speed at that moment.
    EXPECT_NEAR(way.y / way.x, 2 + space[middle].x, 0.02f);
    EXPECT_EQ(Part("Values")->Child("Space")->Get<Label>()->Text(), "s = 16 m");
}

TEST_F(TheRunner, MovesHisLegsAtEverySpeed) {
    const auto* runner = FindObject("Runner")->Get<Animator>();
    Show("GuessThePlace");
    Set("Acceleration", 0);
    Set("Time", 1);
    for (int speed = 1; speed <= 6; ++speed) {
        Set("Speed", float(speed));
        Click("Start");
        // The run lasts 1 s: this looks at its middle, and the next wait goes half a second past
        // its end.
        stage.Run(0.5f);
        EXPECT_NE(runner->StateName(), "Standing") << speed;
        stage.Run(1);
        EXPECT_EQ(runner->StateName(), "Standing");
        Click("Change");
        stage.Frame(2);
    }
    Show("AStoryInCurves");
    stage.Run(16.5f);
    EXPECT_EQ(runner->StateName(), "Backwards");
}

TEST_F(TheRunner, HearsHowFarOffTheFlagWas) {
    Show("GuessThePlace");
    Set("Speed", 2);
    Set("Acceleration", 1);
    Set("Time", 4);
    // The run ends at 2 * 4 + 1 * 16 / 2 = 16 m. So 10 is 6 m short and 20 is 4 m too far.
    const std::pair<float, const char*> guesses[] = {{16, "Exactly there!"}, {10, "He ran 6 m past your flag."}, {20, "Your flag stands 4 m ahead of him."}};
    for (const auto& [metres, words] : guesses) {
        Set("Guess", metres);
        Click("Start");
        // Half of the 4 s have passed. The verdict's label is still hidden, and Find passes over
        // hidden objects; the second wait reaches 4.5 s.
        stage.Run(2);
        EXPECT_FALSE(FindObject("Panels")->Find("Verdict")) << "not before he is there";
        stage.Run(2.5f);
        EXPECT_EQ(Part("Verdict")->Get<Label>()->Text(), words);
        Click("Change");
        stage.Frame(2);
    }
}

TEST_F(TheRunner, FindsTheRunThatACurveShows) {
    Show("RunTheCurve");
    EXPECT_FALSE(Part("SpeedToggle")->Get<Toggle>()->IsOn()) << "it would tell the answer";
    const auto runWith = [&](float speed, float acceleration) {
        Set("Speed", speed);
        Set("Acceleration", acceleration);
        Click("Start");
        stage.Run(6.5f);
        // Read before "Change" is clicked: that brings the settings back, which after a success
        // wipes the verdict and draws a new curve.
        const std::string words = Part("Verdict")->Get<Label>()->Text();
        Click("Change");
        stage.Frame(2);
        return words;
    };
    auto* goal = Part("Matching")->Get<Fnc_FPolinomio>();
    // Replaces the curve drawn by lot with a known one. The second term holds half the
    // acceleration.
    goal->termos = {{3, 1}, {0.5f, 2}};  // 3 m/s, and 1 m/s2
    EXPECT_EQ(runWith(2, 1), "The curve begins steeper: start faster.");
    // The speed fits now, so the bend is judged: half of 2 is more than 0.5.
    EXPECT_EQ(runWith(3, 2), "It begins well. Then the curve bends up less.");
    // A wrong answer must leave the goal as it was, so that the learner can try again.
    EXPECT_FLOAT_EQ(goal->Coeficiente(0), 3);
    EXPECT_EQ(runWith(3, 1), "That is his curve! The pencil brings a new one.");
    // ChooseCurve() rejects a draw with the former speed, so comparing the speed is enough to see
    // that the curve is new.
    EXPECT_NE(goal->Coeficiente(0), 3);
}

TEST_F(TheRunner, NoRunStartsWhereTheBrakesStopHimBefore) {
    Show("Braking");
    // 16 m is the longest way he can cover here, and he gets there with speed 0. At 17 m there is
    // no final speed to show, and the click on "Start" must leave the settings open.
    Set("Way", 17);
    stage.Frame();
    EXPECT_TRUE(Part("TopBarFormula")->Get<Label>()->Text().ends_with("v = -- m/s"));
    Click("Start");
    stage.Frame(5);
    EXPECT_TRUE(Part("BottomHolder"));
    Set("Way", 16);
    stage.Frame();
    Click("Start");
    stage.Run(5);
    EXPECT_EQ(Part("Values")->Child("Speed")->Get<Label>()->Text(), "v = 0.0 m/s");
}

TEST_F(TheRunner, PanelsCanBeUsedWhileHeRuns) {
    Show("SteadyRun");
    Click("Start");
    // Six clicks, an even number, bring the speed toggle back to on, which is checked further
    // down.
    for (int i = 0; i < 6; ++i) {
        Click("Again");
        Click("SpeedToggle");
    }
    const Vec3 view = MCam::GetInstance()->transform->Position();
    const Vec2 from = Middle("Dragger");
    stage.Drag(from, from + Vec2(-300, -120), 4);
    stage.Frame(3);
    EXPECT_LT(Middle("Dragger").x, from.x - 250);
    // Aims at the top edge of a screen 1080 high. The panel has to stop below the bar instead of
    // following the pointer.
    stage.Drag(Middle("Dragger"), {1000, 1079}, 4);
    EXPECT_LT(Middle("Dragger").y, 976) << "behind the upper bar nobody could take it again";
    EXPECT_EQ(MCam::GetInstance()->transform->Position(), view) << "the panel was moved, not the view";
    EXPECT_TRUE(Part("SpeedToggle")->Get<Toggle>()->IsOn());
    stage.Run(2);
    auto* run = FindComponent<CinematicaRunCycleStep>();
    // Clicks and drags on the panels must neither have ended nor stalled the run.
    EXPECT_FALSE(run->IsOver());
    EXPECT_GT(run->GetCurrentSpace(), 4);
}

TEST_F(TheRunner, IsSeenFromTheFrontHoweverTheViewIsTurned) {
    const std::pair<const char*, float> sides[] = {{"SteadyRun", 5}, {"BendingCurves", 0}};  // how far the camera may go
    for (const auto& [step, most] : sides) {
        Show(step);
        const Vec3 before = MCam::GetInstance()->transform->Position();
        stage.Drag({900, 500}, {960, 500}, 4);
        stage.Run(1);
        const Vec3 after = MCam::GetInstance()->transform->Position();
        EXPECT_LE(Distance(before, after), most + 0.01f) << step;
        // Compares two truths: where the camera may move it must have moved by more than 0.1, and
        // where it may not it must have stayed.
        EXPECT_EQ(most > 0, Distance(before, after) > 0.1f) << step;
    }
}

TEST_F(TheRunner, OnAPhoneTheTextMakesRoomForTheRunAndTheSlidersForTheCurves) {
    // Upright, like a phone. Further down the screen is turned on its side, where curves and
    // sliders fit together.
    stage.SetScreen({390, 844});
    Show("SteadyRun");
    const auto tap = [&](const char* part) {
        stage.EndTouch(stage.StartTouch(Middle(part)));
        stage.Run(0.5f);
    };
    EXPECT_FALSE(FindObject("Panels")->Find("Pages"));
    EXPECT_GT(ContentMenu::GetShowingPercentage(), 0.3f);
    tap("Start");
    EXPECT_LT(ContentMenu::GetShowingPercentage(), 0.3f);
    EXPECT_GT(static_cast<RectTransform*>(Part("Pages")->transform)->WorldRect().min.y, Middle("Values").y) << "the curves lie above the numbers";
    tap("Change");
    EXPECT_GT(static_cast<RectTransform*>(Part("Pages")->transform)->WorldRect().min.y, Middle("Fields").y);
    stage.SetScreen({844, 390});
    stage.Frame(3);
    EXPECT_TRUE(Part("Pages")) << "there is room for both";
}

TEST_F(TheRunner, EachStepBeginsAnewWhereverTheLearnerComesFrom) {
    Show("SteadyRun");
    // Hidden objects count too, since something left over may well be inactive.
    const auto count = [] {
        long objects = 0;
        for (const SceneObject* root : RootObjects()) {
            objects += std::ranges::count_if(root->BelowWithInactive(), [](const SceneObject* each) { return each->Name() != "Number"; });
        }
        return objects;  // without the graphs' numbers, which are kept for the next curve
    };
    // Visits all steps once before counting, so that what is made on a first visit is already part
    // of the number compared.
    for (const char* step : steps) Show(step);
    Show("SteadyRun");
    const long objects = count();
    SeedRandom(3);
    for (int i = 0; i < 40; ++i) {
        TrackManager::SelectStepById(steps[size_t(RandomInt(0, int(steps.size())))]);
        stage.Frame(RandomInt(1, 12));
        // Presses the buttons 1 to 11 frames after a step was chosen, often while it is still
        // opening, and moves on just as soon.
        for (auto* panel : FindComponents<SimulationPanelHandler>()) panel->ButtonClick();
        stage.Frame(RandomInt(1, 12));
    }
    Show("SteadyRun");
    EXPECT_EQ(count(), objects) << "something is left over";
    // A run that is disabled sets its values and its time scale to 0, so an old curve would show
    // here as another number.
    EXPECT_EQ(FindObject("Time")->Get<Fnc_FCProduto>()->coeficiente, 0) << "the graphs show a run that is gone";
    EXPECT_TRUE(Part("BottomHolder"));
    EXPECT_FALSE(FindObject("Panels")->Find("Values"));
    EXPECT_FALSE(FindObject("Panels")->Find("Story"));
    EXPECT_EQ(FindComponents<CinematicaRunCycleStep>().size(), 1u);
    Click("Start");
    stage.Run(1);
    EXPECT_FALSE(FindComponent<CinematicaRunCycleStep>()->IsOver());
}

// An error in the log would fail it.
TEST_F(TheRunner, LastsAMinuteOfRandomClicksDragsAndTyping) {
    ReadBuildScenes();  // some clicks lead home
    SeedRandom(11);
    const auto anywhere = [] { return Vec2(RandomFloat(0, 1920), RandomFloat(0, 1080)); };
    for (int second = 0; second < 60; ++second) {
        if (ActiveSceneName() != "TheRunner") Open();  // a click has led away
        // Rounds 0, 8, 16 and so on to 56 open a step, which makes eight: each step of the list
        // gets its turn.
        if (second % 8 == 0) Show(steps[size_t(second / 8) % steps.size()]);
        for (int i = 0; i < 4; ++i) stage.Click(anywhere());
        stage.Drag(anywhere(), anywhere(), 4);
        stage.Type("a1 -,");
        stage.PressKey(Key(RandomInt(1, 20)));
        stage.Run(0.4f);
    }
}
