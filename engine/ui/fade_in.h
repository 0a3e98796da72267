#pragma once
#include "engine/core/component.h"
#include "engine/ui/rect_transform.h"

// Lets its object appear softly, which also hides a first frame in which sizes still settle.
class FadeIn : public Component {
public:
    using Place = RectTransform;

    float seconds = 0.2f;

    void OnEnable() override;
    void OnDisable() override;

private:
    Routine Appear();
};
