// The list of bundles: the shipped one, the newer one from the server, and what of it is on this device.
#include "catalogue/bundles/bundle_manager.h"

#include <algorithm>

#include "catalogue/packages/remote_object_config.h"
#include "engine/core/world.h"
#include "engine/data/xml.h"
#include "engine/platform/files.h"
#include "engine/web/request.h"

// Fields and methods named here belong to the component's registration; the version numbers and
// the list of bundles are left out, since OnCreate fills them from the lists and the installed
// file.
REGISTER_COMPONENT(QelMCBundleManager, FIELD(minTimeBetweenUpdateCheck), FIELD(loadingNewContentScreenGO), METHOD(PrintBundles),
                   METHOD(ClearAllBundles), ORDER(-500));

Ref<QelMCBundleManager> QelMCBundleManager::instance;

// The server's list as it came, written by DownloadRemoteBundleList and read again at the next
// start.
static std::string StoredList() { return PersistentFolder() + "/RemoteQelMCBundles.xml"; }
// Kept apart from the list, as it records what this device has rather than what the server offers.
static std::string InstalledFile() { return PersistentFolder() + "/InstalledQelMCBundles.txt"; }

// Sets the version together with the two flags derived from it, so they can't disagree. With
// localVersion 1 and remoteVersion 9, version 1 is available locally but not up to date; a
// negative version means that nothing is here. Call it again after a change to localVersion or
// remoteVersion, as the flags aren't worked out on reading.
void QelMCBundle::SetInstalled(int version) {
    installedVersion = version;
    isUpToDate = version >= localVersion && version >= remoteVersion;
    isAvailableLocally = version >= 0;
}

// ---- start ----

static std::string ShippedList() {
    // A project's own list goes first, then the fallback. With neither, the empty text leads to
    // version 0 and to no bundles.
    if (const auto list = FindAsset<TextAsset>("QelMCBundles")) return list->text;
    LogWarning("Reading fallback bundle in Resources. Should probably create a QelMCBundles for this project.");
    const auto fallback = FindAsset<TextAsset>("QelMCBundlesFallback");
    return fallback ? fallback->text : "";
}

// The order matters. The instance is set before a list is read, because ReadBundleList finds known
// bundles through it and would otherwise add an id a second time. The installed versions come
// after both lists, since a line for an id not yet described is dropped.
void QelMCBundleManager::OnCreate() {
    // A second manager removes its own object and leaves the first with its state.
    if (instance) return object->Destroy();
    instance = this;
    object->KeepAcrossScenes();

    const std::string shipped = ShippedList();
    localVersion = GetXMLVersion(shipped);
    ReadBundleList(shipped);
    if (const auto stored = ReadText(StoredList())) {
        remoteVersion = GetXMLVersion(*stored);
        // The stored list is laid over the shipped one only when it is newer. If the app ships
        // version 8 and the stored list is 6, the shipped one stands; it also stands when both are
        // equal.
        if (localVersion < remoteVersion) ReadBundleList(*stored);
    }
    if (const auto installed = ReadText(InstalledFile())) ReadInstalledBundles(*installed);
    LoadCoreBundles();
    CheckAutoDownloadAndUpdateRequired();
}

// ---- the list ----

bool QelMCBundleManager::HasAssetBundleDescription(const std::string& bundleID) { return GetAssetBundleDescription(bundleID); }

// The pointer stays good while the manager lives: bundles is a deque that grows only at its end,
// which doesn't move its elements. The downloadQueue holds such pointers too.
QelMCBundle* QelMCBundleManager::GetAssetBundleDescription(const std::string& bundleID) {
    if (!instance) return nullptr;
    const auto found = std::ranges::find(instance->bundles, bundleID, &QelMCBundle::id);
    return found == instance->bundles.end() ? nullptr : &*found;
}

std::deque<QelMCBundle>& QelMCBundleManager::GetAllBundleDescriptions() {
    // Gives callers something to loop over when there is no manager.
    static std::deque<QelMCBundle> none;
    return instance ? instance->bundles : none;
}

// Takes the "v" of the first "bundles" element. A missing or unreadable number counts as 0, as
// does a text without that element, such as an error page.
int QelMCBundleManager::GetXMLVersion(const std::string& xmlText) {
    const XmlDocument document = XmlDocument::Parse(xmlText);
    const auto lists = document.Root().All("bundles");
    return lists.empty() ? 0 : ParseInt(lists[0].Attribute("v")).value_or(0);
}

// Reads one child element of a bundle; an unknown one says nothing.
static void ReadField(QelMCBundle& bundle, std::string_view key, const std::string& value) {
    // Each table pairs an element's name with the field it fills, so a new plain field needs just
    // one more row in the table of its type.
    const std::pair<std::string_view, std::string QelMCBundle::*> texts[] = {
        {"assetName", &QelMCBundle::assetName},
        {"remoteURL", &QelMCBundle::remoteURL},
        {"localURL", &QelMCBundle::localURL},
        {"titleTagID", &QelMCBundle::titleTagID},
        {"descriptionTagID", &QelMCBundle::descriptionTagID},
        {"remotePreviewURL", &QelMCBundle::remotePreviewURL},
        {"localPreviewURL", &QelMCBundle::localPreviewURL}};
    const struct { std::string_view key; int QelMCBundle::*field; int whenEmpty; } numbers[] = {
        {"remoteVersion", &QelMCBundle::remoteVersion, 0},
        {"localVersion", &QelMCBundle::localVersion, 0},
        {"downloadPriority", &QelMCBundle::downloadPriority, 10}};
    const struct { std::string_view key; bool QelMCBundle::*field; bool whenEmpty; } truths[] = {
        {"autoLoad", &QelMCBundle::autoLoad, false},
        {"autoDownloadPreview", &QelMCBundle::autoDownloadPreview, true}};

    // An empty element and a bad one differ: an empty downloadPriority gives 10, whereas "new" is
    // logged and gives 0. For truths a bad value gives false, even where an empty one would give
    // true.
    const auto take = [&](auto& field, const auto& parsed, auto whenEmpty) {
        if (!value.empty() && !parsed) LogError("Bad format on ", key, " of bundle ", bundle.id);
        field = value.empty() ? whenEmpty : parsed.value_or(0);
    };
    for (const auto& [name, field] : texts) {
        if (key == name) bundle.*field = value;
    }
    for (const auto& number : numbers) {
        if (key == number.key) take(bundle.*number.field, ParseInt(value), number.whenEmpty);
    }
    for (const auto& truth : truths) {
        if (key == truth.key) take(bundle.*truth.field, ParseTruth(value), truth.whenEmpty);
    }
    // Anything but the exact text "ASSET" makes it a scene bundle.
    if (key == "bundleType") bundle.bundleType = value == "ASSET" ? QelMCBundle::ASSET : QelMCBundle::SCENE;
    if (key == "autoDownload") {
        // Any other text, an empty one included, means UPDATE_ONLY.
        bundle.autoDownload = value == "ALL" ? QelMCBundle::ALL : value == "NONE" ? QelMCBundle::NONE : QelMCBundle::UPDATE_ONLY;
    }
    // Adds without looking for duplicates; ReadBundleList empties the dependencies beforehand.
    if (key == "dependency") bundle.dependencies.push_back(value);
}

// Lays a list over what is already known. Bundles are matched by id, and a field that the new list
// doesn't mention keeps its former value; a bundle missing from the new list stays.
void QelMCBundleManager::ReadBundleList(const std::string& bundleList) {
    const XmlDocument document = XmlDocument::Parse(bundleList);
    // A broken text, such as one cut off within a tag, changes nothing.
    if (!document.Root()) return;
    const auto addresses = document.Root().All("remoteFileURL");
    if (addresses.size() != 1) {
        LogError("Should provide exactly 1 RemoteFileURL tag for remote bundle list.");
    } else if (const std::string address(Trim(addresses[0].Text())); address != remoteBundleURL) {
        // Only a changed address starts a download, so reading the same list again doesn't ask the
        // server again. The address is empty at first, hence an empty tag starts none. A newer
        // list may name another address, which is then followed.
        remoteBundleURL = address;
        StartRoutine(DownloadRemoteBundleList(true));
    }
    for (const XmlElement element : document.Root().All("bundle")) {
        const std::string id(element.Attribute("id"));
        if (!IsUsablePackageName(id)) {  // files are named after it
            LogWarning("QelMCBundleManager: leaving out a bundle with the unusable id \"", id, "\"");
            continue;
        }
        QelMCBundle* bundle = GetAssetBundleDescription(id);
        if (!bundle) {
            bundle = &bundles.emplace_back();
            bundle->id = id;
        }
        // ReadField appends, so a second reading would double the dependencies without this. A
        // list that gives none for this bundle leaves the former ones.
        if (element.Child("dependency")) bundle->dependencies.clear();
        // The inner markup is taken as written, so "&amp;" stays escaped in a bundle's fields,
        // unlike in the address above, which is read as text.
        for (const XmlElement child : element.Children()) ReadField(*bundle, child.Name(), document.InnerMarkup(child));
        // Comes after the fields, because the flags depend on the versions just read. What ships
        // counts as installed, and a newer download isn't lowered: installed 7 with localVersion 2
        // stays 7.
        bundle->SetInstalled(std::max(bundle->installedVersion, bundle->localVersion));
        bundle->isLoadedInMemory = loadedBundles.contains(id) || bundle->IsBuiltIn();
    }
}

// ---- what was installed: lines of "id:version" ----

void QelMCBundleManager::SaveInstalledBundleFile() const {
    std::string text;
    for (const QelMCBundle& bundle : bundles) {
        // What ships with the app is known from the list, so only newer downloads are written: 7
        // over a localVersion of 2 is, 3 over 3 isn't.
        if (bundle.installedVersion >= 0 && bundle.installedVersion > bundle.localVersion) {
            text += Concat(bundle.id, ":", bundle.installedVersion, "\n");
        }
    }
    WriteText(InstalledFile(), text);
}

// Trimming takes off the "\r" of "Kept:7\r". Lines without exactly two parts, without a number or
// with an unknown id are passed over.
void QelMCBundleManager::ReadInstalledBundles(const std::string& text) {
    for (const std::string_view line : Split(text, '\n')) {
        const auto parts = Split(Trim(line), ':');
        const auto version = parts.size() == 2 ? ParseInt(parts[1]) : std::nullopt;
        QelMCBundle* bundle = version ? GetAssetBundleDescription(std::string(parts[0])) : nullptr;
        if (bundle) bundle->SetInstalled(*version);
    }
}

// Within this file only OnCreate reads the two deleted files, so their absence shows at the next
// start.
void QelMCBundleManager::ClearAllLocalBundles() {
    DeleteFile(InstalledFile());
    DeleteFile(StoredList());
    ClearBundleCache();
}

// ---- a newer list ----

Routine QelMCBundleManager::DownloadRemoteBundleList(bool onlineUpdate) {
    // Lets the reading that started this routine finish first. If the shipped and the stored list
    // name different addresses, both routines then use the later one.
    co_await NextFrame();
    const WebRequest request(WebCall::Get(CompleteAddress(remoteBundleURL)));
    co_await request;
    const std::string list = request.Text();
    const int version = GetXMLVersion(list);
    // Compared after the wait, so that of two downloads under way the second finds the version
    // already taken and stops.
    if (!request.Succeeded() || version <= std::max(remoteVersion, localVersion)) co_return;

    LogInfo("Got a newer version of the bundles xml. Version ", version);
    remoteVersion = version;
    WriteText(StoredList(), list);
    ReadBundleList(list);
    if (!onlineUpdate) co_return;
    std::vector<std::string> outdated;
    // Gathered before any reloading, since a reload changes loadedBundleVersions while this loop
    // would still be walking it. Each loaded id must have a description, as the lookup isn't
    // checked.
    for (const auto& [id, loadedVersion] : loadedBundleVersions) {
        if (loadedVersion < GetAssetBundleDescription(id)->remoteVersion) outdated.push_back(id);
    }
    for (const std::string& id : outdated) {
        LogInfo("Reloading ", id);
        // One after another; a reload can take long, as it waits until an open scene of the bundle
        // is left.
        co_await ReloadNewerVersion(id);
    }
    LogInfo("New update is loaded!");
    // Set last, and also when nothing was outdated, so it tells that the list and the reloads are
    // through.
    updateIsLoaded = true;
}

// ---- for developers ----

std::shared_ptr<AssetBundle> QelMCBundleManager::contextOfDevelopers;

// Gives null when there is no context or it lacks the asset. The kind must be that of the type
// asked for, because GetLoadedResourceFromBundle casts the result without a check.
std::shared_ptr<Asset> QelMCBundleManager::FindInContextOfDevelopers(const std::type_info& kind, const std::string& name) {
    LogWarning("2024 ---- Using QelMCBundleManager to load an asset: ", name, ". This needs to fade out to remote object managers");
    auto found = contextOfDevelopers ? contextOfDevelopers->Find(kind, name) : nullptr;
    if (!found) LogError("ZZZLegacy: Could not find asset in bundle ", name);
    return found;
}

void QelMCBundleManager::ClearAllBundles() {
    LogInfo("Clearing all local bundle files.");
    ClearAllLocalBundles();
}

// Shows what the lists say; the installed version and the flags derived from it aren't printed.
void QelMCBundleManager::PrintBundles() {
    LogInfo("Bundle URL for remote is ", remoteBundleURL);
    for (const QelMCBundle& bundle : bundles) {
        LogInfo(std::string(46, '*'));
        LogInfo("New Bundle: ", bundle.id);
        LogInfo("      type ", EnumName(EnumNames(&bundle.bundleType), bundle.bundleType));
        LogInfo("      assetName ", bundle.assetName);
        LogInfo("      remoteURL ", bundle.remoteURL);
        LogInfo("      localURL ", bundle.localURL);
        LogInfo("      remoteVersion ", bundle.remoteVersion);
        LogInfo("      localVersion ", bundle.localVersion);
        LogInfo("      autoDownload ", EnumName(EnumNames(&bundle.autoDownload), bundle.autoDownload));
        LogInfo("      autoDownloadPreview ", bundle.autoDownloadPreview);
        LogInfo("      downloadPriority ", bundle.downloadPriority);
        LogInfo("      titleTagID ", bundle.titleTagID);
        LogInfo("      descriptionTagID ", bundle.descriptionTagID);
        LogInfo("      remotePreviewURL ", bundle.remotePreviewURL);
        LogInfo("      localPreviewURL ", bundle.localPreviewURL);
        for (const std::string& id : bundle.dependencies) LogInfo("        Dependency: ", id);
    }
}
