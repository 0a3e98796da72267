/*
 * Drives the animator and labels that show a learner's progress in one bundle's lesson. Init has
 * to come first: it takes the animator and the achievement, and without either of them the later
 * calls do nothing. From then on OnUpdate polls the achievement and lets UpdateGUI redraw when its
 * completion has changed.
 */
#include "catalogue/cards/bundle_progress.h"

#include <cmath>

#include "catalogue/cards/bundle_button.h"

using Progress = QelMCLessonSelectorUI;

REGISTER_COMPONENT(QelMCLessonSelectorUI, FIELD(stepsCompleteLabel), FIELD(stepsTotalLabel), FIELD(completionPercentageLabel),
                   FIELD(stateAnimLayer), FIELD(availableAnim), FIELD(unavailableAnim), FIELD(recomendedAnim), FIELD(continueAnim),
                   FIELD(useStepCountProgress), FIELD(progressAnimLayer), FIELD(progressAnim), FIELD(recomendedTag), FIELD(availableTag));

void Progress::Init(QelAchievement* achievement, QelMCBundleUIHandler* bundleHandler) {
    LogInfo("QelMCLessonSelectorUI - Init: ", object->Name());
    myAnimator = Get<Animator>();
    if (!myAnimator) {
        LogError("Improper setup for QelMCLessonSelectorUI, no animator, disabling self.");
        return SetEnabled(false);
    }
    myAchievement = achievement;
    myBundleUIHandler = bundleHandler;
    UpdateGUI(false);
}

void Progress::OnUpdate() {
    if (myAchievement && myAchievement->completion != lastCompletion) UpdateGUI(true);
}

void Progress::UpdateGUI(bool shouldRequireRefresh) {
    if (!myAchievement) return;
    // OnUpdate compares with this value, so a change is drawn once and not in each frame.
    lastCompletion = myAchievement->completion;
    const int completed = myAchievement->GetStepsCompletedCount(), total = myAchievement->totalSteps;
    if (shouldRequireRefresh && completed == total && myBundleUIHandler) myBundleUIHandler->GroupUIRequiresRefresh();
    // The time given to the animation is the progress: 3 of 4 steps give 0.75. A total of 0 can't
    // be divided by, so the completion is used instead.
    myAnimator->Play(progressAnim, progressAnimLayer, useStepCountProgress && total > 0 ? float(completed) / float(total) : lastCompletion);
    const auto fill = [](const Ref<TextGraphic>& label, const std::string& text) {
        if (label) label->SetText(text);
    };
    fill(stepsCompleteLabel, Concat(completed));
    fill(stepsTotalLabel, Concat(total));
    fill(completionPercentageLabel, Concat(std::lround(lastCompletion * 100), "%"));
    myAnimator->Play(StateFor(completed), stateAnimLayer, 0);
}

const std::string& Progress::StateFor(int completed) const {
    if (!availableTag) return unavailableAnim;
    if (recomendedTag) return recomendedAnim;
    // With 4 steps, 2 done give the continue state, while 0 and 4 done both give the available
    // one.
    return completed > 0 && completed < myAchievement->totalSteps ? continueAnim : availableAnim;
}
