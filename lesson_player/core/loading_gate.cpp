/*
 * Asks the lesson scene for its loading progress frame by frame and gives the navigation back once
 * it reaches 1. OnStart begins the wait, OnEnable takes it up again, and isDone keeps a finished
 * one from being repeated.
 */
#include "lesson_player/core/loading_gate.h"

#include "lesson_player/core/lesson_scene_link.h"
#include "lesson_player/core/step_navigation.h"

REGISTER_COMPONENT(QelMCInitialLoadingHandler, FIELD(nextButton), FIELD(progressSlider));

void QelMCInitialLoadingHandler::OnStart() { StartRoutine(WaitAndLiberate()); }

// Leaving the step has ended the routine.
void QelMCInitialLoadingHandler::OnEnable() {
    // Before OnStart nothing is started here, or the first showing would run two routines at once.
    if (HasStarted() && !isDone) StartRoutine(WaitAndLiberate());
}

Routine QelMCInitialLoadingHandler::WaitAndLiberate() {
    if (nextButton) nextButton->SetActive(false);
    if (progressSlider) {
        progressSlider->object->SetActive(true);
        progressSlider->SetValue(0);
    }
    co_await NextFrame();
    // The neutral scene answers 1 at once, so the loop is skipped.
    for (float progress = LessonScene::Get().GetLoadingProgress(); progress < 1; progress = LessonScene::Get().GetLoadingProgress()) {
        co_await NextFrame();
        if (progressSlider) progressSlider->SetValue(progress);
    }
    isDone = true;
    if (progressSlider) progressSlider->object->SetActive(false);
    // The layout knows whether there is a next step.
    if (auto* layout = Get<QelMCStepNavigationManager>()) {
        layout->ShowNavigationButtons();
    } else if (nextButton) {
        nextButton->SetActive(true);
    }
}
