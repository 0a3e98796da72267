/*
 * Groups the tokens by key once at the start, then asks GetInput about each distinct key in every
 * update, so the log gets one error per key and update.
 */
#include "scene_lessons/kit/messages/key_listener.h"

REGISTER_RECORD(KeyListener::KeyToken, FIELD(key), FIELD(target), METHOD_NAME(message), OPEN_TO_CONTENT);
REGISTER_COMPONENT(KeyListener, FIELD(tokens), FIELD(listenTo), OPEN_TO_CONTENT);

void KeyListener::OnStart() {
    for (const KeyToken& token : tokens) AddToken(token);
}

void KeyListener::OnUpdate() {
    for (const auto& [key, listed] : keyHash) GetInput(key);
}

bool KeyListener::GetInput(Key) const {
    LogError("This was still using the old input system, must be updated.");
    return false;
}
