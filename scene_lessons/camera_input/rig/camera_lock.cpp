#include "scene_lessons/camera_input/rig/camera_lock.h"

REGISTER_COMPONENT(MCALockCamera, FIELD(targetCam), OPEN_TO_CONTENT);

void MCALockCamera::OnUpdate() {
    if (targetCam) {
        targetCam->LockInteraction();
    } else {
        MCam::LockAll();
    }
}
