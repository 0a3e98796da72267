/*
 * Each buffer is pushed into a SoundTouch pipe and overwritten with what the pipe has ready, which
 * is silence at first.
 */
#include "engine/media/pitch_shifter.h"

#include <soundtouch/SoundTouch.h>

#include <algorithm>

PitchShifter::PitchShifter() = default;
PitchShifter::~PitchShifter() = default;

void PitchShifter::SetPitch(float pitch) {
    pitch = std::clamp(pitch, 0.25f, 4.f);
    if (pitch == pitch_) return;
    pitch_ = pitch;
    if (pipe_) pipe_->setPitch(pitch_);
}

void PitchShifter::Process(float* stereo, int frames, int rate) {
    // Once in use the pipe stays so until Reset, even back at pitch 1: it still holds sound that a
    // bypass would skip.
    if (!working_ && pitch_ == 1) return;
    if (!pipe_) {
        pipe_ = std::make_unique<soundtouch::SoundTouch>();
        pipe_->setSampleRate(unsigned(rate));
        pipe_->setChannels(2);
        pipe_->setPitch(pitch_);
    }
    working_ = true;
    pipe_->putSamples(stereo, unsigned(frames));
    // It gives its sound in bursts.
    const int burst = pipe_->getSetting(SETTING_NOMINAL_OUTPUT_SEQUENCE);
    // For bursts of 1000 frames and calls of 512, output starts once 1512 are ready.
    if (!flowing_ && int(pipe_->numSamples()) >= burst + frames) flowing_ = true;
    const int got = flowing_ ? int(pipe_->receiveSamples(stereo, unsigned(frames))) : 0;
    std::fill(stereo + 2 * got, stereo + 2 * frames, 0.f);
}

void PitchShifter::Reset() {
    if (pipe_) pipe_->clear();
    working_ = flowing_ = false;
}
