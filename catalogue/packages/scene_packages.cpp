/*
 * Places the objects of packages in a scene and shares pictures among those who read them from
 * files. A routine for each id waits until the catalogue knows it, has the package load, and
 * copies the prefab once loading is done. The picture cache works apart from this and needs its
 * component in the scene before the first read.
 */
#include "catalogue/packages/scene_packages.h"

#include "catalogue/packages/remote_objects_manager.h"
#include "engine/platform/files.h"

REGISTER_COMPONENT(LoadRemoteObjects, FIELD(remoteObjectsToLoad));
REGISTER_COMPONENT(QelSceneSharableAssetManager);

// ---- objects ----

void LoadRemoteObjects::OnStart() {
    for (const std::string& id : remoteObjectsToLoad) StartRoutine(WaitForSetupAndLoad(id));
}

// The catalogue may still be asking the server.
Routine LoadRemoteObjects::WaitForSetupAndLoad(std::string id) {
    // At most 25 waits of 0.2 s, about five seconds; an id that is already known goes on without
    // waiting.
    for (int tries = 0; tries < 25 && !RemoteObjectsManager::HasRemoteObjectConfig(id); ++tries) co_await Seconds(0.2f);
    if (!RemoteObjectsManager::HasRemoteObjectConfig(id)) {
        LogWarning("Could not find remote object ", id);
        co_return;
    }
    RemoteObjectsManager::GetRemoteObjectConfig(id)->LoadObject(
        {this, [this, id] { DoneLoadingObjec(id); }}, {this, [](const std::string& error) { LogWarning("Error loading: ", error); }},
        {this, [id](float progress) { LogInfo("Loading ", id, ": ", progress); }});
}

void LoadRemoteObjects::DoneLoadingObjec(const std::string& id) {
    LogInfo("Finished loading ", id, " will instantiate asset.");
    RemoteObjectsManager::GetRemoteObjectConfig(id)->GetPrefab({this, [](SceneObject* prefab) {
        if (prefab) prefab->Copy();
    }});
}

// ---- pictures ----

Ref<QelSceneSharableAssetManager> QelSceneSharableAssetManager::instance;

std::shared_ptr<Texture> QelSceneSharableAssetManager::GetTexture2DFromFile(const std::string& path) {
    if (!instance) {
        LogError("TRYING TO USE CACHE ASSET MANAGER IN WRONG SCENE");
        return nullptr;
    }
    // The entry is made before the file is read, so a missing or unreadable picture leaves a null
    // that later calls return without another try.
    const auto [found, isNew] = instance->textureCache.try_emplace(path);
    if (!isNew) return found->second;
    const auto bytes = ReadBytes(path);
    if (bytes) found->second = RemoteObjectSetupConfig::LoadTexture2DFromFile(*bytes);
    return found->second;
}
