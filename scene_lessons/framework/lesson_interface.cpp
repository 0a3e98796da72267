/*
 * Keeps the interface in use behind a pointer that is never null.
 */
#include "scene_lessons/framework/lesson_interface.h"

#include "engine/core/component.h"

REGISTER_RECORD(ToggleMenuButtonSpec, FIELD(id), FIELD(text), OPEN_TO_CONTENT);

static LessonInterface neutral;
static LessonInterface* current = &neutral;

LessonInterface& LessonInterface::Get() { return *current; }

// Not owned: set null before the object goes.
void LessonInterface::Set(LessonInterface* lessonInterface) { current = lessonInterface ? lessonInterface : &neutral; }
