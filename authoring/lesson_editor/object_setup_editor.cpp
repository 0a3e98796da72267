#include "authoring/lesson_editor/object_setup_editor.h"

#include "authoring/lesson_editor/source_lines.h"

REGISTER_COMPONENT(QelMCObjectSetupEditor, BASE(BasicModularContentEditor), FIELD(title));

void QelMCObjectSetupEditor::Initialize(const TagProperties& properties) {
    BasicModularContentEditor::Initialize(properties);
    if (title) title->SetText(GetID().empty() ? GetSource() : GetID());
}

std::string QelMCObjectSetupEditor::GetTextRepresentation() {
    return WriteTag(object, "3DObject", objProperties, myContent, labels);
}
