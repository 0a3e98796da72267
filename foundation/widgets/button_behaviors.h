#pragma once
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "foundation/text/text_token.h"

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

// Gives a button a second look: text, message token and colours. What isn't set is found on the button or below it.
class ToggleButtonInfo : public Component {
public:
    Ref<Button> button;  // none: the one beside it
    Color textColor{0, 0, 0, 1}, bgColor{1, 1, 1, 1};
    std::string text, textTranslationToken;
    Ref<Label> textComponent;
    Ref<TextXMLToken> textTokenComponent;
    Ref<Image> buttonImageComponent;
    bool original = true;  // the look that the template gave it

    void Init();
    void SetIfOriginal(bool isOriginal);
    void Toggle() { SetIfOriginal(!original); }
    void OnStart() override;

private:
    Color originalTextColor, originalBgColor;
    std::string originalText, originalTextTranslationToken;
};
