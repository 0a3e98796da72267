#include "engine/core/world.h"
#include "lesson_player/core/step.h"
#include "scene_lessons/framework/lesson_manager.h"
#include "scene_lessons/framework/step_setup.h"

// Steps of modular lessons reach the set-ups of the scene that they are shown in, where it has any.
static void FollowModularStep(const std::string& stepID) {
    if (StepSetupManager* manager = StepSetupManager::Existing()) {
        manager->initialStepID.clear();
        manager->DoSelectStep(stepID);
    }
    if (UniqueLessonManager* lesson = UniqueLessonManager::Instance()) lesson->StepWasSelected(stepID);
}

[[maybe_unused]] static const bool follows = (OnLessonStepShown().Add(App(), &FollowModularStep), true);
