/*
 * Decides which edition the app opens as and puts that edition's home screen into its home scene.
 * Each manager checks itself against the configuration when it is created; the first one that fits
 * becomes current and survives scene changes, and the others destroy their objects. The chosen one
 * then points the rest of the app at its home scene and listens for loaded scenes, so that the
 * home is built anew each time that scene opens.
 */
#include "editions/home/edition_home.h"

#include <algorithm>
#include <vector>

#include "editions/branding/institution.h"
#include "editions/first_run/onboarding.h"
#include "engine/core/world.h"
#include "foundation/core/configuration.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/viewer_selection.h"

REGISTER_COMPONENT(EditionHome, FIELD(mainMenuPrefab));

Ref<EditionHome> EditionHome::current;

static constexpr const char* kKey = "edition";

// All managers of the scene are there before the first one is made, so that a name which none of them has shows.
static bool IsKnown(const std::string& name) {
    const auto all = FindComponents<EditionHome>();
    return std::ranges::any_of(all, [&](const EditionHome* each) { return each->GetEdition().name == name; });
}

static bool IsChosen(const Edition& edition) {
    // Without a setting every manager fits, so the first one created wins. A name that some
    // manager bears rules out the others; a name that none bears lets the first one through with
    // an error in the log.
    if (!ConfigurationHandler::HasConfig(kKey)) return true;
    const std::string name = ConfigurationHandler::GetPropertyRawValue(kKey);
    if (name == edition.name) return true;
    if (IsKnown(name)) return false;
    LogError("There is no edition \"", name, "\"; the app opens as ", edition.name);
    return true;
}

// The configuration says whose app this is; without a word of it the institution stays that was chosen before.
static void ApplyInstitution() {
    const bool isSet = ConfigurationHandler::HasConfig("institution");
    const std::string institution = isSet ? ConfigurationHandler::GetPropertyRawValue("institution") : "";
    // An empty value counts like a missing one.
    if (institution.empty()) {
        WhitelabelSupportManager::GetInstitution();
    } else {
        WhitelabelSupportManager::SetNewInstitution(institution);
    }
}

void EditionHome::OnCreate() {
    // Once current is set, the later managers go without looking at the configuration, so an
    // unknown name is logged once.
    if (current || !IsChosen(GetEdition())) return object->Destroy();
    current = this;
    object->KeepAcrossScenes();
    OnSceneLoaded().Add(this, [this](const std::string&) { NewSceneLoaded(); });
    const std::string& scene = GetEdition().homeScene;
    ViewerSelection::returnScene = scene;
    // A list with fewer than two scenes is left as it is, since there is no second place to fill.
    if (auto scenes = BuildScenes(); scenes.size() > 1) {  // scene lessons go home to the second one
        scenes[1] = scene;
        SetBuildScenes(std::move(scenes));
    }
    if (auto* start = FindComponent<QelOnboardingManager>()) {
        // A scene name that was set on the onboarding itself takes precedence.
        if (start->mainSceneName.empty()) start->mainSceneName = scene;
        start->offersSignIn = !GetEdition().asksWhoIsThere;
    }
    if (!GetEdition().app.empty()) ConfigurationHandler::appName = GetEdition().app;
    ApplyInstitution();
    // Comes last, so that a derived manager finds current, the app's name and the institution
    // already settled.
    OnChosen();
}

void EditionHome::NewSceneLoaded() {
    const Edition& edition = GetEdition();
    // Every loaded scene is reported here, lessons included, but only the home scene gets a
    // screen.
    if (ActiveSceneName() != edition.homeScene) return;
    OnHomeOpens();
    SceneObject* parent = QelMCManager::ContentObject();
    if (!mainMenuPrefab || !parent) return LogError(edition.homeScene, " has no place or no template for its home screen");
    SceneObject* home = mainMenuPrefab->Copy(parent);
    home->SetName(edition.homeObject);
    OnHomeMade(home);
}
