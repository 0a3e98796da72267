/*
 * Keeps the hits of the last ray in statics and gives each caller a copy, cut to its own length
 * and layers.
 */
#include "scene_lessons/camera_input/pointer/pointer_ray.h"

namespace {
struct Asked {
    Ref<const Camera> camera;
    Vec2 pixel{0};
    int frame = -1;
    unsigned moves = 0, colliders = 0;
    bool operator==(const Asked&) const = default;
};
}  // namespace

std::vector<RayHit> HitsUnder(const Camera& camera, Vec2 pixel, float length, unsigned layers) {
    static Asked last;
    static std::vector<RayHit> all;
    const Ray ray = camera.ScreenRay(pixel);
    const Asked now{&camera, pixel, FrameNumber(), Transform::AllChanges(), ColliderChanges()};
    // Cast without limits, so that callers with different ones can share it. A moved transform or
    // changed collider casts anew within the frame.
    if (!(now == last)) all = CastRayThrough(ray, kEndless, kAllLayers);
    last = now;

    std::vector<RayHit> hits;
    for (const RayHit& hit : all) {
        if (hit.collider && hit.distance <= length && (layers >> hit.collider->object->layer & 1)) hits.push_back(hit);
    }
    return hits;
}
