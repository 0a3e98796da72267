/*
 * Keeps one record of seen steps and answered quizzes for each experience, in memory and as text
 * files. Reports come in through static functions, which find or create the record by its id and
 * change it there. Changes reach the disk when an experience is registered as loaded or the
 * manager is destroyed, and a record is written only if it was marked as modified. The manager has
 * to exist before reports arrive, or they are dropped. The badge stands apart from this: it shows
 * whatever score it was given.
 */
#include "accounts/progress/achievements.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/animator.h"
#include "engine/platform/files.h"

REGISTER_COMPONENT(QelAchievementsManager);
REGISTER_COMPONENT(QelAchievementUIHandler, FIELD(lastScoreSeen), FIELD(myAnimator), FIELD(progressAnimName), FIELD(progressAnimLayer),
                   FIELD(scoreTexts));

// ---- one record ----

QelAchievement QelAchievement::Parse(std::string_view text) {
    QelAchievement record("");
    // The lines below are views into this copy, so it has to live as long as the loop. Files with
    // Windows line ends read the same once the returns are gone.
    const std::string plain = ReplaceAll(std::string(text), "\r", "");
    for (std::string_view line : Split(plain, '\n')) {
        // Cuts the prefix off the line when it fits, so that the branch finds just the value:
        // "stepSeen:a" leaves "a". Lines with an unknown prefix are passed over.
        const auto take = [&](std::string_view prefix) {
            const bool fits = line.starts_with(prefix);
            if (fits) line.remove_prefix(prefix.size());
            return fits;
        };
        if (take("id:")) {
            record.id = line;
        } else if (take("stepsCount:")) {
            // A count that isn't a number leaves the default of 1.
            if (const auto count = ParseInt(line)) record.totalSteps = *count;
        } else if (take("stepSeen:")) {
            record.stepsSeen.emplace_back(line);
        } else if (take("quiz:")) {
            record.correctQuizAnswered.emplace_back(line);
        }
    }
    record.WorkOutCompletion();
    return record;
}

// A newer version of the experience may have fewer steps than were seen.
void QelAchievement::WorkOutCompletion() {
    // Three seen of four give 0.75, five of four give 1, and a count of zero or less gives 0. Quiz
    // answers have no part in it.
    completion = totalSteps > 0 ? std::min(float(stepsSeen.size()) / float(totalSteps), 1.0f) : 0;
}

void QelAchievement::AddStepSeen(const std::string& stepID) {
    if (std::ranges::find(stepsSeen, stepID) != stepsSeen.end()) return;
    stepsSeen.push_back(stepID);
    wasModifiedSinceSave = true;
    WorkOutCompletion();
}

// A new count alone doesn't mark the record as modified, so an experience without a seen step gets
// no file.
void QelAchievement::SetAchievementStepCount(int count) {
    totalSteps = count;
    WorkOutCompletion();
}

void QelAchievement::SaveChangesToFile(const std::string& path) {
    if (!wasModifiedSinceSave) return;
    std::string text = Concat("id:", id, "\nstepsCount:", totalSteps);
    for (const std::string& step : stepsSeen) text += "\nstepSeen:" + step;
    for (const std::string& quiz : correctQuizAnswered) text += "\nquiz:" + quiz;
    // After a failed write the mark stays, and the next Save tries again.
    if (WriteText(path, text)) wasModifiedSinceSave = false;
}

// ---- all of them ----

Ref<QelAchievementsManager> QelAchievementsManager::instance;
std::string QelAchievementsManager::currentExperience;
std::string QelAchievementsManager::baseFolder = "Achievements";

std::string QelAchievementsManager::Folder() { return PersistentFolder() + "/" + baseFolder; }

void QelAchievementsManager::OnCreate() {
    // A second manager removes itself before it reads anything; the first one lives on across
    // scenes.
    if (instance) return object->Destroy();
    instance = this;
    object->KeepAcrossScenes();
    if (!FolderExists(Folder())) {
        MakeFolder(Folder());
        return;
    }
    for (const std::string& name : ListFiles(Folder())) Read(name);
}

void QelAchievementsManager::Read(const std::string& fileName) {
    const auto text = ReadText(Folder() + "/" + fileName);
    if (!text) return;
    const std::string id = fileName.substr(0, fileName.rfind('.'));
    QelAchievement record = QelAchievement::Parse(*text);
    // The file's name decides, not the id inside: the record is kept under the name even when the
    // two differ.
    if (record.id != id) LogError("Badly formated achievement file, ids dont match ", record.id, " and ", id);
    achievementsByID.insert_or_assign(id, std::move(record));
}

void QelAchievementsManager::OnDestroy() {
    // A surplus manager that removed itself in OnCreate has nothing to save.
    if (instance.Get() == this) Save();
}

void QelAchievementsManager::Save() {
    for (auto& [id, record] : achievementsByID) {
        // A file that names another experience must not take that one's place.
        record.id = id;
        // An id such as "../outside" would lead out of the folder, so its record stays in memory
        // only.
        if (IsSinglePathComponent(id)) record.SaveChangesToFile(Folder() + "/" + id + ".txt");
    }
}

QelAchievement* QelAchievementsManager::GetAchievementByID(const std::string& id, bool createIfNonExistent) {
    if (!instance) return nullptr;
    auto& all = instance->achievementsByID;
    const auto found = all.find(id);
    // Elements of a std::map stay where they are when others are added, so this pointer outlasts
    // later insertions.
    if (found != all.end()) return &found->second;
    return createIfNonExistent ? &all.emplace(id, QelAchievement(id)).first->second : nullptr;
}

void QelAchievementsManager::RegisterExperienceLoaded(const std::string& expID) {
    currentExperience = expID;
    // Saves all modified records, not just that of the experience before.
    if (instance) instance->Save();
}

// The record that a report is about; none after a message where no experience is known.
static QelAchievement* RecordFor(const std::string& expID, const char* what) {
    const std::string& id = expID.empty() ? QelAchievementsManager::currentExperience : expID;
    if (!id.empty()) return QelAchievementsManager::GetAchievementByID(id, true);
    LogError("Tryed to register a ", what, " with invalid empty experience, ignoring it.");
    return nullptr;
}

void QelAchievementsManager::RegisterStepSeen(const std::string& stepID, const std::string& expID) {
    if (QelAchievement* record = RecordFor(expID, "step seen")) record->AddStepSeen(stepID);
}

void QelAchievementsManager::SetLessonStepCount(int stepCount, const std::string& expID) {
    if (QelAchievement* record = RecordFor(expID, "step count")) record->SetAchievementStepCount(stepCount);
}

// ---- the badge ----

void QelAchievementUIHandler::SetScore() {
    // A score of 0.5 gives "50%" and 0.001 gives "0%"; anything below that counts as no score yet.
    const std::string text = lastScoreSeen < 0.001f ? "-" : Concat(int(std::lround(lastScoreSeen * 100)), "%");
    for (const auto& label : scoreTexts) {
        if (label) label->SetText(text);
    }
    if (myAnimator) myAnimator->Play(progressAnimName, progressAnimLayer, lastScoreSeen);
}
