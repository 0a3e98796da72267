/*
 * Loads the DragTable scene and plays it through once with the mouse and once with touch,
 * expecting the same result. One test does everything in a row, so later steps build on where
 * earlier ones left things.
 */
#include <gtest/gtest.h>

#include "engine/data/scene_library.h"
#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "engine/ui/rect_transform.h"

// The scene in which everything that can be done to things is tried.
struct DragTable : testing::TestWithParam<bool> {
    Stage stage;

    DragTable() {
        stage.SetScreen({1280, 720});
        ReadBuildScenes();
        const auto load = LoadScene("DragTable");
        // Loading spreads over frames, so the stage runs until it reports done.
        EXPECT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Run(0.2f);
    }
    static Vec3 Place(const char* name) { return FindObject(name)->transform->Position(); }
    static Vec2 Pixel(Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); }
    static Vec2 Button(const char* name) {
        return Vec2(FindObject("Bar")->Child(name)->transform->Position()) + Vec2(0, 4);
    }
    void Drag(Vec2 from, Vec2 to) {
        stage.Run(0.2f);
        if (!GetParam()) return stage.Drag(from, to);
        // The finger goes in four equal steps, at 25, 50, 75 and 100 percent of the way, so the
        // drag is seen as motion and not as one jump.
        const int finger = stage.StartTouch(from);
        for (int i = 1; i <= 4; ++i) stage.MoveTouch(finger, from + (to - from) * (float(i) / 4));
        stage.EndTouch(finger);
    }
};

TEST_P(DragTable, CanBePlayed) {
    Drag(Pixel(Place("Bead")), Pixel(Place("Bead") + Vec3(0.4f, 0, 0)));
    EXPECT_NEAR(Place("Bead").x, -1.6f, 0.02f);
    Drag(Pixel(Place("Disc")), Pixel(Place("Disc") + Vec3(3, 0, -0.2f)));
    EXPECT_NEAR(Place("Disc").x, 0.62f, 0.02f);
    EXPECT_NEAR(Place("Disc").y, 0.13f, 0.001f);

    Drag(Pixel(Place("SquarePiece")), Pixel(Place("SquarePlace")));
    stage.Run(0.2f);
    // The square piece already sits there, and the round one must end at its home.
    Drag(Pixel(Place("RoundPiece")), Pixel(Place("SquarePlace") + Vec3(0, 0, 0.28f)));
    stage.Run(1);
    EXPECT_TRUE(Near(Place("SquarePiece"), Place("SquarePlace") + Vec3(0, 0.26f, 0)));
    EXPECT_TRUE(Near(Place("RoundPiece"), Vec3(2.5f, 0.2f, -1.3f))) << "it doesn't belong there";

    stage.Click(Button("Cube"));
    stage.Frame(3);
    // Dragged out of the bar, the ball appears as a shape in the scene and its button goes
    // inactive.
    Drag(Button("Ball"), Pixel(Place("Pedestals") + Vec3(-1.5f, 0.3f, 0)));
    stage.Frame(3);
    EXPECT_TRUE(FindObject("BallShape"));
    EXPECT_FALSE(FindObject("Bar")->Child("Ball")->IsActive());
}

// Bool yields false for the mouse and true for touch.
INSTANTIATE_TEST_SUITE_P(MouseAndTouch, DragTable, testing::Bool());
