#pragma once
#include "scene_lessons/camera_input/rig/camera_rig.h"

class MCTControlDistance;

// Ties the distance of a camera rig to the zoom bar, while something is selected that has a range of distances.
class MCAControlMove : public Component {
public:
    Ref<MCam> mcam;  // none: the first one
    float minDist = 0, maxDist = 0;

    static Ref<MCAControlMove> instance;

    void Select();
    void UnSelect();
    void CheckZoom();
    void SetZoom(float prop);       // 1: as near as may be
    void UpdateZoomRangeAsync();    // after the range has changed: once it has been quiet for a moment

    void OnCreate() override { instance = this; }
    void OnStart() override;
    void OnUpdate() override;

private:
    MCTControlDistance* Range() const;
    Routine UpdateZoomRange();

    static constexpr float defaultWaitTime = 0.5f;
    Ref<Transform> centre;
    Vec3 lastCentre{0}, lastCamPos{0};
    float waitTime = -1;
};

// The camera beside it shows its picture where another one does.
class MCACopyOtherCameraRect : public Component {
public:
    Ref<Camera> guide;

    void OnUpdate() override;
};
