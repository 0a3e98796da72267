#pragma once
#include "scene_lessons/framework/timeline/animator_control.h"

// Steps an animation from part to part as a level rises and falls.
class AnimationJumper : public Component {
public:
    struct StateHolder {
        int minLevel = 0, maxLevel = 0;  // where it stays in this state
        int nextAnimation = 0;           // the state above, by its number
        int previousAnimation = 0;       // the state below
        std::string animationName = "Take 001";
    };

    Ref<AnimatorControl> animatorControl;  // none: the nearest one above
    std::vector<StateHolder> states;
    int currentState = 0, startState = 0;

    void LevelChange(int level);
    void Play();
    void Reset() { currentState = startState; }

    void OnStart() override;
};
