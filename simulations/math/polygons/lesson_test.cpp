/*
 * Plays the polygon lesson from its scene on a simulated screen. The fixture loads the scene
 * afresh for each test; the tests then select steps by id, drag corners at pixels projected from
 * world positions, click buttons and read the results back from texts and corners. Time passes
 * only through the stage, so every action has to be followed by enough frames or seconds before
 * its effect is checked.
 */
#include <gtest/gtest.h>

#include "engine/core/text.h"
#include "engine/math/random.h"
#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "foundation/text/translator.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/side_panel/step_texts.h"
#include "simulations/math/polygons/builder.h"
#include "simulations/math/polygons/tasks.h"

// The lesson as it ships.
class PolygonsLesson : public testing::Test {
protected:
    // The screen size, the translator and the cleared tracks come before the load, so the scene
    // starts from a known state. Loading is waited for by condition, and the extra time lets the
    // scene settle.
    PolygonsLesson() {
        stage.SetScreen({1280, 720});
        QelTranslator::Initialize();
        TrackManager::ClearLoadedTracks();
        TrackManager::trackToUse.clear();
        const auto load = LoadScene("Polygons");
        stage.RunUntil([&] { return load->IsDone(); });
        stage.Run(1.5f);
    }
    ~PolygonsLesson() override { QelTranslator::ForgetForTests(); }

    // Selecting alone isn't enough: the time after it lets the step appear before anything is
    // looked up in it.
    void Show(const std::string& step) {
        TrackManager::SelectStepById(step);
        stage.Run(1.2f);
    }
    // Depends on where the main camera is now, so a pixel should be worked out right before it is
    // used.
    static Vec2 Pixel(Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); }
    static const MathPolygonDrawer& Built(const char* holder) {
        return *FindObject(holder)->Get<PolygonBuilder>()->Current();
    }

    Stage stage;
};

TEST_F(PolygonsLesson, AFigureIsBuiltAndMeasured) {
    Show("BuildAPolygon");
    const SceneObject* bar = FindObject("BuildNames")->Find("Strip");
    const auto value = [&](const char* name) { return bar->Find(name)->Find("Number")->Get<TextGraphic>()->Text(); };
    // The lesson starts with five corners: (5 - 2) * 180 = 540. One more makes it 4 * 180 = 720.
    EXPECT_EQ(value("Angles"), "540°");
    bar->Find("More")->Get<Button>()->Click();
    stage.Frame(3);
    EXPECT_EQ(value("Corners"), "6");
    EXPECT_EQ(value("Angles"), "720°");
    // Five clicks down from six would lead to one corner; the count has to stop at three.
    for (int i = 0; i < 5; ++i) bar->Find("Fewer")->Get<Button>()->Click();
    stage.Frame(3);
    EXPECT_EQ(value("Corners"), "3");

    // 8 squares wide and 6 high, dragged roughly: the corners find the crossings.
    const Vec3 places[] = {{-0.4f, -0.3f, 0}, {0.4f, -0.3f, 0}, {-0.4f, 0.3f, 0}};
    // The corners are read again for each drag, and each target is a little off its crossing, so
    // the exact area below comes out only if corners snap.
    for (size_t i = 0; i < 3; ++i) {
        stage.Drag(Pixel(Built("Build").Corners()[i]), Pixel(places[i] + Vec3(0.01f, -0.015f, 0)));
    }
    stage.Frame(2);
    // A right triangle with legs of 8 and 6 squares: 8 * 6 / 2 = 24.
    EXPECT_EQ(value("Area"), "24.0");
    EXPECT_EQ(value("Angles"), "180°");
}

TEST_F(PolygonsLesson, ACornerStopsBesideAnotherAndDoesNotHideIt) {
    Show("BuildAPolygon");
    const Vec3 beyond(1.2f, 0.62f, 0);  // both come to the same corner of the sheet
    // Corner 1 is sent to the pixel where corner 0 was sent before, so it has to stop short of it.
    for (size_t i : {0, 1}) stage.Drag(Pixel(Built("Build").Corners()[i]), Pixel(beyond));
    stage.Frame(2);
    EXPECT_GT(Distance(Built("Build").Corners()[0], Built("Build").Corners()[1]), 0.07f);
    int sum = 0;
    for (const TextGraphic* text : FindObject("BuildNames")->GetAllBelow<TextGraphic>()) {
        // Texts that aren't numbers count as 0, which leaves the angles. Their sum must be exactly
        // 540 for five corners, so no angle may be missing and rounding mustn't show.
        if (text->object->Parent()->Name() == "Words") sum += ParseInt(ReplaceAll(text->Text(), "°", "")).value_or(0);
    }
    EXPECT_EQ(sum, 540);
}

TEST_F(PolygonsLesson, IsLeftInTheMiddleOfADragAndFoundAgain) {
    Show("BuildAPolygon");
    const Vec3 corner = Built("Build").Corners()[0];
    // The touch stays down while the step changes, so the drag is cut off without its normal end.
    const int finger = stage.StartTouch(Pixel(corner));
    stage.MoveTouch(finger, Pixel({0.3f, 0.5f, 0}));
    TrackManager::SelectStepById("ConvexOrNot");
    stage.MoveTouch(finger, Pixel({-0.5f, 0.5f, 0}));
    stage.EndTouch(finger);
    Show("BuildAPolygon");
    // A drag that was still held would now pull the corner to the middle. It has to be where it
    // was when the step was left, not at the later (-0.5, 0.5).
    stage.MovePointer(Pixel({0, 0, 0}));
    EXPECT_NEAR(Distance(Built("Build").Corners()[0], {0.3f, 0.5f, 0}), 0, 0.01f);
}

TEST_F(PolygonsLesson, PraisesAFigureThatWasAskedFor) {
    Show("CanYouMakeIt");
    auto* tasks = FindObject("Tasks")->Get<PolygonTasks>();
    const Vec3 places[] = {{0, 0.5f, 0}, {0.5f, 0, 0}, {0, 0, 0}};
    // Sets the corners directly, without a drag: a right triangle with two legs of 0.5.
    for (size_t i = 0; i < 3; ++i) Built("Tasks").vertexes[i]->transform->SetPosition(places[i]);
    // The praise must be absent after 0.2 seconds, there after 0.6 and gone 2 seconds later, when
    // the next task is shown.
    stage.Run(0.2f);
    EXPECT_FALSE(tasks->praise->IsActive()) << "it may still be on its way";
    stage.Run(0.4f);
    EXPECT_TRUE(tasks->praise->IsActive());
    stage.Run(2);
    EXPECT_FALSE(tasks->praise->IsActive());
    EXPECT_EQ(tasks->Solved(), 1);
    EXPECT_EQ(tasks->words->Text(), "A quadrilateral with four right angles");
}

// A minute of a learner who tries everything. The stage fails at any error in the log.
TEST_F(PolygonsLesson, HoldsOutAgainstQuickHands) {
    const std::vector<std::string> steps{"BuildAPolygon",   "PartsOfAPolygon",    "ConvexOrNot", "DiagonalsOfAPolygon",
                                         "RegularPolygons", "MoreAndMoreCorners", "TheCircle",   "PartsOfACircle",
                                         "AreaOfACircle",   "CanYouMakeIt"};
    // A fixed seed repeats the same drags and clicks, so a failure can be reproduced.
    SeedRandom(7);
    const auto anywhere = [] { return Vec2(RandomFloat(420, 1240), RandomFloat(30, 620)); };
    const auto corner = [&] {  // most drags begin at one
        std::vector<Ref<SceneObject>> corners;
        for (const MathPolygonDrawer* figure : FindComponents<MathPolygonDrawer>()) {
            corners.insert(corners.end(), figure->vertexes.begin(), figure->vertexes.end());
        }
        // About one drag in four starts anywhere, as do those in steps without figures. The size
        // serves as upper bound of the index, so RandomInt has to leave that bound out.
        return corners.empty() || RandomInt(0, 4) == 0
                   ? anywhere()
                   : Pixel(corners[size_t(RandomInt(0, int(corners.size())))]->transform->Position());
    };
    // 110 turns over ten steps visit each step eleven times, in order.
    for (size_t turn = 0; turn < 110; ++turn) {
        TrackManager::SelectStepById(steps[turn % steps.size()]);
        stage.Frame(RandomInt(1, 20));
        for (int i = 0; i < 4; ++i) {
            stage.Drag(corner(), anywhere(), RandomInt(1, 6));
            // Looked up after each drag, since the steps differ in whether they have a strip and a
            // click may change its buttons.
            const SceneObject* strip = FindObject("Strip");
            for (Button* button : strip ? strip->GetAllBelow<Button>() : std::vector<Button*>()) {
                if (!RandomInt(0, 3)) button->Click();
            }
        }
    }
    stage.Run(1);
    // After all that, each step must still open and be the one that the side panel shows.
    for (const std::string& step : steps) {
        Show(step);
        EXPECT_EQ(SideHtmlContentManager::Instance()->GetStepShowingID(), step);
    }
}
