#pragma once
#include "engine/ui/rect_transform.h"

// The surface that hook controls share when they follow each other in a step's text. Buttons stand in rows of two.
class HookPanel : public Component {
public:
    using Place = RectTransform;

    Ref<SceneObject> row;  // copied for the buttons

    // Where the next control of that content goes: a panel at its end, made when it needs one.
    static RectTransform* RoomIn(RectTransform* content, bool isButton);

private:
    RectTransform* RoomFor(bool isButton);
};
