/*
 * Keeps the buttons and dots around the slides in step with the controller, which it looks at in
 * every frame, and hands over to the onboarding when the learner leaves. Without an onboarding
 * manager, leaving loads a scene directly.
 */
#include "editions/first_run/tour_end.h"

#include "editions/first_run/onboarding.h"
#include "foundation/screens/scene_loader.h"

REGISTER_COMPONENT(TourEnd, FIELD(steps), FIELD(previousBtn), FIELD(nextBtn), FIELD(startBtn), FIELD(dots), FIELD(dotColor),
                   FIELD(currentColor), METHOD(Leave));

void TourEnd::Leave() {
    if (QelOnboardingManager::instance) return QelOnboardingManager::instance->LoadInitialScene();
    QelSceneManager::instance->LoadScene(1);
}

void TourEnd::OnStart() { SetFocus(nextBtn); }

// A button that has just appeared shows its focus from its first frame on.
Routine TourEnd::MoveFocus(Ref<SceneObject> button) {
    co_await NextFrame();
    // Whatever took the focus during the frame keeps it.
    if (!FocusedObject()) SetFocus(button, true);
}

void TourEnd::OnUpdate() {
    if (!steps || steps->steps == 0 || steps->currStep == shown_) return;
    shown_ = steps->currStep;
    const int last = steps->steps - 1;
    // With four slides, step 4 is sent back to 3. That differs from shown_, so the next update
    // draws the buttons and dots.
    if (shown_ > last) return steps->SetStep(last);
    // Read before the buttons change, to tell afterwards whether the focused one has just
    // vanished.
    const SceneObject* focused = FocusedObject();
    previousBtn->SetActive(shown_ > 0);
    nextBtn->SetActive(shown_ < last);
    startBtn->SetActive(shown_ == last);
    if (focused && !focused->IsActive()) StartRoutine(MoveFocus(shown_ == last ? startBtn : nextBtn));
    for (int i = 0; i < int(dots.size()); ++i) dots[i]->SetColor(i == shown_ ? currentColor : dotColor);
}
