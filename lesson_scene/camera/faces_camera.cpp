#include "lesson_scene/camera/faces_camera.h"

#include "engine/render/camera.h"

REGISTER_COMPONENT(FacesCamera, ORDER(100), OPEN_TO_CONTENT);

void FacesCamera::OnLateUpdate() {
    if (const Camera* camera = Camera::Main()) transform->SetRotation(camera->transform->Rotation());
}
