/*
 * Connects a component to the ClipVoice that does the playing. The setters keep clip, volume,
 * pitch and loop here for the getters and pass them on to the voice, whereas group, time and
 * playing state are asked of the voice itself.
 */
#include "engine/media/audio_source.h"

REGISTER_COMPONENT(AudioSource, PROPERTY(clip, Clip, SetClip), PROPERTY(volume, Volume, SetVolume),
                   PROPERTY(pitch, Pitch, SetPitch), PROPERTY(loop, Loop, SetLoop),
                   PROPERTY(mixerGroup, MixerGroupName, SetMixerGroupName), FIELD(playOnStart), METHOD(Play), METHOD(Pause),
                   METHOD(Stop), OPEN_TO_CONTENT);

void AudioSource::SetClip(std::shared_ptr<SoundClip> clip) {
    clip_ = std::move(clip);
    voice_->SetClip(clip_);
}

void AudioSource::SetVolume(float volume) {
    volume_ = volume;
    voice_->SetVolume(volume);
}

void AudioSource::SetPitch(float pitch) {
    pitch_ = pitch;
    voice_->SetPitch(pitch);
}

void AudioSource::SetLoop(bool loop) {
    loop_ = loop;
    voice_->SetLoop(loop);
}

void AudioSource::SetMixerGroup(std::shared_ptr<AudioMixerGroup> group) {
    // A group handed over directly replaces the named one, so the mixerGroup property must no
    // longer report the old name.
    groupName_.clear();
    voice_->SetGroup(std::move(group));
}

void AudioSource::SetMixerGroupName(std::string name) {
    // The lookup must come before the move, which gives the name away.
    voice_->SetGroup(AudioMixerGroup::Named(name));
    groupName_ = std::move(name);
}

void AudioSource::Play() {
    if (IsRunning() && clip_ && clip_->IsLoaded()) voice_->Play();
}

void AudioSource::Pause() { voice_->Pause(); }

void AudioSource::Stop() { voice_->Stop(); }

void AudioSource::OnEnable() {
    // Before the component has started, playing is left to OnStart.
    if (HasStarted() && playOnStart) Play();
}

void AudioSource::OnStart() {
    // Play would start a running sound over, so one that is already playing is left alone.
    if (playOnStart && !IsPlaying()) Play();
}
