/*
 * Plays the real lesson on a stage and checks what the learner would see. The fixture loads the
 * scene for each test; Show goes to a step and waits until the picture has settled, while tests
 * that want to disturb a flight select the step themselves and run for less time. Look writes the
 * visible state as text, so that two moments can be compared as strings and a difference can be
 * read in the failure message.
 */
#include <gtest/gtest.h>

#include "engine/core/text.h"
#include "engine/math/random.h"
#include "engine/render/renderer.h"
#include "engine/testing/stage.h"
#include "engine/ui/toggle.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/text/translator.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

// The lesson as it ships.
class InsideTheEarth : public testing::Test {
protected:
    InsideTheEarth() {
        stage.SetScreen({1920, 1080});
        QelTranslator::Initialize();
        // Tracks are static and outlive a test, so those of the test before are cleared before the
        // scene loads.
        TrackManager::ClearLoadedTracks();
        TrackManager::trackToUse.clear();
        Open("InsideTheEarth");
    }
    ~InsideTheEarth() override { QelTranslator::ForgetForTests(); }

    void Open(const char* scene) {
        const auto load = LoadScene(scene);
        // A failed ASSERT only leaves this function, not the test that called it. It stands here
        // because the constructor can't contain one itself.
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Run(1.5f);
    }
    void Show(const std::string& step) {
        TrackManager::SelectStepById(step);
        stage.Run(1.5f);
    }
    static void Act(const char* action) { SideHtmlContentManager::Instance()->ExecuteUniqueAction(action); }
    static Vec3 Camera() { return MCam::GetInstance()->transform->Position(); }

    // What the learner sees of the scene: places, materials and what is there at all.
    static std::string Look() {
        // Two looks are equal only if the camera, the active objects with their places, the
        // opacity of their materials and the active overlays agree. Objects with a RectTransform
        // are listed without a place.
        std::string look = Concat("camera ", Round(Camera()));
        for (const char* part : {"Earth", "Names"}) {
            const SceneObject* root = FindObject(part);  // there are no names where nothing is cut open
            for (const SceneObject* each : root ? root->BelowWithInactive() : std::vector<SceneObject*>()) {
                if (!each->IsActive()) continue;
                look += Concat("\n", each->Name(), " ", each->Get<RectTransform>() ? "" : Round(each->transform->Position()));
                if (auto* renderer = each->Get<Renderer>()) look += Concat(" ", renderer->SharedMaterial()->GetColor().a);
            }
        }
        for (const SceneObject* each : CanvasManager::GetOverlayCanvasGO()->Children()) look += each->IsActive() ? "\n" + each->Name() : "";
        return look;
    }
    static std::string Round(Vec3 place) {
        // Whole hundredths hide the tiny differences that a flight may leave: 1.234 and 1.2341
        // both become 123.
        const auto whole = [](float value) { return std::to_string(std::lround(value * 100)); };
        return Concat(whole(place.x), ' ', whole(place.y), ' ', whole(place.z));
    }
    static size_t CountObjects() {
        size_t objects = 0;
        // Inactive objects count as well, so that hidden leftovers are found too.
        for (const SceneObject* root : RootObjects()) objects += root->BelowWithInactive().size();
        return objects;
    }

    const std::vector<std::string> steps{"LandAndSea", "Air", "Crust", "Mantle", "OuterCore", "InnerCore", "TakenApart", "HowWeKnow", "UboQuizLayers"};
    Stage stage;
};

// The look of each step is first recorded in order. Then 100 jumps in random order, many of them
// cut short, try to leave something behind that would change a later look or the number of
// objects.
TEST_F(InsideTheEarth, EachStepLooksTheSameEachTimeWhateverCameBefore) {
    std::map<std::string, std::string> looks;
    for (const std::string& step : steps) {
        Show(step);
        looks[step] = Look();
    }
    Show("LandAndSea");
    // Counted after each step was shown once, so that objects made on a first visit and kept don't
    // pass for leftovers.
    const size_t objects = CountObjects();
    // A fixed seed gives the same jumps in each run, so that a failure can be repeated.
    SeedRandom(5);
    for (int i = 0; i < 100; ++i) {
        const std::string& step = steps[size_t(RandomInt(0, int(steps.size())))];
        TrackManager::SelectStepById(step);
        if (i % 4 == 0) Act("FlyTo:OuterCore");
        // From 0 to 6 frames, so that the next selection meets the flight at different moments.
        stage.Frame(i % 7);  // in the middle of a flight
        if (i % 10) continue;
        Show(step);
        // Every tenth round compares. i / 10 runs from 0 to 9, so each of the nine steps has its
        // turn and the first one comes twice.
        Show(steps[size_t(i / 10) % steps.size()]);
        EXPECT_EQ(Look(), looks[steps[size_t(i / 10) % steps.size()]]);
    }
    Show("LandAndSea");
    EXPECT_EQ(Look(), looks["LandAndSea"]);
    EXPECT_EQ(CountObjects(), objects) << "something is left over";
}

TEST_F(InsideTheEarth, FliesToTheLayersThatTheTextsName) {
    Show("OuterCore");
    const Vec3 overview = Camera();
    Act("FlyTo:OuterCore");
    stage.Run(1.5f);
    const Vec3 near = Camera();
    EXPECT_LT(Length(near), Length(overview) * 0.6f);
    Show("InnerCore");
    // Both steps share one viewpoint, so the next step also has to undo the flight.
    EXPECT_NEAR(Distance(Camera(), overview), 0, 0.01f);
    Act("FlyTo:InnerCore");
    stage.Run(1.5f);
    EXPECT_LT(Length(Camera()), Length(near));
}

// The switch has to exist exactly once wherever it is offered, and to agree with the field through
// a turn of the screen, a text made anew and a change of step.
TEST_F(InsideTheEarth, TheMagneticFieldIsSwitchedInTheKnowMoreTabOrBelowTheText) {
    const SceneObject* field = FindObject("Earth")->FindWithInactive("MagneticField");
    const auto switches = [&](SceneObject* page) {
        std::vector<Toggle*> found;
        for (Toggle* toggle : page->GetAllBelow<Toggle>()) {
            if (toggle->object->Name() == "MagneticField") found.push_back(toggle);
        }
        return found;
    };
    const ContentMenu& panel = *ContentMenu::Instance();
    Show("OuterCore");
    EXPECT_FALSE(field->IsActive());
    ContentMenu::SetKnowMoreTabShowing();
    ASSERT_EQ(switches(panel.knowMorePage).size(), 1u);
    switches(panel.knowMorePage)[0]->SetOn(true);
    EXPECT_TRUE(field->IsActive());

    // An upright screen moves the switch below the text. The new one must take its state from the
    // field, which is still on.
    stage.SetScreen({1080, 2160});
    stage.Frame(3);
    ASSERT_EQ(switches(panel.contentHolder->object).size(), 1u);
    EXPECT_TRUE(switches(panel.contentHolder->object)[0]->IsOn());
    // Opening and closing the index replaces the text, and the switch along with it.
    SideHtmlContentManager::Instance()->ToggleIndex();
    stage.Frame(3);
    SideHtmlContentManager::Instance()->ToggleIndex();
    stage.Frame(3);
    ASSERT_EQ(switches(panel.contentHolder->object).size(), 1u) << "the text is made anew";
    switches(panel.contentHolder->object)[0]->SetOn(false);
    EXPECT_FALSE(field->IsActive());

    // Switched on again, because only a visible field can show that the next step puts it out.
    switches(panel.contentHolder->object)[0]->SetOn(true);
    Show("InnerCore");
    EXPECT_FALSE(field->IsActive());
}

// The menu and the scene have to agree in both directions: a step sets the choices, and a choice
// changes the Earth. The next step then overrides what the learner chose.
TEST_F(InsideTheEarth, TheMenuSaysHowTheEarthIsShownAndChangesIt) {
    Show("OuterCore");
    const SceneObject* menu = FindObject("Earth Menus");
    const auto choice = [&](const char* name) { return menu->FindWithInactive(name)->Get<Toggle>(); };
    EXPECT_TRUE(choice("CutOpen")->IsOn());
    EXPECT_FALSE(choice("Whole")->IsOn());
    choice("Head")->SetOn(true);
    choice("Inside(1)")->SetOn(true);
    stage.Run(0.5f);
    EXPECT_TRUE(FindObject("Names"));
    choice("Whole")->SetOn(true);
    EXPECT_FALSE(choice("CutOpen")->IsOn());
    EXPECT_FALSE(FindObject("Names")) << "of layers that nobody sees";
    EXPECT_TRUE(FindObject("Earth")->Find("Whole"));
    Show("InnerCore");
    EXPECT_TRUE(choice("CutOpen")->IsOn());
    EXPECT_TRUE(FindObject("Names"));
}

TEST_F(InsideTheEarth, TheVolcanoIsASceneOfItsOwnOnTheWay) {
    Show("Mantle");
    TrackManager::SelectStepById("Volcano", true);
    // The step lies in another scene, which takes some frames to load, so the test waits for the
    // name of the scene to change.
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "InsideAVolcano"; }));
    stage.Run(1.5f);
    EXPECT_EQ(ContentMenu::GetContentTitle()->Text(), "Fire from the deep");
    EXPECT_EQ(TrackManager::PeekNextStep("Volcano"), "OuterCore");
    TrackManager::SelectStepById("OuterCore", true);
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "InsideTheEarth"; }));
    stage.Run(1.5f);
    EXPECT_EQ(ContentMenu::GetContentTitle()->Text(), "An ocean of iron");
    EXPECT_TRUE(FindObject("Names")->Find("OuterCore"));
}

// The flight is broken off twice: by leaving for another scene and by loading the same one again
// in another language. Both times no step is selected afterwards, so the lesson has to find its
// step by itself.
TEST_F(InsideTheEarth, ComesBackAtItsStepAfterItWasLeftInTheMiddleOfAFlight) {
    Show("OuterCore");
    const std::string look = Look();
    // Starts from another step, so that the selection below really sets the camera in motion.
    Show("Air");
    TrackManager::SelectStepById("OuterCore");
    stage.Run(0.3f);
    Open("SceneLessons");
    Open("InsideTheEarth");
    EXPECT_EQ(Look(), look);

    Act("FlyTo:OuterCore");
    stage.Run(0.3f);
    QelTranslator::language = "pt-BR";
    Open("InsideTheEarth");  // as a change of the language does
    // Look holds names of objects but no translated texts, so it must not change with the
    // language; the texts are compared on their own.
    EXPECT_EQ(Look(), look);
    EXPECT_EQ(ContentMenu::GetContentTitle()->Text(), "Um oceano de ferro");
    EXPECT_EQ(FindObject("Names")->GetBelow<TextGraphic>()->Text(), "Núcleo externo");
}
