#pragma once
#include <string>

#include "engine/core/component.h"

// What a text becomes when a message carries it.
enum class MessageType { String, Int, Float };
ENUM_NAMES(MessageType, String, Int, Float)

enum class TypedSend {
    Sent,
    NoAnswer,    // logged as an error: whoever sends these counts on a receiver
    Unreadable,  // the text is no such number: nothing was sent
};

// For senders that count on a receiver: where none answers, an error is logged.
bool SendExpected(SceneObject* target, const std::string& message, const Argument& argument = {});

TypedSend SendTyped(SceneObject* target, const std::string& message, const std::string& text, MessageType type);
