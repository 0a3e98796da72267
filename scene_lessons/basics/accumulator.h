#pragma once
#include "engine/core/component.h"

// A value that rises while something feeds it and comes to rest afterwards, like a throttle. Each whole level that it
// reaches is told to its object: "LevelChange" with the level, then "Next" or "Previous".
class Accumulator : public Component {
public:
    float amount = 0, minAmount = -10, maxAmount = 10, startAmount = 0;
    float speed = 0, minSpeed = -10, maxSpeed = 10, startSpeed = 0;  // of the amount, each second
    float zero = 0;         // the amount in the middle of level 0
    float threshold = 10;   // how wide a level is; 0 or less: no levels
    int currentLevel = 0, startLevel = 0;
    float snapBackTime = 0;  // seconds until it rests after the feeding has stopped

    void AddSpeed(float plusSpeed);
    void SetFallBack();
    void FallBack();
    void Threshold(int newLevel);
    void Reset();
    void BlockCamera() {}

    void OnUpdate() override;

private:
    bool moved = false;     // fed in this frame
    bool fallback = false;  // coming to rest
    float fallbackTime = 0, fallbackSpeed = 0;
};
