#pragma once
#include "engine/core/component.h"

// A press here or below leads the keyboard to another object: who uses the tools of a text goes on writing it.
class PressFocuses : public Component {
public:
    Ref<SceneObject> target;
};
