/*
 * These tests play sample clips through AudioSource and VideoPlayer objects on a Stage, which runs
 * the frames that move sound and pictures on. The video tests also need a real window, since they
 * read pixels back from a texture or from the screen. Video checks wait for a state with RunUntil
 * instead of counting frames.
 */
#include <gtest/gtest.h>

#include "engine/media/audio_source.h"
#include "engine/media/video_player.h"
#include "engine/platform/window.h"
#include "engine/render/frame_drawing.h"
#include "engine/testing/stage.h"

TEST(AudioSource, PlaysWithTheFramesAndFallsSilentWhenHidden) {
    Stage stage;
    auto* source = stage.Load<AudioSource>(R"(<object><AudioSource clip="samples/tone" playOnStart="true"/></object>)");
    ASSERT_TRUE(source->Clip());
    stage.Run(0.2f);
    EXPECT_NEAR(source->Time(), 0.2f, 0.02f);
    stage.Run(0.4f);
    // After 0.6 seconds in all the short tone has run out by itself.
    EXPECT_FALSE(source->IsPlaying());

    source->SetPitch(0.5f);
    source->Play();
    stage.Run(0.6f);
    // At pitch 0.5 the clip also runs at half speed: 0.6 seconds of frames move it on by 0.3.
    EXPECT_NEAR(source->Time(), 0.3f, 0.02f);
    source->object->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    source->Play();
    EXPECT_FALSE(source->IsPlaying()) << "hidden ones stay silent";
    // Cleared first, so that a sound heard after showing the object again could only be the
    // earlier Play coming back.
    source->playOnStart = false;
    source->object->SetActive(true);
    EXPECT_FALSE(source->IsPlaying());

    source->Play();
    source->SetClip(nullptr);
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(source->Length(), 0);
}

TEST(AudioSource, SharesItsGroupByName) {
    Stage stage;
    auto* one = stage.Load<AudioSource>(R"(<object><AudioSource mixerGroup="Speech"/></object>)");
    auto* copy = one->object->Copy()->Get<AudioSource>();
    EXPECT_EQ(copy->MixerGroup(), AudioMixerGroup::Named("Speech"));
    copy->SetMixerGroupName("");
    // Named gives null for an empty name, so the copy is left with no group.
    EXPECT_FALSE(copy->MixerGroup());
}

class Player : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(OpenWindow("test", {320, 320})); }
    ~Player() override { CloseWindow(); }
    Stage stage;

    VideoPlayer* Load(std::string_view attributes) {
        return stage.Load<VideoPlayer>(Concat(R"(<object><VideoPlayer clip="samples/count" )", attributes, "/></object>"));
    }
};

TEST_F(Player, FillsATextureAndTellsItsEnd) {
    auto* player = Load("");
    player->targetTexture = Texture::MakeTarget({64, 48});
    int prepared = 0, ended = 0;
    player->onPrepared.Add(stage.Owner(), [&] { ++prepared; });
    player->onEnd.Add(stage.Owner(), [&] { ++ended; });
    player->Play();
    ASSERT_TRUE(stage.RunUntil([&] { return ended > 0; }));
    EXPECT_EQ(prepared, 1);
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_GT(*player->targetTexture->Pixels().At(32, 40), 200) << "the last picture is the brightest";

    player->Stop();
    // Stop has to bring the dark first picture back into the texture, which takes some frames to
    // arrive.
    ASSERT_TRUE(stage.RunUntil([&] { return *player->targetTexture->Pixels().At(32, 40) < 20; })) << "rewound";
    player->loop = true;
    player->Play();
    ASSERT_TRUE(stage.RunUntil([&] { return player->Time() > 1.5f; }));
    // Time past 1.5 and then below 0.5 proves that the video went round.
    ASSERT_TRUE(stage.RunUntil([&] { return player->Time() < 0.5f; }));
    // Still 1 from the first run: going round in a loop doesn't count as an end.
    EXPECT_EQ(ended, 1);
    player->object->SetActive(false);
    EXPECT_FALSE(player->IsPlaying());
    player->object->Destroy();
    stage.Frame();
}

TEST_F(Player, CoversACameraWithItsShapeKept) {
    auto* camera = stage.Load<Camera>(R"(<object><Camera clear="Color" background="#0000FF"/></object>)");
    auto* player = Load("");
    player->targetCamera = camera;
    player->Play();
    ASSERT_TRUE(stage.RunUntil([&] { return player->IsPrepared(); }));
    // Held still, so that the colours below differ only by the settings changed between them.
    player->Pause();
    const auto colorAt = [&](int x, int y) {
        // A frame is drawn before each capture, else a setting changed just before wouldn't show
        // yet.
        stage.Frame();
        const Picture screen = CaptureScreen();
        const uint8_t* pixel = screen.At(x, y);
        return Vec3(pixel[0], pixel[1], pixel[2]);
    };
    // 4 : 3 in a square: 40 pixels stay free below and above.
    EXPECT_EQ(colorAt(160, 20), Vec3(0, 0, 255));
    // The picture is 320 wide and 240 high, so y = 60 lies 20 pixels inside its edge.
    EXPECT_GT(colorAt(160, 60).r, 240) << "its white half is below";
    EXPECT_LT(colorAt(160, 260).b, 60);
    player->cameraFit = VideoFit::Outside;
    // Filling the square's height makes the picture about 427 wide; its sides are cut and y = 20
    // is covered now.
    EXPECT_GT(colorAt(160, 20).r, 240);
    player->cameraOpacity = 0.5f;
    // Half of white's 255 over a blue without red gives about 128.
    EXPECT_NEAR(colorAt(160, 20).r, 128, 8);
    player->Stop();
    EXPECT_EQ(colorAt(160, 60), Vec3(0, 0, 255));
}
