#pragma once
#include <vector>

#include "engine/render/renderer.h"
#include "scene_lessons/basics/accumulator.h"
#include "scene_lessons/camera_input/pointer/mover.h"

// Feeds an accumulator while its object is held.
class AccumulatorTrigger : public Component {
public:
    Ref<Accumulator> ac;
    float amount = 1;  // speed for each second

    void Holding();
};

// Shows how fast an accumulator changes: by a dial and a colour; and its amount by movers.
class AccumulatorHeat : public Component {
public:
    Ref<Accumulator> acc;
    float maxSpeed = 10, minSpeed = -10;
    float maxAngle = 120, minAngle = -120;
    Ref<Transform> rotationTarget;
    Color defaultColor, maxColor, minColor;
    Ref<Transform> colorTarget;
    std::vector<Ref<Mover>> objectsToMove;
    Vec3 rotationDirection = kForward;

    void Reset() { Show(0, 0, defaultColor); }

    void OnStart() override;
    void OnUpdate() override;

private:
    void Show(float angle, float share, Color color);

    Quat origin = kNoRotation;
    float shownSpeed = 0;
};
