#pragma once
#include <vector>

#include "foundation/scene/rotation.h"

// Turns constantly, but at other speeds between some angles.
class RotateConstantlyControl : public RotateConstantly {
public:
    struct AngleInterval {
        float minAngle = 0, maxAngle = 0;  // both included
        float speed = 0;                   // degrees each second
    };

    std::vector<AngleInterval> intervals;  // of several that fit the last one counts

    void OnStart() override { startSpeed = degreesPerSecond; }
    void OnUpdate() override;

private:
    float startSpeed = 0;
};
