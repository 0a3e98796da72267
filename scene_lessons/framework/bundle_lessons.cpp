/*
 * Gets a bundled lesson ready and then opens its scene. The loader hands its names to
 * PrepareToLoad, which drops bundles no longer needed and sets up the app's tracks, before it
 * loads the scene and destroys its own object. The current bundle names are static, so they
 * outlast the scenes.
 */
#include "scene_lessons/framework/bundle_lessons.h"

#include "catalogue/bundles/bundle_manager.h"
#include "scene_lessons/framework/track_manager.h"

REGISTER_COMPONENT(TrackInitializer);
REGISTER_COMPONENT(LegacyBundleSceneLoader, FIELD(appName), FIELD(sceneName), FIELD(sceneBundleName), FIELD(contextBundleName));

Ref<TrackInitializer> TrackInitializer::instance;

void TrackInitializer::OnCreate() {
    if (instance) return object->Destroy();
    instance = this;
}

// Only notes the next name; loading is left to others. Going from scene bundle A with context C to
// B with C unloads A and keeps C.
static void UseBundle(std::string& current, const std::string& next) {
    if (current == next) return;
    if (!current.empty()) QelMCBundleManager::UnloadBundle(current);
    current = next;
}

void TrackInitializer::PrepareToLoad(const std::string& appName, const std::string& sceneBundle, const std::string& contextBundle) {
    UseBundle(currentSceneBundle, sceneBundle);
    UseBundle(currentContextBundle, contextBundle);
    TrackManager::ResetLoadScene();
    TrackManager::AddTracks("Tracks/Tracks" + appName);
    TrackManager::ClearLoadedTracks();
}

void LegacyBundleSceneLoader::OnStart() {
    LogInfo("Loading scene ", sceneName, " of app ", appName);
    TrackInitializer::PrepareToLoad(appName, sceneBundleName, contextBundleName);
    QelMCBundleManager::LoadSceneFromBundle(sceneBundleName, sceneName);
    object->Destroy();
}
