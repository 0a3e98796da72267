/*
 * Moves the camera along with a selection: Selected registers a Tick with the rig, which then
 * calls it in its late pass.
 */
#include "scene_lessons/camera_input/rig/camera_attachments.h"

REGISTER_COMPONENT(MCTLookThrough, FIELD(anchorTarget), FIELD(totalTime), FIELD(unselectOnEnd), FIELD(interruptable), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCTFollowMovingObj, FIELD(interruptable), OPEN_TO_CONTENT);

void MCTLookThrough::Selected(MCam* rig) {
    cam = rig;
    // Without a time, -1 makes the share count seconds, so unselectOnEnd comes into play after one
    // second.
    rig->RegisterIterator({this, &MCTLookThrough::Tick}, totalTime > 0 ? totalTime : -1, 1, interruptable);
}

void MCTLookThrough::Tick(float t) {
    if (!cam) return;
    if (t >= 1 && unselectOnEnd) return cam->UnSelect(true);
    if (anchorTarget) cam->transform->SetPosition(anchorTarget->Position());
    cam->transform->LookAt(transform->Position());
}

void MCTFollowMovingObj::Selected(MCam* rig) {
    camTransform = rig->transform;
    currPos = transform->Position();
    rig->RegisterIterator({this, &MCTFollowMovingObj::Tick}, -1, 0, interruptable);
}

// Not silent, so Tick runs once more and takes in the object's last stretch.
void MCTFollowMovingObj::Unselected(MCam* rig) { rig->RemoveIterator({this, &MCTFollowMovingObj::Tick}); }

void MCTFollowMovingObj::Tick(float) {
    const Vec3 now = transform->Position();
    if (camTransform && now != currPos) camTransform->Move(now - currPos);
    currPos = now;
}
