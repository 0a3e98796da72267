#include "foundation/widgets/button_behaviors.h"

REGISTER_COMPONENT(AutoclickButtonAfterSeconds, FIELD(secondsBeforeClick), METHOD(ForceRefresh), METHOD(SimulateClickOnButton),
                   OPEN_TO_CONTENT);
REGISTER_RECORD(SharedButtonBehaviors::Behavior, FIELD(buttonName), FIELD(buttonBehaviors));
REGISTER_COMPONENT(SharedButtonBehaviors, FIELD(buttons), METHOD(ClickButton), METHOD(ClickNextButton), OPEN_TO_CONTENT);

void AutoclickButtonAfterSeconds::OnEnable() {
    if (secondsBeforeClick >= 0) StartRoutine(ClickLater());
}

void AutoclickButtonAfterSeconds::ForceRefresh() {
    StopRoutines();
    if (object->IsActive()) OnEnable();
}

Routine AutoclickButtonAfterSeconds::ClickLater() {
    if (secondsBeforeClick > 0) co_await RealSeconds(secondsBeforeClick);
    SimulateClickOnButton();
}

void AutoclickButtonAfterSeconds::SimulateClickOnButton() {
    auto* button = Get<Button>();
    if (button && object->IsActive()) button->Click();  // also when it can't be pressed: the dialog must close
}

void SharedButtonBehaviors::ClickButton(std::string buttonName) {
    for (int i = 0; i < int(buttons.size()); ++i) {
        if (buttons[i].buttonName != buttonName) continue;
        lastButton = i;
        buttons[i].buttonBehaviors();
    }
}

void SharedButtonBehaviors::ClickNextButton() {
    if (buttons.empty()) return;
    if (++lastButton >= int(buttons.size())) lastButton = 0;
    buttons[lastButton].buttonBehaviors();
}
