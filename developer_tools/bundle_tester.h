#pragma once
#include <memory>
#include <string>

#include "engine/assets/asset_bundle.h"
#include "engine/core/component.h"

// Opens the scene of a bundle, with the texts and objects of a second one as its context.
class ZZZTesterOfLegacyClasses : public Component {
public:
    using LoadListener = Callback<std::shared_ptr<AssetBundle>>;

    std::string pathToAssetBundleContext, pathToAssetBundle;  // addresses
    std::shared_ptr<AssetBundle> bundieContext, bundie;
    static std::shared_ptr<AssetBundle>& loadedContext;  // of the scene that was opened last

    void OpenScene();
    Routine BundleDownloadOrLoadFromCache(std::string remoteURL, LoadListener loadListener);
    void ClearCache();
    void OnStart() override { StartRoutine(LoadBoth()); }

private:
    Routine LoadBoth();
};
