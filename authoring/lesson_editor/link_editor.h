#pragma once
#include "authoring/lesson_editor/content_editor.h"

// Edits a link: the words that learners read, and the address behind them.
class QelMCLinkEditor : public BasicModularContentEditor {
public:
    Ref<InputField> linkInput;

    void Initialize(const TagProperties& properties) override;
    void LinkValueChanged(const std::string& value);
};
