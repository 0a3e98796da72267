/*
 * Loads one scene on a test stage and plays it as a user would, with clicks, presses and drags at
 * the pixels where things appear. The constructor waits until the scene has loaded and then lets
 * it settle. The test then goes from station to station through the tabs and compares colours,
 * activity, positions or text after each action. All steps share that one scene, so their order
 * matters.
 */
#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/testing/stage.h"
#include "engine/ui/label.h"
#include "scene_lessons/basics/accumulator.h"

// The bench on which each family of the kit can be tried.
struct BehaviourKit : testing::Test {
    Stage stage;

    BehaviourKit() {
        stage.SetScreen({1280, 720});
        const auto load = LoadScene("BehaviourKit");
        EXPECT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Run(0.3f);
    }
    // Looked up anew on each call, because a name such as "Third" is used at two stations.
    static SceneObject* Thing(const char* name) { return FindObject("Stations")->Find(name); }
    static Vec2 Pixel(const char* name) { return Vec2(Camera::Main()->WorldToScreen(Thing(name)->transform->Position())); }
    static Color ColorOf(const char* name) { return Thing(name)->GetBelow<Renderer>()->OwnMaterial()->GetColor(); }
    // A tab is part of the UI, so its pixel comes from its rectangle and not, as in Pixel, from
    // the main camera.
    void Choose(const char* station) {
        stage.Click(Vec2(static_cast<RectTransform*>(FindObject("Tabs")->Child(station)->transform)->WorldRect().Center()));
        stage.Run(0.3f);
    }
    void Click(const char* name, float wait) {
        stage.Click(Pixel(name));
        stage.Run(wait);
    }
};

TEST_F(BehaviourKit, CanBePlayed) {
    const Color dark = ColorOf("Third");
    Click("Head", 0.8f);
    EXPECT_NE(ColorOf("Third"), dark);
    // Held down and not clicked: the amount is read before the release.
    stage.Press(Pixel("Wheel"));
    stage.Run(0.5f);
    EXPECT_GT(Thing("Charge")->Get<Accumulator>()->amount, 0);
    stage.Release();

    Choose("Switches");
    EXPECT_FALSE(Thing("Messages"));
    Click("Change", 0.1f);
    EXPECT_TRUE(Thing("Ball") && !Thing("Box"));
    EXPECT_FALSE(Thing("Shape"));
    Click("Left", 0.1f);
    // The pointer leaves for a corner, so that hovering cannot be what keeps the shape there.
    stage.MovePointer({5, 700});
    stage.Run(0.5f);
    EXPECT_TRUE(Thing("Shape")) << "it stays after a click";

    Choose("Looks");
    const Color brass = ColorOf("Model");
    Click("Bell", 0.1f);
    EXPECT_NE(ColorOf("Model"), brass);

    Choose("Lights");
    Click("Off", 0.6f);
    EXPECT_EQ(Thing("Lamp")->GetBelow<Light>()->intensity, 0);

    Choose("Followers");
    const Vec3 last = Thing("Third")->transform->Position();
    stage.Drag(Pixel("Leader"), Pixel("Leader") + Vec2(150, 0));
    stage.Run(2);
    EXPECT_GT(Thing("Third")->transform->Position().x, last.x + 0.5f);

    Choose("Time");
    stage.Run(1);
    const auto* clock = FindObject("Clock")->Child("Time")->Get<Label>();
    // Just the minutes are compared, as the seconds depend on how long the earlier steps took.
    EXPECT_EQ(clock->Text().substr(0, 3), "01:");
}
