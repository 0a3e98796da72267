/*
 * Selects this object on a camera rig when it is enabled, or at its start if onEnable is off, and
 * can let go of it when it is disabled. If a starting place is given, a routine holds the rig
 * there for some frames while the selection takes effect.
 */
#include "scene_lessons/camera_input/rig/auto_select.h"

// After the rigs and targets of its scene have been put together.
REGISTER_COMPONENT(MCAAutoSelect, FIELD(targetCam), FIELD(onEnable), FIELD(onDisable), FIELD(lookAt), FIELD(snapTo),
                   FIELD(numberOfFramesToKeepSnapping), METHOD(Select), METHOD(UnSelect), ORDER(50), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCAMoveToTransformTest, FIELD(targetCam), FIELD(targetTransform), METHOD(SingleClick), OPEN_TO_CONTENT);

void MCAAutoSelect::OnEnable() {
    if (onEnable) Select();
}
void MCAAutoSelect::OnStart() {
    if (!onEnable) Select();
}
void MCAAutoSelect::OnDisable() {
    snapping.Stop();
    if (onDisable) UnSelect();
}

void MCAAutoSelect::Select() {
    MCam* rig = MCam::GetInstance(targetCam);
    if (!rig) return;
    if (snapTo) {
        snapping.Stop();
        snapping = StartRoutine(SnapCameraInPlace());
    }
    rig->Select(object);
    // With a starting place, the object's own look-at behaviour may carry this out over time;
    // without one, the rig turns at once.
    if (lookAt) rig->LookAt(object, snapTo != nullptr);
}

void MCAAutoSelect::UnSelect() {
    snapping.Stop();
    MCam* rig = MCam::GetInstance(targetCam);
    // A rig that has gone on to something else keeps its selection.
    if (rig && rig->targetObject.Get() == object) rig->UnSelect();
}

// Moves that the selection begins start from there, too.
Routine MCAAutoSelect::SnapCameraInPlace() {
    // The bound is included: 1 sets the place twice, with one frame's wait between.
    for (int frame = 0; frame <= numberOfFramesToKeepSnapping; ++frame) {
        if (frame > 0) co_await NextFrame();
        MCam* rig = MCam::GetInstance(targetCam);
        if (!rig || !snapTo) co_return;
        rig->transform->SetPosition(snapTo->Position());
    }
}

void MCAMoveToTransformTest::SingleClick(Vec2) {
    MCam* rig = MCam::GetInstance(targetCam);
    if (!rig || !targetTransform) return;
    rig->Select(object);
    rig->MoveTo(targetTransform->Position());
}
