/*
 * Keeps the catalogue: it finds the packages stored on the device at start, asks the server for
 * its list, merges each answer into the records and withdraws what is no longer offered. The map
 * owns the records, while remoteObjectsInOrder holds bare pointers to the same ones, heaviest
 * first, so both have to change together. serverVersions mirrors the last known list and is stored
 * in a file of its own. An answer goes from GetRemoteVersionsFromServer through
 * ReadRemoteConfigsFromTextBlock to ReadNewConfigFromText or Withdraw, and listeners are told at
 * the end.
 */
#include "catalogue/packages/remote_objects_manager.h"

#include <algorithm>

#include "engine/platform/address.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/web/request.h"
#include "foundation/core/configuration.h"
#include "foundation/core/package_resources.h"
#include "foundation/core/update_scheduler.h"
#include "foundation/screens/viewer_selection.h"

REGISTER_RECORD(ServerTranslationOverrideFiles, FIELD(fileName), FIELD(file));
REGISTER_COMPONENT(RemoteObjectsManager, FIELD(serverOverrideObjs), FIELD(serverOverrideFiles), METHOD(ClearEverythingInCache),
                   METHOD(PrintAllBundersOrders), ORDER(-600));

using Config = RemoteObjectSetupConfig;

Ref<RemoteObjectsManager> RemoteObjectsManager::instance;
bool RemoteObjectsManager::autoDownloadPreview = true;
// Static, so screens can register before there is an instance.
std::vector<Callback<>> RemoteObjectsManager::updateListeners;

static constexpr const char* kProcess = "RemoteObjectsVersion";
static RemoteObjectsManager::InstitutionSource institutionSource;
void RemoteObjectsManager::SetInstitutionSource(InstitutionSource source) { institutionSource = source; }
// Without a source the institution is "", and the list's address then names none.
std::string RemoteObjectsManager::CurrentInstitution() { return institutionSource ? institutionSource() : ""; }

static std::string VersionsFile() { return PersistentFolder() + RemoteObjectsManager::serverVersionsFilePath; }

// ---- start ----

void RemoteObjectsManager::OnCreate() {
    // A second manager, for instance from a scene entered again, removes its own object and leaves
    // the first one's records alone.
    if (instance) return object->Destroy();
    instance = this;
    object->KeepAcrossScenes();
    // The stored records are read before the update is registered, so that an answer is merged
    // into them and what the device holds isn't forgotten.
    InitializeLists();
    QelUpdatesHandler::RegisterCallbackForUpdateProcess(
        kProcess, Callback<>(this, [this] { StartRoutine(GetRemoteVersionsFromServer()); }));
    if (RunningPlatform() != Platform::WindowsEditor || serverOverrideFiles.empty()) return;
    LogWarning("Overriding translation files for test, e.g., ", serverOverrideFiles.front().fileName);
    for (const auto& [fileName, file] : serverOverrideFiles) {
        if (file) QelTranslator::AddTranslationFile(fileName, file->text);
    }
}

// What is on the device is found by its descriptors. The list of versions only tells whether that is all: when it says
// something else, the server is asked at once.
void RemoteObjectsManager::InitializeLists() {
    constexpr std::string_view kEnding = "_Description.txt";
    ReadVersionsFromTextBlock(ReadText(VersionsFile()).value_or(""));
    std::map<std::string, int> found;
    const std::string folder = PersistentFolder() + localFolderForRemoteConfigs;
    for (const std::string& file : ListFiles(folder, kEnding)) {
        // "heart_Description.txt" gives the id "heart".
        const std::string id = file.substr(0, file.size() - kEnding.size());
        auto record = std::make_unique<Config>(ReadText(folder + file).value_or(""));
        // File name and content must agree, because paths are built from packageName: a record
        // with another id would be saved to, and deleted from, another package's files.
        if (record->packageName != id || !IsUsablePackageName(id)) {
            LogWarning("RemoteObjectsManager: ", file, " doesn't describe ", id);
            continue;
        }
        found[id] = record->version;
        // Before the move, which leaves the local pointer empty. The record itself stays at its
        // address, so the pointer in the list remains valid.
        AddObjectInOrderedList(record.get());
        remoteObjsByID[id] = std::move(record);
    }
    for (const auto& [id, version] : serverVersions) {
        if (!found.contains(id)) LogError("Could not locate local config file for ", id);
    }
    // If the file lists a:3 but there are descriptors for a:3 and b:1, the two differ and an
    // update is due. Afterwards the descriptors count, not the file.
    if (found.empty() || found != serverVersions) ForceUpdateOnServer();
    serverVersions = std::move(found);
}

void RemoteObjectsManager::ReadVersionsFromTextBlock(const std::string& text) {
    const std::string plain = ReplaceAll(text, "\r", "");
    for (const std::string_view line : Split(plain, '\n')) {
        const auto parts = Split(line, ':');
        // Exactly two parts are needed: "heart:4" is taken, while "heart", "a:b:4" and "heart:x"
        // are skipped. A repeated id keeps its last version.
        const auto version = parts.size() == 2 ? ParseInt(parts[1]) : std::nullopt;
        if (version && IsUsablePackageName(parts[0])) serverVersions[std::string(parts[0])] = *version;
    }
}

// Ids in this map have passed IsUsablePackageName and so contain no colon, which lets each line be
// split again when it is read.
void RemoteObjectsManager::SaveVersionsFileToDisk() const {
    std::string text;
    for (const auto& [id, version] : serverVersions) text += Concat(id, ":", version, "\n");
    WriteText(VersionsFile(), text);
}

// ---- the lists ----

Config* RemoteObjectsManager::GetRemoteObjectConfig(const std::string& packageID) {
    if (!instance) {
        LogError("Calling RemoteObjectManager without an existing instance!");
        return nullptr;
    }
    // Looked up with find, since the index operator would add an empty record for an unknown id.
    // The pointer is only lent: the record is destroyed when the package is withdrawn.
    const auto found = instance->remoteObjsByID.find(packageID);
    if (found != instance->remoteObjsByID.end()) return found->second.get();
    LogError("Requesting configuration of unexisting RemoteObject! (", packageID, ")");
    return nullptr;
}

bool RemoteObjectsManager::HasRemoteObjectConfig(const std::string& packageID) {
    return instance && instance->remoteObjsByID.contains(packageID);
}

const std::vector<Config*>& RemoteObjectsManager::GetAllRemoteObjects() {
    // A reference is returned, so the empty list must outlive the call. With an instance it is the
    // live list: copy it before doing anything that may add or withdraw packages.
    static const std::vector<Config*> none;
    return instance ? instance->remoteObjectsInOrder : none;
}

// Taken from the versions, so packages added by ForceAddListOfObjects are missing here until the
// server lists them.
std::vector<std::string> RemoteObjectsManager::GetAllRemoteObjectsCurrentlyInLibrary() const {
    std::vector<std::string> ids;
    for (const auto& [id, version] : serverVersions) ids.push_back(id);
    return ids;
}

// The heaviest first; among equals the one that came first.
void RemoteObjectsManager::AddObjectInOrderedList(Config* record) {
    // Relies on the list being sorted already. With the orders 5, 3, 3, 1, a new 3 goes before the
    // 1, behind its equals.
    const auto place = std::ranges::find_if(remoteObjectsInOrder, [&](const Config* other) { return other->order < record->order; });
    remoteObjectsInOrder.insert(place, record);
}

void RemoteObjectsManager::RemoveObjectInOrderedList(const std::string& id) {
    // Reads the id from each record, so all of them must still exist when this is called.
    std::erase_if(remoteObjectsInOrder, [&](const Config* record) { return record->packageName == id; });
}

// Takes ownership of the records; those refused are destroyed with the vector. Of two with the
// same id in one call, the second is refused. What is added here has no entry in serverVersions,
// so the next list from the server that doesn't name it withdraws it, unless it is the open
// experience.
void RemoteObjectsManager::ForceAddListOfObjects(std::vector<std::unique_ptr<Config>> records) {
    for (auto& record : records) {
        const std::string id = record->packageName;
        if (!instance || instance->serverVersions.contains(id) || instance->remoteObjsByID.contains(id)) {
            LogError("Cannot force add an object we already have a setup for. Ignoring: ", id);
            continue;
        }
        instance->AddObjectInOrderedList(record.get());
        instance->remoteObjsByID[id] = std::move(record);
    }
    TriggerGUIRefresh();
}

SceneObject* RemoteObjectsManager::GetObjOverrideIfAvailable(const std::string& objName) const {
    // Overrides count in the Windows editor only; elsewhere the answer is none, even if the scene
    // has some set.
    if (RunningPlatform() != Platform::WindowsEditor) return nullptr;
    for (const Ref<SceneObject>& each : serverOverrideObjs) {
        if (each && each->Name() == objName) return each;
    }
    return nullptr;
}

// ---- who wants to know ----

void RemoteObjectsManager::AddUpdateListener(Callback<> listener) { updateListeners.push_back(std::move(listener)); }

void RemoteObjectsManager::TriggerGUIRefresh() {
    // Removed here because nothing else takes listeners out of the list.
    std::erase_if(updateListeners, [](const Callback<>& listener) { return !listener; });
    const auto listeners = updateListeners;  // one of them may add others
    // The newest listener is called first. One added during the round is not in the copy and is
    // heard from the next refresh on.
    for (auto listener = listeners.rbegin(); listener != listeners.rend(); ++listener) (*listener)();
}

// ---- in step with the server ----

void RemoteObjectsManager::ForceUpdateOnServer() {
    // Asks the server nothing itself: it only drops the preference that QelUpdatesHandler names
    // for this process. RefreshVersionsImmediatly is the way to ask without the handler.
    const std::string lastTime = QelUpdatesHandler::PreferenceOf(kProcess);
    if (!HasPreference(lastTime)) return;
    DeletePreference(lastTime);
    SavePreferences();
}

void RemoteObjectsManager::RefreshVersionsImmediatly() {
    if (instance) instance->StartRoutine(instance->GetRemoteVersionsFromServer());
}

std::string RemoteObjectsManager::GetListAddress() const {
    std::string address = ConfigurationHandler::GetPropertyRawValue("remoteObjectListURL");
    const std::string app = ConfigurationHandler::GetAppName();
    // Without an app name, or for the CreatorApp, the list is asked for unfiltered: neither the
    // preview mark nor the institution is added.
    if (app.empty() || app == "CreatorApp") return address;
    // The configured address must have no query of its own, since this begins one. Names are
    // escaped because a blank or "&" in them would break it.
    address += "?appName=" + EscapeUrl(app);
    if (ConfigurationHandler::IsPreviewApp()) address += "&isPreview=true";
    const std::string institution = CurrentInstitution();
    if (!institution.empty()) address += "&institution=" + EscapeUrl(institution);
    return address;
}

Routine RemoteObjectsManager::GetRemoteVersionsFromServer() {
    const std::string address = GetListAddress();
    LogInfo("Triggering online remote objects list update!! ", address);
    WebRequest request(WebCall::Post(address, ""));
    co_await request;
    const std::string text = request.Text();
    const std::string error = request.Succeeded() ? "" : request.Error();
    // The text is read only when the request succeeded. Either failure leaves the records as they
    // were and makes the update due again.
    if (!error.empty() || !ReadRemoteConfigsFromTextBlock(text)) {
        LogWarning("GetRemoteVersionsFromServer Error: ", error.empty() ? "the answer is no list of packages" : error);
        ForceUpdateOnServer();
        co_return;
    }
    // Walks a copy, so that a listener that changes the list during these calls doesn't upset the
    // loops.
    const auto records = remoteObjectsInOrder;
    for (Config* record : records) record->DownloadLatestTerms();  // first: titles say more than pictures
    for (Config* record : records) {
        if (autoDownloadPreview) record->DownloadLatestPreviewImage();
    }
    // The downloads are only started above, not awaited. The listeners are told after three
    // seconds, whether or not everything has arrived.
    co_await Seconds(3);
    TriggerGUIRefresh();
}

// False, with nothing changed, for a text that is no list: an error page must not empty the catalogue.
bool RemoteObjectsManager::ReadRemoteConfigsFromTextBlock(const std::string& text) {
    constexpr std::string_view kBegin = "packageName:";
    const std::string plain = ReplaceAll(text, "\r", "");
    std::vector<std::string> blocks;
    for (const std::string_view line : Split(plain, '\n')) {
        // "packageName:" opens a new block, so it has to be the first line of each description.
        // Lines before the first one belong to no package and are dropped.
        if (line.starts_with(kBegin)) blocks.emplace_back();
        if (!blocks.empty() && !Trim(line).empty()) blocks.back() += Concat(line, "\n");
    }
    // An empty answer is a valid list without packages and withdraws the stored ones; text without
    // a single "packageName:" line is refused.
    if (blocks.empty() && !Trim(plain).empty()) return false;
    LogInfo("Got the response: ", blocks.size(), " packages");

    std::vector<std::string> seen;
    for (const std::string& block : blocks) seen.push_back(ReadNewConfigFromText(block));
    // Collected first, because Withdraw erases from the map this loop walks. It also gives
    // Withdraw an id that doesn't vanish with the map's entry.
    std::vector<std::string> withdrawn;
    for (const auto& [id, record] : remoteObjsByID) {
        const bool isOpen = id == ViewerSelection::experience;  // its pictures are still to be read
        if (!isOpen && std::ranges::find(seen, id) == seen.end()) withdrawn.push_back(id);
    }
    for (const std::string& id : withdrawn) Withdraw(id);
    SaveVersionsFileToDisk();
    return true;
}

std::string RemoteObjectsManager::ReadNewConfigFromText(const std::string& description) {
    // With true, the bookmark is taken over from the descriptor stored on the device, which the
    // server's text may not know of.
    auto published = std::make_unique<Config>(description, "", true);
    const std::string id = published->packageName;
    if (!IsUsablePackageName(id)) {
        LogWarning("RemoteObjectsManager: leaving out a package with the unusable id \"", id, "\"");
        return "";
    }
    serverVersions[id] = published->version;
    // For an unknown id this makes an empty entry, which is how a new package is recognised below.
    // The reference lets it be filled without a second lookup.
    auto& record = remoteObjsByID[id];
    if (!record) {
        record = std::move(published);
        AddObjectInOrderedList(record.get());
    } else if (record->TakeDescription(*published)) {
        // The place depends on the order, which has just changed, so the record is taken out and
        // inserted anew.
        std::erase(remoteObjectsInOrder, record.get());
        AddObjectInOrderedList(record.get());
    }
    // Written after the merge, so for a known package the file keeps the versions held on the
    // device.
    record->SaveFileDescription();
    return id;
}

// The id must be in the map, since the record is used without a check.
void RemoteObjectsManager::Withdraw(const std::string& id) {
    LogInfo("Removing id ", id, " from local list, it was excluded from remote");
    serverVersions.erase(id);
    // Done while the record is still in the map, because the removal reads its id.
    RemoveObjectInOrderedList(id);
    // Moved out so that it lives to the end of this function, while those told by StopLoading no
    // longer find it in the catalogue.
    const auto record = std::move(remoteObjsByID[id]);
    remoteObjsByID.erase(id);
    // Loading is stopped before the files are deleted, otherwise a running download could put them
    // back.
    record->StopLoading(id + " is no longer offered.");
    record->RemoveFileDescriptionAndLocalAssets();
}

// ---- for developers and a fresh start ----

void RemoteObjectsManager::ClearAllLocalBundles() {
    // Clears what is stored and makes an update due. The records in memory stay as they are.
    DeleteFile(VersionsFile());
    for (const char* folder : {localFolderForRemoteConfigs, localFolderForExperiences, localFolderForModels}) {
        DeleteFolder(PersistentFolder() + folder);
    }
    ForceUpdateOnServer();
    ClearBundleCache();
}

void RemoteObjectsManager::ClearEverythingInCache() {
    LogInfo("Clearing all local cache of remote assets.");
    ClearAllLocalBundles();
}

void RemoteObjectsManager::PrintAllRemoteObjsDescriptions() {
    if (!instance) return LogInfo("No remote objects currently loaded.");
    std::string text = "Remote objects:\n";
    // Walks the map, so the output is sorted by id; PrintAllBundersOrders shows the catalogue's
    // order instead.
    for (const auto& [id, record] : instance->remoteObjsByID) {
        text += Concat(id, " [", record->TypeName(), "] ", record->version, "\n");
    }
    LogInfo(text);
}

void RemoteObjectsManager::PrintAllBundersOrders() {
    std::string text;
    for (const Config* record : remoteObjectsInOrder) text += Concat(record->packageName, "(", record->order, ")\n");
    LogInfo(text);
}

// The resource loader of the older lessons also looks into the packages in memory.
static const struct PackageLookups {
    // Runs when the program's static objects are set up, so the lookup is in place without anyone
    // calling it. The catalogue is asked only at each lookup, and without an instance the list is
    // simply empty.
    PackageLookups() {
        ZorResources::SetPackageLookup([](const std::type_info& kind, const std::string& name) -> OverrideObject {
            for (Config* record : RemoteObjectsManager::GetAllRemoteObjects()) {
                OverrideObject found = record->loadedInMemory ? record->FindInBundle(kind, name) : OverrideObject();
                // When several loaded packages have something of this name, the first in the
                // catalogue's order wins, thus the heaviest.
                if (!found.IsEmpty()) return found;
            }
            return {};
        });
    }
} packageLookups;
