#pragma once
#include "engine/core/component.h"
#include "engine/ui/rect_transform.h"

// For those who design controls: beside its first child, which holds controls as they are, it shows copies of them
// under the pointer, pressed, disabled and with the keyboard focus.
class ControlStates : public Component {
public:
    using Place = RectTransform;

    void OnStart() override;
};
