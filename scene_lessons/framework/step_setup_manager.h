#pragma once
#include <string>

#include "engine/core/component.h"

// Runs what a scene has set up for each step. A step selected before the scene has a manager waits for it.
class StepSetupManager : public Component {
public:
    static Ref<StepSetupManager> instance;
    static std::string stepSelectedBeforeInstance;

    static void SelectStep(const std::string& stepID);

    virtual void StepWasSelected(const std::string& /*stepID*/) {}
    void OnCreate() override;
};

// A lesson scene's own logic, on the object "UniqueLessonManager".
class UniqueLessonManager : public Component {
public:
    static UniqueLessonManager* Instance();  // none where the scene has none

    virtual void StepWasSelected(const std::string& /*stepID*/) {}

private:
    static Ref<UniqueLessonManager> known;
};
