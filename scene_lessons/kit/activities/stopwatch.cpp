/*
 * Shows a time as text, switches the play and pause icons, and couples the clock to a set of
 * animators. A click on the button flips the state and then calls the listeners, through which the
 * controller stops or restarts its animators. The time flows the other way: after each update the
 * first running animator sets the clock.
 */
#include "scene_lessons/kit/activities/stopwatch.h"

#include <cmath>
#include <cstdio>

REGISTER_COMPONENT(UICronometro, FIELD(myText), FIELD(myPlayPauseBtn), FIELD(playIcon), FIELD(pauseIcon), FIELD(playing),
                   METHOD(SetTimeOnClock), METHOD(SetPlaying), METHOD(SetPaused), METHOD(TogglePlayPause), OPEN_TO_CONTENT);
REGISTER_COMPONENT(AutoControleCronometro, FIELD(animators), FIELD(cronometro), OPEN_TO_CONTENT);

// ---- the clock ----

void UICronometro::OnStart() {
    if (myPlayPauseBtn) myPlayPauseBtn->onClick.Add(this, &UICronometro::ClickOnMyButton);
}

// Seconds within the minute, and hundredths.
void UICronometro::SetTimeOnClock(float seconds) {
    // Written as a negation so that NaN is refused too; the limit keeps the rounding below in
    // range.
    if (!myText || !(seconds >= 0 && seconds < 1e9f)) return;
    // Rounded to thousandths first, so 0.29f, stored slightly below 0.29, still gives 29
    // hundredths. 75.678 becomes 75678 and shows 15:67.
    const long long thousandths = std::llround(double(seconds) * 1000);
    char text[8];
    std::snprintf(text, sizeof text, "%02d:%02d", int(thousandths / 1000 % 60), int(thousandths % 1000 / 10));
    myText->SetText(text);
}

void UICronometro::Show(bool plays) {
    playing = plays;
    AdjustIcons();
}

void UICronometro::AdjustIcons() {
    if (playIcon) playIcon->SetActive(!playing);
    if (pauseIcon) pauseIcon->SetActive(playing);
}

// Whoever is asked to play may refuse by pausing the clock.
void UICronometro::ClickOnMyButton() {
    TogglePlayPause();
    if (playing) playListener();
    if (!playing) pauseListener();
}

// ---- animators by the clock ----

UICronometro* AutoControleCronometro::Clock() {
    // Looked up on demand, because OnEnable runs before OnStart and needs it already.
    if (!cronometro) cronometro = Get<UICronometro>();
    return cronometro;
}

void AutoControleCronometro::OnStart() {
    if (!Clock()) return;
    cronometro->RegisterPlayListener({this, &AutoControleCronometro::DoPlay});
    cronometro->RegisterPauseListener({this, &AutoControleCronometro::DoPause});
}

void AutoControleCronometro::OnEnable() {
    if (Clock()) cronometro->SetPlaying();
}

void AutoControleCronometro::OnDisable() {
    if (Clock()) cronometro->SetPaused();
}

void AutoControleCronometro::OnLateUpdate() {
    if (!Clock() || !cronometro->object->IsActive()) return;
    for (const auto& animator : animators) {
        // A speed of 0 is a paused animator: skipping it avoids a division by zero and leaves the
        // last time standing.
        if (!animator || !animator->object->IsActive() || animator->speed == 0) continue;
        // At 0.5 with speed 0.1 the clock shows 5 seconds, and it stops at 10, where the
        // normalized time is capped.
        return cronometro->SetTimeOnClock(std::min(animator->NormalizedTime(0), 1.0f) / animator->speed);
    }
}

void AutoControleCronometro::DoPause() {
    for (const auto& animator : animators) {
        // Animators already at 0 are skipped, so a second pause doesn't overwrite the stored speed
        // with 0.
        if (animator && animator->speed != 0) speeds[animator] = std::exchange(animator->speed, 0.0f);
    }
}

void AutoControleCronometro::DoPlay() {
    for (const auto& animator : animators) {
        if (!animator || animator->speed != 0) continue;
        const auto before = speeds.find(animator);
        // One stopped at 0.1 gets 0.1 back; one with no stored speed runs at 1.
        animator->speed = before != speeds.end() && before->second != 0 ? before->second : 1;
    }
}
