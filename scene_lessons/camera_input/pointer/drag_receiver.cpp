/*
 * Takes a piece, has it carried from the first anchor to the second, and gives it back. GetKey
 * checks that the place is free and the tag fits, stores the piece, starts the mover and turns
 * colliders off; OnMoverEnd then declares it settled, and RemoveKey undoes it all. Linked
 * receivers share one vacancy: a piece in one of them blocks those that link to it, and colliders
 * go off and on across the links.
 */
#include "scene_lessons/camera_input/pointer/drag_receiver.h"

#include <algorithm>

REGISTER_COMPONENT(Exp_DragReceiver, FIELD(targetTags), FIELD(anchorStart), FIELD(anchorEnd), FIELD(connectTime), FIELD(connectionMover),
                   FIELD(selfComponent), FIELD(canRemoveKey), FIELD(linkReceivers), METHOD(AddListener), METHOD(RemoveListener),
                   OVERLOAD(RemoveKey), METHOD(PopKey), METHOD(RemoveAllKeys), METHOD(SetCanReceive), METHOD(SetCannotReceive),
                   METHOD(OnMoverEnd), OPEN_TO_CONTENT);

void Exp_DragReceiver::Initialize() {
    // Runs once, from OnStart or from Belong, whichever comes first, so a receiver can be offered
    // a piece before it has started.
    if (std::exchange(initialized, true)) return;
    if (!anchorStart) anchorStart = transform;
    if (!anchorEnd) anchorEnd = anchorStart;
    if (!connectionMover) {
        connectionMover = Add<Mover>();
        connectionMover->setStartPos = anchorStart;
        connectionMover->setEndPos = anchorEnd;
        connectionMover->endTime = connectTime;
        // The wait equals the piece's own glide to the first anchor. Both times are copied here
        // once; later changes to connectTime or moveTime don't reach this mover.
        connectionMover->startDelay = Exp_DragKey::moveTime;
    }
    connectionMover->SetTarget(object);
    connectionMover->resetOnEnable = false;
    AddListener(object);
}

// ---- listeners ----

void Exp_DragReceiver::AddListener(SceneObject* listener) {
    RemoveListener(listener);
    if (listener) messageReceivers.push_back(listener);
}

void Exp_DragReceiver::RemoveListener(SceneObject* listener) {
    std::erase_if(messageReceivers, [&](const auto& each) { return each.Get() == listener; });
}

void Exp_DragReceiver::SendMessage(const MethodName& message, Exp_DragKey* key) {
    // Goes through a copy, since a listener may add or remove listeners while it is being told.
    for (const auto& listener : std::vector(messageReceivers)) {
        if (listener) listener->SendMessage(message, key ? Argument(key) : Argument());
    }
}

// ---- taking ----

bool Exp_DragReceiver::IsFree() const {
    return !currKey && std::ranges::none_of(linkReceivers, [](const auto& other) { return other && other->currKey; });
}

bool Exp_DragReceiver::Belong(Exp_DragKey* key) {
    // A receiver that is part of the piece itself can't take it. These refusals are silent; only a
    // wrong tag sends BelongCheckFailed.
    if (!isEnabled || !key || object->IsBelow(key->object)) return false;
    Initialize();
    if (std::ranges::find(targetTags, key->keytag) != targetTags.end()) return true;
    SendMessage("BelongCheckFailed", key);
    return false;
}

bool Exp_DragReceiver::GetKey(Exp_DragKey* key) {
    if (!IsFree() || !Belong(key)) return false;
    key->Initialize();
    SetKey(key);
    Connect(key);
    key->DisableInterface();
    DeactivateCollider();
    return true;
}

void Exp_DragReceiver::SetKey(Exp_DragKey* key) {
    currKey = key;
    SendMessage("OnReceive", key);
}

// The way between the anchors begins when the piece has reached the first one, each time.
void Exp_DragReceiver::Connect(Exp_DragKey* key) {
    animationEnded = false;
    if (!connectionMover) return;
    connectionMover->moveTarget = key->transform;
    connectionMover->Delay();
    connectionMover->Play(true, false);
}

void Exp_DragReceiver::OnMoverEnd(Mover* sender) {
    // Without a sender the call counts as the connection's end.
    if (sender && connectionMover.Get() != sender) return;  // a piece's own glide
    animationEnded = true;
    if (!currKey) return;
    if (canRemoveKey) currKey->EnableInterface();
    SendMessage("OnReceiveEnd", currKey);
}

// ---- giving back ----

void Exp_DragReceiver::RemoveKey(bool popKey) {
    const Ref<Exp_DragKey> key = currKey;
    if (!key) return;
    // Otherwise the mover would go on pulling at a piece that is leaving.
    if (connectionMover) connectionMover->Pause();
    if (popKey) key->Return();
    RemoveAllKeys();
    // Has to follow RemoveAllKeys, because a collider comes on only where IsFree holds.
    ActivateCollider();
}

void Exp_DragReceiver::RemoveAllKeys() {
    currKey = nullptr;
    SendMessage("OnRemove");
}

void Exp_DragReceiver::ActivateCollider() {
    auto* collider = Get<Collider>();
    if (!collider || collider->IsEnabled() || !IsFree()) return;
    // Turned on before the links are visited: receivers that link to each other find it on and
    // return, which ends the recursion.
    collider->SetEnabled(true);
    for (const auto& other : std::vector(linkReceivers)) {
        if (other) other->ActivateCollider();
    }
}

void Exp_DragReceiver::DeactivateCollider() {
    auto* collider = Get<Collider>();
    if (!collider || !collider->IsEnabled()) return;
    collider->SetEnabled(false);
    for (const auto& other : std::vector(linkReceivers)) {
        if (auto* its = other ? other->Get<Collider>() : nullptr) its->SetEnabled(false);
    }
}

Exp_Component* Exp_DragReceiver::GetExpComponent(const std::string& id) {
    Exp_Component* answer = selfComponent ? selfComponent->As<Exp_Component>() : currKey.Get();
    return answer && answer->Id() == id ? answer : nullptr;
}
