/*
 * Turns one step of a lesson into things the author can edit, and turns them back into text. While
 * a step is read, AddContentToDisplay sorts its elements into an ordered list and a separate list
 * of 3D objects, and ClosedTag then does what needs all of them. Later additions by the author
 * take the same way through AddNew. GetTextRepresentation writes tag, stray text and labels first,
 * then the ordered elements, then the 3D objects. What the author changes is reported to the
 * lesson editor, so that it knows of the alteration.
 */
#include "authoring/lesson_editor/step_editor.h"

#include <algorithm>

#include "authoring/lesson_editor/audio_editor.h"
#include "authoring/lesson_editor/hook_editor.h"
#include "authoring/lesson_editor/image_editor.h"
#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/object_setup_editor.h"
#include "authoring/lesson_editor/source_lines.h"
#include "authoring/lesson_editor/table_editor.h"
#include "authoring/lesson_editor/tag_specs.h"
#include "lesson_player/core/content_element.h"
#include "lesson_player/core/step.h"

REGISTER_COMPONENT(QelMCStepEditor, FIELD(contentHolder2D), FIELD(contentHolder3D), FIELD(contentScroll), FIELD(stepTitleInput),
                   FIELD(addTextButton), FIELD(addTooltipButton), FIELD(addImageButton), FIELD(addAudioButton), FIELD(addTableButton),
                   FIELD(addFootnoteButton), FIELD(add3DObjectButton), FIELD(add3DHookButton), FIELD(editorModeCamera),
                   FIELD(objectModeCamera));

// ---- reading ----

void QelMCStepEditor::Initialize(const TagProperties& properties) {
    objProperties = properties;
    labels.clear();
    const auto wire = [this](Button* button, void (QelMCStepEditor::*action)()) {
        if (button) button->onClick.Add(this, action);
    };
    wire(addTextButton, &QelMCStepEditor::AddTextButtonClicked);
    wire(addTooltipButton, &QelMCStepEditor::AddTooltipButtonClicked);
    wire(addImageButton, &QelMCStepEditor::AddImageButtonClicked);
    wire(addAudioButton, &QelMCStepEditor::AddAudioButtonClicked);
    wire(addTableButton, &QelMCStepEditor::AddTableButtonClicked);
    wire(addFootnoteButton, &QelMCStepEditor::AddFootnoteButtonClicked);
    if (stepTitleInput) stepTitleInput->onChange.Add(this, &QelMCStepEditor::StepTitleChanged);
    WireObjectTools();
}

// The lesson is looked up on the holder's own object. The holder is kept even if no lesson is
// found there, so whoever uses myLesson has to check it.
void QelMCStepEditor::SetHolder(IQelMCDisplay* newHolder) {
    myLesson = newHolder ? newHolder->GetGO()->Get<QelMCLessonEditor>() : nullptr;
    if (!myLesson) LogError("Step holder set to something different than a lesson, could cause problems.");
    holder = newHolder;
}

void QelMCStepEditor::SetParent(RectTransform* parent, bool zeroOffset) { PlaceInside(object, parent, zeroOffset); }

void QelMCStepEditor::AppendContent(const std::string& content) {
    if (Trim(content).empty()) return;
    LogError("A [Panel] should not receive extra text content. Did you forget to add a [Text] or use // to comment? \n Content: ", content);
    // Kept, so that text without an element still returns to the file through
    // GetTextRepresentation.
    strayText += (strayText.empty() ? "" : "\n") + FromContentLines(content);
}

// The pointer leads into the labels vector, and a later push_back there may invalidate it. Fetch
// it anew instead of storing it.
MCLabel* QelMCStepEditor::TitleLabel() {
    const auto found = std::ranges::find(labels, "step-title", &MCLabel::Type);
    return found == labels.end() ? nullptr : &*found;
}

// The field comes first, since it holds what the author sees. It agrees with the label only after
// DoneAppending has filled it.
std::string QelMCStepEditor::GetTitle() const {
    if (stepTitleInput) return stepTitleInput->Text();
    const auto title = std::ranges::find(labels, "step-title", &MCLabel::Type);
    return title == labels.end() ? "" : title->content;
}

// From here on a title label exists, even if the text had none. The field is filled silently, or
// reading a step would look like the author typing a title.
void QelMCStepEditor::DoneAppending() {
    if (!TitleLabel()) labels.push_back({{{"type", "step-title"}}, ""});
    if (stepTitleInput) stepTitleInput->SetTextSilently(TitleLabel()->content);
}

void QelMCStepEditor::AddContentToDisplay(IQelModularContent* content) {
    SceneObject* element = content->GetGO();
    content->SetHolder(this);
    auto* editor = element->Get<BasicModularContentEditor>();
    if (editor) editor->SetStepHolder(this);
    // A 3D object leaves here and never enters myContent. It therefore has no place among the
    // ordered elements and can't be moved or deleted through that list.
    if (auto* object3D = element->Get<QelMCObjectSetupEditor>()) {
        my3DContent.push_back(object3D);
        return content->SetParent(contentHolder3D, false);
    }
    // A control for a 3D object stands in both lists: here to be connected and refreshed, in
    // myContent to be shown, ordered and written.
    if (auto* hook = element->Get<QelMC3DHookEditor>()) hooksFor3DObjs.push_back(hook);
    content->SetParent(contentHolder2D, false);
    myContent.Add(content);
}

// This work waits for the closing tag, because only then are all elements known. A control may
// stand in the text before the object it acts on.
void QelMCStepEditor::ClosedTag() {
    EditorTagSpecs::GetInstance().TakeKeptLines(object);
    for (QelMCObjectSetupEditor* each : Get3DContent()) each->JoinEarlierDeclaration();
    for (const auto& hook : hooksFor3DObjs) {
        if (hook) hook->CreateHookToObject3D();
    }
    myContent.RefreshPlaces();
}

// ---- writing ----

std::string QelMCStepEditor::GetTextRepresentation() {
    // A step that was never read gives back its text unchanged, since there are no elements yet to
    // write it from.
    if (!unreadText.empty()) return unreadText;
    std::string text = WriteTag(object, "Step", objProperties, strayText, labels);
    WriteElements(text, myContent.All());
    // Objects come after all other elements: one that was read between two texts is written behind
    // both.
    for (const auto& object3D : my3DContent) WriteElement(text, object3D ? object3D->object : nullptr);
    WriteEnd(text, object);
    return text;
}

// ---- showing ----

void QelMCStepEditor::Show() {
    OnLessonStepShown()(objProperties.Get("id"));
    for (const auto& each : myContent.All()) {
        if (each) each->Show();
    }
    ShowObjects();
    // ShowObjects asks for a refresh only through the objects it shows. This call also serves a
    // step that shows none.
    RefreshHooks3D();
}

void QelMCStepEditor::Hide() {
    LeaveObjects();
    // The open options panel is shared by all element editors, so it is closed here whichever
    // element it belongs to.
    if (auto* chosen = BasicModularContentEditor::currPanelShowing.Get()) chosen->ShowOptionsPanel(false);
    for (const auto& each : myContent.All()) {
        if (each) each->Hide();
    }
}

// The element that is written in shows its tools. They may move the text, so they wait for a second press on the same word.
void QelMCStepEditor::OnUpdate() {
    constexpr float kSecondPress = 0.35f;
    // A held button keeps renewing the time, so the wait runs from the release: let go at 5.0, and
    // the tools appear from 5.35 on.
    if (Input().mouse.left.pressed || Input().mouse.left.held) lastPress_ = RealTime();
    SceneObject* focused = FocusedObject();
    if (lastFocused_.Get() == focused || RealTime() < lastPress_ + kSecondPress) return;
    // Remembered only once the wait is over, so a change of focus during it isn't lost. Focus on
    // something other than a field is remembered too, and returning to the same field shows its
    // tools again.
    lastFocused_ = focused;
    auto* editor = focused && focused->Get<InputField>() ? focused->GetNearest<BasicModularContentEditor>() : nullptr;
    if (editor) editor->ShowOptionsPanel(true);
}

// ---- the author ----

void QelMCStepEditor::StepTitleChanged(const std::string& newTitle) {
    if (!TitleLabel()) labels.push_back({{{"type", "step-title"}}, ""});
    TitleLabel()->content = newTitle;
    if (myLesson) myLesson->StepTitleChanged(newTitle, this);
}

// The common end of every addition to the text. A control is connected here by hand, because
// ClosedTag has already run for a step that is being edited.
void QelMCStepEditor::AddNew(IQelModularContent* content) {
    if (!content) return;
    AddContentToDisplay(content);
    if (auto* hook = content->GetGO()->Get<QelMC3DHookEditor>()) {
        hook->CreateHookToObject3D();
        RefreshHooks3D();
    }
    myContent.RefreshPlaces();
    if (contentScroll) contentScroll->SetVerticalPosition(0);  // it is the last one
    auto* editor = content->GetGO()->Get<BasicModularContentEditor>();
    if (editor) editor->ShowOptionsPanel(true);
    if (auto* field = content->GetGO()->GetBelow<InputField>()) SetFocus(field->object, true);  // what stands there makes room for the first letter
    QelMCLessonEditor::LessonWasAltered();
}

// Goes through the same calls as reading does: make, append, finish, add. Gives nullptr if the
// element couldn't be made, so check before using the result.
SceneObject* QelMCStepEditor::AddNew(const std::string& tag, const TagProperties& properties, const std::string& words) {
    auto* content = EditorTagSpecs::GetInstance().Make<IQelModularContent>(tag, properties);
    if (!content) return nullptr;
    if (!words.empty()) content->AppendContent(words);
    content->DoneAppending();
    AddNew(content);
    return content->GetGO();
}

// The new element already stands in the step when the author is asked for the picture. The same
// holds for sounds below.
void QelMCStepEditor::AddImageButtonClicked() {
    if (SceneObject* picture = AddNew("Image")) picture->Get<QelMCImageEditor>()->UserClickedSwapButton();
}

void QelMCStepEditor::AddAudioButtonClicked() {
    if (SceneObject* sound = AddNew("Audio")) sound->Get<QelMCAudioEditor>()->ChangeSourceBtnClick();
}

void QelMCStepEditor::AddTableButtonClicked() {
    auto* table = EditorTagSpecs::GetInstance().Make<QelMCTableEditor>("Table");
    if (!table) return;
    // Filled before it joins the step, so that AddNew finds a cell to put the focus in.
    table->FillAnew(2, 2);
    AddNew(table);
    // AddNew doesn't close what it adds. Without this call the cells would stay unwired and the
    // buttons for rows and columns would do nothing.
    table->ClosedTag();
}

void QelMCStepEditor::Move(IQelModularContent* content, int by) {
    if (myContent.Move(content, by)) QelMCLessonEditor::LessonWasAltered();
}

void QelMCStepEditor::DeleteContent(IQelModularContent* content) {
    // 3D objects aren't in this list, so they stop here; ObjectWasDeleted takes care of them.
    if (!myContent.Remove(content)) return;
    // Done before Destroy, while the control can still be recognised by its object.
    std::erase_if(hooksFor3DObjs, [&](const auto& hook) { return hook && hook->object == content->GetGO(); });
    content->GetGO()->Destroy();
    QelMCLessonEditor::LessonWasAltered();
}
