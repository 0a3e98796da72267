// How the bundles of the list get onto the device, into memory, and into the scene.
#include <algorithm>

#include "catalogue/bundles/bundle_manager.h"
#include "engine/core/paths.h"
#include "engine/core/world.h"
#include "engine/data/template.h"
#include "engine/platform/files.h"
#include "foundation/core/configuration.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/text/translator.h"

// Counted within one run of DownloadAllBundlesInQueue; a new run starts from zero.
static constexpr int kMostAttempts = 3;
static constexpr int kLastPriority = 5;  // beyond it the list's order counts
static constexpr float kAfterFailure = 10;  // seconds

// CheckUpdate does nothing outside these scenes, because it may open the active scene anew.
std::vector<std::string> QelMCBundleManager::scenesWhereUpdateCheckOccurs{"MainSelector", "Selector"};

static std::string ShippedFile(const QelMCBundle& bundle) { return DataFolder() + "/" + bundle.id; }

// Addresses in the list stand below the configured one, unless they are whole.
std::string QelMCBundleManager::CompleteAddress(const std::string& address) {
    // "PLATFORM/heart" gets the configured address in front, while one with "://" stands as it is.
    // The platform's name is put into both.
    const std::string whole = address.find("://") == address.npos ? ConfigurationHandler::GetPropertyRawValue("bundlesURL") + address : address;
    return ReplaceAll(whole, "PLATFORM", ConfigurationHandler::GetPlatformName());
}

// ---- one bundle ----

Routine QelMCBundleManager::BundleDownloadOrLoadFromCache(std::string bundleID, bool keepLoaded, FailureListener failed,
                                                          DoneListener done, ProgressListener progress) {
    // The pointer is kept across the frames of waiting below, so the description must stay in its
    // place in the list until the load has ended.
    QelMCBundle* bundle = GetAssetBundleDescription(bundleID);
    if (!bundle) {
        failed("NON-EXISTENT-BUNDLE");
        co_return;
    }
    // A shipped file serves as long as the list names nothing newer: shipped 2 against remote 3
    // goes to the download.
    const bool isShipped = bundle->IsFileShipped() && bundle->localVersion >= bundle->remoteVersion;
    const BundleLoad load = isShipped ? BundleLoad(ShippedFile(*bundle)) : BundleLoad(CompleteAddress(bundle->remoteURL), bundle->remoteVersion);
    // Set before the first wait, as LoadBundleAndAllDependencies reads the flag straight after it
    // has started this routine.
    bundle->isDownloading = true;
    while (!load.IsDone()) {
        bundle->downloadProgress = load.Progress();
        progress(bundle->downloadProgress);
        co_await NextFrame();
    }
    // From here to the end no frame passes, so whoever waits for this flag finds the installed
    // version and isLoadedInMemory settled.
    bundle->isDownloading = false;
    if (load.Bundle()) {
        const int version = isShipped ? bundle->localVersion : load.Version();
        // The file on the device records the flags and version, so they have to be set before it
        // is saved.
        bundle->SetInstalled(version);
        SaveInstalledBundleFile();
        if (keepLoaded) {
            BundleWasLoaded(*bundle, load.Bundle(), version);
        } else {
            // The queue comes this way: it wants the bundle on the device, not in memory.
            load.Bundle()->Unload();
        }
        done();
        co_return;
    }
    std::string reason = load.Error();
    if (isShipped) {
        reason = "Local streaming bundle load fail for " + ShippedFile(*bundle);
        LogError(reason);
    } else if (bundle->autoLoad && !bundle->isLoadedInMemory) {
        LogWarning("Failed in download core bundle, loading from memory...");
        // A core bundle falls back on its shipped file. The listener still hears of the failure,
        // so isLoadedInMemory, not the listener, tells whether the bundle can be used.
        LoadShippedFile(*bundle);
    }
    failed(reason);
}

// Reports no result: if the file can't be opened, the bundle's state stays as it was and a warning
// is logged.
void QelMCBundleManager::LoadShippedFile(QelMCBundle& bundle) {
    std::string error;
    if (auto content = AssetBundle::Open(ShippedFile(bundle), &error)) {
        BundleWasLoaded(bundle, std::move(content), bundle.localVersion);
    } else {
        LogWarning(error);
    }
}

void QelMCBundleManager::BundleWasLoaded(QelMCBundle& bundle, std::shared_ptr<AssetBundle> content, int version) {
    // Copies the pointer rather than moving it, since the content is searched for translations
    // below. The former bundle is unloaded once the new one has its place.
    const auto former = std::exchange(loadedBundles[bundle.id], content);
    if (former) former->Unload();
    // The version in memory may lag behind installedVersion; ReloadNewerVersion and
    // LoadCoreBundles compare the two.
    loadedBundleVersions[bundle.id] = version;
    bundle.isLoadedInMemory = true;
    for (const std::string& file : content->AssetFiles()) {
        // The extension must be in lower case, while the case of "translations" does not matter.
        // It may stand in a folder or in the file's own name.
        if (!file.ends_with(".xml") || ToLowerAscii(file).find("translations") == file.npos) continue;
        const std::string name = FileName(file.substr(0, file.size() - 4));
        if (const auto text = content->Find<TextAsset>(file)) QelTranslator::AddTranslationFile(name, text->text);
    }
}

void QelMCBundleManager::UnloadBundle(const std::string& bundleID) {
    // Bundles that count as loaded without a file of their own have no entry here and stay usable.
    if (!instance || !instance->loadedBundles.contains(bundleID)) return;
    instance->loadedBundles[bundleID]->Unload();
    instance->loadedBundles.erase(bundleID);
    instance->loadedBundleVersions.erase(bundleID);
    GetAssetBundleDescription(bundleID)->isLoadedInMemory = false;
}

// ---- newer versions ----

static bool IsSceneFromBundles() {
    // One loaded bundle that lists the active scene is enough, whichever bundle it is. Without a
    // manager the answer is no.
    const auto holdsScene = [](const auto& loaded) {
        return std::ranges::find(loaded.second->SceneNames(), ActiveSceneName()) != loaded.second->SceneNames().end();
    };
    const auto manager = QelMCBundleManager::instance;
    return manager && std::ranges::any_of(manager->loadedBundles, holdsScene);
}

// The learner's lesson keeps its version until it is left: with the bundle go the pictures and shapes in the scene.
Routine QelMCBundleManager::ReloadNewerVersion(std::string bundleID) {
    // Brings the new version onto the device without touching the one in memory.
    co_await BundleDownloadOrLoadFromCache(bundleID, false);
    if (IsSceneFromBundles()) co_await Until([] { return !IsSceneFromBundles(); });
    // Looked up after the wait, when the bundle may have been unloaded or renewed by others. With
    // 2 in memory and 3 installed it goes on; with 3 in memory it is done.
    const auto loaded = loadedBundleVersions.find(bundleID);
    if (loaded == loadedBundleVersions.end() || loaded->second >= GetAssetBundleDescription(bundleID)->installedVersion) co_return;
    // keepLoaded leads to BundleWasLoaded, which unloads the old version.
    co_await BundleDownloadOrLoadFromCache(bundleID, true);
}

void QelMCBundleManager::OnPause(bool paused) {
    if (!paused) CheckUpdate();
}

// Works in two steps over separate calls: one asks for a new list, and a later one, when
// updateIsLoaded is set, opens the scene again to show it.
void QelMCBundleManager::CheckUpdate() {
    if (std::ranges::find(scenesWhereUpdateCheckOccurs, ActiveSceneName()) == scenesWhereUpdateCheckOccurs.end()) return;
    if (updateIsLoaded) {
        // Cleared before the scene opens, or the next check would open it once more.
        updateIsLoaded = false;
        if (loadingNewContentScreenGO && QelSceneManager::instance) QelSceneManager::instance->loadingScreen = loadingNewContentScreenGO;
        QelSceneManager::OpenScene(ActiveSceneName());
    } else if (RealTime() > lastUpdateCheck + minTimeBetweenUpdateCheck) {
        // Noted at the start of the request, so a failed one also waits the full interval before
        // the next.
        lastUpdateCheck = RealTime();
        StartRoutine(DownloadRemoteBundleList(true));
    }
}

void QelMCBundleManager::LoadCoreBundles() {
    for (QelMCBundle& bundle : bundles) {
        if (!bundle.autoLoad) continue;
        if (!bundle.isAvailableLocally) {
            LogError("Core bundle ", bundle.id, " is not available locally, consider adding it to StreammingAssets. It will not be loaded automatically.");
            continue;
        }
        // The shipped file goes first, so that something is usable while a newer version loads.
        if (bundle.localVersion >= 0 && bundle.IsFileShipped()) LoadShippedFile(bundle);
        const auto loaded = loadedBundleVersions.find(bundle.id);
        // A bundle without an entry has no version in memory to compare, so its flag decides.
        const bool isNewest = loaded == loadedBundleVersions.end() ? bundle.isLoadedInMemory : loaded->second >= bundle.installedVersion;
        // Fetches only what is already newest on the device. Shipped 2, installed 3, remote 3:
        // version 2 is opened above and 3 replaces it. With remote 4 the shipped one stays for
        // now.
        if (bundle.installedVersion == bundle.remoteVersion && !isNewest) StartRoutine(BundleDownloadOrLoadFromCache(bundle.id, true));
    }
}

// ---- the queue ----

void QelMCBundleManager::CheckAutoDownloadAndUpdateRequired() {
    std::vector<QelMCBundle*> candidates;
    for (QelMCBundle& bundle : bundles) {
        const bool isOutdated = bundle.installedVersion < bundle.remoteVersion;
        // UPDATE_ONLY needs an installed version of at least 1; with -1 or 0 there is nothing to
        // update.
        const bool isWanted = bundle.autoDownload == QelMCBundle::ALL ||
                              (bundle.autoDownload == QelMCBundle::UPDATE_ONLY && bundle.installedVersion >= 1);
        if (isOutdated && isWanted) AddBundleAndDependenciesToList(bundle, candidates);
    }
    // Priorities above 5 compare as 5, and the stable sort keeps equal ones in the order in which
    // they were gathered: 7 before 9 or 9 before 7, as the list has them.
    const auto place = [](const QelMCBundle* bundle) { return std::min(bundle->downloadPriority, kLastPriority); };
    // Runs after the dependencies have taken over lower priorities, so a negative one counts for
    // them as well.
    std::erase_if(candidates, [](const QelMCBundle* bundle) { return bundle->downloadPriority < 0; });
    std::ranges::stable_sort(candidates, {}, place);
    downloadQueue.assign(candidates.begin(), candidates.end());
    StartRoutine(DownloadAllBundlesInQueue());
}

// Goes one level deep: dependencies of dependencies are not followed. A bundle named by several
// others enters the list once.
void QelMCBundleManager::AddBundleAndDependenciesToList(QelMCBundle& bundle, std::vector<QelMCBundle*>& list) {
    const auto add = [&](QelMCBundle* each) {
        if (std::ranges::find(list, each) == list.end()) list.push_back(each);
    };
    add(&bundle);
    for (const std::string& id : bundle.dependencies) {
        QelMCBundle* dependency = GetAssetBundleDescription(id);
        if (!dependency) {
            LogError("Could not find bundle to fulfil dependency ", id, " of ", bundle.id, ". Ignoring it.");
            continue;
        }
        add(dependency);
        // A dependency becomes as urgent as the bundle that needs it: 4 drops to 1 if that bundle
        // has 1. The lower value stays in the description.
        dependency->downloadPriority = std::min(dependency->downloadPriority, bundle.downloadPriority);
    }
}

// A bundle that can't be had goes behind the others, and leaves after some attempts.
Routine QelMCBundleManager::DownloadAllBundlesInQueue() {
    std::map<const QelMCBundle*, int> failures;
    while (!downloadQueue.empty()) {
        co_await Frames(3);
        // LoadBundleAndAllDependencies may have emptied the queue during the wait, and front()
        // needs an entry.
        if (downloadQueue.empty()) co_return;
        QelMCBundle* head = downloadQueue.front();
        while (head->isDownloading) co_await NextFrame();  // for somebody who waits for it
        downloadInProgress = true;
        co_await BundleDownloadOrLoadFromCache(head->id, false);
        downloadInProgress = false;
        // An older version in memory is replaced by a routine of its own, which may wait for a
        // whole lesson without holding up the queue.
        if (loadedBundles.contains(head->id)) StartRoutine(ReloadNewerVersion(head->id));
        // If the head was taken out during the download, pop_front would remove somebody else's
        // bundle.
        if (downloadQueue.empty() || downloadQueue.front() != head) continue;  // a loader has taken it
        downloadQueue.pop_front();
        // The counter rises only when the bundle is not up to date. After the first and second
        // failure it goes to the back; the third drops it.
        if (head->isUpToDate || ++failures[head] == kMostAttempts) continue;
        downloadQueue.push_back(head);
        // The pause holds for the bundles behind it too.
        co_await Seconds(kAfterFailure);
    }
}

// ---- for those who wait ----

void QelMCBundleManager::LoadBundle(const std::string& bundleID, FailureListener failed, DoneListener done, ProgressListener progress) {
    if (!HasAssetBundleDescription(bundleID)) return failed("NON-EXISTENT-BUNDLE");
    // The routine takes its arguments by value, so they live on after this call has returned.
    instance->StartRoutine(instance->LoadBundleAndAllDependencies(bundleID, std::move(failed), std::move(done), std::move(progress)));
}

Routine QelMCBundleManager::LoadBundleAndAllDependencies(std::string bundleID, FailureListener failed, DoneListener done,
                                                         ProgressListener progress) {
    std::vector<std::string> ids = GetAssetBundleDescription(bundleID)->dependencies;
    ids.push_back(bundleID);  // last: its files use what the others hold
    // Checks the whole list before loading anything, so a missing dependency fails without half
    // the work done.
    for (const std::string& id : ids) {
        if (HasAssetBundleDescription(id)) continue;
        failed("NON-EXISTENT-BUNDLE-DEPENDENCY: " + id);
        co_return;
    }
    for (size_t i = 0; i < ids.size(); ++i) {
        QelMCBundle* bundle = GetAssetBundleDescription(ids[i]);
        if (bundle->isLoadedInMemory) continue;
        co_await NextFrame();
        // Spreads progress evenly over the bundles: with three, the second at one half gives (1 +
        // 0.5) / 3 = 0.5.
        const auto tell = [&, i](float share) { progress((float(i) + share) / float(ids.size())); };
        // What the queue or somebody else is fetching now comes from the device afterwards.
        for (; bundle->isDownloading; co_await NextFrame()) tell(bundle->downloadProgress);
        // The wait may have ended with the bundle on the device but not in memory, which is how
        // the queue leaves it.
        if (!bundle->isLoadedInMemory) {
            // Taken from the queue, which would otherwise fetch it a second time;
            // DownloadAllBundlesInQueue notices that its head has changed.
            std::erase(downloadQueue, bundle);
            StartRoutine(BundleDownloadOrLoadFromCache(bundle->id, true));
        }
        for (; bundle->isDownloading; co_await NextFrame()) tell(bundle->downloadProgress);
        // Judged by the flag, so a core bundle that fell back on its shipped file counts as
        // loaded.
        if (bundle->isLoadedInMemory) continue;
        LogError("Failed loading ", bundle->id, ".");
        failed("COULD-NOT-LOAD-BUNDLE: " + bundle->id);
        co_return;
    }
    // Also told when everything was in memory already and no other progress was reported.
    progress(1);
    done();
}

// ---- into the scene ----

void QelMCBundleManager::GetAssetFromBundle(const std::string& bundleID, const std::string& name, Callback<SceneObject*> callback) {
    const QelMCBundle* bundle = GetAssetBundleDescription(bundleID);
    // After this error the callback is not called, so a caller must not wait for it.
    if (!bundle || !bundle->isLoadedInMemory) return LogError("Requesting unloaded/unexistent asset from bundle ", bundleID);
    const auto loaded = instance->loadedBundles.find(bundleID);
    const auto content = loaded == instance->loadedBundles.end() ? nullptr : loaded->second;
    // A loaded bundle without content of its own lies in the app's resources. The folder and the
    // name are joined with nothing between, so localURL has to bring its own separator.
    instance->StartRoutine(WaitForResourceToLoadAndCallback(content, content ? name : bundle->localURL + name, std::move(callback)));
}

Routine QelMCBundleManager::WaitForResourceToLoadAndCallback(std::shared_ptr<AssetBundle> content, std::string name,
                                                             Callback<SceneObject*> callback) {
    // The routine holds its own share of the content, so the bundle object outlives the wait even
    // if it leaves loadedBundles meanwhile.
    const auto request = content ? content->Request(typeid(Template), name) : RequestAsset(typeid(Template), name);
    const auto isFinished = [request] { return IsFinished(*request); };
    co_await Until(isFinished);
    callback(content ? content->FindTemplate(name) : FindTemplate(name));
}

void QelMCBundleManager::LoadSceneFromBundle(const std::string& bundleID, const std::string& sceneName) {
    const QelMCBundle* bundle = GetAssetBundleDescription(bundleID);
    if (!bundle || !bundle->isLoadedInMemory) return LogError("Requesting unloaded/unexistent scene from bundle ", bundleID);
    const auto loaded = instance->loadedBundles.find(bundleID);
    const bool hasScenes = loaded != instance->loadedBundles.end() && !loaded->second->SceneNames().empty();
    // An empty sceneName opens the bundle's first scene, or assetName where the bundle lists no
    // scenes.
    const std::string& first = hasScenes ? loaded->second->SceneNames().front() : bundle->assetName;
    QelSceneManager::OpenScene(sceneName.empty() ? first : sceneName);
}
