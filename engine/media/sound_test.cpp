/*
 * Sounds made by formula are played through the real mixer, and the tests measure what comes out.
 * Listen stands in for the sound card: each call renders that many seconds and so moves time on,
 * which makes most tests exact and independent of the machine's speed. Only the last test runs the
 * output thread in real time. The mixer is shared by all tests, so each has to leave it quiet.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <numbers>
#include <thread>

#include "engine/media/sound_output.h"
#include "engine/media/sound_voice.h"
#include "engine/platform/files.h"

static constexpr int kRate = SoundMixer::kRate;

// A voice-like tone: a fundamental with overtones.
static std::shared_ptr<SoundClip> Tone(double frequency, double seconds, int rate = 22050) {
    auto clip = std::make_shared<SoundClip>();
    clip->rate = rate;
    for (int i = 0; i < int(seconds * rate); ++i) {
        double value = 0;
        // The six parts add up to less than 2.45, and 2.45 * 8000 = 19600 fits into 16 bits.
        for (int part = 1; part <= 6; ++part) value += std::sin(2 * std::numbers::pi * frequency * part * i / rate) / part;
        clip->samples.push_back(int16_t(value * 8000));
    }
    return clip;
}

static std::vector<float> Listen(double seconds) {  // the left side
    // Half a second is 24000 frames or 48000 values; doubling after the conversion keeps the count
    // even.
    std::vector<float> stereo(size_t(seconds * kRate) * 2), left;
    TheMixer().Render(stereo.data(), int(stereo.size() / 2));
    for (size_t i = 0; i < stereo.size(); i += 2) left.push_back(stereo[i]);
    return left;
}

static double Loudness(const std::vector<float>& sound) {
    double sum = 0;
    for (float value : sound) sum += value * value;
    return std::sqrt(sum / double(sound.size()));
}

// The fundamental: the shift at which the sound resembles itself most.
static double PitchOf(const std::vector<float>& sound) {
    const auto likeness = [&](size_t shift) {
        double sum = 0;
        // Stops 1000 values before the end, so that the largest shift tried stays inside the
        // sound.
        for (size_t i = 0; i + 1000 < sound.size(); ++i) sum += sound[i] * sound[i + shift];
        return sum;
    };
    // Shifts from 100 to 1000 cover tones from 480 down to 48 Hz.
    size_t best = 100;
    for (size_t shift = 100; shift < 1000; ++shift) {
        // A tone of 150 Hz repeats after 320 values, but after 640 and 960 as well. A later shift
        // must be 2% better to win, which keeps the first; the climb below then makes up for a
        // peak missed by less than that.
        if (likeness(shift) > likeness(best) * 1.02) best = shift;
    }
    while (likeness(best + 1) > likeness(best)) ++best;
    return double(kRate) / double(best);
}

// The announced length is separate from the samples, so that a header can promise more than
// follows.
static std::string Wav(const SoundClip& clip, uint32_t announcedBytes) {
    std::string bytes;
    const auto add = [&](uint32_t value, int size) {
        // WAV numbers have their lowest byte first.
        for (int i = 0; i < size; ++i) bytes.push_back(char(value >> (8 * i)));
    };
    const auto mark = [&](const char* text) { bytes.insert(bytes.end(), text, text + 4); };
    mark("RIFF"), add(announcedBytes + 36, 4), mark("WAVE"), mark("fmt "), add(16, 4), add(1, 2), add(uint32_t(clip.channels), 2);
    add(uint32_t(clip.rate), 4), add(uint32_t(clip.rate * clip.channels * 2), 4), add(uint32_t(clip.channels * 2), 2), add(16, 2);
    mark("data"), add(announcedBytes, 4);
    for (int16_t sample : clip.samples) add(uint16_t(sample), 2);
    return bytes;
}

class Sound : public testing::Test {
protected:
    std::shared_ptr<ClipVoice> voice = std::make_shared<ClipVoice>();
    ~Sound() override {
        voice->Stop();
        // Lets the voice fade out and its group's half second of tail pass, or the next test would
        // hear them.
        Listen(1);
    }
};

TEST_F(Sound, SpeechKeepsItsPitchAtEverySpeed) {
    constexpr double kPitch = 150, kSeconds = 3;
    const auto group = std::make_shared<AudioMixerGroup>();
    voice->SetClip(Tone(kPitch, kSeconds));
    for (const float speed : {0.75f, 1.f, 1.5f, 2.f}) {
        SCOPED_TRACE(speed);
        voice->SetPitch(speed);
        // The voice alone comes first, to show that its speed does move the pitch which the group
        // has to bring back.
        voice->SetGroup(nullptr);
        voice->Play();
        // Skips the onset, so that only steady tone is measured.
        Listen(0.1);
        EXPECT_NEAR(PitchOf(Listen(0.3)), kPitch * speed, 2) << "without a group tempo and pitch go together";
        voice->Stop();

        // Speed 2 raises the tone from 150 to 300 Hz, and a group pitch of 0.5 brings it back to
        // 150.
        ASSERT_TRUE(group->SetNumber("Pitch", 1 / speed));
        voice->SetGroup(group);
        voice->Play();
        // Longer than before, for the shifter gives silence until enough has gathered.
        Listen(0.5);
        const auto heard = Listen(0.5);
        EXPECT_NEAR(PitchOf(heard), kPitch, 2);
        EXPECT_GT(Loudness(heard), 0.1);
        // One second has been heard in all, which at speed 2 is 2 seconds of the clip.
        EXPECT_NEAR(voice->Time(), speed * 1.0, 0.001) << "the tempo is that of the source";
        // At speed 2 the clip lasts 1.5 seconds: this listens up to 1.45, where it still plays,
        // and the next 0.1 passes its end.
        Listen(kSeconds / speed - 1 - 0.05);
        EXPECT_TRUE(voice->IsPlaying());
        Listen(0.1);
        EXPECT_FALSE(voice->IsPlaying());
        // The group must fall silent and reset its shifter before the next speed uses it again.
        Listen(1);
    }
    EXPECT_FALSE(group->SetNumber("Tempo", 2));
}

TEST_F(Sound, StatesOfAVoice) {
    voice->Play();
    EXPECT_FALSE(voice->IsPlaying()) << "nothing to play";
    voice->SetClip(Tone(200, 1));
    voice->Play();
    Listen(0.25);
    EXPECT_NEAR(voice->Time(), 0.25, 0.001);

    voice->Pause();
    // Takes up the short fade after the pause; from then on the silence has to be exact.
    Listen(0.1);
    EXPECT_EQ(Loudness(Listen(0.1)), 0);
    EXPECT_NEAR(voice->Time(), 0.25, 0.001);
    voice->Play();
    Listen(0.25);
    EXPECT_NEAR(voice->Time(), 0.5, 0.001) << "goes on where it was";
    // Play on a voice that already plays goes back to the start, unlike Play after a pause.
    voice->Play();
    EXPECT_EQ(voice->Time(), 0) << "starts over";

    voice->SetTime(0.9);
    Listen(0.2);
    EXPECT_FALSE(voice->IsPlaying());
    // A voice that ran out is rewound, ready for the next Play.
    EXPECT_EQ(voice->Time(), 0);

    voice->SetLoop(true);
    voice->SetTime(0.9);
    voice->Play();
    Listen(0.2);
    // 0.9 + 0.2 passes the end at 1 second and comes out at 0.1.
    EXPECT_NEAR(voice->Time(), 0.1, 0.001);
    EXPECT_GT(Loudness(Listen(0.1)), 0.1);
    // Neither a time that is no number nor one far past the end may leave the voice outside its
    // clip; NAN would fail the comparison too.
    voice->SetTime(NAN);
    voice->SetTime(50);
    EXPECT_LT(voice->Time(), 1);
    voice->Stop();
    EXPECT_EQ(voice->Time(), 0);
}

TEST_F(Sound, StoppingAndSeekingDontClick) {
    const auto largestStep = [](const std::vector<float>& sound) {
        float largest = 0;
        for (size_t i = 1; i < sound.size(); ++i) largest = std::max(largest, std::abs(sound[i] - sound[i - 1]));
        return largest;
    };
    auto low = Tone(60, 1, kRate);
    // A slow, loud wave whose neighbours differ by at most 200, about 0.006 of full scale, so a
    // click stands out.
    for (size_t i = 0; i < low->samples.size(); ++i) low->samples[i] = int16_t(20000 * std::cos(double(i) * 0.01));
    voice->SetClip(low);
    voice->SetTime(0.2);
    voice->Play();
    auto heard = Listen(0.1);
    const auto hear = [&] {
        const auto next = Listen(0.1);
        heard.insert(heard.end(), next.begin(), next.end());
    };
    // The wave would drop here from about 0.53 to -0.29 between two samples if the seam weren't
    // softened.
    voice->SetTime(0.6633), hear();
    voice->Pause(), hear();
    voice->Play(), hear();
    voice->Stop(), hear();
    // About three times the wave's own steepest step, which leaves room for the fades.
    EXPECT_LT(largestStep(heard), 0.02);
}

TEST_F(Sound, ReadsWavAndOgg) {
    const auto tone = Tone(300, 0.5);
    const auto wav = ReadSound({"tone.wav", Wav(*tone, uint32_t(tone->samples.size() * 2))});
    ASSERT_TRUE(wav);
    // The clip keeps the file's own rate, so not one sample may change on the way.
    EXPECT_EQ(wav->samples, tone->samples);
    EXPECT_EQ(wav->rate, tone->rate);

    const auto ogg = ReadSound(DataFolder() + "/samples/tone.ogg");
    ASSERT_TRUE(ogg);
    EXPECT_NEAR(ogg->Length(), 0.5, 0.02);
    voice->SetClip(ogg);
    voice->Play();
    EXPECT_NEAR(PitchOf(Listen(0.3)), 440, 5);
}

TEST_F(Sound, DamagedFilesGiveOneClearError) {
    const auto tone = Tone(300, 0.5);
    const std::string whole = Wav(*tone, uint32_t(tone->samples.size() * 2));
    std::string noRate = whole;
    // In the header written by Wav the rate stands at byte 24 and the channel count at byte 22.
    std::fill_n(noRate.begin() + 24, 4, '\0');
    std::string noChannels = whole;
    noChannels[22] = 0;
    // Each breaks off or contradicts itself at another point. The first 44 bytes are a whole
    // header without sound, and the playlist is text that only names another file.
    const struct { const char* name; std::string bytes; } cases[] = {
        {"empty", {}},
        {"text", std::string(200, 'x')},
        {"header only", whole.substr(0, 44)},
        {"half a header", whole.substr(0, 20)},
        {"no rate", noRate},
        {"no channels", noChannels},
        {"playlist", "#EXTM3U\n/etc/x\n"},
    };
    for (const auto& c : cases) {
        std::string error;
        EXPECT_FALSE(ReadSound({c.name, c.bytes}, &error)) << c.name;
        // The message has to begin with the name, so that it tells which file is meant.
        EXPECT_EQ(error.find(c.name), 0) << error;
    }
    std::string error;
    EXPECT_FALSE(ReadSound(std::string("no such.wav"), &error));
    EXPECT_NE(error.find("No such file"), std::string::npos) << error;

    // A recording that broke off plays as far as it goes, whatever its header promises.
    const auto cut = ReadSound({"cut", Wav(*tone, 0x7fffffff)});
    // The header announces about 2 GB, yet the 11025 samples that are there must all come out.
    ASSERT_TRUE(cut);
    EXPECT_EQ(cut->Frames(), tone->Frames());
}

// OpenAL's own device without a card: the whole way to the output, timed by the machine's clock.
TEST_F(Sound, PlaysThroughTheDevice) {
    // Has to be set before the device is opened, which happens on the output thread.
    setenv("ALSOFT_DRIVERS", "null", 1);
    UseSoundCard();
    voice->SetClip(Tone(200, 0.2));
    voice->Play();
    const auto start = std::chrono::steady_clock::now();
    // The limit keeps a device that never asks for sound from hanging the test.
    while (voice->IsPlaying() && std::chrono::steady_clock::now() - start < std::chrono::seconds(10)) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_FALSE(voice->IsPlaying());
    EXPECT_TRUE(HasSoundCard());
    UseSoundCard(false);
    // Holds at once, because turning the card off waits for its thread, which leaves None behind.
    EXPECT_FALSE(HasSoundCard());
    // The voice ends when its last block is mixed, up to 43 milliseconds before it would be heard,
    // so a 0.2 second clip takes about 0.15. Much less would mean that the device didn't set the
    // pace.
    EXPECT_GT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(100));
}
