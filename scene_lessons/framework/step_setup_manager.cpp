/*
 * Passes a selected step to the scene's manager or keeps the latest one until OnCreate registers a
 * manager, and finds a lesson's own logic by its object's name.
 */
#include "scene_lessons/framework/step_setup_manager.h"

REGISTER_COMPONENT(StepSetupManager);
REGISTER_COMPONENT(UniqueLessonManager);

Ref<StepSetupManager> StepSetupManager::instance;
std::string StepSetupManager::stepSelectedBeforeInstance;
Ref<UniqueLessonManager> UniqueLessonManager::known;

void StepSetupManager::SelectStep(const std::string& stepID) {
    if (instance) {
        instance->StepWasSelected(stepID);
    } else {
        stepSelectedBeforeInstance = stepID;
    }
}

void StepSetupManager::OnCreate() {
    instance = this;
    // The id is taken out before it is passed on, so a manager created later doesn't receive it
    // again.
    const std::string waiting = std::exchange(stepSelectedBeforeInstance, "");
    if (!waiting.empty()) StepWasSelected(waiting);
}

UniqueLessonManager* UniqueLessonManager::Instance() {
    if (!known) {
        SceneObject* object = FindObject("UniqueLessonManager");
        known = object ? object->Get<UniqueLessonManager>() : nullptr;
    }
    return known;
}
