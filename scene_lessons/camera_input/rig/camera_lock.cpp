/*
 * Renews the lock of one rig or of all rigs in each update. The drag component finds or adds such
 * a locker on its object and merely switches it on and off.
 */
#include "scene_lessons/camera_input/rig/camera_lock.h"

REGISTER_COMPONENT(MCALockCamera, FIELD(targetCam), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCALockWhenDragged, METHOD(WasClicked), METHOD(OnDragStart), METHOD(DragEnd), METHOD(MouseUp), METHOD(OnDragEnd),
                   OPEN_TO_CONTENT);

void MCALockCamera::OnUpdate() {
    if (targetCam) {
        targetCam->LockInteraction();
    } else {
        MCam::LockAll();
    }
}

void MCALockWhenDragged::OnCreate() {
    locker = object->GetOrAdd<MCALockCamera>();
    locker->SetEnabled(false);
}

void MCALockWhenDragged::Lock(bool on) {
    if (locker) locker->SetEnabled(on);
}
