/*
 * Chooses an animation part by a level: when the level leaves the current state's range,
 * LevelChange moves to the state named for that side, and Play starts its part. OnStart begins
 * with startState and removes the component if there are no states.
 */
#include "scene_lessons/framework/timeline/animation_jumper.h"

#include <algorithm>

REGISTER_CLASS_AS(AnimationJumper::StateHolder, "AnimationJumper.StateHolder", FIELD(minLevel), FIELD(maxLevel), FIELD(nextAnimation),
                  FIELD(previousAnimation), FIELD(animationName), OPEN_TO_CONTENT);
REGISTER_COMPONENT(AnimationJumper, FIELD(animatorControl), FIELD(states), FIELD(currentState), FIELD(startState), METHOD(LevelChange),
                   METHOD(Play), METHOD(Reset), OPEN_TO_CONTENT);

void AnimationJumper::OnStart() {
    if (!animatorControl) animatorControl = AnimatorControl::FindControler(transform);
    if (states.empty()) {
        LogWarning("No State registered!");
        return Destroy();
    }
    Reset();
    Play();
}

void AnimationJumper::LevelChange(int level) {
    if (currentState < 0 || currentState >= int(states.size())) return;
    const StateHolder& state = states[size_t(currentState)];
    if (level >= state.minLevel && level <= state.maxLevel) return;
    // One call makes one move. From a range of 0 to 10, level 50 leads to nextAnimation even if
    // that state's range ends at 20.
    currentState = level < state.minLevel ? state.previousAnimation : state.nextAnimation;
    Play();
}

void AnimationJumper::Play() {
    if (states.empty()) return;
    // State numbers come from content, so they are brought into range: with three states, 7
    // becomes 2 and -1 becomes 0.
    currentState = std::clamp(currentState, 0, int(states.size()) - 1);
    if (animatorControl) animatorControl->PlayAnimationPart(states[size_t(currentState)].animationName);
}
