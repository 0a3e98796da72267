#pragma once
#include <string>
#include <vector>

#include "scene_lessons/framework/step_setup.h"
#include "scene_lessons/interface/object_menus/info_panel.h"

// Step actions on what stands around the scene.

class SSHideText : public StepSetupObj {
public:
    void EnterStep() override;
    void ExitStep() override;

private:
    bool wasOn = false;  // until the step hides it
};

class SSHideZoomBar : public StepSetupObj {
public:
    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }

private:
    Ref<SceneObject> zoomBar;
};

class SSSetTipActive : public StepSetupObj {
public:
    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }
};

class SSShowInfo : public StepSetupObj {
public:
    std::vector<Ref<MOInfoPanel>> ObjectsWithInfo;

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
    Routine OfferOnceMore();
};
