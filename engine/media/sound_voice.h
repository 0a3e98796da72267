#pragma once
#include "engine/media/sound_clip.h"
#include "engine/media/sound_mixer.h"

// Plays a clip; made with std::make_shared. Times are seconds in the clip, whatever the pitch.
class ClipVoice : public Voice {
public:
    void SetClip(std::shared_ptr<const SoundClip> clip);  // stops and rewinds
    void Play();   // goes on where it stands; one that plays starts over
    void Pause();
    void Stop();   // and rewinds
    void SetTime(double seconds);
    double Time() const;  // 0 after the end
    void SetLoop(bool loop);
    void SetPitch(float pitch);  // tempo and pitch together, above 0

protected:
    void Read(float* stereo, int frames) override;

private:
    float At(int64_t frame, int channel) const;

    std::shared_ptr<const SoundClip> clip_;
    double position_ = 0;  // in frames of the clip
    double pitch_ = 1;
    bool loop_ = false;
};
