#pragma once
#include "engine/ui/slider.h"
#include "scene_lessons/camera_input/rig/camera_lock.h"

// On a slider: the camera keeps still while it is held, and a listener hears of what the learner does with it.
class SliderClickHoldAndDragListener : public Component, public IPointerDown, public IPointerUp {
public:
    using Place = RectTransform;
    using SliderValueListener = Callback<float>;

    void RegisterListener(SliderValueListener callback, bool callIfNotBeingHeld);
    bool IsHeldDown() const { return heldDown; }

    void OnCreate() override;
    void OnDisable() override { Hold(false); }
    void OnPointerDown(PointerEvent&) override { Hold(true); }
    void OnPointerUp(PointerEvent&) override { Hold(false); }

private:
    void Hold(bool down);
    void SliderValueChanged(float value);

    SliderValueListener listener;
    bool callbackWhenNotHeld = false;
    bool heldDown = false;
    Ref<MCALockCamera> locker;
};
