#pragma once
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "lesson_player/core/content_element.h"

// One answer to choose.
class QelMCQuizToggle : public QelModularContent {
public:
    Ref<Toggle> toggle;
    Ref<RichLabel> text;
    std::string id;
    bool isCorrect = false;
    std::string explanation;

    void Initialize(const TagProperties& properties) override;
    void AppendContent(const std::string& line) override;
    void DoneAppending() override;

private:
    std::string lines_;  // until all have come
};

// A question with one right answer. A wrong one is explained, and may be followed by another try; the right one closes it.
class QelMCQuizHandler : public QelModularContent, public IQelMCDisplay, public IQelMCQuiz {
public:
    static inline int rightAnswersOnQuiz = 0, wrongAnswersOnQuiz = 0;  // of the whole lesson; a skipped one was wrong

    bool overrideStepNavigation = false;                    // its feedback leads on, instead of the step's buttons
    Ref<RectTransform> contentHolder, questionImageHolder;  // none: its own rectangle
    std::vector<Ref<SceneObject>> successFeedback;
    Ref<Button> mySubmitButton, mySkipButton;
    std::string successFeedbackPopupPrefab, failureFeedbackPopupPrefab, finalFeedbackPopupPrefab;  // templates; "": plain dialogs

    std::string id;
    Ref<QelMCStep> myStepHolder;
    std::vector<Ref<SceneObject>> myContent;
    std::vector<Ref<QelMCQuizToggle>> myAlternatives;
    Ref<ToggleGroup> myToggleGroup;
    float lastUsedSize = -1;

    void SetID(const std::string& to) override { id = to; }
    void RegisterAnswerListener(Callback<const std::string&, bool> listener) override { myListeners.Add(std::move(listener)); }
    void RegisterStepHolder(QelMCStep* step) override;

    SceneObject* GetGO() override { return object; }
    void Initialize(const TagProperties& properties) override;
    void Show() override;
    void Hide() override;
    void AddContentToDisplay(IQelModularContent* content) override;
    void AppendContent(const std::string& line) override;
    void DoneAppending() override;
    void ClosedTag() override;
    void OnUpdate() override;
    void OnDisable() override;

    void AlternativeToggleWasChanged();
    void SubmitButtonWasPressed();
    void SkipButtonWasPressed();
    void UserClickedNextOnFeedbackPopup();
    SceneObject* CreateFeedbackGO(const std::string& prefabName, const std::string& explanation, Callback<> nextListener);
    void FixFontSizes();

private:
    void ArrangeButtons();
    void HandleRightAnswer(const std::string& explanation);
    void HandleWrongAnswer(const std::string& explanation);
    void ShowScore();

    Event<const std::string&, bool> myListeners;
    Ref<SceneObject> openFeedback_;
};
