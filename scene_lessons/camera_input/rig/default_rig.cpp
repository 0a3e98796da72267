/*
 * Builds a steerable camera rig on one object when it is created. Camera and MCam come first, then
 * one input component for each ability whose scale isn't negative, and at last the camera becomes
 * the default of ScreenInput. Where T110Hacker asks for it, a second camera takes over the
 * clearing of the background and copies its colour on each update.
 */
#include "scene_lessons/camera_input/rig/default_rig.h"

#include "scene_lessons/camera_input/pointer/screen_input.h"
#include "scene_lessons/camera_input/rig/controls/tablet_workaround.h"
#include "scene_lessons/camera_input/rig/self_input.h"
#include "scene_lessons/camera_input/rig/zoom_link.h"

REGISTER_COMPONENT(MCSGDefault, FIELD(rotateScale), FIELD(zoomScale), FIELD(moveScale), FIELD(targetButton1), FIELD(targetButton2),
                   FIELD(allowUnselect), METHOD(RevertCameraToOriginalForScreenGrab), METHOD(SetCameraBackAfterScreenGrab), ORDER(-110),
                   OPEN_TO_CONTENT);

template <class Input>
static Input* AddInput(SceneObject& object, float scale, int button) {
    auto* input = object.Add<Input>();
    input->scale = scale;
    // Inputs without a targetButton compile too; for them the button argument is dropped.
    if constexpr (requires { input->targetButton; }) input->targetButton = button;
    return input;
}

void MCSGDefault::OnCreate() {
    myCamera = object->GetOrAdd<Camera>();
    if (T110Hacker::ShouldUseBackgroundCameraHack()) MakeBackgroundCamera();
    object->GetOrAdd<MCam>();  // first: the others look for it
    if (CanRotate()) AddInput<MCSMouseDragRotate>(*object, rotateScale, targetButton1);
    if (CanZoom()) {
        AddInput<MCSMouseWheelMove>(*object, zoomScale, 0);
        Add<MCAControlMove>();
    }
    if (CanMove()) AddInput<MCSMouseDragMove>(*object, moveScale, targetButton2);
    if (allowUnselect) AddInput<MCSMouseDragUnselect>(*object, 1, targetButton2);
    ScreenInput::SetDefaultCamera(myCamera);
}

void MCSGDefault::MakeBackgroundCamera() {
    myBackgroundCam = SceneObject::Create("BackgroundCamera", object)->Add<Camera>();
    myBackgroundCam->clear = myCamera->clear;
    myBackgroundCam->background = myCamera->background;
    myBackgroundCam->layers = 0;
    myBackgroundCam->order = -50;
    // Has to come after the copy above: the second camera now holds the only record of the former
    // clear mode, which RevertCameraToOriginalForScreenGrab reads back.
    myCamera->clear = ClearMode::Depth;
}

void MCSGDefault::OnUpdate() {
    if (myBackgroundCam && myCamera) myBackgroundCam->background = myCamera->background;
}

void MCSGDefault::RevertCameraToOriginalForScreenGrab() {
    if (myBackgroundCam && myCamera) myCamera->clear = myBackgroundCam->clear;
}

void MCSGDefault::SetCameraBackAfterScreenGrab() {
    if (myBackgroundCam && myCamera) myCamera->clear = ClearMode::Depth;
}
