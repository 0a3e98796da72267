/*
 * Lets a key be carried from its original place to a receiver and back. The first WasDragged frees
 * it from its receiver and picks it up. DragEnd offers it to a receiver under the pointer, then to
 * the last one if persistReceiver is set, and otherwise sends it home through Pop. currReceiver is
 * the one that has the key now, while lastReceiver outlives the removal. Travel is left to MoveTo,
 * where a Mover runs between two marker objects; Initialize creates these once, whichever method
 * comes first.
 */
#include "scene_lessons/camera_input/pointer/drag_key.h"

#include "engine/core/text.h"
#include "engine/core/world.h"
#include "scene_lessons/camera_input/pointer/drag_receiver.h"
#include "scene_lessons/camera_input/pointer/pointer_ray.h"

REGISTER_COMPONENT(Exp_DragKey, FIELD(keytag), FIELD(pickupMover), FIELD(keyId), FIELD(keyDetails), FIELD(keyValue), FIELD(keySubValue),
                   FIELD(persistReceiver), FIELD(resetKeyPosition), METHOD(WasDragged), METHOD(DragEnd), METHOD(Pop), METHOD(Return),
                   METHOD(SetReceiver), METHOD(EnableInterface), METHOD(DisableInterface), METHOD(SetInitialPositionNow),
                   OVERLOAD(SetValue, const std::string&), OPEN_TO_CONTENT);

static constexpr int kPickedUpLayer = 18;

void Exp_DragKey::Initialize() {
    // The flag is set before the work, because SetInitialPositionNow calls this method again and
    // would otherwise never come to an end.
    if (std::exchange(initialized, true)) return;
    // A drag component that is already there keeps its own resetPositionOnStart.
    if (!Get<Exp_DragInFrontOfCamera>()) Add<Exp_DragInFrontOfCamera>()->resetPositionOnStart = resetKeyPosition;
    dbc = object->GetOrAdd<DragByCollider>();
    startMoverPos = SceneObject::Create(object->Name() + "_StartMover")->transform;
    endMoverPos = SceneObject::Create(object->Name() + "_EndMover")->transform;
    mover = Add<Mover>();
    mover->resetOnEnable = false;
    mover->endTime = moveTime;
    mover->setStartPos = startMoverPos;
    mover->setEndPos = endMoverPos;
    SetInitialPositionNow();
}

void Exp_DragKey::SetInitialPositionNow() {
    Initialize();
    originalParent = object->Parent();
    originalPosition = transform->Position();
    originalRotation = transform->Rotation();
    originalScale = transform->LocalScale();
    for (const auto& marker : {startMoverPos, endMoverPos}) {
        if (marker) marker->object->SetParent(originalParent);
    }
}

// Its place is free again, and nothing of it stays.
void Exp_DragKey::OnDestroy() {
    for (const auto& marker : {startMoverPos, endMoverPos}) {
        if (marker) marker->object->Destroy();
    }
    if (currReceiver && !IsSceneUnloading()) currReceiver->RemoveKey();
}

void Exp_DragKey::PlayPickup(bool backwards) {
    if (pickupMover) pickupMover->Play(true, backwards);
}

void Exp_DragKey::SwitchCollider(bool on) {
    Initialize();
    // The collider that DragByCollider watches comes first, as it may sit on another object.
    Collider* collider = dbc && dbc->collider ? dbc->collider.Get() : Get<Collider>();
    if (collider) collider->SetEnabled(on);
}

// Text that is no number leaves the value as it was.
void Exp_DragKey::SetValue(const std::string& number) { keyValue = ParseNumber(number).value_or(keyValue); }

// ---- in the learner's hand ----

void Exp_DragKey::WasDragged() {
    // The message comes for each step of a drag, but only the first one picks the key up.
    if (std::exchange(dragging, true)) return;
    Initialize();
    // currReceiver is emptied before anyone is told, so whoever answers these calls finds the key
    // already free.
    if (Exp_DragReceiver* receiver = std::exchange(currReceiver, nullptr)) {
        object->SendMessage("KeyRemoved");
        receiver->RemoveKey();
    }
    Pickup();
}

void Exp_DragKey::Pickup() {
    if (mover) mover->Pause();  // caught on its way
    PickedUp();
    Exp_LayerChanger::ChangeLayers(object, kPickedUpLayer);
    object->SendMessage("WasPickedUp");
}

void Exp_DragKey::DragEnd(Vec2 pos) {
    // A release without a pick-up before it changes nothing.
    if (!std::exchange(dragging, false)) return;
    // Comes before the test for a doomed object, so the layers are restored even when the key
    // vanishes in the middle of a drag.
    Exp_LayerChanger::RestoreAll();
    if (object->IsDoomed()) return;
    object->SendMessage("WasReleased");
    Exp_DragReceiver* receiver = CheckHit(pos);
    // CheckHit only looks for a receiver. GetKey may still refuse, and then the next choice gets
    // its turn.
    if (Offer(receiver)) return GoToReceiver(receiver);
    if (lastReceiver && persistReceiver) {
        object->SendMessage("ReturningToLastReceiver");
        if (Offer(lastReceiver)) return GoToReceiver(lastReceiver);
    }
    Pop();
}

Exp_DragReceiver* Exp_DragKey::CheckHit(Vec2 pos) {
    const Camera* camera = Camera::Main();
    if (!camera) return nullptr;
    for (const RayHit& hit : HitsUnder(*camera, pos)) {
        auto* receiver = hit.collider ? hit.collider->Get<Exp_DragReceiver>() : nullptr;
        // A receiver that is taken or doesn't fit is passed over, so a free one behind it can
        // still be found.
        if (receiver && receiver->Belong(this) && !receiver->currKey) return receiver;
    }
    return nullptr;
}

// ---- ways ----

bool Exp_DragKey::Offer(Exp_DragReceiver* receiver) { return receiver && receiver->GetKey(this); }

void Exp_DragKey::SetReceiver(Exp_DragReceiver* receiver) {
    Initialize();
    Offer(receiver) ? GoToReceiver(receiver) : Pop();
}

void Exp_DragKey::GoToReceiver(Exp_DragReceiver* receiver) {
    Initialize();
    currReceiver = lastReceiver = receiver;
    // The key keeps its place in the world here, so that the move starts where the hand let go.
    object->SetParent(receiver->object, Placement::KeepWorld);
    MoveTo(receiver->anchorStart->Position(), false);
    object->SendMessage("ConnectedToReceiver", receiver);
    WasConnected();
}

void Exp_DragKey::Pop() {
    if (!currReceiver) return Return();
    object->SendMessage("ReturningKey");
    // Asked again, because a listener to ReturningKey may have changed the receiver. One that
    // still holds this key has to let go of it itself.
    if (currReceiver && currReceiver->currKey.Get() == this) return currReceiver->PopKey();
    Return();
}

void Exp_DragKey::Return() {
    Initialize();
    // lastReceiver stays, since a later DragEnd may offer the key to it again.
    currReceiver = nullptr;
    MoveTo(originalPosition, true);
    EnableInterface();
    transform->SetRotation(originalRotation);
    // The local scale depends on the parent, so it is set after MoveTo has given the original one
    // back. Rotation and scale change at once; only the position travels.
    transform->SetLocalScale(originalScale);
    WasRemoved();
}

void Exp_DragKey::MoveTo(Vec3 targetPos, bool returnParent) {
    Initialize();
    if (returnParent) object->SetParent(originalParent, Placement::KeepWorld);
    // If a marker is gone, for instance together with its parent, the key jumps to its goal.
    if (!mover || !startMoverPos || !endMoverPos) return transform->SetPosition(targetPos);
    // The markers share the key's parent, so the way goes along when that parent moves. Their
    // places are set only afterwards, in world coordinates.
    for (const auto& marker : {startMoverPos, endMoverPos}) marker->object->SetParent(object->Parent());
    startMoverPos->SetPosition(transform->Position());
    endMoverPos->SetPosition(targetPos);
    mover->Play(true, false);
}

bool Exp_DragKey::Connected() const { return currReceiver && currReceiver->AnimationEnded(); }
