#pragma once
#include "engine/core/component.h"

// Shows a note as long as nothing is seen in a list, and another one otherwise.
class NoteWhileEmpty : public Component {
public:
    Ref<SceneObject> list, note, otherwise;

    void OnUpdate() override;
};
