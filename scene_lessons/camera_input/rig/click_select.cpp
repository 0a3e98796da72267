/*
 * Turns short clicks on colliders into a selection on a camera rig, or into the activation of
 * another object. At its start each component settles which colliders to use and registers its
 * method with ScreenInput; if something it needs is missing, it destroys itself. A click meant for
 * another object is passed to that object's own DoSelect, so its checks and settings apply.
 */
#include "scene_lessons/camera_input/rig/click_select.h"

#include "engine/ui/events.h"
#include "scene_lessons/camera_input/rig/default_target.h"

REGISTER_COMPONENT(MCAClickSelect, FIELD(targetCam), FIELD(targetCollider), FIELD(center), FIELD(lookAt), FIELD(button),
                   FIELD(parentSelectable), METHOD(DoSelect), METHOD(GetColliderInChildren), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCAClickSelectWithMultiple, FIELD(targetCam), FIELD(targetColliders), FIELD(center), FIELD(lookAt), FIELD(button),
                   METHOD(DoSelect), METHOD(GetColliderInChildren), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCAClickSelectAnotherObject, FIELD(targetCollider), FIELD(objectMCTGDefault), FIELD(objectMCAClickSelect),
                   METHOD(DoSelectTheOtherObject), METHOD(GetColliderInChildren), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCAClickActivateAnotherObject, FIELD(targetCollider), FIELD(targetSceneObject), METHOD(DoActivateTheOtherObject),
                   METHOD(GetColliderInChildren), OPEN_TO_CONTENT);

// ---- the object itself ----

void MCAClickSelect::GetColliderInChildren() { targetCollider = object->GetBelowWithInactive<Collider>(); }

void MCAClickSelect::OnStart() {
    // A collider that is already set wins, then one on the object itself, then the one that
    // MCTGDefault names.
    if (!targetCollider) targetCollider = Get<Collider>();
    const auto* target = Get<MCTGDefault>();
    if (!targetCollider && target) targetCollider = target->targetCollider;
    targetCollider ? ListenTo(targetCollider) : Destroy();
}

void MCAClickSelect::ListenTo(Collider* collider) {
    targetCollider = collider;
    // Listening to the same collider again keeps the event that exists; for a new collider the old
    // event is removed first, so that one click doesn't select twice.
    if (clicks && clicks->targetCollider.Get() == collider) return;
    if (clicks) ScreenInput::RemoveEvent(clicks);
    clicks = ScreenInput::ShortClick({this, &MCAClickSelect::DoSelect}, collider, button);
}

void MCAClickSelect::DoSelect() {
    // Where the interface lies under the pointer, the click belongs to it and not to the object
    // behind.
    if (!HitInterface(ScreenInput::LastPos()).empty()) return LogInfo("Canceling a select");
    LogInfo("Doing a select");
    MCam* rig = MCam::GetInstance(targetCam);
    // Clicks that follow too soon are dropped. They don't set lastClickTime, so a row of quick
    // clicks doesn't prolong the wait.
    if (!rig || TheClock().time - lastClickTime < doubleClickTime) return;
    lastClickTime = TheClock().time;
    // Clicking what is already selected goes up to the parent, without the look-at below.
    if (parentSelectable && rig->targetObject.Get() == object) return rig->Select(parentSelectable);
    // Goes before LookAt: it lifts the lock and collects the look-at behaviours that carry the
    // command out. If the object is selected already, it changes nothing and the rig just looks
    // again.
    rig->Select(object);
    if (lookAt) rig->LookAt(center ? center->object : object);
}

// ---- several colliders ----

void MCAClickSelectWithMultiple::GetColliderInChildren() {
    const std::vector<Collider*> found = object->GetAllBelowWithInactive<Collider>();
    targetColliders.assign(found.begin(), found.end());
}

void MCAClickSelectWithMultiple::OnStart() {
    if (targetColliders.empty()) GetColliderInChildren();
    if (targetColliders.empty()) Destroy();
    // With no colliders this loop has nothing to do, so it does no harm after Destroy.
    for (const auto& collider : targetColliders) {
        // Each collider gets its own event, and all of them select the one object.
        if (collider) ScreenInput::ShortClick({this, &MCAClickSelectWithMultiple::DoSelect}, collider, button);
    }
}

void MCAClickSelectWithMultiple::DoSelect() {
    MCam* rig = MCam::GetInstance(targetCam);
    if (!rig) return;
    rig->Select(object);
    if (lookAt) rig->LookAt(center ? center->object : object);
}

// ---- another object ----

static Collider* ColliderOf(const SceneObject& object) {
    Collider* own = object.Get<Collider>();
    // The object's own collider comes first; otherwise one below it is taken, even if it is
    // inactive.
    return own ? own : object.GetBelowWithInactive<Collider>();
}

void MCAClickSelectAnotherObject::GetColliderInChildren() { targetCollider = object->GetBelowWithInactive<Collider>(); }

void MCAClickSelectAnotherObject::OnStart() {
    // A click component that is set directly wins over the one found beside objectMCTGDefault.
    if (!objectMCAClickSelect && objectMCTGDefault) objectMCAClickSelect = objectMCTGDefault->Get<MCAClickSelect>();
    if (!targetCollider) targetCollider = ColliderOf(*object);
    if (targetCollider && objectMCAClickSelect) {
        ScreenInput::ShortClick({this, &MCAClickSelectAnotherObject::DoSelectTheOtherObject}, targetCollider);
        return;
    }
    LogWarning("Cannot use MCAClickSelectAnotherObject. TargetCollider or TargetObject missing.");
    Destroy();
}

void MCAClickSelectAnotherObject::DoSelectTheOtherObject() {
    // Checked again at the click, as the other object may have been destroyed since the start.
    if (objectMCAClickSelect) objectMCAClickSelect->DoSelect();
}

void MCAClickActivateAnotherObject::GetColliderInChildren() { targetCollider = object->GetBelowWithInactive<Collider>(); }

void MCAClickActivateAnotherObject::OnStart() {
    if (!targetCollider) targetCollider = ColliderOf(*object);
    // Both are needed: a collider to listen to and an object to switch on.
    if (targetCollider && targetSceneObject) {
        ScreenInput::ShortClick({this, &MCAClickActivateAnotherObject::DoActivateTheOtherObject}, targetCollider);
        return;
    }
    LogWarning("Cannot use MCAClickActivateAnotherObject. TargetCollider or TargetObject missing.");
    Destroy();
}

void MCAClickActivateAnotherObject::DoActivateTheOtherObject() {
    // Only ever switches on; another click doesn't switch the object off.
    if (targetSceneObject) targetSceneObject->SetActive(true);
}
