#pragma once
#include "engine/physics/collider.h"

// Whether points lie inside convex colliders, and where lines between them go in and out.
struct ColliderAux {
    struct ConvexCollision {
        Vec3 _firstHit{0};
        bool hasFirst = false;
        Vec3 _secondHit{0};
        bool hasSecond = false;

        bool Inside() const { return hasFirst != hasSecond; }  // one end of the line is
        Vec3 FirstHit() const { return hasFirst ? _firstHit : _secondHit; }
        Vec3 SecondHit() const { return hasSecond ? _secondHit : Vec3(0); }
    };

    static bool IsInside(Collider& collider, const SceneObject& target);
    static ConvexCollision ColisionPoints(Collider& collider, Vec3 first, Vec3 second);
    static ConvexCollision ColisionPoints(Collider& collider, const SceneObject& first, const SceneObject& second);
};
