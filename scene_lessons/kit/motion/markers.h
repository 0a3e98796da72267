#pragma once
#include "engine/physics/collider.h"

// Puts a marker where a ray meets the collider beside it, whatever stands before it.
class CastContactPoint : public Component {
public:
    Ref<Transform> initialCast;  // the ray goes along its front
    Ref<Transform> contactMarker;
    float maxDistance = 3;

    void OnUpdate() override;
};

// Puts a marker where the first of two lines comes nearest to the second: where they cross, if they do.
class GetIntersectionOf : public Component {
public:
    Ref<Transform> pointA1, pointA2, pointB1, pointB2;
    Ref<Transform> IntersectPoint;

    void OnUpdate() override;
};
