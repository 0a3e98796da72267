/*
 * Runs a quiz as a game: it draws the questions, shows them one after the other and ends on a
 * wrong answer, on the last second or on enough right answers. choicePicker reports answers and
 * the end of time; each right answer leads through ShowNextQuestion to ChangeQuestion, which
 * starts the routine SetUpQuestion. That routine stops the clock and the helps, fades out, fills
 * in the question and fades in again. alternativesByKey, filled for each question, is what answers
 * and helps are checked against. End must stop both routines before it stops the clock, since
 * either could start it again.
 */
#include "scene_lessons/interface/exams/quiz_show.h"

#include <algorithm>

#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/ui/events.h"
#include "foundation/core/package_resources.h"
#include "foundation/screens/message_boxes.h"
#include "foundation/text/translator.h"
#include "scene_lessons/interface/markup/brackets.h"

REGISTER_COMPONENT(ExamGameShowHandler, FIELD(choicePicker), FIELD(scoreShowerGOs), FIELD(questionText), FIELD(questionImage),
                   FIELD(questionHolderScroll), FIELD(optionsTexts), FIELD(optionsTextHolders), FIELD(optionsImages), FIELD(optionsGrid),
                   FIELD(alternativeKeys), FIELD(voteResultPopup), FIELD(alternativeVoteSliders), FIELD(wheelResultPopup), FIELD(wheel),
                   FIELD(numberFeedback), FIELD(wheelFeedback), FIELD(tweeners), FIELD(specialButtons), FIELD(interactablesToShutOffOnTween),
                   FIELD(fadeTime), FIELD(victoryPopup), FIELD(failurePopup), FIELD(timeOverPopup), FIELD(examName), FIELD(sizeInQuestions),
                   FIELD(jumpsAvailable), FIELD(keyForNextQuestion), METHOD(UserPickedAnAlternative), METHOD(TimeEndedOnQuestion),
                   METHOD(ShowNextQuestion), METHOD(EndExam), METHOD(UseSkipTool), METHOD(UseTimeTool), METHOD(UseVoteTool), METHOD(UseWheelTool));

static void SetShown(SceneObject* object, bool shown) {
    if (object) object->SetActive(shown);
}

// ---- the game ----

void ExamGameShowHandler::OnStart() {
    // This is only logged and the game goes on: ShowAlternatives checks each index, so a shorter
    // list merely leaves options unseen.
    if (optionsTexts.size() != 5 || optionsTextHolders.size() != 5) {
        LogError("Imporperly setup Exam structure, not enough injected options");
    }
    const auto bank = std::make_shared<ExamBank>();
    bank->Load("Exams/" + examName);
    // The questions to be skipped are drawn along with the others: 7 and 2 by default, so 9 are
    // asked for.
    myExam = std::make_shared<Exam>(bank, sizeInQuestions + jumpsAvailable, true, false, "");
    if (myExam->questions.empty()) {
        LogError("ExamGameShowHandler: there is no question in ", examName);
        UIMessager::ShowAlert(QelTranslator::GetTerm("lesson", "examMissing"), false);
        // Leaves before ChangeQuestion, which takes questions[0] without a check.
        return EndExam();
    }
    if (choicePicker) {
        choicePicker->choiceListener = {this, &ExamGameShowHandler::UserPickedAnAlternative};
        choicePicker->timeOverListener = {this, &ExamGameShowHandler::TimeEndedOnQuestion};
    }
    if (questionHolderScroll) questionHolderRect = questionHolderScroll->Get<RectTransform>();
    if (questionImage) questionImageElement = questionImage->Get<LayoutElement>();
    // The present value is its own fallback, so a missing term leaves the text as it was set.
    numberFeedback = QelTranslator::GetTermWithFallback("lesson", "examWheelResult", numberFeedback);
    ShowScore();
    ChangeQuestion();
}

void ExamGameShowHandler::OnUpdate() {
    if (keyForNextQuestion && Input().keyboard.Pressed(Key::N)) ShowNextQuestion();
}

void ExamGameShowHandler::UserPickedAnAlternative(const std::string& key) {
    if (hasEnded) return;
    const auto alternative = alternativesByKey.find(key);
    // An unknown key neither ends the game nor scores; the next question follows.
    if (alternative == alternativesByKey.end()) {
        LogError("Got answer ", key, " but could not find alternative in dictionary");
    } else if (!alternative->second.correct) {
        return End(failurePopup);
    } else {
        ++score;
    }
    // Tested before ShowScore: with 7 to win, the seventh right answer opens victoryPopup and only
    // scores 0 to 6 are ever shown.
    if (score >= sizeInQuestions) return End(victoryPopup);
    ShowScore();
    ShowNextQuestion();
}

void ExamGameShowHandler::ShowNextQuestion() {
    if (hasEnded || !myExam) return;
    // The index moves on for right answers and skips alike. With 9 questions, six right answers
    // and two skips lead to index 8, the last one; one step more ends the game through the branch
    // below.
    if (++showingQuestion < int(myExam->questions.size())) return ChangeQuestion();
    LogError("Should have ended the exam by now, out of questions");
    End(victoryPopup);
}

void ExamGameShowHandler::ShowScore() {
    for (int i = 0; i < int(scoreShowerGOs.size()); ++i) SetShown(scoreShowerGOs[i], i == score);
}

// A game has one end: a clock that runs out later changes nothing.
void ExamGameShowHandler::End(SceneObject* popup) {
    if (std::exchange(hasEnded, true)) return;
    // A change cut short here would otherwise go on to reset the picker and allow the helps again,
    // and a spinning wheel would set timeScale back to 1. So both are stopped before the clock is.
    changing.Stop();
    CloseHelps();
    AllowUse(false);
    if (choicePicker) choicePicker->timeScale = 0;
    SetShown(popup, true);
}

void ExamGameShowHandler::EndExam() {
    LogInfo("Ended exam, score is ", score);
    // OnDestroy then calls ShowScene, which gives the camera its layers back.
    object->Destroy();
}

// ---- the lesson's scene ----

// The game covers it, and its clock makes new pictures all the time: those needn't show the scene.
void ExamGameShowHandler::HideScene() {
    // SetUpQuestion comes here for each question. Without this return the second call would save
    // the layers as 0, and the scene would stay unseen after the game.
    if (covered) return;
    covered = Camera::Main();
    if (covered) coveredLayers = std::exchange(covered->layers, 0);
}

void ExamGameShowHandler::ShowScene() {
    // Does nothing where no camera was covered, as when the game ends before its first question.
    if (covered) covered->layers = coveredLayers;
    covered = nullptr;
}

// ---- from question to question ----

void ExamGameShowHandler::AllowUse(bool allowed) {
    for (const auto& button : specialButtons) {
        if (button) button->allowUse = allowed;
    }
}

void ExamGameShowHandler::ChangeQuestion() {
    // A skip can come while an older change or a help still runs. Both are stopped first, or two
    // routines would fade the same groups and the wheel could drop alternatives of the wrong
    // question.
    changing.Stop();
    CloseHelps();
    changing = StartRoutine(SetUpQuestion(myExam->questions[showingQuestion]));
}

// The pointer is taken by value so that the question stays alive across the frames this routine
// waits for.
Routine ExamGameShowHandler::SetUpQuestion(std::shared_ptr<Question> q) {
    AllowUse(false);
    if (choicePicker) choicePicker->timeScale = 0;  // who skips a question in the last moment is saved
    for (const auto& part : interactablesToShutOffOnTween) SetShown(part, false);
    // The first part is made transparent at once. If it is among the tweeners too, it stays so
    // while the others fade out and returns with them.
    if (!interactablesToShutOffOnTween.empty() && interactablesToShutOffOnTween[0]) {
        if (auto* group = interactablesToShutOffOnTween[0]->Get<CanvasGroup>()) group->SetAlpha(0);
    }
    co_await NextFrame();
    co_await Fade(false);
    HideScene();
    // The contents change while the tweeners are at 0. ResetPicker, called on the way, fills the
    // clock and starts it, so time already runs during the fade in.
    ShowQuestion(*q);
    co_await NextFrame();
    co_await Fade(true);
    AllowUse(true);
    for (const auto& part : interactablesToShutOffOnTween) SetShown(part, true);
    if (!FocusedObject()) SetFocus(object);  // what had it was hidden: the keyboard begins anew with the question
}

Routine ExamGameShowHandler::Fade(bool in) {
    for (float left = 1; left > 0.001f;) {
        // Goes from 1 to 0 in fadeTime seconds: with 0.5 and frames of 0.1 seconds, left falls by
        // 0.2 each frame. A fadeTime of 0 ends the fade in one pass without waiting.
        left = fadeTime > 0 ? Clamp01(left - FrameTime() / fadeTime) : 0;
        for (const auto& group : tweeners) {
            // The minimum keeps a group that is already dimmer from lighting up when the fade out
            // begins.
            if (group) group->SetAlpha(in ? 1 - left : std::min(group->alpha, left));
        }
        if (left > 0.001f) co_await NextFrame();
    }
}

// ---- showing a question ----

static std::shared_ptr<Sprite> ExamPicture(const std::string& name) { return ZorResources::Load<Sprite>("Exams/Images/" + name); }

void ExamGameShowHandler::ShowQuestion(const Question& question) {
    const std::string text = myExam->GetText(question.id), picture = BracketField(text, "IMG");
    ShowPicture(picture);
    if (questionText) questionText->SetText(Without(text, Concat("[IMG:", picture, "]")));
    // Must come before KeysWithoutAlternative, which reads the map filled here.
    ShowAlternatives(question.alternatives);
    if (questionHolderScroll) questionHolderScroll->SetVerticalPosition(1);
    if (!choicePicker) return;
    choicePicker->ResetPicker();
    // Must follow ResetPicker, which makes all choices usable again.
    choicePicker->SetChoicesInactive(KeysWithoutAlternative());
}

void ExamGameShowHandler::ShowPicture(const std::string& name) {
    if (!questionImage) return;
    const auto sprite = name.empty() ? nullptr : ExamPicture(name);
    questionImage->object->SetActive(sprite != nullptr);
    if (!sprite) return;
    questionImage->SetSprite(sprite);
    const Vec2 size = sprite->Size();
    if (!questionImageElement || size.x <= 0) return;
    // Wide pictures shrink to the holder and keep their proportions: 800 by 400 in a holder of 600
    // becomes 600 by 300. Narrower ones keep their size.
    const float width = questionHolderRect ? std::min(size.x, questionHolderRect->Width()) : size.x;
    questionImageElement->SetPreferredWidth(width);
    questionImageElement->SetPreferredHeight(width * size.y / size.x);
}

// The last alternative decides whether all are shown as pictures.
void ExamGameShowHandler::ShowAlternatives(const std::vector<Question::Alternative>& alternatives) {
    if (alternatives.size() > alternativeKeys.size()) LogError("Too many alternatives for this question, ignoring some");
    // Keys are given out in order: three alternatives take "A" to "C", and KeysWithoutAlternative
    // then returns "D" and "E".
    const size_t count = std::min(alternatives.size(), alternativeKeys.size());
    alternativesByKey.clear();
    bool arePictures = false;
    for (size_t i = 0; i < count; ++i) {
        const std::string text = myExam->GetText(alternatives[i].id), picture = BracketField(text, "IMG");
        arePictures = !picture.empty();
        if (arePictures && i < optionsImages.size() && optionsImages[i]) optionsImages[i]->SetSprite(ExamPicture(picture));
        if (i < optionsTexts.size() && optionsTexts[i]) optionsTexts[i]->SetText(Without(text, Concat("[IMG:", picture, "]")));
        alternativesByKey[alternativeKeys[i]] = alternatives[i];
    }
    for (size_t i = 0; i < optionsTextHolders.size(); ++i) SetShown(optionsTextHolders[i], !arePictures && i < count);
    SetShown(optionsGrid, arePictures);
}

std::vector<std::string> ExamGameShowHandler::KeysWithoutAlternative() const {
    std::vector<std::string> keys = alternativeKeys;
    std::erase_if(keys, [&](const std::string& key) { return alternativesByKey.contains(key); });
    return keys;
}
