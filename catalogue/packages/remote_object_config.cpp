#include "catalogue/packages/remote_object_config.h"

#include <algorithm>

#include "engine/platform/files.h"
#include "foundation/text/translator.h"

using Config = RemoteObjectSetupConfig;

bool IsUsablePackageName(std::string_view name) { return IsSinglePathComponent(name); }

static std::string NameOf(Config::RemoteObjectType type) { return EnumName(EnumNames(static_cast<Config::RemoteObjectType*>(nullptr)), type); }

static std::string Join(const std::vector<std::string>& parts) {
    std::string text;
    for (const std::string& part : parts) text += (text.empty() ? "" : ";") + part;
    return text;
}

// ---- making ----

void Config::SetConfigFolder(const std::string& overrideFolder) {
    hasOverrideConfigFolder = !overrideFolder.empty();
    localConfigFolder = hasOverrideConfigFolder ? overrideFolder : kConfigFolder;
}

Config::RemoteObjectSetupConfig(const std::string& fileContents, const std::string& overrideConfigSaveFolder,
                                bool loadPreferencesFromLocal) {
    SetConfigFolder(overrideConfigSaveFolder);
    const std::string text = ReplaceAll(fileContents, "\r", "");
    for (std::string_view line : Split(text, '\n')) ReadLine(line);
    if (!loadPreferencesFromLocal || !IsUsablePackageName(packageName)) return;
    const auto known = ReadText(GetDescriptionFilePath());
    if (known && known->find("bookmarked:True") != known->npos) isBookmarked = true;
}

Config::RemoteObjectSetupConfig(std::string prefabName, std::string packageName, RemoteObjectType type, int version,
                                const std::string& overrideConfigSaveFolder)
    : packageName(std::move(packageName)), prefabName(std::move(prefabName)), type(type), version(version) {
    SetConfigFolder(overrideConfigSaveFolder);
}

// ---- the descriptor ----

static std::vector<std::string> ReadList(std::string_view value) {
    if (Trim(value).empty()) return {};
    const auto parts = Split(value, ';');
    return {parts.begin(), parts.end()};
}

void Config::ReadLine(std::string_view line) {
    const size_t colon = line.find(':');
    if (colon == line.npos) return;
    const std::string_view key = line.substr(0, colon), value = line.substr(colon + 1);

    const std::pair<std::string_view, std::string*> texts[] = {
        {"packageName", &packageName}, {"prefabName", &prefabName},        {"creatorID", &creatorID},
        {"creatorEmail", &creatorEmail}, {"institution", &ownerInstitution},
    };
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
    if (key == "type") type = value == "Asset" ? Asset : value == "Model" ? Model : Experience;
    if (key == "bookmarked") isBookmarked = ParseTruth(value).value_or(isBookmarked);
}

std::string Config::CreateFileDescription() {
    std::string text = Concat("packageName:", packageName, "\nprefabName:", prefabName, "\ntype:", NameOf(type), "\nversion:", version,
                              "\norder:", order, "\ncreatorID:", creatorID, "\ncreatorEmail:", creatorEmail,
                              "\nbookmarked:", isBookmarked ? "True" : "False", "\n");
    const std::pair<const char*, std::vector<std::string>*> lists[] = {
        {"dependencies:", &dependencies}, {"tags:", &tags}, {"ownerApps:", &ownerApps}};
    for (const auto& [key, list] : lists) {
        std::erase(*list, "");
        if (!list->empty()) text += key + Join(*list) + "\n";
    }
    if (!ownerInstitution.empty()) text += "institution:" + ownerInstitution + "\n";
    return text + Concat("previewImgVersion:", previewImgVersion, "\ntermsVersion:", termsVersion, "\nlocalFileVersion:", localFileVersion, "\n");
}

bool Config::SaveFileDescription() { return IsUsablePackageName(packageName) && WriteText(GetDescriptionFilePath(), CreateFileDescription()); }

void Config::RemoveFileDescriptionAndLocalAssets() {
    if (!IsUsablePackageName(packageName)) return;
    DeleteFile(GetDescriptionFilePath());
    DeleteFile(GetZipFilePath());
    DeleteFolder(GetFilesFolder());
}

std::string Config::GetJSONDescription() const {
    std::string text = "{\n";
    const auto add = [&](const char* member, const std::string& value) {
        text += Concat("\t\"", member, "\": \"", value, "\",\n");
    };
    add("package-id", packageName);
    add("asset-name", prefabName);
    add("type", NameOf(type));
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

void Config::ChangeObjectPackageName(std::string newPackName, const std::string& overrideConfigSaveFolder) {
    packageName = std::move(newPackName);
    localConfigFolder = overrideConfigSaveFolder.empty() ? kConfigFolder : overrideConfigSaveFolder;
}

void Config::ChangeCreator(std::string id, std::string email) {
    creatorID = std::move(id);
    creatorEmail = std::move(email);
}

void Config::SetBookmarked(bool bookmarked) {
    isBookmarked = bookmarked;
    SaveFileDescription();
    bookmarkChangeListeners();
}

void Config::RemoveBookmarkListener(const Callback<>& listener) { bookmarkChangeListeners.RemoveFirst(listener); }

// ---- files ----

std::string Config::GetAuxiliaryFilesFolder() const { return PersistentFolder() + localConfigFolder; }
std::string Config::GetCatalogueFolder() const { return PersistentFolder() + (type == Model ? kModelFolder : kExperienceFolder); }

std::string Config::GetExperienceFilePath(const std::string& langCode) const {
    const std::string& code = langCode.empty() ? QelTranslator::language : langCode;
    // A stored or downloaded code that is no plain one names no file.
    return PersistentFolder() + kExperienceFolder + packageName + "/" + packageName + "_Main_" + (IsPlainLanguageCode(code) ? code : "") + ".txt";
}

bool Config::IsExperienceTranslationAvailable(const std::string& langCode) const { return FileExists(GetExperienceFilePath(langCode)); }

std::string Config::GetImagePathForExperienceImageSrc(const std::string& imageName) const {
    return PathInside(GetFilesFolder() + "Images", imageName + ".png").value_or("");
}

std::string Config::GetAudioPathForExperienceImageSrc(const std::string& clipName) const {
    return PathInside(GetFilesFolder() + "Audios", clipName + ".wav").value_or("");
}
