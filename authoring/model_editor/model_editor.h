#pragma once
#include <memory>
#include <string>

#include "catalogue/packages/remote_object_config.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

class ModelEditorFBXHandler;

// The page on which an author makes one 3D model for the library: what it is called, its files, and how lessons show them.
// It opens what EditorSelection names, or a new model.
class ModelEditorManager : public Component {
public:
    using Place = RectTransform;

    static Ref<ModelEditorManager> instance;

    std::unique_ptr<RemoteObjectSetupConfig> myConfig;
    Ref<TextGraphic> idLabel;
    Ref<Button> editMetadataButton;
    Ref<Image> iconHolder;
    Ref<Button> saveButton;
    Ref<SceneObject> unsavedChangesFeedback;
    Ref<Button> mainMenuButton, selectEditorCameraBtn;
    Ref<SceneObject> editorCamViewGO;  // the free camera; a view of the model takes its place
    Ref<ModelEditorFBXHandler> myFBXHandler;

    static std::string GetCurrentModelID() { return instance && instance->myConfig ? instance->myConfig->packageName : ""; }
    static std::string GetModelFBXsFolderPath(const std::string& id);

    // After whatever the author changes. While the page opens it does nothing.
    static void UserChangedModel();
    bool HasUnsavedChanges() const { return unsavedChanges; }

    static void SelectEditorCamera();
    static void PreviewingCameraViewForObjects();
    void ShowAll();  // all of the model, whatever its size, from the free camera

    void SetModelMetadata();
    void ShowMetadataEditor();
    void UserRequestedSave();
    bool SaveAsset();  // tells the author when it fails
    void UserRequestedMainMenu();
    void WindowWasClosed();
    void GoToMainMenu();

    void OnStart() override;

private:
    bool OpenModel(const std::string& id);
    void BeginModel();
    static std::string GetUnusedModelID();
    void ShowUnsaved(bool unsaved);
    SceneObject* AskToSaveBefore(std::function<void()> leave);

    bool unsavedChanges = false;
    Ref<SceneObject> closingQuestion_;
};
