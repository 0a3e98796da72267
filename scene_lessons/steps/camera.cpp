/*
 * Applies a step's projection, layers and background to a camera and restores the recorded ones on
 * exit.
 */
#include "scene_lessons/steps/camera.h"

REGISTER_COMPONENT(SSSetCameraProperties, BASE(StepSetupObj), FIELD(targetCam), FIELD(orthographic), FIELD(cullingMask),
                   FIELD(backgroundColor), OPEN_TO_CONTENT);

void SSSetCameraProperties::EnterStep() {
    if (!targetCam) return;
    // Recorded once: entering again before an exit would otherwise store the step's own values as
    // the former ones.
    if (!before) before = {targetCam->orthographic, targetCam->layers, targetCam->background};
    targetCam->orthographic = orthographic;
    targetCam->layers = cullingMask;
    targetCam->background = backgroundColor;
}

void SSSetCameraProperties::ExitStep() {
    // Emptying the record lets the next entry take a fresh one and makes a second exit do nothing.
    if (const auto former = std::exchange(before, std::nullopt); former && targetCam) {
        targetCam->orthographic = former->orthographic;
        targetCam->layers = former->layers;
        targetCam->background = former->background;
    }
}
