#pragma once
#include "scene_lessons/camera_input/pointer/mover.h"

// Brings a mover up to its speed bit by bit, and to rest again.
class MoverAcceleration : public Component {
public:
    Ref<Mover> targetMover;  // none: the one beside it; without any the component goes
    float finalSpeed = 1;
    float acceleration = 1;     // speed that it gains each second
    float inertia = 0;          // above 0: slowing down takes so many times as long
    bool autoRun = true;        // whenever it is enabled
    bool resetOnEnable = true;  // begins at rest
    bool running = false;

    void SetOn() { running = true; }
    void SetOff() { running = false; }
    bool AtFinalSpeed() const { return atFinalSpeed; }

    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    bool atFinalSpeed = true;
};

// Once a mover rests, lets its own object glide back to where it stood at the beginning.
class MoverReturner : public Component {
public:
    Ref<Mover> target;  // none: the one beside it; without any the component goes
    float returnTime = 1;

    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    Ref<Mover> finalMover;
    Ref<Transform> initPoint, home;  // the two ends of the way back
    bool gone = true;                // on its way back, or not moved at all
};
