#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "catalogue/packages/remote_object_config.h"
#include "engine/core/component.h"

// A terms file that takes the place of a package's own while developers try texts.
struct ServerTranslationOverrideFiles {
    std::string fileName;
    std::shared_ptr<TextAsset> file;
};

// The catalogue: every package that the content server offers or the device holds, the heaviest first. It is kept
// across scenes, stays in step with the server, and lends itself to routines that must outlive their scene.
class RemoteObjectsManager : public Component {
public:
    static Ref<RemoteObjectsManager> instance;
    static bool autoDownloadPreview;
    static constexpr const char* guidedLearningTag = "GuidedLearning";
    static constexpr const char* serverVersionsFilePath = "/AllRemoteAssets.txt";  // these below the persistent folder
    static constexpr const char* localFolderForRemoteConfigs = "/RemoteObjectConfigs/";
    static constexpr const char* localFolderForExperiences = "/ExperienceCatalogue/";
    static constexpr const char* localFolderForModels = "/ModelsCatalogue/";

    std::vector<Ref<SceneObject>> serverOverrideObjs;
    std::vector<ServerTranslationOverrideFiles> serverOverrideFiles;

    static RemoteObjectSetupConfig* GetRemoteObjectConfig(const std::string& packageID);  // an error for an unknown one
    static bool HasRemoteObjectConfig(const std::string& packageID);
    static const std::vector<RemoteObjectSetupConfig*>& GetAllRemoteObjects();  // empty without a catalogue

    // Called after each sync, the last one first, until the owner has gone.
    static void AddUpdateListener(Callback<> listener);
    static void TriggerGUIRefresh();
    static void RefreshVersionsImmediatly();
    static void ForceAddListOfObjects(std::vector<std::unique_ptr<RemoteObjectSetupConfig>> records);  // for trials
    static void ClearAllLocalBundles();  // what is in memory stays
    static void PrintAllRemoteObjsDescriptions();

    std::vector<std::string> GetAllRemoteObjectsCurrentlyInLibrary() const;
    SceneObject* GetObjOverrideIfAvailable(const std::string& objName) const;
    void ClearEverythingInCache();
    void PrintAllBundersOrders();

    // The branding service tells whose catalogue it is; "" for everybody's.
    using InstitutionSource = std::string (*)();
    static void SetInstitutionSource(InstitutionSource source);
    static std::string CurrentInstitution();

    void OnCreate() override;

private:
    void InitializeLists();
    static void ForceUpdateOnServer();
    std::string GetListAddress() const;
    Routine GetRemoteVersionsFromServer();
    void ReadVersionsFromTextBlock(const std::string& text);
    bool ReadRemoteConfigsFromTextBlock(const std::string& text);
    std::string ReadNewConfigFromText(const std::string& description);
    void Withdraw(const std::string& id);
    void SaveVersionsFileToDisk() const;
    void AddObjectInOrderedList(RemoteObjectSetupConfig* record);
    void RemoveObjectInOrderedList(const std::string& id);

    std::map<std::string, std::unique_ptr<RemoteObjectSetupConfig>> remoteObjsByID;
    std::vector<RemoteObjectSetupConfig*> remoteObjectsInOrder;
    std::map<std::string, int> serverVersions;
    static std::vector<Callback<>> updateListeners;
};
