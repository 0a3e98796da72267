#pragma once
#include "lesson_player/core/content_element.h"

// A word with its explanation, which the template opens and closes.
class QelMCTooltip : public QelModularContent {
public:
    Ref<RichLabel> title, text;
    int fontSize = 22;

    void Initialize(const TagProperties& properties) override;
    void DoneAppending() override;
};
