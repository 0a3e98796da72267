/*
 * Keeps an on/off control and its group in step: a click or submit ends in Set, which changes the
 * state, shows it, switches off the others of the group and then tells listeners. The tie to the
 * group is joined_, held while the toggle runs; group is the wish that Join takes over. Listeners
 * may destroy toggles or switch them again, so a Ref to the object itself is held across such
 * calls.
 */
#include "engine/ui/toggle.h"

#include <algorithm>

REGISTER_COMPONENT(ToggleGroup, FIELD(allowAllOff), METHOD(SetAllOff), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Toggle, BASE(Control), FIELD(group), FIELD(mark), FIELD(knob), FIELD(onChange), Toggle::Register,
                   METHOD(SetOn), METHOD(SetOnSilently), METHOD(Switch), OPEN_TO_CONTENT);

void Toggle::Register(ClassInfo& info) {
    info.AddField({"isOn", &TypeOf<bool>(), registration::OffsetOf<Toggle>(&Toggle::isOn_)});
}

// ---- group ----

std::vector<Toggle*> ToggleGroup::AllOn() const {
    std::vector<Toggle*> on;
    for (const auto& toggle : members_) {
        if (toggle && toggle->IsOn()) on.push_back(toggle);
    }
    return on;
}

Toggle* ToggleGroup::FirstOn() const {
    const auto on = AllOn();
    return on.empty() ? nullptr : on.front();
}

void ToggleGroup::SetAllOff() {
    // The rule is lifted for the loop, since Set would otherwise refuse to switch off the last
    // one.
    const bool allowed = std::exchange(allowAllOff, true);
    const Ref<ToggleGroup> self = this;
    for (Toggle* toggle : AllOn()) toggle->SetOn(false);
    if (self) allowAllOff = allowed;
}

void Toggle::Join() {
    if (joined_ == group) return;
    Leave();
    joined_ = group;
    if (!joined_) return;
    std::erase_if(joined_->members_, [](const auto& toggle) { return !toggle; });
    joined_->members_.push_back(this);
}

void Toggle::Leave() {
    if (joined_) std::erase_if(joined_->members_, [this](const auto& toggle) { return !toggle || toggle.Get() == this; });
    joined_ = nullptr;
}

void Toggle::SetGroup(ToggleGroup* to) {
    group = to;
    if (IsRunning()) Join();
    if (isOn_ && joined_) {
        for (Toggle* other : joined_->AllOn()) {
            if (other != this) other->SetOn(false);
        }
    }
}

// ---- toggle ----

void Toggle::Set(bool on, bool tell) {
    if (on == isOn_) return;
    const bool isGrouped = joined_ && joined_->IsRunning();
    if (!on && isGrouped && !joined_->allowAllOff && joined_->AllOn().size() == 1) return;
    // The new state has to stand before the others go off: with A on and B coming on, AllOn()
    // counts two, so A isn't held back as the last one.
    isOn_ = on;
    if (IsRunning()) {
        ShowState();
        ShowMark(false);
    }
    const Ref<Toggle> self = this;
    if (on && isGrouped) {
        for (Toggle* other : joined_->AllOn()) {
            if (other != this) other->Set(false, tell);
        }
    }
    // A listener of another toggle may have destroyed this one or switched it back, and then its
    // news would be wrong.
    if (tell && self && isOn_ == on) onChange(on);
}

void Toggle::OnEnable() {
    Join();
    Control::OnEnable();
    ShowMark(true);
}

void Toggle::OnDisable() {
    Leave();
    Control::OnDisable();
}

void Toggle::OnFieldsChanged() {
    if (IsRunning()) OnEnable();
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Left) OnSubmit();
}

void Toggle::OnSubmit() {
    if (IsUsable()) Switch();
}

// ---- how it looks ----

static void PlaceKnob(RectTransform& knob, float share) {
    knob.SetAnchors({share, 0.5f}, {share, 0.5f});
    knob.SetPivot({share, 0.5f});
}

Routine Toggle::MoveKnob(float to) {
    const float from = knob->AnchorMin().x;
    constexpr float kSeconds = 0.12f;
    // At half the time left is 0.5, so a quarter of the way remains: from 0 to 1 the knob stands
    // at 0.75.
    for (float time = 0; time < kSeconds; time += TheClock().realFrameTime) {
        const float left = 1 - time / kSeconds;
        if (!knob) co_return;
        PlaceKnob(*knob, to + (from - to) * left * left);
        co_await NextFrame();
    }
    if (knob) PlaceKnob(*knob, to);
}

void Toggle::ShowMark(bool atOnce) {
    if (mark) mark->SetEnabled(isOn_);
    if (!knob) return;
    // A knob still on its way is stopped, and the new routine starts from where it stands.
    StopRoutines();
    if (atOnce) {
        PlaceKnob(*knob, isOn_);
    } else {
        StartRoutine(MoveKnob(isOn_));
    }
}
