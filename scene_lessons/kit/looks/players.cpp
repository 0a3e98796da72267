/*
 * Keeps a sound's two buttons in step with whether it plays, hides a trail for two frames, and
 * gives a mesh morpher its restart marks.
 */
#include "scene_lessons/kit/looks/players.h"

REGISTER_COMPONENT(AudioPlayer, FIELD(playButton), FIELD(pauseButton), FIELD(mySource), METHOD(SetAudioSource), METHOD(Play),
                   METHOD(Pause), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ResetTrailRenderer, FIELD(resetOnEnable), METHOD(Reset), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MeshMorpherMulti, BASE(MeshMorpher), FIELD(restartTimes), OPEN_TO_CONTENT);

void AudioPlayer::SetAudioSource(std::shared_ptr<SoundClip> clip) {
    if (mySource) mySource->SetClip(std::move(clip));
}

void AudioPlayer::Play() {
    if (mySource) mySource->Play();
}

void AudioPlayer::Pause() {
    if (mySource) mySource->Stop();
}

void AudioPlayer::OnUpdate() {
    const bool plays = mySource && mySource->IsPlaying();
    if (playButton) playButton->SetActive(!plays);
    if (pauseButton) pauseButton->SetActive(plays);
}

void ResetTrailRenderer::OnEnable() {
    if (resetOnEnable) Reset();
}

void ResetTrailRenderer::Reset() {
    auto* trail = Get<TrailRenderer>();
    if (!trail) return;
    // A second Reset during the wait finds the -1 set below. Taking only positive times keeps the
    // true length from being lost.
    if (trail->time > 0) correctTime = trail->time;
    trail->time = -1;
    // The earlier wait is dropped, since it would bring the trail back too soon.
    StopRoutines();
    StartRoutine(Restore());
}

Routine ResetTrailRenderer::Restore() {
    co_await Frames(2);
    if (auto* trail = Get<TrailRenderer>()) trail->time = correctTime;
}

void MeshMorpherMulti::OnStart() {
    // The marks are handed over first, so they are in place when the base class starts.
    SetRestarts(restartTimes);
    MeshMorpher::OnStart();
}
