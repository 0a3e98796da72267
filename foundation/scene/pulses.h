#pragma once
#include "engine/render/renderer.h"

// The beat of both: from the lowest share up to the full value in `totalTime` seconds, and down again.
struct Pulse {
    float percent = 0.5f;  // the lowest share
    bool reverse = false;  // begins at the full value
    float totalTime = 1;

    void Begin();
    float Factor() const;

private:
    double startTime_ = 0;
};

// Pulses the opacity of what its object shows.
class PulsateAlpha : public Component {
public:
    float start = 0;  // full opacity; 0: what the material has
    Pulse pulse;

    void OnStart() override;
    void OnEnable() override { pulse.Begin(); }
    void OnUpdate() override;

private:
    Ref<Renderer> renderer;
};

// Pulses its object's size.
class PulsateScale : public Component {
public:
    Vec3 start{0};  // full scale; 0: what the object has
    Pulse pulse;

    void OnStart() override;
    void OnEnable() override { pulse.Begin(); }
    void OnUpdate() override;
};
