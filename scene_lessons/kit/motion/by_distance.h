#pragma once
#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "scene_lessons/kit/looks/texture_offsets.h"

// Something that follows how far two things are apart. It is worked out when that changes, and at each enabling.
class ReactionToDistance : public Component {
public:
    Ref<Transform> obj1, obj2;
    float maxDist = 0.5f, minDist = 0.05f;
    bool inverted = false;

    void OnEnable() override { lastDist = -1; }
    void OnUpdate() override;

protected:
    virtual void Apply(float distance) = 0;
    bool IsBetween(float distance) const { return distance < maxDist && distance > minDist; }
    float Share(float distance, float whenNear) const;

private:
    float lastDist = -1;
};

// Things that are there between the two distances only.
class ControlActiveBasedOnDistace : public ReactionToDistance {
public:
    std::vector<Ref<SceneObject>> objects;
    bool waitResetToChangeIfWentOutside = false;  // once outside, they stay as they are until it is enabled anew

    void OnEnable() override;

protected:
    void Apply(float distance) override;

private:
    bool escapedLimits = false;
};

class ControlAnimationPointBasedOnDistance : public ReactionToDistance {
public:
    Ref<Animator> animator;  // none: the one beside it
    std::string animationName;
    int layer = 0;

    void OnEnable() override;

protected:
    void Apply(float distance) override;
};

class ControlLightIntensityBasedOnDistance : public ReactionToDistance {
public:
    std::vector<Ref<Light>> lights;
    float minIntensity = 0, maxIntensity = 1;

protected:
    void Apply(float distance) override;
};

class ControlOpacityBasedOnDistance : public ReactionToDistance {
public:
    std::vector<Ref<Renderer>> renderers;

protected:
    void Apply(float distance) override;
};

class ControlTexTillingBasedOnDistance : public ReactionToDistance {
public:
    std::vector<Ref<AnimateMaterialOffset>> materialAnimators;
    float minXTile = 1, maxXTile = 3, minYTile = 1, maxYTile = 3;

protected:
    void Apply(float distance) override;
};

// A thing grows as it comes closer to another one than it was at the beginning.
class SizeByDistance : public Component {
public:
    Ref<Transform> objectToResize, toCompare;
    bool active = false;
    float influenceFactor = 0.2f;  // of its first size, for each unit

    float CalculateDistance() const;

    void OnStart() override;
    void OnLateUpdate() override;

private:
    float startingDistance = 0;
    Vec3 startingSize{1};
};
