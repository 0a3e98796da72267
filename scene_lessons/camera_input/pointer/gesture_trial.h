#pragma once
#include <deque>

#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"

// Logs each gesture on a collider: the left button clicks, the right one drags, the middle one holds.
class ScrInTest1 : public Component {
public:
    Ref<Collider> targetCollider;

    void OnStart() override;
};

// Shows gestures and the pointer on labels.
class ScrInTest2 : public Component {
public:
    Ref<SceneObject> toggler;
    Ref<Collider> toggleCollider, actionCollider;
    Ref<TextGraphic> outputText, dragText;
    Ref<::Toggle> validPos;  // on while the pointer is over the interface
    Ref<TextGraphic> nTouches, lastPos, deltaPos;

    void OnStart() override;
    void OnUpdate() override;

private:
    void Write(const std::string& gesture);
    void WriteMotion(const std::string& gesture);

    std::deque<std::string> lines;
};
