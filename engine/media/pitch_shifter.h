#pragma once
#include <memory>

namespace soundtouch {
class SoundTouch;
}

// Moves the pitch of a stream of stereo sound and leaves its tempo alone. Sound comes out a moment later than it
// went in, except at pitch 1, where it passes untouched until a pitch has been set.
class PitchShifter {
public:
    PitchShifter();
    ~PitchShifter();

    void SetPitch(float pitch);  // 2 is an octave up; kept between 1/4 and 4
    void Process(float* stereo, int frames, int rate);
    void Reset();  // between two sounds

private:
    std::unique_ptr<soundtouch::SoundTouch> pipe_;
    float pitch_ = 1;
    bool working_ = false;  // sound goes through the pipe
    bool flowing_ = false;  // enough has gathered in it to come out evenly
};
