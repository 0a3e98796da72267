#pragma once
#include <string>

#include "engine/ui/label.h"

// Short messages that vanish by themselves, for the account only.
class QelMessageManager : public Component {
public:
    static Ref<QelMessageManager> instance;  // of the current scene, made on first use
    Ref<SceneObject> messageHolderGO;

    static void ShowAlert(const std::string& alertText, float lifetime) { Show("MessageUI/SimpleAlert", alertText, lifetime); }
    static void ShowAlertError(const std::string& alertText, float lifetime) { Show("MessageUI/SimpleError", alertText, lifetime); }

private:
    static void Show(const std::string& bubble, const std::string& text, float lifetime);
    static SceneObject* GetMessageHolder();
};

class MessageBubbleGUIHandler : public Component {
public:
    Ref<TextGraphic> textBlock;

    void Initialize(const std::string& text, float lifetime);

private:
    Routine SelfDestruct(float lifetime);
};
