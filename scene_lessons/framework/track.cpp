/*
 * Builds the tree of a track and moves a cursor over its steps. Ownership runs down the tree
 * through the unique_ptr vectors, while Track::AddStep also enters the new step in a flat list and
 * its place there in a map by id. Selection works on that list: an id becomes a place through the
 * map, the place is clamped, and it may then become currentStep. A step added straight to a
 * TrackPart is in neither, so it can't be selected.
 */
#include "scene_lessons/framework/track.h"

#include <algorithm>

#include "engine/core/world.h"
#include "foundation/text/language_manager.h"

TrackNode::TrackNode(const std::string& id, const std::string& scene)
    : id(Trim(id)), sceneId(scene.empty() ? ActiveSceneName() : scene) {}

std::string TrackNode::displayName() const { return LanguageManager::GetMessage("TrackNames" + sceneId, id, "Translation"); }

template <class T>
static std::vector<T*> Pointers(const std::vector<std::unique_ptr<T>>& owned) {
    std::vector<T*> pointers;
    for (const auto& each : owned) pointers.push_back(each.get());
    return pointers;
}

std::vector<TrackStep*> TrackPart::steps() const { return Pointers(_steps); }
std::vector<TrackPart*> TrackLesson::parts() const { return Pointers(_parts); }
std::vector<TrackLesson*> Track::lessons() const { return Pointers(_lessons); }

// ---- building ----

TrackStep* TrackPart::AddStep(const std::string& stepId, const std::string& scene) {
    return _steps.emplace_back(std::make_unique<TrackStep>(stepId, this, scene)).get();
}

TrackPart* TrackLesson::AddPart(const std::string& partId, const std::string& scene) {
    return _parts.emplace_back(std::make_unique<TrackPart>(partId, this, scene)).get();
}

TrackLesson* Track::AddLesson(const std::string& lesson, const std::string& scene) {
    return _lessons.emplace_back(std::make_unique<TrackLesson>(lesson, this, scene)).get();
}

TrackPart* Track::AddPart(const std::string& partId, const std::string& scene) {
    return _lessons.empty() ? nullptr : _lessons.back()->AddPart(partId, scene);
}

TrackStep* Track::AddStep(const std::string& stepId, const std::string& scene) {
    const auto parts = _lessons.empty() ? std::vector<TrackPart*>() : _lessons.back()->parts();
    if (parts.empty()) return nullptr;
    const std::string name(Trim(stepId));
    std::string unique = name;
    // Tries numbers until the id is free: a second "Atria" becomes "Atria@01", the tenth repeat
    // "Atria@10". Otherwise the map would lead to the later step and the earlier one couldn't be
    // found by id.
    for (int number = 1; stepsId.contains(unique); ++number) unique = Concat(name, number < 10 ? "@0" : "@", number);
    // The size before push_back is the place the step is about to get.
    stepsId[unique] = int(stepsList.size());
    stepsList.push_back(parts.back()->AddStep(unique, scene));
    return stepsList.back();
}

// ---- the selected step ----

TrackStep* Track::SelectStep(const std::string& stepId, bool select) {
    const auto found = stepsId.find(stepId);
    return found == stepsId.end() ? nullptr : SelectStep(found->second, select);
}

TrackStep* Track::SelectStep(int index, bool select) {
    if (stepsList.empty()) return nullptr;
    // std::clamp needs a range that isn't reversed, hence the check for an empty list above. With
    // three steps, 99 gives place 2 and -1 gives 0.
    index = std::clamp(index, 0, int(stepsList.size()) - 1);
    if (select) currentStep = index;
    return stepsList[index];
}

std::string Track::CurrentStepIDIncludingInit() {
    // Must come before Current(), which would clamp -1 to 0 and name the first step.
    if (currentStep < 0) return "init";
    const TrackStep* current = Current();
    return current ? current->id : "";
}

int Track::GetIndex(const std::string& stepId) const {
    const auto found = stepsId.find(stepId);
    return found == stepsId.end() ? 0 : found->second;
}

std::vector<std::string> Track::GetAllStepIds() const {
    std::vector<std::string> ids;
    for (const TrackStep* step : stepsList) ids.push_back(step->id);
    return ids;
}

std::string Track::GetStartingScene() const { return stepsList.empty() ? "" : stepsList.front()->sceneId; }
