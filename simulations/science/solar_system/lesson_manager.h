#pragma once
#include "scene_lessons/framework/lesson_manager.h"
#include "simulations/science/solar_system/planet_choice.h"

// What texts of the lesson "Your solar system" can do: "Visit:saturn" goes to a planet, as a touch on its button does.
class YourSolarSystemManager : public UniqueLessonManager {
public:
    Ref<PlanetSelector> planets;

    void ExecuteUniqueAction(const std::string& name) override;
};
