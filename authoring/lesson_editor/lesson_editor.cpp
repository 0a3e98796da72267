/*
 * Holds a lesson's steps in order and lets the author edit one of them at a time. While the lesson
 * is read, Initialize comes first, then AddContentToDisplay for each child, and ClosedTag builds
 * the strip of buttons and opens a step. A step may hold only its text until SelectStepToEdit has
 * ReadStep replace it with a full one. The lists steps and stepSelectors run in parallel by index,
 * and currStep points into both, so adding, moving and deleting must change them together.
 * GetTextRepresentation writes everything back in order, including elements that are no steps.
 */
#include "authoring/lesson_editor/lesson_editor.h"

#include <algorithm>

#include "authoring/lesson_editor/source_lines.h"
#include "authoring/lesson_editor/step_button.h"
#include "authoring/lesson_editor/step_editor.h"
#include "authoring/lesson_editor/tag_specs.h"
#include "authoring/library/editor_selection.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "foundation/screens/window_closing.h"
#include "foundation/widgets/reveal_when_shown.h"
#include "lesson_player/core/content_element.h"
#include "lesson_player/core/lesson_scene_link.h"
#include "lesson_player/core/reader.h"

REGISTER_COMPONENT(QelMCLessonEditor, FIELD(currStepHolder), FIELD(inactiveStepHolder), FIELD(titleLabel), FIELD(idLabel),
                   FIELD(editMetadataButton), FIELD(iconHolder), FIELD(editImageBankButton), FIELD(languageName), FIELD(languageCode),
                   FIELD(addTranslationButton), FIELD(previewButton), FIELD(saveButton), FIELD(unsavedChangesFeedback), FIELD(mainMenuButton),
                   FIELD(stepSelectorPrefab), FIELD(addStepButton), METHOD(UserRequestedAddTranslation));

Ref<QelMCLessonEditor> QelMCLessonEditor::instance;

void QelMCLessonEditor::LessonWasAltered() {
    // The flag is set until InitializeUI has finished and again during ReadStep, so that editors
    // filling themselves from the file don't count as changes.
    if (instance && !instance->ignoreChangesDueToStartup) instance->ShowUnsaved(true);
}

void QelMCLessonEditor::ShowUnsaved(bool unsaved) {
    unsavedChanges = unsaved;
    // The question on closing the window is tied to this flag: with no changes the handler is
    // emptied and WindowWasClosed is not called.
    InsteadOfClosing() = unsaved ? Callback<>(this, &QelMCLessonEditor::WindowWasClosed) : Callback<>();
    if (unsavedChangesFeedback) unsavedChangesFeedback->SetActive(unsaved);
}

// ---- reading ----

void QelMCLessonEditor::Initialize(const TagProperties& properties) {
    instance = this;
    objProperties = properties;
    const auto wire = [this](Button* button, void (QelMCLessonEditor::*action)()) {
        if (button) button->onClick.Add(this, action);
    };
    wire(editMetadataButton, &QelMCLessonEditor::ShowMetadataEditor);
    wire(editImageBankButton, &QelMCLessonEditor::ShowImageBankEditor);
    wire(previewButton, &QelMCLessonEditor::UserRequestedPreview);
    wire(saveButton, &QelMCLessonEditor::UserRequestedSave);
    wire(mainMenuButton, &QelMCLessonEditor::UserRequestedMainMenu);
    wire(addTranslationButton, &QelMCLessonEditor::UserRequestedAddTranslation);
    SetLessonMetadata();
    ShowUnsaved(false);
}

void QelMCLessonEditor::SetHolder(IQelMCDisplay* newHolder) {
    holder = newHolder;
    if (newHolder) object->SetParent(newHolder->GetGO());
}

void QelMCLessonEditor::SetParent(RectTransform* parent, bool zeroOffset) { PlaceInside(object, parent, zeroOffset); }

void QelMCLessonEditor::AppendContent(const std::string& content) {
    if (Trim(content).empty()) return;
    LogInfo("Trying to add content to a Lesson, it shouldn't happen.");
    // Kept so that saving doesn't drop it: GetTextRepresentation writes it back as the lesson's
    // own text.
    strayText += (strayText.empty() ? "" : "\n") + FromContentLines(content);
}

void QelMCLessonEditor::AddContentToDisplay(IQelModularContent* content) {
    auto* step = content->GetGO()->Get<QelMCStepEditor>();
    // Everything read goes under the inactive holder first; only the step being edited is moved to
    // currStepHolder.
    content->SetParent(inactiveStepHolder, false);
    if (!step) {
        LogError("Adding non-step content to QelMCLesson, this is not supported, will be ignored");
        // Remembers the last step read so far, so the element is written back at the same place;
        // null means before the first step.
        strayElements.push_back({content->GetGO(), steps.empty() ? nullptr : steps.back().Get()});
        return;
    }
    steps.push_back(step);
    step->SetHolder(this);
    const std::string& id = step->GetProperties().Get("id");
    if (step->GetProperties().Has("id")) {
        stepIDsInUse.push_back(id);
    } else {
        // Steps without an id are given one at once, and GetUnusedStepID records it as used.
        step->SetID(GetUnusedStepID());
    }
}

void QelMCLessonEditor::ClosedTag() {
    EditorTagSpecs::GetInstance().TakeKeptLines(object);
    InitializeUI();
}

void QelMCLessonEditor::InitializeUI() {
    // The buttons must exist before a step is selected below, since selecting marks one of them
    // and scrolls to it.
    for (int i = 0; i < GetStepCount(); ++i) CreateStepSelector(i);
    if (auto* button = addStepButton ? addStepButton->Get<Button>() : nullptr) {
        button->onClick.Add(this, [this] {
            UserRequestedNewStep();
            // The new step has just been appended, so it is the last one.
            if (const auto& title = steps.back()->stepTitleInput) title->Focus();
        });
    }
    RemoteObjectsManager::AddUpdateListener({this, &QelMCLessonEditor::RefreshSlideIcons});  // their pictures come later
    if (steps.empty()) {
        // Happens while changes are still ignored, so an empty lesson gets its first step without
        // being marked as changed.
        UserRequestedNewStep();
    } else {
        // Takes the step remembered by EditExperienceInNewLanguage and resets it to 0, so it is
        // used once. The lesson may be shorter by now: 7 in a lesson of 5 steps opens index 4.
        SelectStepToEdit(std::clamp(std::exchange(EditorSelection::step, 0), 0, GetStepCount() - 1));
    }
    ignoreChangesDueToStartup = false;
}

// ---- writing ----

std::string QelMCLessonEditor::GetTextRepresentation() {
    std::string text = WriteTag(object, "Lesson", objProperties, strayText, labels);
    text += '\n';
    // Compares by the step itself and not by index, so a stray element moves along with the step
    // it follows.
    const auto writeStrayElements = [&](const QelMCStepEditor* after) {
        for (const auto& stray : strayElements) {
            if (stray.after == after) WriteElement(text, stray.element);
        }
    };
    writeStrayElements(nullptr);
    for (const auto& step : steps) {
        WriteElement(text, step->object);
        text += '\n';
        writeStrayElements(step);
    }
    WriteEnd(text, object);
    text.pop_back();  // the file ends with its last tag
    return text;
}

// ---- steps ----

std::vector<QelMCStepEditor*> QelMCLessonEditor::GetSteps() const { return {steps.begin(), steps.end()}; }

int QelMCLessonEditor::IndexOf(const QelMCStepEditor* step) const {
    const auto found = std::ranges::find(steps, step, &Ref<QelMCStepEditor>::Get);
    return found == steps.end() ? -1 : int(found - steps.begin());
}

// Takes the lowest number not used yet: with step0 and step2 in use it returns step1, and then
// step3. Ids of deleted steps stay in the list and are not given out again. Returns an empty id
// once all numbers are taken.
std::string QelMCLessonEditor::GetUnusedStepID() {
    constexpr int kMost = 100000;
    for (int i = 0; i < kMost; ++i) {
        const std::string id = Concat("step", i);
        if (std::ranges::find(stepIDsInUse, id) != stepIDsInUse.end()) continue;
        stepIDsInUse.push_back(id);
        return id;
    }
    LogError("Hit the step id generator limit for steps on this lesson");
    return "";
}

void QelMCLessonEditor::StepTitleChanged(const std::string& newTitle, QelMCStepEditor* step) {
    const int index = IndexOf(step);
    // There may be no button for the step: the index is -1 while it is not in the list, and the
    // strip stays empty without a prefab.
    if (index >= 0 && index < int(stepSelectors.size())) {
        stepSelectors[size_t(index)]->SetTitle(newTitle);
        RevealStepSelector(*stepSelectors[size_t(index)]);  // it has grown
    }
    LessonWasAltered();
}

// The pictures of the first two objects that have one.
void QelMCLessonEditor::UpdateSlideIcon(QelMCStepEditor* step) {
    const int index = IndexOf(step);
    if (index < 0 || index >= int(stepSelectors.size())) return;
    std::vector<std::shared_ptr<Sprite>> pictures;
    for (const TagProperties& object3D : step->DeclaredObjects()) {
        // A package without a preview doesn't use up one of the two places; the search goes on
        // with the next object.
        if (pictures.size() == 2 || !RemoteObjectsManager::HasRemoteObjectConfig(object3D.Get("src"))) continue;
        RemoteObjectSetupConfig* package = RemoteObjectsManager::GetRemoteObjectConfig(object3D.Get("src"));
        if (package->HasPreviewImage()) pictures.push_back(package->GetPreviewImage());
    }
    // Fills up with null, so both places can be passed on. With a single picture the first
    // argument is null and the second is the picture.
    pictures.resize(2);
    stepSelectors[size_t(index)]->SetSlideIcons(pictures[1], pictures[0]);
}

void QelMCLessonEditor::RefreshSlideIcons() {
    for (QelMCStepEditor* step : GetSteps()) UpdateSlideIcon(step);
}

void QelMCLessonEditor::CreateStepSelector(int index) {
    if (!stepSelectorPrefab) return;
    // The copy is placed beside the prefab, in the strip. The caller must have put the step into
    // steps already, because its title is read here, and the index must be the next free one in
    // stepSelectors.
    SceneObject* selector = stepSelectorPrefab->Copy(stepSelectorPrefab->Parent());
    selector->SetActive(true);
    auto* handler = selector->Get<EditorStepButtonGUIHandler>();
    if (!handler) return LogError("QelMCLessonEditor: the steps' buttons have no EditorStepButtonGUIHandler");
    handler->Initialize(index, this);
    handler->SetTitle(steps[size_t(index)]->GetTitle());
    stepSelectors.push_back(handler);
    UpdateSlideIcon(steps[size_t(index)]);
    if (addStepButton) addStepButton->MoveToLast();
}

void QelMCLessonEditor::RefreshStepSelectors() {
    for (int i = 0; i < int(stepSelectors.size()); ++i) {
        // Each button keeps its own index for its clicks, so it must be renumbered after every
        // move or deletion.
        stepSelectors[size_t(i)]->ChangeIndex(i);
        stepSelectors[size_t(i)]->SetSelected(i == currStep);
    }
}

void QelMCLessonEditor::ReadStep(int index) {
    // A copy of the reference, since the slot in steps is overwritten below while the old step is
    // still needed.
    const Ref<QelMCStepEditor> unread = steps[size_t(index)];
    if (unread->unreadText.empty()) return;
    // Building the editors would otherwise mark the lesson as changed. The former value is
    // restored instead of false, because during InitializeUI changes must stay ignored.
    const bool wasStarting = std::exchange(ignoreChangesDueToStartup, true);
    SceneObject* element = MCSetupReader::ReadFile(unread->unreadText, EditorTagSpecs::GetInstance());
    ignoreChangesDueToStartup = wasStarting;
    auto* step = element ? element->Get<QelMCStepEditor>() : nullptr;
    // On failure the unread step stays in the list, still holding its text.
    if (!step) return LogError("QelMCLessonEditor: can't read the step ", unread->GetProperties().Get("id"));
    step->SetParent(inactiveStepHolder, false);
    step->SetHolder(this);
    // These lines stand before the step and are kept on the old object, so they are carried over
    // before it is destroyed.
    if (const auto* lines = unread->Get<SourceLines>()) element->GetOrAdd<SourceLines>()->before = lines->before;
    for (auto& stray : strayElements) {
        // Elements that followed the old step must point to the new one, or GetTextRepresentation
        // would no longer find their place.
        if (stray.after == unread) stray.after = step;
    }
    steps[size_t(index)] = step;
    unread->object->Destroy();
}

void QelMCLessonEditor::SelectStepToEdit(int index) {
    // Selecting the current step does nothing. Code that removes it must therefore set currStep to
    // -1 first.
    if (index == currStep || index < 0 || index >= GetStepCount()) return;
    if (currStep >= 0) {
        QelMCStepEditor& former = *steps[size_t(currStep)];
        former.Hide();
        // The former step is only put aside and keeps its editors, so its changes are still there
        // when the lesson is written.
        former.SetParent(inactiveStepHolder, false);
    }
    // Must come before the reference to the step is taken, as it may replace the object in that
    // slot.
    ReadStep(index);
    currStep = index;
    QelMCStepEditor& step = *steps[size_t(index)];
    step.SetParent(currStepHolder, true);
    step.Show();
    RefreshStepSelectors();
    if (index < int(stepSelectors.size())) RevealStepSelector(*stepSelectors[size_t(index)]);
}

void QelMCLessonEditor::RevealStepSelector(const EditorStepButtonGUIHandler& selector) {
    selector.object->GetOrAdd<RevealWhenShown>()->Reveal();
}

void QelMCLessonEditor::UserRequestedNewStep() { CreateNewStep({{"id", GetUnusedStepID()}}, {}); }

void QelMCLessonEditor::CreateNewStep(const TagProperties& properties, const std::vector<MCLabel>& newLabels) {
    auto* step = EditorTagSpecs::GetInstance().Make<QelMCStepEditor>("Step", properties);
    if (!step) return;
    for (const MCLabel& label : newLabels) step->AddLabel(label);
    step->SetParent(inactiveStepHolder, false);
    step->SetHolder(this);
    // Appended before its button is made, which reads the title from steps, and before it is
    // selected by its index.
    steps.push_back(step);
    CreateStepSelector(GetStepCount() - 1);
    SelectStepToEdit(GetStepCount() - 1);
    LessonWasAltered();
}

void QelMCLessonEditor::UserRequestedToMoveStepBack(int index) {
    if (index <= 0) return LogError("Cannot move step back, index cannot be zero or negative: ", index);
    SwapStepIndexes(index, index - 1);
}

void QelMCLessonEditor::UserRequestedToMoveStepForward(int index) {
    if (index >= GetStepCount() - 1) {
        return LogError("Cannot move step forward, index cannot be above the last: ", index, " of ", GetStepCount());
    }
    SwapStepIndexes(index, index + 1);
}

void QelMCLessonEditor::SwapStepIndexes(int indexA, int indexB) {
    const size_t a = size_t(indexA), b = size_t(indexB);
    std::swap(steps[a], steps[b]);
    // The lists differ in length when buttons could not be made; then only the steps are swapped.
    if (stepSelectors.size() == steps.size()) {
        // The order in the scene is what the strip shows, so it is swapped along with the order in
        // the list.
        const int place = stepSelectors[a]->object->SiblingIndex();
        stepSelectors[a]->object->SetSiblingIndex(stepSelectors[b]->object->SiblingIndex());
        stepSelectors[b]->object->SetSiblingIndex(place);
        std::swap(stepSelectors[a], stepSelectors[b]);
    }
    // The selection follows the step and not the position: with step 2 open, swapping 2 and 3
    // makes currStep 3.
    if (currStep == indexA || currStep == indexB) currStep = currStep == indexA ? indexB : indexA;
    RefreshStepSelectors();
    LessonWasAltered();
}

void QelMCLessonEditor::UserRequestedDeleteStep(int index) {
    if (index < 0 || index >= GetStepCount()) return;
    const Ref<QelMCStepEditor> step = steps[size_t(index)];
    step->Hide();
    step->StepWasDeleted();
    step->object->Destroy();
    steps.erase(steps.begin() + index);
    if (index < int(stepSelectors.size())) {
        stepSelectors[size_t(index)]->object->Destroy();
        stepSelectors.erase(stepSelectors.begin() + index);
    }
    // Indexes after the deleted step have shifted, and the next selection may have the old number:
    // after deleting step 0, index 0 is selected again, which SelectStepToEdit would otherwise
    // ignore.
    currStep = -1;
    // A lesson is not left without steps; deleting the last one creates a new one.
    if (steps.empty()) return UserRequestedNewStep();
    // Opens the step before the deleted one: index 2 after deleting 3, and 0 after deleting 0.
    SelectStepToEdit(std::max(index - 1, 0));
}
