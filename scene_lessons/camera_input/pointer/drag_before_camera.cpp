/*
 * Offers two ways to drag a thing in view. Exp_DragInFrontOfCamera lays the plane of its base
 * class anew at each press and leaves the rest to it. DragInFrontOfCamera listens to ScreenInput
 * itself: DragStart saves place, scale factor and layer, Drag follows the pointer, and DragEnd
 * puts all three back, with isHeld keeping start and end in pairs.
 */
#include "scene_lessons/camera_input/pointer/drag_before_camera.h"

#include "foundation/scene/math3d.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

REGISTER_COMPONENT(Exp_DragInFrontOfCamera, BASE(DragObjectAlongPlane), FIELD(targetCamera), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DragInFrontOfCamera, FIELD(targetCollider), FIELD(targetCamera), FIELD(cameraDistance), FIELD(resize), FIELD(changeLayer),
                   OPEN_TO_CONTENT);

void Exp_DragInFrontOfCamera::OnStart() {
    if (!targetCamera) targetCamera = Camera::Main();
    Initialize();
    useLocalSpace = false;
}

void Exp_DragInFrontOfCamera::CheckPlane() {
    if (!targetCamera) targetCamera = Camera::Main();
    if (!targetCamera) return;
    planeOrigin = transform->Position();
    planeNormal = targetCamera->transform->Forward();
    RecalculatePlane();
}

void DragInFrontOfCamera::OnStart() {
    if (!targetCamera) targetCamera = Camera::Main();
    if (!targetCollider) targetCollider = Get<Collider>();
    if (!targetCollider) return;
    ScreenInput::DragStart({this, &DragInFrontOfCamera::DragStart}, targetCollider);
    ScreenInput::Drag({this, &DragInFrontOfCamera::Drag}, targetCollider);
    ScreenInput::RegisterCustomEvent({this, &DragInFrontOfCamera::DragEnd}, targetCollider, {});  // also when it wasn't moved
}

void DragInFrontOfCamera::DragStart() {
    // The exchange stands last, so a start that is refused doesn't count as held.
    if (!targetCamera || !IsRunning() || std::exchange(isHeld, true)) return;
    startPos = transform->Position();
    const Vec3 eye = targetCamera->transform->Position();
    const float distance = Distance(eye, Math3d::ProjectQintoAB(startPos, eye, eye + transform->Forward()));
    // A distance of 6 with a cameraDistance of 2 gives 3: the scale is divided by 3 here and
    // multiplied by 3 in DragEnd. Tiny distances give 1, which keeps zero out of the division.
    toResize = resize && distance > 0.001f ? distance / cameraDistance : 1;
    transform->SetLocalScale(transform->LocalScale() / toResize);
    oldLayer = object->layer;
    if (ChangesLayer()) object->layer = changeLayer - 1;
    Drag();
}

void DragInFrontOfCamera::Drag() {
    if (!isHeld || !targetCamera) return;
    MCam::LockAll();
    transform->SetPosition(targetCamera->ScreenRay(ScreenInput::LastPos()).At(cameraDistance));
}

void DragInFrontOfCamera::DragEnd() {
    // OnDisable comes here as well; without this check a second end would multiply the scale
    // again.
    if (!std::exchange(isHeld, false)) return;
    transform->SetLocalScale(transform->LocalScale() * toResize);
    transform->SetPosition(startPos);
    if (ChangesLayer()) object->layer = oldLayer;
}
