/*
 * Sets a flag at the metre a slider gives and tells after a run how far off it stood. The late
 * update compares the slider and the running state with the last frame to decide when Judge()
 * hides the verdict or fills it.
 */
#include "simulations/science/kinematics/place_guess.h"

#include <cmath>

#include "foundation/text/translator.h"
#include "simulations/math/function_graph/rounding.h"

REGISTER_COMPONENT(PlaceGuess, FIELD(run), FIELD(guess), FIELD(guessText), FIELD(flag), FIELD(verdict), FIELD(terms), ORDER(30), OPEN_TO_CONTENT);

void PlaceGuess::OnLateUpdate() {
    if (!run || !guess) return;
    const float metres = guess->Value();
    if (guessText) guessText->SetText(FixedNumber(metres, 0) + " m");
    if (flag) flag->SetLocalPosition({metres, 0, 0});
    const bool isRunning = run->totalTime > 0 && !run->IsOver();
    if (isRunning || metres != lastGuess) Judge(false);
    // Comes after the hiding, so a slider moved in the last frame cannot wipe the fresh verdict.
    if (wasRunning && !isRunning) Judge(true);
    wasRunning = isRunning;
    lastGuess = metres;
}

void PlaceGuess::Judge(bool isDone) {
    if (!verdict) return;
    verdict->object->SetActive(isDone);
    if (!isDone) return;
    // Guess 20 and place 16 leave 4: "guessFar".
    const float off = RoundTo(guess->Value() - run->GetCurrentSpace(), 0);
    const char* term = off == 0 ? "guessRight" : off < 0 ? "guessShort" : "guessFar";
    verdict->SetText(ReplaceAll(QelTranslator::GetTerm(terms, term), "@", FixedNumber(std::abs(off), 0)));
}
