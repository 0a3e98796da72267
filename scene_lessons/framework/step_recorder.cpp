/*
 * Counts how often the steps of each scene were entered and keeps the counts in a text file. The
 * recorder subscribes to the TrackManager when it is first asked for, and then reads the stored
 * record. Counts lie in nested lists, by scene and then by step. Serialize writes them with
 * separators between scenes, steps and counts, and Restore takes that text apart again.
 */
#include "scene_lessons/framework/step_recorder.h"

#include <algorithm>
#include <cctype>

#include "engine/platform/files.h"
#include "scene_lessons/framework/plain_id.h"
#include "scene_lessons/framework/track_manager.h"

REGISTER_COMPONENT(StepRecorderCallerOnDestroy, OPEN_TO_CONTENT);

static std::string RecordPath() { return Concat(PersistentFolder(), "/", StepRecorder::persistFile); }

StepRecorder& StepRecorder::GetRecorder() {
    // Made on first use and never deleted, so the listener registered with the TrackManager
    // doesn't lose its target at exit.
    static auto* recorder = new StepRecorder;
    return *recorder;
}

StepRecorder::StepRecorder() {
    TrackManager::Instance().onEnterStep.Add(this, [this](TrackStep* step) { AddView(step->id, step->sceneId); });
    RestoreUse();
}

// ---- counting ----

template <class Entries>
static auto Find(Entries& entries, const std::string& name) {
    return std::ranges::find(entries, name, [](const auto& entry) { return entry.first; });
}

// Adds a missing scene or step with a count of 0. The reference holds until the next insertion,
// which may move the entries.
int& StepRecorder::CountOf(const std::string& stepID, const std::string& sceneID) {
    auto scene = Find(viewCount, sceneID);
    if (scene == viewCount.end()) scene = viewCount.insert(scene, {sceneID, {}});
    Counts& counts = scene->second;
    auto step = Find(counts, stepID);
    if (step == counts.end()) step = counts.insert(step, {stepID, 0});
    return step->second;
}

// Unlike CountOf it adds nothing, so asking about an unknown step leaves the record unchanged.
int StepRecorder::GetView(const std::string& stepId, const std::string& scene) const {
    const auto counts = Find(viewCount, scene);
    if (counts == viewCount.end()) return 0;
    const auto step = Find(counts->second, stepId);
    return step == counts->second.end() ? 0 : step->second;
}

bool StepRecorder::IsPartViewed(const TrackPart* part) const {
    // A quiz step "UboQuiz1" also needs a count for "UboQuiz1Answer". A part without steps counts
    // as viewed.
    return std::ranges::all_of(part->steps(), [&](const TrackStep* step) {
        const bool isQuiz = step->id.find("UboQuiz") != step->id.npos;
        return GetView(step->id, part->sceneId) && (!isQuiz || GetView(step->id + "Answer", part->sceneId));
    });
}

// ---- the file ----

std::string StepRecorder::Serialize() {
    std::string text;
    for (const auto& [scene, counts] : viewCount) {
        text += trackDiv + scene;
        for (const auto& [step, count] : counts) text += Concat(stepDiv, step, countDiv, count);
    }
    return text;
}

// Repeated steps have a number behind the same sign that parts the steps: "Atria@01".
static bool IsNumberOfRepeatedStep(std::string_view piece) {
    // Two digits are required. The cast is needed because isdigit is undefined for negative char
    // values.
    return piece.size() > 1 && std::isdigit(uint8_t(piece[0])) && std::isdigit(uint8_t(piece[1]));
}

void StepRecorder::Restore(const std::string& serial) {
    for (const std::string_view track : Split(serial, trackDiv)) {
        auto pieces = Split(track, stepDiv);
        // Doubled separators leave empty pieces; without them the first piece is the scene and the
        // rest are steps.
        std::erase(pieces, "");
        if (!pieces.empty() && IsPlainId(pieces[0], "StepRecorder")) RestoreScene(std::string(pieces[0]), pieces);
    }
}

// Rejoins names that the split has cut. For "Atria@01" with a count of 3, the piece "Atria" has no
// count and is held in `begun`; the next piece starts with "01", so both are joined to "Atria@01"
// and 3 is stored.
void StepRecorder::RestoreScene(const std::string& scene, const std::vector<std::string_view>& pieces) {
    std::string begun;  // a step's name whose number comes next
    for (size_t i = 1; i < pieces.size(); ++i) {
        const bool goesOn = !begun.empty() && IsNumberOfRepeatedStep(pieces[i]);
        const std::string piece = goesOn ? Concat(begun, stepDiv, pieces[i]) : std::string(pieces[i]);
        const auto parts = Split(piece, countDiv);
        const auto count = parts.size() > 1 ? ParseInt(parts[1]) : std::nullopt;
        // Either a held name isn't followed by its number, or the count is no integer. The loop
        // warns and goes on with the next piece.
        const bool isDamaged = (!begun.empty() && !goesOn) || (parts.size() > 1 && !count);
        if (isDamaged) LogWarning("StepRecorder: the record of scene ", scene, " is damaged near ", piece);
        begun = parts.size() < 2 ? piece : "";
        // The count is set, not added, so restoring the same text twice changes nothing.
        if (count && IsPlainId(parts[0], "StepRecorder")) CountOf(std::string(parts[0]), scene) = *count;
    }
}

void StepRecorder::StoreUse() { WriteText(RecordPath(), Serialize()); }

void StepRecorder::RestoreUse() {
    std::string reason = "there is no file yet";
    if (const auto text = ReadText(RecordPath(), &reason)) {
        Restore(*text);
    } else {
        LogWarning("Fail to Restore Step Records ", reason);
    }
}
