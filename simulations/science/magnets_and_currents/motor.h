#pragma once
#include <vector>

#include "engine/animation/animator.h"
#include "simulations/science/magnets_and_currents/task_sign.h"

// A simple electric motor: a loop of wire that turns while its circuit is closed, the faster the nearer the magnet is.
class MotorRudimentarController : public Component, public IToy {
public:
    Ref<Animator> myAnimator;             // its parameter "CircuitOn" says whether the circuit is closed
    float fioSpeed = 0;                   // of the loop, degrees a second
    float fioAcc = 0;                     // in this frame
    float fioTopSpeed = 720;
    float accMax = 360, accStd = -160;    // what the magnet adds when it is all the way in; what always brakes
    float timeScale = 1;
    Ref<Transform> fio;                   // the loop
    Ref<Transform> imaEndPos, ima;        // where the magnet is all the way in; the magnet
    float imaMaxDist = 0;                 // how far it is from there at first
    Ref<Transform> top, bottom;           // the two sides of the loop
    Ref<Transform> setaTop, setaBottom;   // the arrows that push them
    std::vector<Ref<SceneObject>> eletricityOns, eletricityOffs;  // seen in one half of a turn, and in the other one

    void SetRotationTimeScale(float scale);
    bool HasSucceeded() const override { return fioSpeed >= fioTopSpeed; }

    void OnStart() override;
    void OnUpdate() override;

private:
    float Acceleration() const;
    void ShowArrows(bool shown);
};
