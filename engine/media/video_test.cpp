/*
 * Tests reading and decoding with a small sample video and with damaged copies of it. Time passes
 * by rendering the mixer from the test itself, since the sound's clock leads the pictures. Show
 * bundles a clip with its decoder: Run moves that clock on, and Shows waits until the decoding
 * thread has delivered the expected picture.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <thread>

#include "engine/core/log.h"
#include "engine/media/video_decoder.h"
#include "engine/platform/files.h"

// The sample has 20 pictures of 0.1 s, each brighter than the last; its lower half is white, and from 1 s on it beeps.
static std::string SamplePath() { return DataFolder() + "/samples/count.mp4"; }

// Reads the upper half, where the brightness counts. On a scale of 219 steps each picture is 10
// brighter than the last: a value of 105 gives 90.2, and so 9.
static int NumberOf(const Picture& picture) { return int(std::lround((*picture.At(32, 40) / 255.0 * 219) / 10)); }

struct Show {
    // Has to stand before the decoder, which is made from it.
    std::shared_ptr<VideoClip> clip = ReadVideo(SamplePath());
    VideoDecoder video{clip};

    // Lets time pass in small steps, and waits where decoding takes longer than that.
    void Run(double seconds, double* loudness = nullptr) {
        std::vector<float> stereo(2 * 480);
        for (double passed = 0; passed < seconds - 0.001;) {
            const double before = video.Time();
            TheMixer().Render(stereo.data(), 480);
            for (float value : stereo) {
                if (loudness) *loudness = std::max(*loudness, double(std::abs(value)));
            }
            const double step = video.Time() - before;
            // A step back means that the clip started over: from 1.99 to 0 of 2 s is a step of
            // 0.01.
            passed += step < 0 ? step + clip->length : step;
            // The clock stands still in a pause and after the end, so a turn counts by itself, or
            // the loop would never finish.
            if (!video.IsPlaying()) passed += 0.01;
            if (step == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            video.Show(float(std::max(step, 0.0)));
        }
    }
    // Whether that picture is the one to show now, once it is decoded.
    testing::AssertionResult Shows(int number) {
        int shown = -1;
        // Gives the thread about three seconds before it counts as a failure.
        for (int i = 0; i < 3000 && shown != number; ++i) {
            if (i > 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            if (const auto picture = video.Show(0)) shown = NumberOf(*picture);
        }
        if (shown == number) return testing::AssertionSuccess();
        return testing::AssertionFailure() << "shows " << shown << " instead of " << number << " at " << video.Time();
    }
};

TEST(Video, TellsWhatItIs) {
    const auto clip = ReadVideo(SamplePath());
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->width, 64);
    EXPECT_EQ(clip->height, 48);
    EXPECT_NEAR(clip->length, 2, 0.01);
    EXPECT_NEAR(clip->frameRate, 10, 0.01);
    EXPECT_TRUE(clip->hasSound);
}

TEST(Video, PicturesFollowTheSound) {
    Show show;
    EXPECT_TRUE(show.Shows(0)) << "the first picture is there before it plays";
    EXPECT_GT(*show.video.Show(0)->At(32, 5), 240) << "row 0 is the lowest";
    show.video.Play();
    double loudness = 0;
    // Stops in the middle of picture 9, away from its edges, and just before the beep at 1 s. The
    // next 0.1 s crosses into both picture 10 and the beep.
    show.Run(0.95, &loudness);
    EXPECT_TRUE(show.Shows(9));
    EXPECT_LT(loudness, 0.1);
    show.Run(0.1, &loudness);
    EXPECT_TRUE(show.Shows(10));
    EXPECT_GT(loudness, 0.3);

    show.video.Pause();
    show.Run(0.5);
    EXPECT_TRUE(show.Shows(10));
    // Lies within picture 3, which lasts from 0.3 to 0.4; 0.2 s later, 0.55 lies within picture 5.
    show.video.SetTime(0.35);
    EXPECT_TRUE(show.Shows(3));
    show.video.Play();
    show.Run(0.2);
    EXPECT_TRUE(show.Shows(5));

    // From 0.55 this goes past the end at 2 s.
    show.Run(1.6);
    EXPECT_TRUE(show.Shows(19)) << "the last picture stays";
    EXPECT_TRUE(show.video.HasEnded());
    EXPECT_FALSE(show.video.IsPlaying());
    show.video.Play();
    show.Run(0.15);
    EXPECT_TRUE(show.Shows(1)) << "starts over";
}

TEST(Video, LoopsWithoutAGap) {
    Show show;
    show.video.SetLoop(true);
    show.video.Play();
    show.Run(1.95);
    // 2.25 s in all, which is 0.25 in the second round and so picture 2; a whole round more leads
    // to the same place.
    show.Run(0.3);
    EXPECT_TRUE(show.Shows(2));
    show.Run(2);
    EXPECT_TRUE(show.Shows(2));
    EXPECT_TRUE(show.video.IsPlaying());
    EXPECT_NEAR(show.video.Time(), 0.25, 0.05);
    show.Run(1.6);
    // At 1.85 the sound decoded ahead reaches past 2 s, so the decoder has to discard it to end in
    // time.
    show.video.SetLoop(false);  // the next round is already being decoded
    show.Run(0.5);
    EXPECT_TRUE(show.video.HasEnded());
}

TEST(Video, DamagedFilesGiveOneClearError) {
    const std::string whole = *ReadText(SamplePath());
    const struct { const char* name; std::string bytes; } cases[] = {
        {"empty", {}},
        {"noise", std::string(5000, 0x55)},
        {"head only", whole.substr(0, 600)},
        {"no pictures", *ReadText(DataFolder() + "/samples/tone.ogg")},
    };
    for (const auto& c : cases) {
        std::string error;
        EXPECT_FALSE(ReadVideo({c.name, c.bytes}, &error)) << c.name;
        // The message has to begin with the name of the file.
        EXPECT_EQ(error.find(c.name), 0) << error;
    }

    std::vector<std::string> errors;
    SetLogSink([&](LogLevel, const std::string& text) { errors.push_back(text); });
    {
        // Enough is left to open the file and decode its first picture; the loss shows only when
        // playing reaches the cut.
        const auto clip = ReadVideo({"cut", whole.substr(0, whole.size() * 2 / 3)});
        ASSERT_TRUE(clip);
        // A decoder can't be copied or moved; given like this, it is built in place.
        Show show{clip, VideoDecoder(clip)};
        show.video.Play();
        show.Run(3);
        EXPECT_TRUE(show.video.HasEnded());
    }
    SetLogSink({});
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_NE(errors[0].find("cut off after"), std::string::npos) << errors[0];
}

// Whatever stands in a file, it is refused or played, and never more.
TEST(Video, SurvivesAnyBytes) {
    const std::string whole = *ReadText(SamplePath());
    SetLogSink([](LogLevel, const std::string&) {});
    // A fixed start makes the same damage in each run, so a failure can be repeated.
    unsigned random = 1;
    int played = 0;
    for (int round = 0; round < 60; ++round) {
        std::string bytes = whole;
        for (int i = 0; i < 8; ++i) {
            random = random * 1664525 + 1013904223;
            // Odd rounds hit the whole file, even ones its first 2000 bytes.
            bytes[(random >> 8) % (round % 2 ? bytes.size() : 2000)] = char(random >> 24);
        }
        const auto clip = ReadVideo({"broken", bytes});
        if (!clip) continue;
        ++played;
        VideoDecoder video(clip);
        video.Play();
        std::vector<float> stereo(2 * 4800);
        for (int i = 0; i < 30; ++i) {
            TheMixer().Render(stereo.data(), 4800);
            video.Show(0.1f);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    }
    SetLogSink({});
    // If nearly all were refused, the decoder would hardly be tested.
    EXPECT_GT(played, 10);
}
