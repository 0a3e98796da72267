/*
 * Checks what images look like by capturing a 200 by 200 window and reducing chosen pixels to one
 * letter each. Put loads an Image under a page with a canvas and runs a frame; Seen then reads the
 * screen, and its string is compared with the expected one. Framed makes a tiny sprite with two
 * colours, so that stretching, aspect and borders can be told apart.
 */
#include "engine/ui/image.h"

#include <gtest/gtest.h>

#include "engine/platform/window.h"
#include "engine/render/frame_drawing.h"
#include "engine/render/texture.h"
#include "engine/testing/stage.h"

class ImageTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(OpenWindow("test", {200, 200}));
        stage.SetScreen({200, 200});
        page = stage.Load(R"(<object rect="fill"><Canvas/></object>)");
    }
    void TearDown() override {
        ResetWorld();
        CloseWindow();
    }
    // The tests choose their points on the footing that the image covers 50 to 150 on both axes.
    Image* Put(std::string_view settings) {
        SceneObject* object = stage.Load(Concat("<object rect=\"center\" size=\"100 100\"><Image ", settings, "/></object>"));
        object->SetParent(page);
        stage.Frame();
        return object->Get<Image>();
    }
    // Each named point of the screen: a letter for its colour, "." for black.
    static std::string Seen(std::initializer_list<Vec2> points) {
        const Picture picture = CaptureScreen();
        std::string seen;
        for (const Vec2 at : points) {
            const uint8_t* pixel = picture.At(int(at.x), int(at.y));
            // Red counts 1, green 2 and blue 4, and the sum picks the letter: red with green is 3,
            // "y", and all three are 7, "w".
            const int bits = (pixel[0] > 127) | (pixel[1] > 127) << 1 | (pixel[2] > 127) << 2;
            seen += ".rgybmcw"[bits];
        }
        return seen;
    }
    // Red, with a frame of green that is one pixel wide.
    static std::shared_ptr<Sprite> Framed() {
        Picture picture(4, 2);
        for (int y = 0; y < 2; ++y) {
            for (int x = 0; x < 4; ++x) {
                uint8_t* pixel = picture.At(x, y);
                // Columns 0 and 3 become green, 1 and 2 red, in both rows: the green is at the
                // left and right only.
                pixel[x == 0 || x == 3 ? 1 : 0] = pixel[3] = 255;
            }
        }
        auto sprite = std::make_shared<Sprite>();
        sprite->texture = std::make_shared<Texture>(picture);
        return sprite;
    }

    Stage stage;
    SceneObject* page;
};

TEST_F(ImageTest, PicturesFillPartByPart) {
    struct Case {
        const char* settings;
        const char* seen;  // lower left, upper left, upper right, lower right
    };
    for (const Case& c : std::initializer_list<Case>{{"fillMethod=\"Horizontal\" fillAmount=\"0.5\"", "ww.."},
                                                     {"fillMethod=\"Horizontal\" fillAmount=\"0.5\" fillFromEnd=\"true\"", "..ww"},
                                                     {"fillMethod=\"Vertical\" fillAmount=\"0.5\"", "w..w"},
                                                     {"fillMethod=\"Radial\" fillAmount=\"0.25\"", "..w."},
                                                     {"fillMethod=\"Radial\" fillAmount=\"0.75\"", "w.ww"},
                                                     {"fillMethod=\"Radial\" fillAmount=\"0\"", "...."},
                                                     {"fillMethod=\"Radial\" fillAmount=\"1\"", "wwww"}}) {
        Image* image = Put(c.settings);
        EXPECT_EQ(Seen({{70, 70}, {70, 130}, {130, 130}, {130, 70}}), c.seen) << c.settings;
        // Without this the next case would be seen on top of this one.
        image->object->DestroyNow();
    }
}

TEST_F(ImageTest, SpritesKeepTheirAspectOrTheirBorders) {
    Image* image = Put("");
    image->SetSprite(Framed());
    stage.Frame();
    // Stretched to 100, each of the four columns is 25 wide, so 55 and 145 are green.
    EXPECT_EQ(Seen({{55, 55}, {55, 100}, {100, 100}, {145, 145}}), "ggrg");
    image->preserveAspect = true;
    image->OnFieldsChanged();
    // Four by two pixels fit as 100 by 50, from 75 to 125 in height, which leaves 55 and 145
    // black.
    EXPECT_EQ(Seen({{55, 55}, {55, 100}, {100, 100}, {100, 145}}), ".gr.");

    auto sliced = Framed();
    sliced->border = {1, 0, 1, 0};
    image->preserveAspect = false;
    image->SetSprite(sliced);
    stage.Frame();
    // The borders now stay narrow instead of growing to 25, so 55 is red already.
    EXPECT_EQ(Seen({{50, 100}, {55, 100}, {145, 100}, {149, 100}}), "grrg");
}

TEST_F(ImageTest, ShapesHaveRoundCornersAndOutlines) {
    Put(R"(color="#0000FF" radius="50" outline="10" outlineColor="#FF0000")");
    // The shape is a circle: 55, 55 is about 64 from the centre and outside, 53 is 47 away and in
    // the outline, 70 is 30 away and inside.
    EXPECT_EQ(Seen({{55, 55}, {53, 100}, {70, 100}, {100, 100}, {100, 147}}), ".rbbr");
}

TEST_F(ImageTest, ColoursFadeInRealTimeAndKeepWhatIsLeftOut) {
    Image* image = Put("color=\"#FF000080\"");
    TheClock().timeScale = 0;
    image->FadeTo({0, 0, 1, 1}, 0.2f, Graphic::Fade::Color);
    stage.Run(0.1f);
    EXPECT_GT(image->GetColor().b, 0.3f);
    stage.Run(0.15f);
    // After 0.25 seconds the fade of 0.2 is over; the alpha of 80 stays, though the target had 1.
    EXPECT_EQ(FormatColor(image->GetColor()), "#0000FF80");
    image->FadeTo({1, 1, 1, 0}, 0, Graphic::Fade::Opacity);
    EXPECT_EQ(FormatColor(image->GetColor()), "#0000FF00");
    image->FadeTo({0, 0, 1, 1}, 0.2f);
    stage.Frame();
    image->object->SetActive(false);  // in the middle of it
    image->object->SetActive(true);
    // Switching the object off ends the fade at its target, not at the colour in between.
    EXPECT_EQ(FormatColor(image->GetColor()), "#0000FFFF");
    TheClock().timeScale = 1;
}
