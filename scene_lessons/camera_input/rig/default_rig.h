#pragma once
#include "scene_lessons/camera_input/rig/camera_rig.h"

// On the camera of a scene lesson: makes it a camera rig that the learner steers. A scale below 0 leaves something out.
class MCSGDefault : public Component {
public:
    float rotateScale = 1, zoomScale = 1, moveScale = -1;
    int targetButton1 = 0;  // turns
    int targetButton2 = 1;  // moves, and unselects
    bool allowUnselect = false;

    bool CanRotate() const { return rotateScale >= 0; }
    bool CanZoom() const { return zoomScale >= 0; }
    bool CanMove() const { return moveScale >= 0; }

    // ---- on a tablet that needs a second camera for its background ----
    Camera* GetBackgroundCamera() const { return myBackgroundCam; }
    void RevertCameraToOriginalForScreenGrab();
    void SetCameraBackAfterScreenGrab();

    void OnCreate() override;
    void OnUpdate() override;

private:
    void MakeBackgroundCamera();

    Ref<Camera> myCamera, myBackgroundCam;
};
