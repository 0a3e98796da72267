/*
 * Sends messages when a fitting object touches this one. Matches counts the fitting entries, and
 * the handlers send that many messages. StaySendSignal leaves the beginning silent, sends during
 * the contact and has a second message for the end.
 */
#include "scene_lessons/kit/messages/contact_messages.h"

#include <algorithm>

REGISTER_COMPONENT(CollisionSendSignal, FIELD(isTrigger), FIELD(namesToCheck), FIELD(tagsToCheck), FIELD(type), FIELD(messageTarget),
                   METHOD_NAME(commandName), FIELD(commandValue), OPEN_TO_CONTENT);
REGISTER_COMPONENT(StaySendSignal, BASE(CollisionSendSignal), METHOD_NAME(exitCommandName), FIELD(exitCommandValue), OPEN_TO_CONTENT);

int CollisionSendSignal::Matches(const Contact& contact) const {
    if (contact.isTrigger != isTrigger) return 0;
    const SceneObject& other = *contact.other->object;
    // A name listed once and a tag listed once, both fitting, give 2. With both lists empty
    // nothing is sent.
    return int(std::ranges::count(namesToCheck, other.Name()) + std::ranges::count(tagsToCheck, other.tag));
}

void CollisionSendSignal::OnContactBegin(const Contact& contact) {
    for (int left = Matches(contact); left > 0; --left) SendMessageToTarget();
}

void StaySendSignal::OnContactStay(const Contact& contact) {
    // This calls the class's own SendMessageToTarget, which hides the base's and is not virtual.
    for (int left = Matches(contact); left > 0; --left) SendMessageToTarget();
}

void StaySendSignal::OnContactEnd(const Contact& contact) {
    if (!isTrigger) return;
    for (int left = Matches(contact); left > 0; --left) SendExitMessageToTarget();
}

void StaySendSignal::Send(const std::string& name, const std::string& value) {
    // An empty text goes out as a message without a value; other types still pass through
    // SendTyped.
    if (type == MessageType::String && value.empty()) {
        SendExpected(messageTarget, name);
    } else {
        SendTyped(messageTarget, name, value, type);
    }
}
