#include "scene_lessons/camera_input/object_views/view_mode.h"

#include "foundation/text/language_manager.h"

REGISTER_RECORD(ViewMode, FIELD(menuName), FIELD(dictionaryFileName), FIELD(ToSelect), FIELD(otherActives), FIELD(id), OPEN_TO_CONTENT);

std::string ViewMode::usingName() const { return LanguageManager::GetMessage(dictionaryFileName, menuName, "Translation"); }
