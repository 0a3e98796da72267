#pragma once
#include <string>

#include "engine/animation/animator.h"

// Plays states of a model's animator by name or at a point.
class MOPlayAnimation : public Component {
public:
    Ref<Animator> myAnimator;
    bool animateSelf = true;  // takes the animator beside it
    bool playAtStart = true;  // whenever it is switched on
    std::string startingState;

    void PlayAnimation(std::string animName);
    void PlayCurrentAtPoint(float percent);
    void RestartAnimation(std::string animName);  // a clip of the clip player beside the animator

    void OnEnable() override;

private:
    std::string currentAnim;
};
