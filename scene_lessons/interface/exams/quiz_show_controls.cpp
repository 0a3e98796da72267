/*
 * Holds the controls of the quiz show: the picker with its clock, and the buttons for helps. The
 * picker lets one toggle be on at a time, counts time down in OnUpdate and reports through
 * choiceListener and timeOverListener, which its owner sets. timeScale is shared with the game,
 * which stops the clock by setting it to 0; ResetPicker starts it again. A help button keeps its
 * own count and calls the game's tool for its type.
 */
#include "scene_lessons/interface/exams/quiz_show_controls.h"

#include <algorithm>

#include "scene_lessons/interface/exams/quiz_show.h"

REGISTER_COMPONENT(ExamGameChoicePicker, FIELD(choicesToggles), FIELD(decideBtn), FIELD(timer), FIELD(time), FIELD(totalTime), FIELD(timeScale),
                   METHOD(ResetPicker), METHOD(SetTimeRemaining), METHOD(DecisionMade), METHOD(AddTimeToClock));
REGISTER_COMPONENT(SpecialGameButton, FIELD(gameHandler), FIELD(type), FIELD(resourceCount), FIELD(myButton), FIELD(myCountText), FIELD(allowUse),
                   METHOD(UseResource), METHOD(ActuallyUseResource));

// ---- alternatives ----

void ExamGameChoicePicker::OnStart() {
    for (const auto& choice : choicesToggles) {
        if (choice) choice->onChange.Add(this, [this, toggle = choice.Get()](bool on) { ToggleChanged(on, toggle); });
    }
    if (decideBtn) decideBtn->onClick.Add(this, &ExamGameChoicePicker::DecisionMade);
    ResetPicker();
}

void ExamGameChoicePicker::ResetPicker() {
    timeScale = 1;
    time = totalTime;
    ShowTime(1);
    SetChoicesInactive({});
    // Nothing is chosen after a reset, so the button waits for ToggleChanged.
    if (decideBtn) decideBtn->SetInteractable(false);
}

Toggle* ExamGameChoicePicker::Chosen() const {
    const auto chosen = std::ranges::find_if(choicesToggles, [](const auto& toggle) { return toggle && toggle->IsOn(); });
    return chosen == choicesToggles.end() ? nullptr : chosen->Get();
}

void ExamGameChoicePicker::ToggleChanged(bool active, Toggle* t) {
    for (const auto& other : choicesToggles) {
        // Switching the others off may come back here with active false, which changes no toggle,
        // so the calls end there.
        if (active && other && other.Get() != t) other->SetOn(false);
    }
    if (decideBtn) decideBtn->SetInteractable(Chosen());
}

void ExamGameChoicePicker::SetChoicesInactive(const std::vector<std::string>& choices) {
    for (const auto& toggle : choicesToggles) {
        if (!toggle) continue;
        // A choice already made is lost too, even if its key stays usable.
        toggle->SetOn(false);
        toggle->SetInteractable(!std::ranges::count(choices, toggle->object->Name()));
    }
}

void ExamGameChoicePicker::DecisionMade() {
    const Toggle* chosen = Chosen();
    if (!chosen) return;
    ShowTime(1);
    // The clock is stopped before the listener runs, so that whatever the listener does to the
    // clock holds.
    timeScale = 0;
    choiceListener(chosen->object->Name());
}

// ---- the clock ----

// In small steps, so that only some frames are drawn anew.
void ExamGameChoicePicker::ShowTime(float share) {
    constexpr float kSteps = 480;
    // Rounds up, so the bar is empty only at 0: a share of 0.5001 shows 241 of 480 steps. With 120
    // seconds a step lasts a quarter of a second.
    if (timer) timer->SetFillAmount(std::ceil(Clamp01(share) * kSteps) / kSteps);
}

void ExamGameChoicePicker::SetTimeRemaining(float t) {
    ShowTime(t);
    if (t <= 0) timeOverListener();
}

void ExamGameChoicePicker::OnUpdate() {
    if (timeScale == 0) return;
    time -= FrameTime() * timeScale;
    // A totalTime of 0 or less counts as time over on the first frame the clock runs.
    SetTimeRemaining(totalTime > 0 ? time / totalTime : 0);
}

void ExamGameChoicePicker::AddTimeToClock(float percentage) { time = std::min(totalTime, time + totalTime * percentage); }

// ---- helps ----

void SpecialGameButton::OnStart() {
    if (myCountText) myCountText->SetText(Concat(resourceCount));
}

void SpecialGameButton::OnUpdate() {
    if (myButton) myButton->SetInteractable(allowUse && resourceCount > 0);
}

void SpecialGameButton::UseResource() {
    // Checked here as well, because myButton follows allowUse only at the next OnUpdate.
    if (resourceCount <= 0 || !allowUse) return;
    ActuallyUseResource();
    --resourceCount;
    if (!myCountText) return;
    myCountText->SetText(Concat(resourceCount));
    if (resourceCount == 0) myCountText->SetColor({1, 0, 0, 1});
}

void SpecialGameButton::ActuallyUseResource() {
    if (!gameHandler) return;
    if (type == "skip") gameHandler->UseSkipTool();
    if (type == "time") gameHandler->UseTimeTool();
    if (type == "vote") gameHandler->UseVoteTool();
    if (type == "wheel") gameHandler->UseWheelTool();
}
