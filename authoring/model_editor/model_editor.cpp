/*
 * Runs the page for one model from opening to leaving. Opening fills myConfig, either from a
 * stored description or with a fresh id, and only then lets myFBXHandler start. Changes are
 * reported through UserChangedModel and end in one flag, which also decides whether closing the
 * window or going to the menu asks first. Saving needs both the description and the model files to
 * be written before that flag is cleared. The free camera is switched through static methods that
 * find the page by its instance.
 */
#include "authoring/model_editor/model_editor.h"

#include <algorithm>

#include "accounts/sign_in/login_manager.h"
#include "authoring/library/editor_selection.h"
#include "authoring/library/metadata_editor.h"
#include "authoring/library/popup.h"
#include "authoring/model_editor/model_list.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "engine/core/world.h"
#include "engine/render/camera.h"
#include "engine/render/sprite.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/screens/window_closing.h"
#include "lesson_scene/objects/object_contracts.h"

REGISTER_COMPONENT(ModelEditorManager, FIELD(idLabel), FIELD(editMetadataButton), FIELD(iconHolder), FIELD(saveButton),
                   FIELD(unsavedChangesFeedback), FIELD(mainMenuButton), FIELD(selectEditorCameraBtn), FIELD(myFBXHandler));

Ref<ModelEditorManager> ModelEditorManager::instance;

static std::string Term(const char* id) { return QelTranslator::GetTerm(id); }

std::string ModelEditorManager::GetModelFBXsFolderPath(const std::string& id) {
    return Concat(PersistentFolder(), CreatorManager::localModelsFolder, "/", id, "/FBXs");
}

// ---- opening ----

void ModelEditorManager::OnStart() {
    // Set first, because GetCurrentModelID and UserChangedModel find the page through it while the
    // rest is still opening.
    instance = this;
    CreatorManager::localFolder = CreatorManager::localModelsFolder;  // also where no menu came before
    editorCamViewGO = FindObject("EditorCameraView");
    // The exchange empties the selection, so a later visit starts a new model unless one is named
    // again. An id without a readable description also leads to a new model.
    if (!OpenModel(std::exchange(EditorSelection::model, ""))) BeginModel();
    const auto wire = [this](const Ref<Button>& button, void (ModelEditorManager::*action)()) {
        if (button) button->onClick.Add(this, action);
    };
    wire(editMetadataButton, &ModelEditorManager::ShowMetadataEditor);
    wire(saveButton, &ModelEditorManager::UserRequestedSave);
    wire(mainMenuButton, &ModelEditorManager::UserRequestedMainMenu);
    wire(selectEditorCameraBtn, &ModelEditorManager::ShowAll);
    ShowUnsaved(false);
    // Comes last, when myConfig is set and GetCurrentModelID has an answer.
    myFBXHandler->Init();
}

bool ModelEditorManager::OpenModel(const std::string& id) {
    const auto description = id.empty() ? std::nullopt : ReadText(CreatorManager::GetDescriptionFilePath(id));
    if (!description) return false;
    myConfig = std::make_unique<RemoteObjectSetupConfig>(*description, CreatorManager::GetConfigFolder(id));
    // The id that was asked for wins over any name in the description, since the paths for saving
    // are made from packageName.
    myConfig->packageName = id;
    SetModelMetadata();
    return true;
}

void ModelEditorManager::BeginModel() {
    const std::string id = GetUnusedModelID();
    myConfig = std::make_unique<RemoteObjectSetupConfig>("", id, RemoteObjectSetupConfig::Model, 0, CreatorManager::GetConfigFolder(id));
    myConfig->ChangeCreator(QelLoginManager::GetLoggedUserID(), QelLoginManager::GetLoggedUserEmail());
    // Takes the id: GetUnusedModelID passes over ids whose folder exists.
    MakeFolder(CreatorManager::GetExperienceRootFolderPath(id));
    SetModelMetadata();
    ShowMetadataEditor();
}

// The metadata editor writes ids in its own way, so that one has to be free, too.
std::string ModelEditorManager::GetUnusedModelID() {
    const auto isFree = [](const std::string& id) {
        return !RemoteObjectsManager::HasRemoteObjectConfig(id) && !FolderExists(CreatorManager::GetExperienceRootFolderPath(id));
    };
    for (int number = 1; number < 9999; ++number) {
        const std::string id = Concat("model_", number);
        // Both spellings are tested. If a folder model-3 exists, model_3 is passed over although
        // nothing has that exact name.
        if (isFree(id) && isFree(NormalisedItemID(id))) return id;
    }
    LogError("Could not find unused id for new model");
    return "temp_id_for_model";
}

// ---- what it is called ----

void ModelEditorManager::SetModelMetadata() {
    // Runs when a model opens and again as the callback of the metadata editor, which may have
    // changed packageName.
    idLabel->SetText(myConfig->packageName);
    const auto preview = CreatorManager::GetPreviewImage(myConfig->packageName);
    iconHolder->object->SetActive(preview != nullptr);
    if (preview) iconHolder->SetSprite(preview);
}

void ModelEditorManager::ShowMetadataEditor() {
    // The editor gets a plain pointer; myConfig stays the owner, so it must not be replaced while
    // the editor is open.
    auto* editor = CreatorMetadataGUIHandler::Open(myConfig.get(), CreatorManager::Model, {this, &ModelEditorManager::SetModelMetadata});
    if (editor && editor->deleteExperience) editor->deleteExperience->object->SetActive(false);  // only the library deletes
}

// ---- saving and leaving ----

void ModelEditorManager::UserChangedModel() {
    // Loading a model sets the same values an author would, so reports during initialization are
    // dropped. Otherwise a page just opened would already ask to be saved.
    if (instance && instance->myFBXHandler && !instance->myFBXHandler->initializing) instance->ShowUnsaved(true);
}

void ModelEditorManager::ShowUnsaved(bool unsaved) {
    unsavedChanges = unsaved;
    // The flag and the callback change together. The question on closing is only in place while
    // there is something to lose.
    InsteadOfClosing() = unsaved ? Callback<>(this, &ModelEditorManager::WindowWasClosed) : Callback<>();
    if (unsavedChangesFeedback) unsavedChangesFeedback->SetActive(unsaved);
}

void ModelEditorManager::UserRequestedSave() {
    if (SaveAsset()) QelUIMessageHandler::ShowSimpleAlert(Term("modelSaved"), Term("simpleDialogueOK"), "", 2);
}

// The library lists what has a description. An author who closed the metadata editor has none yet.
bool ModelEditorManager::SaveAsset() {
    const std::string id = GetCurrentModelID();
    std::string error;
    // A description that exists is left as it is. If writing a missing one fails, the files aren't
    // tried, and error tells of the first step that failed.
    const bool isListed = FileExists(CreatorManager::GetDescriptionFilePath(id)) ||
                          CreatorManager::SaveExperienceToFile(id, myConfig.get(), &error);
    const bool isSaved = isListed && myFBXHandler->SaveAllChanges(&error);
    if (!isSaved) TellThatNothingWasSaved(error);
    // A failed save counts as unsaved, even if nothing was marked before, so leaving still asks.
    ShowUnsaved(!isSaved);
    return isSaved;
}

SceneObject* ModelEditorManager::AskToSaveBefore(std::function<void()> leave) {
    const auto saveAndLeave = [this, leave] {
        // A failed save keeps the author on the page, where the changes still are. Answering no
        // calls leave directly.
        if (SaveAsset()) leave();
    };
    return AskAuthor(Term("modelSaveTitle"), Term("modelSaveText"), Term("modelSaveYes"), Term("modelSaveNo"), {this, saveAndLeave}, {this, leave});
}

void ModelEditorManager::UserRequestedMainMenu() {
    if (!unsavedChanges) return GoToMainMenu();
    // This question isn't kept in closingQuestion_, so closing the window while it is open doesn't
    // count as the second attempt.
    AskToSaveBefore([this] { GoToMainMenu(); });
}

// Whoever closes it again while the question is open means it.
void ModelEditorManager::WindowWasClosed() {
    if (closingQuestion_) return QuitApp();
    closingQuestion_ = AskToSaveBefore(&QuitApp);
}

void ModelEditorManager::GoToMainMenu() { QelSceneManager::OpenScene("ModelCreatorMenu"); }

// ---- the free camera ----

static void ShowFreeCamera(bool shown) {
    const auto& editor = ModelEditorManager::instance;
    if (editor && editor->editorCamViewGO) editor->editorCamViewGO->SetActive(shown);
}
void ModelEditorManager::SelectEditorCamera() { ShowFreeCamera(true); }
void ModelEditorManager::PreviewingCameraViewForObjects() { ShowFreeCamera(false); }

void ModelEditorManager::ShowAll() {
    // The views of the model are left before the free camera is shown, and both happen even if
    // there are no bounds to frame.
    myFBXHandler->LeaveViews();
    SelectEditorCamera();
    auto* view = editorCamViewGO ? editorCamViewGO->Get<IQel3DViewHandler>() : nullptr;
    const auto bounds = myFBXHandler->GetBounds();
    if (!view || !bounds) return;
    // Half the diagonal, with a lower limit so that a model without extent doesn't give distances
    // and a near plane of 0. A box of 3 by 4 by 0 has radius 2.5, which gives a distance of 8.5, a
    // spread of 12.5 and planes at 0.0125 and 500.
    const float radius = std::max(Length(bounds->Size()) / 2, 1e-4f);
    view->SetViewFocusPosition(bounds->Center());
    view->SetViewIdealDistance(radius * 3.4f);
    view->SetVerticalSpread(radius * 5);
    // Has to follow the new focus and distance, which it moves the view to.
    view->ResetViewToDefault();
    if (Camera* camera = Camera::Main()) {
        // Both planes grow with the model, so far stays 40000 times near and depth is equally fine
        // for tiny and huge models.
        camera->nearPlane = radius * 0.005f;
        camera->farPlane = radius * 200;
    }
}
