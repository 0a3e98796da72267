/*
 * Checks which colour a fade shows at chosen moments, when it tells its end, and where it rests
 * after a reset or a new enabling. The fades run from black to white on a material that starts out
 * red, so the red channel tells the progress, and pure red means that the fade has touched nothing
 * yet.
 */
#include "scene_lessons/basics/color_fade.h"

#include <gtest/gtest.h>

#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"

// Counts the messages, so that a missing end and a repeated one both show.
struct FadeEar : Component {
    int ends = 0;
    void ColorFadeEnd() { ++ends; }
};
REGISTER_COMPONENT(FadeEar, METHOD(ColorFadeEnd));

class Fades : public testing::Test {
protected:
    ColorFade* Make(const std::string& fields) {
        // Loaded inactive, so that the material and its red are in place before the fade is first
        // enabled.
        auto* fade = stage.Load<ColorFade>("<object active='false'><MeshRenderer/><FadeEar/><ColorFade fromColor='#000000' toColor='#FFFFFF' " +
                                           fields + "/></object>");
        fade->Get<MeshRenderer>()->SetMaterial(std::make_shared<Material>("Diffuse"));
        fade->Get<MeshRenderer>()->OwnMaterial()->SetColor({1, 0, 0, 1});
        fade->object->SetActive(true);
        // Lets OnStart run; only after it does a new enabling reset the fade.
        stage.Frame();
        return fade;
    }
    static Color Shown(const ColorFade* fade) { return fade->Get<Renderer>()->SharedMaterial()->GetColor(); }

    Stage stage;
};

TEST_F(Fades, WaitThenChangeThenTell) {
    struct Case {
        const char* fields;
        float at, red;  // shown after so many seconds
        int ends;
    };
    // With a wait of 0.5, 0.75 s is half-way through the remaining half second, hence 0.5. A wait
    // as long as the timeout jumps to white at the end; a longer one, like a timeout of 0, ends
    // while still black.
    const Case cases[] = {
        {"timeout='1'", 0.5f, 0.5f, 0},
        {"timeout='1' waitTime='0.5'", 0.45f, 0, 0},
        {"timeout='1' waitTime='0.5'", 0.75f, 0.5f, 0},
        {"timeout='1'", 1.1f, 1, 1},
        {"timeout='1' waitTime='1'", 1.1f, 1, 1},
        {"timeout='1' waitTime='3'", 1.1f, 0, 1},
        {"timeout='0'", 0.1f, 0, 1},
    };
    for (const Case& each : cases) {
        ColorFade* fade = Make(each.fields);
        // Without autoPlay, neither enabling nor starting changes the colour.
        EXPECT_EQ(Shown(fade), (Color{1, 0, 0, 1}));
        fade->object->SendMessage("Play");
        stage.Run(each.at);
        EXPECT_NEAR(Shown(fade).r, each.red, 0.04f) << each.fields << " at " << each.at;
        EXPECT_EQ(fade->Get<FadeEar>()->ends, each.ends) << each.fields;
    }
}

TEST_F(Fades, LinksAndLocks) {
    ColorFade *first = Make("timeout='1'"), *second = Make("timeout='1'");
    first->links = {second, nullptr};
    second->links = {first};  // must not run for ever
    first->Lock();
    first->Play();
    // A locked fade returns before it reaches its links, so the second one stays idle, too.
    EXPECT_FALSE(second->IsPlaying());
    // Lifts the lock as well, which lets the next Play through.
    first->Reset();
    first->Play();
    EXPECT_TRUE(first->IsPlaying() && second->IsPlaying());
    second->Stop();
    stage.Run(1.2f);
    EXPECT_EQ(Shown(first).r, 1);
    // Play had set it to black, and a stopped fade neither blends on nor tells its end.
    EXPECT_EQ(Shown(second).r, 0);
    EXPECT_EQ(second->Get<FadeEar>()->ends, 0);
}

TEST_F(Fades, RestWhenSwitchedOnAgain) {
    struct Case {
        const char* fields;
        float red;
        bool plays;
    };
    // A reset goes to black or, if inverted, to white. Without one the run carries on from
    // half-way, and with autoPlay the reset starts a new run from black.
    for (const Case& each : {Case{"", 0, false}, {"inverted='true'", 1, false}, {"resetOnEnable='false'", 0.5f, true}, {"autoPlay='true'", 0, true}}) {
        ColorFade* fade = Make(std::string("timeout='1' ") + each.fields);
        fade->Play();
        stage.Run(0.5f);
        fade->object->SetActive(false);
        fade->object->SetActive(true);
        EXPECT_NEAR(Shown(fade).r, each.red, 0.04f) << each.fields;
        EXPECT_EQ(fade->IsPlaying(), each.plays) << each.fields;
    }
}
