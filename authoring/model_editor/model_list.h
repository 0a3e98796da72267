#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "authoring/model_editor/model_setup.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/toggle.h"

class Model;
class ModelFBXPropertiesGUIHandler;

// The files of the model that is edited. Each has a folder with its setup; "heart.glb" becomes FBXs/heart.
// A new one waits outside the model's own folder until the author saves.
class ModelEditorFBXHandler : public Component {
public:
    using Place = RectTransform;

    Ref<Button> addFBXFileBtn;
    Ref<SceneObject> fbxModelGUIHandlerPrefab;  // a hidden row of the list
    Ref<SceneObject> loadingFeedback;           // covers the page, so that nothing else changes meanwhile
    Ref<ProgressBar> progressBar;               // of several files
    Ref<TextGraphic> fileName;
    std::map<std::string, Ref<ModelFBXSetup>> loadedFBXs;
    bool initializing = true;

    void Init();
    void AddFBXToModel();
    void LoadFBXFromFile(const std::string& path);
    bool SaveAllChanges(std::string* error);
    std::optional<Bounds> GetBounds() const;  // of all models; none without any
    void LeaveViews();                        // no view is chosen any more

private:
    Routine LoadAllFBXsForInit();
    Routine ShowLoadFBXDialog();
    Routine AddFile(std::string path);
    Routine Load(std::string path, std::string id, bool isNew);
    void Place3D(const std::string& id, std::shared_ptr<Model> model, bool isNew);
    std::string FolderOf(const std::string& id) const;
    std::string FindUnusedID(const std::string& path) const;
    void ShowLoading(bool isLoading);
    void ShowCount();

    std::map<std::string, std::shared_ptr<Model>> models_;  // what is shown of them lives as long
};

// A row of the list. While it is chosen, its inspector is there.
class ModelFBXGUIHandler : public Component {
public:
    using Place = RectTransform;

    Ref<ModelEditorFBXHandler> myHandler;
    Ref<ModelFBXSetup> mySetup;
    Ref<TextGraphic> idLabel;
    Ref<Toggle> myToggle;
    Ref<ModelFBXPropertiesGUIHandler> myGUIHandler;

    void Init(ModelEditorFBXHandler* handler, ModelFBXSetup* setup);
    void ToggleChanged(bool isOn) { isOn ? Select() : UnSelect(); }
    void Select();
    void UnSelect();

private:
    void CreateGUIHandler();
};
