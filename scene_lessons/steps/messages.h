#pragma once
#include <string>
#include <vector>

#include "scene_lessons/framework/step_setup.h"

// Sends an object a message at each phase of its step; nobody needs to answer.
class SSSendMessage : public StepSetupObj {
public:
    Ref<SceneObject> messageTarget;
    std::string sendOnEnter, sendOnExit, sendOnRefresh, sendOnInterrupt;
    std::string onEnterParamenter, onExitParamenter, onRefreshParameter, onInterruptParamenter;  // empty: without one

    void EnterStep() override { Send(sendOnEnter, onEnterParamenter); }
    void ExitStep() override { Send(sendOnExit, onExitParamenter); }
    void RefreshStep() override { Send(sendOnRefresh, onRefreshParameter); }
    void InterruptStep() override { Send(sendOnInterrupt, onInterruptParamenter); }

private:
    void Send(const std::string& message, const std::string& parameter);
};

class SSSendFloatMessage : public StepSetupObj {
public:
    Ref<SceneObject> messageTarget;
    std::string sendOnEnter, sendOnExit, sendOnRefresh, sendOnInterrupt;
    float onEnterParamenter = 0, onExitParamenter = 0, onRefreshParameter = 0, onInterruptParamenter = 0;

    void EnterStep() override { Send(sendOnEnter, onEnterParamenter); }
    void ExitStep() override { Send(sendOnExit, onExitParamenter); }
    void RefreshStep() override { Send(sendOnRefresh, onRefreshParameter); }
    void InterruptStep() override { Send(sendOnInterrupt, onInterruptParamenter); }

private:
    void Send(const std::string& message, float parameter);
};

// Lets the actions of other objects enter a little later when the learner comes from certain steps: what these have
// begun can then come to its end. They are always entered before they are left.
class SSDelayedSetup : public StepSetupObj {
public:
    std::vector<std::string> stepsToTriggerSlowTransition;
    bool alwaysTrigger = false;
    std::vector<Ref<SceneObject>> dependents;
    float delayForSlow = 1;  // seconds

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override;
    void InterruptStep() override;
    Routine WaitAndSetup();

private:
    void Complete();

    bool doneEntry = true;
};
