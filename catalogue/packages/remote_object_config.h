#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/value_type.h"

class Sprite;

// One downloadable package: what the content server says of it, which files of it the device holds, and where.
// The catalogue keeps one record for each; cards, lessons and 3D objects hold Refs to them.
class RemoteObjectSetupConfig : public Tracked {
public:
    enum RemoteObjectType { Asset, Experience, Model };

    std::string packageName;                 // its id, and the stem of every file name
    std::string prefabName;                  // the ready-made object inside an asset bundle
    RemoteObjectType type = Asset;
    int version = 0;                         // published on the server
    int previewImgVersion = -1;              // held here; -1: none
    int termsVersion = -1;
    int localFileVersion = -1;
    std::vector<std::string> dependencies, tags, ownerApps;
    std::string ownerInstitution;            // "" for everybody
    std::string creatorID, creatorEmail;
    int order = 0;                           // weight in the catalogue
    std::string localConfigFolder;           // of descriptor, icon and terms, below the persistent folder
    bool hasOverrideConfigFolder = false;
    bool isBookmarked = false;

    explicit RemoteObjectSetupConfig(const std::string& fileContents, const std::string& overrideConfigSaveFolder = "",
                                     bool loadPreferencesFromLocal = false);
    RemoteObjectSetupConfig(std::string prefabName, std::string packageName, RemoteObjectType type, int version,
                            const std::string& overrideConfigSaveFolder);

    // ---- the descriptor: lines of "key:value" ----
    std::string CreateFileDescription();  // drops empty entries of the lists
    bool SaveFileDescription();
    void RemoveFileDescriptionAndLocalAssets();
    std::string GetJSONDescription() const;  // what registers it on the server

    void ChangeObjectPackageName(std::string newPackName, const std::string& overrideConfigSaveFolder);
    void ChangeCreator(std::string id, std::string email);

    bool IsBookmarked() const { return isBookmarked; }
    void SetBookmarked(bool bookmarked);
    void RegisterBookmarkListener(Callback<> listener) { bookmarkChangeListeners.Add(std::move(listener)); }
    void RemoveBookmarkListener(const Callback<>& listener);

    // ---- files ----
    std::string GetAuxiliaryFilesFolder() const;
    std::string GetDescriptionFilePath() const { return GetAuxiliaryFilesFolder() + packageName + "_Description.txt"; }
    std::string GetPreviewImagePath() const { return GetAuxiliaryFilesFolder() + packageName + "_Icon.png"; }
    std::string GetTermsFilePath() const { return GetAuxiliaryFilesFolder() + packageName + "_Terms.xml"; }
    std::string GetZipFolder() const { return GetCatalogueFolder() + "Zips"; }
    std::string GetZipFilePath() const { return GetZipFolder() + "/" + packageName + ".zip"; }
    std::string GetFilesFolder() const { return GetCatalogueFolder() + packageName + "/"; }
    std::string GetExperienceFilePath(const std::string& langCode = "") const;
    // "" for a name that leads out of the package's folder: names come from downloaded lessons.
    std::string GetImagePathForExperienceImageSrc(const std::string& imageName) const;
    std::string GetAudioPathForExperienceImageSrc(const std::string& clipName) const;

    bool HasPreviewImage() const { return previewImgVersion >= 0; }
    bool HasLatestPreviewImage() const { return previewImgVersion == version; }
    bool HasTerms() const { return termsVersion >= 0; }
    bool HasLatestTerms() const { return termsVersion == version; }
    bool HasLocalBundle() const { return localFileVersion >= 0; }
    bool HasLatestLocalBundle() const { return localFileVersion == version; }
    bool IsExperienceTranslationAvailable(const std::string& langCode) const;

    static constexpr const char* kConfigFolder = "/RemoteObjectConfigs/";
    static constexpr const char* kExperienceFolder = "/ExperienceCatalogue/";
    static constexpr const char* kModelFolder = "/ModelsCatalogue/";

private:
    std::string GetCatalogueFolder() const;
    void SetConfigFolder(const std::string& overrideFolder);
    void ReadLine(std::string_view line);

    Event<> bookmarkChangeListeners;
};
ENUM_NAMES(RemoteObjectSetupConfig::RemoteObjectType, Asset, Experience, Model)

// An id may only name something directly in a folder, whatever a server or a file says.
bool IsUsablePackageName(std::string_view name);
