/*
 * Fetches two bundles one after the other and opens the first scene of the second, with the first
 * as its context. Loading starts with the component, and OpenScene follows by itself once both are
 * there. The context is shared with the bundle manager, where other tools can find it.
 */
#include "developer_tools/bundle_tester.h"

#include "catalogue/bundles/bundle_manager.h"
#include "engine/core/world.h"

REGISTER_COMPONENT(ZZZTesterOfLegacyClasses, FIELD(pathToAssetBundleContext), FIELD(pathToAssetBundle), METHOD(OpenScene), METHOD(ClearCache));

// A reference, not a copy: what OpenScene assigns here changes the bundle manager's own variable.
std::shared_ptr<AssetBundle>& ZZZTesterOfLegacyClasses::loadedContext = QelMCBundleManager::contextOfDevelopers;

Routine ZZZTesterOfLegacyClasses::LoadBoth() {
    bundieContext = bundie = nullptr;
    co_await BundleDownloadOrLoadFromCache(pathToAssetBundleContext, {this, [this](std::shared_ptr<AssetBundle> loaded) { bundieContext = loaded; }});
    // A failed load logs its error and never calls the listener, so a null here means failure and
    // the second bundle is not asked for.
    if (!bundieContext) co_return;
    co_await BundleDownloadOrLoadFromCache(pathToAssetBundle, {this, [this](std::shared_ptr<AssetBundle> loaded) {
        bundie = loaded;
        OpenScene();
    }});
}

Routine ZZZTesterOfLegacyClasses::BundleDownloadOrLoadFromCache(std::string remoteURL, LoadListener loadListener) {
    LogInfo("******** Loading from ", remoteURL, " to memory, from internet");
    const BundleLoad load(remoteURL, 1);
    co_await load;
    if (load.Bundle()) {
        loadListener(load.Bundle());
    } else {
        LogWarning("Got an ERROR: ", load.Error());
    }
}

static std::string Describe(const std::shared_ptr<AssetBundle>& bundle) {
    return bundle ? Concat("a bundle of ", bundle->AssetFiles().size(), " files") : "none";
}

void ZZZTesterOfLegacyClasses::OpenScene() {
    // Set before LoadScene, so that the context is in place when the new scene starts. It changes
    // even if no scene is found below.
    loadedContext = bundieContext;
    LogInfo("Got a context: ", Describe(loadedContext));
    if (!bundie || bundie->SceneNames().empty()) return LogWarning("ZZZTesterOfLegacyClasses: there is no scene in ", pathToAssetBundle);
    const std::string scene = bundie->SceneNames().front();
    LogInfo("Loading ", scene);
    LoadScene(scene);
}

void ZZZTesterOfLegacyClasses::ClearCache() {
    ClearBundleCache();
    LogInfo("Caching cleared.");
}
