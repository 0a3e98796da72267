/*
 * Clicks become messages: the two senders register short clicks when they are created, and a click
 * passes a method name and a text to a terminal, which sends both to its targets. A sender without
 * a terminal does nothing.
 */
#include "scene_lessons/camera_input/pointer/message_terminal.h"

#include "scene_lessons/camera_input/pointer/screen_input.h"

REGISTER_COMPONENT(MessageTerminal, FIELD(targets));
REGISTER_COMPONENT(SendMessageToTerminal, METHOD_NAME(method), FIELD(message), FIELD(targetTerminal), FIELD(hitbox), METHOD(CallClick),
                   METHOD(GetColliderInChildren));
REGISTER_COMPONENT(SendNameToTerminal, METHOD_NAME(method), FIELD(targetTerminal), FIELD(hitboxes), METHOD(CallClick),
                   METHOD(GetColliderInChildren));

void MessageTerminal::Redistribute(const std::string& method, const std::string& message) {
    // Goes through a copy, because a target that gets the message may change the list.
    for (const auto& target : std::vector(targets)) {
        if (target) target->SendMessage(method, message);
    }
}

void SendMessageToTerminal::OnCreate() { ScreenInput::ShortClick({this, &SendMessageToTerminal::CallClick}, hitbox); }

void SendMessageToTerminal::CallClick() {
    if (targetTerminal) targetTerminal->Redistribute(method, message);
}

void SendNameToTerminal::OnCreate() {
    for (const auto& hitbox : hitboxes) {
        // Empty entries must be skipped: registered without a collider, they would react to clicks
        // anywhere in the view.
        if (hitbox) ScreenInput::ShortClick({this, &SendNameToTerminal::CallClick}, hitbox);
    }
}

void SendNameToTerminal::CallClick() {
    // The name is read at the click, so a renamed object sends its new name.
    if (targetTerminal) targetTerminal->Redistribute(method, object->Name());
}

// Replaces the list and registers nothing: clicks are tied in OnCreate, so a refill counts only if
// it comes before that.
void SendNameToTerminal::GetColliderInChildren() {
    hitboxes.clear();
    for (Collider* collider : object->GetAllBelow<Collider>()) hitboxes.push_back(collider);
}
