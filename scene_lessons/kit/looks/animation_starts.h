#pragma once
#include <string>

#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/physics/collider.h"

// Small starters of animations. Where no animator or collider is named, it is the one beside them or below.

class SetStartingAnimation : public Component {
public:
    std::string myAnimation;  // state
    float minSpeed = 1, maxSpeed = 1;  // by chance between them

    void OnStart() override;
};

// Plays a clip now faster, now slower.
class RandomAnimationSpeed : public Component {
public:
    std::string animationName;
    float minimum = 0.5f, maximum = 1.5f;

    void sort();

    void OnStart() override { sort(); }
};

// A click on its collider plays a state; a second one does what is set.
class ClickPlayAnim : public Component {
public:
    enum class onSecond { pausePlay, rewind, restart, none };

    Ref<Collider> targetCollider;
    int targetButton = 0;
    onSecond toDoOnSecondClick = onSecond::restart;
    Ref<Animator> targetAnimator;
    std::string stateName;

    void DoClick();

    void OnStart() override;

private:
    void PlayFromStart(float speed);
};
ENUM_NAMES(ClickPlayAnim::onSecond, pausePlay, rewind, restart, none)

class OnClickInvertAnimatorBool : public Component {
public:
    std::string boolName;
    Ref<Animator> targetAnimator;
    Ref<Collider> targetCollider;

    void InvertBool();

    void OnStart() override;
};

class OnEnableSetAnimatorBool : public Component {
public:
    std::string boolName;
    bool boolValue = false;
    Ref<Animator> targetAnimator;
    float seconds = 0;  // until it is set

    void SetBool();
    Routine DelayedSetBool(float delay);

    void OnEnable() override;
};

// Its clip shows the frame of another object's clip, some frames later.
class LookToParentAnimation : public Component {
public:
    Ref<Animation> parentAnimation;
    int delay = 0;   // frames
    float rate = 1;

    void OnStart() override;
    void OnUpdate() override;

private:
    int frameCount = 0, parentFrameCount = 0;
};

// Opens and closes furniture: one animation, then another that goes on.
class LabAnimationManager : public Component {
public:
    bool usesAnimator = false;  // states of the animator, else clips
    bool playOpening = false, playClosing = false, playIdle = false, playActive = false;
    std::string opening, closing, idle, activate;

    void OpeningAnimation() { PlayBoth(playOpening, opening, playActive, activate); }
    void ClosingAnimation() { PlayBoth(playClosing, closing, playIdle, idle); }

private:
    void PlayBoth(bool playsFirst, const std::string& first, bool playsSecond, const std::string& second);
};
