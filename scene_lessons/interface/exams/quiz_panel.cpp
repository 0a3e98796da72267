/*
 * Shows one quiz question with its toggles, passes the chosen alternative on, and later shows a
 * popup for success or failure. OnStart wires the buttons once; what they lead to is held in
 * listeners, which SetupQuestion and ShowPopup replace while the wiring stays. SetupQuestion also
 * fills alternativesByToggleName, through which UserClickedOnAnswer gets from the toggle that is
 * on to its alternative. Judging the answer and choosing the next question are left to those
 * listeners.
 */
#include "scene_lessons/interface/exams/quiz_panel.h"

#include "scene_lessons/framework/step_recorder.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/markup/brackets.h"

REGISTER_COMPONENT(UserQuizGOHandler, FIELD(questionText), FIELD(toggleGroup), FIELD(alternativesToggles), FIELD(alternativesTexts),
                   FIELD(answerButton), FIELD(backButton), FIELD(nextButton), FIELD(nextIcon), FIELD(doneIcon), FIELD(successPopup),
                   FIELD(successGoBackBtn), FIELD(successGoNextBtn), FIELD(failPopup), FIELD(failGoBackBtn), FIELD(failGoNextBtn),
                   FIELD(incompleteWarning), FIELD(introMoveOn), METHOD(SomeToggleChanged), METHOD(UserClickedOnAnswer), METHOD(UserClickedOnBack),
                   METHOD(UserClickedOnNext), METHOD(UserRequestedBackToContent), METHOD(UserRequestedContinue), OPEN_TO_CONTENT);

// Pictures of questions are for the quiz show.
static std::string WithoutPicture(std::string text) { return Without(text, Concat("[IMG:", BracketField(text, "IMG"), "]")); }

static void SetShown(SceneObject* object, bool shown) {
    if (object) object->SetActive(shown);
}

void UserQuizGOHandler::OnStart() {
    for (const auto& toggle : alternativesToggles) {
        if (toggle) toggle->onChange.Add(this, &UserQuizGOHandler::SomeToggleChanged);
    }
    // Buttons left unset are skipped, so a layout may do without some of them.
    const auto press = [this](const Ref<Button>& button, void (UserQuizGOHandler::*action)()) {
        if (button) button->onClick.Add(this, action);
    };
    press(answerButton, &UserQuizGOHandler::UserClickedOnAnswer);
    press(backButton, &UserQuizGOHandler::UserClickedOnBack);
    press(nextButton, &UserQuizGOHandler::UserClickedOnNext);
    for (const auto& button : {successGoBackBtn, failGoBackBtn}) press(button, &UserQuizGOHandler::UserRequestedBackToContent);
    for (const auto& button : {successGoNextBtn, failGoNextBtn, introMoveOn}) press(button, &UserQuizGOHandler::UserRequestedContinue);
    ShowWaysOn();
}

// With no current track or step both tests below are false, so doneIcon and nextButton are hidden.
void UserQuizGOHandler::ShowWaysOn() {
    Track* track = TrackManager::GetCurrentTrack();
    const TrackStep* step = track ? track->Current() : nullptr;
    const bool isLast = step && step == track->stepsList.back();
    SetShown(isLast ? nextIcon : doneIcon, false);
    // The record's key is the step's id with "Answer" behind it: a step "s3" is looked up as
    // "s3Answer". A value above 0 counts as solved.
    const bool wasSolved = step && StepRecorder::GetRecorder().GetView(step->id + "Answer", step->sceneId) > 0;
    // This only hides the button. Nothing here shows it again, so solving the quiz while the panel
    // is open doesn't bring it back.
    if (nextButton && !wasSolved) nextButton->object->SetActive(false);
}

// ---- a question ----

void UserQuizGOHandler::SetupQuestion(const Question& question, const Exam& exam, AlternativeChoosen answered, UserMovedAwayFromQuiz back,
                                      UserMovedAwayFromQuiz next) {
    answerListener = std::move(answered);
    backListener = std::move(back);
    nextListener = std::move(next);
    if (toggleGroup) toggleGroup->SetAllOff();  // while all of them are still there to hear it
    if (questionText) questionText->SetText(WithoutPicture(exam.GetText(question.id)));
    alternativesByToggleName.clear();
    // A slot needs a toggle and a text at the same place of both lists. With five slots and three
    // alternatives, places 0 to 2 are filled and the toggles at 3 and 4 are hidden.
    const size_t slots = std::min(alternativesToggles.size(), alternativesTexts.size());
    if (question.alternatives.size() > slots) LogError("Too many alternatives for this question, ignoring some");
    for (size_t i = 0; i < slots; ++i) {
        const auto& toggle = alternativesToggles[i];
        if (!toggle) continue;
        toggle->object->SetActive(i < question.alternatives.size());
        if (i >= question.alternatives.size()) continue;
        if (alternativesTexts[i]) alternativesTexts[i]->SetText(exam.GetText(question.alternatives[i].id));
        // The name is the only link from a toggle to its alternative: of two toggles with the same
        // name, the later one's alternative would stand for both.
        alternativesByToggleName[toggle->object->Name()] = question.alternatives[i];
    }
}

void UserQuizGOHandler::SomeToggleChanged() {
    // Keeps the button unusable until something is chosen, so that UserClickedOnAnswer has a
    // toggle to look up.
    if (answerButton) answerButton->SetInteractable(toggleGroup && toggleGroup->FirstOn());
}

void UserQuizGOHandler::UserClickedOnAnswer() {
    const Toggle* chosen = toggleGroup ? toggleGroup->FirstOn() : nullptr;
    const auto alternative = alternativesByToggleName.find(chosen ? chosen->object->Name() : "");
    if (alternative == alternativesByToggleName.end()) return LogError("Answering with null alternative, should not happen.");
    const Question::Alternative answer = alternative->second;  // the next question takes its place in the map
    answerListener(answer);
}

// ---- the result ----

void UserQuizGOHandler::ShowPopup(bool success, bool hasCompletedTest, UserMovedAwayFromQuiz review, UserMovedAwayFromQuiz goOn) {
    // Both popups use the same two listeners, so these are stored before either popup can be
    // pressed.
    reviewContentListener = std::move(review);
    continueListener = std::move(goOn);
    SetShown(success ? successPopup : failPopup, true);
    if (hasCompletedTest) SetShown(incompleteWarning, false);
}
