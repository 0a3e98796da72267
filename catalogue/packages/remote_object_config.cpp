/*
 * Holds one package's record: reads it from "key:value" text, writes it back, merges what the
 * server publishes into it, and derives the paths of its files. Text goes line by line through
 * ReadLine into the fields, and CreateFileDescription writes keys that ReadLine knows, so a saved
 * record can be read again. Paths are put together on every call from the id, the type and the
 * folders, so changing one of these changes where the files are looked for. IsUsablePackageName
 * guards the reading, saving and deleting of a record's files, because the id becomes part of
 * their names.
 */
#include "catalogue/packages/remote_object_config.h"

#include <algorithm>

#include "catalogue/packages/remote_objects_manager.h"
#include "engine/content/json.h"
#include "engine/platform/files.h"
#include "foundation/text/translator.h"

using Config = RemoteObjectSetupConfig;

// A ':' would break the "id:version" lines of the versions file, and a ';' the lists of ids. An id
// "Zips" would make the package's own folder the one that holds the archives, so deleting that
// package would take them all. The characters are compared unsigned, since bytes above 127 could
// otherwise be negative and count as control characters.
bool IsUsablePackageName(std::string_view name) {
    if (name == "Zips") return false;  // the archives lie there
    return IsSinglePathComponent(name) && std::ranges::none_of(name, [](unsigned char c) { return c < ' ' || c == ':' || c == ';' || c == 127; });
}

std::string Config::TypeName() const { return EnumName(EnumNames(static_cast<RemoteObjectType*>(nullptr)), type); }
bool Config::IsTagged(std::string_view tag) const { return std::ranges::find(tags, tag) != tags.end(); }

// The separator depends on the text so far, not on the position: {"", "a"} gives "a", but {"a",
// "", "b"} gives "a;;b".
static std::string Join(const std::vector<std::string>& parts) {
    std::string text;
    for (const std::string& part : parts) text += (text.empty() ? "" : ";") + part;
    return text;
}

// ---- making ----

void Config::SetConfigFolder(const std::string& overrideFolder) {
    hasOverrideConfigFolder = !overrideFolder.empty();
    localConfigFolder = hasOverrideConfigFolder ? overrideFolder : RemoteObjectsManager::localFolderForRemoteConfigs;
}

Config::RemoteObjectSetupConfig(const std::string& fileContents, const std::string& overrideConfigSaveFolder,
                                bool loadPreferencesFromLocal) {
    // Has to come before the descriptor's path is asked for below, which is built from this
    // folder.
    SetConfigFolder(overrideConfigSaveFolder);
    const std::string text = ReplaceAll(fileContents, "\r", "");
    for (std::string_view line : Split(text, '\n')) ReadLine(line);
    // The id comes from the text just read, so it is checked before it becomes part of a path.
    if (!loadPreferencesFromLocal || !IsUsablePackageName(packageName)) return;
    const auto known = ReadText(GetDescriptionFilePath());
    // Only ever sets the mark: a text that brings its own bookmark keeps it, whatever the stored
    // descriptor says.
    if (known && known->find("bookmarked:True") != known->npos) isBookmarked = true;
}

Config::RemoteObjectSetupConfig(std::string prefabName, std::string packageName, RemoteObjectType type, int version,
                                const std::string& overrideConfigSaveFolder)
    : packageName(std::move(packageName)), prefabName(std::move(prefabName)), type(type), version(version) {
    SetConfigFolder(overrideConfigSaveFolder);
}

// ---- the descriptor ----

static std::vector<std::string> ReadList(std::string_view value) {
    // "tags:" with nothing or only blanks behind it means no tags, not one tag with an empty name.
    if (Trim(value).empty()) return {};
    const auto parts = Split(value, ';');
    return {parts.begin(), parts.end()};
}

// Splits at the first colon only, so "prefabName:a:b" gives the value "a:b". Lines without a colon
// and unknown keys are passed over, and of two lines with the same key the later one wins.
void Config::ReadLine(std::string_view line) {
    const size_t colon = line.find(':');
    if (colon == line.npos) return;
    const std::string_view key = line.substr(0, colon), value = line.substr(colon + 1);

    const std::pair<std::string_view, std::string*> texts[] = {
        {"packageName", &packageName}, {"prefabName", &prefabName},        {"creatorID", &creatorID},
        {"creatorEmail", &creatorEmail}, {"institution", &ownerInstitution},
    };
    // The last number is taken when the value can't be read. For the three versions held here it
    // is -1, which makes HasTerms and its like answer no.
    const struct { std::string_view key; int* field; int otherwise; } numbers[] = {
        {"version", &version, 0},           {"order", &order, 0},
        {"previewImgVersion", &previewImgVersion, -1}, {"termsVersion", &termsVersion, -1}, {"localFileVersion", &localFileVersion, -1},
    };
    const std::pair<std::string_view, std::vector<std::string>*> lists[] = {
        {"dependencies", &dependencies}, {"tags", &tags}, {"ownerApps", &ownerApps}};

    for (const auto& [name, field] : texts) {
        if (key == name) *field = value;
    }
    for (const auto& number : numbers) {
        if (key == number.key) *number.field = ParseInt(value).value_or(number.otherwise);
    }
    for (const auto& [name, field] : lists) {
        if (key == name) *field = ReadList(value);
    }
    // Any word other than Asset and Model counts as Experience, while a text without a type line
    // leaves the default, Asset.
    if (key == "type") type = value == "Asset" ? Asset : value == "Model" ? Model : Experience;
    if (key == "bookmarked") isBookmarked = ParseTruth(value).value_or(isBookmarked);
}

// A value with a line break would bring lines of its own.
static std::string OneLine(std::string text) {
    std::ranges::replace_if(text, [](char c) { return c == '\n' || c == '\r'; }, ' ');
    return text;
}

// Not const, since it drops empty list entries from the record itself. State that matters only
// while the app runs is left out, and so is filesFolder.
std::string Config::CreateFileDescription() {
    std::string text = Concat("packageName:", OneLine(packageName), "\nprefabName:", OneLine(prefabName), "\ntype:", TypeName(),
                              "\nversion:", version, "\norder:", order, "\ncreatorID:", OneLine(creatorID),
                              "\ncreatorEmail:", OneLine(creatorEmail), "\nbookmarked:", isBookmarked ? "True" : "False", "\n");
    const std::pair<const char*, std::vector<std::string>*> lists[] = {
        {"dependencies:", &dependencies}, {"tags:", &tags}, {"ownerApps:", &ownerApps}};
    for (const auto& [key, list] : lists) {
        std::erase(*list, "");
        // An empty list gets no line; read back, the field then keeps its default, which is empty
        // too.
        if (!list->empty()) text += key + OneLine(Join(*list)) + "\n";
    }
    if (!ownerInstitution.empty()) text += "institution:" + OneLine(ownerInstitution) + "\n";
    return text + Concat("previewImgVersion:", previewImgVersion, "\ntermsVersion:", termsVersion, "\nlocalFileVersion:", localFileVersion, "\n");
}

// The check stands first, so for an unusable id no path is built and nothing is written; the
// caller gets false.
bool Config::SaveFileDescription() { return IsUsablePackageName(packageName) && WriteText(GetDescriptionFilePath(), CreateFileDescription()); }

void Config::RemoveFileDescriptionAndLocalAssets() {
    if (!IsUsablePackageName(packageName)) return;
    DeleteFile(GetZipFilePath());
    // With filesFolder set this is that folder, not the one in the catalogue.
    DeleteFolder(GetFilesFolder());
    DeleteFile(GetDescriptionFilePath());  // last: after a kill on the way it tells that there is something to delete
}

// Values pass through Json, which quotes and escapes them. Each added member ends with a comma, so
// the version, which is always there, has to close the object. It goes out as a bare number, the
// order as a string.
std::string Config::GetJSONDescription() const {
    std::string text = "{\n";
    const auto add = [&](const char* member, const std::string& value) {
        text += Concat("\t\"", member, "\": ", Json(value).Write(), ",\n");
    };
    add("package-id", packageName);
    add("asset-name", prefabName);
    add("type", TypeName());
    add("creator-id", creatorID);
    add("creator-email", creatorEmail);
    add("order", Concat(order));
    if (!dependencies.empty()) add("dependencies", Join(dependencies));
    if (!tags.empty()) add("tags", Join(tags));
    if (!ownerApps.empty()) add("owner-apps", Join(ownerApps));
    if (!ownerInstitution.empty()) add("institution", ownerInstitution);
    return text + Concat("\t\"version\": ", version, "\n}");
}

// ---- changes ----

// The server's word counts for what it publishes, the device's for what it holds.
bool Config::TakeDescription(const Config& published) {
    // Both comparisons need the former values, so they come before the copying.
    const bool moves = order != published.order;
    // Any difference counts, also a lower number.
    const bool isNewer = version != published.version;
    prefabName = published.prefabName;
    type = published.type;
    version = published.version;
    order = published.order;
    creatorID = published.creatorID;
    creatorEmail = published.creatorEmail;
    dependencies = published.dependencies;
    tags = published.tags;
    ownerApps = published.ownerApps;
    ownerInstitution = published.ownerInstitution;
    // A bookmark set on the device survives a description that has none.
    isBookmarked |= published.isBookmarked;
    staleTerms = published.termsVersion < 0;  // the former ones serve until then
    if (!staleTerms) termsVersion = published.termsVersion;
    // What was fetched in this run counts as not loaded, so that its update can be. A bundle in use stays until released.
    if (isNewer && type != Asset && !loading.IsRunning()) ForgetBundle();
    // The ordered list doesn't sort itself, so on true the caller has to take the record out and
    // insert it again.
    return moves;
}

// Renames the record only. Later paths use the new id and folder, but files already stored under
// the former ones are not moved.
void Config::ChangeObjectPackageName(std::string newPackName, const std::string& overrideConfigSaveFolder) {
    packageName = std::move(newPackName);
    localConfigFolder = overrideConfigSaveFolder.empty() ? RemoteObjectsManager::localFolderForRemoteConfigs : overrideConfigSaveFolder;
}

void Config::ChangeCreator(std::string id, std::string email) {
    creatorID = std::move(id);
    creatorEmail = std::move(email);
}

void Config::SetBookmarked(bool bookmarked) {
    isBookmarked = bookmarked;
    // Saved before the listeners run, so one that reads the descriptor finds the new state.
    SaveFileDescription();
    bookmarkChangeListeners();
}

void Config::RemoveBookmarkListener(const Callback<>& listener) { bookmarkChangeListeners.RemoveFirst(listener); }

// ---- files ----

std::string Config::GetAuxiliaryFilesFolder() const { return PersistentFolder() + localConfigFolder; }
// Asset packages share the folder of the experiences; only models have their own.
std::string Config::GetCatalogueFolder() const { return PersistentFolder() + (type == Model ? RemoteObjectsManager::localFolderForModels : RemoteObjectsManager::localFolderForExperiences); }

// For the id "heart" and the code "en" the name is "heart_Main_en.txt"; without a code the
// translator's current language is used. Unless filesFolder is set, it looks among the experiences
// whatever the type.
std::string Config::GetExperienceFilePath(const std::string& langCode) const {
    const std::string& code = langCode.empty() ? QelTranslator::language : langCode;
    // A stored or downloaded code that is no plain one names no file.
    const std::string folder = filesFolder.empty() ? Concat(PersistentFolder(), RemoteObjectsManager::localFolderForExperiences, packageName, "/") : filesFolder;
    return Concat(folder, packageName, "_Main_", IsPlainLanguageCode(code) ? code : "", ".txt");
}

bool Config::IsExperienceTranslationAvailable(const std::string& langCode) const { return FileExists(GetExperienceFilePath(langCode)); }

std::string Config::GetImagePathForExperienceImageSrc(const std::string& imageName) const {
    // GetFilesFolder ends with "/", so the subfolder's name can follow directly.
    return PathInside(GetFilesFolder() + "Images", imageName + ".png").value_or("");
}

// Callers have to test for "" before they open the file, as with the pictures.
std::string Config::GetAudioPathForExperienceImageSrc(const std::string& clipName) const {
    return PathInside(GetFilesFolder() + "Audios", clipName + ".wav").value_or("");
}
