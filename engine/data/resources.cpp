#include "engine/data/resources.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <typeindex>
#include <unordered_set>

#include "engine/core/text.h"
#include "engine/platform/files.h"

namespace {

struct Cached {
    std::weak_ptr<Asset> asset;
    std::weak_ptr<ResourceRoot> root;
};

struct Store {
    std::vector<std::shared_ptr<ResourceRoot>> roots;  // highest priority first, newest first among equals
    std::map<std::type_index, AssetKind> kinds;
    std::map<std::pair<std::type_index, std::string>, Cached, std::less<>> cache;
    std::unordered_set<std::shared_ptr<Asset>> kept;
};

}  // namespace

static Store& TheStore() {
    static Store* store = new Store;
    return *store;
}

// Templates that code asks for by a bare name lie in a folder for each part of the product.
static void AddDataRoots() {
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
    if (!std::exchange(hasData, true)) AddDataRoots();
    return store.roots;
}

// ---- roots ----

namespace {

class Folder final : public ResourceRoot {
public:
    explicit Folder(std::string folder) : folder_(std::move(folder)) {}

    bool Has(const std::string& path) const override { return FileExists(folder_ + "/" + path); }
    std::optional<std::string> Read(const std::string& path) const override {
        const auto bytes = ReadBytes(folder_ + "/" + path);
        if (!bytes) return {};
        return std::string(bytes->begin(), bytes->end());
    }
    std::vector<std::string> List(const std::string& folder) const override {
        std::vector<std::string> all;
        Collect(folder, all);
        return all;
    }
    std::string PathOnDisk(const std::string& path) const override { return folder_ + "/" + path; }

private:
    void Collect(const std::string& folder, std::vector<std::string>& all) const {
        const std::string start = folder.empty() ? "" : folder + "/";
        for (const std::string& name : ListFiles(folder_ + "/" + folder)) all.push_back(start + name);
        for (const std::string& name : ListFolders(folder_ + "/" + folder)) Collect(start + name, all);
    }

    std::string folder_;
};

}  // namespace

std::shared_ptr<ResourceRoot> FolderRoot(const std::string& folder) { return std::make_shared<Folder>(folder); }

void AddResourceRoot(std::shared_ptr<ResourceRoot> root) {
    ResourceRoots();  // the data folder comes first
    auto& roots = TheStore().roots;
    const auto place = std::ranges::find_if(roots, [&](const auto& other) { return other->priority <= root->priority; });
    roots.insert(place, std::move(root));
}

void RemoveResourceRoot(const std::shared_ptr<ResourceRoot>& root) {
    Store& store = TheStore();
    std::erase(store.roots, root);
    std::vector<std::shared_ptr<Asset>> unloaded;
    std::erase_if(store.cache, [&](const auto& entry) {
        if (entry.second.root.lock() != root) return false;
        if (auto asset = entry.second.asset.lock()) unloaded.push_back(std::move(asset));
        return true;
    });
    for (const auto& asset : unloaded) asset->Unload();
    std::erase_if(store.kept, [](const auto& asset) { return !asset->IsLoaded(); });
}

// ---- finding ----

// The name as a plain path below a root; none where it would lead out of it.
static std::optional<std::string> PlainName(std::string_view name) {
    std::string plain;
    name = Trim(name);
    if (name.empty() || name.front() == '/' || name.find_first_of(std::string_view("\\\0", 2)) != name.npos) return {};
    for (std::string_view part : Split(name, '/')) {
        if (part == "..") return {};
        if (part.empty() || part == ".") continue;
        if (!plain.empty()) plain += '/';
        plain += part;
    }
    if (plain.empty()) return {};
    return plain;
}

static std::optional<ResourceFinding> FindFile(const std::string& name, std::string_view endings) {
    for (const auto& root : ResourceRoots()) {
        for (std::string_view ending : Split(endings, ' ')) {
            const std::string path = name.ends_with(ending) ? name : name + std::string(ending);
            if (root->Has(path)) return ResourceFinding{root, name, path};
            if (path == name && root->Has(name + std::string(ending))) return ResourceFinding{root, name, name + std::string(ending)};
        }
    }
    return {};
}

std::optional<ResourceFile> ResourceFinding::Read() const {
    auto bytes = root->Read(path);
    if (!bytes) return {};
    return ResourceFile{name, root->label + path, std::move(*bytes), root->PathOnDisk(path), root->isContent};
}

std::optional<ResourceFinding> FindResource(std::string_view name, std::string_view endings) {
    const auto plain = PlainName(name);
    return plain ? FindFile(*plain, endings) : std::nullopt;
}

static const AssetKind* FindKind(const std::type_info& type) {
    const auto found = TheStore().kinds.find(type);
    return found == TheStore().kinds.end() ? nullptr : &found->second;
}

void AddAssetKind(AssetKind kind) { TheStore().kinds.insert_or_assign(*kind.type, kind); }

std::vector<AssetKind> AssetKinds() {
    std::vector<AssetKind> all;
    for (const auto& [type, kind] : TheStore().kinds) all.push_back(kind);
    return all;
}

bool HasResource(const std::type_info& type, std::string_view name) {
    const AssetKind* kind = FindKind(type);
    const auto plain = PlainName(name);
    return kind && plain && FindFile(*plain, kind->endings);
}

std::vector<std::string> ListResources(const std::type_info& type, std::string_view folder) {
    std::vector<std::string> names;
    const AssetKind* kind = FindKind(type);
    const auto plain = Trim(folder).empty() ? std::string() : PlainName(folder);
    if (!kind || !plain) return names;
    for (const auto& root : ResourceRoots()) {
        for (const std::string& path : root->List(*plain)) {
            for (std::string_view ending : Split(kind->endings, ' ')) {
                if (!path.ends_with(ending)) continue;
                names.push_back(path.substr(0, path.size() - ending.size()));
                break;
            }
        }
    }
    std::ranges::sort(names);
    names.erase(std::unique(names.begin(), names.end()), names.end());
    return names;
}

// ---- loading ----

static std::shared_ptr<Asset> FindCached(const std::type_info& type, const std::string& name) {
    const auto& cache = TheStore().cache;
    const auto found = cache.find(std::pair<std::type_index, std::string>(type, name));
    auto asset = found == cache.end() ? nullptr : found->second.asset.lock();
    return asset && asset->IsLoaded() ? asset : nullptr;
}

static void Remember(const std::type_info& type, const std::string& name, const std::shared_ptr<Asset>& asset,
                     const std::shared_ptr<ResourceRoot>& root) {
    if (!asset) return;
    asset->name = name;
    TheStore().cache.insert_or_assign({type, name}, Cached{asset, root});
}

static std::shared_ptr<Asset> LoadAsset(const std::type_info& type, std::string_view name) {
    const AssetKind* kind = FindKind(type);
    const auto plain = PlainName(name);
    if (!kind || !plain) return nullptr;
    if (auto cached = FindCached(type, *plain)) return cached;
    const auto found = FindFile(*plain, kind->endings);
    auto file = found ? found->Read() : std::nullopt;
    if (!file) return nullptr;
    auto asset = kind->load(std::move(*file));
    Remember(type, *plain, asset, found->root);
    return asset;
}

void KeepAsset(std::shared_ptr<Asset> asset) {
    if (asset) TheStore().kept.insert(std::move(asset));
}
void ForgetKeptAssets() { TheStore().kept.clear(); }

// ---- beside the frames ----

struct AssetRequest {
    const AssetKind* kind = nullptr;
    std::string name;
    std::shared_ptr<ResourceRoot> root;
    std::shared_ptr<Asset> asset;
    std::optional<ResourceFile> file;
    std::atomic<bool> isRead = false;
};

std::shared_ptr<AssetRequest> RequestAsset(const std::type_info& type, std::string_view name) {
    auto request = std::make_shared<AssetRequest>();
    request->kind = FindKind(type);
    const auto plain = PlainName(name);
    request->name = plain.value_or("");
    request->asset = plain ? FindCached(type, *plain) : nullptr;
    const auto found = request->kind && plain && !request->asset ? FindFile(*plain, request->kind->endings) : std::nullopt;
    if (!found) {
        request->isRead = true;
        return request;
    }
    request->root = found->root;
    RunInBackground([request, found = *found] {
        request->file = found.Read();
        if (request->file && request->kind->anyThread) {
            request->asset = request->kind->load(std::move(*request->file));
            request->file.reset();
        }
        request->isRead = true;
    });
    return request;
}

bool IsFinished(const AssetRequest& request) { return request.isRead; }

std::shared_ptr<Asset> TakeAsset(AssetRequest& request) {
    if (!request.root) return request.asset;
    const auto root = std::exchange(request.root, nullptr);
    if (std::ranges::find(TheStore().roots, root) == TheStore().roots.end()) return request.asset = nullptr;
    if (auto cached = FindCached(*request.kind->type, request.name)) return request.asset = cached;  // others were faster
    if (request.file) request.asset = request.kind->load(std::move(*request.file));
    Remember(*request.kind->type, request.name, request.asset, root);
    return request.asset;
}

REGISTER_ASSET_ANY_THREAD(TextAsset, ".txt .json .xml .csv", [](ResourceFile file) {
    auto asset = std::make_shared<TextAsset>();
    if (file.bytes.starts_with("\xEF\xBB\xBF")) file.bytes.erase(0, 3);
    asset->text = std::move(file.bytes);
    return asset;
});

static const struct Finders {
    Finders() { SetAssetFinder(&LoadAsset); }
} finders;
