#pragma once
#include <string>
#include <vector>

#include "engine/physics/collider.h"

// Hands a message on to all its targets.
class MessageTerminal : public Component {
public:
    std::vector<Ref<SceneObject>> targets;

    void Redistribute(const std::string& method, const std::string& message);
};

// A short click on its hit box, or anywhere where it has none, sends one message to the terminal's targets.
class SendMessageToTerminal : public Component {
public:
    std::string method, message;
    Ref<MessageTerminal> targetTerminal;
    Ref<Collider> hitbox;

    void CallClick();
    void GetColliderInChildren() { hitbox = object->GetBelow<Collider>(); }
    void OnCreate() override;
};

// The same for several hit boxes; the message is the name of its object.
class SendNameToTerminal : public Component {
public:
    std::string method;
    Ref<MessageTerminal> targetTerminal;
    std::vector<Ref<Collider>> hitboxes;

    void CallClick();
    void GetColliderInChildren();
    void OnCreate() override;
};
