#pragma once
#include "engine/render/mesh_renderer.h"
#include "scene_lessons/framework/timeline/tween.h"

// Tweens of where things stand and what form they have.

struct TransformMark : TweenMark {
    Ref<Transform> startTransform, endTransform;
};
class TransformControl : public TweenOf<TransformMark> {
public:
    bool position = true, rotation = true, scale = true;  // what it changes
    bool fixPoints = true;  // the marks' ends stay where they were at the beginning

    void Calculate() override;
    void OnStart() override;

private:
    Transform* MakeMarker(const Transform& end, const char* number) const;
};

struct AnimateCenterMark : TweenMark {
    Vec3 startPos{0}, endPos{0};
};
class CenterAnimationControl : public TweenOf<AnimateCenterMark> {
public:
    void Calculate() override;

private:
    float logged = -1;
};

struct MeshMorpherMark : TweenMark {
    float startMesh = 0, endMesh = 0;  // numbers of meshes; 1.5 is half-way from the second to the third
};
class MeshMorpher : public TweenOf<MeshMorpherMark> {
public:
    std::vector<std::shared_ptr<Mesh>> m_Meshes;  // at least 2, with the same vertices in other places

    void SetMorph(float t);
    void SetComplexMorph(int srcIndex, int dstIndex, float t);

    void Calculate() override;
    void OnCreate() override;

private:
    std::shared_ptr<Mesh> m_Mesh;  // the one that is seen
    float shown = -1;
};
