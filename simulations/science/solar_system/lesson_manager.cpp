/*
 * Takes the planet's name from behind the prefix, so "Visit:saturn" selects "saturn"; other
 * actions, or a missing selector, only log a warning.
 */
#include "simulations/science/solar_system/lesson_manager.h"

REGISTER_COMPONENT(YourSolarSystemManager, BASE(UniqueLessonManager), FIELD(planets));

static constexpr std::string_view kVisit = "Visit:";

void YourSolarSystemManager::ExecuteUniqueAction(const std::string& name) {
    if (!name.starts_with(kVisit) || !planets) return LogWarning("Your solar system knows no action ", name);
    planets->RetroSelect(name.substr(kVisit.size()));
}
