/*
 * Moves tokens between their homes and the slots, and lets a slot decide which token it takes. A
 * drop searches the slots under the pointer, a click goes through the manager, and both ask
 * SetAnswer before GoToTarget. GoToTarget hangs the token under its slot; GotWrong takes it out
 * again and back beside its home. Both set the parent before they start a trip, because scales and
 * rotations are local. The slot's currAnswer and the token's parent together tell who sits where,
 * and have to change together.
 */
#include "scene_lessons/kit/activities/slot_tokens.h"

#include "scene_lessons/camera_input/pointer/drag_by_collider.h"
#include "scene_lessons/camera_input/pointer/pointer_ray.h"

REGISTER_COMPONENT(SlotToken, FIELD(target), FIELD(cameraOn), FIELD(dragPlane), FIELD(startPosition), FIELD(maxDistance), FIELD(mover),
                   FIELD(wrongAnswer), FIELD(highlight), FIELD(manager), FIELD(render), METHOD(Reset), METHOD(WasClicked),
                   METHOD(WasDragged), METHOD(DragEnd), METHOD(SingleClick), METHOD(ColorFadeEnd), OPEN_TO_CONTENT);
// Finish is called by name from SlotToken::GoToTarget, so it has to stay registered.
REGISTER_COMPONENT(SlotDock, FIELD(manager), FIELD(index), FIELD(selectable), FIELD(targetRenderer), FIELD(deactivatedColor),
                   METHOD(SingleClick), METHOD(Finish), OPEN_TO_CONTENT);

static void SetColor(Renderer* renderer, Color color) {
    if (Material* material = renderer ? renderer->OwnMaterial() : nullptr) material->SetColor(color);
}

// ---- a token ----

void SlotToken::OnStart() {
    if (!cameraOn) cameraOn = Camera::Main();
    // The dragger comes after this component, and so hears of a press when its plane has been set.
    if (!dragPlane) dragPlane = object->GetOrAdd<DragObjectAlongPlane>();
    object->GetOrAdd<DragByCollider>()->targetCamera = cameraOn;
    if (!mover) mover = object->GetOrAdd<Mover>();
    if (!render) render = Get<Renderer>();
    // All fades on the token paint the same renderer, which is the one that selecting paints too.
    for (ColorFade* fade : object->GetAll<ColorFade>()) fade->render = render;
    SetStartPosition();
    if (manager) manager->RegisterToken(this);
    // OnEnable does nothing until this is set, so the first switching on doesn't send the token to
    // a home not yet recorded.
    initizalided = true;
}

void SlotToken::OnEnable() {
    if (initizalided) GotWrong(false);
}

void SlotToken::OnDestroy() {
    // The markers are placed beside the token, not under it, so they don't go when it does.
    for (const auto& marker : {tripStart, tripEnd}) {
        if (marker) marker->Destroy();
    }
}

void SlotToken::SetStartPosition() {
    // Created once and then just moved. ShuffleTokens relies on this when it has put the token in
    // a new place. The home is a sibling of the token, so the local scale and rotation copied
    // below mean the same for both.
    if (!startPosition) {
        SceneObject* home = SceneObject::Create(object->Name() + "_StartPosition", object->Parent());
        home->SetLayerBelow(object->layer);
        startPosition = home->transform;
    }
    startPosition->SetPosition(transform->Position());
    startPosition->SetLocalScale(transform->LocalScale());
    startPosition->SetLocalRotation(transform->LocalRotation());
}

void SlotToken::WasClicked() {
    if (!cameraOn || !dragPlane) return;
    // The plane goes through the token and faces along the camera's view. It is set anew at each
    // press, as either may have moved since.
    dragPlane->planeOrigin = transform->Position();
    dragPlane->planeNormal = cameraOn->transform->Forward();
}

void SlotToken::WasDragged() {
    if (mover) mover->Pause();  // caught on its way home
    if (manager) manager->UnselectToken();
}

void SlotToken::DragEnd(Vec2 pos) {
    if (!object->IsActive()) return;  // it comes home when it appears again
    // A hit means the slot has already recorded this token, so the token has to go there.
    if (Transform* slot = GetHit(pos)) {
        GoToTarget(slot);
    } else {
        GotWrong();
    }
}

void SlotToken::SingleClick() {
    if (manager) manager->ClickToken(this);
}

void SlotToken::ColorFadeEnd() {
    // Gives back the highlight that GotWrong locked, unless the token has gone into a slot since.
    if (!finished && highlight) highlight->Unlock();
}

void SlotToken::ShowSelected(Color color) {
    for (const auto& fade : {highlight, wrongAnswer}) {
        // Stopped and locked, so that neither fade paints over the selection colour.
        if (fade) fade->Stop(), fade->Lock();
    }
    if (Material* material = render ? render->OwnMaterial() : nullptr) usualColor = material->GetColor();
    SetColor(render, color);
}

void SlotToken::ShowUnselected() {
    for (const auto& fade : {highlight, wrongAnswer}) {
        if (fade) fade->Unlock();
    }
    // A highlight knows the colour it ends in. That is surer than usualColor, which may have been
    // read in the middle of a fade.
    SetColor(render, highlight ? highlight->toColor : usualColor);
}

Transform* SlotToken::GetHit(Vec2 pos) {
    if (!cameraOn) return nullptr;
    for (const RayHit& hit : HitsUnder(*cameraOn, pos, maxDistance)) {
        auto* slot = hit.collider ? hit.collider->Get<SlotDock>() : nullptr;
        // More than a lookup: SetAnswer claims the slot. One that refuses is passed over, and the
        // next hit is asked.
        if (slot && slot->SetAnswer(this)) return slot->transform;
    }
    return nullptr;
}

void SlotToken::GoToTarget(Transform* to, bool rotate) {
    object->SetParent(to->object, Placement::KeepWorld);
    object->SetLayerBelow(to->object->layer);
    finished = true;
    // Marks the slot as finished before TokenPlaced, so that it keeps its colour when the sequence
    // closes it.
    to->object->SendMessage("Finish");
    // A scale of 1 is relative to the slot, now the parent: under a slot scaled by 2 the token
    // ends twice its own size.
    MoveTo(to->Position(), Vec3(1), rotate ? to->LocalRotation() : kNoRotation, true);
    if (auto* collider = Get<Collider>()) collider->SetEnabled(false);
    if (manager) manager->TokenPlaced();
}

void SlotToken::GotWrong(bool play) {
    if (!startPosition) return;
    // The slot is found through the parent, so this must come before the token is hung elsewhere.
    // A slot that holds another token is left alone.
    if (auto* slot = object->Parent() ? object->Parent()->Get<SlotDock>() : nullptr; slot && slot->currAnswer.Get() == this) {
        slot->RemoveAnswer();
    }
    object->SetParent(startPosition->object->Parent(), Placement::KeepWorld);
    finished = false;
    object->SetLayerBelow(startPosition->object->layer);
    if (auto* collider = Get<Collider>()) collider->SetEnabled(true);
    // Without play the flash and the lost try are skipped along with the trip; shuffling, Reset
    // and OnEnable use this.
    if (!play) return GoHomeAtOnce();

    MoveTo(startPosition->Position(), startPosition->LocalScale(), startPosition->LocalRotation(), true);
    if (wrongAnswer) {
        if (highlight) highlight->Stop(), highlight->Lock();
        wrongAnswer->Play();
    }
    if (manager) manager->WrongAnswer();
}

void SlotToken::GoHomeAtOnce() {
    if (mover) {  // forgets where it was going, else its next reset puts the token back there
        mover->Pause();
        mover->SetStart(nullptr);
        mover->SetEnd(nullptr);
    }
    transform->SetPosition(startPosition->Position());
    transform->SetLocalScale(startPosition->LocalScale());
    transform->SetLocalRotation(startPosition->LocalRotation());
}

// ---- its trips ----

void SlotToken::MoveTo(Vec3 endPos, Vec3 endScale) { MoveTo(endPos, endScale, kNoRotation, false); }

void SlotToken::MoveTo(Vec3 endPos, Vec3 endScale, Quat endRotation, bool useRotation) {
    if (!mover) return;
    // The start is a copy of the present pose, since the token itself moves during the trip.
    Transform* from = Marker(tripStart, "StartMoverTarget");
    from->SetPosition(transform->Position());
    from->SetLocalScale(transform->LocalScale());
    from->SetLocalRotation(transform->LocalRotation());
    Transform* to = Marker(tripEnd, "EndMoverTarget");
    to->SetPosition(endPos);
    to->SetLocalScale(endScale);
    if (useRotation) {
        to->SetLocalRotation(endRotation);
        mover->rotation = true;
    }
    mover->SetStart(from);
    mover->SetEnd(to);
    mover->Play();
}

// One pair serves all trips; the mover may have destroyed it after the last one.
Transform* SlotToken::Marker(Ref<SceneObject>& marker, const char* prefix) {
    if (!marker || marker->IsDoomed()) marker = SceneObject::Create(prefix + object->Name());
    // Set for each trip, because the token's parent changes between home and slot and the marker's
    // local values must be read under the same one.
    marker->SetParent(object->Parent());
    return marker->transform;
}

// ---- a slot ----

void SlotDock::OnStart() {
    object->GetOrAdd<DragByCollider>();
    if (!selectable) selectable = Get<SelectableObject>();
    if (!targetRenderer) targetRenderer = Get<Renderer>();
    if (Material* material = targetRenderer ? targetRenderer->OwnMaterial() : nullptr) activatedColor = material->GetColor();
    if (manager) manager->RegisterDock(this);
}

void SlotDock::SetOpen(bool open) {
    if (auto* collider = Get<Collider>()) collider->SetEnabled(open);
    // A slot that has its token keeps its colour when closed; one still empty turns to the
    // deactivated colour.
    if (open || !finished) SetColor(targetRenderer, open ? activatedColor : deactivatedColor);
}

bool SlotDock::SetAnswer(SlotToken* st) {
    if (currAnswer || !st) return false;
    // A slot named A refuses a token with target B at once, unless the manager waits for
    // confirmation; then it takes it, and CheckAnswer tells later.
    if (!st->CheckAnswer(object->Name()) && !(manager && manager->waitForConfirmation)) return false;
    currAnswer = st;
    return true;
}

void SlotDock::RemoveAnswer() {
    currAnswer = nullptr;
    finished = false;
}

void SlotDock::SingleClick() {
    if (manager) manager->SelectAnswer(this);
}
