#pragma once
#include "engine/core/component.h"

// Something that follows how near two things are, in each frame.
class AproxProp : public Component {
public:
    Ref<Transform> target1, target2;  // without the first one it is its own place that counts
    float maxDist = 0, minDist = 0;   // farther than the one: 0; nearer than the other: 1. Equal: the first distance is the farthest

    float Amount() const;
    virtual void SetPosition(float amount) = 0;

    void OnStart() override;
    void OnUpdate() override;
};
