#pragma once
#include "engine/ui/input_field.h"

// Words in the learner's drawing, written in the field beside it: the field is as wide as they are, and stays on the screen.
class DrawnWords : public Component {
public:
    using Place = RectTransform;

    float smallestWidth = 64;  // wide enough for a finger

    void OnStart() override;

private:
    void Fit();
};
