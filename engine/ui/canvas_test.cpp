/*
 * Loads small pages from markup, runs frames on a stage and reads pixels back from the screen, so
 * that layout, painting, cutting and pressing are checked by what can be seen. Each test gets a
 * window and a stage of 400 by 200, so a unit of an overlay's world is a pixel. Further down, a
 * graphic of the test's own counts how often it is built, which shows when CustomGraphic reuses
 * its triangles.
 */
#include "engine/ui/canvas.h"

#include <gtest/gtest.h>

#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/frame_drawing.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/custom_graphic.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

class CanvasTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(OpenWindow("test", {400, 200}));
        // Has to match the window, as clicks and captured pixels use the same coordinates.
        stage.SetScreen({400, 200});
    }
    void TearDown() override {
        ResetWorld();
        CloseWindow();
    }
    // The colour at a point of the screen, as text.
    static std::string Seen(Vec2 at) {
        const Picture picture = CaptureScreen();
        const uint8_t* pixel = picture.At(int(at.x), int(at.y));
        // Keeps the # and six digits, so that opacity plays no part in the comparisons.
        return FormatColor(Color::FromBytes(pixel[0], pixel[1], pixel[2])).substr(0, 7);
    }

    Stage stage;
};

// At scale 2 the 400 by 200 pixels are 200 by 100 units, and the box of 50 by 25 units takes 100
// by 50 pixels. In the right top corner that is x 300 to 400 and y 150 to 200, since y grows
// upwards; x 295 lies just outside.
TEST_F(CanvasTest, TheOverlayCoversTheScreenInItsOwnUnits) {
    SceneObject* page = stage.Load(R"(<object rect="fill"><Canvas/><CanvasScaler scaleFactor="2"/>
        <object name="Box" rect="right-top" size="50 25"><Image color="#FF0000"/></object></object>)");
    stage.Frame();
    EXPECT_EQ(static_cast<RectTransform*>(page->transform)->Size(), Vec2(200, 100));
    EXPECT_EQ(static_cast<RectTransform*>(page->Child("Box")->transform)->WorldRect(), (Rect{{300, 150}, {400, 200}}));
    EXPECT_EQ(CanvasScaleOf(*page->Child("Box")), 2);
    EXPECT_EQ(Seen({305, 155}), "#FF0000");
    EXPECT_EQ(Seen({295, 155}), "#000000");
}

TEST_F(CanvasTest, LettersTakeANewColourAlsoWhenTheyWereMeasuredSince) {
    SceneObject* page = stage.Load(R"(<object rect="fill"><Canvas/><object rect="fill"><Label icon="stop" size="150" align="Center" color="#FF0000"/></object></object>)");
    stage.Frame();
    EXPECT_EQ(Seen({200, 100}), "#FF0000");
    auto* label = page->GetBelow<Label>();
    label->SetColor({0, 1, 0, 1});
    // Measures the text between the new colour and the frame; the letters must still be painted
    // again.
    label->PreferredWidth();
    stage.Frame();
    EXPECT_EQ(Seen({200, 100}), "#00FF00");
}

TEST_F(CanvasTest, CanvasesInTheSceneAreSeenAndPressedThroughTheCamera) {
    stage.Load(R"(<object tag="MainCamera" position="0 0 -10"><Camera clear="Color" background="#000000" fieldOfView="60"/></object>)");
    for (const char* mode : {"World", "Camera"}) {
        SceneObject* page = stage.Load(Concat("<object rect=\"center\" size=\"4 2\"><Canvas mode=\"", mode, R"("/>
            <object name="Box" rect="left-fill" margin="0" size="0 0"><RectTransform anchorMin="0 0" anchorMax="0.5 1"/>
            <Image color="#FF0000"/><Button/></object></object>)"));
        int clicks = 0;
        page->GetBelow<Button>()->onClick.Add(stage.Owner(), [&] { ++clicks; });
        stage.Frame(2);
        // The box covers the left half of a centred canvas, so its edge is at x 200 in both modes.
        EXPECT_EQ(Seen({185, 100}), "#FF0000") << mode;
        EXPECT_EQ(Seen({215, 100}), "#000000") << mode;
        stage.Click({185, 100});
        stage.Click({215, 100});
        EXPECT_EQ(clicks, 1) << mode;

        Camera::Main()->transform->SetPosition({0, 0, -20});
        stage.Frame(2);
        EXPECT_EQ(Seen({20, 100}), mode == std::string("Camera") ? "#FF0000" : "#000000");  // it moves along, or stays
        Camera::Main()->transform->SetPosition({0, 0, -10});
        // Otherwise this page would still be there when the next mode is tried.
        page->DestroyNow();
    }
}

TEST_F(CanvasTest, GroupsFadeAndMasksCutWhatIsBelow) {
    stage.Load(R"(<object rect="fill"><Canvas/><object rect="fill"><Image color="#000000"/></object>
        <object name="Window" rect="left-fill" size="100 0"><Mask/><CanvasGroup alpha="0.5"/>
        <object name="Wide" rect="left-fill" size="300 0"><Image color="#FFFFFF"/></object></object></object>)");
    stage.Frame();
    // White at half opacity over black is 127.5 of 255, rounded to 0x80. The wide object would
    // reach x 300, but the mask ends at 100.
    EXPECT_EQ(Seen({50, 100}), "#808080");
    EXPECT_EQ(Seen({150, 100}), "#000000");
}

TEST_F(CanvasTest, APageThatStandsStillDrawsNoFrame) {
    SceneObject* page = stage.Load(R"(<object rect="fill"><Canvas/><object name="Box" rect="center"><Image/></object></object>)");
    stage.Frame(3);
    const int drawn = DrawnFrames();
    stage.Frame(20);
    EXPECT_EQ(DrawnFrames(), drawn);
    page->Child("Box")->Get<Image>()->SetColor({1, 0, 0, 1});
    stage.Frame(5);
    EXPECT_EQ(DrawnFrames(), drawn + 1);
}

// ---- graphics of one's own ----

class Zigzag : public CustomGraphic {
public:
    int built = 0;

protected:
    void Build(CustomMesh& mesh) override {
        ++built;
        // Counted from the middle of the screen at (200, 100): one arm from x 150 to 200, the
        // other up from y 100 to 140. The pixel (185, 115) lies in the corner between them, 15
        // from both.
        const Vec2 points[] = {{-50, 0}, {0, 0}, {0, 40}};
        mesh.AddRibbon(points, 10, GetColor());
    }
};
REGISTER_COMPONENT(Zigzag, BASE(CustomGraphic));

TEST_F(CanvasTest, ACustomGraphicIsBuiltOnlyWhenItIsDirty) {
    SceneObject* page = stage.Load(R"(<object rect="fill"><Canvas/><object rect="center"><Zigzag color="#FFFF00"/></object></object>)");
    stage.Frame(3);
    auto* zigzag = page->GetBelow<Zigzag>();
    EXPECT_EQ(zigzag->built, 1);
    EXPECT_EQ(Seen({170, 100}), "#FFFF00");
    EXPECT_EQ(Seen({200, 130}), "#FFFF00");
    EXPECT_EQ(Seen({185, 115}), "#000000");
    page->Add<CanvasGroup>()->SetAlpha(0.5f);  // drawn anew, not built
    stage.Frame();
    EXPECT_EQ(zigzag->built, 1);
    zigzag->MarkDirty();
    zigzag->SetColor({0, 1, 0, 1});
    stage.Frame();
    EXPECT_EQ(zigzag->built, 2);
}
