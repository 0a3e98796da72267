/*
 * Looks up the scene's lesson manager by the name of its object and remembers it; while none is
 * known, each call searches again.
 */
#include "scene_lessons/framework/lesson_manager.h"

REGISTER_COMPONENT(UniqueLessonManager, FIELD(stepsSetup), FIELD(allRelevantObjects), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DefaultUniqueImplementation, BASE(UniqueLessonManager), FIELD(initialStep), OPEN_TO_CONTENT);

Ref<UniqueLessonManager> UniqueLessonManager::instance;

UniqueLessonManager* UniqueLessonManager::Instance() {
    if (instance) return instance;
    if (const SceneObject* holder = FindObject("UniqueLessonManager")) instance = holder->Get<UniqueLessonManager>();
    return instance;
}
