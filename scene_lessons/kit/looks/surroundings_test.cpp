/*
 * Plays short scenes on a simulated stage and compares what is left on the camera or label. The
 * cases cover easing the background, leaving a transition before and after its buffer time,
 * placing a viewport in fractions and pixels, and fading a label's opacity. Components are mostly
 * driven as content drives them, through messages, held keys and fields written in markup.
 */
#include "scene_lessons/kit/looks/surroundings.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/kit/looks/color_set.h"
#include "scene_lessons/kit/looks/viewport.h"

TEST(Surroundings, TheBackgroundEasesIntoAnotherColour) {
    Stage stage;
    auto* camera = stage.Load<Camera>("<object tag='MainCamera'><Camera background='#000000'/><BGColorManager/></object>");
    stage.Frame();
    camera->object->SendMessage("SetNewColor", Color{});
    stage.Frame();
    // The background starts black and gains 2% of the remaining way: first 0.02, then 0.02 + 0.98
    // * 0.02 = 0.0396.
    EXPECT_NEAR(camera->background.r, 0.02f, 1e-5f);
    stage.Frame();
    EXPECT_NEAR(camera->background.r, 0.0396f, 1e-5f);
    stage.Run(15);
    const Color last = camera->background;
    EXPECT_NEAR(last.r, 1, 1e-4f);
    stage.Run(1);
    EXPECT_EQ(camera->background, last);  // and rests
}

// Seen through the background that the transition sets.
TEST(Surroundings, WhoLeavesSoonWasNeverInside) {
    Stage stage;
    auto* ambient = stage.Load<AmbientTransition>("<object><AmbientTransition cam='.'/><SetCameraBackgroundColor/></object>");
    // The flag is private, so CheckState has to copy it into the colour influence before it can be
    // read.
    const auto isInside = [&] {
        ambient->CheckState();
        return ambient->cam->colorInfluence == 1;
    };
    ambient->Enter();
    // Shorter than the default buffer of 0.2 s. The 0.3 s after Exit would let a wait that had not
    // been stopped finish and show itself.
    stage.Run(0.1f);
    ambient->Exit();
    stage.Run(0.3f);
    EXPECT_FALSE(isInside());
    ambient->Enter();
    stage.Run(0.3f);
    EXPECT_TRUE(isInside());
    ambient->Exit();
    EXPECT_FALSE(isInside());

    stage.HoldKey(Key::LeftShift);
    stage.HoldKey(Key::E);
    stage.Run(0.3f);
    EXPECT_TRUE(isInside());
}

TEST(Surroundings, AViewportStaysOnTheScreen) {
    struct Case {
        const char* fields;
        Rect viewport;
    };
    // The position is the centre of the viewport, which is then pushed back onto the screen. In
    // the fourth case 400 of 1000 pixels are 0.4 wide around 0.3, so x runs from 0.1 to 0.5; 200
    // of 800 are 0.25 high around 0.25, so y runs from 0.125 to 0.375. Without a size the viewport
    // fills the screen.
    const Case cases[] = {
        {"viewPortSize='0.5' viewportPosition='0.5'", {{0.25f, 0.25f}, {0.75f, 0.75f}}},
        {"viewPortSize='0.5' viewportPosition='0'", {{0.5f, 0.5f}, {1, 1}}},
        {"viewPortSize='0.5' viewportPosition='0' refH='left' refV='bottom'", {{0, 0}, {0.5f, 0.5f}}},
        {"viewPortSize='400 200' viewportPosition='300 200' refH='left' refV='bottom'", {{0.1f, 0.125f}, {0.5f, 0.375f}}},
        {"viewportPosition='0.5'", {{0, 0}, {1, 1}}},
    };
    for (const Case& each : cases) {
        Stage stage;
        stage.SetScreen({1000, 800});
        auto* camera = stage.Load<Camera>(Concat("<object><Camera/><CustomViewport ", each.fields, "/></object>"));
        stage.Frame();
        EXPECT_TRUE(Near(camera->viewport.min, each.viewport.min)) << each.fields;
        EXPECT_TRUE(Near(camera->viewport.max, each.viewport.max)) << each.fields;
    }
}

TEST(Surroundings, LettersFadeFromTheirOwnBounds) {
    Stage stage;
    SceneObject* object = stage.Load("<object rect='center'><Label text='Here' color='#FF000080'/><TextFadeToAlpha maxAlpha='0.5'/></object>");
    auto* label = object->Get<Graphic>();
    object->SendMessage("FadeIn");
    // Read before any frame has passed: the message itself sets the low starting opacity.
    EXPECT_NEAR(label->GetColor().a, 0.01f, 1e-4f);
    stage.Frame(100);
    // The fade ends at maxAlpha, not at the label's own 0x80, which is about 0.502.
    EXPECT_EQ(label->GetColor(), (Color{1, 0, 0, 0.5f}));
    object->SendMessage("FadeIn");
    stage.Frame(10);
    object->SendMessage("FadeOut");  // ends the other one
    stage.Frame(100);
    EXPECT_EQ(label->GetColor().a, 0);
}
