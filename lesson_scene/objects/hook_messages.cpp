/*
 * Routes a message to the listeners kept under its target id, with a separate map for plain, float
 * and bool messages. The static functions go through Instance(), which makes the manager on first
 * use, so neither side has to set it up. Messages are not stored: a listener that registers later
 * misses the earlier ones.
 */
#include "lesson_scene/objects/hook_messages.h"

REGISTER_COMPONENT(QelMCHookMessageManager);

Ref<QelMCHookMessageManager> QelMCHookMessageManager::_instance;

QelMCHookMessageManager* QelMCHookMessageManager::Instance() {
    // A doomed manager is replaced as well. The new one starts with empty maps, so its listeners
    // have to register anew.
    if (!_instance || _instance->IsDoomed()) {
        _instance = SceneObject::Create("QelMCHookMessageManager")->Add<QelMCHookMessageManager>();
    }
    return _instance;
}

void QelMCHookMessageManager::RegisterSimpleMessageListener(const std::string& listenerID, SimpleListener action) {
    Instance()->simpleListenersByID[listenerID].Add(std::move(action));
}
void QelMCHookMessageManager::RegisterFloatMessageListener(const std::string& listenerID, FloatListener action) {
    Instance()->floatListenersByID[listenerID].Add(std::move(action));
}
void QelMCHookMessageManager::RegisterBoolMessageListener(const std::string& listenerID, BoolListener action) {
    Instance()->boolListenersByID[listenerID].Add(std::move(action));
}

template <class Listeners, class... Args>
static void Broadcast(const Listeners& listenersByID, const std::string& targetID, const Args&... args) {
    // A message to an id without listeners does nothing and leaves no empty entry in the map.
    if (const auto found = listenersByID.find(targetID); found != listenersByID.end()) found->second(args...);
}

void QelMCHookMessageManager::BroadcastSimpleMessage(const std::string& targetID, const std::string& message) {
    Broadcast(Instance()->simpleListenersByID, targetID, message);
}
void QelMCHookMessageManager::BroadcastFloatMessage(const std::string& targetID, const std::string& message, float value) {
    Broadcast(Instance()->floatListenersByID, targetID, message, value);
}
void QelMCHookMessageManager::BroadcastBoolMessage(const std::string& targetID, const std::string& message, bool value) {
    Broadcast(Instance()->boolListenersByID, targetID, message, value);
}
