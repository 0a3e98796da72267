#pragma once
#include <unordered_map>

#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "scene_lessons/interface/exams/exam.h"

// The quiz of a lesson's step: one question at a time, and the result. Whoever puts it on the screen hands it the questions,
// counts the answers and takes it away again.
class UserQuizGOHandler : public Component {
public:
    using AlternativeChoosen = Callback<const Question::Alternative&>;
    using UserMovedAwayFromQuiz = Callback<>;

    Ref<TextGraphic> questionText;
    Ref<ToggleGroup> toggleGroup;
    std::vector<Ref<Toggle>> alternativesToggles;  // each has a name of its own
    std::vector<Ref<TextGraphic>> alternativesTexts;
    std::unordered_map<std::string, Question::Alternative> alternativesByToggleName;
    Ref<Button> answerButton, backButton;
    Ref<Button> nextButton;               // for those who once had all answers right
    Ref<SceneObject> nextIcon, doneIcon;  // on it: a further step, or the end
    Ref<SceneObject> successPopup, failPopup;
    Ref<Button> successGoBackBtn, successGoNextBtn, failGoBackBtn, failGoNextBtn;
    Ref<SceneObject> incompleteWarning;  // until all answers were right once
    Ref<Button> introMoveOn;

    AlternativeChoosen answerListener;
    UserMovedAwayFromQuiz backListener, nextListener, reviewContentListener, continueListener;

    void SetupQuestion(const Question& question, const Exam& exam, AlternativeChoosen answered, UserMovedAwayFromQuiz back, UserMovedAwayFromQuiz next);
    void ShowPopup(bool success, bool hasCompletedTest, UserMovedAwayFromQuiz review, UserMovedAwayFromQuiz goOn);

    void SomeToggleChanged();
    void UserClickedOnAnswer();
    void UserClickedOnBack() { backListener(); }
    void UserClickedOnNext() { nextListener(); }
    void UserRequestedBackToContent() { reviewContentListener(); }
    void UserRequestedContinue() { continueListener(); }

    void OnStart() override;

private:
    void ShowWaysOn();
};
