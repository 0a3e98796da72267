#pragma once
#include <string>
#include <vector>

#include "engine/physics/contacts.h"
#include "scene_lessons/basics/typed_value.h"

// Sends a typed message when something with one of the names or tags touches it: once for each entry that fits.
class CollisionSendSignal : public Component, public IContactListener {
public:
    using MessageType = ::MessageType;

    bool isTrigger = false;  // what passes through, instead of what bumps into it
    std::vector<std::string> namesToCheck, tagsToCheck;
    MessageType type = MessageType::String;
    Ref<SceneObject> messageTarget;
    std::string commandName, commandValue;

    void SendMessageToTarget() { SendTyped(messageTarget, commandName, commandValue, type); }
    void OnContactBegin(const Contact& contact) override;

protected:
    int Matches(const Contact& contact) const;
};

// The same in each step of the contact; and another message when what passed through has left.
class StaySendSignal : public CollisionSendSignal {
public:
    std::string exitCommandName, exitCommandValue;

    void SendMessageToTarget() { Send(commandName, commandValue); }
    void SendExitMessageToTarget() { Send(exitCommandName, exitCommandValue); }
    void OnContactBegin(const Contact&) override {}
    void OnContactStay(const Contact& contact) override;
    void OnContactEnd(const Contact& contact) override;

private:
    void Send(const std::string& name, const std::string& value);
};
