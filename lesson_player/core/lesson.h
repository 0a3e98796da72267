/*
 * Declares the root component of a lesson, which is both an element that the reader fills and the
 * display that its steps are put into. The public fields up to progressSlider come from the
 * template, and the code checks the optional ones before use. Steps, selectors and currStep share
 * one numbering from zero, which has to stay in line.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "lesson_player/core/contracts.h"
#include "lesson_player/core/step_navigation.h"

class QelMCStep;
class QelTranslationLangSetter;
class StepSelectorGUIHandler;

// The root of an experience: it owns the steps, shows one at a time, and carries everything around them: buttons,
// step selectors, progress, menus. Whatever its template doesn't have is left out.
class QelMCLesson : public Component, public IQelModularContent, public IQelMCDisplay {
public:
    using Place = RectTransform;
    static Ref<QelMCLesson> instance;  // the one last made

    // A step sits in the first while it is shown and in the second otherwise.
    Ref<RectTransform> currStepHolder, inactiveStepHolder;
    Ref<RichLabel> idLabel;
    Ref<Image> iconHolder;
    Ref<Button> prevBtn, nextBtn, doneBtn, mainMenuBtn, openConfigMenuBtn, annotationBtn;
    Ref<SceneObject> configMenuGO;
    // Entries that are null or have no Button are skipped.
    std::vector<Ref<QelTranslationLangSetter>> languageSetterBtns;
    Ref<Slider> textSizeSlider;
    // Where DoneWithLesson looks up the words of its dialogs.
    std::string translationFileName = "NuveltaTerms";
    Ref<RectTransform> stepSelectionBar;
    // The bar is as wide as the overhead plus one size for each step, up to the maximum, but never
    // narrower than one step needs.
    float maxWidthOnStepSelector = 800, overheadSizeOnStepSelector = 40, sizePerSlideOnStepSelector = 120;
    Ref<ScrollView> stepSelectorScroll;
    Ref<SceneObject> stepSelectorPrefab;
    Ref<RichLabel> stepTitleLabel, progressSliderStepLabel;
    Ref<Slider> progressSlider;

    std::vector<Ref<QelMCStep>> steps;
    // Empty without a prefab, and single entries can be null. Otherwise entry i belongs to step i.
    std::vector<Ref<StepSelectorGUIHandler>> stepSelectors;
    // -1 until the first selection, afterwards always a valid index into steps.
    int currStep = -1;
    // True from the start because the cover panel uses the right key itself. Closing that panel,
    // choosing to stay, or ending a drawing sets it to false.
    bool ignoreArrowKeys = true;

    // ---- steps ----
    void SelectStepToView(int index);
    void PreviousStep();
    void NextStep();  // after the last one it asks whether to leave
    void FocusNext();  // the keyboard goes on with the button that leads on
    const std::vector<Ref<QelMCStep>>& GetSteps() const { return steps; }
    int GetStepCount() const { return int(steps.size()); }
    int GetStepIndex(const QelMCStep* step) const;
    std::string GetUniqueStepContextID() const;  // names the learner's drawings and notes of the shown step

    // ---- dialogs and tools ----
    void AskToLeave() { DoneWithLesson("exitPopupTitle", "exitPopupText", "exitPopupMainMenuBtn", "exitPopupStayBtn"); }
    void AskAtTheEnd() { DoneWithLesson("finalPopupTitle", "finalPopupText", "finalPopupMainMenuBtn", "finalPopupStayBtn"); }
    void DoneWithLesson(const std::string& title, const std::string& text, const std::string& exitLabel, const std::string& stayLabel);
    void AnnotationRequested();
    void AnnotationDone();
    static void CloseAppBtnClick();

    // ---- as an element ----
    SceneObject* GetGO() override { return object; }
    IQelMCDisplay* GetHolder() override { return holder; }
    void SetHolder(IQelMCDisplay* newHolder) override;
    void Initialize(const TagProperties& properties) override;
    void Show() override {}
    void Hide() override {}
    // These callbacks are dropped and never called, since the lesson itself is not shown and
    // hidden the way its steps are.
    void RegisterShownCallback(Callback<>) override {}
    void RegisterHiddenCallback(Callback<>) override {}
    void AppendContent(const std::string& line) override;
    void DoneAppending() override {}
    const TagProperties& GetProperties() override { return objProperties; }
    void SetParent(RectTransform* parent, bool zeroOffset) override;
    // Labels gather until Initialize clears them.
    void AddLabel(const MCLabel& label) override { labels.push_back(label); }
    const std::vector<MCLabel>& GetLabels() override { return labels; }
    void AddContentToDisplay(IQelModularContent* content) override;
    void ClosedTag() override;

    void OnUpdate() override;

private:
    void InitializeUI();
    StepSelectorGUIHandler* CreateStepSelector(int index);
    void FitStepSelectionBar();
    void SetUpConfigMenu();
    void HideShownStep();
    void UpdateChrome();
    void FollowScreen();
    void ListenToArrowKeys();
    Routine RevealSelector();
    Routine KeepFocus(QelMCStepNavigationManager::Focus on, bool byKeyboard);

    Ref<IQelMCDisplay> holder;
    TagProperties objProperties;
    std::vector<MCLabel> labels;
    // The size that the elements were last told about.
    Int2 screenSeen{0};
};
