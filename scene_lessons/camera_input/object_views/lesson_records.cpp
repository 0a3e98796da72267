// Registered here and not beside the lesson manager, since they name things that only this module knows.
#include "scene_lessons/camera_input/object_views/selectable_object.h"
#include "scene_lessons/framework/lesson_manager.h"

REGISTER_RECORD(HighlightColorSetup, FIELD(selectable), FIELD(color), OPEN_TO_CONTENT);
REGISTER_RECORD(PropertySwitcherSetup, FIELD(selectable), FIELD(turnOn), OPEN_TO_CONTENT);
REGISTER_RECORD(AnimationControllerSetup, FIELD(animator), FIELD(setPlaying), FIELD(percentage), OPEN_TO_CONTENT);
REGISTER_RECORD(StepSetup, FIELD(stepID), FIELD(toSelect), FIELD(relevantObjects), FIELD(specificHtmlControls), FIELD(highlights),
                FIELD(details), FIELD(transparent), FIELD(animations), FIELD(hideAllOtherRelevantObjects),
                FIELD(unhighlightAllOtherHighlights), FIELD(specificBottomHtmlControls), OPEN_TO_CONTENT);

// The lambda is called on the spot, so the field "defaultSelect" is added to the registered class
// of UniqueLessonManager while the program's static variables are initialised. The bool it returns
// only gives that call a variable to initialise; nothing reads it, and maybe_unused keeps the
// compiler from warning about that.
[[maybe_unused]] static const bool hasDefault = [] {
    registration::FieldItem<UniqueLessonManager>("defaultSelect", &UniqueLessonManager::defaultSelect)(ClassOf<UniqueLessonManager>());
    return true;
}();
