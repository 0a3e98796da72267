#pragma once
#include "engine/core/component.h"

// Components that keep their object between two others.

class StayInMiddle : public Component {
public:
    Ref<Transform> t1, t2;

    static Vec3 CreateMiddlePoint(Vec3 p1, Vec3 p2) { return (p1 + p2) * 0.5f; }

    void OnUpdate() override;
};

// The same, also at once when it is told that they have moved.
class Exp_MiddleFollow : public Component {
public:
    Ref<Transform> transformA, transformB;

    void Atualizar();

    void OnUpdate() override { Atualizar(); }
};

// Reaches from one to the other: it is as large as they are apart, seen along z, and looks at the end.
class StreachBetween : public Component {
public:
    Ref<Transform> startPoint, endPoint;  // without both the component goes
    float prop = 1;                       // scale for each unit between them
    Vec3 up = kUp;

    void OnStart() override;
    void OnUpdate() override;
};
