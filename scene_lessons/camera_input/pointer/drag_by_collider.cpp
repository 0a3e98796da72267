/*
 * Turns the state of the mouse or of one finger into messages, frame by frame. OnUpdate reads the
 * pointer and leads it through Begin, Follow and Finish. They share wasDown, which holds for a
 * press anywhere, clicking, which holds for one that began on the collider, and beingDragged,
 * which is set once it went far enough. IsHit decides by a ray, and its static fields let several
 * instances settle which of them a place belongs to.
 */
#include "scene_lessons/camera_input/pointer/drag_by_collider.h"

#include <algorithm>

#include "engine/core/world.h"
#include "engine/platform/input.h"
#include "engine/ui/events.h"
#include "scene_lessons/basics/annotation_editing.h"
#include "scene_lessons/camera_input/pointer/pointer_ray.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

REGISTER_COMPONENT(DragByCollider, FIELD(collider), FIELD(targetCamera), FIELD(messageTargets), FIELD(propagateMessageUpwards),
                   FIELD(minToDrag), FIELD(globalRayCasting), FIELD(targetLayer), FIELD(nullLayer), FIELD(ignoreWhileOnAnnotation),
                   FIELD(ignoreWhileUnderGUI), FIELD(_epsilon), FIELD(lockCamera), OPEN_TO_CONTENT);

void DragByCollider::OnStart() {
    if (!targetCamera) targetCamera = Camera::Main();
    if (!collider) collider = Get<Collider>();
}

void DragByCollider::OnUpdate() {
    if (ignoreWhileOnAnnotation && AnnotationEditing::editing) return;
    if (ignoreWhileUnderGUI && IsPointerOverInterface()) return;
    const Pointer now = ReadPointer();
    // The old press ends at lastPos, because now.position already belongs to the new one.
    if (wasDown && now.pressed) Finish(lastPos);  // released and pressed again within a frame
    if (now.pressed) Begin(now.position);
    if (!wasDown) return;
    if (clicking) Follow(now.position);
    // Kept up for presses beside the collider too, since the Finish above may need it for them.
    lastPos = now.position;
    // Stands last, so that a press shorter than a frame still goes through Begin and Follow before
    // it ends.
    if (!now.held) Finish(now.position);
}

// The finger that began a press stays its pointer, whatever others do.
DragByCollider::Pointer DragByCollider::ReadPointer() {
    const InputSnapshot& input = Input();
    if (wasDown && pointer != PointerEvent::kMouse) {
        const auto finger = std::ranges::find(input.touches, pointer, &Touch::id);
        // Only the position is given, so held stays false and OnUpdate finishes the press.
        if (finger == input.touches.end()) return {lastPos};  // it left while this rested
        return {finger->position, finger->pressed, !finger->released};
    }
    if (!wasDown) {
        // Takes a finger only in the frame in which it touches down. One that already lay there
        // when another press ended is not taken over.
        const auto finger = std::ranges::find(input.touches, true, &Touch::pressed);
        if (finger != input.touches.end()) {
            pointer = finger->id;
            return {finger->position, true, !finger->released};
        }
    }
    // Once a mouse press has begun, both branches above are passed over, so a touch can't take it
    // away.
    pointer = PointerEvent::kMouse;
    return {input.mouse.position, input.mouse.left.pressed, input.mouse.left.held};
}

void DragByCollider::Begin(Vec2 position) {
    // Set before the test, so that a press that began elsewhere is still followed to its end and
    // can give a MouseUp here.
    wasDown = true;
    if (!IsHit(position) || IsCovered(position)) return;  // few are hit, and looking for covers takes longer
    firstPos = lastPos = position;
    clicking = true;
    SendMyMessage("WasClicked", position);
}

void DragByCollider::Follow(Vec2 position) {
    const Vec2 delta = position - std::exchange(lastPos, position);
    // Stays set once reached: 20 pixels away and back again still ends as a drag, not as a click.
    beingDragged |= Distance(firstPos, position) >= minToDrag;
    if (beingDragged && (delta != Vec2(0) || minToDrag == 0)) {
        SendMyMessage("WasDraggedAbs", PosDelta{position, delta});
        SendMyMessage("WasDragged", delta);
    }
    SendMyMessage("Holding");
    if (lockCamera) MCam::LockAll();
}

void DragByCollider::Finish(Vec2 position) {
    wasDown = false;
    // Both are cleared before any message goes out. A receiver that switches this component off
    // then finds nothing left to end in OnDisable.
    const bool wasOnIt = std::exchange(clicking, false), wasDragged = std::exchange(beingDragged, false);
    if (IsHit(position)) SendMyMessage("MouseUp", position);
    if (wasOnIt) SendMyMessage(wasDragged ? "DragEnd" : "SingleClick", position);
}

void DragByCollider::OnDisable() {
    wasDown = false;
    const bool wasOnIt = std::exchange(clicking, false), wasDragged = std::exchange(beingDragged, false);
    if (!wasOnIt || IsSceneUnloading()) return;
    BreakOff("MouseUp");
    if (wasDragged) BreakOff("DragEnd");
}

// An object that was switched off gets no messages, but whoever waits there for the end has to hear of it.
void DragByCollider::BreakOff(const MethodName& message) {
    SendMyMessage(message, lastPos);
    // If only this component was switched off, the object has just heard the message and must not
    // hear it twice.
    if (object->IsActive()) return;
    for (Component* component : std::vector(object->Components())) component->Call(message, lastPos);
}

// ---- what it hits ----

// Labels and pictures that belong to the thing itself are no cover.
bool DragByCollider::IsCovered(Vec2 position) const {
    return std::ranges::any_of(HitInterface(position), [&](const InterfaceHit& hit) { return !hit.object->IsBelow(object); });
}

bool DragByCollider::IsHit(Vec2 position) {
    if (!targetCamera || !collider) return false;
    if (!globalRayCasting) return collider->Cast(targetCamera->ScreenRay(position), 1e7f).has_value();

    const unsigned layers = targetLayer == nullLayer ? targetCamera->layers : targetLayer;
    const std::vector<RayHit> hits = HitsUnder(*targetCamera, position, 1e5f, layers & kSeenLayers);
    // Objects are compared, not colliders, so another collider on the same object counts as well.
    if (hits.empty() || hits[0].collider->object != collider->object) return false;
    const float now = GameTime(), distance = hits[0].distance;
    const bool isSamePlace = lastHit && position == placeLastHit;  // elsewhere it is the next press of a quick hand
    // Instances with different layers can each find themselves first at one place. If another was
    // hit there at distance 3, this one at 5 is refused for _epsilon seconds, while a hit at 2
    // would win at once.
    if (isSamePlace && lastHit.Get() != this && now <= timeLastHit + _epsilon && distLastHit < distance) return false;
    lastHit = this;
    placeLastHit = position;
    timeLastHit = now;
    distLastHit = distance;
    return true;
}

// ---- messages ----

void DragByCollider::SendMyMessage(const MethodName& message, const Argument& argument) {
    for (const auto& target : std::vector(messageTargets)) SendMyMessage(target, message, argument);
    SendMyMessage(object, message, argument);
}

void DragByCollider::SendMyMessage(SceneObject* target, const MethodName& message, const Argument& argument) {
    if (!target) return;
    propagateMessageUpwards ? target->SendUpwards(message, argument) : target->SendMessage(message, argument);
}
