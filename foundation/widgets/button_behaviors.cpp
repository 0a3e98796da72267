/*
 * Clicks a button after a delay, runs shared lists of actions by name or in turn, and swaps a
 * button between two looks. The delayed click is a routine started on enabling and stopped on
 * disabling, so hiding the object cancels it. The shared lists keep one position, lastButton,
 * which both ways of running them move. The two looks need Init to record the first one before
 * SetIfOriginal or Toggle swaps them.
 */
#include "foundation/widgets/button_behaviors.h"

REGISTER_COMPONENT(AutoclickButtonAfterSeconds, FIELD(secondsBeforeClick), METHOD(ForceRefresh), METHOD(SimulateClickOnButton),
                   OPEN_TO_CONTENT);
REGISTER_RECORD(SharedButtonBehaviors::Behavior, FIELD(buttonName), FIELD(buttonBehaviors));
REGISTER_COMPONENT(SharedButtonBehaviors, FIELD(buttons), METHOD(ClickButton), METHOD(ClickNextButton), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ToggleButtonInfo, FIELD(button), FIELD(textColor), FIELD(bgColor), FIELD(text), FIELD(textTranslationToken),
                   FIELD(textComponent), FIELD(textTokenComponent), FIELD(buttonImageComponent), METHOD(SetIfOriginal), METHOD(Toggle),
                   OPEN_TO_CONTENT);

void AutoclickButtonAfterSeconds::OnEnable() {
    if (secondsBeforeClick >= 0) StartRoutine(ClickLater());
}

// Stops the old countdown first, or two would run side by side. A hidden object starts none here;
// enabling it does.
void AutoclickButtonAfterSeconds::ForceRefresh() {
    StopRoutines();
    if (object->IsActive()) OnEnable();
}

Routine AutoclickButtonAfterSeconds::ClickLater() {
    // At 0 there is no wait, so the click comes while OnEnable is still running.
    if (secondsBeforeClick > 0) co_await RealSeconds(secondsBeforeClick);
    SimulateClickOnButton();
}

void AutoclickButtonAfterSeconds::SimulateClickOnButton() {
    auto* button = Get<Button>();
    if (button && object->IsActive()) button->Click();  // also when it can't be pressed: the dialog must close
}

// Runs all entries of that name in list order and leaves lastButton at the last match. An unknown
// name leaves it as it was.
void SharedButtonBehaviors::ClickButton(std::string buttonName) {
    for (int i = 0; i < int(buttons.size()); ++i) {
        if (buttons[i].buttonName != buttonName) continue;
        lastButton = i;
        buttons[i].buttonBehaviors();
    }
}

void SharedButtonBehaviors::ClickNextButton() {
    if (buttons.empty()) return;
    // Steps before it runs: from the initial 0, a list of three runs as 1, 2, 0. An index beyond a
    // shortened list also wraps to 0.
    if (++lastButton >= int(buttons.size())) lastButton = 0;
    buttons[lastButton].buttonBehaviors();
}

// ---- two looks ----

void ToggleButtonInfo::OnStart() {
    Init();
    if (!textTokenComponent && !Trim(textTranslationToken).empty()) {
        LogError("[ToggleButtonInfoOnClick] Trying to set token for button w/o TextXMLToken component.");
    }
}

// Fills in the unset fields, then records the current look as the original, so it must run while
// that look is still shown.
void ToggleButtonInfo::Init() {
    if (!button) button = Get<Button>();
    if (!button) {
        LogError("[ToggleButtonInfoOnClick] Field 'button' cannot be null.");
        return;
    }
    if (!textComponent) textComponent = dynamic_cast<Label*>(button->caption.Get());  // an icon may stand before it
    if (!textComponent) textComponent = button->object->GetBelowWithInactive<Label>();
    if (!textTokenComponent) textTokenComponent = button->object->GetBelowWithInactive<TextXMLToken>();
    if (!buttonImageComponent) buttonImageComponent = button->object->GetBelowWithInactive<Image>();
    if (textComponent) {
        originalTextColor = textComponent->GetColor();
        originalText = textComponent->Text();
    }
    if (textTokenComponent) originalTextTranslationToken = textTokenComponent->token;
    if (buttonImageComponent) originalBgColor = buttonImageComponent->GetColor();
}

void ToggleButtonInfo::SetIfOriginal(bool isOriginal) {
    original = isOriginal;
    if (textComponent) {
        textComponent->SetColor(original ? originalTextColor : textColor);
        textComponent->SetText(original ? originalText : text);
    }
    if (textTokenComponent) textTokenComponent->token = original ? originalTextTranslationToken : textTranslationToken;
    if (buttonImageComponent) buttonImageComponent->SetColor(original ? originalBgColor : bgColor);
}
