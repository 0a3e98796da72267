#pragma once
#include "lesson_player/core/content_element.h"

// Shows a ready-made template in a step.
class QelMCObject : public QelModularContent {
public:
    void Initialize(const TagProperties& properties) override;
};
