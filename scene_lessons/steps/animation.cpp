/*
 * Plays an Animator state for each set-up when a step is entered, left, refreshed or interrupted;
 * one helper does it in all four cases and skips missing targets and empty names.
 */
#include "scene_lessons/steps/animation.h"

REGISTER_RECORD(AnimatorSetup, FIELD(target), FIELD(enter), FIELD(exit), FIELD(interrupt), FIELD(refresh), FIELD(speed),
                FIELD(timeToRewind), FIELD(stopAnimationsOnExit), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSAnimator, BASE(StepSetupObj), FIELD(animators), OPEN_TO_CONTENT);

// False where there is nothing to play.
static bool Play(const AnimatorSetup& setup, const std::string& state) {
    if (!setup.target || state.empty()) return false;
    setup.target->speed = setup.speed;
    setup.target->Play(state);
    return true;
}

static void FreezeAtTheBeginning(const AnimatorSetup& setup) {
    setup.target->speed = 0;
    for (int layer = 0; layer < setup.target->LayerCount(); ++layer) {
        for (const std::string& state : {setup.enter, setup.refresh}) {
            if (!state.empty()) setup.target->Play(state, layer, 0);
        }
    }
}

void SSAnimator::PlayAll(std::string AnimatorSetup::*state) {
    for (const AnimatorSetup& setup : animators) Play(setup, setup.*state);
}

void SSAnimator::EnterStep() {
    for (const AnimatorSetup& setup : animators) {
        // At speed 0 nothing moves by itself, so the state is played again at a chosen share of
        // its length: timeToRewind 0.5 shows its middle on layer 0.
        if (Play(setup, setup.enter) && setup.speed == 0) setup.target->Play(setup.enter, 0, setup.timeToRewind);
    }
}

void SSAnimator::ExitStep() {
    for (const AnimatorSetup& setup : animators) {
        // An exit state wins; only without one does stopAnimationsOnExit count. The target is
        // tested again because Play also returns false when it is missing.
        if (!Play(setup, setup.exit) && setup.target && setup.stopAnimationsOnExit) FreezeAtTheBeginning(setup);
    }
}
