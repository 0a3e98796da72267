/*
 * Checks in a real window that frames are drawn only after a change and that the right colours
 * reach the screen. The texture tests put a drawer with one texture over an empty scene, run
 * frames or capture the window, then compare single pixels or the count of drawn frames. The
 * drawer registers itself when constructed, so it takes part in frames for as long as it lives.
 */
#include "engine/render/frame_drawing.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/platform/window.h"
#include "engine/render/shader.h"
#include "engine/render/texture.h"

struct Corner {
    Vec2 position, uv;
};

static constexpr char kPictureShader[] = R"(
#pragma property texture _MainTex white
#pragma draw blended both-sides any-depth
uniform sampler2D _MainTex;
#ifdef VERTEX
layout(location = 0) in vec2 position;
layout(location = 2) in vec2 uv;
out vec2 at;
void main() { at = uv; gl_Position = vec4(position, 0, 1); }
#else
in vec2 at;
out vec4 color;
void main() { color = texture(_MainTex, at); }
#endif
)";

// Shows one texture in the left half of the window.
class HalfPicture : public OverlayDrawer {
public:
    // Must be set before the first frame or capture, since describing and drawing both follow the
    // pointer.
    std::shared_ptr<Texture> texture;

    // Only the count of changes enters the stamp, so new pixels cause a new frame although the
    // texture object stays the same.
    void Describe(DrawingStamp& stamp) override { stamp.Add(texture->Changes()); }
    void Draw(Int2) override {
        // Clip coordinates: x from -1 to 0 is the left half, which is pixels 0 to 31 of a window
        // 64 wide.
        static constexpr Corner kCorners[] = {{{-1, -1}, {0, 0}}, {{-1, 1}, {0, 1}}, {{0, 1}, {1, 1}}, {{0, -1}, {1, 0}}};
        static constexpr uint32_t kTriangles[] = {0, 1, 2, 0, 2, 3};
        // The mesh also counts as empty once its window is gone, so it is filled again for the
        // next one.
        if (mesh_.IsEmpty()) {
            mesh_.SetVertices(std::span<const Corner>(kCorners));
            mesh_.SetTriangles(kTriangles);
        }
        shader_->Use();
        shader_->Set(shader_->Slot("_MainTex"), 0);
        SetDrawState(shader_->State());
        texture->Use(0);
        mesh_.Draw(0, 6);
    }

private:
    std::shared_ptr<Shader> shader_ = Shader::FromSource("Picture", kPictureShader);
    GpuMesh mesh_{{{0, 2}, {2, 2}}};
};

// Takes colours from 0 to 255, not from 0 to 1; i % 4 picks the channel.
static Picture Filled(Int2 size, Vec4 rgba) {
    Picture picture(size.x, size.y);
    for (size_t i = 0; i < picture.rgba.size(); ++i) picture.rgba[i] = uint8_t(rgba[int(i % 4)]);
    return picture;
}

static Vec4 PixelAt(const Picture& picture, int x, int y) {
    const uint8_t* pixel = picture.At(x, y);
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

class FrameDrawing : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(OpenWindow("test", {64, 32})); }
    // Some tests install a sink that captures their local variables, so it must not outlive the
    // test.
    void TearDown() override {
        ResetWorld();
        SetLogSink({});
        CloseWindow();
    }
};

TEST_F(FrameDrawing, ThePictureStaysWhileNothingChanges) {
    HalfPicture overlay;
    overlay.texture = std::make_shared<Texture>(Filled({4, 4}, {200, 100, 50, 255}));
    RunFrame(0.02f);
    const int drawn = DrawnFrames();
    RunFrame(0.02f);
    RunFrame(0.02f);
    EXPECT_EQ(DrawnFrames(), drawn);

    Picture picture = CaptureScreen();
    EXPECT_EQ(PixelAt(picture, 3, 3), Vec4(200, 100, 50, 255)) << "colours arrive as they are";
    EXPECT_EQ(PixelAt(picture, 40, 3), Vec4(0, 0, 0, 255));

    // The 4x4 texture covers 32x32 pixels, 8 for each texel. Only texels 2 and 3 of each axis are
    // overwritten, so pixel 1 (texel 0) keeps its colour and pixel 30 (texel 3) turns blue.
    overlay.texture->SetPixels(Filled({9, 9}, {0, 0, 255, 255}), {2, 2});  // reaches beyond the texture
    RunFrame(0.02f);
    EXPECT_EQ(DrawnFrames(), drawn + 1);
    picture = CaptureScreen();
    EXPECT_EQ(PixelAt(picture, 1, 1), Vec4(200, 100, 50, 255));
    EXPECT_EQ(PixelAt(picture, 30, 30), Vec4(0, 0, 255, 255)) << "row 0 is the lowest";
}

TEST_F(FrameDrawing, ANewWindowShowsWhatTheOldOneShowed) {
    HalfPicture overlay;
    overlay.texture = std::make_shared<Texture>(Filled({4, 4}, {10, 20, 30, 255}));
    RunFrame(0.02f);
    CloseWindow();
    // A frame without a window draws nothing and must not upset the next one.
    RunFrame(0.02f);
    ASSERT_TRUE(OpenWindow("test", {32, 32}));
    RunFrame(0.02f);
    EXPECT_EQ(PixelAt(CaptureScreen(), 3, 3), Vec4(10, 20, 30, 255));
}

TEST_F(FrameDrawing, TexturesBeyondTheDevicesLimitAreScaledDown) {
    std::string message;
    SetLogSink([&](LogLevel, const std::string& text) { message += text; });
    HalfPicture overlay;
    overlay.texture = std::make_shared<Texture>(Filled({40000, 2}, {0, 255, 0, 255}));
    EXPECT_EQ(PixelAt(CaptureScreen(), 3, 3), Vec4(0, 255, 0, 255));
    EXPECT_EQ(overlay.texture->Size(), Int2(40000, 2));
    EXPECT_NE(message.find("40000x2"), std::string::npos) << message;
}

TEST_F(FrameDrawing, SmoothedEdgesOfClearPicturesHaveNoRim) {
    Picture half = Filled({8, 8}, {0, 0, 0, 0});  // white below, clear and black above
    for (int y = 0; y < 4; ++y) {
        for (int x = 0; x < 8; ++x) std::fill_n(half.At(x, y), 4, uint8_t(255));
    }
    // Both have order 0, and equal orders draw in the order of construction: `overlay` first,
    // `white` on top of it.
    HalfPicture overlay, white;
    overlay.texture = std::make_shared<Texture>(half);
    white.texture = Texture::Plain("grey");
    // Grey is drawn above; below it would be seen through: so draw it first.
    std::swap(overlay.texture, white.texture);
    const Picture picture = CaptureScreen();
    for (int y = 0; y < 32; ++y) EXPECT_GE(PixelAt(picture, 10, y).r, 128) << "row " << y;
}

TEST_F(FrameDrawing, ABrokenShaderSaysWhereAndDrawsAllTheSame) {
    std::vector<std::string> messages;
    SetLogSink([&](LogLevel, const std::string& text) { messages.push_back(text); });
    const auto broken = Shader::FromSource("Broken", "#pragma draw upside-down\nvoid main() {\n  nonsense = 1;\n}\n");
    broken->Use();
    broken->Use();
    ASSERT_EQ(messages.size(), 2u);
    EXPECT_NE(messages[0].find("shaders/Broken.glsl, line 1: can't read"), std::string::npos) << messages[0];
    EXPECT_NE(messages[1].find("shaders/Broken.glsl, line 3: "), std::string::npos) << messages[1];
    EXPECT_TRUE(broken->HasFailed());
}
