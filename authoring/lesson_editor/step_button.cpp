#include "authoring/lesson_editor/step_button.h"

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/texts.h"
#include "foundation/screens/dialogs.h"

REGISTER_COMPONENT(EditorStepButtonGUIHandler, FIELD(myButton), FIELD(indexTxt), FIELD(titleTxt), FIELD(selectionFeedback),
                   FIELD(optionsPanel), FIELD(moveBackBtn), FIELD(moveForwardBtn), FIELD(deleteBtn));

void EditorStepButtonGUIHandler::Initialize(int index, QelMCLessonEditor* manager) {
    myManager = manager;
    ChangeIndex(index);
    if (myButton) myButton->onChange.Add(this, [this](bool) { Clicked(); });
    if (moveBackBtn) moveBackBtn->onClick.Add(this, &EditorStepButtonGUIHandler::UserRequestedToMoveBack);
    if (moveForwardBtn) moveForwardBtn->onClick.Add(this, &EditorStepButtonGUIHandler::UserRequestedToMoveForward);
    if (deleteBtn) deleteBtn->onClick.Add(this, &EditorStepButtonGUIHandler::UserRequestedToDeleteSlide);
    SetSelected(false);
}

void EditorStepButtonGUIHandler::ChangeIndex(int newIndex) {
    myIndex = newIndex;
    if (indexTxt) indexTxt->SetText(Concat(newIndex + 1));
}

void EditorStepButtonGUIHandler::SetTitle(const std::string& newTitle) {
    if (!titleTxt) return;
    titleTxt->SetText(newTitle);
    titleTxt->object->SetActive(!newTitle.empty());
}

void EditorStepButtonGUIHandler::SetSelected(bool selected) {
    if (myButton) myButton->SetOnSilently(selected);
    if (selectionFeedback) selectionFeedback->SetActive(selected);
    if (optionsPanel) optionsPanel->SetActive(selected);
    if (moveBackBtn) moveBackBtn->SetInteractable(myIndex > 0);
    if (moveForwardBtn) moveForwardBtn->SetInteractable(myManager && myIndex < myManager->GetStepCount() - 1);
}

void EditorStepButtonGUIHandler::Clicked() {
    if (myManager->GetCurrentStep() == myIndex) return SetSelected(true);
    myManager->SelectStepToEdit(myIndex);
}

void EditorStepButtonGUIHandler::UserRequestedToMoveBack() { myManager->UserRequestedToMoveStepBack(myIndex); }
void EditorStepButtonGUIHandler::UserRequestedToMoveForward() { myManager->UserRequestedToMoveStepForward(myIndex); }

void EditorStepButtonGUIHandler::UserRequestedToDeleteSlide() {
    const Callback<> confirm(this, [this] { myManager->UserRequestedDeleteStep(myIndex); });
    const Callback<> cancel(this, [] { LogInfo("User Canceled delete"); });
    QelUIMessageHandler::CreateMessage(
        "ShortYesNoDialogue", EditorText("editorDeleteStepTitle", "Confirm delete"),
        EditorText("editorDeleteStepText", "This action will delete the selected slide. Action in irreversible."),
        EditorText("editorDelete", "Delete"), EditorText("editorCancel", "Cancel"), confirm, cancel);
}
