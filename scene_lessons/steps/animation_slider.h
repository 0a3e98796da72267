#pragma once
#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/ui/slider.h"
#include "scene_lessons/camera_input/object_views/model_animation.h"
#include "scene_lessons/framework/step_setup.h"

class SliderClickHoldAndDragListener;

struct AnimationTimeSetup {
    Ref<MOPlayAnimation> animationPlayer;
    float timePercent = 0;  // 0 to 100
};

// Shows models at a point of their animation.
class SSSetAnimationTime : public StepSetupObj {
public:
    std::vector<AnimationTimeSetup> animationSetups;

    void EnterStep() override;
    void ExitStep() override {}
    void RefreshStep() override { EnterStep(); }
};

// Gives the learner a slider and a button to play an animation with.
class SSShowAnimationSlider : public StepSetupObj {
public:
    Ref<Animator> animator;
    std::string animationToControl;  // a state of its first layer
    float initAnimationSpeed = 1;
    float normalizedInitTime = 0;

    void StartSlider();
    void AnimationSliderDragged(float value);
    void PlayPauseBtnPressed();

    void EnterStep() override;
    void ExitStep() override;
    void RefreshStep() override { EnterStep(); }
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void ShowIcons();

    Ref<SceneObject> mySliderGO, playIcon, pauseIcon;
    Ref<Slider> mySlider;
    Ref<SliderClickHoldAndDragListener> sliderListener;
    float pauseMultiplyer = 1;  // 0: paused
};
