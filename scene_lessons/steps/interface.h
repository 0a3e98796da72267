#pragma once
#include <string>

#include "scene_lessons/framework/step_setup.h"

// Step actions on what stands around the scene.

class SSSetTipActive : public StepSetupObj {
public:
    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }
};

// Opens the step's pedagogical pop-up as if its button were pressed.
class SSClickPedagogicalPopup : public StepSetupObj {
public:
    float delayInSeconds = 0;
    bool onlyAtFirstAccess = true;

    void EnterStep() override;
    void ExitStep() override;
    Routine SimulatePedagogicalClickAfterDelay();

private:
    bool hasBeenAccessed = false;
};

// Offers the pop-ups of another step.
class SSPopUpTriggerButton : public StepSetupObj {
public:
    std::string virtualStepID;

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }
};
