#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/data/resources.h"

class BundleRoot;
class SceneObject;

// A package of assets in one file: templates, models, pictures, sounds, scenes; tools/pack_bundle makes them.
//
// Its files find each other by name, then what the bundles hold that it needs, then the app's own. The app reaches the
// assets through this object alone, and the scenes with LoadScene(), unless it has one of that name itself.
class AssetBundle : public Tracked {
public:
    // Reads the index only. None, and the reason, for a file that is no bundle.
    static std::shared_ptr<AssetBundle> Open(const std::string& path, std::string* error = nullptr);
    ~AssetBundle() override { Unload(); }

    const std::vector<std::string>& AssetFiles() const;  // "Parts/valve.glb"
    const std::vector<std::string>& SceneNames() const;

    // By plain name, "valve", or with folders. None, silently, where there is none.
    template <class T>
    std::shared_ptr<T> Find(std::string_view name) const {
        return std::static_pointer_cast<T>(Find(typeid(T), name));
    }
    std::shared_ptr<Asset> Find(const std::type_info& kind, std::string_view name) const;
    SceneObject* FindTemplate(std::string_view name) const;

    // Read beside the frames; see RequestAsset.
    std::shared_ptr<AssetRequest> Request(const std::type_info& kind, std::string_view name) const;

    // Takes along all that came from it: its pictures and shapes vanish, also from what is in the scene.
    void Unload();
    bool IsLoaded() const { return root_ != nullptr; }

private:
    friend class BundleLoad;
    AssetBundle() = default;
    static std::shared_ptr<AssetBundle> Adopt(std::shared_ptr<BundleRoot> root);
    std::string FullName(const std::type_info& kind, std::string_view name) const;

    std::shared_ptr<BundleRoot> root_;
    std::vector<std::shared_ptr<AssetBundle>> needs_;
};

// A bundle on its way in, from a file or from a server. One that was fetched before in that version is opened without
// asking the server, so it is there offline, too. Where the server can't give that version, the newest one serves that is
// on the device.
//
//   BundleLoad load(address, version);
//   co_await load;
//   if (load.Bundle()) Show(load.Bundle()->FindTemplate("Heart"));
class BundleLoad {
public:
    explicit BundleLoad(std::string path);
    BundleLoad(std::string address, int version);

    bool IsDone() const;     // never within the frame that began it
    float Progress() const;  // 0 to 1
    const std::shared_ptr<AssetBundle>& Bundle() const;  // none until it is done, or when it failed
    int Version() const;                                 // of that bundle, which may be an older one
    const std::string& Error() const;                    // for people to read
    RoutineWait operator co_await() const;

private:
    struct State;
    std::shared_ptr<State> state_;
};

// What was fetched stays on the device, each address and version by itself. The name is an address's last part.
bool IsBundleCached(const std::string& address, int version);
void RemoveCachedBundles(const std::string& name);
void ClearBundleCache();
