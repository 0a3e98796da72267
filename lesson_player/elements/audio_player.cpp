/*
 * Loads a sound in the background and plays it with buttons, a slider, a time label and a choice
 * of speeds. Initialize binds the controls and starts the loading; until loadedClip is set,
 * playing and seeking do nothing. From then on OnUpdate carries the source's time to the slider
 * and the label, while the slider's events carry the user's choice back to the source. Two flags
 * keep these directions apart.
 */
#include "lesson_player/elements/audio_player.h"

#include <cmath>

#include "engine/ui/event_trigger.h"
#include "foundation/core/deferred_calls.h"

REGISTER_COMPONENT(QelAudioHandler, FIELD(myAudioSource), FIELD(clipNameLabel), FIELD(clipTimeLabel), FIELD(playbackSpeedLabel),
                   FIELD(audioSlider), FIELD(playButton), FIELD(pauseButton), FIELD(cycleSpeedBtn), METHOD(Play), METHOD(Pause));

// ---- loading ----

void QelAudioHandler::Initialize(const std::string& fullPath, const std::string& fileName) {
    const auto bind = [this](Button* button, void (QelAudioHandler::*method)()) {
        if (!button) return;
        // Initialize may run again for another sound. Without this the speed button would be bound
        // twice and move two speeds per click.
        button->onClick.RemoveAll();
        button->onClick.Add(this, method);
    };
    bind(playButton, &QelAudioHandler::Play);
    bind(pauseButton, &QelAudioHandler::Pause);
    bind(cycleSpeedBtn, &QelAudioHandler::CyclePlaybackSpeed);
    if (audioSlider) SetupSliderCallbacks();
    if (myAudioSource && myAudioSource->MixerGroup()) {
        myAudioSource->SetMixerGroup(std::make_shared<AudioMixerGroup>());  // its speed must not change another voice
    }
    CoroutineHelper::Instance()->StartRoutine(LoadAudioClip(this, fullPath, fileName));
}

void QelAudioHandler::SetupSliderCallbacks() {
    audioSlider->onChange.RemoveAll();
    audioSlider->onChange.Add(this, &QelAudioHandler::OnSliderValueChanged);
    auto* trigger = audioSlider->object->GetOrAdd<EventTrigger>();
    trigger->onDown.RemoveAll();
    trigger->onUp.RemoveAll();
    trigger->onDown.Add(this, &QelAudioHandler::OnSliderClickDown);
    trigger->onUp.Add(this, &QelAudioHandler::OnSliderClickUp);
}

// The routine goes on after its caller has returned, so it takes the strings by value and the
// component as a Ref that can be tested.
Routine QelAudioHandler::LoadAudioClip(Ref<QelAudioHandler> self, std::string fullPath, std::string fileName) {
    if (!self->myAudioSource) co_return;
    if (fullPath.empty()) {
        if (self->myAudioSource->Clip()) self->myAudioSource->Pause();
        co_return;
    }
    if (self->clipNameLabel) self->clipNameLabel->SetText(fileName);
    self->wantedPath_ = fullPath;
    // Captures only the path, so the background work never touches the component.
    const auto read = [fullPath] {
        std::string error;
        return ReadSound(MediaInput(fullPath), &error);
    };
    const std::shared_ptr<SoundClip> clip = co_await InBackground<std::shared_ptr<SoundClip>>(read);
    // If B is asked for while A is still being read, wantedPath_ is B and A's clip is dropped,
    // whichever is ready first.
    if (!self || !self->myAudioSource || self->wantedPath_ != fullPath) co_return;  // gone, or asked for another one
    if (!clip) {
        LogError("Failed to load audio clip, at ", fullPath);
        self->object->SetActive(false);
    } else {
        self->loadedClip = clip;
        self->myAudioSource->SetClip(clip);
    }
    self->InitializeUI();
}

void QelAudioHandler::InitializeUI() {
    currSpeedPlaybackIndex = 1;
    ShowSpeed();
    ShowPlaying(false);
    if (audioSlider) {
        audioSlider->SetMin(0);
        audioSlider->SetMax(1);
        // Silently, or OnSliderValueChanged would take it for a key press and seek.
        audioSlider->SetValueSilently(0);
    }
    UpdateTimeLabel();
}

// ---- playing ----

void QelAudioHandler::ShowPlaying(bool playing) {
    // The one that is pressed hands the keyboard's focus on to the one that takes its place.
    const Button* from = playing ? playButton : pauseButton;
    const Button* to = playing ? pauseButton : playButton;
    const bool hadFocus = from && FocusedObject() == from->object;
    // The order matters: the new button must be active before it gets the focus, and the old one
    // is hidden only after it has given the focus up.
    if (to) to->object->SetActive(true);
    if (hadFocus && to) SetFocus(to->object, true);
    if (from) from->object->SetActive(false);
}

void QelAudioHandler::Play() {
    if (!loadedClip || !myAudioSource) return;
    SetAudioSourcePitch();
    myAudioSource->Play();
    ShowPlaying(true);
}

void QelAudioHandler::Pause() {
    if (!loadedClip || !myAudioSource) return;
    myAudioSource->Pause();
    ShowPlaying(false);
}

void QelAudioHandler::CyclePlaybackSpeed() {
    currSpeedPlaybackIndex = (currSpeedPlaybackIndex + 1) % int(std::size(audioPlaybackSpeeds));
    ShowSpeed();
}

void QelAudioHandler::ShowSpeed() {
    SetAudioSourcePitch();
    // Speeds and labels share one index, so both tables need the same order and length.
    if (playbackSpeedLabel) playbackSpeedLabel->SetText(audioPlaybackSpeedLabels[currSpeedPlaybackIndex]);
}

// The source changes tempo and pitch together; its mixer group takes the pitch back.
void QelAudioHandler::SetAudioSourcePitch() {
    if (!myAudioSource) return;
    const float speed = audioPlaybackSpeeds[currSpeedPlaybackIndex];
    myAudioSource->SetPitch(speed);
    // At a speed of 2 the source gets 2 and the group 0.5, which multiply to 1. A speed of 0 can't
    // be used, because of the division.
    if (const auto& group = myAudioSource->MixerGroup()) group->SetNumber("Pitch", 1 / speed);
}

void QelAudioHandler::OnEnable() {
    if (loadedClip) ShowPlaying(false);  // it fell silent while it was hidden
}

void QelAudioHandler::OnUpdate() {
    if (!loadedClip || !myAudioSource) return;
    const float time = myAudioSource->Time(), length = myAudioSource->Length();
    // While the user holds the slider it is left alone, or it would be pulled back to the playing
    // position in each frame.
    if (audioSlider && !isUserDraggingSlider) audioSlider->SetValueSilently(length > 0 ? Clamp01(time / length) : 0);
    UpdateTimeLabel();
    const bool isShownPlaying = pauseButton && pauseButton->object->IsActiveSelf();
    // A playing clip counts as ended 0.1 s early, one of 10 s at 9.9. A silent source counts as
    // ended only while the pause button still shows, as it then stopped by itself; Pause hides
    // that button, so a paused clip keeps its place.
    const bool isAtEnd = myAudioSource->IsPlaying() ? time >= length - 0.1f : isShownPlaying;
    if (!isAtEnd) return;
    myAudioSource->Stop();
    if (audioSlider) audioSlider->SetValueSilently(0);
    ShowPlaying(false);
}

std::string QelAudioHandler::FormatTime(float seconds) {
    const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    // 75.9 seconds become 75 and give "01:15". Negative times count as 0, and minutes run on past
    // the hour: 3600 gives "60:00".
    const int whole = int(std::floor(std::max(seconds, 0.0f)));
    return twoDigits(whole / 60) + ":" + twoDigits(whole % 60);
}

void QelAudioHandler::UpdateTimeLabel() {
    if (!clipTimeLabel) return;
    // Without a clip the label reads "00:00 / 00:00".
    const float length = loadedClip ? myAudioSource->Length() : 0, time = loadedClip ? myAudioSource->Time() : 0;
    clipTimeLabel->SetText(FormatTime(time) + " / " + FormatTime(length));
}

// ---- the slider ----

void QelAudioHandler::UserSetTime(float normalizedTime) {
    if (!loadedClip || !myAudioSource) return;
    // The slider runs from 0 to 1, so 0.25 of a 40 s clip is 10 s.
    myAudioSource->SetTime(myAudioSource->Length() * normalizedTime);
    UpdateTimeLabel();
}

void QelAudioHandler::OnSliderClickDown() {
    // The first flag stops OnUpdate from moving the slider, the second tells a pointer's changes
    // from those of the keyboard.
    isUserDraggingSlider = isUserInteractingWithSlider = true;
    hasUserChangedSlider = false;
    lastSliderValue = audioSlider->Value();
    UserSetTime(lastSliderValue);
    if (myAudioSource && !myAudioSource->IsPlaying()) Play();
}

void QelAudioHandler::OnSliderValueChanged(float value) {
    if (!loadedClip) return;
    if (!isUserInteractingWithSlider) return UserSetTime(value);  // by keyboard
    hasUserChangedSlider = true;
    if (isUserDraggingSlider) UserSetTime(value);
}

void QelAudioHandler::OnSliderClickUp() {
    isUserDraggingSlider = false;
    const float value = audioSlider->Value();
    // Settles on the final value if the slider was moved. A press held still must not seek again:
    // the sound has played on meanwhile and would jump back to where the press began.
    if (isUserInteractingWithSlider && (hasUserChangedSlider || std::abs(value - lastSliderValue) > 0.01f)) UserSetTime(value);
    isUserInteractingWithSlider = hasUserChangedSlider = false;
}
