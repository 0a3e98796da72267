#pragma once
#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "scene_lessons/framework/step_setup.h"

struct AnimatorSetup {
    Ref<Animator> target;
    std::string enter, exit, interrupt, refresh;  // states; an empty one changes nothing
    float speed = 1;
    float timeToRewind = 0;  // share of the state that speed 0 shows
    bool stopAnimationsOnExit = true;
};

// Plays states of models as their step comes and goes.
class SSAnimator : public StepSetupObj {
public:
    std::vector<AnimatorSetup> animators;

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { PlayAll(&AnimatorSetup::refresh); }
    void InterruptStep() override { PlayAll(&AnimatorSetup::interrupt); }

private:
    void PlayAll(std::string AnimatorSetup::*state);
};
