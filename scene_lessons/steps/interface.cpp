#include "scene_lessons/steps/interface.h"

#include "scene_lessons/framework/lesson_interface.h"

REGISTER_COMPONENT(SSSetTipActive, BASE(StepSetupObj), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSClickPedagogicalPopup, BASE(StepSetupObj), FIELD(delayInSeconds), FIELD(onlyAtFirstAccess),
                   METHOD(SimulatePedagogicalClickAfterDelay), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSPopUpTriggerButton, BASE(StepSetupObj), FIELD(virtualStepID), OPEN_TO_CONTENT);

void SSSetTipActive::EnterStep() { LessonInterface::Get().ShowToggleTips(true); }
void SSSetTipActive::ExitStep() { LessonInterface::Get().ShowToggleTips(false); }

void SSClickPedagogicalPopup::EnterStep() {
    if (!onlyAtFirstAccess || !hasBeenAccessed) StartRoutine("SimulatePedagogicalClickAfterDelay");
}

void SSClickPedagogicalPopup::ExitStep() { StopRoutine("SimulatePedagogicalClickAfterDelay"); }

Routine SSClickPedagogicalPopup::SimulatePedagogicalClickAfterDelay() {
    if (delayInSeconds > 0) co_await Seconds(delayInSeconds);
    LessonInterface::Get().PressPedagogicalPopUp();
    hasBeenAccessed = true;
}

void SSPopUpTriggerButton::EnterStep() { LessonInterface::Get().SetUpPopUps(virtualStepID); }
void SSPopUpTriggerButton::ExitStep() { LessonInterface::Get().SetUpPopUps(""); }
