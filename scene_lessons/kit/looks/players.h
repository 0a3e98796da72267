#pragma once
#include "engine/media/audio_source.h"
#include "engine/render/line_renderer.h"
#include "scene_lessons/framework/timeline/shape_tweens.h"

// A sound with a button to play and one to stop it.
class AudioPlayer : public Component {
public:
    Ref<SceneObject> playButton, pauseButton;  // one of them is seen
    Ref<AudioSource> mySource;

    void SetAudioSource(std::shared_ptr<SoundClip> clip);
    void Play();
    void Pause();  // the next Play begins anew

    void OnEnable() override { Pause(); }
    void OnUpdate() override;
    void OnDisable() override { Pause(); }
};

// Keeps the trail beside it away for two frames, so that what jumps to another place draws no line there.
class ResetTrailRenderer : public Component {
public:
    bool resetOnEnable = true;

    void Reset();

    void OnEnable() override;

private:
    Routine Restore();

    float correctTime = 0;
};

// Morphs meshes by marks that count from the last restart.
class MeshMorpherMulti : public MeshMorpher {
public:
    std::vector<float> restartTimes;  // frames

    void OnStart() override;
};
