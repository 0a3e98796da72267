#pragma once
#include <string>
#include <vector>

#include "scene_lessons/framework/step_setup.h"

// Step actions that switch objects and components on and off.

class SSActivateGOs : public StepSetupObj {
public:
    std::vector<Ref<SceneObject>> objectsToActivate;
    bool deactivate = false;

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }
};

class SSDeactivateGOs : public StepSetupObj {
public:
    std::vector<Ref<SceneObject>> objectsToDeactivate;

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }
};

// For what had to be there while the scene was made, and is of no use afterwards.
class SSShutoffAfterInitialization : public StepSetupObj {
public:
    std::vector<Ref<SceneObject>> objectsToDeactivate;

    void EnterStep() override;
    void ExitStep() override {}
    void RefreshStep() override { EnterStep(); }
};

// Switches what is on off and on again, so that it begins anew.
class SSResetGOs : public StepSetupObj {
public:
    std::vector<Ref<SceneObject>> objectsToReset;

    void EnterStep() override;
    void ExitStep() override {}
    void RefreshStep() override { EnterStep(); }
};

struct ComponentTypes {
    std::string desiredType = "Type";  // a component's class
    std::vector<Ref<SceneObject>> objects;
    bool disable = false;
};

class SSActivateComponents : public StepSetupObj {
public:
    std::vector<ComponentTypes> typesToSearch;

    void EnterStep() override { Switch(true); }
    void ExitStep() override { Switch(false); }
    void RefreshStep() override { EnterStep(); }

private:
    void Switch(bool entering);
};
