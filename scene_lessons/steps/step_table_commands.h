#pragma once
#include "engine/core/component.h"

// What authors can have done to the step table of a scene. None of it runs in a lesson.
class StepTableCommands : public Component {
public:
    static void CheckCameraOrder();        // camera targets come last in their steps, and once
    static void FillSteps();               // a record for each step of the current track
    static void MakeObjects();             // an object with a first action for each record
    static void PurgeEmptyCameraTarget();  // missing objects, and cameras without a target
};
