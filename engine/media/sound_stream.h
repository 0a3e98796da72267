#pragma once
#include <deque>

#include "engine/media/sound_mixer.h"

// A voice that another thread feeds, such as a video's sound. Its time is the clock that the pictures follow: it passes
// only as samples are played, so that both wait together when the feeding falls behind.
class SoundStream : public Voice {
public:
    void Play();
    void Pause();
    void Restart(double time);  // forgets what waits; the next samples belong to that time
    void Append(const int16_t* stereo, size_t frames);
    void AppendSilence(size_t frames);
    void SetComplete();  // nothing follows: playing ends with the last sample
    double Time() const;
    double WaitingSeconds() const;
    bool HasEnded() const;

protected:
    void Read(float* stereo, int frames) override;

private:
    std::deque<int16_t> samples_;
    double start_ = 0;
    int64_t played_ = 0;
    bool complete_ = false;
    bool ended_ = false;
};
