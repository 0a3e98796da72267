#pragma once
#include "scene_lessons/camera_input/pointer/gesture_dispatcher.h"

// The same gestures for components that stay out of the way of ScreenInput: neither blocks the other.
class QelInteractivityHandler : public GestureDispatcher<QelInteractivityHandler> {
public:
    static constexpr const char* kObjectName = "QelInteractivityHandler";
};

// A short click on its collider runs what the scene binds to it.
class HandleClickExecuteSceneAction : public Component {
public:
    Event<> onClickEvent;
    Ref<Collider> targetCollider;  // none: the one beside it

    void WasClicked() { onClickEvent(); }

    void OnCreate() override;
};
