#pragma once
#include <string>

#include "engine/render/renderer.h"
#include "foundation/scene/pointer_notices.h"
#include "scene_lessons/basics/delayed_message.h"
#include "scene_lessons/basics/typed_value.h"
#include "scene_lessons/camera_input/pointer/mover.h"

// Sends a message with a typed value, once for each press.
class MessageButton : public Component, public IHearsPointer {
public:
    using MessageType = ::MessageType;

    MessageType messageType = MessageType::String;
    std::string messageMethod;
    std::string message;  // the value; empty: none goes along
    Ref<SceneObject> messageTarget;
    bool clicked = false;      // sent, and not released yet
    Color original;
    bool isInterface = false;  // its renderer is tinted while it is clicked

    void OnClick();
    void Feedback();

    void PointerReleased(const ScenePointer&) override;
    void OnStart() override;

protected:
    void Send();
    void PlayButtonDown();
};

// The same for a thing in the scene, which hears its short clicks by itself.
class Message3DButton : public MessageButton {
public:
    bool doubleTap = false;
    int clickCounter = 0;

    void ManualSendMessage();
    void ResetCounter() { clickCounter = 0; }
    void Press();

    void OnStart() override;
};

class ButtonCallSendMessage : public Component {
public:
    Ref<SceneObject> target;  // none: its own object
    std::string message;
    bool useParameter = false;
    std::string parameter;

    void Send();
    void OnClick() { Send(); }
    void SingleClick() { Send(); }
    void OnStart() override;
};

// Sends its message as soon as the thing is pressed, and again and again while it is held.
class HeldButtonSendMessage : public Component {
public:
    Ref<SceneObject> target;  // none: its own object
    std::string message;
    float firstPause = 0.45f, pause = 0.08f;  // seconds until it repeats

    void WasClicked();
    void Holding();

private:
    float nextTime = 0;
};

// A push button in the scene: it moves, and its message follows shortly after the click.
class ButtonPress : public Component {
public:
    std::shared_ptr<Material> disabledMaterial, enabledMaterial;  // none enabled: the look never changes
    Ref<Mover> clickMover;
    std::string clickMessage;
    Ref<SceneObject> clickTarget;  // none: its own object
    Ref<Renderer> targetRenderer;  // none: the one beside it
    bool startEnabled = true;      // at each enabling
    float messageDelay = 0.2f;
    Ref<DelayedMessage> dm;

    bool ClickEnabled() const { return clickEnabled; }
    void SetClick(bool enable);
    void EnableClick() { SetClick(true); }
    void DisableClick() { SetClick(false); }
    void SetMaterial(bool enabledMat);
    void SingleClick();

    void OnEnable() override;

private:
    bool clickEnabled = true, initialized = false;
};

// A short click on its hit box, or anywhere where it has none.
class ClickSendUniqueAction : public Component {
public:
    std::string method, message;
    Ref<SceneObject> target;
    Ref<Collider> hitbox;

    void CallClick() { SendExpected(target, method, message); }
    void GetColliderInChildren() { hitbox = object->GetBelow<Collider>(); }
    void OnCreate() override;
};
