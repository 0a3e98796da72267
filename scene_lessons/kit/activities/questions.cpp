/*
 * Runs a round of questions that are answered by clicking things in the scene. The manager fills a
 * pool, draws one question at a time into current and opens it; a click on an answer ends in
 * SelectAnswer, which compares the two texts. A right answer uses the question up, a wrong one
 * puts it back and costs a try, and then the next is drawn. The round is solved when a right
 * answer finds the pool empty.
 */
#include "scene_lessons/kit/activities/questions.h"

#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "scene_lessons/kit/activities/review.h"

REGISTER_COMPONENT(QuestionManager, FIELD(questions), FIELD(autoStart), FIELD(review), FIELD(tries), FIELD(onSolved), METHOD(Reset),
                   METHOD(StartQuestions), METHOD(ResetSetup), METHOD(PickQuestion), OPEN_TO_CONTENT);
REGISTER_COMPONENT(OstikQuestion, FIELD(correctAnswer), FIELD(whileActive), FIELD(whenCorrect), FIELD(toActivate), METHOD(Reset),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(OstikpAnswer, FIELD(neutralColor), FIELD(inactiveColor), FIELD(answer), FIELD(toColor), FIELD(manager), FIELD(movers),
                   METHOD(Reset), METHOD(WasClicked), OPEN_TO_CONTENT);

static void Play(const std::vector<Ref<Mover>>& movers) {
    // Runs over a copy, so a call that changes the list can't break the loop.
    for (const auto& mover : std::vector(movers)) {
        if (mover) mover->Play();
    }
}

static void Stop(const std::vector<Ref<Mover>>& movers) {
    for (const auto& mover : std::vector(movers)) {
        if (mover) mover->Stop();
    }
}

static void SetActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    for (const auto& shown : std::vector(objects)) {
        if (shown) shown->SetActive(active);
    }
}

// ---- a question ----

void OstikQuestion::OnStart() {
    if (correctAnswer.empty()) correctAnswer = object->Name();
}

void OstikQuestion::Reset() {
    Stop(whileActive);
    Stop(whenCorrect);
    SetActive(toActivate, false);
}

void OstikQuestion::Activate() {
    // Shown first, so that a mover on one of these objects is switched on before it is told to
    // play.
    SetActive(toActivate, true);
    Play(whileActive);
}

// What Activate has shown stays visible; Reset is what hides it.
void OstikQuestion::Correct() {
    Stop(whileActive);
    Play(whenCorrect);
}

// ---- the round ----

void QuestionManager::Reset() { autoStart ? StartQuestions() : ResetSetup(); }

// The questions need a frame to get ready. Of two starts at once only the later one asks.
void QuestionManager::StartQuestions() {
    StopRoutines();
    // Until Begin has picked a question, SelectAnswer finds no current one and ignores clicks.
    current = nullptr;
    StartRoutine(Begin());
}

Routine QuestionManager::Begin() {
    co_await NextFrame();
    ResetSetup();
    co_await NextFrame();
    PickQuestion();
}

void QuestionManager::ResetSetup() {
    toAnswer.clear();
    for (const auto& question : std::vector(questions)) {
        if (!question) continue;
        question->Reset();
        toAnswer.push_back(question);
    }
}

void QuestionManager::PickQuestion() {
    if (toAnswer.empty()) return;
    // The upper bound must be exclusive, as begin() + size() is no element. The question is copied
    // out before the erase, which makes the iterator invalid.
    const auto picked = toAnswer.begin() + RandomInt(0, int(toAnswer.size()));
    current = *picked;
    toAnswer.erase(picked);
    if (current) current->Activate();
}

void QuestionManager::SelectAnswer(OstikpAnswer* answer) {
    if (!current || !answer) return;
    if (answer->answer == current->correctAnswer) {
        answer->RightAnswer();
        current->Correct();
        current = nullptr;  // a later click can't open it again
        if (toAnswer.empty()) onSolved();
    } else {
        answer->WrongAnswer();
        // Has to come before PickQuestion, which overwrites current. With two questions waiting
        // the pool grows to three, and the one just missed may be drawn again at once.
        CurrentReset();
        WrongAnswer();
    }
    PickQuestion();
}

void QuestionManager::CurrentReset() {
    if (current) toAnswer.push_back(current);
    for (const auto& question : std::vector(toAnswer)) {
        if (question) question->Reset();
    }
}

void QuestionManager::WrongAnswer() { UseTry(tries, review); }

// ---- an answer ----

void OstikpAnswer::OnStart() {
    if (!manager) manager = object->GetNearest<QuestionManager>();
}

void OstikpAnswer::Reset() {
    Activate();
    for (const auto& mover : std::vector(movers)) {
        if (mover) mover->Reset();
    }
}

void OstikpAnswer::SetOpen(bool open) {
    // Done before the test for a fade, so an answer without one still opens and closes to clicks.
    if (auto* collider = Get<Collider>()) collider->SetEnabled(open);
    if (!toColor) return;
    toColor->Stop();  // else a flash that still runs would bring the former colour back
    Renderer* renderer = toColor->render ? toColor->render.Get() : toColor->Get<Renderer>();
    if (Material* material = renderer ? renderer->OwnMaterial() : nullptr) material->SetColor(open ? neutralColor : inactiveColor);
}

// Closed from here on: its collider stays off until Reset opens it again.
void OstikpAnswer::RightAnswer() {
    Play(movers);
    Deactivate();
}

void OstikpAnswer::WrongAnswer() {
    if (toColor) toColor->Play();
}

void OstikpAnswer::WasClicked() {
    if (manager) manager->SelectAnswer(this);
}
