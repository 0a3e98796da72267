#pragma once
#include "engine/core/component.h"

// Reaches from one neighbour to another: its object stands half-way along x, and is as wide as they are apart.
class StretchedBetween : public Component {
public:
    Ref<Transform> from, to;

    void OnEnable() override { Stretch(); }
    void OnLateUpdate() override { Stretch(); }

private:
    void Stretch();
};
