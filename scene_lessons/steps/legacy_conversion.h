#pragma once
#include "scene_lessons/framework/step_setup.h"

class StepObjectBehavior;

// For authors: turns the objects "Step - ID" of an older lesson, with their rules, into set-ups of the step table.
class SOBtoSS : public Component {
public:
    Ref<StepSetupManager> SSMan;
    Ref<SceneObject> sceneSteps;  // the step objects lie below it

    void LetItBe();
    void GiveSSToGO(SceneObject* go);
};
