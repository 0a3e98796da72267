/*
 * Voices are added up block by block into one stereo stream, either directly or through the bus of
 * their group, which shifts the pitch of the sum. A voice enters the mixer's list with Start and
 * leaves it in RenderBlock, once it has stopped and its last sample has faded out. Groups likewise
 * stay listed while their shifter may still hold sound. One lock guards all of this, and Read,
 * Start and Jump run with it held.
 */
#include "engine/media/sound_mixer.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <map>
#include <string>

SoundMixer& TheMixer() {
    static auto& mixer = *new SoundMixer;  // sounds may end after everything else
    return mixer;
}

// ---- groups ----

std::shared_ptr<AudioMixerGroup> AudioMixerGroup::Named(std::string_view name) {
    static std::map<std::string, std::shared_ptr<AudioMixerGroup>, std::less<>> groups;
    if (name.empty()) return nullptr;
    const auto found = groups.find(name);
    if (found != groups.end()) return found->second;
    return groups.emplace(name, std::make_shared<AudioMixerGroup>()).first->second;
}

bool AudioMixerGroup::SetNumber(std::string_view name, float value) {
    if (name != "Pitch" || !std::isfinite(value)) return false;
    const auto lock = TheMixer().Lock();
    pitch_ = value;
    return true;
}

float AudioMixerGroup::Number(std::string_view name) const { return name == "Pitch" ? pitch_ : 0; }

// ---- voices ----

bool Voice::IsPlaying() const {
    const auto lock = TheMixer().Lock();
    return playing_;
}

void Voice::SetVolume(float volume) {
    const auto lock = TheMixer().Lock();
    if (std::isfinite(volume)) volume_ = std::clamp(volume, 0.f, 1.f);
}

void Voice::SetGroup(std::shared_ptr<AudioMixerGroup> group) {
    const auto lock = TheMixer().Lock();
    // Swapped, so that the old group is let go with the parameter, after the lock.
    group_.swap(group);
}

void Voice::Start() {
    playing_ = true;
    // A voice that was just paused may still be in the list for its fade, and a second entry would
    // mix it twice.
    if (mixed_) return;
    mixed_ = true;
    TheMixer().voices_.push_back(shared_from_this());
    TheMixer().wake_.notify_all();
}

void Voice::Jump(bool toStart) {
    jumped_ = true;
    // From the start of a sound the full volume applies at once, so that its attack isn't dulled;
    // elsewhere the gain climbs from 0 over the next block.
    gain_ = toStart ? volume_ : 0;
}

// ---- the mixer ----

void SoundMixer::Render(float* stereo, int frames) {
    // 1200 frames are mixed as 512, 512 and 176.
    for (; frames > 0; frames -= kBlock, stereo += 2 * kBlock) RenderBlock(stereo, std::min(frames, kBlock));
}

void SoundMixer::RenderBlock(float* stereo, int frames) {
    std::vector<std::shared_ptr<Voice>> silent;  // let go of after the lock
    const std::lock_guard guard(lock_);
    std::fill_n(stereo, 2 * frames, 0.f);
    for (const auto& group : groups_) std::fill(group->bus_.begin(), group->bus_.end(), 0.f);
    for (const auto& voice : voices_) Add(*voice, stereo, frames);
    // Comes after the voices, for the buses must be full before they are shifted and added.
    std::erase_if(groups_, [&](const auto& group) { return !FinishGroup(*group, stereo, frames); });
    std::erase_if(voices_, [&](const auto& voice) {
        if (voice->playing_ || voice->last_[0] != 0 || voice->last_[1] != 0) return false;
        voice->mixed_ = false;
        silent.push_back(voice);
        return true;
    });
}

float* SoundMixer::BusOf(const Voice& voice) {
    AudioMixerGroup& group = *voice.group_;
    if (std::find(groups_.begin(), groups_.end(), voice.group_) == groups_.end()) {
        groups_.push_back(voice.group_);
        // Sized for a full block and not resized while the group is listed, so the pointer given
        // out holds.
        group.bus_.assign(2 * kBlock, 0.f);
    }
    group.silentFrames_ = 0;
    return group.bus_.data();
}

void SoundMixer::Add(Voice& voice, float* stereo, int frames) {
    float* to = voice.group_ ? BusOf(voice) : stereo;
    if (!voice.playing_ || voice.jumped_) {
        // Fades the last frame to zero: over 4 frames it is heard at 3/4, 1/2, 1/4 and 0. After a
        // jump the new place rises from below it in the same block.
        for (int i = 0; i < 2 * frames; ++i) to[i] += voice.last_[i % 2] * (1 - float(i / 2 + 1) / float(frames));
        voice.last_[0] = voice.last_[1] = 0;
        voice.jumped_ = false;
    }
    if (!voice.playing_) return;
    // Read may write fewer frames, and the rest would repeat the piece before.
    std::fill_n(piece_.begin(), 2 * frames, 0.f);
    voice.Read(piece_.data(), frames);
    // From gain 0 to volume 1 over 512 frames, the first gets 1/512 and the last exactly 1.
    const float step = (voice.volume_ - voice.gain_) / float(frames);
    for (int i = 0; i < 2 * frames; ++i) {
        piece_[size_t(i)] *= voice.gain_ + step * float(i / 2 + 1);
        to[i] += piece_[size_t(i)];
    }
    voice.gain_ = voice.volume_;
    // Taken after the gain, so that a fade begins where the output stood. If the sound ended
    // within the block this is zero, and the voice can leave at once.
    std::copy_n(&piece_[size_t(2 * frames - 2)], 2, voice.last_);
}

// False once all that went in has come out.
bool SoundMixer::FinishGroup(AudioMixerGroup& group, float* stereo, int frames) {
    constexpr int kTail = kRate / 2;
    group.shifter_.SetPitch(group.pitch_);
    group.shifter_.Process(group.bus_.data(), frames, kRate);
    for (int i = 0; i < 2 * frames; ++i) stereo[i] += group.bus_[size_t(i)];
    group.silentFrames_ += frames;
    // Half a second is 24000 frames, so a group goes on for 46 full blocks after the last one with
    // a voice in it.
    if (group.silentFrames_ < kTail) return true;
    group.shifter_.Reset();
    return false;
}

bool SoundMixer::WaitForSound(float seconds) {
    std::unique_lock guard(lock_);
    // Groups count too, or the end of a shifted sound would stay in the pipe.
    return wake_.wait_for(guard, std::chrono::duration<float>(seconds), [&] { return !voices_.empty() || !groups_.empty(); });
}
