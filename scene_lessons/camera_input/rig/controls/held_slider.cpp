/*
 * Passes a slider's changes on to one listener, by choice only while the pointer holds it, and
 * enables a camera lock for as long as it is held.
 */
#include "scene_lessons/camera_input/rig/controls/held_slider.h"

REGISTER_COMPONENT(SliderClickHoldAndDragListener, OPEN_TO_CONTENT);

void SliderClickHoldAndDragListener::OnCreate() {
    if (auto* slider = Get<Slider>()) slider->onChange.Add(this, &SliderClickHoldAndDragListener::SliderValueChanged);
    locker = object->GetOrAdd<MCALockCamera>();
    // Only Hold may enable the lock; left enabled here, it would stop the camera before any press.
    locker->SetEnabled(false);
}

void SliderClickHoldAndDragListener::RegisterListener(SliderValueListener callback, bool callIfNotBeingHeld) {
    listener = std::move(callback);
    callbackWhenNotHeld = callIfNotBeingHeld;
}

void SliderClickHoldAndDragListener::Hold(bool down) {
    heldDown = down;
    if (locker) locker->SetEnabled(down);
}

void SliderClickHoldAndDragListener::SliderValueChanged(float value) {
    if (heldDown || callbackWhenNotHeld) listener(value);
}
