#pragma once
#include "engine/core/component.h"
#include "engine/media/sound_voice.h"

// Plays a clip. It falls silent and rewinds when it is switched off or its object hidden.
class AudioSource : public Component {
public:
    bool playOnStart = false;  // and whenever it is switched on again

    const std::shared_ptr<SoundClip>& Clip() const { return clip_; }
    void SetClip(std::shared_ptr<SoundClip> clip);  // stops and rewinds
    float Volume() const { return volume_; }
    void SetVolume(float volume);  // 0 to 1
    float Pitch() const { return pitch_; }
    void SetPitch(float pitch);  // 2: twice as fast and an octave higher
    bool Loop() const { return loop_; }
    void SetLoop(bool loop);

    // The group it runs through, or none. In files it has a name, and all with that name share one.
    const std::shared_ptr<AudioMixerGroup>& MixerGroup() const { return voice_->Group(); }
    void SetMixerGroup(std::shared_ptr<AudioMixerGroup> group);
    std::string MixerGroupName() const { return groupName_; }
    void SetMixerGroupName(std::string name);

    void Play();   // goes on where it stands; one that plays starts over
    void Pause();
    void Stop();   // and rewinds
    bool IsPlaying() const { return voice_->IsPlaying(); }  // false once the clip is over
    float Time() const { return float(voice_->Time()); }    // seconds in the clip, whatever the pitch
    void SetTime(float seconds) { voice_->SetTime(seconds); }
    float Length() const { return clip_ ? float(clip_->Length()) : 0; }

    ~AudioSource() override { voice_->Stop(); }
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override { Stop(); }

private:
    const std::shared_ptr<ClipVoice> voice_ = std::make_shared<ClipVoice>();
    std::shared_ptr<SoundClip> clip_;
    std::string groupName_;
    float volume_ = 1, pitch_ = 1;
    bool loop_ = false;
};
