/*
 * Keeps lists of who listens to which collider and, once a frame, turns the pointer's state into
 * calls to them. The update reads the pointer, casts a ray unless the interface is in the way or
 * nobody listens, and passes the same hit first to hovering and then to pressing. Two maps hold
 * the registrations, one by collider to find whom to call and one by owner to undo them;
 * registering and unregistering must change both. Press and release are found by comparing with
 * the previous frame, so that state is stored last. Reactions may change the registrations during
 * a call, which is why lists and current colliders are copied or tested again.
 */
#include "lesson_scene/camera/pointer_interaction.h"

#include <algorithm>

#include "engine/platform/input.h"
#include "engine/ui/events.h"

// After the camera manager, whose lock and viewport it follows.
REGISTER_COMPONENT(QelCameraInteractionManager, FIELD(interactionLayerMask), FIELD(maxRayDistance), FIELD(debugMode), ORDER(20));

static constexpr int kFramesBetweenCleanUps = 600;

// If there is no main camera yet either, OnUpdate goes on looking.
void QelCameraInteractionManager::Init(Camera* cameraToUse) { cachedCamera = cameraToUse ? cameraToUse : Camera::Main(); }

// ---- who listens ----

void QelCameraInteractionManager::Register(Component* owner, Collider* collider, const InteractionListener& reactions) {
    if (!owner) return LogError("QelCameraInteractionManager: Cannot register with null owner");
    if (!collider) {
        return LogError("QelCameraInteractionManager: Cannot register null collider (owner: ", owner->object->Name(), ")");
    }
    auto listener = std::make_shared<InteractionListener>(reactions);
    // The argument decides the owner, whatever the passed reactions hold in that field.
    listener->owner = owner;
    listenersByCollider[collider].push_back(std::move(listener));
    auto& colliders = collidersByOwner[owner];
    // A second registration adds a listener but not a second entry here; unregistering removes all
    // of the owner's listeners on a collider in one go.
    if (std::ranges::find(colliders, Ref<Collider>(collider)) == colliders.end()) colliders.push_back(collider);
    if (debugMode) {
        LogInfo("QelCameraInteractionManager: Registered ", owner->object->Name(), " for collider ", collider->object->Name());
    }
}

void QelCameraInteractionManager::Register(Component* owner, const std::vector<Collider*>& colliders,
                                           const InteractionListener& reactions) {
    for (Collider* collider : colliders) Register(owner, collider, reactions);
}

void QelCameraInteractionManager::Unregister(Component* owner) {
    const auto entry = owner ? collidersByOwner.find(owner) : collidersByOwner.end();
    if (entry == collidersByOwner.end()) return;
    // Taken out of the map first, as erasing the entry would destroy the list that the loop walks.
    const auto colliders = std::move(entry->second);
    collidersByOwner.erase(entry);
    for (const auto& collider : colliders) {
        // A collider that is gone is passed over; CleanUp drops its listeners.
        if (collider) ForgetListeners(owner, collider);
        ForgetCurrent(collider);
    }
    if (debugMode) LogInfo("QelCameraInteractionManager: Unregistered all colliders for ", owner->object->Name());
}

void QelCameraInteractionManager::Unregister(Component* owner, Collider* collider) {
    if (!owner || !collider) return;
    ForgetListeners(owner, collider);
    const auto entry = collidersByOwner.find(owner);
    // If the owner had not registered this collider, it ends here and leaves a hover or press of
    // others undisturbed.
    if (entry == collidersByOwner.end() || !std::erase(entry->second, Ref<Collider>(collider))) return;
    if (entry->second.empty()) collidersByOwner.erase(entry);
    ForgetCurrent(collider);
    if (debugMode) {
        LogInfo("QelCameraInteractionManager: Unregistered ", owner->object->Name(), " from collider ", collider->object->Name());
    }
}

// Their owner goes at once, so that a walk which has them in hand leaves them out.
bool QelCameraInteractionManager::ForgetListeners(Component* owner, Collider* collider) {
    const auto entry = listenersByCollider.find(collider);
    if (entry == listenersByCollider.end()) return false;
    // The walk in InvokeListeners has its own list but shares these listener objects, so clearing
    // the owner here makes IsValid fail there too.
    std::erase_if(entry->second, [&](const auto& listener) {
        if (listener->owner.Get() != owner) return false;
        listener->owner = nullptr;
        return true;
    });
    if (!entry->second.empty()) return false;
    listenersByCollider.erase(entry);
    return true;
}

// Ends a hover or press without calling exit or release. If others still listen to the collider
// and the pointer stays on it, they get onHoverEnter again in the next frame; a press under way
// brings them no click.
void QelCameraInteractionManager::ForgetCurrent(const Ref<Collider>& collider) {
    if (currentHoveredCollider == collider) currentHoveredCollider = nullptr;
    if (currentPressedCollider == collider) currentPressedCollider = nullptr;
}

bool QelCameraInteractionManager::HasListeners(Collider* collider) const { return collider && listenersByCollider.contains(collider); }

void QelCameraInteractionManager::CleanUp() {
    const size_t owners = std::erase_if(collidersByOwner, [](const auto& entry) { return !entry.first; });
    // Dead listeners go before the colliders are examined, so that a collider left with an empty
    // list is removed in the same pass.
    for (auto& [collider, listeners] : listenersByCollider) {
        std::erase_if(listeners, [](const auto& listener) { return !listener->IsValid(); });
    }
    const size_t colliders = std::erase_if(listenersByCollider, [&](const auto& entry) {
        if (entry.first && !entry.second.empty()) return false;
        ForgetCurrent(entry.first);
        return true;
    });
    if (debugMode && owners + colliders > 0) {
        LogInfo("QelCameraInteractionManager: Cleaned up ", owners, " destroyed owners, ", colliders, " colliders");
    }
}

// ---- the pointer ----

void QelCameraInteractionManager::OnUpdate() {
    if (!cachedCamera) cachedCamera = Get<Camera>();
    if (!cachedCamera) cachedCamera = Camera::Main();
    if (!cachedCamera) return;
    // Until then entries of destroyed owners merely take up room, since InvokeListeners skips
    // them.
    if (FrameNumber() % kFramesBetweenCleanUps == 0) CleanUp();

    ReadPointer();
    if (hasPointerPosition) {
        const auto hit = FindHit();
        // A hit on a collider without listeners counts as no hit; nothing behind it is looked for.
        const bool isRegistered = hit && HasListeners(hit->collider);
        // Left as it is when nothing registered is hit, so a hover that ends in empty space still
        // reports the last hit.
        if (isRegistered) currentHit = *hit;
        const Ref<Collider> collider = isRegistered ? hit->collider : nullptr;
        ProcessHover(collider);
        ProcessPress(collider);
    } else if (currentHoveredCollider) {
        // Without a pointer, for example after the finger has gone, the hover still has to end.
        InvokeListeners(currentHoveredCollider, &InteractionListener::onHoverExit, currentHit);
        currentHoveredCollider = nullptr;
    }
    // Has to come last: PressedThisFrame and ReleasedThisFrame compare with this value during the
    // calls above.
    wasPressed = isPressed;
}

void QelCameraInteractionManager::ReadPointer() {
    // A tap within one frame is spread over two. In the first isPressed is true, which gives the
    // press; in the second this line keeps the old position, the mouse is ignored and isPressed
    // stays false, which gives the release and the click.
    hasPointerPosition = std::exchange(wasShortTap, false);  // its release is still due
    isPressed = isOverInterface = false;
    const InputSnapshot& input = Input();
    if (input.mouse.present && !hasPointerPosition) {
        pointerPosition = input.mouse.position;
        // Including pressed catches a click that begins and ends within one frame, when held may
        // already be false.
        isPressed = input.mouse.left.held || input.mouse.left.pressed;
        hasPointerPosition = true;
        isOverInterface = IsPointerOverInterface(PointerEvent::kMouse);
    }
    if (!input.touches.empty()) {  // the primary touch is the oldest; it takes the mouse's place
        const Touch& touch = input.touches.front();
        pointerPosition = touch.position;
        wasShortTap = touch.pressed && touch.released;
        // A touch being lifted no longer presses, but it still gives the position, so the release
        // can be matched with the collider below it.
        if (!touch.released || wasShortTap) isPressed = true;
        hasPointerPosition = true;
        isOverInterface = IsPointerOverInterface(touch.id);
    }
    if (debugMode && hasPointerPosition && isPressed != wasPressed) {
        LogInfo("Input - Position: (", pointerPosition.x, ", ", pointerPosition.y, "), Pressed: ", isPressed,
                ", PressedThisFrame: ", PressedThisFrame(), ", ReleasedThisFrame: ", ReleasedThisFrame());
    }
}

std::optional<RayHit> QelCameraInteractionManager::FindHit() const {
    // Over the interface there is no hit, so a hover ends. A press begun earlier goes on; released
    // there, it gives onPressUp but no onClick.
    if (isOverInterface || listenersByCollider.empty()) return {};
    return CastRay(cachedCamera->ScreenRay(pointerPosition), maxRayDistance, interactionLayerMask);
}

void QelCameraInteractionManager::ProcessHover(const Ref<Collider>& hit) {
    // The old collider is left before the new one is entered, so two are not hovered at once.
    if (currentHoveredCollider && currentHoveredCollider != hit) {
        InvokeListeners(currentHoveredCollider, &InteractionListener::onHoverExit, currentHit);
        currentHoveredCollider = nullptr;
    }
    if (hit && currentHoveredCollider != hit) {
        currentHoveredCollider = hit;
        InvokeListeners(hit, &InteractionListener::onHoverEnter, currentHit);
    }
    // Also called in the frame of entering. Tested again because a reaction to entering may have
    // unregistered the collider.
    if (currentHoveredCollider) InvokeListeners(currentHoveredCollider, &InteractionListener::onHoverStay, currentHit);
}

void QelCameraInteractionManager::ProcessPress(const Ref<Collider>& hit) {
    if (PressedThisFrame() && hit) {
        currentPressedCollider = hit;
        // Holding, releasing and clicking report this hit, the place where the press began, even
        // if the pointer has moved since.
        pressedHit = currentHit;
        InvokeListeners(currentPressedCollider, &InteractionListener::onPressDown, pressedHit);
    }
    if (isPressed && currentPressedCollider) {
        InvokeListeners(currentPressedCollider, &InteractionListener::onPressHold, pressedHit);
    }
    if (ReleasedThisFrame() && currentPressedCollider) {
        // A reaction to the release may unregister and so clear the member; the copy still lets
        // the remaining listeners have their click.
        const Ref<Collider> pressed = currentPressedCollider;
        InvokeListeners(pressed, &InteractionListener::onPressUp, pressedHit);
        // A click needs the release over the collider on which the press began.
        if (pressed == hit) InvokeListeners(pressed, &InteractionListener::onClick, pressedHit);
        currentPressedCollider = nullptr;
    }
}

// The latest registration first. Reactions may register and unregister, also others.
void QelCameraInteractionManager::InvokeListeners(Collider* collider, Reaction InteractionListener::*reaction, RayHit hit) {
    const auto entry = collider ? listenersByCollider.find(collider) : listenersByCollider.end();
    if (entry == listenersByCollider.end()) return;
    // The copy keeps the iterators valid when a reaction changes the map. Listeners added
    // meanwhile wait for the next call.
    const Listeners listeners = entry->second;
    for (auto each = listeners.rbegin(); each != listeners.rend(); ++each) {
        const InteractionListener& listener = **each;
        // Tested at each step, since an earlier reaction may have unregistered this owner or
        // destroyed it.
        if (!listener.IsValid()) continue;
        // Copied before the call, because the owner may no longer exist when the error is logged.
        const std::string name = listener.owner->object->Name();
        try {
            (listener.*reaction)(hit);
        } catch (const std::exception& error) {
            // One listener's exception is logged and the others still get their call. What does
            // not derive from std::exception passes through.
            LogError("QelCameraInteractionManager: Error invoking callback on ", name, ": ", error.what());
        }
    }
}
