#pragma once
#include <string>

#include "engine/core/component.h"

// What the learner has seen of each experience. "" stands for the one that was opened last.
class QelAchievementsManager : public Component {
public:
    static void RegisterExperienceLoaded(const std::string& expID);
    static void RegisterStepSeen(const std::string& stepID, const std::string& expID);
    static void SetLessonStepCount(int stepCount, const std::string& expID);
};
