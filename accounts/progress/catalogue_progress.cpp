// What the catalogue asks and tells of the learner's progress.
#include "accounts/progress/achievements.h"
#include "catalogue/packages/package_progress.h"

static struct : PackageProgress {
    float Completion(const std::string& packageID) override {
        // Asking with false creates no record for packages that were merely listed.
        const QelAchievement* achievement = QelAchievementsManager::GetAchievementByID(packageID, false);
        return achievement ? achievement->GetCompletion() : 0;
    }
    void MarkAddressVisited(const std::string& packageID) override {
        // One step in all and that one seen give a completion of 1; further visits add nothing.
        QelAchievementsManager::SetLessonStepCount(1, packageID);
        QelAchievementsManager::RegisterStepSeen("url", packageID);
    }
} progress;

// Initialising this constant registers the object before main runs.
[[maybe_unused]] static const bool isSet = (SetPackageProgress(&progress), true);
