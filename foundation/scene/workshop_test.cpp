/*
 * Loads a complete scene, draws it in a real window and judges the captured pixels. It first
 * compares colours at chosen spots, then looks for change caused by time alone, then for the
 * larger change caused by dragging. Each later picture is held against the same first capture.
 */
#include <gtest/gtest.h>

#include "engine/data/scene_library.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/frame_drawing.h"
#include "engine/testing/stage.h"

// Takes x and y as shares of the picture, from 0 up to but not including 1: 0.5 of a width of 320
// is column 160.
static Color At(const Picture& picture, float x, float y) {
    const uint8_t* pixel = picture.At(int(x * float(picture.width)), int(y * float(picture.height)));
    return Color::FromBytes(pixel[0], pixel[1], pixel[2]);
}

// Counts pixels, four bytes apart, whose red differs by more than 40. Both pictures need the same
// size, as the length of the first rules the loop.
static int Difference(const Picture& a, const Picture& b) {
    int count = 0;
    for (size_t i = 0; i < a.rgba.size(); i += 4) count += std::abs(a.rgba[i] - b.rgba[i]) > 40;
    return count;
}

// A whole scene from files: shapes, lights, a shadow, glass, lines, particles, lettering and motion.
TEST(Workshop, ShowsItsThingsAndMoves) {
    Stage stage;
    ASSERT_TRUE(OpenWindow("test", {320, 180}));
    stage.SetScreen({320, 180});
    ReadBuildScenes();
    const auto load = LoadScene("Workshop");
    ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
    // Runs whole frames of 0.1 s, so pass(3) is 0.3 s in three frames.
    const auto pass = [](int tenths) {
        while (tenths--) RunFrame(0.1f);
    };
    pass(3);
    const Picture first = CaptureScreen();

    const Color brass = At(first, 0.36f, 0.5f), teal = At(first, 0.5f, 0.62f), wood = At(first, 0.4f, 0.06f), sky = At(first, 0.05f, 0.5f);
    // Ratios between channels describe a hue without fixing its brightness.
    EXPECT_GT(brass.r, brass.b * 1.7f);
    EXPECT_GT(brass.g, brass.b * 1.3f);
    EXPECT_GT(teal.g, teal.r * 1.7f);
    EXPECT_GT(wood.r, wood.b * 1.4f);
    EXPECT_GT(sky.b, sky.r * 1.4f);
    EXPECT_LT(sky.b, 0.5f);
    const Color card = At(first, 0.645f, 0.8f);
    EXPECT_GT(std::min({card.r, card.g, card.b}), 0.9f) << FormatColor(card);

    pass(8);
    EXPECT_GT(Difference(first, CaptureScreen()), 150) << "the clockwork runs";

    const Vec3 before = Camera::Main()->transform->Position();
    stage.MovePointer({100, 90});
    stage.Drag({100, 90}, {180, 90});
    pass(8);
    EXPECT_GT(Distance(Camera::Main()->transform->Position(), before), 3);
    EXPECT_GT(Difference(first, CaptureScreen()), 5000) << "dragging turns it";
    CloseWindow();
}
