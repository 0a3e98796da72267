/*
 * Runs the picture, sound and video elements on a simulated page, each read from the same kind of
 * tag text that lessons use. The fixtures first write small files into the package's folder, then
 * the helpers read a tag and run frames until its media has loaded, since it isn't there right
 * after reading. From then on the tests press, drag and wait through the page's stage and compare
 * the state of the components. The numbers they expect rest on the stage's screen of 1920 by 1080
 * and on the sizes and lengths of the files written here.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/media/sound_output.h"
#include "engine/platform/files.h"
#include "engine/platform/picture.h"
#include "lesson_player/elements/audio.h"
#include "lesson_player/elements/image.h"
#include "lesson_player/elements/image_viewer.h"
#include "lesson_player/elements/lesson_page.h"
#include "lesson_player/elements/picture_height.h"
#include "lesson_player/elements/video.h"

// ---- pictures ----

class LessonImage : public testing::Test {
protected:
    // A square picture has a ratio of 1, so its expected width equals its height in the tests
    // below.
    LessonImage() { AddPicture("square", {40, 40}); }
    void AddPicture(const std::string& name, Int2 size) {
        WriteBytes(page.package.GetFilesFolder() + "Images/" + name + ".png", EncodePng(Picture(size.x, size.y)));
    }
    // The picture must have its sprite before the click, so frames run until it has come. The
    // viewer is looked for under the page's root, not under the picture, and the result is null if
    // none has opened.
    QelMCImageViewerHandler* Open(const std::string& keys) {
        auto* image = page.Read<QelMCImage>("[Image | src = square | " + keys + "]");
        page.stage.RunUntil([&] { return image->image->GetSprite() != nullptr; });
        image->popupButton->Click();
        page.stage.Frame(3);
        return page.root->GetBelow<QelMCImageViewerHandler>();
    }
    LessonPage page;
};

TEST_F(LessonImage, HeightsStayWithinTheirBounds) {
    // Pixels are held between 100 and 600, and a value that isn't a whole number falls back to
    // 450. A share of the screen wins over pixels and is held between a tenth and eight tenths of
    // 1080: 0.9 would be 972 but ends at 864, and 0.05 would be 54 but ends at 108. A share that
    // can't be read gives 324, three tenths.
    const std::pair<const char*, int> cases[] = {{"", 450},
                                                 {"height-px = 50", 100},
                                                 {"height-px = 900", 600},
                                                 {"height-px = 200.5", 450},
                                                 {"height-px = 200 | height-perc = 0.9", 864},
                                                 {"height-perc = 0.05", 108},
                                                 {"height-perc = tall", 324}};
    for (const auto& [keys, height] : cases) {
        auto* image = page.Read<QelMCImage>(std::string("[Image | src = square | ") + keys + "]");
        EXPECT_EQ(image->sizeH, height) << keys;
        EXPECT_EQ(image->layout->preferredHeight, float(height)) << keys;
        // The shown box is compared too, since the right wish in the layout element doesn't prove
        // that the layout followed it.
        EXPECT_NEAR(image->image->Box().Width(), float(height), 1) << keys;
    }
}

TEST_F(LessonImage, AWideOneLeavesNoRoomAboveAndBelow) {
    // The ratio is 8. In a panel 800 wide the whole picture can only be 800 / 8 = 100 high, so the
    // usual 450 would leave empty bands. The cropped one keeps 450 and becomes 450 * 8 = 3600
    // wide.
    AddPicture("wide", {400, 50});
    SceneObject* panel = page.Read("[Image | src = wide]\n[Image | src = wide | fit = crop]");
    panel->Get<RectTransform>()->SetWidth(800);
    // The new width reaches the pictures only when the layout has run again.
    page.stage.Frame(2);
    const auto images = panel->GetAllBelow<QelMCImage>();
    EXPECT_EQ(images[0]->Get<RectTransform>()->Height(), 100);
    EXPECT_EQ(images[1]->Get<RectTransform>()->Height(), 450);
    EXPECT_EQ(images[1]->image->Box().Size(), Vec2(3600, 450));
}

TEST_F(LessonImage, OnlyPicturesOfThePackageAreShown) {
    // This file really exists beside the Images folder, so the case "../secret" fails because of
    // its path and not because nothing is there.
    WriteBytes(page.package.GetFilesFolder() + "secret.png", EncodePng(Picture(4, 4)));
    WriteText(page.package.GetFilesFolder() + "Images/broken.png", "no picture");
    const std::pair<const char*, bool> cases[] = {{"square", true}, {"absent", false}, {"../secret", false}, {"/etc/passwd", false}};
    for (const auto& [name, isSeen] : cases) {
        const auto* image = page.Read<QelMCImage>(std::string("[Image | src = ") + name + "]");
        EXPECT_EQ(image->object->IsActive(), isSeen) << name;
    }
    page.Read("[Image]");
    EXPECT_TRUE(page.stage.Logged("No src property for Image, must specify image source."));

    const auto* broken = page.Read<QelMCImage>("[Image | src = broken]");
    // A file that exists but holds no picture still ends with a sprite, unlike an absent one,
    // whose object is hidden. Only its popup button goes away.
    EXPECT_TRUE(page.stage.RunUntil([&] { return broken->image->GetSprite() != nullptr; })) << "a sign in its place";
    EXPECT_TRUE(page.stage.Logged("the picture can't be read"));
    EXPECT_FALSE(broken->popupButton->object->IsActive());
}

TEST_F(LessonImage, TheViewerZoomsWithinItsBounds) {
    // An empty popup key still opens the viewer, with a range of 1 to 4. A largest zoom of 10 is
    // cut to 6, and one of 0.5 is raised to the smallest scale, 1. Cropping starts from a larger
    // picture, so its range lies lower.
    const struct {
        const char* keys;
        float min, max;
    } cases[] = {{"popup =", 1, 4},
                 {"popup = inside | max-zoom-perc = 10", 1, 6},
                 {"popup = inside | max-zoom-perc = 0.5", 1, 1},
                 {"popup = inside | min-zoom-perc = 0.4", 0.4f, 4},
                 {"popup = crop", 0.51f, 3}};
    for (const auto& c : cases) {
        auto* viewer = Open(c.keys);
        ASSERT_TRUE(viewer) << c.keys;
        EXPECT_NEAR(viewer->minScale, c.min, 0.01f) << c.keys;
        EXPECT_EQ(viewer->maxScale, c.max) << c.keys;
        // With both bounds at 1 the range is empty, and a slider position worked out by dividing
        // by it would not be finite.
        EXPECT_TRUE(std::isfinite(viewer->myZoomSlider->Value())) << c.keys;
        viewer->myZoomSlider->SetValue(0.5f);
        // The slider runs from 0 to 1 over the range, so its middle is the mean of the bounds: 2.5
        // for 1 to 4.
        EXPECT_NEAR(viewer->myImage->transform->LocalScale().x, (viewer->minScale + viewer->maxScale) / 2, 1e-4f);
        // The viewer has to be gone before the next round, or Open could find the old one.
        page.stage.PressKey(Key::Escape);
        page.stage.Frame(2);
        EXPECT_FALSE(page.root->GetBelow<QelMCImageViewerHandler>());
    }
    EXPECT_FALSE(page.Read<QelMCImage>("[Image | src = square | popup = none]")->popupButton->object->IsActive());
}

TEST_F(LessonImage, FingersThatMoveApartAndTheWheelZoomIn) {
    auto* viewer = Open("popup = inside");
    page.stage.Wheel({900, 500}, 5);
    // A wheel movement of 5 ends at 1.1, not at 1.5: the size of the movement doesn't multiply the
    // step of 0.1.
    EXPECT_NEAR(viewer->currScale, 1.1f, 1e-4f);

    // The fingers start 200 apart and end 600 apart, in ten steps of 40. The way back takes the
    // same steps, so the scale has to fall again as they close.
    const int left = page.stage.StartTouch({800, 500}), right = page.stage.StartTouch({1000, 500});
    const float before = viewer->currScale;
    for (int i = 1; i <= 10; ++i) page.stage.MoveTouch(right, {1000 + 40.f * float(i), 500});
    const float apart = viewer->currScale;
    EXPECT_GT(apart, before + 0.3f);
    for (int i = 9; i >= 0; --i) page.stage.MoveTouch(right, {1000 + 40.f * float(i), 500});
    EXPECT_LT(viewer->currScale, apart - 0.3f);
    page.stage.EndTouch(left);
    page.stage.EndTouch(right);
    page.stage.Frame();
    // Once both fingers are lifted, the scroll view must be able to move the picture again.
    EXPECT_TRUE(viewer->myScrollRect->IsEnabled());
}

// ---- sounds ----

class LessonAudio : public testing::Test {
protected:
    // Builds a wave file in memory: one channel of 16 bits at 8000 samples a second, 16000 samples
    // and so two seconds long. The times expected in the tests below depend on that length.
    LessonAudio() {
        UseSoundCard(false);
        std::string wave = "RIFF----WAVEfmt ";
        // Puts the lowest byte first, as wave files store their numbers: 8000 in four bytes
        // becomes 40 1F 00 00.
        const auto add = [&](unsigned value, int bytes) {
            while (bytes-- > 0) wave += char(value), value >>= 8;
        };
        const int frames = 8000 * 2;
        add(16, 4), add(1, 2), add(1, 2), add(8000, 4), add(16000, 4), add(2, 2), add(16, 2);
        wave += "data";
        add(frames * 2, 4);
        for (int i = 0; i < frames; ++i) add(unsigned(3000 * std::sin(float(i) / 5)), 2);
        WriteText(page.package.GetFilesFolder() + "Audios/voice.wav", wave);
    }
    // The clip arrives some frames after the tag is read. One more frame lets the player show what
    // it has loaded.
    QelAudioHandler* Load() {
        auto* player = page.Read<QelMCAudio>("[Audio | src = voice]\nSay it")->myAudioHandler.Get();
        page.stage.RunUntil([&] { return player->loadedClip != nullptr; });
        page.stage.Frame();
        return player;
    }
    // Also expects that exactly one of the two buttons is visible, so every use checks that they
    // never show together or vanish together.
    bool ShowsPlaying(const QelAudioHandler* player) const {
        EXPECT_NE(player->playButton->object->IsActive(), player->pauseButton->object->IsActive());
        return player->pauseButton->object->IsActive();
    }
    LessonPage page;
};

TEST_F(LessonAudio, PlaysToItsEndAndIsReadyAgain) {
    auto* player = Load();
    EXPECT_EQ(player->clipTimeLabel->Text(), "00:00 / 00:02");
    EXPECT_EQ(player->Get<QelMCAudio>()->contentLabel->Text(), "Say it");
    page.Click(player->playButton);
    EXPECT_TRUE(ShowsPlaying(player));
    page.stage.Run(1);
    // One second of two is half of the slider.
    EXPECT_NEAR(player->audioSlider->Value(), 0.5f, 0.1f);
    page.Click(player->pauseButton);
    EXPECT_FALSE(ShowsPlaying(player));
    page.Click(player->playButton);
    // One second was played before the pause, and 1.2 more go past the end at 2. The player must
    // then have rewound itself and offer the play button again.
    page.stage.Run(1.2f);
    EXPECT_FALSE(ShowsPlaying(player));
    EXPECT_EQ(player->audioSlider->Value(), 0);
    EXPECT_EQ(player->myAudioSource->Time(), 0);
}

TEST_F(LessonAudio, OtherSpeedsKeepTheVoicesPitch) {
    const auto* other = Load();
    auto* player = Load();
    // Each click goes one step on, and the last one comes back to the normal speed.
    const std::pair<const char*, float> steps[] = {{"1.5x", 1.5f}, {"2x", 2}, {"0.75x", 0.75f}, {"1x", 1}};
    for (const auto& [label, speed] : steps) {
        page.Click(player->cycleSpeedBtn);
        EXPECT_EQ(player->playbackSpeedLabel->Text(), label);
        EXPECT_EQ(player->myAudioSource->Pitch(), speed);
        // Playing faster raises the voice, and the mixer lowers it by the inverse: at 1.5 the
        // factor is about 0.667, and their product is 1. The second player's group must stay at 1,
        // which fails if both share one group.
        EXPECT_NEAR(player->myAudioSource->MixerGroup()->Number("Pitch"), 1 / speed, 1e-5f);
        EXPECT_EQ(other->myAudioSource->MixerGroup()->Number("Pitch"), 1);
    }
}

TEST_F(LessonAudio, ThePointerAndTheKeyboardSeek) {
    auto* player = Load();
    // The click lands on the middle of the slider, which is second 1 of 2.
    page.Click(player->audioSlider);
    EXPECT_NEAR(player->myAudioSource->Time(), 1, 0.1f);
    EXPECT_TRUE(ShowsPlaying(player)) << "a press starts it";
    page.Click(player->pauseButton);
    // Paused first, so that the clip's own progress can't be taken for the effect of the key.
    const float before = player->myAudioSource->Time();
    SetFocus(player->audioSlider->object);
    page.stage.PressKey(Key::Right);
    page.stage.Frame(2);
    EXPECT_NEAR(player->myAudioSource->Time(), before + 0.1f, 0.03f);
}

TEST_F(LessonAudio, HidingStopsItAndLeavingWhileItLoadsIsHarmless) {
    auto* player = Load();
    player->Play();
    page.stage.Frame(5);
    player->object->SetActive(false);
    page.stage.Frame();
    player->object->SetActive(true);
    EXPECT_FALSE(ShowsPlaying(player));

    // Destroyed right after reading, without waiting for the clip as Load does. The frames that
    // follow give a load still under way time to finish without its player.
    page.Read("[Audio | src = voice]")->Destroy();
    page.stage.Run(0.2f);
    EXPECT_FALSE(page.Read<QelMCAudio>("[Audio | src = ../../voice]")->object->IsActive());
}

TEST(AudioPlayer, TimesHaveTwoDigitsAtLeast) {
    // Fractions of a second are dropped, not rounded. Minutes run on past 59 instead of becoming
    // hours: 3725 = 62 * 60 + 5.
    EXPECT_EQ(QelAudioHandler::FormatTime(75.9f), "01:15");
    EXPECT_EQ(QelAudioHandler::FormatTime(3725), "62:05");
    EXPECT_EQ(QelAudioHandler::FormatTime(6000), "100:00");
}

// ---- videos ----

TEST(LessonVideo, PlaysWheneverItIsShown) {
    // Playback begins without a click, yet the play button is the one on show. The click swaps the
    // buttons, and loop is off from then on.
    UseSoundCard(false);
    LessonPage page;
    auto* video = page.Read<QelMCVideo>("[Video | src = samples/count | autoplay = True | loop = TRUE]");
    ASSERT_TRUE(page.stage.RunUntil([&] { return video->videoPlayer->Time() > 0.2f; }));
    EXPECT_TRUE(video->playBtn->IsActive() && !video->pauseBtn->IsActive());
    EXPECT_TRUE(video->pauseBtn->Get<AspectFitter>());
    EXPECT_EQ(video->videoPlayer->Get<AspectFitter>()->ratio,
              float(video->videoPlayer->clip->width) / float(video->videoPlayer->clip->height));

    page.Click(video->playBtn->Get<Button>());
    EXPECT_TRUE(!video->playBtn->IsActive() && video->pauseBtn->IsActive());
    EXPECT_FALSE(video->videoPlayer->loop);
    page.Click(video->pauseBtn->Get<Button>());
    EXPECT_FALSE(video->videoPlayer->IsPlaying());

    // Hiding ends the playing state. Showing it again must start near zero and run on without a
    // click, which the last wait proves.
    video->object->SetActive(false);
    page.stage.Frame();
    EXPECT_FALSE(video->playing);
    video->object->SetActive(true);
    page.stage.Frame();
    EXPECT_LT(video->videoPlayer->Time(), 0.2f) << "from the beginning";
    EXPECT_TRUE(page.stage.RunUntil([&] { return video->videoPlayer->Time() > 0.1f; }));
}

TEST(LessonVideo, KeysDecideAndMistakesAreSaid) {
    UseSoundCard(false);
    LessonPage page;
    auto* video = page.Read<QelMCVideo>("[Video | src = samples/count | autoplay = true | loop = true | fit = crop | thumbnail = nothing]");
    // A missing thumbnail is only logged and the video stays usable, while a clip that can't be
    // found hides the whole element. With autoplay and loop both "true", neither button is shown.
    EXPECT_TRUE(page.stage.Logged("Could not find thumbnail at nothing"));
    EXPECT_FALSE(video->playBtn->IsActive() || video->pauseBtn->IsActive());
    EXPECT_FALSE(video->pauseBtn->Get<AspectFitter>());
    EXPECT_TRUE(video->videoPlayer->loop);
    EXPECT_FALSE(page.Read<QelMCVideo>("[Video | src = ../main]")->object->IsActive());
    EXPECT_TRUE(page.stage.Logged("Could not find clip at ../main"));
    page.Read("[Video]");
    EXPECT_TRUE(page.stage.Logged("No src property for Video"));
}
