#pragma once
#include "engine/core/component.h"
#include "engine/ui/rect_transform.h"

// Keeps its object in the middle of that part of the screen's width where the lesson shows 3D, and wholly on the screen.
class InTheMiddleOfTheView : public Component {
public:
    using Place = RectTransform;

    float margin = 24;  // to the edges of the screen

    void OnStart() override { OnUpdate(); }
    void OnUpdate() override;
};
