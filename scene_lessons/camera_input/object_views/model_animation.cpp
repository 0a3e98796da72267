/*
 * Drives an animator by state name and remembers the last name, so that PlayCurrentAtPoint can
 * jump within that state; it therefore needs an earlier PlayAnimation. Without an animator nothing
 * plays, but the name is still kept.
 */
#include "scene_lessons/camera_input/object_views/model_animation.h"

#include "engine/animation/animation.h"

REGISTER_COMPONENT(MOPlayAnimation, FIELD(myAnimator), FIELD(animateSelf), FIELD(playAtStart), FIELD(startingState),
                   METHOD(PlayAnimation), METHOD(PlayCurrentAtPoint), METHOD(RestartAnimation), ORDER(10),  // after the animator
                   OPEN_TO_CONTENT);

void MOPlayAnimation::OnEnable() {
    if (animateSelf) myAnimator = Get<Animator>();
    if (playAtStart) PlayAnimation(startingState);
}

void MOPlayAnimation::PlayAnimation(std::string animName) {
    if (myAnimator) myAnimator->Play(animName, 0, 0);
    currentAnim = std::move(animName);
}

void MOPlayAnimation::PlayCurrentAtPoint(float percent) {
    // The point is passed as a fraction: 25 percent becomes 0.25.
    if (myAnimator) myAnimator->Play(currentAnim, 0, percent / 100);
}

void MOPlayAnimation::RestartAnimation(std::string animName) {
    auto* clips = myAnimator ? myAnimator->Get<Animation>() : nullptr;
    // Only rewinds the clip and does not start it; a missing clip is ignored.
    if (ClipState* state = clips ? clips->State(animName) : nullptr) state->time = 0;
}
