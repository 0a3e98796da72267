/*
 * Builds the list from which a teacher picks a lesson plan. OnStart puts a button on the overlay
 * canvas and then has the popup made, which groups the tracks by starting scene and copies a title
 * or button for each entry from templates inside the prefab. A click on an entry closes the popup
 * and passes scene and track to SDLoader. While the popup is open, SDLoader is told to block
 * clicks.
 */
#include "scene_lessons/framework/plan_picker.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/text/language_manager.h"
#include "scene_lessons/framework/sd_loader.h"
#include "scene_lessons/framework/track_manager.h"

REGISTER_COMPONENT(SDPopupCreator);

using TracksOfScene = std::pair<std::string, std::vector<Track*>>;

// Gives null if the resource is missing, which the callers check.
static SceneObject* MakeOnScreen(const char* resource, const char* name) {
    const SceneObject* prefab = StyleManager::GetResource(resource);
    SceneObject* copy = prefab ? prefab->Copy(CanvasManager::GetOverlayCanvasGO()) : nullptr;
    if (copy) copy->SetName(name);
    return copy;
}

static std::string NameOf(const std::string& id, const std::string& file) {
    const std::string name = LanguageManager::GetMessage(file, id, "Translation");
    return name.empty() ? id : name;  // a teacher's plan may come without one
}

// A vector keeps the scenes in the order in which the tracks first mention them.
static std::vector<TracksOfScene> TracksByScene() {
    std::vector<TracksOfScene> groups;
    for (Track* track : TrackManager::Instance().GetAllTracks()) {
        const std::string scene = track->GetStartingScene();
        auto group = std::ranges::find(groups, scene, &TracksOfScene::first);
        // insert may move the groups, so the iterator it returns is the one to go on with.
        if (group == groups.end()) group = groups.insert(group, {scene, {}});
        group->second.push_back(track);
    }
    return groups;
}

void SDPopupCreator::OnStart() {
    buttonSDLoader = MakeOnScreen("LoadSDsButton", "LoadSDButton");
    if (auto* button = buttonSDLoader ? buttonSDLoader->Get<Button>() : nullptr) {
        button->onClick.Add(this, [this] { ShowPopUp(true); });
    }
    // Comes after the button is made, since it decides whether that button is shown.
    CreateSDPopup();
}

void SDPopupCreator::CreateSDPopup() {
    myPopUpPanel = MakeOnScreen("SDPicker", "SDPickerPopUp");
    if (!myPopUpPanel) return;
    if (auto* ground = myPopUpPanel->Get<Button>()) ground->onClick.Add(this, [this] { ShowPopUp(false); });
    myPopUpPanel->SetActive(false);

    const auto groups = TracksByScene();
    // One scene with two tracks is enough: the list then shows the scenes with a single track as
    // well, except the tutorial.
    const bool hasChoice = std::ranges::any_of(groups, [](const TracksOfScene& group) { return group.second.size() > 1; });
    if (buttonSDLoader) buttonSDLoader->SetActive(hasChoice);
    const SceneObject* header = myPopUpPanel->FindWithInactive("SceneDivisor");
    // The templates may be inactive in the prefab, hence the search that includes inactive objects
    // and the SetActive(true) on the copies.
    const SceneObject* button = myPopUpPanel->FindWithInactive("SDButton");
    SceneObject* list = myPopUpPanel->FindWithInactive("Sds");
    if (!hasChoice || !header || !button || !list) return;

    for (const auto& [scene, tracks] : groups) {
        if (scene == "Tutorial") continue;
        SceneObject* title = header->Copy(list);
        title->SetName(scene);
        title->SetActive(true);
        title->GetBelowWithInactive<TextGraphic>()->SetText(NameOf(scene, "SceneNames"));
        for (const Track* track : tracks) AddTrack(*button, *list, *track);
    }
}

void SDPopupCreator::AddTrack(const SceneObject& button, SceneObject& list, const Track& track) {
    SceneObject* entry = button.Copy(&list);
    entry->SetName(track.id);
    entry->SetActive(true);
    // A track such as "default_PlanScene" gets the common text "SDCompleta" instead of a name of
    // its own.
    const bool isWhole = track.id.starts_with("default_");
    entry->GetBelowWithInactive<TextGraphic>()->SetText(
        isWhole ? NameOf("SDCompleta", "SDTerms") : NameOf(track.id, "SDNames_" + GlobalSettings::rawAppName()));
    // Scene and id are copied into the callback, because the click comes long after the reference
    // to the track has gone.
    entry->Get<Button>()->onClick.Add(this, [this, scene = track.GetStartingScene(), id = track.id] { LoadSD(scene, id); });
}

void SDPopupCreator::ShowPopUp(bool show) {
    if (!myPopUpPanel) return;
    SDLoader::BlockClicks(show);
    myPopUpPanel->SetActive(show);
}

void SDPopupCreator::LoadSD(const std::string& scenefile, const std::string& sd) {
    // Closing first also lifts the block on clicks before the new scene is requested.
    ShowPopUp(false);
    SDLoader::OpenSD(scenefile, sd);
}
