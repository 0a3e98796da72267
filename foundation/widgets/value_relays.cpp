/*
 * Moves sliders and toggles on behalf of other controls. Targets are settled when a component is
 * created or started, and without one the setting methods do nothing. The reset components note
 * their control's value at creation and put it back at each enable, so creation has to come first.
 */
#include "foundation/widgets/value_relays.h"

REGISTER_COMPONENT(SliderController, FIELD(targetSlider), METHOD(UpdateValue), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SliderInteraction, FIELD(diff), METHOD(SetMax), METHOD(SetMin), METHOD(SetRelativeReference), METHOD(SetRelative),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(SliderRelay, FIELD(targetSlider), FIELD(coeficiente), FIELD(constante), METHOD(SetValue), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SliderReset, FIELD(targetSlider), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SliderStartRelay, FIELD(targetSlider), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ToggleReset, FIELD(targetToggle), OPEN_TO_CONTENT);

template <class Control>
static void TakeOwn(Ref<Control>& target, const Component& component) {
    if (!target) target = component.Get<Control>();
}

void SliderController::OnStart() { TakeOwn(targetSlider, *this); }

void SliderController::UpdateValue(float value) {
    if (targetSlider) targetSlider->SetValue(value);
}

// The limit is not kept, only applied once to the present value. With the slider at 5, SetMax(3)
// gives 3, and a later SetMax(8) leaves it at 3.
void SliderInteraction::SetMax(float max) {
    if (targetSlider && max < targetSlider->Value()) targetSlider->SetValue(max);
}

void SliderInteraction::SetMin(float min) {
    if (targetSlider && min > targetSlider->Value()) targetSlider->SetValue(min);
}

// A slider at 4 and a value of 10 store a diff of -6; SetRelative(12) then asks for 6.
void SliderInteraction::SetRelativeReference(float value) {
    if (targetSlider) diff = targetSlider->Value() - value;
}

void SliderInteraction::SetRelative(float value) {
    if (targetSlider) targetSlider->SetValue(diff + value);
}

void SliderRelay::OnCreate() { TakeOwn(targetSlider, *this); }

void SliderRelay::SetValue(float value) {
    if (targetSlider) targetSlider->SetValue(constante + coeficiente * value);
}

void SliderReset::OnCreate() {
    TakeOwn(targetSlider, *this);
    if (!targetSlider) return Destroy();
    startPos = targetSlider->Value();
}

void SliderReset::OnEnable() {
    if (targetSlider) targetSlider->SetValue(startPos);
}

void SliderStartRelay::OnCreate() {
    TakeOwn(targetSlider, *this);
    if (!targetSlider) Destroy();
}

// Raises the event itself instead of setting a value, so listeners hear the current value although
// nothing moved.
void SliderStartRelay::OnEnable() {
    if (targetSlider) targetSlider->onChange(targetSlider->Value());
}

void ToggleReset::OnCreate() {
    TakeOwn(targetToggle, *this);
    if (!targetToggle) return Destroy();
    startOn = targetToggle->IsOn();
}

void ToggleReset::OnEnable() {
    if (targetToggle) targetToggle->SetOn(startOn);
}
