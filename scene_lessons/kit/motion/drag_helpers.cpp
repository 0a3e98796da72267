/*
 * Turns a moving object towards its way, and gives a dragged one a plane through its own place
 * that faces the camera.
 */
#include "scene_lessons/kit/motion/drag_helpers.h"

#include "scene_lessons/camera_input/pointer/drag_by_collider.h"

REGISTER_COMPONENT(BoatDraggerDirectionHandler, FIELD(movable), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DragObjectAlongCameraView, BASE(DragObjectAlongPlane), OPEN_TO_CONTENT);

// Its heading leans towards its last way, the more the longer the frame was.
void BoatDraggerDirectionHandler::OnUpdate() {
    if (!movable) return;
    // In the first frame after enabling there is no earlier place, so nothing is turned yet.
    const Vec3 here = movable->Position(), way = lastPos ? here - *lastPos : Vec3(0);
    lastPos = here;
    if (way == Vec3(0)) return;
    const float share = 3 * FrameTime();
    // At 0.02 seconds share is 0.06. way keeps its length, so a faster move turns it more.
    movable->LookAt(here + movable->Forward() * (1 - share) + way * share);
}

void BoatDraggerDirectionHandler::OnDisable() {
    if (movable) movable->SetLocalRotation(kNoRotation);
    lastPos.reset();
}

void DragObjectAlongCameraView::CheckPlane() {
    const auto* tracker = Get<DragByCollider>();
    // The drag component's own camera goes before the main one.
    const Camera* camera = tracker && tracker->targetCamera ? tracker->targetCamera.Get() : Camera::Main();
    if (!camera) return;
    planeOrigin = transform->Position();
    planeNormal = -camera->transform->Forward();
    RecalculatePlane();
}
