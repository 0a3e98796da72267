#pragma once
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "catalogue/bundles/bundle.h"
#include "engine/assets/asset_bundle.h"
#include "engine/core/component.h"

// The older list of bundles, which scene lessons come from: an XML text that ships with the app and is renewed from a
// server. What it names is fetched beside the lessons, loaded with all that it needs, and replaced once a newer list
// tells of newer versions.
//
//   QelMCBundleManager::LoadBundle("Heart", {this, &Loader::Fail}, {this, &Loader::Open});
//   void Loader::Open() { QelMCBundleManager::LoadSceneFromBundle("Heart", ""); }
class QelMCBundleManager : public Component {
public:
    using FailureListener = Callback<const std::string&>;  // gets the reason
    using DoneListener = Callback<>;
    using ProgressListener = Callback<float>;  // from 0 to 1

    static Ref<QelMCBundleManager> instance;
    static std::vector<std::string> scenesWhereUpdateCheckOccurs;

    std::deque<QelMCBundle> bundles;  // in the order they were first read; it only grows
    std::map<std::string, std::shared_ptr<AssetBundle>> loadedBundles;
    std::map<std::string, int> loadedBundleVersions;
    int remoteVersion = 0, localVersion = 0;  // of the stored and of the shipped list
    std::string remoteBundleURL;
    std::deque<QelMCBundle*> downloadQueue;
    bool downloadInProgress = false;
    float minTimeBetweenUpdateCheck = 60;  // seconds
    float lastUpdateCheck = 0;
    bool updateIsLoaded = false;
    Ref<SceneObject> loadingNewContentScreenGO;

    // ---- the list ----
    static bool HasAssetBundleDescription(const std::string& bundleID);
    static QelMCBundle* GetAssetBundleDescription(const std::string& bundleID);  // none for an unknown one
    static std::deque<QelMCBundle>& GetAllBundleDescriptions();
    static int GetXMLVersion(const std::string& xmlText);  // 0 for what is no list
    void ReadBundleList(const std::string& bundleList);
    void SaveInstalledBundleFile() const;

    // ---- bundles in memory ----
    static void LoadBundle(const std::string& bundleID, FailureListener failed, DoneListener done, ProgressListener progress = {});
    static void UnloadBundle(const std::string& bundleID);  // with every object made from it
    static void GetAssetFromBundle(const std::string& bundleID, const std::string& name, Callback<SceneObject*> callback);
    static void LoadSceneFromBundle(const std::string& bundleID, const std::string& sceneName);  // "": its first one
    static void ClearAllLocalBundles();

    // The bundle whose texts and objects older lessons find while developers try them; none in the app.
    static std::shared_ptr<AssetBundle> contextOfDevelopers;
    template <class T>
    static std::shared_ptr<T> GetLoadedResourceFromBundle(const std::string& name) {
        return std::static_pointer_cast<T>(FindInContextOfDevelopers(typeid(T), name));
    }

    Routine BundleDownloadOrLoadFromCache(std::string bundleID, bool keepLoaded, FailureListener failed = {},
                                          DoneListener done = {}, ProgressListener progress = {});
    Routine DownloadRemoteBundleList(bool onlineUpdate);
    void CheckUpdate();

    // ---- for developers ----
    void PrintBundles();
    void ClearAllBundles();

    void OnCreate() override;
    void OnPause(bool paused) override;

private:
    static std::shared_ptr<Asset> FindInContextOfDevelopers(const std::type_info& kind, const std::string& name);
    void ReadInstalledBundles(const std::string& text);
    void LoadCoreBundles();
    void CheckAutoDownloadAndUpdateRequired();
    void AddBundleAndDependenciesToList(QelMCBundle& bundle, std::vector<QelMCBundle*>& list);
    void BundleWasLoaded(QelMCBundle& bundle, std::shared_ptr<AssetBundle> content, int version);
    void LoadShippedFile(QelMCBundle& bundle);
    static std::string CompleteAddress(const std::string& address);
    Routine DownloadAllBundlesInQueue();
    Routine LoadBundleAndAllDependencies(std::string bundleID, FailureListener failed, DoneListener done, ProgressListener progress);
    Routine ReloadNewerVersion(std::string bundleID);
    static Routine WaitForResourceToLoadAndCallback(std::shared_ptr<AssetBundle> content, std::string name,
                                                    Callback<SceneObject*> callback);
};
