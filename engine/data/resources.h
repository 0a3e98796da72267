#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/register.h"
#include "engine/core/routine.h"

// Resources are found by their name and kind: FindAsset<Texture>("Icons/home") is data/Icons/home.png. Names use "/",
// may contain dots, leave the ending out, and never lead out of their root. A missing one gives none, silently.
// An asset lives as long as somebody holds it; then it is read anew. "Models/heart:Beat" is a part of a model.

// Where files lie: a folder, or an archive.
class ResourceRoot {
public:
    virtual ~ResourceRoot() = default;
    virtual bool Has(const std::string& path) const = 0;
    virtual std::optional<std::string> Read(const std::string& path) const = 0;  // also called on other threads
    virtual std::vector<std::string> List(const std::string& folder) const = 0;  // paths of all files in and below it
    virtual std::string PathOnDisk(const std::string& /*path*/) const { return {}; }

    std::string label;       // before the path in messages
    int priority = 0;        // the highest that has a name answers
    bool isContent = false;  // a package, maybe downloaded: its files reach only what is open to content
    std::vector<std::shared_ptr<ResourceRoot>> needs;  // further packages that its files find
};

std::shared_ptr<ResourceRoot> FolderRoot(const std::string& folder);
void AddResourceRoot(std::shared_ptr<ResourceRoot> root);       // the app's data folder is one from the start
const std::vector<std::shared_ptr<ResourceRoot>>& ResourceRoots();
const std::vector<std::shared_ptr<ResourceRoot>>& OpenPackages();
unsigned ResourceRootsState();  // another number whenever roots have come or gone: what was missing may be there now
void RemoveResourceRoot(const std::shared_ptr<ResourceRoot>& root);  // unloads what came from it

// The app's names never lead into a package. While this object lives, they do: first into the package, then into those
// that it needs, then into the app's own roots. What reads files of a package sees to it.
class PackageScope {
public:
    explicit PackageScope(std::shared_ptr<ResourceRoot> package);  // none: the app's own roots only
    ~PackageScope();
    PackageScope(const PackageScope&) = delete;
    PackageScope& operator=(const PackageScope&) = delete;

private:
    std::shared_ptr<ResourceRoot> outer_;
};

struct ResourceFile {
    std::string name;   // "Icons/home"
    std::string path;   // "Icons/home.png", for messages
    std::string bytes;
    std::string pathOnDisk;  // for what is played from the file; empty in archives
    std::shared_ptr<ResourceRoot> root;  // has the files beside it

    std::shared_ptr<ResourceRoot> Package() const { return root && root->isContent ? root : nullptr; }
};

// Each kind says once which files it is made from, in its source file:
//   REGISTER_ASSET(Texture, ".png .jpg", [](ResourceFile file) -> std::shared_ptr<Texture> { ... });
// A loader gives none for a file that can't be used, and logs why. It runs on the main thread, unless it is registered
// with REGISTER_ASSET_ANY_THREAD: then it must touch no scene objects, no other assets and no drawing. Several files
// may each register other endings of one kind.
struct AssetKind {
    std::string_view name;
    const std::type_info* type;
    std::string_view endings;
    std::shared_ptr<Asset> (*load)(ResourceFile file);
    bool anyThread;
};
struct AssetName {
    const std::type_info* kind;
    std::string name;
};
void AddAssetKind(AssetKind kind);
// What the loader of a kind will ask for, so that it can be read beside the frames, too; on any thread.
void SetAssetNeeds(const std::type_info& kind, std::vector<AssetName> (*needs)(const ResourceFile& file));
std::vector<AssetKind> AssetKinds();

#define REGISTER_ASSET_KIND(Class, endings, anyThread, ...)                                                   \
    /* no class of its own: those of one name in two files would count as one */                              \
    [[maybe_unused]] static const bool REGISTRATION_JOIN(registered##Class##Kind, __LINE__) =                 \
        (AddAssetKind({#Class, &typeid(Class), endings,                                                       \
                       [](ResourceFile file) -> std::shared_ptr<Asset> { return (__VA_ARGS__)(std::move(file)); }, anyThread}), true)
#define REGISTER_ASSET(Class, endings, ...) REGISTER_ASSET_KIND(Class, endings, false, __VA_ARGS__)
#define REGISTER_ASSET_ANY_THREAD(Class, endings, ...) REGISTER_ASSET_KIND(Class, endings, true, __VA_ARGS__)

bool HasResource(const std::type_info& kind, std::string_view name);
std::vector<std::string> ListResources(const std::type_info& kind, std::string_view folder);  // names, sorted, with those below
template <class T>
bool HasResource(std::string_view name) { return HasResource(typeid(T), name); }
template <class T>
std::vector<std::string> ListResources(std::string_view folder) { return ListResources(typeid(T), folder); }

// Keeps an asset until its root goes or ForgetKeptAssets: what is shown again and again.
void KeepAsset(std::shared_ptr<Asset> asset);
void ForgetKeptAssets();
void ForgetUnusedTemplates();  // with all that only they show; each change of the scene does it

// Reading goes on beside the frames: const auto picture = co_await FindAssetLater<Texture>("Photos/moon");
// That of a template takes all along that it uses.
struct AssetRequest;
std::shared_ptr<AssetRequest> RequestAsset(const std::type_info& kind, std::string_view name);
bool IsFinished(AssetRequest& request);
bool AreFinished(const std::vector<std::shared_ptr<AssetRequest>>& requests);  // each goes on, whatever the others do
float ProgressOf(const AssetRequest& request);  // 0 to 1
std::shared_ptr<Asset> TakeAsset(AssetRequest& request);

template <class T>
struct AssetLater {
    std::shared_ptr<AssetRequest> request;
    RoutineWait wait;

    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle handle) { wait.await_suspend(handle); }
    std::shared_ptr<T> await_resume() { return std::static_pointer_cast<T>(TakeAsset(*request)); }
};
template <class T>
AssetLater<T> FindAssetLater(std::string_view name) {
    auto request = RequestAsset(typeid(T), name);
    const auto isFinished = [request] { return IsFinished(*request); };
    return {request, Until(isFinished)};
}

// A text as it stands in its file, without a byte-order mark.
class TextAsset : public Asset {
public:
    std::string text;
};

// The file of a name in the given endings, for what is no asset; none where there is none.
struct ResourceFinding {
    std::shared_ptr<ResourceRoot> root;
    std::string name, path;

    std::optional<ResourceFile> Read() const;  // on any thread
};
std::optional<ResourceFinding> FindResource(std::string_view name, std::string_view endings);
