#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "catalogue/packages/remote_object_config.h"
#include "engine/core/component.h"

class CreatorMenuGUIHandler;
class ExperienceCreatorCardGUIHandler;
class Sprite;

// The author's own lessons and 3D models, each in a folder named after its id:
//
//   CustomExperiences/heart/heart_Description.txt, heart_Icon.png, heart_Terms.xml, heart_Main_en.txt, Images/, Audios/
//   CustomExperiences/Exports/heart.zip      all of it, as it is published
//
// and CustomModels likewise. The component is the entry of a creator menu: it reads the library of its kind and makes the
// menu. The static operations serve the editors, too. They work in the library of the last menu, and keep what an open menu
// shows in step. Those that write answer false when the disk refuses; the reason goes into `error`, else into the log.
class CreatorManager : public Component {
public:
    enum CreatorType { Model, Experience };

    static Ref<CreatorManager> instance;  // of the open menu; none in the editors
    static const std::string localExperiencesFolder, localModelsFolder, localExperiencesExportFolder;
    static std::string localFolder;  // of the library in use, below the persistent folder

    CreatorType myType = Experience;
    std::map<std::string, std::unique_ptr<RemoteObjectSetupConfig>> descriptionByID;
    std::map<std::string, std::shared_ptr<Sprite>> previewsByID;
    std::map<std::string, Ref<ExperienceCreatorCardGUIHandler>> cardGUIHandlersByID;
    Ref<CreatorMenuGUIHandler> menuHandler;
    std::vector<std::string> extraTermsForTranslationFiles, possibleTags, possibleOwnerApps;

    // ---- where an item's files are; "" is the app's language ----
    static std::string GetDescriptionFilePath(const std::string& id);
    static std::string GetMainTextFilePath(const std::string& id, const std::string& langCode = "");
    static std::string GetPreviewFilePath(const std::string& id);
    static std::string GetTermsXMLFilePath(const std::string& id);
    static std::string GetExportFilePath(const std::string& id);
    static std::string GetExperienceRootFolderPath(const std::string& id);
    static std::string GetImageFolderPath(const std::string& id);  // these two end with "/"
    static std::string GetAudiosFolderPath(const std::string& id);
    static std::string GetConfigFolder(const std::string& id);  // what a description is given, below the persistent folder

    // ---- items ----
    static bool IsIDValid(const std::string& id, std::string& error);  // for a new item
    static bool IsExperienceTranslationAvailable(const std::string& id, const std::string& langCode);
    static bool SaveExperienceToFile(const std::string& id, RemoteObjectSetupConfig* config, std::string* error = nullptr);
    static bool SwitchRemoteSetupID(const std::string& oldID, const std::string& newID, RemoteObjectSetupConfig* config,
                                    std::string* error = nullptr);
    static bool DeleteExperience(const std::string& id);
    static bool AddTranslationTermsForExperience(RemoteObjectSetupConfig* config, const std::vector<QelTranslator::Term>& terms,
                                                 std::string* error = nullptr);
    static bool PreviewImageChanged(const std::string& id, std::shared_ptr<Sprite> sprite, std::string* error = nullptr);
    static std::shared_ptr<Sprite> GetPreviewImage(const std::string& id);
    static bool CreateZipFileForLocalFiles(const std::string& id, std::string* error = nullptr);
    static std::function<std::string()> ZipWork(const std::string& id);  // the same beside the frames; answers with an error or ""
    static bool UnzipExperienceFiles(const std::string& zipPath, const std::string& folderPath, std::string* error = nullptr);

    // ---- opening ----
    static void EditExperience(RemoteObjectSetupConfig* config);
    static void OpenExperienceWithSpecificLanguage(RemoteObjectSetupConfig* config, const std::string& lang);
    static void EditExperienceMetadata(RemoteObjectSetupConfig* config);  // these two in an open menu only
    static void OpenUploadMenu(RemoteObjectSetupConfig* config);

    // What the last menu offers to choose from. Their names are the core terms "tagName" and "ownerApp" with the id.
    static const std::vector<std::string>& GetExtraTermsForTranslationFiles();
    static const std::vector<std::string>& GetPossibleTagsList();
    static const std::vector<std::string>& GetOwnerAppsList();

    // ---- the menu ----
    bool CreateNewEmptyExperience();
    void RefreshLocal();  // takes in what came into the folder meanwhile
    ExperienceCreatorCardGUIHandler* CreateObjectCard(RemoteObjectSetupConfig* config);

    void OnCreate() override;

private:
    void ReadAllFromLocal();
    void ReadNewItems();
    void GrabNecessaryFiles(const std::string& id);
    void CreateMenu();
    std::string FindUnusedID() const;
    RemoteObjectSetupConfig* DescriptionOf(const std::string& id) const;
};
ENUM_NAMES(CreatorManager::CreatorType, Model, Experience)

// Tells the author that the disk refused, and why.
void TellThatNothingWasSaved(const std::string& error);
