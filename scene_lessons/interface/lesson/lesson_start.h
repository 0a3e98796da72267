#pragma once
#include "engine/core/component.h"

// Starts a scene lesson: the track, the side panel, the first step, and then it lets the learner in.
class SceneLessonStart : public Component {
public:
    void OnStart() override;
};
