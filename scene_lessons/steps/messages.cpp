/*
 * Passes the phases of a step on to other objects, either as named messages or by running the step
 * actions these objects hold. The message actions send at once, while SSDelayedSetup may hold its
 * entry back in a routine. Its flag doneEntry links the phases: EnterStep clears it, and Complete
 * enters the dependents only if it is still clear, whether the routine, an exit or an interruption
 * gets there first.
 */
#include "scene_lessons/steps/messages.h"

#include <algorithm>

#include "scene_lessons/steps/present.h"

#define PHASES METHOD_NAME(sendOnEnter), METHOD_NAME(sendOnExit), METHOD_NAME(sendOnRefresh), METHOD_NAME(sendOnInterrupt), \
               FIELD(onEnterParamenter), FIELD(onExitParamenter), FIELD(onRefreshParameter), FIELD(onInterruptParamenter)
REGISTER_COMPONENT(SSSendMessage, BASE(StepSetupObj), FIELD(messageTarget), PHASES, OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSSendFloatMessage, BASE(StepSetupObj), FIELD(messageTarget), PHASES, OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSDelayedSetup, BASE(StepSetupObj), FIELD(stepsToTriggerSlowTransition), FIELD(alwaysTrigger), FIELD(dependents),
                   FIELD(delayForSlow), METHOD(WaitAndSetup), OPEN_TO_CONTENT);

void SSSendMessage::Send(const std::string& message, const std::string& parameter) {
    if (!messageTarget || message.empty()) return;
    // An empty parameter can't be sent as such, as it stands for none.
    messageTarget->SendMessage(message, parameter.empty() ? Argument() : Argument(parameter));
}

void SSSendFloatMessage::Send(const std::string& message, float parameter) {
    // Unlike an empty string above, a parameter of 0 is sent as a value.
    if (messageTarget && !message.empty()) messageTarget->SendMessage(message, parameter);
}

void SSDelayedSetup::EnterStep() {
    doneEntry = false;
    const bool isSlow = alwaysTrigger || std::ranges::count(stepsToTriggerSlowTransition, StepSetupManager::GetLastSetupDone());
    if (isSlow && object->IsActive()) {  // an object that is switched off can't wait
        StartRoutine("WaitAndSetup");
    } else {
        Complete();
    }
}

Routine SSDelayedSetup::WaitAndSetup() {
    co_await Seconds(delayForSlow);
    Complete();
}

void SSDelayedSetup::Complete() {
    // The flag is set before the dependents run, so a call that comes back here meanwhile doesn't
    // enter them twice.
    if (!std::exchange(doneEntry, true)) ForEachAction(dependents, &StepSetupObj::EnterStep);
}

void SSDelayedSetup::ExitStep() {
    // If the delay is 1 second and the exit comes after 0.4, the dependents are entered here and
    // left right afterwards.
    StopRoutine("WaitAndSetup");
    Complete();
    ForEachAction(dependents, &StepSetupObj::ExitStep);
}

void SSDelayedSetup::InterruptStep() {
    StopRoutine("WaitAndSetup");
    Complete();
    ForEachAction(dependents, &StepSetupObj::InterruptStep);
}

void SSDelayedSetup::RefreshStep() { ForEachAction(dependents, &StepSetupObj::RefreshStep); }
