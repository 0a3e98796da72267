/*
 * Checks the texture components by the pictures, offsets and colours they leave on a material. The
 * instruction cases run Execute directly on a material of known values and compare the outcome as
 * text. The others share a fixture whose four textures are named by digits, so a sequence of
 * pictures can be collected and compared as a string. Stepping is done by hand where exact frames
 * matter and by running the stage where components keep their own time.
 */
#include <gtest/gtest.h>

#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"
#include "scene_lessons/kit/looks/texture_effects.h"
#include "scene_lessons/kit/looks/texture_frames.h"
#include "scene_lessons/kit/looks/texture_offsets.h"

using Instruction = TextureParameter::Instruction;

TEST(TextureParameter, CarriesOutWhatIsWritten) {
    struct Case {
        Instruction instruction;
        const char *input1, *input2, *input3, *input4, *input5;
        bool understood;
        const char* result;  // offset and colour; before: 0.9 -0.9 and 0.5 0.25 1 0.9
    };
    // Worked from the starting values: 0.9 + 0.3 = 1.2 wraps to 0.2, both for offset and opacity.
    // " XY " is trimmed and lowered, "0,05" is read as 0.05, and -0.9 - 0.3 = -1.2 wraps to -0.2.
    // An unknown axis such as "up" counts as understood but changes nothing, while "much" is no
    // number and gives false.
    const Case cases[] = {
        {Instruction::Panner, "x", "_MainTex", "0.3", "", "", true, "0.2 -0.9 | 0.5 0.25 1 0.9"},
        {Instruction::Panner, " XY ", "_MainTex", "0,05", "-0.3", "", true, "0.95 -0.2 | 0.5 0.25 1 0.9"},
        {Instruction::Panner, "up", "_MainTex", "1", "", "", true, "0.9 -0.9 | 0.5 0.25 1 0.9"},
        {Instruction::Panner, "x", "_MainTex", "much", "", "", false, "0.9 -0.9 | 0.5 0.25 1 0.9"},
        {Instruction::SetAlpha, "add", "_Color", "0.3", "", "", true, "0.9 -0.9 | 0.5 0.25 1 0.2"},
        {Instruction::SetAlpha, "subtract", "_Color", "1", "", "", true, "0.9 -0.9 | 0.5 0.25 1 -0.1"},
        {Instruction::SetAlpha, "divide", "_Color", "0", "", "", true, "0.9 -0.9 | 0.5 0.25 1 0.9"},
        {Instruction::SetColor, "multiply", "_Color", "2", "2", "0", true, "0.9 -0.9 | 1 0.5 0 0.9"},
        {Instruction::SetColor, "setto", "_Color", "0", "1", "0.5", true, "0.9 -0.9 | 0 1 0.5 0.9"},
        {Instruction::SetTexture, "3", "_MainTex", "", "", "", false, "0.9 -0.9 | 0.5 0.25 1 0.9"},
    };
    for (const Case& each : cases) {
        Stage stage;
        Material material("Diffuse");
        material.SetTextureOffset("_MainTex", {0.9f, -0.9f});
        material.SetColor({0.5f, 0.25f, 1, 0.9f});
        // The texture list is empty, so slot 3 in the last case doesn't exist.
        const TextureParameter parameter{each.instruction, each.input1, each.input2, each.input3, each.input4, each.input5, {}};
        EXPECT_EQ(parameter.Execute(material), each.understood) << each.input1;
        // Rounding to thousandths keeps float errors out of the compared text.
        const auto text = [](float value) { return FormatNumber(std::round(value * 1000) / 1000); };
        const Color color = material.GetColor();
        const Vec2 offset = material.GetTextureOffset();
        EXPECT_EQ(Concat(text(offset.x), " ", text(offset.y), " | ", text(color.r), " ", text(color.g), " ", text(color.b), " ", text(color.a)),
                  each.result)
            << each.input1;
        stage.Logged("TextureParameter");
    }
}

class Pictures : public testing::Test {
protected:
    Pictures() {
        for (const char* name : {"0", "1", "2", "3"}) {
            textures.push_back(std::make_shared<Texture>());
            textures.back()->name = name;
        }
    }
    // A new material for each screen, so one case can't show the pictures of another.
    SceneObject* Screen() {
        SceneObject* screen = SceneObject::Create("Screen");
        screen->Add<MeshRenderer>()->SetMaterial(std::make_shared<Material>("Diffuse"));
        return screen;
    }
    static std::string Shown(const SceneObject* screen) {
        const auto texture = screen->Get<Renderer>()->SharedMaterial()->GetTexture();
        // A dash stands for no texture, which keeps one character for each reading.
        return texture ? texture->name : "-";
    }

    Stage stage;
    std::vector<std::shared_ptr<Texture>> textures;
};

TEST_F(Pictures, FlipForwardsAndBackwards) {
    struct Case {
        bool pingPong, repeat;
        const char* shown;
    };
    // Four pictures make a round of 4, or of 8 with ping-pong. Without repeat the last picture of
    // the round stays: 3 going forwards only, 0 after coming back.
    for (const Case& each : {Case{false, true, "0123012301"}, {false, false, "0123333333"}, {true, true, "0123321001"}, {true, false, "0123321000"}}) {
        SceneObject* screen = Screen();
        auto* book = screen->Add<TextureSwitcher>();
        book->textures = textures;
        book->pingPong = each.pingPong;
        book->repeat = each.repeat;
        // Stops OnUpdate from stepping, so only the calls below choose the frame.
        book->playing = false;
        std::string shown;
        // Half a frame in, so that rounding can't tip the time into the neighbouring frame: 3.5 /
        // 12 s at 12 frames per second is frame 3.
        for (int frame = 0; frame < 10; ++frame) book->Step((float(frame) + 0.5f) / 12), shown += Shown(screen);
        EXPECT_EQ(shown, each.shown);
    }
}

TEST_F(Pictures, StayAsLongAsEachSays) {
    struct Case {
        bool relative, loop;
        const char* shown;  // every half second from 0.25 s on
    };
    // The relative steps end at 1, 3 and 4 s, the absolute ones at 1, 2 and 4 s. In the looping
    // case the reading at 4.25 s falls at 0.25 s of the next round, so it shows 0 again.
    for (const Case& each : {Case{true, true, "0011112200"}, {true, false, "0011112222"}, {false, false, "0011222222"}}) {
        SceneObject* screen = Screen();
        auto* film = screen->Add<TextureAnimation>();
        film->relativeTime = each.relative;
        film->loop = each.loop;
        film->steps = {{textures[0], 1}, {textures[1], 2}, {textures[2], each.relative ? 1.f : 4.f}};
        // Gives OnStart a frame to work out the total time before Play begins.
        stage.Frame();
        screen->SendMessage("Play");
        stage.Run(0.25f);
        std::string shown = Shown(screen);
        for (int i = 1; i < 10; ++i) stage.Run(0.5f), shown += Shown(screen);
        EXPECT_EQ(shown, each.shown);
    }
}

TEST_F(Pictures, PulseBetweenTheirLimits) {
    SceneObject* screen = Screen();
    auto* pulse = screen->Add<AnimateMaterial>();
    pulse->lowerLimit = 51;
    pulse->upperLimit = 204;
    // Each starts at the far end of the range, so the first reading replaces both.
    float low = 1, high = 0;
    // Lets the opacity get from the material's own value into the span before anything is
    // measured.
    stage.Run(2);
    for (int frame = 0; frame < 180; ++frame) {
        stage.Frame();
        const float alpha = screen->Get<Renderer>()->SharedMaterial()->GetColor().a;
        low = std::min(low, alpha);
        high = std::max(high, alpha);
    }
    // The limits as fractions: 51 / 255 = 0.2 and 204 / 255 = 0.8. Both are reached because the
    // pulse lands on a limit before it turns.
    EXPECT_NEAR(low, 0.2f, 1e-4f);
    EXPECT_NEAR(high, 0.8f, 1e-4f);
}
