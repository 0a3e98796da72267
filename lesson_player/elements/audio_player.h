/*
 * Ties one audio source and its clip to labels, a seek slider and buttons for play, pause and
 * speed. Loading is a coroutine that takes the handler, path and name by value, so they stay valid
 * after the caller has returned.
 */
#pragma once
#include "engine/media/audio_source.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"

// Plays a sound file: play and pause, a slider to seek with, and four speeds at which a voice keeps its pitch.
class QelAudioHandler : public Component {
public:
    // The two arrays match by position: label n names speed n, so they need equal length and
    // order. currSpeedPlaybackIndex starts at 1, which is normal speed, 1x.
    static constexpr float audioPlaybackSpeeds[] = {0.75f, 1, 1.5f, 2};
    static constexpr const char* audioPlaybackSpeedLabels[] = {"0.75x", "1x", "1.5x", "2x"};

    Ref<AudioSource> myAudioSource;
    Ref<RichLabel> clipNameLabel, clipTimeLabel, playbackSpeedLabel;
    Ref<Slider> audioSlider;
    Ref<Button> playButton, pauseButton, cycleSpeedBtn;
    int currSpeedPlaybackIndex = 1;
    std::shared_ptr<SoundClip> loadedClip;
    bool isUserDraggingSlider = false, isUserInteractingWithSlider = false, hasUserChangedSlider = false;
    float lastSliderValue = 0;

    void Initialize(const std::string& fullPath, const std::string& fileName);
    void Play();
    void Pause();
    void CyclePlaybackSpeed();
    void UserSetTime(float normalizedTime);
    static std::string FormatTime(float seconds);

    void OnSliderValueChanged(float value);
    void OnSliderClickDown();
    void OnSliderClickUp();

    void OnEnable() override;
    void OnUpdate() override;

private:
    static Routine LoadAudioClip(Ref<QelAudioHandler> self, std::string fullPath, std::string fileName);
    void SetupSliderCallbacks();
    void InitializeUI();
    void ShowSpeed();
    void SetAudioSourcePitch();
    void UpdateTimeLabel();
    void ShowPlaying(bool playing);

    std::string wantedPath_;
};
