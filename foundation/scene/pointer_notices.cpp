/*
 * Turns the mouse and each finger into notices for components that sit beside a collider.
 * SendNotices runs in the events step and passes a Reading for each pointer to Follow, which
 * compares the collider now under it with the one in that pointer's Trace and calls Tell for the
 * differences. Separate traces keep the fingers from mixing up their presses. IsCovered uses the
 * same kind of ray to let colliders hide panels in the scene.
 */
#include "foundation/scene/pointer_notices.h"

#include "engine/core/world.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "engine/ui/interface_changes.h"

namespace {

struct Reading {
    int64_t pointer = PointerEvent::kMouse;
    Vec2 position{0};
    ButtonState button;
    bool isThere = true;  // a finger is so until its release, a mouse always
};

// What one pointer has been on since the last frame.
struct Trace {
    ScenePointer last;
    Ref<Collider> over, pressed;

    // The state at the last ray. A resting pointer needs a new ray too when objects, colliders or
    // the interface have changed.
    struct Seen {
        Vec2 position{-1};
        unsigned moves = 0, colliders = 0, interface = 0;
        bool operator==(const Seen&) const = default;
    } seen;
    // Kept apart from last.hit, which survives a miss so that a later release can still report
    // where the pointer last met a collider.
    bool hasHit = false;
};

}  // namespace

using Notice = void (IHearsPointer::*)(const ScenePointer&);

static void Tell(const Ref<Collider>& collider, Notice notice, const ScenePointer& pointer) {
    if (!collider) return;
    std::vector<Ref<Component>> hearers;  // one may change or destroy the others
    for (Component* component : collider->object->Components()) {
        if (component->As<IHearsPointer>()) hearers.push_back(component);
    }
    for (const auto& component : hearers) {
        // Checked again right before each call, since an earlier hearer may have destroyed or
        // stopped this one.
        if (component && component->IsRunning() && component->HasStarted()) (component->As<IHearsPointer>()->*notice)(pointer);
    }
}

// The ray is cast only when something moved.
static bool FindHit(Trace& trace, const Reading& reading) {
    const Trace::Seen now{reading.position, Transform::AllChanges(), ColliderChanges(), InterfaceChangeCount()};
    // The remembered collider may be gone by now, and then the old hit no longer counts.
    if (now == trace.seen) return trace.hasHit && trace.last.hit.collider;
    trace.seen = now;
    trace.hasHit = false;
    const Camera* camera = Camera::Main();
    if (!camera || IsPointerOverInterface(reading.pointer)) return false;
    const auto hit = CastRay(camera->ScreenRay(reading.position), kEndless, camera->layers & kSeenLayers);
    if (hit) trace.last.hit = *hit;
    return trace.hasHit = hit.has_value();
}

static void Follow(Trace& trace, const Reading& reading) {
    trace.last.pointer = reading.pointer;
    trace.last.position = reading.position;
    // Copied before FindHit replaces the hit, so that PointerLeft gets the place on the old
    // collider and PointerEntered the one on the new.
    const ScenePointer before = trace.last;
    const Ref<Collider> now = reading.isThere && FindHit(trace, reading) ? trace.last.hit.collider : nullptr;
    if (trace.over != now) {
        Tell(std::exchange(trace.over, now), &IHearsPointer::PointerLeft, before);
        Tell(trace.over, &IHearsPointer::PointerEntered, trace.last);
    }
    Tell(trace.over, &IHearsPointer::PointerOver, trace.last);
    if (reading.button.pressed) {
        // A press beside everything stores null here, and its release is then told to nobody.
        trace.pressed = trace.over;
        Tell(trace.pressed, &IHearsPointer::PointerPressed, trace.last);
    }
    // The exchange empties pressed, so a release is told once although this line runs in each
    // frame without a held button.
    if (!reading.button.held) Tell(std::exchange(trace.pressed, nullptr), &IHearsPointer::PointerReleased, trace.last);
}

static void SendNotices() {
    static Trace mouse;
    static std::map<int64_t, Trace> fingers;
    if (IHearsPointer::listeners == 0) return;
    const InputSnapshot& input = Input();
    if (input.mouse.present) Follow(mouse, {.position = input.mouse.position, .button = input.mouse.left});
    for (const Touch& touch : input.touches) {
        Trace& finger = fingers[touch.id];
        Follow(finger, {touch.id, touch.position, {.held = !touch.released, .pressed = touch.pressed}});
        if (!touch.released) continue;
        // A lifted finger is followed a second time as absent, which makes its collider hear
        // PointerLeft after PointerReleased. Its trace is then dropped, so a later touch with the
        // same number starts afresh.
        Follow(finger, {.pointer = touch.id, .position = touch.position, .isThere = false});
        fingers.erase(touch.id);
    }
}
static const FrameTask noticeTask(FrameStep::Events, &SendNotices, 10);

// A panel in the scene is covered by what stands before it, but not by what belongs to it.
static bool IsCovered(const Canvas& canvas, const Ray& ray, float distance) {
    // The ray stops just short of the panel, at 4.995 for a distance of 5, so that a collider in
    // the panel's own plane does not cover it.
    const auto hit = CastRay(ray, distance * 0.999f, canvas.SeenBy()->layers & kSeenLayers);
    if (!hit || hit->collider->isTrigger) return false;
    SceneObject* thing = hit->collider->object;
    return thing != canvas.object && !thing->IsBelow(canvas.object);
}
// The comma expression registers the test while static objects are initialised.
[[maybe_unused]] static const bool covers = (CoverCanvasesBy(&IsCovered), true);
