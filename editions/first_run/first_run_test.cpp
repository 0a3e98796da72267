/*
 * Plays the first start on a stage and checks which scene the settings for tour, slides and
 * sign-in lead to. The fixture begins in a scene of its own and then loads the onboarding objects
 * with the given settings, and the tests wait for the active scene's name to change. The last test
 * walks the tutorial scene itself with keys, drags and the wheel.
 */
#include <gtest/gtest.h>

#include "editions/first_run/onboarding.h"
#include "engine/core/world.h"
#include "engine/platform/preferences.h"
#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "engine/ui/events.h"
#include "engine/ui/rect_transform.h"
#include "foundation/core/configuration.h"
#include "foundation/screens/scene_loader.h"

namespace {

struct FirstRun : testing::Test {
    Stage stage;

    FirstRun() {
        ConfigurationHandler::currConfigVersion = 0;
        // The onboarding waits for remote settings; with this flag it goes on at once. It is
        // static, so the destructor sets it back.
        ConfigurationHandler::hasRemote = true;
        for (const char* name : {"Before", "Tour", "Home"}) {
            stage.AddResource(Concat("scenes/", name, ".xml"), "<scene><object/></scene>");
        }
        // A known scene to begin with, so that arriving at Home or Tour is a real change.
        LoadScene("Before");
        Reaches("Before");
    }
    ~FirstRun() override { ConfigurationHandler::hasRemote = false; }

    void Start(const std::map<std::string, std::string>& settings, const std::string& slides = "") {
        stage.Load("<object><ConfigurationHandler/></object>");
        // The settings have to be in place before the scene below is loaded, because its manager
        // reads them as soon as it starts.
        for (const auto& [key, value] : settings) ConfigurationHandler::instance->configs[key] = value;
        stage.Load(Concat(R"(<scene>
            <object name="App"><QelSceneManager loadingScreenWarmup="0"/><QelIOSLoginHandler/>
              <QelOnboardingManager mainSceneName="Home" tutorialSceneName="Tour" )", slides.empty() ? "" : "stepsController=\"/Slides\"", R"(/></object>)",
                          slides, "</scene>"));
    }
    bool Reaches(const char* scene) {
        return stage.RunUntil([&] { return ActiveSceneName() == scene; });
    }
};

// The five children of Row are the five steps. The object begins inactive, as the manager switches
// it on, and a tween time of 0 leaves no movement to wait for.
constexpr const char* kSlides = R"(<object name="Slides" rect="fill" active="false">
    <ScrollView content="Row" horizontal="true"/><QelStepsController myScroll=":ScrollView" tweenTime="0"/>
    <object name="Row" rect="0 0 5 1" size="0 0"><object/><object/><object/><object/><object/></object>
  </object>)";

}  // namespace

TEST_F(FirstRun, TheTourComesOnceThenTheHome) {
    Start({{"ShowTutorial", "true"}});
    EXPECT_TRUE(Reaches("Tour"));
    EXPECT_EQ(GetIntPreference("InitialTutorialShown"), 1);
    // The preference was set on the way to the tour, so the same call now leads to the main scene.
    QelOnboardingManager::instance->LoadInitialScene();
    EXPECT_TRUE(Reaches("Home"));
}

TEST_F(FirstRun, WaitsAMomentForTheNewestSettings) {
    ConfigurationHandler::hasRemote = false;
    Start({{"ShowTutorial", "false"}});
    // Without remote settings the manager still waits at 2.8 seconds; Home is looked for from 3.3
    // seconds on.
    stage.Run(2.8f);
    EXPECT_NE(ActiveSceneName(), "Home");
    stage.Run(0.5f);
    EXPECT_TRUE(Reaches("Home"));
}

TEST_F(FirstRun, SlidesGoOnWhenTheLearnerHasSeenThem) {
    Start({{"ShowTutorial", "false"}, {"showOnboardingSteps", "true"}}, kSlides);
    stage.Frame(3);
    auto* slides = FindObject("Slides")->Get<QelStepsController>();
    EXPECT_EQ(slides->steps, 5);
    slides->SetStep(-1);
    EXPECT_EQ(slides->currStep, 0);
    // Step 1 is the last one at which the manager keeps waiting, so a second later the home must
    // not have come.
    slides->SetStep(1);
    stage.Run(1);
    EXPECT_NE(ActiveSceneName(), "Home");
    // The step is held at 5, one past the last index of 4, and being above 1 it lets the manager
    // go on.
    slides->SetStep(7);
    EXPECT_EQ(slides->currStep, 5) << "one beyond the last";
    EXPECT_TRUE(Reaches("Home"));
}

TEST_F(FirstRun, NoSettingLeavesTheLearnerWithoutAHome) {
    for (const char* login : {"false", "true"}) {
        SCOPED_TRACE(login);
        // The manager is kept across scenes, and a second one destroys itself while the first
        // lives, so each round needs a fresh world.
        ResetWorld();
        ConfigurationHandler::currConfigVersion = 0;
        // Slides are asked for but none are given, which leads directly to the question of signing
        // in. Either answer has to end at Home.
        Start({{"ShowTutorial", "false"}, {"showOnboardingSteps", "true"}, {"showIOSLoginPanel", login}});
        EXPECT_TRUE(Reaches("Home"));
    }
}

TEST_F(FirstRun, TheTourIsWalkedByKeyboardAndItsGlobeTurns) {
    LoadScene("Tutorial");
    ASSERT_TRUE(Reaches("Tutorial"));
    stage.Frame(3);
    const auto focus = [] { return FocusedObject() ? FocusedObject()->Name() : "none"; };
    EXPECT_EQ(focus(), "Next");
    stage.PressKey(Key::Enter);
    stage.Run(0.5f);

    Transform* globe = FindObject("Globe")->transform;
    const Vec3 before = globe->Forward();
    const Vec2 picture = FindObject("Model")->Get<RectTransform>()->WorldRect().Center();
    stage.Drag(picture, picture + Vec2(150, 0));
    EXPECT_GT(glm::distance(globe->Forward(), before), 0.2f);
    // A sideways drag changes the heading alone, which turns the globe about its own axis. Up
    // therefore stays where a tilt of 20 degrees puts it.
    EXPECT_LT(glm::distance(globe->Up(), FromEuler({20, 0, 0}) * kUp), 0.01f) << "its poles stay";
    auto* camera = FindComponent<Camera>();
    const float view = camera->fieldOfView;
    // Two notches divide the field of view by 1.1 twice, that is by 1.21.
    stage.Wheel(picture, 2);
    EXPECT_LT(camera->fieldOfView, view);

    SetFocus(FindObject("Next"), true);
    for (const char* next : {"Next", "Start"}) {
        stage.PressKey(Key::Enter);
        stage.Run(0.5f);
        EXPECT_EQ(focus(), next);
    }
    SetFocus(FindObject("Previous"), true);
    // Three presses of Next led to Start, counting the one at the beginning, so three of Previous
    // lead back, and there the focus goes over to Next.
    for (const char* next : {"Previous", "Previous", "Next"}) {
        stage.PressKey(Key::Enter);
        stage.Run(0.5f);
        EXPECT_EQ(focus(), next);
    }
}
