/*
 * Passes the value of a zoom slider on to a list of listeners, each held once. Slider movements
 * arrive in ZoomSliderChanged, and Refresh sends the value again over two frames. The slider's
 * holder is switched on and off as listeners come and go, and checked again on each update along
 * with the animator flags.
 */
#include "scene_lessons/camera_input/rig/controls/zoom_bar.h"

#include "scene_lessons/basics/annotation_editing.h"

REGISTER_COMPONENT(ZoomSliderHandler, METHOD(ZoomSliderChanged), METHOD(Refresh), OPEN_TO_CONTENT);

Ref<ZoomSliderHandler> ZoomSliderHandler::instance;

void ZoomSliderHandler::OnCreate() {
    instance = this;
    myAnimator = Get<Animator>();
    mySlider = object->GetBelowWithInactive<Slider>();
    for (SceneObject* each : object->Below()) {
        // The first object found below this one is what gets hidden. Hiding its own object instead
        // would also stop the updates that bring the bar back.
        if (each != object && !sliderHolder) sliderHolder = each;
    }
    ShowWhileHeard();
}

void ZoomSliderHandler::ShowWhileHeard() {
    if (sliderHolder) sliderHolder->SetActive(callbacks.HasListeners() && !AnnotationEditing::editing);
}

void ZoomSliderHandler::OnUpdate() {
    SetFlag("annotation", AnnotationEditing::editing);
    SetFlag("active", mySlider && mySlider->State() == ControlState::Pressed);
    ShowWhileHeard();  // a listener may have gone with its object
}

void ZoomSliderHandler::SetFlag(const char* name, bool on) {
    if (myAnimator && myAnimator->GetBool(name) != on) myAnimator->SetBool(name, on);
}

void ZoomSliderHandler::AddListener(const ZoomCallback& listener) {
    if (listener && !callbacks.Has(listener)) callbacks.Add(listener);
    ShowWhileHeard();
}

void ZoomSliderHandler::RemoveListener(const ZoomCallback& listener) {
    callbacks.Remove(listener);
    ShowWhileHeard();
}

void ZoomSliderHandler::ZoomSliderChanged(float value) { callbacks(value); }

float ZoomSliderHandler::GetValue() const { return mySlider ? mySlider->Value() : 1; }

void ZoomSliderHandler::SetValue(float value, bool callback) {
    if (mySlider) callback ? mySlider->SetValue(value) : mySlider->SetValueSilently(value);
}

void ZoomSliderHandler::Refresh() {
    if (IsRunning()) StartRoutine(RefreshValue());
}

// Some listeners only hear what is new.
Routine ZoomSliderHandler::RefreshValue() {
    // Listeners hear a neighbouring value first: 0.5 goes by way of 0.51, and 1 by way of 0.99, so
    // the nudge doesn't pass 1.
    const float value = GetValue(), step = value > 0.99f ? -0.01f : 0.01f;
    co_await NextFrame();
    SetValue(value + step, true);
    co_await NextFrame();
    callbacks(value);
}
