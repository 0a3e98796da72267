/*
 * The mixer is moved on by one of two drivers. With a sound card, a thread keeps a short OpenAL
 * queue filled with mixed blocks and looks for the card again when it goes. Without one, a task in
 * each frame renders the time that passed and throws the result away. The atomic `card` tells
 * which of them is in charge, and while a card is being opened for the first time neither is.
 */
#include "engine/media/sound_output.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <thread>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/media/sound_mixer.h"

namespace {

constexpr int kBuffers = 4;
// Four blocks of 512 frames at 48000 a second are about 0.043 seconds.
constexpr float kDelay = float(kBuffers * SoundMixer::kBlock) / SoundMixer::kRate;

// In Opening the sounds stand still, so that those started early aren't used up in silence before
// the card is ready.
enum class Card { None, Opening, Playing };
std::atomic<Card> card = Card::None;

// One source whose queue the mixer fills.
class CardPlayer {
public:
    bool Open() {
        device_ = alcOpenDevice(nullptr);
        if (!device_) return false;
        // A wish the device may refuse; each buffer names its own rate, so OpenAL still plays it
        // at the right speed.
        const ALCint wishes[] = {ALC_FREQUENCY, SoundMixer::kRate, 0};
        context_ = alcCreateContext(device_, wishes);
        if (!context_ || !alcMakeContextCurrent(context_)) return false;
        alGenSources(1, &source_);
        alGenBuffers(kBuffers, free_.data());
        freeCount_ = kBuffers;
        return alGetError() == AL_NO_ERROR;
    }
    // Runs after a failed Open as well, hence the checks. The device goes last, since it can't be
    // closed while it has a context.
    ~CardPlayer() {
        if (context_) {
            alDeleteSources(1, &source_);
            alDeleteBuffers(freeCount_, free_.data());
            alcMakeContextCurrent(nullptr);
            alcDestroyContext(context_);
        }
        if (device_) alcCloseDevice(device_);
    }

    bool IsConnected() const {
        // Without the extension a loss can't be noticed, and the card counts as connected.
        ALCint connected = ALC_TRUE;
        if (alcIsExtensionPresent(device_, "ALC_EXT_disconnect")) alcGetIntegerv(device_, ALC_CONNECTED, 1, &connected);
        return connected == ALC_TRUE;
    }

    void Fill() {
        ALint done = 0;
        alGetSourcei(source_, AL_BUFFERS_PROCESSED, &done);
        if (done > 0) {
            // Each buffer is either free or queued, so the ones coming back fit behind the free
            // ones.
            alSourceUnqueueBuffers(source_, done, &free_[size_t(freeCount_)]);
            freeCount_ += done;
        }
        while (freeCount_ > 0) {
            TheMixer().Render(mixed_.data(), SoundMixer::kBlock);
            std::transform(mixed_.begin(), mixed_.end(), samples_.begin(),
                           [](float value) { return int16_t(std::clamp(value, -1.f, 1.f) * 32767); });
            const ALuint buffer = free_[size_t(--freeCount_)];
            alBufferData(buffer, AL_FORMAT_STEREO16, samples_.data(), ALsizei(sizeof samples_), SoundMixer::kRate);
            alSourceQueueBuffers(source_, 1, &buffer);
        }
        ALint state = 0;
        alGetSourcei(source_, AL_SOURCE_STATE, &state);
        // A source stops by itself when its queue runs dry, as it does after a pause between
        // sounds, and new buffers alone don't wake it.
        if (state != AL_PLAYING) alSourcePlay(source_);
    }

private:
    ALCdevice* device_ = nullptr;
    ALCcontext* context_ = nullptr;
    ALuint source_ = 0;
    std::array<ALuint, kBuffers> free_{};
    int freeCount_ = 0;
    std::array<float, 2 * SoundMixer::kBlock> mixed_;
    std::array<int16_t, 2 * SoundMixer::kBlock> samples_;
};

class CardThread {
public:
    CardThread() : thread_([this] { Run(); }) {}
    ~CardThread() {
        ending_ = true;
        thread_.join();
    }

private:
    // A card that goes away, such as a pulled-out headset, is looked for again; less and less often where there is none,
    // for the system's own libraries complain each time.
    void Run() {
        constexpr int kFirstWait = 5, kLongestWait = 80;  // seconds
        // Waits go 5, 10, 20, 40, 80 seconds and stay at 80; a card that did play brings them down
        // again.
        for (int wait = kFirstWait; !ending_; wait = std::min(2 * wait, kLongestWait)) {
            if (PlayWhileConnected()) {
                // The loop doubles this after the sleep, so later rounds begin with 10 or more and
                // the warning can come only from the very first try.
                wait = kFirstWait;
            } else if (wait == kFirstWait) {
                LogWarning("Sound: no sound card, everything plays in silence");
            }
            // Hands the mixer back to the frame task for the time of the wait.
            card = Card::None;
            // Slept in tenths of a second, so that the destructor's join isn't held up by a long
            // wait.
            for (int i = 0; i < 10 * wait && !ending_; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
    }

    bool PlayWhileConnected() {
        CardPlayer player;
        if (!player.Open()) return false;
        card = Card::Playing;
        while (!ending_ && player.IsConnected()) {
            // Also returns after 0.1 seconds of quiet, to look at ending_ and the connection.
            if (!TheMixer().WaitForSound(0.1f)) continue;
            player.Fill();
            // A block lasts about 10.7 milliseconds, so the queue is looked at more than twice in
            // that time.
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
        }
        return true;
    }

    // Declared before thread_, for the thread reads it as soon as it starts.
    std::atomic<bool> ending_ = false;
    std::thread thread_;
};

}  // namespace

void UseSoundCard(bool use) {
    static std::unique_ptr<CardThread> thread;
    if (use == bool(thread)) return;
    // Set before the thread exists; done afterwards, it could overwrite the thread's own Playing.
    if (use) card = Card::Opening;
    // Giving up the old thread waits for it to finish.
    thread = use ? std::make_unique<CardThread>() : nullptr;
}

bool HasSoundCard() { return card == Card::Playing; }

float SoundDelay() { return HasSoundCard() ? kDelay : 0; }

void PassInSilence(float seconds) {
    static double owed = 0;  // parts of a frame, so that the time doesn't drift
    // At 0.0167 seconds a frame, 801.6 are owed: 801 are rendered and 0.6 kept, so the next call
    // renders 802.
    owed += double(std::clamp(seconds, 0.f, 10.f)) * SoundMixer::kRate;
    std::array<float, 2 * SoundMixer::kBlock> unheard;
    for (int frames = int(owed); frames > 0; frames -= SoundMixer::kBlock) {
        TheMixer().Render(unheard.data(), std::min(frames, SoundMixer::kBlock));
    }
    owed -= int(owed);
}

static const FrameTask silence(FrameStep::Input, [] {
    if (card == Card::None) PassInSilence(TheClock().realFrameTime);
}, -1);
