/*
 * Turns the object in each late update along the line from the main camera to it, with the
 * camera's up direction.
 */
#include "lesson_scene/camera/faces_camera.h"

REGISTER_COMPONENT(FacesCamera, ORDER(100), OPEN_TO_CONTENT);

void FacesCamera::Turn(Transform& thing, const Camera& camera) {
    thing.SetRotation(LookAlong(thing.Position() - camera.transform->Position(), camera.transform->Up()));
}

void FacesCamera::OnLateUpdate() {
    if (const Camera* camera = Camera::Main()) Turn(*transform, *camera);
}
