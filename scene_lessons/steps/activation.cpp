/*
 * Carries out step actions that switch scene objects or their components when a step is entered,
 * and for some of them back when it is left. A refresh runs the entering part again, so that has
 * to bear being repeated.
 */
#include "scene_lessons/steps/activation.h"

#include "scene_lessons/steps/present.h"

REGISTER_COMPONENT(SSActivateGOs, BASE(StepSetupObj), FIELD(objectsToActivate), FIELD(deactivate), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSDeactivateGOs, BASE(StepSetupObj), FIELD(objectsToDeactivate), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSShutoffAfterInitialization, BASE(StepSetupObj), FIELD(objectsToDeactivate), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSResetGOs, BASE(StepSetupObj), FIELD(objectsToReset), OPEN_TO_CONTENT);
// A record, not a component: it exists only as an element of typesToSearch.
REGISTER_RECORD(ComponentTypes, FIELD(desiredType), FIELD(objects), FIELD(disable), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSActivateComponents, BASE(StepSetupObj), FIELD(typesToSearch), OPEN_TO_CONTENT);

// Logs one warning per empty entry, naming the object that holds the action, as the entry has no
// name.
static void WarnOfMissing(const std::vector<Ref<SceneObject>>& objects, const StepSetupObj& action) {
    for (const auto& each : objects) {
        if (!each) LogWarning("NULL GO ", action.object->Name());
    }
}

static void SetActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    ForEachPresent(objects, [&](SceneObject& each) { each.SetActive(active); });
}

void SSActivateGOs::EnterStep() {
    WarnOfMissing(objectsToActivate, *this);
    SetActive(objectsToActivate, !deactivate);
}
// Sets the opposite of EnterStep, not the earlier state: what was already on before the step is
// off after it.
void SSActivateGOs::ExitStep() { SetActive(objectsToActivate, deactivate); }

void SSDeactivateGOs::EnterStep() { SetActive(objectsToDeactivate, false); }
void SSDeactivateGOs::ExitStep() { SetActive(objectsToDeactivate, true); }

void SSShutoffAfterInitialization::EnterStep() {
    WarnOfMissing(objectsToDeactivate, *this);
    SetActive(objectsToDeactivate, false);
}

void SSResetGOs::EnterStep() {
    WarnOfMissing(objectsToReset, *this);
    ForEachPresent(objectsToReset, [](SceneObject& each) {
        // What is switched off itself stays off.
        if (!each.IsActiveSelf()) return;
        each.SetActive(false);
        each.SetActive(true);
    });
}

void SSActivateComponents::Switch(bool entering) {
    for (const ComponentTypes& types : typesToSearch) {
        const ClassInfo* type = FindClass(types.desiredType);
        if (!type) continue;
        ForEachPresent(types.objects, [&](SceneObject& each) {
            // Entering enables unless disable is set; leaving does the reverse. Unknown classes
            // and objects without the component are passed over.
            if (Component* component = each.Get(*type)) component->SetEnabled(entering != types.disable);
        });
    }
}
