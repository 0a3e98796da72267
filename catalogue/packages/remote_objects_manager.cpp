#include "catalogue/packages/remote_objects_manager.h"

#include <algorithm>

#include "engine/platform/files.h"

REGISTER_COMPONENT(RemoteObjectsManager, ORDER(-600));

Ref<RemoteObjectsManager> RemoteObjectsManager::instance;

void RemoteObjectsManager::OnCreate() {
    if (instance) return object->Destroy();
    instance = this;
    object->KeepAcrossScenes();
    const std::string folder = PersistentFolder() + RemoteObjectSetupConfig::kConfigFolder;
    for (const std::string& file : ListFiles(folder, "_Description.txt")) {
        auto config = std::make_unique<RemoteObjectSetupConfig>(ReadText(folder + file).value_or(""));
        if (IsUsablePackageName(config->packageName)) objects.push_back(std::move(config));
    }
}

RemoteObjectSetupConfig* RemoteObjectsManager::Find(const std::string& packageID) const {
    const auto found = std::ranges::find_if(objects, [&](const auto& config) { return config->packageName == packageID; });
    return found == objects.end() ? nullptr : found->get();
}

RemoteObjectSetupConfig* RemoteObjectsManager::GetRemoteObjectConfig(const std::string& packageID) {
    if (!instance) {
        LogError("Calling RemoteObjectManager without an existing instance!");
        return nullptr;
    }
    RemoteObjectSetupConfig* config = instance->Find(packageID);
    if (!config) LogError("Requesting configuration of unexisting RemoteObject! (", packageID, ")");
    return config;
}

bool RemoteObjectsManager::HasRemoteObjectConfig(const std::string& packageID) { return instance && instance->Find(packageID); }
