#include "scene_lessons/framework/lesson_interface.h"

static LessonInterface neutral;
static LessonInterface* current = &neutral;

LessonInterface& LessonInterface::Get() { return *current; }

void LessonInterface::Set(LessonInterface* lessonInterface) { current = lessonInterface ? lessonInterface : &neutral; }
