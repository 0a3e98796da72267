#pragma once
#include <vector>

#include "engine/physics/simple_colliders.h"
#include "engine/render/particle_system.h"

// Components that ask each frame whether something is inside boxes: those that hold a collider or what a renderer shows,
// along the axes of the world. A collider that is switched off holds nothing.

class CheckInsideBounds : public Component {
public:
    std::vector<Ref<Collider>> bounds;
    Ref<Transform> target;  // none: its own object

    virtual void InsideBounds() = 0;
    virtual void OutsideBounds() = 0;

    void OnStart() override;
    void OnUpdate() override;
};

class ActivateInsideBounds : public CheckInsideBounds {
public:
    std::vector<Ref<SceneObject>> toActivate, toDeactivate;  // the other way round outside

    void SetActive(bool inside);
    void InsideBounds() override { SetActive(true); }
    void OutsideBounds() override { SetActive(false); }
};

// Each region gives the renderer beside it another material. The last one stays until it enters another region.
class ChangeMaterialWhenInsideBounds : public Component {
public:
    struct Region {
        std::vector<Ref<BoxCollider>> bounds;
        std::shared_ptr<Material> mat;
    };

    std::vector<Region> regions;  // where several overlap, the last one counts
    bool changePathTracerColor = false;  // also the trail of the path tracer beside it

    void OnUpdate() override;

private:
    std::shared_ptr<Material> inside;  // of the region that it is in
};

// The particle system beside it is silent inside the cubes.
class EmissionInsideBounds : public Component {
public:
    bool emitInsideBounds = false;  // it never is
    std::vector<Ref<SceneObject>> cube;

    void OnUpdate() override;
};

// Shows a renderer inside the cubes only, or outside only.
class RendererInsideBounds : public Component {
public:
    bool emitInsideBounds = false;
    std::vector<Ref<SceneObject>> cube;
    Ref<Renderer> rendererTarget;  // none: the one beside it

    void OnStart() override;
    void OnUpdate() override;
};
