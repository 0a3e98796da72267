/*
 * Holds the elements inside a container tag and writes them back between its start and its end.
 * Elements arrive through AddContentToDisplay, and ClosedTag finishes the reading once the last
 * one is there. Afterwards their own tools call back into the container to move or delete them.
 * The order in myContent2D is the order in which they are written.
 */
#include "authoring/lesson_editor/container_editor.h"

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/source_lines.h"
#include "authoring/lesson_editor/step_editor.h"
#include "authoring/lesson_editor/tag_specs.h"

REGISTER_COMPONENT(BasicContainerEditor, BASE(BasicModularContentEditor), FIELD(contentHolder2D));

void BasicContainerEditor::AddContentToDisplay(IQelModularContent* content) {
    content->SetHolder(this);
    content->SetParent(contentHolder2D ? contentHolder2D.Get() : MyRect(), false);
    // An element that comes after the container has got its step learns it here; those already
    // inside learn it from SetStepHolder. Either order works.
    if (auto* editor = content->GetGO()->Get<BasicModularContentEditor>()) editor->SetStepHolder(myStep);
    myContent2D.Add(content);
}

void BasicContainerEditor::ClosedTag() {
    EditorTagSpecs::GetInstance().TakeKeptLines(object);
    // The arrows depend on the number of elements, which is known only now.
    myContent2D.RefreshPlaces();
}

void BasicContainerEditor::Show() {
    for (const auto& each : myContent2D.All()) {
        if (each) each->Show();
    }
}

void BasicContainerEditor::Hide() {
    for (const auto& each : myContent2D.All()) {
        if (each) each->Hide();
    }
}

void BasicContainerEditor::SetStepHolder(QelMCStepEditor* step) {
    BasicModularContentEditor::SetStepHolder(step);
    for (const auto& each : myContent2D.All()) {
        auto* editor = each ? each->GetGO()->Get<BasicModularContentEditor>() : nullptr;
        if (editor) editor->SetStepHolder(step);
    }
}

void BasicContainerEditor::Move(IQelModularContent* content, int by) {
    // An element that is already at the end stays there, and the lesson doesn't count as altered.
    if (myContent2D.Move(content, by)) QelMCLessonEditor::LessonWasAltered();
}

void BasicContainerEditor::DeleteContent(IQelModularContent* content) {
    // Only elements of this list are destroyed. The list lets go first, so the arrows of the
    // others are already right when the object goes.
    if (!myContent2D.Remove(content)) return;
    content->GetGO()->Destroy();
    QelMCLessonEditor::LessonWasAltered();
}

std::string BasicContainerEditor::GetTextRepresentation() {
    // The container's own properties, words and blocks come first, then the elements in their
    // order, then the end.
    std::string text = WriteTag(object, tagNameOverride, objProperties, myContent, labels);
    WriteElements(text, myContent2D.All());
    WriteEnd(text, object);
    return text;
}
