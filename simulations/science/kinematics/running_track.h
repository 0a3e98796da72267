#pragma once
#include "engine/core/component.h"

// Moves the track below the runner instead of the runner along it: camera, light and the learner's drawings stay with him.
class RunningTrack : public Component {
public:
    Ref<Transform> marker;  // where the runner is, on the track

    void OnLateUpdate() override;
};
