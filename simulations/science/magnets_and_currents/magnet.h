#pragma once
#include "engine/physics/simple_colliders.h"
#include "scene_lessons/camera_input/pointer/mover.h"
#include "simulations/science/magnets_and_currents/proximity.h"
#include "simulations/science/magnets_and_currents/task_sign.h"

// One of two bar magnets that pull or push each other. A click turns it round; in the learner's hand it stays where it is held.
class AproxIma : public AproxProp, public IToy {
public:
    enum class lockDirection { X, Y, Z, None };

    bool positive = true;      // how it lies; two that lie alike pull each other
    Ref<Mover> flipMover;      // turns it round
    float time = 0;            // of the turn that runs
    float totalTime = 1;       // until the poles have changed places
    bool rotating = false;
    Ref<AproxIma> pair;
    bool dragging = false;
    Ref<BoxCollider> moveLimit;
    float speed = 1;           // at full strength; the magnet that starts first sets it for both
    float minMagDist = 1;      // they never come nearer
    lockDirection lockAxis = lockDirection::None;

    void SetPosition(float amount) override;
    Vec3 GetDirection(Vec3 way) const;  // along the axis only, with length 1; all of it where there is none
    void CheckBounds();
    void Flip();

    void WasClicked() { dragging = true; }  // it rests from the first touch on, so that it doesn't slip away under the finger
    void WasDragged() { dragging = true; }
    void DragEnd() { dragging = false; }
    void SingleClick();
    bool HasSucceeded() const override;  // the other one has driven it to the end of its way

    void OnStart() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    void Turn();
    Vec3 Inside(Vec3 place) const;
    Vec3 Pushing(Vec3 place);
};
ENUM_NAMES(AproxIma::lockDirection, X, Y, Z, None)
