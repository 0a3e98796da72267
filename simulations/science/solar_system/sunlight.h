#pragma once
#include "engine/core/component.h"

// Tells a body's material, one with a day and a night side, where its star stands.
class LitByStar : public Component {
public:
    Ref<Transform> star;

    void OnLateUpdate() override;

private:
    Vec3 shown_{0};
};

// Shows a body from its sunny side, and goes around the star with it. The heading of the rig beside it counts from the
// direction in which the light falls: at 0 the star is right behind the viewer.
class SunlitView : public Component {
public:
    Ref<Transform> star, body;

    void OnCreate() override;
    void OnUpdate() override;

private:
    float FallOfLight() const;

    float written_ = 0;   // the heading in the template, to which the view goes back
    float followed_ = 0;  // the last direction of the light
};
