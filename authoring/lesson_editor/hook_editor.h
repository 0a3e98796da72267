#pragma once
#include "authoring/lesson_editor/content_editor.h"

// A control with which learners change a 3D object of the step. So far only its caption can be edited.
class QelMC3DHookEditor : public BasicModularContentEditor {
public:
    void CreateHookToObject3D() {}  // once its step has all its objects
    void RefreshHook() {}           // the objects have changed
};
