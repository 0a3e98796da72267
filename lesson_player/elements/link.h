#pragma once
#include "engine/ui/button.h"
#include "lesson_player/core/content_element.h"

// Opens a web address in the system's browser.
class QelMCExternalLink : public QelModularContent {
public:
    Ref<RichLabel> text;
    Ref<Button> myOpenButton;

    void Initialize(const TagProperties& properties) override;
    void AppendContent(const std::string& line) override;
    void DoneAppending() override;

private:
    void Open();

    std::string lines_;  // until all have come
};
