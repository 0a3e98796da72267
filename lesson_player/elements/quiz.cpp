/*
 * Reads a question with its answers, lets the learner choose one and submit it, and leads on
 * through feedback popups. Elements arrive through AddContentToDisplay, and ClosedTag then joins
 * the answers into one toggle group and connects the buttons, so it must run after the last answer
 * was added. A submitted answer is counted, explained and reported to the listeners. What follows
 * the popup depends on overrideStepNavigation: back to the answers, on to the next step, or to the
 * score after the last one. The two counters are shared by all quizzes.
 */
#include "lesson_player/elements/quiz.h"

#include <algorithm>

#include "engine/ui/events.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/dialogs.h"
#include "lesson_player/core/lesson.h"
#include "lesson_player/core/step.h"
#include "lesson_player/core/viewer.h"
#include "lesson_player/elements/panel.h"
#include "lesson_player/elements/quiz_feedback.h"
#include "lesson_player/elements/text.h"

REGISTER_COMPONENT(QelMCQuizToggle, BASE(QelModularContent), FIELD(toggle), FIELD(text));
REGISTER_COMPONENT(QelMCQuizHandler, BASE(QelModularContent), FIELD(overrideStepNavigation), FIELD(contentHolder),
                   FIELD(questionImageHolder), FIELD(successFeedback), FIELD(mySubmitButton), FIELD(mySkipButton),
                   FIELD(successFeedbackPopupPrefab), FIELD(failureFeedbackPopupPrefab), FIELD(finalFeedbackPopupPrefab));

// A label that describes a picture becomes one.
static SceneObject* MakeImage(const MCLabel& label, RectTransform* place, const char* whose) {
    if (!label.properties.Has("src")) {
        LogError("We require a src property in the image definition of ", whose, " for a quiz");
        return nullptr;
    }
    // Null as well when the template isn't found, so callers must check the result before using
    // it.
    const SceneObject* prefab = QelResourceManager::GetResource("QelMCImage");
    SceneObject* picture = prefab ? prefab->Copy(place->object) : nullptr;
    if (picture) picture->Get<IQelModularContent>()->Initialize(label.properties);
    return picture;
}

// ---- an answer ----

void QelMCQuizToggle::Initialize(const TagProperties& properties) {
    objProperties = properties;
    labels.clear();
    id = properties.Get("id");
    isCorrect = properties.Truth("correct").value_or(false);
    explanation.clear();
    lines_.clear();
    if (text) text->ClearText();
}

void QelMCQuizToggle::AppendContent(const std::string& line) {
    lines_ += line;
    lines_ += '\n';
}

void QelMCQuizToggle::DoneAppending() {
    QelModularContent::DoneAppending();
    // The buffer is emptied as it is handed over, so no line can show up twice.
    if (text) text->SetText(FromContentLines(Trim(std::exchange(lines_, ""))));
    MyRect()->MarkLayout();
    for (const MCLabel& label : labels) {
        if (label.Type() == "explanation") explanation = label.content;
        if (label.Type() == "alternative-image") MakeImage(label, MyRect(), "an alternative");
    }
}

// ---- reading ----

void QelMCQuizHandler::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    if (!contentHolder) contentHolder = MyRect();
    if (!questionImageHolder) questionImageHolder = MyRect();
    myContent.clear();
    myAlternatives.clear();
    QelMCText::Initialize();
}

void QelMCQuizHandler::RegisterStepHolder(QelMCStep* step) {
    myStepHolder = step;
    // The feedback popup then leads to the next step, and the step's own buttons would offer a
    // second way past the question.
    if (overrideStepNavigation && step) step->HideNavigationButtons();
}

void QelMCQuizHandler::AddContentToDisplay(IQelModularContent* content) {
    content->SetParent(contentHolder, false);
    myContent.push_back(content->GetGO());
    auto* alternative = content->GetGO()->Get<QelMCQuizToggle>();
    if (!alternative) return;
    myAlternatives.push_back(alternative);
    // Replaces the id that came from the tag. The answer is already in the list, so numbering
    // starts with "alt-1".
    alternative->id = Concat("alt-", myAlternatives.size());
}

void QelMCQuizHandler::AppendContent(const std::string& line) {
    if (line.empty()) return;
    LogInfo(
        "Adding content to quiz, should not happen (use 'Alternative'), [Config | type = question-text] or something else. Content was: ",
        line);
}

void QelMCQuizHandler::DoneAppending() {
    QelModularContent::DoneAppending();
    for (const MCLabel& label : labels) {
        if (label.Type() != "question-image") continue;
        // Each picture goes to the very front, so of two such labels the later one stands first.
        if (SceneObject* picture = MakeImage(label, questionImageHolder, "a question")) picture->MoveToFirst();
    }
    MyRect()->MarkLayout();
}

void QelMCQuizHandler::ClosedTag() {
    if (!myStepHolder) {  // inside a panel or another container
        if (QelMCStep* step = StepOf(this)) step->AddQuiz(this);
    }
    ArrangeButtons();
    myToggleGroup = Add<ToggleGroup>();
    // The group must accept that nothing is chosen, because HandleWrongAnswer clears the choice
    // for another try.
    myToggleGroup->allowAllOff = true;
    if (myAlternatives.size() < 2) {
        LogError("Quiz witout at least two alternatives... ", id);
    } else {
        for (const auto& alternative : myAlternatives) {
            if (!alternative->toggle) continue;
            alternative->toggle->SetGroup(myToggleGroup);
            alternative->toggle->onChange.Add(this, &QelMCQuizHandler::AlternativeToggleWasChanged);
        }
    }
    // Shared by all quizzes, so every closing tag sets the count of the whole lesson back to zero.
    rightAnswersOnQuiz = wrongAnswersOnQuiz = 0;
    QelMCManager::RebuildLayoutForElement(contentHolder, 1);
}

// They follow the answers, which were put behind them.
void QelMCQuizHandler::ArrangeButtons() {
    if (!mySubmitButton) return LogError("QelMCQuizHandler: the template lacks the submit button.");
    // Taken before the button moves. Its move shifts everything behind it down by one: with the
    // button at 3, a feedback at 4 now stands at 3, and >= still finds it. Feedback placed ahead
    // of the button stays there.
    const int place = mySubmitButton->object->SiblingIndex();
    mySubmitButton->object->MoveToLast();
    for (const auto& feedback : successFeedback) {
        if (feedback && feedback->SiblingIndex() >= place) feedback->MoveToLast();
    }
    mySubmitButton->onClick.Add(this, &QelMCQuizHandler::SubmitButtonWasPressed);
    if (!mySkipButton) return;
    mySkipButton->object->MoveToLast();
    mySkipButton->onClick.Add(this, &QelMCQuizHandler::SkipButtonWasPressed);
}

// ---- showing ----

void QelMCQuizHandler::Show() { TellContent(myContent, &IQelModularContent::Show); }
void QelMCQuizHandler::Hide() { TellContent(myContent, &IQelModularContent::Hide); }

void QelMCQuizHandler::OnDisable() {
    // The popup hangs under the main content holder and not under the quiz, so it would stay open
    // when the quiz is hidden.
    if (openFeedback_) openFeedback_->Destroy();
}

void QelMCQuizHandler::OnUpdate() {
    // The remembered size starts at -1, so the first update sets the labels, and later ones do so
    // only after the text size has changed.
    if (QelMCText::BodySize() != lastUsedSize) FixFontSizes();
}

void QelMCQuizHandler::FixFontSizes() {
    lastUsedSize = QelMCText::BodySize();
    for (RichLabel* label : object->GetAllBelow<RichLabel>()) label->SetFontSize(lastUsedSize);
}

// ---- answering ----

void QelMCQuizHandler::AlternativeToggleWasChanged() {
    // Submitting is possible only while an answer is on.
    if (mySubmitButton) mySubmitButton->SetInteractable(myToggleGroup->FirstOn());
}

void QelMCQuizHandler::SubmitButtonWasPressed() {
    const auto isChosen = [](const auto& alternative) { return alternative && alternative->toggle && alternative->toggle->IsOn(); };
    const auto chosen = std::ranges::find_if(myAlternatives, isChosen);
    if (chosen == myAlternatives.end()) return;
    // Copied before the handlers run, since they change the toggles and open the popup. The
    // listeners come last and so find the counters already updated.
    const std::string explanation = (*chosen)->explanation;
    const bool isRight = (*chosen)->isCorrect;
    if (isRight) {
        HandleRightAnswer(explanation);
    } else {
        HandleWrongAnswer(explanation);
    }
    myListeners(id, isRight);
}

void QelMCQuizHandler::HandleRightAnswer(const std::string& explanation) {
    ++rightAnswersOnQuiz;
    for (const auto& alternative : myAlternatives) {
        if (alternative && alternative->toggle) alternative->toggle->SetInteractable(false);
    }
    // Locked together with the answers, so that a solved question can't be counted twice.
    mySubmitButton->SetInteractable(false);
    if (mySkipButton) mySkipButton->SetInteractable(false);  // a solved question can't be skipped, which counts as wrong
    for (const auto& feedback : successFeedback) {
        if (feedback) feedback->SetActive(true);
    }
    const Callback<> next(this, &QelMCQuizHandler::UserClickedNextOnFeedbackPopup);
    if (!CreateFeedbackGO(successFeedbackPopupPrefab, explanation, next)) QelUIMessageHandler::ShowSimpleMessage(explanation, "", 3);
}

void QelMCQuizHandler::HandleWrongAnswer(const std::string& explanation) {
    ++wrongAnswersOnQuiz;
    // Turns the choice off, so the next try needs a new one. Every wrong try counts: two wrong
    // ones and then the right one make 1 of 3.
    myToggleGroup->SetAllOff();
    const Callback<> next(this, &QelMCQuizHandler::UserClickedNextOnFeedbackPopup);
    if (!CreateFeedbackGO(failureFeedbackPopupPrefab, explanation, next))
        QelUIMessageHandler::ShowSimpleAlert(explanation, "Ok", "", -1, false);
}

void QelMCQuizHandler::SkipButtonWasPressed() {
    LogInfo("Skipping quiz question!");
    // A skip counts like a wrong answer, but the listeners aren't told of it.
    ++wrongAnswersOnQuiz;
    if (myStepHolder) myStepHolder->UserRequestedNext();
}

// Null means that no popup was made, for want of a name, a template or a content object, and the
// caller then falls back to something simpler. An earlier popup is destroyed first, so one quiz
// has at most one open.
SceneObject* QelMCQuizHandler::CreateFeedbackGO(const std::string& prefabName, const std::string& explanation, Callback<> nextListener) {
    const SceneObject* prefab = prefabName.empty() ? nullptr : QelResourceManager::GetResource(prefabName);
    if (!prefab || !QelMCManager::ContentObject()) return nullptr;
    if (openFeedback_) openFeedback_->Destroy();
    openFeedback_ = prefab->Copy(QelMCManager::instance->GetMainContentHolder()->object);
    openFeedback_->SetActive(true);
    if (auto* handler = openFeedback_->Get<QelMCQuizFeedbackGUIHandler>()) {
        handler->Initialize(explanation, std::move(nextListener));
        handler->StandOver(MyRect());
    }
    return openFeedback_;
}

void QelMCQuizHandler::UserClickedNextOnFeedbackPopup() {
    // Without the override the step's own buttons lead on, so the popup only gives the focus back
    // to the first answer. A quiz with no step around it goes straight to the score.
    if (!overrideStepNavigation) {
        if (!myAlternatives.empty() && myAlternatives[0]->toggle) SetFocus(myAlternatives[0]->toggle->object);  // the keyboard goes on here
    } else if (myStepHolder && !myStepHolder->IsLastStep()) {
        myStepHolder->UserRequestedNext();
    } else {
        ShowScore();
    }
}

void QelMCQuizHandler::ShowScore() {
    const int answers = rightAnswersOnQuiz + wrongAnswersOnQuiz;
    // Three right and one wrong give 75. No answers at all give 0 instead of a division by zero.
    const float score = answers > 0 ? 100 * float(rightAnswersOnQuiz) / float(answers) : 0;
    const Callback<> leave(this, [] { ExperienceViewerManager::ReturnToMain(); });
    // With no template for the score, the lesson is left at once.
    if (!CreateFeedbackGO(finalFeedbackPopupPrefab, FormatNumber(score, 0) + "%", leave)) ExperienceViewerManager::ReturnToMain();
}
