#pragma once
#include "engine/ui/button.h"
#include "lesson_player/core/content_element.h"

// Opens a web address in the system's browser.
class QelMCExternalLink : public QelModularContent {
public:
    Ref<RichLabel> text;
    Ref<Button> myOpenButton;
    float lastUsedPreference = 0;

    void Initialize(const TagProperties& properties) override;
    void AppendContent(const std::string& line) override;
    void DoneAppending() override;
    void OnUpdate() override;

private:
    void Open();
};
