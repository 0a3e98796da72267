/*
 * Turns a text into the argument a message should carry, sends it to an object and reports how
 * that went. SendTyped converts first, so a text that is no number ends as Unreadable before the
 * target is touched; the rest goes through SendExpected, which logs an error where the target is
 * null or nothing answers.
 */
#include "scene_lessons/basics/typed_value.h"

static std::optional<Argument> AsArgument(const std::string& text, MessageType type) {
    switch (type) {
        case MessageType::String: return Argument(text);
        case MessageType::Int:
            if (const auto number = ParseInt(text)) return Argument(*number);
            break;
        case MessageType::Float:
            if (const auto number = ParseNumber(text)) return Argument(*number);
            break;
    }
    // Reached when a number could not be parsed; a String is passed on as it is, even when empty.
    return {};
}

bool SendExpected(SceneObject* target, const std::string& message, const Argument& argument) {
    const std::string name = message;  // the receiver may change the sender's fields
    if (target && target->SendMessage(name, argument)) return true;
    LogError(target ? target->Path() : "(none)", ": nothing answers the message \"", name, "\".");
    return false;
}

TypedSend SendTyped(SceneObject* target, const std::string& message, const std::string& text, MessageType type) {
    const std::string value = text;  // the receiver may change the sender's fields
    const auto argument = AsArgument(value, type);
    if (!argument) return TypedSend::Unreadable;
    return SendExpected(target, message, *argument) ? TypedSend::Sent : TypedSend::NoAnswer;
}
