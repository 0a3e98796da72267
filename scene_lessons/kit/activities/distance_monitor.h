#pragma once
#include <vector>

#include "scene_lessons/camera_input/pointer/mover.h"

// Tells "DistanceChanged" with a DoublePosition whenever one of two points has moved.
class DistanceMonitor : public Component {
public:
    struct DoublePosition {
        Vec3 pos1{0}, pos2{0}, middle{0};
        float distance = 0;
    };

    Ref<Transform> pos1, pos2;
    bool broadcast = false;   // also to what is below the sender
    Ref<SceneObject> sender;  // who is told; none: its own object
    bool force = true;        // tells in the next frame in any case

    void Check(bool force);

    void OnStart() override;
    void OnUpdate() override;

private:
    Vec3 lastPos1{0}, lastPos2{0};
};

// Reaches from one point to the other, like a spring.
class FitScale : public Component {
public:
    float sizeProp = 1;
    bool setPosition = true;
    bool lockScaleX = false, lockScaleY = false, lockScaleZ = false;

    void DistanceChanged(const DistanceMonitor::DoublePosition& dp);
    void SetSize(float size);

    void OnCreate() override { startSize = transform->LocalScale(); }

private:
    Vec3 startSize{1};
};

// A value that follows the distance, or its inverse.
class DistanceReaction : public Component {
public:
    bool invert = false;

protected:
    float ValueOf(const DistanceMonitor::DoublePosition& dp) const;
};

class SmashAlpha : public DistanceReaction {
public:
    float alphaProp = 1, alphaOffset = 0;

    void DistanceChanged(const DistanceMonitor::DoublePosition& dp);
};

class SmashSpeed : public DistanceReaction {
public:
    float speedProp = 1, speedOffset = 0;
    std::vector<Ref<Mover>> movers;

    void DistanceChanged(const DistanceMonitor::DoublePosition& dp);
};
