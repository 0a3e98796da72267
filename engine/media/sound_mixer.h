#pragma once
#include <condition_variable>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string_view>
#include <vector>

#include "engine/media/pitch_shifter.h"

// What sounds can run through together. Its number "Pitch" shifts their pitch without changing the tempo: speech played
// at twice its speed keeps its voice in a group whose "Pitch" is 0.5.
class AudioMixerGroup {
public:
    static std::shared_ptr<AudioMixerGroup> Named(std::string_view name);  // one for all who ask by this name

    bool SetNumber(std::string_view name, float value);  // false for a number it doesn't have
    float Number(std::string_view name) const;

private:
    friend class SoundMixer;
    float pitch_ = 1;
    PitchShifter shifter_;
    std::vector<float> bus_;
    int silentFrames_ = 0;  // since the last voice in it fell silent
};

// Something that sounds. The mixer calls it from the sound's thread, always under its lock.
class Voice : public std::enable_shared_from_this<Voice> {
public:
    virtual ~Voice() = default;

    bool IsPlaying() const;
    void SetVolume(float volume);  // 0 to 1
    void SetGroup(std::shared_ptr<AudioMixerGroup> group);
    const std::shared_ptr<AudioMixerGroup>& Group() const { return group_; }

protected:
    // Writes its next stereo frames, or fewer at its end; what follows counts as silence. Asked only while it plays.
    virtual void Read(float* stereo, int frames) = 0;

    // Under the lock:
    void Start();
    void Jump(bool toStart);  // it goes on elsewhere, or not at all: softens the seam, which would click

    bool playing_ = false;

private:
    friend class SoundMixer;
    std::shared_ptr<AudioMixerGroup> group_;
    float volume_ = 1;
    float gain_ = 1;  // follows the volume within a block
    float last_[2] = {0, 0};  // what it gave last
    bool jumped_ = false;
    bool mixed_ = false;
};

// Adds up all that sounds. Whoever plays the result asks for it piece by piece, and by that moves all voices on.
class SoundMixer {
public:
    static constexpr int kRate = 48000;
    static constexpr int kBlock = 512;  // frames mixed at a time

    std::unique_lock<std::mutex> Lock() { return std::unique_lock(lock_); }
    void Render(float* stereo, int frames);
    // False when nothing sounds, after waiting that long for something.
    bool WaitForSound(float seconds);

private:
    friend class Voice;
    void RenderBlock(float* stereo, int frames);
    void Add(Voice& voice, float* stereo, int frames);
    float* BusOf(const Voice& voice);
    bool FinishGroup(AudioMixerGroup& group, float* stereo, int frames);

    std::mutex lock_;
    std::condition_variable wake_;
    std::vector<std::shared_ptr<Voice>> voices_;
    std::vector<std::shared_ptr<AudioMixerGroup>> groups_;  // those that sound
    std::vector<float> piece_ = std::vector<float>(2 * kBlock);
};

SoundMixer& TheMixer();
