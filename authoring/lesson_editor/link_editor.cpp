/*
 * Binds a text field to the url property of a link element, filling it on Initialize and writing
 * each edit back.
 */
#include "authoring/lesson_editor/link_editor.h"

#include "authoring/lesson_editor/lesson_editor.h"

REGISTER_COMPONENT(QelMCLinkEditor, BASE(BasicModularContentEditor), FIELD(linkInput));

void QelMCLinkEditor::Initialize(const TagProperties& properties) {
    BasicModularContentEditor::Initialize(properties);
    if (!linkInput) return;
    linkInput->SetTextSilently(properties.Get("url"));
    linkInput->onChange.Add(this, &QelMCLinkEditor::LinkValueChanged);
}

void QelMCLinkEditor::LinkValueChanged(const std::string& value) {
    // Typing " a|b " stores "a%7Cb"; the field itself keeps what was typed.
    objProperties.Set("url", ReplaceAll(std::string(Trim(value)), "|", "%7C"));  // the bar would end it in the file
    QelMCLessonEditor::LessonWasAltered();
}
