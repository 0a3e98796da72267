#pragma once
#include <map>

#include "engine/core/component.h"

// Carries what learners do with the controls in a step's text to whoever listens under a target's id, such as
// "SolarSystemControl". It ends with its scene, and a listener with its owner.
class QelMCHookMessageManager : public Component {
public:
    using SimpleListener = Callback<const std::string&>;  // message
    using FloatListener = Callback<const std::string&, float>;
    using BoolListener = Callback<const std::string&, bool>;

    static QelMCHookMessageManager* Instance();

    static void RegisterSimpleMessageListener(const std::string& listenerID, SimpleListener action);
    static void RegisterFloatMessageListener(const std::string& listenerID, FloatListener action);
    static void RegisterBoolMessageListener(const std::string& listenerID, BoolListener action);
    static void BroadcastSimpleMessage(const std::string& targetID, const std::string& message);
    static void BroadcastFloatMessage(const std::string& targetID, const std::string& message, float value);
    static void BroadcastBoolMessage(const std::string& targetID, const std::string& message, bool value);

private:
    static Ref<QelMCHookMessageManager> _instance;
    std::map<std::string, Event<const std::string&>> simpleListenersByID;
    std::map<std::string, Event<const std::string&, float>> floatListenersByID;
    std::map<std::string, Event<const std::string&, bool>> boolListenersByID;
};
