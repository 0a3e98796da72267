/*
 * Lets scene objects take part in a token group. OMClickSelect, added to slots and to things
 * alike, turns clicks into calls of the group and drags into calls of Receive. A quiz slot holds
 * one token at a time: it hides the menu token, shows its thing and moves that to the slot.
 * DoReset undoes this from the position kept in startPos.
 */
#include "scene_lessons/camera_input/pointer/token_slot.h"

#include "scene_lessons/camera_input/pointer/screen_input.h"

REGISTER_COMPONENT(OMSlot, FIELD(group));
REGISTER_COMPONENT(OMSlotQuiz, BASE(OMSlot), FIELD(idToReceive), FIELD(slotObject), FIELD(needConfirmation), METHOD(Confirm), METHOD(DoReset),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(OMWorldToken, FIELD(tokenObj), FIELD(uiToken), FIELD(highlight), OPEN_TO_CONTENT);
REGISTER_COMPONENT(OMClickSelect, FIELD(targetCollider), FIELD(token), FIELD(slot), FIELD(group), OPEN_TO_CONTENT);

void OMSlot::OnCreate() { object->GetOrAdd<OMClickSelect>(); }

// ---- a question ----

void OMSlotQuiz::Resolve() {
    if (!slotObject) slotObject = object;
    if (idToReceive.empty()) idToReceive = object->Name();
}

void OMSlotQuiz::Receive(OMUIToken* token) {
    if (tokenOn || !token) return;
    Resolve();
    // Released before the id is compared, so a refused token loses its selection too.
    token->Release();
    if (token->Id() != idToReceive && !needConfirmation) return;
    tokenOn = token;
    token->Hide();
    OMWorldToken* thing = token->worldToken;
    if (!thing) return;
    thing->object->SetActive(true);
    if (!thing->tokenObj) return;
    // Kept before the thing is moved, as DoReset needs the old place.
    startPos = thing->tokenObj->transform->Position();
    thing->tokenObj->transform->SetPosition(slotObject->transform->Position());
}

void OMSlotQuiz::DoReset() {
    const Ref<OMUIToken> token = std::exchange(tokenOn, nullptr);
    if (!token || !token->worldToken) return;
    if (token->worldToken->tokenObj) token->worldToken->tokenObj->transform->SetPosition(startPos);
    token->Reset();
    token->worldToken->object->SetActive(false);
}

// An empty slot is not confirmed. A wrong token is sent back at once, which leaves the slot free
// for the next answer.
bool OMSlotQuiz::Confirmed() {
    if (!tokenOn) return false;
    if (tokenOn->Id() == idToReceive) return true;
    DoReset();
    return false;
}

// ---- things in the scene ----

void OMWorldToken::OnCreate() {
    if (!tokenObj) tokenObj = object;
    object->GetOrAdd<OMClickSelect>();
}

void OMWorldToken::Show(bool highlighted) {
    if (highlight) highlight->SetActive(highlighted);
}

void OMClickSelect::OnStart() {
    if (!targetCollider) targetCollider = Get<Collider>();
    if (!token) token = Get<OMWorldToken>();
    if (!slot) slot = Get<OMSlot>();
    // A gesture without a collider isn't tied to any object, so none is registered here.
    if (!targetCollider) return;
    ScreenInput::ShortClick({this, &OMClickSelect::DoSelect}, targetCollider);
    if (token) ScreenInput::DragEnd({this, &OMClickSelect::ReleaseDrag}, targetCollider)->SetMaxDepth(1);
}

// Groups find their tokens and slots in the first frame, in any order.
OMUIGroup* OMClickSelect::Group() {
    // A group once found is kept; while there is none, the next click looks again.
    if (!group && token && token->uiToken) group = token->uiToken->group;
    if (!group && slot) group = slot->group;
    return group;
}

void OMClickSelect::DoSelect() {
    const Ref<OMUIGroup> its = Group();
    // The slot goes first: on an object that is both, selecting its token first would hand that
    // token to its own slot.
    if (its && slot) its->SelectSlot(slot);
    if (its && token && token->uiToken) its->Select(token->uiToken);
}

void OMClickSelect::ReleaseDrag() {
    for (const RayHit& hit : ScreenInput::GetHits()) {
        // Colliders without a slot, such as that of the dragged thing, are passed over.
        auto* under = hit.collider ? hit.collider->Get<OMSlot>() : nullptr;
        if (under && token && token->uiToken) under->Receive(token->uiToken);
    }
}
