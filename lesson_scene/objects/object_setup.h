#pragma once
#include "catalogue/packages/remote_object_config.h"
#include "lesson_player/core/contracts.h"

// A step's declaration of a 3D object, with the blocks that say how it looks there. The first one of an id in a lesson
// gets the template and makes the live object; later ones only carry their step's blocks.
class QelMCObjectSetup : public Component, public IQelModularContent, public IQelMCObjectSetup {
public:
    std::string id, src;
    TagProperties objProperties;
    std::vector<MCLabel> labels;
    bool isRemote = false;       // from a package of the catalogue
    bool hasOwnCamera = false;
    float objLoadProgress = 0;

    static std::string GetUniqueID();

    // ---- the declaration ----
    std::string GetID() override { return id; }
    const std::vector<MCLabel>& GetMCLabels() override { return labels; }
    SceneObject* GetMCObject() override;
    void AddObjectInitialization(std::function<void()> initAction) override;  // runs once the live object is there
    bool HasOwnCamera() override { return hasOwnCamera; }
    float GetLoadingProgress() override { return objLoadProgress; }

    // ---- as an element: it shows nothing itself ----
    SceneObject* GetGO() override { return object; }
    IQelMCDisplay* GetHolder() override { return nullptr; }
    void SetHolder(IQelMCDisplay*) override {}
    void Initialize(const TagProperties& properties) override;
    void Show() override {}
    void Hide() override {}
    void RegisterShownCallback(Callback<>) override {}
    void RegisterHiddenCallback(Callback<>) override {}
    void AppendContent(const std::string& content) override;
    void DoneAppending() override {}
    const TagProperties& GetProperties() override { return objProperties; }
    void SetParent(RectTransform*, bool) override {}
    void AddLabel(const MCLabel& label) override { labels.push_back(label); }
    const std::vector<MCLabel>& GetLabels() override { return labels; }

    void OnDestroy() override;

private:
    void BeLaterDeclaration();
    void UseOwnTemplate();
    void InstantiateOurObject(const SceneObject* prefab, bool prebuffer);
    void RunInitializations();

    // ---- a package's template ----
    bool RequestPackage();  // false where the catalogue doesn't know it
    Routine WaitForRemoteObjectLoadup();
    void LoadingObjectProgress(float progress) { objLoadProgress = progress * 0.9f; }
    void LoadingObjecFailed(const std::string& reason);
    void DoneLoadingObject();
    void GetPrefabLoadProgress(float progress) { objLoadProgress = 0.9f + progress * 0.1f; }
    void ReceiveLoadedPrefab(SceneObject* prefab);

    static int uniqueIDCounter;
    Ref<QelMCObjectSetup> myObjectHandler;  // the first declaration, for a later one
    Ref<SceneObject> remotePrefab;
    std::vector<std::function<void()>> initializationEvents;
    Ref<RemoteObjectSetupConfig> heldPackage;
};
