#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/asset_bundle.h"
#include "engine/core/component.h"
#include "foundation/core/resource_manager.h"

// Asset bundles that are in memory, by id; one of them is the context: it brings the texts and settings of an app. And
// the versions of bundles that the content server last told.
class ZorAssetBundleManager : public Component {
public:
    static ZorAssetBundleManager* Instance();  // made on first use, kept across scenes
    void Initialize();

    static void RegisterLoadedAssetBundle(const std::string& id, std::shared_ptr<AssetBundle> asset);  // the first one stays
    static std::shared_ptr<AssetBundle> GetLoadedAssetBundle(const std::string& id);
    static bool IsAssetLoaded(const std::string& id);

    static const std::string& LoadedContextID();
    static void LoadContextAsset(const std::string& id, std::shared_ptr<AssetBundle> contextAsset);  // in place of the former
    template <class T = SceneObject>
    static typename ResourceOf<T>::Type LoadFromContext(const std::string& path) {
        return FindInContext(typeid(T), path.substr(path.rfind('/') + 1)).template As<T>();
    }

    static void GetAndCacheVersions(const std::vector<std::string>& bundles);
    static int GetBundleVersion(const std::string& bundle);  // 1 for an unknown one
    Routine GetVersionFromServer(std::string platform);
    static void DeleteCurrentBundles();

private:
    static OverrideObject FindInContext(const std::type_info& kind, const std::string& name);
    void ReadVersions(std::string_view answer);

    std::map<std::string, std::shared_ptr<AssetBundle>> loadedAssetBundles;
    std::string loadedContextID;
    std::shared_ptr<AssetBundle> loadedContext;
    std::map<std::string, int> bundleVersionOnServer;
};
