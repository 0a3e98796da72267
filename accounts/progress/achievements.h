#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/label.h"

class Animator;

// What the learner has seen of one experience.
class QelAchievement : public Tracked {
public:
    std::string id;
    float completion = 0;
    int totalSteps = 1;
    std::vector<std::string> stepsSeen, correctQuizAnswered;
    bool wasModifiedSinceSave = false;

    explicit QelAchievement(std::string id) : id(std::move(id)) {}
    static QelAchievement Parse(std::string_view text);  // without an id where the text has none

    float GetCompletion() const { return completion; }
    int GetTotalStepsCount() const { return totalSteps; }
    int GetStepsCompletedCount() const { return int(stepsSeen.size() + correctQuizAnswered.size()); }

    void AddStepSeen(const std::string& stepID);
    void SetAchievementStepCount(int count);
    void SaveChangesToFile(const std::string& path);

private:
    void WorkOutCompletion();
};

// Keeps the learner's progress, a small file for each experience. It is written when the next experience is opened and
// when the app ends. "" stands for the experience that was opened last.
class QelAchievementsManager : public Component {
public:
    static Ref<QelAchievementsManager> instance;
    static std::string currentExperience;
    static std::string baseFolder;

    std::map<std::string, QelAchievement> achievementsByID;

    static void RegisterExperienceLoaded(const std::string& expID);
    static void RegisterStepSeen(const std::string& stepID, const std::string& expID = "");
    static void SetLessonStepCount(int stepCount, const std::string& expID = "");
    static QelAchievement* GetAchievementByID(const std::string& id, bool createIfNonExistent);
    static bool HasTrackingForAchievement(const std::string& id) { return GetAchievementByID(id, false); }

    void OnCreate() override;
    void OnDestroy() override;

private:
    static std::string Folder();
    void Read(const std::string& fileName);
    void Save();
};

// A badge that shows a score, as its template has it.
class QelAchievementUIHandler : public Component {
public:
    float lastScoreSeen = 0;
    Ref<Animator> myAnimator;
    std::string progressAnimName = "Progress";
    int progressAnimLayer = 0;
    std::vector<Ref<TextGraphic>> scoreTexts;

    void SetScore();
    void OnStart() override { SetScore(); }
};
