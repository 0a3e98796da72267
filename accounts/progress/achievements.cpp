#include "accounts/progress/achievements.h"

REGISTER_COMPONENT(QelAchievementsManager);

static std::string currentExperience;

static bool IsKnown(const std::string& expID, const char* what) {
    if (!expID.empty() || !currentExperience.empty()) return true;
    LogError("Tryed to register a ", what, " with invalid empty experience, ignoring it.");
    return false;
}

void QelAchievementsManager::RegisterExperienceLoaded(const std::string& expID) { currentExperience = expID; }
void QelAchievementsManager::RegisterStepSeen(const std::string&, const std::string& expID) { IsKnown(expID, "step seen"); }
void QelAchievementsManager::SetLessonStepCount(int, const std::string& expID) { IsKnown(expID, "step count"); }
