#include "authoring/lesson_editor/hook_editor.h"

REGISTER_COMPONENT(QelMC3DHookEditor, BASE(BasicModularContentEditor));
