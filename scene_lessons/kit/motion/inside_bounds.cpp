/*
 * Asks at each update whether a place lies within one of several boxes, and switches objects,
 * materials, particles or a renderer by the answer. One IsInside takes components that have bounds
 * themselves, the other takes objects and finds the bounds on their renderer or collider. An empty
 * list counts as outside.
 */
#include "scene_lessons/kit/motion/inside_bounds.h"

#include <algorithm>

#include "scene_lessons/kit/lines/path_traces.h"

REGISTER_COMPONENT(CheckInsideBounds, FIELD(bounds), FIELD(target), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ActivateInsideBounds, BASE(CheckInsideBounds), FIELD(toActivate), FIELD(toDeactivate), METHOD(SetActive),
                   OPEN_TO_CONTENT);
REGISTER_RECORD(ChangeMaterialWhenInsideBounds::Region, FIELD(bounds), FIELD(mat), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ChangeMaterialWhenInsideBounds, FIELD(regions), FIELD(changePathTracerColor), OPEN_TO_CONTENT);
REGISTER_COMPONENT(EmissionInsideBounds, FIELD(emitInsideBounds), FIELD(cube), OPEN_TO_CONTENT);
REGISTER_COMPONENT(RendererInsideBounds, FIELD(emitInsideBounds), FIELD(cube), FIELD(rendererTarget), OPEN_TO_CONTENT);

// ---- where something is ----

template <class Box>
static bool IsInside(const std::vector<Ref<Box>>& boxes, Vec3 place) {
    return std::ranges::any_of(boxes, [&](const auto& box) { return box && box->IsRunning() && box->WorldBounds().Contains(place); });
}

static bool IsInside(const std::vector<Ref<SceneObject>>& cubes, Vec3 place) {
    return std::ranges::any_of(cubes, [&](const auto& cube) {
        if (!cube) return false;
        // A renderer decides alone: when there is one, the collider isn't asked, even if the place
        // is outside the renderer's bounds.
        if (const auto* renderer = cube->template Get<Renderer>()) return renderer->WorldBounds().Contains(place);
        auto* collider = cube->template Get<Collider>();
        return collider && collider->IsRunning() && collider->WorldBounds().Contains(place);
    });
}

// ---- what follows from it ----

void CheckInsideBounds::OnStart() {
    if (!target) target = transform;
}

void CheckInsideBounds::OnUpdate() {
    // One of the two hooks is called at every update, not just when the border is crossed.
    if (target) IsInside(bounds, target->Position()) ? InsideBounds() : OutsideBounds();
}

void ActivateInsideBounds::SetActive(bool inside) {
    // The loop runs over a copy, because switching an object can run code that changes the list.
    for (const auto& each : std::vector(toActivate)) {
        if (each) each->SetActive(inside);
    }
    for (const auto& each : std::vector(toDeactivate)) {
        // An object in both lists ends as this loop leaves it, so it is off inside.
        if (each) each->SetActive(!inside);
    }
}

void ChangeMaterialWhenInsideBounds::OnUpdate() {
    std::shared_ptr<Material> now;
    for (const Region& region : regions) {
        // The search goes on after a hit, so where regions overlap the last one wins.
        if (IsInside(region.bounds, transform->Position())) now = region.mat;
    }
    // Materials are compared, not regions: going between two regions with the same one changes
    // nothing.
    if (now == inside) return;
    inside = now;
    // Outside, the last material stays on. inside is empty by now, so coming back sets the
    // material again.
    if (!now) return;
    if (auto* renderer = Get<Renderer>()) renderer->SetSharedMaterial(now);
    if (auto* tracer = changePathTracerColor ? Get<PathTracer>() : nullptr) tracer->SetTraceMaterial(now);
}

void EmissionInsideBounds::OnUpdate() {
    if (auto* particles = Get<ParticleSystem>()) particles->emits = emitInsideBounds || !IsInside(cube, transform->Position());
}

void RendererInsideBounds::OnStart() {
    if (!rendererTarget) rendererTarget = Get<Renderer>();
}

void RendererInsideBounds::OnUpdate() {
    // With emitInsideBounds it is seen inside only, without it outside only.
    if (rendererTarget) rendererTarget->SetEnabled(IsInside(cube, transform->Position()) == emitInsideBounds);
}
