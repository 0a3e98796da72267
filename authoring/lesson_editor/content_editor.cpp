/*
 * Gives an element of the lesson editor its shared behavior: it reads a tag, lets its words be
 * edited, shows its tools and writes the tag again. Reading goes through Initialize, then
 * AppendContent for each piece of text, then DoneAppending, which fills the field. The buttons
 * don't change the order themselves but ask the holder, which owns the list. All elements share
 * currPanelShowing, so that the tools of only one are open.
 */
#include "authoring/lesson_editor/content_editor.h"

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/source_lines.h"
#include "authoring/lesson_editor/step_editor.h"
#include "authoring/lesson_editor/texts.h"
#include "foundation/widgets/reveal_when_shown.h"
#include "lesson_player/core/content_element.h"

REGISTER_COMPONENT(BasicModularContentEditor, FIELD(tagNameOverride), FIELD(tagLabel), FIELD(blocksLabel), FIELD(contentInput),
                   FIELD(onlyWithContent), FIELD(optionsPanelBtn), FIELD(optionsPanelOnBtnFeedback), FIELD(optionsPanel),
                   FIELD(optionsPanelParentOverride), FIELD(moveUpBtn), FIELD(moveDownBtn), FIELD(deleteBtn));

Ref<BasicModularContentEditor> BasicModularContentEditor::currPanelShowing;

void BasicModularContentEditor::Initialize(const TagProperties& properties) {
    objProperties = properties;
    labels.clear();
    object->SetName(tagNameOverride + "Handler");
    if (tagLabel) tagLabel->SetText(EditorText("editorTag" + tagNameOverride, tagNameOverride));
    if (contentInput) contentInput->onChange.Add(this, &BasicModularContentEditor::ContentChanged);
    if (optionsPanel) InitializeOptionsPanel();
    if (moveUpBtn) moveUpBtn->onClick.Add(this, &BasicModularContentEditor::MoveUpRequested);
    if (moveDownBtn) moveDownBtn->onClick.Add(this, &BasicModularContentEditor::MoveDownRequested);
    if (deleteBtn) deleteBtn->onClick.Add(this, &BasicModularContentEditor::DeleteRequested);
}

void BasicModularContentEditor::SetParent(RectTransform* parent, bool zeroOffset) { PlaceInside(object, parent, zeroOffset); }

void BasicModularContentEditor::SetStepHolder(QelMCStepEditor* step) { myStep = step; }

// ---- content ----

void BasicModularContentEditor::AppendContent(const std::string& content) {
    // Pieces are joined by a line break: "A" and then "B" become "A\nB". While nothing has been
    // kept yet, no break is added, so the text doesn't begin with an empty line.
    if (!myContent.empty()) myContent += '\n';
    myContent += FromContentLines(content);
}

void BasicModularContentEditor::DoneAppending() {
    if (blocksLabel && !labels.empty()) {
        blocksLabel->SetText(labels[0].content);
        blocksLabel->object->SetActive(true);
    }
    if (!contentInput) return;
    // Set silently, since onChange would reach ContentChanged and a lesson that was merely opened
    // would count as altered.
    contentInput->SetTextSilently(myContent);
    if (onlyWithContent) contentInput->object->SetActive(!Trim(myContent).empty());
}

void BasicModularContentEditor::ContentChanged(const std::string& content) {
    myContent = content;
    QelMCLessonEditor::LessonWasAltered();
}

std::string BasicModularContentEditor::GetTextRepresentation() {
    const std::string text = WriteTag(object, tagNameOverride, objProperties, myContent, labels);
    // A tag without words gets one more line break, which leaves an empty line in the place of its
    // content.
    return Trim(myContent).empty() ? text + "\n" : text;
}

// ---- tools ----

void BasicModularContentEditor::InitializeOptionsPanel() {
    optionsPanel->SetActive(false);
    if (optionsPanelBtn) optionsPanelBtn->onClick.Add(this, &BasicModularContentEditor::ToggleOptionsPanel);
}

void BasicModularContentEditor::ToggleOptionsPanel() {
    ShowOptionsPanel(currPanelShowing.Get() != this);
    // Started after the panel has been switched, so that the list scrolls to what is visible now.
    if (optionsPanel) StartRoutine(RevealInList(optionsPanel->Get<RectTransform>()));
}

void BasicModularContentEditor::ShowOptionsPanel(bool visible) {
    // Nothing to do if the tools are already as wished. This also keeps an element from closing
    // tools that belong to another.
    if (visible == (currPanelShowing.Get() == this)) return;
    // The shared reference changes first, then both elements follow. If B opens while A is open,
    // it goes from A to B, A's tools are hidden and B's are shown. The former one is closed
    // through ShowTools, which leaves the reference alone.
    const Ref<BasicModularContentEditor> former = std::exchange(currPanelShowing, visible ? this : nullptr);
    if (visible && former) former->ShowTools(false);
    ShowTools(visible);
}

void BasicModularContentEditor::ShowTools(bool visible) {
    if (optionsPanelOnBtnFeedback) optionsPanelOnBtnFeedback->SetActive(visible);
    if (!optionsPanel) return;
    // The panel may stand far from its element, so hiding or destroying the element doesn't take
    // it along.
    if (optionsPanelParentOverride) optionsPanel->SetParent(optionsPanelParentOverride->object);
    optionsPanel->SetActive(visible);
}

// ---- its place ----

static IQelMCHierarchyEditor* HierarchyOf(IQelMCDisplay* holder) {
    // Holding elements and arranging them are separate interfaces, so the second is looked up on
    // the holder's object. Without it the arrows do nothing.
    return holder ? holder->GetGO()->Get<IQelMCHierarchyEditor>() : nullptr;
}

void BasicModularContentEditor::MoveUpRequested() {
    if (auto* hierarchy = HierarchyOf(holder)) hierarchy->MoveContentUp(this);
}

void BasicModularContentEditor::MoveDownRequested() {
    if (auto* hierarchy = HierarchyOf(holder)) hierarchy->MoveContentDown(this);
}

void BasicModularContentEditor::DeleteRequested() {
    if (currPanelShowing.Get() == this) currPanelShowing = nullptr;
    // Destroyed by itself, because under another parent it would outlive the element.
    if (optionsPanel) optionsPanel->Destroy();
    if (auto* hierarchy = HierarchyOf(holder)) return hierarchy->DeleteContent(this);
    // Without a holder that can arrange its elements, no list has to be told.
    object->Destroy();
}

void BasicModularContentEditor::ScrollIntoView() { StartRoutine(RevealInList(MyRect())); }

void BasicModularContentEditor::RefreshPlaceInHierarchy(int index, int total) {
    if (moveUpBtn) moveUpBtn->SetInteractable(index != 0);
    // A single element has index 0 of 1, so both arrows are off.
    if (moveDownBtn) moveDownBtn->SetInteractable(index + 1 != total);
}
