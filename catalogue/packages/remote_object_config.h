#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/asset_bundle.h"
#include "engine/core/callback.h"
#include "engine/core/routine.h"
#include "engine/core/value_type.h"
#include "engine/platform/files.h"
#include "foundation/core/resource_manager.h"
#include "foundation/text/translator.h"

class RichLabel;
class Sprite;
class Texture;

// One downloadable package: what the content server says of it, which files of it the device holds, and where; how it
// comes here, into memory, and away again. The catalogue keeps one record for each, also when the server publishes a new
// version; cards, lessons and 3D objects hold Refs to them.
//
//   package->LoadObject({this, &Heart::Show}, {this, &Heart::Fail});      fetches what isn't here, also what it needs
//   void Heart::Show() { package->GetPrefab({this, &Heart::Place}); }     a template: copy it
//   void Heart::OnDestroy() { if (package) package->UnloadObject(); }     with the last one its content goes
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
    std::string filesFolder;                 // of the content; "" in the catalogue. With "/" at its end

    // ---- while the app runs ----
    bool loadedInMemory = false;            // for experiences: was fetched in this run
    float loadingProgress = 0;              // in whole packages, those it needs included
    std::shared_ptr<AssetBundle> myBundle;  // of an Asset package
    int requesters = 0;                     // who holds it
    bool downloadingPreview = false, downloadingTerms = false;
    std::shared_ptr<Sprite> loadedPreviewImg;
    bool loadedTermsFile = false;  // the translator has it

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
    std::string TypeName() const;

    void ChangeCreator(std::string id, std::string email);

    bool IsTagged(std::string_view tag) const;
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
    std::string GetFilesFolder() const { return filesFolder.empty() ? GetCatalogueFolder() + packageName + "/" : filesFolder; }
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

    // ---- loading ----
    // Holds the package. The done listener is called at once when it is loaded already; of the others, each is told of
    // this one download only. Progress goes from 0 to 1.
    void LoadObject(Callback<> doneListener = {}, Callback<const std::string&> failedListener = {},
                    Callback<float> progressListener = {});
    void UnloadObject();  // lets go of one hold
    // The template `prefabName` of a loaded Asset package, or none.
    void GetPrefab(Callback<SceneObject*> callback, Callback<float> progressListener = {});
    template <class T = SceneObject>
    typename ResourceOf<T>::Type GetResourceFromLoadedBundle(const std::string& name) {
        return FindInBundle(typeid(T), name).template As<T>();
    }
    OverrideObject FindInBundle(const std::type_info& kind, const std::string& name);  // an error for a missing one

    std::string GetBundleURL() const;
    std::string GetServerPathForZipFile() const;
    void UninstallExperience();  // and what only it needed
    void DeleteBundleFromLocalStorage();
    void StopLoading(const std::string& reason);  // tells those who wait for a download

    // ---- preview ----
    void DownloadLatestPreviewImage(Callback<> listener = {});  // called in any case
    std::shared_ptr<Sprite> GetPreviewImage(bool forceRefreshFromFile = false);
    void OverridePreviewImage(std::shared_ptr<Sprite> sprite);
    std::string GetPreviewImageURL() const;

    // PNG or JPEG; none for bytes that are neither. A sprite's pivot is its lower left corner.
    static std::shared_ptr<Sprite> LoadSpriteFromFile(const Bytes& fileContents, float pixelsPerUnit = 100);
    static std::shared_ptr<Sprite> LoadSquareSpriteFromFile(const Bytes& fileContents, float pixelsPerUnit = 100);
    static std::shared_ptr<Texture> LoadTexture2DFromFile(const Bytes& fileContents);

    // ---- terms: the package's own texts ----
    void DownloadLatestTerms(Callback<> listener = {});  // called in any case
    // None when the package has no terms, "" for a missing one. A label is filled once the term arrives.
    std::optional<std::string> GetTerm(const std::string& termID, const std::string& langCode = "",
                                       RichLabel* labelForLookup = nullptr, bool hyphenate = false);
    std::vector<QelTranslator::Term> GetAllTerms() const;
    void ReloadTranslationFiles() { loadedTermsFile = false; }
    // Under which the translator has them. An author's own item doesn't mix with the published package of the same id.
    std::string TermsFileID() const { return (hasOverrideConfigFolder ? localConfigFolder : "") + packageName; }
    std::string AddTranslationTermsGetFileContent(const std::vector<QelTranslator::Term>& terms);
    void OverrideTermsFiles(const TextAsset& resource);

    bool IsAnnouncement() const { return packageName.starts_with("fake"); }  // of something that can't be had yet
    std::string GetWebBasedExperienceURL(const std::string& langCode = "");
    bool IsWebBasedExperience();
    void MarkURLVisit();
    std::vector<std::string> GetExtraTrackRecomendations();
    float GetCompletionPercentageIfApplicable();

private:
    std::string GetCatalogueFolder() const;
    void SetConfigFolder(const std::string& overrideFolder);
    void ReadLine(std::string_view line);
    bool TakeDescription(const RemoteObjectSetupConfig& published);  // true when its place in the catalogue changed
    void TellProgress();
    void FailLoading(const std::string& error);
    void FinishLoading(int loadedVersion);
    void ForgetBundle();
    bool IsWaitingFor(const RemoteObjectSetupConfig* other) const;

    // All run on the catalogue manager, so that they outlive the scene.
    static Routine BundleDownloadOrLoadFromCache(Ref<RemoteObjectSetupConfig> config);
    static Routine LoadDependency(Ref<RemoteObjectSetupConfig> config, std::string id);
    static Routine DownloadZip(Ref<RemoteObjectSetupConfig> config);
    static Routine DownloadBundle(Ref<RemoteObjectSetupConfig> config);
    static Routine WaitForResourceToLoadAndCallback(std::shared_ptr<AssetBundle> bundle, std::string name,
                                                    Callback<SceneObject*> callback, Callback<float> progressListener);
    static Routine DownloadPreview(Ref<RemoteObjectSetupConfig> config);
    static Routine DownloadTerms(Ref<RemoteObjectSetupConfig> config);

    friend class RemoteObjectsManager;
    Event<> doneListeners, previewFileDoneListeners, termsFileDoneListeners, bookmarkChangeListeners;
    Event<const std::string&> failedListeners;
    Event<float> progressListeners;
    bool hasFailed = false;    // until the next try
    bool staleTerms = false;   // the server may have newer ones of the same version
    Ref<RemoteObjectSetupConfig> waitingFor;
    RoutineHandle loading;
};
ENUM_NAMES(RemoteObjectSetupConfig::RemoteObjectType, Asset, Experience, Model)

// An id may only name something directly in a folder, whatever a server or a file says.
bool IsUsablePackageName(std::string_view name);
