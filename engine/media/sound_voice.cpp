/*
 * Resamples a clip held in memory into the stereo buffer that is passed to Read. The control
 * methods change the clip, the position and the playing flag under the mixer's lock, and Read
 * carries the position on from there. That position is a fraction of clip frames, so that any
 * pitch and sample rate can be stepped through.
 */
#include "engine/media/sound_voice.h"

#include <algorithm>
#include <cmath>

void ClipVoice::SetClip(std::shared_ptr<const SoundClip> clip) {
    const auto lock = TheMixer().Lock();
    // The old clip leaves with the parameter, so if this was its last owner it is freed after the
    // lock is released.
    clip_.swap(clip);
    position_ = 0;
    playing_ = false;
    Jump(true);
}

void ClipVoice::Play() {
    const auto lock = TheMixer().Lock();
    if (!clip_ || clip_->Length() == 0) return;
    if (playing_) position_ = 0;
    Jump(position_ == 0);
    Start();
}

void ClipVoice::Pause() {
    const auto lock = TheMixer().Lock();
    playing_ = false;
}

void ClipVoice::Stop() {
    const auto lock = TheMixer().Lock();
    playing_ = false;
    position_ = 0;
}

void ClipVoice::SetTime(double seconds) {
    const auto lock = TheMixer().Lock();
    if (!clip_ || !std::isfinite(seconds)) return;
    // Stops at the last frame, so that a Play after it still has something to read: 5 s into a 2 s
    // clip at 44100 gives 88199.
    position_ = std::clamp(seconds * clip_->rate, 0.0, double(std::max<int64_t>(clip_->Frames() - 1, 0)));
    Jump(position_ == 0);
}

double ClipVoice::Time() const {
    const auto lock = TheMixer().Lock();
    return clip_ && clip_->rate ? position_ / clip_->rate : 0;
}

void ClipVoice::SetLoop(bool loop) {
    const auto lock = TheMixer().Lock();
    loop_ = loop;
}

void ClipVoice::SetPitch(float pitch) {
    const auto lock = TheMixer().Lock();
    if (pitch > 0 && std::isfinite(pitch)) pitch_ = std::min(pitch, 16.f);
}

float ClipVoice::At(int64_t frame, int channel) const {
    const int64_t count = clip_->Frames();
    // Read asks from one frame before to two after, so adding the count once is enough: -1 becomes
    // the last frame.
    if (loop_) frame = (frame + count) % count;
    if (frame < 0 || frame >= count) return 0;
    return float(clip_->samples[size_t(frame * clip_->channels + channel)]) / 32768.f;
}

// A cubic through four neighbours: cheap, and clean enough for speech at any speed.
static float Between(float a, float b, float c, float d, float t) {
    const float slope = (c - a) / 2, nextSlope = (d - b) / 2;
    return b + t * (slope + t * (3 * (c - b) - 2 * slope - nextSlope + t * (2 * (b - c) + slope + nextSlope)));
}

void ClipVoice::Read(float* stereo, int frames) {
    if (!clip_) return;
    const double length = double(clip_->Frames());
    const double step = pitch_ * clip_->rate / SoundMixer::kRate;
    double at = position_;
    for (int i = 0; i < frames; ++i, at += step) {
        // Keeps the fraction, and copes with a step longer than the clip.
        if (at >= length && loop_) at = std::fmod(at, length);
        if (at >= length) break;
        const int64_t frame = int64_t(at);
        const float part = float(at - double(frame));
        for (int side = 0; side < 2; ++side) {
            // Mono gives channel 0 for both sides, and the right then copies the left.
            const int channel = side * (clip_->channels - 1);
            stereo[2 * i + side] = side && channel == 0 ? stereo[2 * i]
                                                        : Between(At(frame - 1, channel), At(frame, channel),
                                                                  At(frame + 1, channel), At(frame + 2, channel), part);
        }
    }
    playing_ = loop_ || at < length;
    position_ = playing_ ? at : 0;
}
