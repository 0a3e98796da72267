/*
 * Declares the step action that runs a quiz and keeps its progress between the callbacks of its
 * panel.
 */
#pragma once
#include "scene_lessons/framework/step_setup.h"
#include "scene_lessons/interface/exams/quiz_panel.h"

// Puts a quiz over its step, and leads on or back to what explains the answers.
class SSQuizUser : public StepSetupObj {
public:
    std::string quizFileName;  // in data/Exams
    int questionCount = 1;
    bool randomOrder = true, randomAlternativeOrder = false;
    std::string requireTag;

    void EnterStep() override;
    void ExitStep() override;
    // The panel is created on the overlay canvas, not below this object, so it has to be removed
    // explicitly.
    void OnDestroy() override { ExitStep(); }

    void SetupQuestion(int index);
    void UserAnwered(const Question::Alternative& alternative);
    void BackedAway() { TerminateQuiz(false); }
    void JumpedForward() { TerminateQuiz(true); }
    void TerminateQuiz(bool forward);

private:
    void ShowResult();
    void Review();

    Ref<SceneObject> myPopUp;
    Ref<UserQuizGOHandler> myQuizHandler;
    std::shared_ptr<ExamBank> myBank;
    std::shared_ptr<Exam> myExam;
    // Both start from 0 at each entry; until the last answer, questionsAnswered is also the index
    // of the question shown.
    int questionsAnswered = 0, questionsRight = 0;
    std::string lastQuestionHintID, currQuestionAnalytics;
};
