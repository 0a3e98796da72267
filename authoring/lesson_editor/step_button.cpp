/*
 * Shows one step of a lesson as a button with its number, title and icons, and hands the author's
 * presses on to the lesson editor. Initialize has to run before any press arrives, because the
 * handlers go through the manager it stores. Moving, deleting and changing the current step are
 * left to that manager; this code changes only how the button looks. SetSelected draws the marks
 * of the chosen step and notes when its tools came out, and the two move handlers check that time
 * before they act.
 */
#include "authoring/lesson_editor/step_button.h"

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/texts.h"
#include "engine/render/sprite.h"
#include "foundation/screens/dialogs.h"

REGISTER_COMPONENT(EditorStepButtonGUIHandler, FIELD(myButton), FIELD(indexTxt), FIELD(titleTxt), FIELD(myIconForeground),
                   FIELD(myIconBackground), FIELD(defaultForeground), FIELD(defaultBackground), FIELD(selectionFeedback), FIELD(optionsPanel),
                   FIELD(moveBackBtn), FIELD(moveForwardBtn), FIELD(deleteBtn));

// The index is set before SetSelected runs, which needs it to decide whether the move buttons can
// be pressed.
void EditorStepButtonGUIHandler::Initialize(int index, QelMCLessonEditor* manager) {
    myManager = manager;
    ChangeIndex(index);
    if (myButton) myButton->onChange.Add(this, [this](bool) { Clicked(); });
    if (moveBackBtn) moveBackBtn->onClick.Add(this, &EditorStepButtonGUIHandler::UserRequestedToMoveBack);
    if (moveForwardBtn) moveForwardBtn->onClick.Add(this, &EditorStepButtonGUIHandler::UserRequestedToMoveForward);
    if (deleteBtn) deleteBtn->onClick.Add(this, &EditorStepButtonGUIHandler::UserRequestedToDeleteSlide);
    SetSelected(false);
}

// The index counts from 0 and the label from 1, so index 0 reads "1". The move buttons follow a
// new index only at the next SetSelected.
void EditorStepButtonGUIHandler::ChangeIndex(int newIndex) {
    myIndex = newIndex;
    if (indexTxt) indexTxt->SetText(Concat(newIndex + 1));
}

void EditorStepButtonGUIHandler::SetTitle(const std::string& newTitle) {
    if (!titleTxt) return;
    titleTxt->SetText(newTitle);
    titleTxt->object->SetActive(!newTitle.empty());
}

static void ShowIcon(const Ref<Image>& place, const std::shared_ptr<Sprite>& icon) {
    if (!place) return;
    place->SetSprite(icon);
    place->object->SetActive(icon != nullptr);
}

// Each icon falls back on its own default. If that is missing too, ShowIcon hides the image.
void EditorStepButtonGUIHandler::SetSlideIcons(const std::shared_ptr<Sprite>& foregroundIcon, const std::shared_ptr<Sprite>& backgroundIcon) {
    ShowIcon(myIconForeground, foregroundIcon ? foregroundIcon : defaultForeground);
    ShowIcon(myIconBackground, backgroundIcon ? backgroundIcon : defaultBackground);
}

void EditorStepButtonGUIHandler::SetSelected(bool selected) {
    // Must be read before the panel is switched on below. Choosing a step whose tools are already
    // out doesn't start the wait again. Tools that appear at 10.0 take no move before 10.4.
    if (selected && optionsPanel && !optionsPanel->IsActiveSelf()) selectedAt_ = RealTime();
    // Silently, because onChange leads to Clicked, which may call this method again.
    if (myButton) myButton->SetOnSilently(selected);
    if (selectionFeedback) selectionFeedback->SetActive(selected);
    if (optionsPanel) optionsPanel->SetActive(selected);
    if (moveBackBtn) moveBackBtn->SetInteractable(myIndex > 0);
    // Of three steps, index 0 can only go forward and index 2 only back.
    if (moveForwardBtn) moveForwardBtn->SetInteractable(myManager && myIndex < myManager->GetStepCount() - 1);
}

void EditorStepButtonGUIHandler::Clicked() {
    // The press may have switched the toggle off, so the current step is marked as chosen again.
    if (myManager->GetCurrentStep() == myIndex) return SetSelected(true);
    myManager->SelectStepToEdit(myIndex);
}

// The second press of somebody who presses twice isn't meant for them.
bool EditorStepButtonGUIHandler::IsFresh() const { return RealTime() < selectedAt_ + 0.4f; }

void EditorStepButtonGUIHandler::UserRequestedToMoveBack() {
    if (!IsFresh()) myManager->UserRequestedToMoveStepBack(myIndex);
}

void EditorStepButtonGUIHandler::UserRequestedToMoveForward() {
    if (!IsFresh()) myManager->UserRequestedToMoveStepForward(myIndex);
}

// Deleting needs no IsFresh, since the dialogue asks first. The index is read when the author
// confirms, so a ChangeIndex made in the meantime counts.
void EditorStepButtonGUIHandler::UserRequestedToDeleteSlide() {
    const Callback<> confirm(this, [this] { myManager->UserRequestedDeleteStep(myIndex); });
    const Callback<> cancel(this, [] { LogInfo("User Canceled delete"); });
    QelUIMessageHandler::CreateMessage(
        "ShortYesNoDialogue", EditorText("editorDeleteStepTitle", "Confirm delete"),
        EditorText("editorDeleteStepText", "This action will delete the selected slide. Action in irreversible."),
        EditorText("editorDelete", "Delete"), EditorText("editorCancel", "Cancel"), confirm, cancel);
}
