/*
 * Small reactions that a camera rig sets off through Selected and Unselected: colouring, switching
 * objects and colliders, going to a viewpoint, sending messages, changing the lesson step. The
 * viewpoint reaction also works between the two calls, so it holds on to the rig until it is
 * unselected.
 */
#include "scene_lessons/camera_input/rig/selection_reactions.h"

#include <algorithm>

#include "scene_lessons/framework/track_manager.h"

REGISTER_COMPONENT(MCTHighlightOnSelect, FIELD(highlight), FIELD(targetColour), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCTSelectActivate, FIELD(toActivate), FIELD(toDeactivate), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCTSelectHideCollider, FIELD(colliderToHide), FIELD(colliders), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCTSelectMoveTo, FIELD(targetTransform), FIELD(lookAt), FIELD(updateToCameraPos), OVERLOAD(Selected), OPEN_TO_CONTENT);
REGISTER_RECORD(MCTSelectRelay::ObjectMessage, FIELD(obj), METHOD_NAME(message), FIELD(broadcast));
REGISTER_COMPONENT(MCTSelectRelay, FIELD(onSelect), FIELD(onUnselect), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCTSelectGoToScene, FIELD(StepID), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCTViewModeCallback, FIELD(targetViewMode), OPEN_TO_CONTENT);

// ---- highlight ----

void MCTHighlightOnSelect::OnStart() {
    if (!highlight) highlight = Get<IMOHighlight>();
    // With nothing to highlight the component removes itself. The null checks below also cover a
    // selection that comes before this.
    if (!highlight) Destroy();
}
void MCTHighlightOnSelect::Selected(MCam*) {
    if (highlight) highlight->Highlight(targetColour);
}
void MCTHighlightOnSelect::Unselected(MCam*) {
    if (highlight) highlight->Unhighlight();
}

// ---- other objects ----

static void SetActive(std::vector<Ref<SceneObject>> objects, bool active) {
    for (const auto& each : objects) {
        if (each) each->SetActive(active);
    }
}
void MCTSelectActivate::Selected(MCam*) {
    // Order matters for an object in both lists: the second call wins, so it is off while selected
    // and on afterwards.
    SetActive(toActivate, true);
    SetActive(toDeactivate, false);
}
void MCTSelectActivate::Unselected(MCam*) {
    SetActive(toActivate, false);
    SetActive(toDeactivate, true);
}

void MCTSelectHideCollider::Collect() {
    // Calling this again does no harm: colliderToHide is added only if it is absent, and a list
    // with entries ends the search below.
    if (colliderToHide && std::ranges::find(colliders, colliderToHide) == colliders.end()) colliders.push_back(colliderToHide);
    if (!colliders.empty()) return;
    for (Collider* collider : object->GetAllBelowWithInactive<Collider>()) colliders.push_back(collider);
}
void MCTSelectHideCollider::Switch(bool on) {
    Collect();  // it may be selected before its first frame
    for (const auto& collider : colliders) {
        if (collider) collider->SetEnabled(on);
    }
}

// ---- a viewpoint ----

void MCTSelectMoveTo::Selected(MCam* rig) {
    // Kept so that Selected() can repeat the move without being handed a rig. Unselected clears
    // it, and from then on the repeat does nothing.
    cam = rig;
    updating = updateToCameraPos;
    rig->MoveTo(targetTransform);
    if (lookAt) rig->LookAt(lookAt->object);
}
void MCTSelectMoveTo::Selected() {
    if (cam) Selected(cam);
}
void MCTSelectMoveTo::Unselected(MCam*) {
    cam = nullptr;
    updating = false;
}
void MCTSelectMoveTo::OnUpdate() {
    if (!updating) return;
    // Once the rig is gone, later frames leave at the first check.
    updating = cam != nullptr;
    if (updating && targetTransform) targetTransform->SetPosition(cam->transform->Position());
}

// ---- messages ----

std::string MCTSelectRelay::ObjectMessage::ToString() const {
    return Concat(obj ? obj->Name() : "[null]", " [", message, "] ", broadcast ? "True" : "False");
}
void MCTSelectRelay::SendMessage(const ObjectMessage& toSend) {
    SceneObject* receiver = toSend.obj ? toSend.obj.Get() : object;
    toSend.broadcast ? receiver->Broadcast(toSend.message) : receiver->SendMessage(toSend.message);
}
void MCTSelectRelay::SendAll(std::vector<ObjectMessage> messages) {
    // The list came in as a copy, so a receiver that changes onSelect or onUnselect does not
    // disturb the loop.
    for (const ObjectMessage& message : messages) SendMessage(message);
}

// ---- another step ----

void MCTSelectGoToScene::Selected(MCam*) { TrackManager::SelectStepById(StepID, false); }
