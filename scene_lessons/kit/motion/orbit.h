#pragma once
#include "engine/core/component.h"

// Soon after it appears, a point runs around its object once and leaves a trail of particles.
class Orbit : public Component {
public:
    float orbitDistance = 6;
    float pointMultiplier = 1;  // seconds of the way, about
    Ref<SceneObject> pointEffect;  // copied for each point of the trail
    Color effectColor;

    void StartOrbit();
    void OrbitAround();

    void OnStart() override;

private:
    void LeavePoint();

    Ref<SceneObject> orbiter;
    float counter = 0;  // frame time of its steps so far
};
