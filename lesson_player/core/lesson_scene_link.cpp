/*
 * Hands out the scene last set, not owned here, or a neutral one.
 */
#include "lesson_player/core/lesson_scene_link.h"

static LessonScene* current;

void LessonScene::Set(LessonScene* scene) { current = scene; }

LessonScene& LessonScene::Get() {
    static LessonScene neutral;
    return current ? *current : neutral;
}
