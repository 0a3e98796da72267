#pragma once
#include <string>
#include <vector>

#include "engine/ui/button.h"

class TextXMLToken;

// Presses its button some real time after it appears; dialogs use it to close by themselves.
class AutoclickButtonAfterSeconds : public Component {
public:
    float secondsBeforeClick = 3;  // below 0: never

    void ForceRefresh();  // counts anew
    void SimulateClickOnButton();
    void OnEnable() override;
    void OnDisable() override { StopRoutines(); }

private:
    Routine ClickLater();
};

// Named lists of actions that several buttons or animations share.
class SharedButtonBehaviors : public Component {
public:
    struct Behavior {
        std::string buttonName;
        Event<> buttonBehaviors;
    };
    std::vector<Behavior> buttons;
    int lastButton = 0;

    void ClickButton(std::string buttonName);
    void ClickNextButton();
};
