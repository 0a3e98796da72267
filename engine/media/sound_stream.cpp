/*
 * The feeder appends stereo samples at the back of a queue and the mixer's Read takes them from
 * the front, both under the mixer's lock. Time is the start plus the frames taken, so it stands
 * still when the queue is empty.
 */
#include "engine/media/sound_stream.h"

#include <algorithm>

void SoundStream::Play() {
    const auto lock = TheMixer().Lock();
    // After the end only Restart makes it playable again.
    if (playing_ || ended_) return;
    Jump(played_ == 0);
    Start();
}

void SoundStream::Pause() {
    const auto lock = TheMixer().Lock();
    playing_ = false;
}

void SoundStream::Restart(double time) {
    const auto lock = TheMixer().Lock();
    samples_.clear();
    start_ = time;
    played_ = 0;
    complete_ = ended_ = false;
    // Whether it plays is left as it was; a playing stream fades over to the new samples.
    Jump(false);
}

void SoundStream::Append(const int16_t* stereo, size_t frames) {
    const auto lock = TheMixer().Lock();
    samples_.insert(samples_.end(), stereo, stereo + 2 * frames);
}

void SoundStream::AppendSilence(size_t frames) {
    const auto lock = TheMixer().Lock();
    samples_.insert(samples_.end(), 2 * frames, 0);
}

void SoundStream::SetComplete() {
    const auto lock = TheMixer().Lock();
    complete_ = true;
}

double SoundStream::Time() const {
    const auto lock = TheMixer().Lock();
    return start_ + double(played_) / SoundMixer::kRate;
}

double SoundStream::WaitingSeconds() const {
    const auto lock = TheMixer().Lock();
    return double(samples_.size() / 2) / SoundMixer::kRate;
}

bool SoundStream::HasEnded() const {
    const auto lock = TheMixer().Lock();
    return ended_;
}

void SoundStream::Read(float* stereo, int frames) {
    const size_t count = std::min(samples_.size(), size_t(frames) * 2);
    for (size_t i = 0; i < count; ++i) stereo[i] = float(samples_[i]) / 32768.f;
    samples_.erase(samples_.begin(), samples_.begin() + std::ptrdiff_t(count));
    // If 100 of 512 frames were waiting, time moves on by 100.
    played_ += int64_t(count / 2);
    // An empty queue alone is just a late feeder, and the stream keeps playing.
    if (!complete_ || !samples_.empty()) return;
    ended_ = true;
    playing_ = false;
}
