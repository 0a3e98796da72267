#pragma once
#include "engine/core/component.h"

// Shows a note as long as nothing is seen in a list.
class NoteWhileEmpty : public Component {
public:
    Ref<SceneObject> list, note;

    void OnUpdate() override;
};
