#pragma once
#include <vector>

#include "engine/core/component.h"

struct CameraRail {
    Ref<SceneObject> Point;  // the camera selects it
    float movimentDuration = 0;  // seconds until the next one
};

// Leads the camera from point to point.
class MOCameraMovimentSequence : public Component {
public:
    float startingDelay = 0;  // seconds
    std::vector<CameraRail> rails;

    void PlayCameraTrail();  // after the delay
    void StartCameraRail();
    void CancelRails();  // the camera stays with what it has selected

private:
    Routine SelectAfter(float seconds, Ref<SceneObject> point);
};
