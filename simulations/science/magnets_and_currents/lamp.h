#pragma once
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "simulations/science/magnets_and_currents/task_sign.h"

// On a socket for lamps: its light goes on softly when a lamp has settled there, and goes out with it.
class LampExperimentItem : public Component, public IToy {
public:
    Ref<Light> lightComponent;
    float lightIntensity = 1;

    void OnReceiveEnd();
    void OnRemove();
    bool HasSucceeded() const override { return lightComponent && lightComponent->IsRunning() && lightComponent->intensity > lightIntensity * 0.9f; }
    static Routine TurnLightOnSoftly(Ref<Light> light, float intensity, float seconds);

    void OnCreate() override;
    void OnDisable() override;

private:
    bool rises = false;
};

// Shines as much as a light does: around a bulb, say.
class GlowOfLight : public Component {
public:
    Ref<Light> light;
    float full = 1;  // the intensity at which it has its material's own brightness

    void OnStart() override;
    void OnLateUpdate() override;

private:
    Color own;
    float shown = -1;
};
