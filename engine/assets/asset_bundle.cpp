/*
 * Opens bundles together with those they need, finds assets in them by short or full name, and
 * brings a bundle in from a file or a server. Open() and BundleLoad both end in Adopt(), which
 * joins an opened root to its needs and adds it to the resource roots. A BundleLoad moves on only
 * when IsDone() is called: GoOn() then looks whether the request or the background opening is over
 * and starts what comes next.
 */
#include "engine/assets/asset_bundle.h"

#include <algorithm>
#include <atomic>
#include <map>

#include "engine/assets/bundle_cache.h"
#include "engine/assets/bundle_root.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/paths.h"
#include "engine/data/template.h"
#include "engine/web/request.h"

// ---- opening ----

// Bundles that others need are open as long as one of those is, and shared between them.
struct NeededBundles {
    std::map<std::string, std::weak_ptr<AssetBundle>> open;
    std::vector<std::string> opening;  // a circle of needs ends here
};
static NeededBundles& Needed() {
    static NeededBundles needed;
    return needed;
}

static std::shared_ptr<AssetBundle> OpenNeeded(const std::string& name, const std::string& by) {
    NeededBundles& needed = Needed();
    // Say A and B in the cache need each other: opening A asks for B, that one for A, and that one
    // for B again. B is still in the list then, so this last need is left out without a warning.
    if (std::ranges::find(needed.opening, name) != needed.opening.end()) return nullptr;
    const auto path = NewestCachedBundle(name);
    if (!path) {
        LogWarning("AssetBundle: ", by, " needs \"", name, "\", which isn't on this device");
        return nullptr;
    }
    // Someone may still hold a bundle that was unloaded; it is of no use here, so the file is
    // opened anew.
    if (auto open = needed.open[*path].lock(); open && open->IsLoaded()) return open;
    needed.opening.push_back(name);
    auto bundle = AssetBundle::Open(*path);
    needed.opening.pop_back();
    needed.open[*path] = bundle;
    return bundle;
}

std::shared_ptr<AssetBundle> AssetBundle::Adopt(std::shared_ptr<BundleRoot> root) {
    std::shared_ptr<AssetBundle> bundle(new AssetBundle);
    bundle->root_ = std::move(root);
    for (const std::string& name : bundle->root_->Index().needs) {
        auto needed = OpenNeeded(name, bundle->root_->label);
        if (!needed) continue;
        // The root gets the needed root, while needs_ holds the bundle itself, whose destructor
        // would remove that root again.
        bundle->root_->needs.push_back(needed->root_);
        bundle->needs_.push_back(std::move(needed));
    }
    AddResourceRoot(bundle->root_);
    return bundle;
}

std::shared_ptr<AssetBundle> AssetBundle::Open(const std::string& path, std::string* error) {
    std::string reason;
    auto root = BundleRoot::Open(path, reason);
    if (root) return Adopt(std::move(root));
    if (error) {
        *error = reason;
    } else {
        LogError(reason);
    }
    return nullptr;
}

void AssetBundle::Unload() {
    // The destructor calls this again after an Unload() by hand. Clearing needs_ below also
    // unloads each needed bundle that nobody else holds.
    if (!root_) return;
    RemoveResourceRoot(root_);
    root_ = nullptr;
    needs_.clear();
}

// ---- finding ----

static const BundleIndex& IndexOf(const std::shared_ptr<BundleRoot>& root) {
    static const BundleIndex none;
    return root ? root->Index() : none;
}
const std::vector<std::string>& AssetBundle::AssetFiles() const { return IndexOf(root_).assets; }
const std::vector<std::string>& AssetBundle::SceneNames() const { return IndexOf(root_).scenes; }

// The name as files in the bundle write it, so that all share one asset; "" for one that isn't here.
std::string AssetBundle::FullName(const std::type_info& kind, std::string_view name) const {
    if (!root_) return "";
    // "Parts/Valve:Door" becomes the file "Parts/Valve" and the part ":Door". Without a colon,
    // find() gives npos, min() makes that the size, and the part is empty.
    const size_t end = std::min(name.find(':'), name.size());
    const std::string whole(name.substr(0, end)), part(name.substr(end));
    for (const AssetKind& loader : AssetKinds()) {
        if (*loader.type != (part.empty() ? kind : typeid(Template))) continue;
        for (const std::string_view ending : Split(loader.endings, ' ')) {
            // For "valve" and the ending ".txt" this can find "Notes/valve.txt", and "Notes/valve"
            // is returned. A name that brings its ending along is tried as it stands after that.
            const std::string* file = root_->FindFile(whole + std::string(ending));
            if (!file && whole.ends_with(ending)) file = root_->FindFile(whole);
            if (file) return file->substr(0, file->size() - ending.size()) + part;
        }
    }
    return "";
}

std::shared_ptr<Asset> AssetBundle::Find(const std::type_info& kind, std::string_view name) const {
    const std::string full = FullName(kind, name);
    const PackageScope scope(root_);
    // FullName() looks in this bundle alone. An unknown name has to stop here, since the search
    // within the scope would go on to the needed bundles and the app.
    return full.empty() ? nullptr : FindAsset(kind, full);
}

SceneObject* AssetBundle::FindTemplate(std::string_view name) const {
    const std::string full = FullName(typeid(Template), name);
    const PackageScope scope(root_);
    return full.empty() ? nullptr : ::FindTemplate(full);
}

std::shared_ptr<AssetRequest> AssetBundle::Request(const std::type_info& kind, std::string_view name) const {
    const PackageScope scope(root_);
    return RequestAsset(kind, FullName(kind, name));
}

// ---- on its way in ----

struct BundleLoad::State {
    std::string path;
    int frame = FrameNumber();  // it was asked for in
    WebCall call;               // without an address for a file that isn't ours
    std::unique_ptr<WebRequest> request;
    // Set while a kept file is opened without asking the server. If it proves damaged, it is
    // fetched anew; Fetch() clears this, so a damaged download isn't fetched over and over.
    bool mayFetch = false;

    // Shared with the background job, which can so finish even when the load is gone. The job sets
    // isDone last, and root and error may be read only after that.
    struct Opening {
        std::atomic<bool> isDone = false;
        std::shared_ptr<BundleRoot> root;
        std::string error;
    };
    std::shared_ptr<Opening> opening;

    bool isDone = false;
    std::shared_ptr<AssetBundle> bundle;
    std::string error;

    bool IsKept() const { return !call.address.empty(); }
    void Fetch() {
        mayFetch = false;
        request = std::make_unique<WebRequest>(WebCall(call).IntoFile(path));
    }
    void Open() {
        opening = std::make_shared<Opening>();
        RunInBackground([opening = opening, path = path, isKept = IsKept()] {
            opening->root = BundleRoot::Open(path, opening->error);
            // What was kept may have been damaged since; a lesson would find out when it shows nothing.
            if (opening->root && isKept && !opening->root->IsWhole(opening->error)) opening->root = nullptr;
            opening->isDone = true;
        });
    }
    void Fail(std::string reason) {
        error = std::move(reason);
        isDone = true;
    }
    void OpenOlderOne(const std::string& reason) {
        // The first reason stays. If older versions prove damaged too, GoOn() deletes each and
        // comes back here for the next, and in the end the first failure is told.
        if (error.empty()) error = reason;
        const auto older = NewestVersionBeside(path);
        if (!older) return Fail(error);
        path = *older;
        Open();
    }
    void GoOn();
};

void BundleLoad::State::GoOn() {
    if (isDone || frame == FrameNumber()) return;
    if (request && request->IsDone()) {
        const std::string reason = request->Error();
        const bool isThere = request->Succeeded();
        request = nullptr;
        isThere ? Open() : OpenOlderOne(reason);
    }
    if (!opening || !opening->isDone) return;
    // Taken out before anything else starts: left in place, it would be handled again at the next
    // call, while a fetch is under way.
    const auto opened = std::exchange(opening, nullptr);
    if (opened->root) {
        bundle = AssetBundle::Adopt(std::move(opened->root));
        // The other versions go only now that this one has opened; until then they are the reserve
        // for OpenOlderOne().
        if (IsKept()) RemoveOtherVersions(path);
        error.clear();
        isDone = true;
    } else if (!IsKept()) {
        Fail(opened->error);
    } else {
        DeleteFile(path);
        mayFetch ? Fetch() : OpenOlderOne(opened->error);
    }
}

BundleLoad::BundleLoad(std::string path) : state_(std::make_shared<State>()) {
    state_->path = std::move(path);
    state_->Open();
}

BundleLoad::BundleLoad(std::string address, int version) : state_(std::make_shared<State>()) {
    State& state = *state_;
    state.path = CachedBundlePath(address, version);
    state.call = WebCall::Get(std::move(address));
    if (state.path.empty()) {
        state.Fail(Concat("\"", state.call.address, "\" names no bundle"));
    } else if (FileExists(state.path)) {
        state.mayFetch = true;
        state.Open();
    } else {
        state.Fetch();
    }
}

bool BundleLoad::IsDone() const {
    state_->GoOn();
    // The frame counts here too, because an address that names no bundle is done within the
    // constructor.
    return state_->isDone && state_->frame != FrameNumber();
}

float BundleLoad::Progress() const { return state_->request ? state_->request->Progress() : 1; }
int BundleLoad::Version() const { return VersionOfCachedBundle(state_->path); }
const std::shared_ptr<AssetBundle>& BundleLoad::Bundle() const { return state_->bundle; }
const std::string& BundleLoad::Error() const { return state_->error; }

RoutineWait BundleLoad::operator co_await() const {
    // The test holds a copy of the load, which shares its State, and so doesn't depend on this
    // object.
    const auto isDone = [load = *this] { return load.IsDone(); };
    return Until(isDone);
}
