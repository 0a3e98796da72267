#pragma once
#include "engine/animation/animator.h"

enum class RotationSpace { World, Self };
ENUM_NAMES(RotationSpace, World, Self)

// Spins its object, smoothly or in steps.
class RotateConstantly : public Component {
public:
    float degreesPerSecond = 5;
    Vec3 axis = kUp;
    RotationSpace space = RotationSpace::World;
    bool rotating = true;
    bool randomStart = false;  // at later enablings
    int discreteSteps = 0;     // positions in a turn; 0: smooth
    bool resetOnEnable = true;
    float startAngle = 0;
    float randomizeAxisFrequency = -1;  // seconds between new axes; 0 or less: never
    float currAngle = 0;                // turned so far, where it is smooth

    void Play() { rotating = true; }
    void Stop() { rotating = false; }
    void AdvanceRotation();
    void OnEnable() override;
    void OnUpdate() override { AdvanceRotation(); }

private:
    void Turn(float degrees);
    void TurnInSteps();
    Routine ChangeAxis();

    bool initialized = false;
    Quat startRot = kNoRotation;
    float currTime = 0, frequency = 0;  // into the turn; turns a second
    int lastProp = 0;
    RoutineHandle wandering;
};

// Moves its object on a circle around another one.
class RotateAroundObject : public Component {
public:
    Ref<SceneObject> reference;  // none: itself
    float startingAngle = 0;
    float degreesPerSecond = 5;
    bool useAnimatorSpeed = true;
    Ref<Animator> myAnimator;
    bool continuous = true;
    float degreesPerStep = 30, secondsPerStep = 0.5f;

    void OnStart() override;
    void OnUpdate() override;

private:
    void Turn(float degrees);

    float timerSinceStep = 0;
};
