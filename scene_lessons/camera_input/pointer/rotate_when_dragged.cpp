/*
 * Turns the object by the pointer's motion, which arrives through WasDragged. With the camera's
 * axes, sideways motion turns about the camera's up and vertical motion about its right. Otherwise
 * both motions are added into one angle about a single axis, and the result is held between two
 * limits measured from origDirection.
 */
#include "scene_lessons/camera_input/pointer/rotate_when_dragged.h"

#include "engine/render/camera.h"
#include "scene_lessons/camera_input/pointer/drag_by_collider.h"

REGISTER_COMPONENT(RotateWhenDragged, FIELD(horizontalSensitivity), FIELD(verticalSensitivity), FIELD(centerOfRotation),
                   FIELD(globalRayCasting), FIELD(restartOnEnable), FIELD(useCameraAxis), FIELD(alternativeAxis), FIELD(isLocal),
                   FIELD(minimumRotation), FIELD(maximumRotation), METHOD(WasDragged), OPEN_TO_CONTENT);

void RotateWhenDragged::OnStart() {
    object->GetOrAdd<DragByCollider>()->globalRayCasting = globalRayCasting;
    if (!centerOfRotation) centerOfRotation = object;
    origDirection = transform->Forward();
    startRot = transform->Rotation();
    initialized = true;
}

void RotateWhenDragged::OnEnable() {
    origDirection = transform->Forward();
    // OnEnable can run before OnStart, when startRot has not been taken yet; the flag keeps that
    // value from being applied.
    if (initialized && restartOnEnable) transform->SetRotation(startRot);
}

void RotateWhenDragged::WasDragged(Vec2 motion) {
    const Vec3 center = (centerOfRotation ? centerOfRotation->transform : transform)->Position();
    if (!useCameraAxis) return TurnAboutAxis(center, (motion.x + motion.y) * horizontalSensitivity);
    const Camera* camera = Camera::Main();
    if (!camera) return;
    transform->TurnAround(center, -camera->transform->Up(), motion.x * horizontalSensitivity);
    transform->TurnAround(center, camera->transform->Right(), motion.y * verticalSensitivity);
}

void RotateWhenDragged::TurnAboutAxis(Vec3 center, float degrees) {
    transform->TurnAround(center, WorldAxis(), degrees);
    // With limits of -30 and 30, a facing of -40 gives an allowed -30. The object is then faced
    // along origDirection again and turned by +30, the opposite sign, because Facing counts turns
    // to the right as negative.
    const float facing = Facing(), allowed = std::min(std::max(facing, minimumRotation), maximumRotation);
    if (facing == allowed) return;
    transform->LookAt(transform->Position() + origDirection, transform->Up());
    transform->TurnAround(center, WorldAxis(), -allowed);
}

// Negative where it has turned to the right.
float RotateWhenDragged::Facing() const {
    const float angle = AngleBetween(transform->Forward(), origDirection);
    return AngleBetween(transform->Right(), origDirection) > 90 ? -angle : angle;
}
