/*
 * Finds named assets in folders and packages, loads them with the loader registered for their
 * type, and remembers them. Code that can wait goes through LoadAsset; code that can't makes an
 * AssetRequest, calls IsFinished until it is true, and then TakeAsset. Both ways meet in
 * FindPlace, which looks in the cache and picks file and loader, and in Load and Remember. All of
 * them share the one Store, including the current package scope, which decides where names are
 * looked for first. The background thread only fills the request, and the main thread puts the
 * result into the Store.
 */
#include "engine/data/resources.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <typeindex>
#include <unordered_set>

#include "engine/core/text.h"
#include "engine/core/world.h"
#include "engine/data/template.h"
#include "engine/platform/files.h"

namespace {

struct Cached {
    // Weak, so the cache alone keeps nothing loaded. Once the last user lets go of an asset, the
    // next request reads its file again.
    std::weak_ptr<Asset> asset;
    // Tells RemoveResourceRoot which entries go away together with a root.
    std::weak_ptr<ResourceRoot> root;
    std::weak_ptr<void> failure;  // while it lives, a file that can't be used isn't tried again
};

// The package is none for the app's own roots, which answer as one.
struct CacheKey {
    std::type_index type;
    const ResourceRoot* package;
    std::string name;
    auto operator<=>(const CacheKey&) const = default;
};

struct Kinds {
    std::vector<AssetKind> loaders;
    std::vector<AssetName> (*needs)(const ResourceFile& file) = nullptr;
    // Joined with spaces in the order of registration, such as ".xml .json". FindFileIn tries them
    // in this order, so an earlier one wins within a root.
    std::string endings;  // of all of them
};

struct Store {
    std::vector<std::shared_ptr<ResourceRoot>> roots;  // highest priority first, newest first among equals
    std::vector<std::shared_ptr<ResourceRoot>> packages;
    // Set and put back by PackageScope; none while the app looks for its own assets.
    std::shared_ptr<ResourceRoot> scope;
    std::map<std::type_index, Kinds> kinds;
    std::map<CacheKey, Cached> cache;
    // Strong references, which keep an asset loaded though nobody else holds it.
    std::unordered_set<std::shared_ptr<Asset>> kept;
    // Goes up with each root added or removed, so a caller can compare it with an earlier value to
    // see whether its findings may be out of date.
    unsigned rootsState = 1;
};

}  // namespace

static Store& TheStore() {
    // Made at first use, because registrations run during static initialization in no fixed order
    // across files. It is never deleted, so it still stands while other statics are destroyed.
    static Store* store = new Store;
    return *store;
}

// Templates that code asks for by a bare name lie in a folder for each part of the product.
static void AddDataRoots() {
    // These roots have equal priority and a later one goes in front, so the folders of the parts
    // are searched before the data folder itself.
    AddResourceRoot(FolderRoot(DataFolder()));
    for (const std::string& part : ListFolders(DataFolder() + "/templates")) {
        auto root = FolderRoot(DataFolder() + "/templates/" + part);
        root->label = "templates/" + part + "/";
        AddResourceRoot(std::move(root));
    }
}

const std::vector<std::shared_ptr<ResourceRoot>>& ResourceRoots() {
    Store& store = TheStore();
    static bool hasData = false;
    // The flag has to be set before the call, not after it: AddDataRoots calls AddResourceRoot,
    // which comes back here and would otherwise start over without end.
    if (!std::exchange(hasData, true)) AddDataRoots();
    return store.roots;
}

// ---- roots ----

namespace {

class Folder final : public ResourceRoot {
public:
    explicit Folder(std::string folder) : folder_(std::move(folder)) {}

    bool Has(const std::string& path) const override { return FileExists(folder_ + "/" + path); }
    std::optional<std::string> Read(const std::string& path) const override { return ReadText(folder_ + "/" + path); }
    std::vector<std::string> List(const std::string& folder) const override {
        std::vector<std::string> all;
        Collect(folder, all);
        return all;
    }
    std::string PathOnDisk(const std::string& path) const override { return folder_ + "/" + path; }

private:
    void Collect(const std::string& folder, std::vector<std::string>& all) const {
        // Paths stay relative to the root and have no leading slash: "a.xml" in "ui" becomes
        // "ui/a.xml", and at the top it stays "a.xml".
        const std::string start = folder.empty() ? "" : folder + "/";
        for (const std::string& name : ListFiles(folder_ + "/" + folder)) all.push_back(start + name);
        for (const std::string& name : ListFolders(folder_ + "/" + folder)) Collect(start + name, all);
    }

    std::string folder_;
};

}  // namespace

unsigned ResourceRootsState() { return TheStore().rootsState; }

std::shared_ptr<ResourceRoot> FolderRoot(const std::string& folder) { return std::make_shared<Folder>(folder); }

const std::vector<std::shared_ptr<ResourceRoot>>& OpenPackages() { return TheStore().packages; }

// Scopes nest: each puts back the one it replaced, so they must end in reverse order. A scope of
// none hides an outer package until it ends.
PackageScope::PackageScope(std::shared_ptr<ResourceRoot> package)
    : outer_(std::exchange(TheStore().scope, std::move(package))) {}
PackageScope::~PackageScope() { TheStore().scope = std::move(outer_); }

void AddResourceRoot(std::shared_ptr<ResourceRoot> root) {
    ++TheStore().rootsState;
    // Packages stay out of the app's roots, so their files are found only through a scope.
    if (root->isContent) return TheStore().packages.push_back(std::move(root));
    ResourceRoots();  // the data folder comes first
    auto& roots = TheStore().roots;
    // Stops at the first root whose priority isn't higher. With 5, 3, 3 in place, a new 3 goes
    // right after the 5 and is searched before the older two.
    const auto place = std::ranges::find_if(roots, [&](const auto& other) { return other->priority <= root->priority; });
    roots.insert(place, std::move(root));
}

void RemoveResourceRoot(const std::shared_ptr<ResourceRoot>& root) {
    Store& store = TheStore();
    ++store.rootsState;
    std::erase(store.roots, root);
    std::erase(store.packages, root);
    std::vector<std::shared_ptr<Asset>> unloaded;
    std::erase_if(store.cache, [&](const auto& entry) {
        // This drops entries that note a failure as well, so the same name can be tried again with
        // another root.
        if (entry.second.root.lock() != root) return false;
        if (auto asset = entry.second.asset.lock()) unloaded.push_back(std::move(asset));
        return true;
    });
    // Unloading waits until the cache has been gone through, so whatever Unload does can't disturb
    // the loop over it. Holders of such an asset keep the object, but FindCached no longer gives
    // it out.
    for (const auto& asset : unloaded) asset->Unload();
    std::erase_if(store.kept, [](const auto& asset) { return !asset->IsLoaded(); });
}

// ---- finding ----

// The name as a plain path below a root; none where it would lead out of it.
static std::optional<std::string> PlainName(std::string_view name) {
    std::string plain;
    name = Trim(name);
    // The length of 2 is needed because the second character is a NUL, which would otherwise end
    // the text after the backslash.
    if (name.empty() || name.front() == '/' || name.find_first_of(std::string_view("\\\0", 2)) != name.npos) return {};
    for (std::string_view part : Split(name, '/')) {
        // Refuses each "..", even in "a/../b", which would stay inside. Empty parts and "." just
        // vanish, so "a//./b" becomes "a/b" and both spellings share one cache entry.
        if (part == "..") return {};
        if (part.empty() || part == ".") continue;
        if (!plain.empty()) plain += '/';
        plain += part;
    }
    if (plain.empty()) return {};
    return plain;
}

static std::optional<ResourceFinding> FindFileIn(const std::shared_ptr<ResourceRoot>& root, const std::string& name,
                                                 std::string_view endings) {
    for (std::string_view ending : Split(endings, ' ')) {
        // A name may come with its ending or without. "hero" is tried as "hero.xml"; "hero.xml" is
        // tried as it is and then as "hero.xml.xml", for names that merely look as if they had an
        // ending.
        const std::string path = name.ends_with(ending) ? name : name + std::string(ending);
        if (root->Has(path)) return ResourceFinding{root, name, path};
        if (path == name && root->Has(name + std::string(ending))) return ResourceFinding{root, name, name + std::string(ending)};
    }
    return {};
}

static std::optional<ResourceFinding> FindFile(const std::string& name, std::string_view endings) {
    // A package comes before what it needs, and that before the app's roots. Only the direct needs
    // are searched, not the needs of those.
    if (const auto& package = TheStore().scope) {
        if (auto found = FindFileIn(package, name, endings)) return found;
        for (const auto& needed : package->needs) {
            if (auto found = FindFileIn(needed, name, endings)) return found;
        }
    }
    for (const auto& root : ResourceRoots()) {
        if (auto found = FindFileIn(root, name, endings)) return found;
    }
    return {};
}

std::optional<ResourceFile> ResourceFinding::Read() const {
    auto bytes = root->Read(path);
    if (!bytes) return {};
    // The label goes into the path that messages show, while the name stays as it was asked for.
    return ResourceFile{name, root->label + path, std::move(*bytes), root->PathOnDisk(path), root};
}

std::optional<ResourceFinding> FindResource(std::string_view name, std::string_view endings) {
    const auto plain = PlainName(name);
    return plain ? FindFile(*plain, endings) : std::nullopt;
}

static const Kinds& KindsOf(const std::type_info& type) {
    static const Kinds none;
    const auto found = TheStore().kinds.find(type);
    return found == TheStore().kinds.end() ? none : found->second;
}

static const AssetKind& LoaderFor(const Kinds& kinds, std::string_view path) {
    for (const AssetKind& kind : kinds.loaders) {
        for (std::string_view ending : Split(kind.endings, ' ')) {
            if (path.ends_with(ending)) return kind;
        }
    }
    // front() requires at least one loader, so callers check for an empty list first.
    return kinds.loaders.front();
}

void AddAssetKind(AssetKind kind) {
    Kinds& kinds = TheStore().kinds[*kind.type];
    kinds.loaders.push_back(kind);
    kinds.endings += Concat(kinds.endings.empty() ? "" : " ", kind.endings);
}

void SetAssetNeeds(const std::type_info& kind, std::vector<AssetName> (*needs)(const ResourceFile& file)) {
    // Applies to the type as a whole, whichever of its loaders reads the file, and may be set
    // before or after the loaders are added.
    TheStore().kinds[kind].needs = needs;
}

std::vector<AssetKind> AssetKinds() {
    std::vector<AssetKind> all;
    for (const auto& [type, kinds] : TheStore().kinds) all.insert(all.end(), kinds.loaders.begin(), kinds.loaders.end());
    return all;
}

bool HasResource(const std::type_info& type, std::string_view name) {
    const Kinds& kinds = KindsOf(type);
    const auto plain = PlainName(name);
    return !kinds.loaders.empty() && plain && FindFile(*plain, kinds.endings);
}

std::vector<std::string> ListResources(const std::type_info& type, std::string_view folder) {
    std::vector<std::string> names;
    const Kinds& kinds = KindsOf(type);
    // An empty folder means the whole root, but PlainName refuses empty names, so it is handled
    // apart.
    const auto plain = Trim(folder).empty() ? std::string() : PlainName(folder);
    if (kinds.loaders.empty() || !plain) return names;
    for (const auto& root : ResourceRoots()) {
        for (const std::string& path : root->List(*plain)) {
            for (std::string_view ending : Split(kinds.endings, ' ')) {
                if (!path.ends_with(ending)) continue;
                names.push_back(path.substr(0, path.size() - ending.size()));
                // One ending is enough; without this a path that fits two endings would be listed
                // under two names.
                break;
            }
        }
    }
    std::ranges::sort(names);
    // The same name can lie in several roots or under several endings. unique only drops
    // neighbours, so the sorting has to come first.
    names.erase(std::unique(names.begin(), names.end()), names.end());
    return names;
}

// ---- loading ----

static std::shared_ptr<Asset> FindCached(const CacheKey& key) {
    const auto& cache = TheStore().cache;
    const auto found = cache.find(key);
    auto asset = found == cache.end() ? nullptr : found->second.asset.lock();
    // An asset can be unloaded while somebody still holds it. It then counts as missing and is
    // loaded anew.
    return asset && asset->IsLoaded() ? asset : nullptr;
}

static bool HasFailed(const CacheKey& key) {
    const auto found = TheStore().cache.find(key);
    // The mark is owned by the request that failed, so once that request is gone the file gets
    // another chance.
    return found != TheStore().cache.end() && !found->second.failure.expired();
}

static void Remember(const CacheKey& key, const std::shared_ptr<Asset>& asset, const std::shared_ptr<ResourceRoot>& root) {
    if (!asset) return;
    asset->name = key.name;
    // Replaces the whole entry, which also clears an earlier mark of failure.
    TheStore().cache.insert_or_assign(key, Cached{asset, root, {}});
}

// Where an asset is: ready, or in a file.
struct AssetPlace {
    CacheKey key;
    std::shared_ptr<Asset> cached;
    std::optional<ResourceFinding> file;
    const AssetKind* kind = nullptr;
    std::vector<AssetName> (*needs)(const ResourceFile& file) = nullptr;
};

static AssetPlace FindPlace(const std::type_info& type, const std::string& name) {
    const Kinds& kinds = KindsOf(type);
    AssetPlace place{{type, nullptr, name}, nullptr, {}};
    if (kinds.loaders.empty()) return place;
    // Within a scope the file must be found before the cache is asked, because the key depends on
    // whether it lies in a package. Two packages can so have different assets of one name, while a
    // file from the app's roots is shared. Without a scope the cache comes first, and a hit costs
    // no search.
    if (TheStore().scope) {
        place.file = FindFile(name, kinds.endings);
        if (place.file && place.file->root->isContent) place.key.package = place.file->root.get();
    }
    place.cached = FindCached(place.key);
    // Leaves kind empty, even if file is set. Callers take that as "nothing to read".
    if (place.cached || HasFailed(place.key)) return place;
    if (!place.file) place.file = FindFile(name, kinds.endings);
    // Points into the type's list of loaders, so no loader may be added to that type while the
    // place is in use.
    if (place.file) place.kind = &LoaderFor(kinds, place.file->path);
    place.needs = kinds.needs;
    return place;
}

static std::shared_ptr<Asset> Load(const AssetKind& kind, ResourceFile file) {
    // While the loader runs, names it asks for are looked up in the file's own package first. The
    // package is taken here, before the file is moved away.
    const PackageScope scope(file.Package());
    return kind.load(std::move(file));
}

static std::shared_ptr<Asset> LoadAsset(const std::type_info& type, std::string_view name) {
    const auto plain = PlainName(name);
    if (!plain) return nullptr;
    // "level:door" means the part "door" of the template "level". The whole is kept, so that it
    // outlives this call.
    if (const size_t colon = plain->find(':'); colon != plain->npos) {
        const auto whole = FindAsset<Template>(plain->substr(0, colon));
        KeepAsset(whole);
        return whole ? whole->FindPart(type, plain->substr(colon + 1)) : nullptr;
    }
    const AssetPlace place = FindPlace(type, *plain);
    auto file = place.kind ? place.file->Read() : std::nullopt;
    // Without a loader this is the cached asset, or none if nothing was found or a request has
    // failed. If the file can't be read it is none, too.
    if (!file) return place.cached;
    auto asset = Load(*place.kind, std::move(*file));
    Remember(place.key, asset, place.file->root);
    return asset;
}

void KeepAsset(std::shared_ptr<Asset> asset) {
    if (asset) TheStore().kept.insert(std::move(asset));
}
void ForgetKeptAssets() { TheStore().kept.clear(); }

// Those that only these refer to follow the next time. What the coming scene uses is held by whoever reads it.
void ForgetUnusedTemplates() {
    std::erase_if(TheStore().kept, [](const std::shared_ptr<Asset>& asset) {
        // A count of 1 means that only this set holds the template. Kept assets of other types
        // stay until ForgetKeptAssets or until they are unloaded.
        const auto* made = dynamic_cast<const Template*>(asset.get());
        return made && asset.use_count() == 1 && !made->IsReferredTo();
    });
}
[[maybe_unused]] static const bool forgets = (OnSceneCleared().Add(App(), &ForgetUnusedTemplates), true);

// ---- beside the frames ----

struct AssetRequest {
    AssetPlace place;
    std::shared_ptr<ResourceRoot> scope;
    std::string part;
    const std::type_info* partKind = nullptr;
    std::vector<std::shared_ptr<AssetRequest>> used;  // what the one asked for is made from

    // Written by the other thread until it is read.
    std::atomic<bool> isRead = false;
    std::shared_ptr<Asset> asset;
    std::optional<ResourceFile> file;
    std::vector<AssetName> needs;

    // Holds the mark that the cache sees only weakly, so the file isn't tried again as long as
    // this request lives.
    std::shared_ptr<void> failure;
    bool isAsked = false;  // for what its loader needs
    bool isTaken = false;
};

static void ReadBeside(const std::shared_ptr<AssetRequest>& request) {
    // The capture holds the request, so it survives until the thread is done even if the one who
    // asked has dropped it.
    RunInBackground([request, found = *request->place.file, kind = request->place.kind] {
        request->file = found.Read();
        if (request->file && kind->anyThread) {
            // Calls the loader directly instead of through Load, whose PackageScope would change
            // the Store from this thread.
            request->asset = kind->load(std::move(*request->file));
            request->file.reset();
        } else if (request->file && request->place.needs) {
            // Loading has to wait for the main thread, but what it will need can already be worked
            // out from the bytes, so that those files are read in the background as well.
            request->needs = request->place.needs(*request->file);
        }
        // Must come last: the main thread touches asset, file and needs only after it has seen
        // this as true.
        request->isRead = true;
    });
}

std::shared_ptr<AssetRequest> RequestAsset(const std::type_info& type, std::string_view name) {
    auto plain = PlainName(name);
    const size_t colon = plain ? plain->find(':') : std::string::npos;
    if (colon != std::string::npos) {
        auto request = RequestAsset(typeid(Template), plain->substr(0, colon));
        request->part = plain->substr(colon + 1);
        request->partKind = &type;
        return request;
    }
    // A name that can't be used still gives a request, one that is finished at once and yields
    // none.
    auto request = std::shared_ptr<AssetRequest>(new AssetRequest{plain ? FindPlace(type, *plain) : AssetPlace{{type, nullptr, ""}, nullptr, {}}});
    request->scope = TheStore().scope;
    request->asset = request->place.cached;
    // Set before ReadBeside, because from then on the other thread writes isRead and asset. With
    // nothing to read, the request counts as read right away.
    request->isRead = !request->place.kind;
    if (request->place.kind) ReadBeside(request);
    return request;
}

static bool IsOpen(const std::shared_ptr<ResourceRoot>& root) {
    const auto& roots = root->isContent ? TheStore().packages : TheStore().roots;
    return std::ranges::find(roots, root) != roots.end();
}

static void Ask(AssetRequest& request, const std::vector<AssetName>& names) {
    // Has to come before the file is looked at, because a request that found nothing has none.
    if (names.empty()) return;
    const auto& root = request.place.file->root;
    // Names are looked up from where the file lies, not from the scope that happens to be current
    // when the main thread gets here.
    const PackageScope scope(root->isContent ? root : nullptr);
    for (const auto& [kind, name] : names) request.used.push_back(RequestAsset(*kind, name));
}

// On the main thread again: what was read becomes the asset.
static void Complete(AssetRequest& request) {
    // Works once, however often it is called. Without a loader the request keeps the asset it got
    // from the cache.
    if (std::exchange(request.isTaken, true) || !request.place.kind) return;
    const AssetPlace& place = request.place;
    // The root may have been removed while the file was being read. Its entries have left the
    // cache by then, and nothing must be added for it again.
    if (!IsOpen(place.file->root)) {
        request.asset = nullptr;
    } else if (auto cached = FindCached(place.key)) {
        request.asset = cached;  // others were faster
    } else {
        // The bytes are still here only if the loader wasn't allowed to run on the other thread.
        if (request.file) request.asset = Load(*place.kind, std::move(*request.file));
        Remember(place.key, request.asset, place.file->root);
        if (!request.asset) TheStore().cache.insert_or_assign(place.key, Cached{{}, place.file->root, request.failure = std::make_shared<char>()});
    }
    const auto made = std::dynamic_pointer_cast<Template>(request.asset);
    if (!made) return;
    KeepAsset(made);
    // What a template uses is known only once it is made, so IsFinished has to wait a second time
    // after this.
    Ask(request, made->UsedAssets());
}

bool IsFinished(AssetRequest& request) {
    if (!request.isRead) return false;
    if (!std::exchange(request.isAsked, true)) Ask(request, request.needs);
    // The needs must be finished before Complete runs the loader, which then finds them in the
    // cache instead of reading them while the frame waits.
    if (!AreFinished(request.used)) return false;
    if (!request.isTaken) {
        Complete(request);
        if (!AreFinished(request.used)) return false;
    }
    const auto made = std::dynamic_pointer_cast<Template>(request.asset);
    // Calls PrepareMore once each time, and the request is finished when that returns false, so
    // the work is spread over several calls.
    return !made || !made->PrepareMore();
}

bool AreFinished(const std::vector<std::shared_ptr<AssetRequest>>& requests) {
    bool all = true;
    // Uses &= rather than &&, so that each request moves on even if one before it isn't finished.
    for (const auto& request : requests) all &= IsFinished(*request);
    return all;
}

float ProgressOf(const AssetRequest& request) {
    if (!request.isTaken) return 0;
    float share = 1;
    for (const auto& used : request.used) share += ProgressOf(*used);
    // The request counts as much as each one it uses. If it is taken and one of its three is done,
    // that makes (1 + 1) / 4 = 0.5.
    return share / float(request.used.size() + 1);
}

std::shared_ptr<Asset> TakeAsset(AssetRequest& request) {
    // Reads what the other thread writes, so call this only after IsFinished has returned true.
    Complete(request);
    const auto whole = std::dynamic_pointer_cast<Template>(request.asset);
    if (request.partKind) return whole ? whole->FindPart(*request.partKind, request.part) : nullptr;
    if (whole) whole->Make();  // as long as all that it uses is at hand
    return request.asset;
}

REGISTER_ASSET_ANY_THREAD(TextAsset, ".txt .json .xml .csv", [](ResourceFile file) {
    auto asset = std::make_shared<TextAsset>();
    // Takes off the byte-order mark, so the text begins with its first real character.
    if (file.bytes.starts_with("\xEF\xBB\xBF")) file.bytes.erase(0, 3);
    asset->text = std::move(file.bytes);
    return asset;
});

static const struct Finders {
    // Runs during static initialization, so LoadAsset is in place before main starts.
    Finders() { SetAssetFinder(&LoadAsset); }
} finders;
