/*
 * Declares the editor of a tooltip, whose two fields stand for the "title" and "text" labels of
 * its tag.
 */
#pragma once
#include "authoring/lesson_editor/content_editor.h"

// Edits a word and its explanation.
class QelMCTooltipEditor : public BasicModularContentEditor {
public:
    Ref<InputField> titleInput, textInput;

    void Initialize(const TagProperties& properties) override;
    void DoneAppending() override;
    std::string GetTextRepresentation() override;

private:
    void WriteLabel(const std::string& type, const std::string& content);
};
