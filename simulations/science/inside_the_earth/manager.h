#pragma once
#include <string>
#include <vector>

#include "engine/ui/toggle.h"
#include "scene_lessons/framework/lesson_manager.h"

// What only the lesson "Inside the Earth" can do: flights to its layers, and a switch for the magnetic field.
class InsideTheEarthManager : public UniqueLessonManager {
public:
    Ref<SceneObject> viewpoints;     // below it the camera finds where to fly, by name
    Ref<SceneObject> magneticField;
    std::string fieldStep;           // offers the switch

    void StepWasSelected(const std::string& stepID) override;
    void ExecuteUniqueAction(const std::string& name) override;
    void OnUpdate() override;

private:
    void OfferSwitch();

    Ref<Toggle> fieldSwitch;
    std::vector<Ref<SceneObject>> aroundSwitch;  // and itself
    bool wasVertical = false;
};
