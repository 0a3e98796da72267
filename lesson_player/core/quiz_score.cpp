/*
 * Turns the quiz handler's shared counts into figures, a ring and one award sign, anew each time
 * the component is enabled.
 */
#include "lesson_player/core/quiz_score.h"

#include <cmath>

#include "lesson_player/elements/quiz.h"

REGISTER_RECORD(QuizScore::Award, FIELD(leastShare), FIELD(sign));
REGISTER_COMPONENT(QuizScore, FIELD(points), FIELD(percent), FIELD(ring), FIELD(words), FIELD(wordsBefore), FIELD(awards));

void QuizScore::OnEnable() { Show(QelMCQuizHandler::rightAnswersOnQuiz, QelMCQuizHandler::wrongAnswersOnQuiz); }

void QuizScore::Show(int right, int wrong) {
    // 3 right and 1 wrong give 0.75, "3 / 4" and "75%". The check for right answers also avoids 0
    // / 0.
    const float share = right > 0 ? float(right) / float(right + wrong) : 0;
    const bool isAnswered = right + wrong > 0;
    if (points) points->SetText(isAnswered ? Concat(right, " / ", right + wrong) : "–");
    if (percent) percent->SetText(isAnswered ? Concat(std::lround(share * 100), "%") : "");
    if (ring) ring->SetFillAmount(share);
    if (words) words->SetActive(isAnswered);
    if (wordsBefore) wordsBefore->SetActive(!isAnswered);
    const Award* best = nullptr;
    for (const Award& award : awards) {
        if (award.sign) award.sign->SetActive(false);
        // With demands of 0.5 and 0.7, a share of 0.75 picks 0.7. Of equal demands the first wins.
        if (share >= award.leastShare && (!best || award.leastShare > best->leastShare)) best = &award;
    }
    if (best && best->sign) best->sign->SetActive(true);
}
