#pragma once
#include "engine/render/camera.h"
#include "engine/ui/events.h"

// Beside the picture that a camera draws: drags turn the model in it, the wheel and two fingers bring it closer.
class ModelInHand : public Component, public IDrag, public IScroll {
public:
    Ref<Transform> model;
    Ref<Camera> camera;

    void OnStart() override;
    void OnDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void OnUpdate() override;

private:
    bool HasTwoFingers() const;
    void ComeCloser(float factor);

    float heading_ = 0, tilt_ = 0;  // degrees
    float widestView_ = 0;
};
