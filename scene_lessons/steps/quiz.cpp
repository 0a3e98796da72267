/*
 * Runs a quiz in a panel on the overlay canvas. EnterStep loads the bank, draws an exam from it,
 * copies the panel from its template and shows question 0. Each answer comes back through
 * UserAnwered, which counts it and shows the next question, until ShowResult tells whether all
 * were right. From there the learner moves on, or goes back to the step that the last question
 * names.
 */
#include "scene_lessons/steps/quiz.h"

#include <algorithm>

#include "accounts/analytics/usage_tracker.h"
#include "engine/math/random.h"
#include "foundation/screens/canvas_manager.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/framework/step_recorder.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/markup/brackets.h"

REGISTER_COMPONENT(SSQuizUser, BASE(StepSetupObj), FIELD(quizFileName), FIELD(questionCount), FIELD(randomOrder), FIELD(randomAlternativeOrder),
                   FIELD(requireTag), METHOD(BackedAway), METHOD(JumpedForward), METHOD(TerminateQuiz), OPEN_TO_CONTENT);

static constexpr size_t kMostAlternatives = 4;

void SSQuizUser::EnterStep() {
    ExitStep();
    LogInfo("Entering step for quizz with file ", quizFileName);
    // The bank is loaded once and kept over exits, while the exam is made anew at each entry.
    if (!myBank) {
        myBank = std::make_shared<ExamBank>();
        myBank->Load("Exams/" + quizFileName);
    }
    myExam = std::make_shared<Exam>(myBank, questionCount, randomOrder, randomAlternativeOrder, requireTag);
    questionsAnswered = questionsRight = 0;

    myPopUp = CopyOfStyleTemplate("QuizUserPanel", CanvasManager::GetOverlayCanvasGO());
    myQuizHandler = myPopUp ? myPopUp->Get<UserQuizGOHandler>() : nullptr;
    if (!myQuizHandler) return;
    myPopUp->SetName("QuizUserPanel");
    myQuizHandler->continueListener = myQuizHandler->nextListener = {this, &SSQuizUser::JumpedForward};
    myQuizHandler->backListener = {this, &SSQuizUser::BackedAway};
    // This comes after the listeners are set, so that the panel can still lead on or back when no
    // question fits the tag.
    if (myExam->questions.empty()) return LogError("SSQuizUser: there is no question for ", quizFileName, " ", requireTag);
    SetupQuestion(0);
}

void SSQuizUser::ExitStep() {
    if (myPopUp) myPopUp->Destroy();
    myPopUp = nullptr;
    myQuizHandler = nullptr;
    myExam = nullptr;
}

// ---- questions ----

static void DropWrongAlternatives(std::vector<Question::Alternative>& alternatives) {
    // Draws at random and removes only wrong ones. Of six alternatives with two right, two wrong
    // ones go and both right ones stay. With five right ones and no wrong one, no draw could
    // remove anything, so the second condition has to end the loop. RandomInt must leave out its
    // upper bound, or the index would run past the end.
    while (alternatives.size() > kMostAlternatives && !std::ranges::all_of(alternatives, &Question::Alternative::correct)) {
        const int index = RandomInt(0, int(alternatives.size()));
        if (!alternatives[index].correct) alternatives.erase(alternatives.begin() + index);
    }
}

void SSQuizUser::SetupQuestion(int index) {
    if (!myExam || !myQuizHandler || index < 0 || index >= int(myExam->questions.size())) return;
    Question& question = *myExam->questions[index];
    DropWrongAlternatives(question.alternatives);
    currQuestionAnalytics = quizFileName + "@" + question.id;
    // Each question replaces this, so Review follows the first recap entry of the last one shown.
    lastQuestionHintID = question.recap.empty() ? "" : question.recap.front();
    myQuizHandler->SetupQuestion(question, *myExam, {this, &SSQuizUser::UserAnwered}, {this, &SSQuizUser::BackedAway},
                                 {this, &SSQuizUser::JumpedForward});
}

void SSQuizUser::UserAnwered(const Question::Alternative& alternative) {
    if (!myExam || questionsAnswered >= int(myExam->questions.size())) return;  // the second click of a double one
    const std::string action = currQuestionAnalytics + ":" + alternative.id, label = alternative.correct ? "True" : "False";
    LogInfo("Registering event ", action, "   ", label);
    ZorGoogleAnalyticsHandler::RegisterEvent("QuizAnswer", action, label, int64_t(GameTime()));
    ++questionsAnswered;
    questionsRight += alternative.correct;
    // With two questions, the first answer brings the count to 1 and shows question 1; the second
    // brings it to 2 and leads to the result.
    if (questionsAnswered < int(myExam->questions.size())) return SetupQuestion(questionsAnswered);
    ShowResult();
}

// ---- the end ----

void SSQuizUser::ShowResult() {
    Track* track = TrackManager::GetCurrentTrack();
    const TrackStep* step = track ? track->Current() : nullptr;
    const bool allRight = questionsRight == questionsAnswered;
    StepRecorder& recorder = StepRecorder::GetRecorder();
    // The view is added before it is read below, so a first success already counts as solved. An
    // earlier success still counts when this try fails.
    if (step && allRight) recorder.AddView(step->id + "Answer", step->sceneId);
    const bool wasSolved = step && recorder.GetView(step->id + "Answer", step->sceneId) > 0;
    if (myQuizHandler) myQuizHandler->ShowPopup(allRight, wasSolved, {this, &SSQuizUser::Review}, {this, &SSQuizUser::JumpedForward});
}

// A bank may name steps that the learner's track leaves out.
void SSQuizUser::Review() {
    Track* track = TrackManager::GetCurrentTrack();
    if (!track || track->stepsList.empty()) return;
    const bool isThere = !lastQuestionHintID.empty() && track->SelectStep(lastQuestionHintID, false);
    TrackManager::SelectStepById(isThere ? lastQuestionHintID : track->stepsList.front()->id);
}

void SSQuizUser::TerminateQuiz(bool forward) {
    Track* track = TrackManager::GetCurrentTrack();
    if (!track || track->stepsList.empty()) return;
    const TrackStep* end = forward ? track->stepsList.back() : track->stepsList.front();
    // Nothing lies beyond the last step going forward or the first going back, so the lesson is
    // left.
    if (track->Current() == end) return ZorSceneManager::LoadMainScene();
    // Changing the step can run ExitStep, or enter this same action again with a new panel in
    // myPopUp. The reference kept here makes sure that only the old panel is destroyed, if it is
    // still there.
    const Ref<SceneObject> panel = myPopUp;
    forward ? TrackManager::SelectNextStep() : TrackManager::SelectPreviousStep();
    if (panel) panel->Destroy();
}
