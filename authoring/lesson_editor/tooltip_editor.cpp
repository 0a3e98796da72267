/*
 * Edits a tooltip's title and text, which are stored as labels of the tag. DoneAppending copies
 * the labels into the two fields, and GetTextRepresentation copies the fields back before writing
 * the tag.
 */
#include "authoring/lesson_editor/tooltip_editor.h"

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/source_lines.h"

REGISTER_COMPONENT(QelMCTooltipEditor, BASE(BasicModularContentEditor), FIELD(titleInput), FIELD(textInput));

void QelMCTooltipEditor::Initialize(const TagProperties& properties) {
    BasicModularContentEditor::Initialize(properties);
    for (InputField* input : {titleInput.Get(), textInput.Get()}) {
        if (input) input->onChange.Add(this, [](const std::string&) { QelMCLessonEditor::LessonWasAltered(); });
    }
}

// If several labels share a type, the last one ends up in the field.
void QelMCTooltipEditor::DoneAppending() {
    for (const MCLabel& label : labels) {
        if (label.Type() == "title" && titleInput) titleInput->SetTextSilently(label.content);
        if (label.Type() == "text" && textInput) textInput->SetTextSilently(label.content);
    }
}

// Writes to every label of the type, so with titles "A" and "B" the field shows "B" and both are
// then written as "B". Labels of other types stay as they are.
void QelMCTooltipEditor::WriteLabel(const std::string& type, const std::string& content) {
    bool isThere = false;
    for (MCLabel& label : labels) {
        if (label.Type() != type) continue;
        label.content = content;
        isThere = true;
    }
    if (!isThere) labels.push_back({{{"type", type}}, content});
}

std::string QelMCTooltipEditor::GetTextRepresentation() {
    // Without a field its labels are left alone and written as they were read.
    if (titleInput) WriteLabel("title", titleInput->Text());
    if (textInput) WriteLabel("text", textInput->Text());
    return WriteTag(object, "Tooltip", objProperties, myContent, labels);  // no lesson shows the content, but the author wrote it
}
