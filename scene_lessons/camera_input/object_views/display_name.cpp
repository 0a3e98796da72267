/*
 * Asks LanguageManager for the model's name at each call, by dictionary and message; nothing is
 * cached here.
 */
#include "scene_lessons/camera_input/object_views/display_name.h"

#include "foundation/text/language_manager.h"

REGISTER_COMPONENT(MODisplayName, BASE(MOMenuBehaviour), FIELD(termDictionary), FIELD(termID), OPEN_TO_CONTENT);

std::string MODisplayName::GetDisplayName() const {
    return LanguageManager::GetMessage(termDictionary, termID, "Translation");
}
