/*
 * Points an object's front at a camera in each late update and then adds fixed angles. Aimed finds
 * the bare direction, and back leads from the shown rotation to the aimed one, where the next
 * frame begins.
 */
#include "scene_lessons/kit/motion/face_camera.h"

#include "engine/render/camera.h"
#include "foundation/scene/math3d.h"
#include "scene_lessons/kit/motion/placing.h"

REGISTER_COMPONENT(AlwaysFaceCamera, FIELD(mainCamera), FIELD(lockY), FIELD(offsets), OPEN_TO_CONTENT);

void AlwaysFaceCamera::OnStart() {
    const Camera* camera = mainCamera ? nullptr : Camera::Main();
    if (camera) mainCamera = camera->transform;
}

Quat AlwaysFaceCamera::Aimed(const Quat& from) const {
    const Vec3 here = transform->Position();
    Vec3 there = mainCamera->Position(), up = mainCamera->Up();
    if (lockY) {
        up = from * kUp;
        // Takes away what lies along up, so that only a turn about up remains.
        there -= Math3d::ProjectQintoAB(there, here, here + up) - here;
    }
    const Vec3 forward = Normalized(there - here);
    // Without a direction it keeps its rotation.
    return forward == Vec3(0) ? from : LookAlong(forward, up);
}

// It looks on from where it was without the offsets: else they would add up from frame to frame.
void AlwaysFaceCamera::OnLateUpdate() {
    if (!mainCamera) return;
    const Quat aimed = Aimed(transform->Rotation() * back);
    const Quat shown = offsets == Vec3(0) ? aimed : FromEuler(ToEuler(aimed) + offsets);
    back = glm::inverse(shown) * aimed;
    TurnTo(*transform, shown);
}
