#pragma once
#include "scene_lessons/framework/timeline/animator_control.h"
#include "scene_lessons/kit/motion/follower.h"

class BottleManager;

// One of several bottles that a liquid is poured between. Its timeline has two parts: it pours, then it is filled.
class Bottle : public Component {
public:
    Ref<AnimatorControl> animatorControl;  // none: the nearest one above
    Ref<BottleManager> manager;
    Ref<Transform> centre;
    Vec3 offset{0};          // where another bottle stands to be poured into
    Ref<Transform> waterTop;  // the surface of its liquid

    AnimatorControl* Timeline();
    void WasClicked(Vec2 position);

    void OnStart() override;
};

// A click on a bottle pours into it what the full one holds.
class BottleManager : public Component {
public:
    std::vector<Ref<Bottle>> bottles;
    Ref<Bottle> startFilledBottle;
    Ref<Transform> targetTransform;  // where the full bottle goes to pour
    Ref<Follower> waterTop;
    // Shares of a bottle's timeline.
    float arrivalTime = 0.1666666f, endTime = 0.6665f;  // the liquid reaches the other one; it is all there
    float emptyTime = 0.6666667f, fullTime = 1;         // where it looks empty and full

    void Initialize();
    void Reset() { Initialize(); }
    void BottleClicked(Bottle* bottle);

    void OnEnable() override { Initialize(); }
    void OnUpdate() override;

private:
    Ref<Bottle> filledBottle, targetBottle;  // a target only while it pours
    bool filling = false;
};
