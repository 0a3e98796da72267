#pragma once
#include "engine/ui/label.h"

// Gives the label beside it the size of lesson texts, which follows the learner's factor.
class LessonTextSize : public Component {
public:
    float share = 1;  // of the size of plain text

    void OnEnable() override { Apply(); }
    void OnUpdate() override { Apply(); }

private:
    void Apply();
    float applied_ = 0;
};
