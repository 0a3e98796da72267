// How a package gets onto the device, into memory, and away again.
#include <algorithm>
#include <set>

#include "catalogue/packages/remote_objects_manager.h"
#include "engine/content/zip.h"
#include "engine/data/template.h"
#include "engine/platform/address.h"
#include "engine/web/request.h"
#include "foundation/core/configuration.h"

using Config = RemoteObjectSetupConfig;

// ---- where it comes from ----

static std::string Bucket() { return ConfigurationHandler::GetPropertyRawValue("remoteFileBucketURL"); }

// Version 3 of "moon" lies at moon/3/, then the platform, then moon. Legacy bundles have a folder
// for each platform and no version in their address.
std::string Config::GetBundleURL() const {
    const std::string platform = ConfigurationHandler::GetPlatformName(), id = EscapeUrl(packageName);
    if (IsTagged("legacy")) return Concat(Bucket(), "legacy-bundles/", platform, "/", id);
    return Concat(Bucket(), id, "/", version, "/", platform, "/", id);
}

std::string Config::GetServerPathForZipFile() const {
    const std::string id = EscapeUrl(packageName);
    // The archive is the same for each platform: version 3 of "moon" is moon/3/moon.zip.
    return Concat(Bucket(), id, "/", version, "/", id, ".zip");
}

// ---- holding ----

void Config::LoadObject(Callback<> doneListener, Callback<const std::string&> failedListener,
                        Callback<float> progressListener) {
    // A newer version may have been announced while this one was on its way.
    if (loadedInMemory && type != Asset && localFileVersion != version) ForgetBundle();
    // Each successful request counts as one requester and is given back with one UnloadObject. For
    // a package in memory the listener runs before this call returns, and the other two listeners
    // are not used.
    if (loadedInMemory) {
        ++requesters;
        return doneListener();
    }
    // Listeners are added before anything starts, so those who join a running download are told of
    // its end like the first, and an early failure reaches them too.
    if (doneListener) doneListeners.Add(std::move(doneListener));
    if (failedListener) failedListeners.Add(std::move(failedListener));
    if (progressListener) progressListeners.Add(std::move(progressListener));
    if (++requesters > 1) return;  // it is on its way
    requesters = 1;
    if (!RemoteObjectsManager::instance) return FailLoading("Calling RemoteObjectManager without an existing instance!");
    // LoadDependency stops waiting when it sees this flag, so a failure from an earlier try must
    // not remain.
    hasFailed = false;
    loadingProgress = 0;
    // The routine belongs to the manager, so the download goes on when the card that asked for it
    // is gone.
    loading = RemoteObjectsManager::instance->StartRoutine(BundleDownloadOrLoadFromCache(this));
}

void Config::UnloadObject() {
    if (!loadedInMemory) {
        return LogWarning("Requesting to unload an object that is not on memory. This could lead to unexpected behavior.");
    }
    // With three requesters the first two calls just lower the count, and the third lets the
    // bundle go.
    if (--requesters > 0) return;
    ForgetBundle();
    loadingProgress = 0;
}

// Lets go whatever the count says, for a newer version or a removal. The member is emptied before
// the bundle is unloaded, so this package no longer hands it out.
void Config::ForgetBundle() {
    requesters = 0;
    loadedInMemory = false;
    if (const auto bundle = std::exchange(myBundle, nullptr)) bundle->Unload();
}

// Each listener is told of one download. The lists are emptied first, since listeners may ask for the next one.
void Config::FinishLoading(int loadedVersion) {
    loadingProgress = 1;
    const auto progress = std::exchange(progressListeners, {});
    const auto done = std::exchange(doneListeners, {});
    failedListeners = {};
    // The state is set before the listeners run, since they may call GetPrefab or LoadObject at
    // once, and both read it. The version is the one that was loaded, which may be older than the
    // one announced by now.
    loadedInMemory = true;
    localFileVersion = loadedVersion;
    SaveFileDescription();
    progress(1);
    done();
}

void Config::FailLoading(const std::string& error) {
    loadingProgress = 0;
    // The count goes back to 0, so the next LoadObject starts a new download instead of waiting
    // for this one.
    requesters = 0;
    hasFailed = true;
    const auto failed = std::exchange(failedListeners, {});
    doneListeners = {};
    progressListeners = {};
    failed(error);
}

void Config::StopLoading(const std::string& reason) {
    if (!loading.IsRunning()) return;
    loading.Stop();
    // A stopped routine can't clear this link itself, and a stale one could make another package
    // look as if it were in a circle. FailLoading then tells those who wait, as the routine no
    // longer will.
    waitingFor = nullptr;
    FailLoading(reason);
}

// ---- fetching ----

void Config::TellProgress() { progressListeners(loadingProgress / float(dependencies.size() + 1)); }

// Progress counts one unit for each dependency and one for the package itself. With two
// dependencies, one done and the other half done make 1.5, which listeners hear as 1.5 / 3 = 0.5.
Routine Config::BundleDownloadOrLoadFromCache(Ref<Config> config) {
    // A copy, since the list may change while the loop waits.
    const std::vector<std::string> needed = config->dependencies;
    for (const std::string& id : needed) {
        co_await LoadDependency(config, id);
        // The package may be gone after a wait, so the reference is checked before it is used
        // again; the routines below do the same.
        if (!config) co_return;
    }
    if (config->type == Asset) {
        co_await DownloadBundle(config);
    } else {
        co_await DownloadZip(config);
    }
}

// Two packages that need each other would wait without end.
bool Config::IsWaitingFor(const Config* other) const {
    // Follows the chain from this package on: if moon waits for ball and ball waits for sea, moon
    // is waiting for all of them. It begins with the package itself, so one that lists itself as a
    // dependency is found too.
    for (const Config* config = this; config; config = config->waitingFor) {
        if (config == other) return true;
    }
    return false;
}

Routine Config::LoadDependency(Ref<Config> config, std::string id) {
    const float base = config->loadingProgress;
    const bool isKnown = RemoteObjectsManager::HasRemoteObjectConfig(id);
    Ref<Config> dependency = isKnown ? RemoteObjectsManager::GetRemoteObjectConfig(id) : nullptr;
    if (!dependency) {
        LogError("Unexpected null dependency config in dependency list, ignoring it, could lead to errors: ", id);
    } else if (dependency->IsWaitingFor(config)) {
        LogWarning("RemoteObjectSetupConfig: ", config->packageName, " and ", id, " need each other");
    } else {
        // Set before the dependency starts, so that its own dependencies find this link when they
        // check for a circle.
        config->waitingFor = dependency;
        dependency->LoadObject();
        // Ends when the dependency is loaded, has failed or is gone; a failure alone would never
        // set loadedInMemory.
        while (dependency && !dependency->loadedInMemory && !dependency->hasFailed) {
            co_await NextFrame();
            if (!config || !dependency) break;
            // The dependency's own units are scaled to one: 1.5 of its 2 units add 0.75 here.
            config->loadingProgress = base + dependency->loadingProgress / float(dependency->dependencies.size() + 1);
            config->TellProgress();
        }
        const bool isLoaded = dependency && dependency->loadedInMemory;
        // Gives back the requester that LoadObject counted above: the dependency has to be on the
        // device, not in memory. After a failure the count is 0 already, so there is nothing to
        // give back.
        if (isLoaded) dependency->UnloadObject();
        if (!config) co_return;
        config->waitingFor = nullptr;
        // A dependency that can't be had is logged and passed over; the package itself still
        // loads.
        if (!isLoaded) {
            LogError("Unexpected error in loading dependency ", id, ". Ignoring it. Could lead to errors");
        }
    }
    // A dependency that was skipped or failed also counts as a full unit, so the progress still
    // reaches its end.
    config->loadingProgress = base + 1;
    config->TellProgress();
}

Routine Config::DownloadZip(Ref<Config> config) {
    const std::string address = config->GetServerPathForZipFile(), archive = config->GetZipFilePath();
    const std::string folder = config->GetFilesFolder();
    // Kept from the start, together with the address made from it, since a newer version may be
    // announced before the archive is here.
    const int version = config->version;
    const float base = config->loadingProgress;
    WebRequest request(WebCall::Get(address).IntoFile(archive));
    while (!request.IsDone()) {
        co_await NextFrame();
        if (!config) co_return;
        config->loadingProgress = base + request.Progress();
        config->TellProgress();
    }
    std::string error = request.Error();
    if (request.Succeeded()) {
        // The work runs beside the frames and may outlast the package, so it holds copies of the
        // paths and does not touch the package.
        const auto unpack = [archive, folder] {
            std::string problem;
            // An archive that can't be unpacked is removed, so that it does not stay on the
            // device.
            if (!ExtractZip(archive, folder, &problem)) DeleteFile(archive);
            return problem;
        };
        error = co_await InBackground<std::string>(unpack);
    }
    if (!config) co_return;
    // An empty text means success, for the download and the unpacking alike.
    if (error.empty()) {
        config->FinishLoading(version);
    } else {
        LogWarning("Got an error on ", address, ":\n", error);
        config->FailLoading(error);
    }
}

Routine Config::DownloadBundle(Ref<Config> config) {
    const float base = config->loadingProgress;
    const BundleLoad load(config->GetBundleURL(), config->version);
    while (!load.IsDone()) {
        co_await NextFrame();
        if (!config) co_return;
        config->loadingProgress = base + load.Progress();
        config->TellProgress();
    }
    if (load.Bundle()) {
        // Stored before FinishLoading, whose listeners may ask for the prefab straight away.
        config->myBundle = load.Bundle();
        config->FinishLoading(load.Version());
    } else {
        LogWarning("--------- Got an error on asset bundle request: ", load.Error());
        config->FailLoading(load.Error());
    }
}

// ---- what a loaded bundle holds ----

void Config::GetPrefab(Callback<SceneObject*> callback, Callback<float> progressListener) {
    RemoteObjectsManager* manager = RemoteObjectsManager::instance;
    // An override comes first, even when the package is not loaded.
    if (SceneObject* object = manager ? manager->GetObjOverrideIfAvailable(prefabName) : nullptr) {
        LogWarning("*** Using local override object -- for testing -- ", prefabName);
        return callback(object);
    }
    // Packages that come as an archive have no bundle, so asking one of them for a prefab ends
    // here with null, even when it is loaded.
    if (!manager || !loadedInMemory || !myBundle) {
        LogWarning("Requesting object of undownloaded bundle, this is not permited, request download first.");
        return callback(nullptr);
    }
    // The routine gets its own share of the bundle, so the bundle object stays alive during the
    // wait even if the package forgets it.
    manager->StartRoutine(WaitForResourceToLoadAndCallback(myBundle, prefabName, std::move(callback), std::move(progressListener)));
}

Routine Config::WaitForResourceToLoadAndCallback(std::shared_ptr<AssetBundle> bundle, std::string name,
                                                 Callback<SceneObject*> callback, Callback<float> progressListener) {
    const auto request = bundle->Request(typeid(Template), name);
    while (!IsFinished(*request)) {
        progressListener(ProgressOf(*request));
        co_await NextFrame();
    }
    progressListener(1);
    // The template is looked up after the request has finished.
    callback(bundle->FindTemplate(name));
}

OverrideObject Config::FindInBundle(const std::type_info& kind, const std::string& name) {
    // Without a bundle the answer is empty and nothing is logged; a name that a loaded bundle
    // lacks is logged.
    if (!myBundle) return {};
    OverrideObject found;
    if (kind == typeid(SceneObject)) {
        found.prefab = myBundle->FindTemplate(name);
    } else {
        found.asset = myBundle->Find(kind, name);
    }
    if (found.IsEmpty()) LogError("Trying to load ", name, " from bundle ", packageName, ". It is null.");
    return found;
}

// ---- away again ----

void Config::DeleteBundleFromLocalStorage() {
    // Comes first, since a running download could put the files back after they are deleted. Those
    // who wait for it hear of a failure with this reason.
    StopLoading(packageName + " was removed from this device.");
    if (type == Asset) {
        RemoveCachedBundles(packageName);
    } else {
        DeleteFile(GetZipFilePath());
    }
    // Marks that no version is here; it is set before SaveFileDescription, so that the saved
    // description says so too.
    localFileVersion = -1;
    ForgetBundle();
    SaveFileDescription();
}

using Records = std::vector<Config*>;

// Adds what the packages of these ids need, and what that needs, each once.
static void AddWithNeeds(const std::vector<std::string>& ids, Records& records) {
    for (const std::string& id : ids) {
        Config* record = RemoteObjectsManager::HasRemoteObjectConfig(id) ? RemoteObjectsManager::GetRemoteObjectConfig(id) : nullptr;
        if (!record || std::ranges::find(records, record) != records.end()) continue;
        // Added before its own needs are followed, so packages that need each other end the
        // recursion at the check above. Ids that the catalogue doesn't know are passed over.
        records.push_back(record);
        AddWithNeeds(record->dependencies, records);
    }
}

// Removes the package along with what no other experience on this device needs. If moon needs ball
// and sea, and heart, which is here too, needs ball, then sea and moon are deleted and ball stays.
void Config::UninstallExperience() {
    LogInfo("******* Uninstalling: ", packageName);
    Records unneeded, needed;
    AddWithNeeds(dependencies, unneeded);
    for (const Config* other : RemoteObjectsManager::GetAllRemoteObjects()) {
        // Just experiences with a local bundle count as users; an asset does not keep its
        // dependencies here by itself.
        if (other != this && other->HasLocalBundle() && other->type == Experience) AddWithNeeds(other->dependencies, needed);
    }
    for (Config* record : needed) {
        if (std::erase(unneeded, record)) LogInfo("--------------- SKIP: ", record->packageName);
    }
    // A circle of dependencies can bring the package into its own list; it is taken out because it
    // is deleted last, on its own.
    std::erase(unneeded, this);
    for (Config* record : unneeded) record->DeleteBundleFromLocalStorage();
    DeleteBundleFromLocalStorage();
}
