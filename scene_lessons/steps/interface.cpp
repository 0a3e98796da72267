/*
 * Lets steps hide, show or press parts of the interface around the scene. Entering changes a
 * panel, control or pop-up, and leaving undoes it or stops what is still waiting. The two pop-up
 * actions work through routines started and stopped by name, so those strings must match the
 * method names.
 */
#include "scene_lessons/steps/interface.h"

#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/framework/lesson_interface.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "scene_lessons/steps/present.h"

REGISTER_COMPONENT(SSHideText, BASE(StepSetupObj), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSHideZoomBar, BASE(StepSetupObj), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSSetTipActive, BASE(StepSetupObj), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSShowInfo, BASE(StepSetupObj), FIELD(ObjectsWithInfo), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSClickPedagogicalPopup, BASE(StepSetupObj), FIELD(delayInSeconds), FIELD(onlyAtFirstAccess),
                   METHOD(SimulatePedagogicalClickAfterDelay), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSPopUpTriggerButton, BASE(StepSetupObj), FIELD(virtualStepID), METHOD(OfferOnceMore), OPEN_TO_CONTENT);

// ---- panels and controls ----

void SSHideText::EnterStep() {
    // Keeps the first answer: a second entry finds the text already hidden, and a plain assignment
    // would then forget to show it again on exit.
    wasOn |= ContentMenu::IsShowing();
    ContentMenu::Hide();
}

void SSHideText::ExitStep() {
    if (std::exchange(wasOn, false)) ContentMenu::Show();
}

void SSHideZoomBar::EnterStep() {
    const SceneObject* menu = InterfaceInitializer::Instance()->GetZoomBar();
    if (!menu || !menu->ChildCount()) return;
    // Remembered so that the exit switches on the same child that was switched off here.
    zoomBar = menu->Child(0);
    zoomBar->SetActive(false);
}

void SSHideZoomBar::ExitStep() {
    if (zoomBar) zoomBar->SetActive(true);
}

void SSSetTipActive::EnterStep() { LessonInterface::Get().ShowToggleTips(true); }
void SSSetTipActive::ExitStep() { LessonInterface::Get().ShowToggleTips(false); }

void SSShowInfo::EnterStep() { ForEachPresent(ObjectsWithInfo, [](MOInfoPanel& panel) { panel.ToggleOn(); }); }
void SSShowInfo::ExitStep() { ForEachPresent(ObjectsWithInfo, [](MOInfoPanel& panel) { panel.ToggleOff(); }); }

// ---- pop-ups ----

void SSClickPedagogicalPopup::EnterStep() {
    if (!onlyAtFirstAccess || !hasBeenAccessed) StartRoutine("SimulatePedagogicalClickAfterDelay");
}

void SSClickPedagogicalPopup::ExitStep() { StopRoutine("SimulatePedagogicalClickAfterDelay"); }

Routine SSClickPedagogicalPopup::SimulatePedagogicalClickAfterDelay() {
    if (delayInSeconds > 0) co_await Seconds(delayInSeconds);
    LessonInterface::Get().PressPedagogicalPopUp();
    // Set only after the press. Leaving one second into a delay of two stops the routine, so the
    // next entry tries again even with onlyAtFirstAccess.
    hasBeenAccessed = true;
}

void SSPopUpTriggerButton::EnterStep() {
    LessonInterface::Get().SetUpPopUps(virtualStepID);
    StartRoutine("OfferOnceMore");
}

// Whoever selected the step offers its own pop-ups right after this action.
Routine SSPopUpTriggerButton::OfferOnceMore() {
    co_await NextFrame();
    LessonInterface::Get().SetUpPopUps(virtualStepID);
}

void SSPopUpTriggerButton::ExitStep() {
    // Stopped first, or the repeat waiting for the next frame would offer the other step's pop-ups
    // after this one was left.
    StopRoutine("OfferOnceMore");
    LessonInterface::Get().SetUpPopUps("");
}
