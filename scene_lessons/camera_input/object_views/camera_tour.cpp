/*
 * Plays a list of camera stops: PlayCameraTrail waits for the delay, then StartCameraRail starts
 * one routine per stop, and each selects its point in the camera rig when its time comes. Both
 * begin with CancelRails, so a new start replaces a tour under way.
 */
#include "scene_lessons/camera_input/object_views/camera_tour.h"

#include "scene_lessons/camera_input/rig/camera_rig.h"

REGISTER_RECORD(CameraRail, FIELD(Point), FIELD(movimentDuration), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MOCameraMovimentSequence, FIELD(startingDelay), FIELD(rails), METHOD(PlayCameraTrail), METHOD(StartCameraRail),
                   METHOD(CancelRails), OPEN_TO_CONTENT);

void MOCameraMovimentSequence::PlayCameraTrail() {
    CancelRails();
    CallLater("StartCameraRail", startingDelay);
}

void MOCameraMovimentSequence::StartCameraRail() {
    CancelRails();
    // Waiting times add up: durations 2, 3 and 5 select at 0, 2 and 5 seconds, and the last
    // duration delays nothing.
    float seconds = 0;
    for (const CameraRail& rail : rails) {
        StartRoutine(SelectAfter(seconds, rail.Point));
        seconds += rail.movimentDuration;
    }
}

void MOCameraMovimentSequence::CancelRails() {
    CancelCalls("StartCameraRail");
    StopRoutines();
}

Routine MOCameraMovimentSequence::SelectAfter(float seconds, Ref<SceneObject> point) {
    co_await Seconds(seconds);
    MCam* rig = MCam::GetInstance();
    if (rig && point) rig->Select(point);
}
