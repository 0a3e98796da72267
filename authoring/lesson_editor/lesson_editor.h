#pragma once
#include <string>
#include <vector>

#include "authoring/lesson_editor/editor_tag.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

class EditorStepButtonGUIHandler;
class QelMCStepEditor;

// The lesson that is being edited: its steps and the strip that leads to them, and what concerns all of it, such as saving
// and languages.
class QelMCLessonEditor : public Component, public IQelModularContent, public IQelMCDisplay, public IQelMCEditorTag {
public:
    using Place = RectTransform;

    static Ref<QelMCLessonEditor> instance;

    Ref<RectTransform> currStepHolder, inactiveStepHolder;  // the second one is inactive
    Ref<TextGraphic> titleLabel, idLabel;
    Ref<Button> editMetadataButton;
    Ref<Image> iconHolder;
    Ref<Button> editImageBankButton;
    Ref<TextGraphic> languageName, languageCode;
    Ref<Button> addTranslationButton, previewButton, saveButton;
    Ref<SceneObject> unsavedChangesFeedback;
    Ref<Button> mainMenuButton;
    Ref<SceneObject> stepSelectorPrefab;  // hidden, in the strip
    Ref<SceneObject> addStepButton;       // the strip's last

    // To be called after whatever the author changes. While a lesson is being read it does nothing.
    static void LessonWasAltered();
    bool HasUnsavedChanges() const { return unsavedChanges; }

    // ---- as an element ----
    SceneObject* GetGO() override { return object; }
    IQelMCDisplay* GetHolder() override { return holder; }
    void SetHolder(IQelMCDisplay* newHolder) override;
    void Initialize(const TagProperties& properties) override;
    void Show() override {}
    void Hide() override {}
    void RegisterShownCallback(Callback<>) override {}
    void RegisterHiddenCallback(Callback<>) override {}
    void AppendContent(const std::string& content) override;
    void DoneAppending() override {}
    const TagProperties& GetProperties() override { return objProperties; }
    void SetParent(RectTransform* parent, bool zeroOffset) override;
    void AddLabel(const MCLabel& label) override { labels.push_back(label); }
    const std::vector<MCLabel>& GetLabels() override { return labels; }
    void AddContentToDisplay(IQelModularContent* content) override;
    void ClosedTag() override;
    std::string GetTextRepresentation() override;

    // ---- steps ----
    std::vector<QelMCStepEditor*> GetSteps() const;
    int GetStepCount() const { return int(steps.size()); }
    int GetCurrentStep() const { return currStep; }  // -1: none
    void StepTitleChanged(const std::string& newTitle, QelMCStepEditor* step);
    void UpdateSlideIcon(QelMCStepEditor* step);  // after its 3D objects have changed
    void SelectStepToEdit(int index);
    void UserRequestedNewStep();
    void CreateNewStep(const TagProperties& properties, const std::vector<MCLabel>& newLabels);
    void UserRequestedToMoveStepBack(int index);
    void UserRequestedToMoveStepForward(int index);
    void SwapStepIndexes(int indexA, int indexB);
    void UserRequestedDeleteStep(int index);

    // ---- the whole lesson ----
    void SetLessonMetadata();
    void ShowMetadataEditor();
    void ShowImageBankEditor();
    void UserRequestedPreview();  // saves it first
    void UserRequestedSave();
    void UserRequestedMainMenu();
    void WindowWasClosed();
    void GoToMainMenu();

    // ---- other languages ----
    void UserRequestedAddTranslation();
    void UserRequestedAddTranslationAfterSave();
    void UserRequestedAddTranslationWithLanguageSelected(const std::string& language);
    void EditExperienceInNewLanguage(const std::string& language);
    void DuplicateCurrentTranslationInNewLanguageFile(const std::string& language);

private:
    void InitializeUI();
    void CreateStepSelector(int index);
    void ReadStep(int index);  // gives it its editors, where only its text was kept so far
    void RefreshStepSelectors();
    void RefreshSlideIcons();
    static void RevealStepSelector(const EditorStepButtonGUIHandler& selector);
    std::string GetUnusedStepID();
    int IndexOf(const QelMCStepEditor* step) const;
    bool Save();  // tells the author when it fails
    void ShowUnsaved(bool unsaved);
    SceneObject* AskToSaveBefore(std::function<void()> leave);

    // An element that stands between the steps. No lesson shows it, and no editor: it only stays in the file.
    struct StrayElement {
        Ref<SceneObject> element;
        Ref<QelMCStepEditor> after;  // none: before the first step
    };

    Ref<IQelMCDisplay> holder;
    TagProperties objProperties;
    std::vector<MCLabel> labels;
    std::string strayText;
    std::vector<StrayElement> strayElements;
    std::vector<Ref<QelMCStepEditor>> steps;
    std::vector<Ref<EditorStepButtonGUIHandler>> stepSelectors;  // one for each step
    std::vector<std::string> stepIDsInUse;                       // also those of deleted steps
    int currStep = -1;
    bool unsavedChanges = false, ignoreChangesDueToStartup = true;
    Ref<SceneObject> closingQuestion_;
};
