#pragma once
#include <map>
#include <memory>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/render/camera.h"

// Tells components of the pointer over their colliders: hovering, pressing, clicking. It casts one ray a frame, from the
// main camera, and only where nothing of the interface lies under the pointer.
//
//   manager->Register(this, collider, {.onHoverEnter = {this, &Pin::OnHoverEnter}, .onClick = {this, &Pin::OnClick}});
class QelCameraInteractionManager : public Component {
public:
    using Reaction = Callback<const RayHit&>;

    struct InteractionListener {
        Reaction onHoverEnter, onHoverExit, onHoverStay, onClick, onPressDown, onPressUp, onPressHold;
        Ref<Component> owner;

        bool IsValid() const { return owner != nullptr; }
    };

    unsigned interactionLayerMask = kAllLayers;
    float maxRayDistance = 100;
    bool debugMode = false;

    void Init(Camera* cameraToUse);  // none: the main camera

    // Owners that are destroyed are forgotten by themselves. Twice registered is twice called.
    void Register(Component* owner, Collider* collider, const InteractionListener& reactions);
    void Register(Component* owner, const std::vector<Collider*>& colliders, const InteractionListener& reactions);
    void Unregister(Component* owner);
    void Unregister(Component* owner, Collider* collider);
    bool HasListeners(Collider* collider) const;

    Collider* GetCurrentHovered() const { return currentHoveredCollider; }
    Collider* GetCurrentPressed() const { return currentPressedCollider; }
    Vec2 GetPointerPosition() const { return pointerPosition; }
    bool HasActivePointer() const { return hasPointerPosition; }
    int GetRegisteredColliderCount() const { return int(listenersByCollider.size()); }
    int GetRegisteredOwnerCount() const { return int(collidersByOwner.size()); }
    bool PressedThisFrame() const { return isPressed && !wasPressed; }
    bool ReleasedThisFrame() const { return !isPressed && wasPressed; }

    void OnUpdate() override;

private:
    // Shared with the walk that calls them, which may outlast their registration.
    using Listeners = std::vector<std::shared_ptr<InteractionListener>>;

    void ReadPointer();
    std::optional<RayHit> FindHit() const;
    void ProcessHover(const Ref<Collider>& hit);
    void ProcessPress(const Ref<Collider>& hit);
    void InvokeListeners(Collider* collider, Reaction InteractionListener::*reaction, RayHit hit);
    bool ForgetListeners(Component* owner, Collider* collider);
    void ForgetCurrent(const Ref<Collider>& collider);
    void CleanUp();

    std::map<Ref<Collider>, Listeners> listenersByCollider;
    std::map<Ref<Component>, std::vector<Ref<Collider>>> collidersByOwner;
    Ref<Collider> currentHoveredCollider, currentPressedCollider;
    RayHit currentHit, pressedHit;
    Ref<Camera> cachedCamera;
    Vec2 pointerPosition{0};
    bool hasPointerPosition = false, isOverInterface = false;
    bool isPressed = false, wasPressed = false;
    bool wasShortTap = false;  // pressed and released within one frame
};
