/*
 * Judges a run at its end and shows the result in a label. The base class compares the running
 * state with that of the last late update: it empties the label when a run begins and fills it
 * with Judge()'s answer when one ends. One challenge measures a slider against the place reached,
 * the other measures two sliders against a polynomial drawn by lot.
 */
#include "simulations/science/kinematics/challenges.h"

#include <cmath>

#include "engine/math/random.h"
#include "foundation/text/translator.h"
#include "simulations/math/function_graph/rounding.h"

REGISTER_COMPONENT(RunChallenge, FIELD(run), FIELD(verdict), FIELD(terms));
REGISTER_COMPONENT(PlaceGuess, BASE(RunChallenge), FIELD(guess), FIELD(guessText), FIELD(flag), ORDER(30), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CurveToMatch, BASE(RunChallenge), FIELD(speed), FIELD(acceleration), FIELD(time), FIELD(settings), FIELD(goal),
                   FIELD(timeScale), ORDER(30), OPEN_TO_CONTENT);

void RunChallenge::OnLateUpdate() {
    const bool isRunning = run && run->totalTime > 0 && !run->IsOver();
    if (isRunning != wasRunning) Show(isRunning ? std::string() : Judge());
    wasRunning = isRunning;
}

std::string RunChallenge::Term(const char* id) const { return QelTranslator::GetTerm(terms, id); }

void RunChallenge::Show(const std::string& text) {
    if (!verdict) return;
    verdict->SetText(text);
    verdict->object->SetActive(!text.empty());
}

// ---- the flag ----

void PlaceGuess::OnLateUpdate() {
    if (!guess) return;
    const float metres = guess->Value();
    if (guessText) guessText->SetText(FixedNumber(metres, 0) + " m");
    if (flag) flag->SetLocalPosition({metres, 0, 0});
    // Moving the slider wipes the old verdict. The base call comes after it, so a run that ends in
    // this same frame still shows its own.
    if (std::exchange(lastGuess, metres) != metres) Show({});
    RunChallenge::OnLateUpdate();
}

std::string PlaceGuess::Judge() {
    const float off = RoundTo(guess->Value() - run->GetCurrentSpace(), 0);
    return ReplaceAll(Term(off == 0 ? "guessRight" : off < 0 ? "guessShort" : "guessFar"), "@", FixedNumber(std::abs(off), 0));
}

// ---- the curve ----

void CurveToMatch::OnEnable() {
    RunChallenge::OnEnable();
    ChooseCurve();
}

void CurveToMatch::ChooseCurve() {
    isSolved = false;
    if (!goal || !speed || !acceleration || !time) return;
    const float formerSpeed = goal->Coeficiente(0);
    // RandomInt leaves out its upper bound, hence the + 1. After 20 rejected draws the last one
    // stands.
    for (int tries = 0; tries < 20; ++tries) {
        goal->ModificarTermo(0, float(RandomInt(int(speed->Min()), int(speed->Max()) + 1)), 1);
        goal->ModificarTermo(1, float(RandomInt(int(acceleration->Min()), int(acceleration->Max()) + 1)) / 2, 2);
        const bool staysBehind = goal->Coeficiente(0) == 0 && goal->Coeficiente(1) <= 0;
        if (goal->Coeficiente(0) != formerSpeed && !staysBehind) break;
    }
    if (timeScale) timeScale->coeficiente = time->Value() / 7;
}

void CurveToMatch::OnLateUpdate() {
    // The base call may set isSolved through Judge(). The settings have to be hidden by then, or
    // the praise would be wiped at once.
    RunChallenge::OnLateUpdate();
    if (!isSolved || !settings || !settings->IsActive()) return;
    Show({});
    ChooseCurve();
}

std::string CurveToMatch::Judge() {
    if (!goal || !speed || !acceleration) return {};
    // The goal holds half the acceleration: a slider at 2 counts as 1, and against 0.5 that is
    // "curveLessBent".
    const float faster = speed->Value() - goal->Coeficiente(0), moreBent = acceleration->Value() / 2 - goal->Coeficiente(1);
    isSolved = faster == 0 && moreBent == 0;
    if (faster != 0) return Term(faster < 0 ? "curveSteeper" : "curveFlatter");
    return Term(isSolved ? "curveRight" : moreBent < 0 ? "curveMoreBent" : "curveLessBent");
}
