/*
 * Loads the files of the edited model, shows each as a scene object with a row in the list, and
 * writes them back on saving. Stored folders are loaded one after another at the start; a picked
 * file first gets an unused id and then takes the same path through Load and Place3D. Only the
 * import runs in the background, while objects, rows and messages are made once it is done. New
 * files wait in a folder of their own, from which SaveAllChanges moves them to the model. A row
 * makes its inspector when it is first selected.
 */
#include "authoring/model_editor/model_list.h"

#include <algorithm>

#include "authoring/library/image_bank.h"
#include "authoring/library/metadata_editor.h"
#include "authoring/model_editor/model_editor.h"
#include "authoring/model_editor/model_import.h"
#include "authoring/model_editor/model_inspector.h"
#include "engine/ui/file_picker.h"
#include "foundation/screens/dialogs.h"

REGISTER_COMPONENT(ModelEditorFBXHandler, FIELD(addFBXFileBtn), FIELD(fbxModelGUIHandlerPrefab), FIELD(loadingFeedback), FIELD(progressBar),
                   FIELD(fileName));
REGISTER_COMPONENT(ModelFBXGUIHandler, FIELD(idLabel));

static std::string Term(const char* id) { return QelTranslator::GetTerm(id); }

// Holds a folder for each new file under its id. Its presence is how SaveAllChanges tells a new
// file from a stored one.
static std::string NewFilesFolder() { return PersistentFolder() + "/NewModelFiles"; }

std::string ModelEditorFBXHandler::FolderOf(const std::string& id) const {
    return Concat(ModelEditorManager::GetModelFBXsFolderPath(ModelEditorManager::GetCurrentModelID()), "/", id);
}

// ---- opening ----

void ModelEditorFBXHandler::Init() {
    // Must come before any loading: a folder left under the id of a stored file would make that
    // file pass for a new one.
    DeleteFolder(NewFilesFolder());  // of authors who left without saving
    addFBXFileBtn->onClick.Add(this, &ModelEditorFBXHandler::AddFBXToModel);
    // Stays off until LoadAllFBXsForInit has finished.
    addFBXFileBtn->SetInteractable(false);
    StartRoutine(LoadAllFBXsForInit());
}

Routine ModelEditorFBXHandler::LoadAllFBXsForInit() {
    auto ids = ListFolders(ModelEditorManager::GetModelFBXsFolderPath(ModelEditorManager::GetCurrentModelID()));
    // Folder names are the ids. One that lacks its setup or its model is logged and left out, but
    // stays on the disk.
    std::erase_if(ids, [&](const std::string& id) {
        const bool isWhole = FileExists(FolderOf(id) + "/setup.txt") && !FindStoredModel(FolderOf(id)).empty();
        if (!isWhole) LogError("Could not find necessary files for ", id);
        return !isWhole;
    });
    progressBar->object->SetActive(ids.size() > 1);
    for (size_t i = 0; i < ids.size(); ++i) {
        // The share done before this file: with four files 0, 0.25, 0.5 and 0.75.
        progressBar->SetValue(float(i) / float(ids.size()));
        co_await Load(FindStoredModel(FolderOf(ids[i])), ids[i], false);
    }
    progressBar->object->SetActive(false);
    LogInfo("DONE LOADING");
    initializing = false;
    addFBXFileBtn->SetInteractable(true);
    ShowCount();
    if (ModelEditorManager::instance) ModelEditorManager::instance->ShowAll();
}

// ---- adding a file ----

void ModelEditorFBXHandler::AddFBXToModel() {
    // Keeps a second dialog from being opened; ShowLoadFBXDialog switches it on again whatever the
    // answer was.
    addFBXFileBtn->SetInteractable(false);
    StartRoutine(ShowLoadFBXDialog());
}

Routine ModelEditorFBXHandler::ShowLoadFBXDialog() {
    const FileAnswer answer = FilePicker::Ask({.title = Term("modelPickerTitle"),
                                               .button = Term("modelPickerButton"),
                                               .filters = {{Term("modelPickerFilter"), {".fbx", ".zip", ".glb", ".gltf", ".obj"}}},
                                               .defaultEnding = ".fbx"});
    co_await answer;
    addFBXFileBtn->SetInteractable(true);
    if (answer.HasSucceeded() && FileExists(answer.Path())) LoadFBXFromFile(answer.Path());
}

void ModelEditorFBXHandler::LoadFBXFromFile(const std::string& path) { StartRoutine(AddFile(path)); }

// The path is taken by value, here and in Load, because a reference could outlive the caller's
// string once the routine waits.
Routine ModelEditorFBXHandler::AddFile(std::string path) {
    const std::string id = FindUnusedID(path);
    co_await Load(path, id, true);
    ShowCount();
    // Load returns no result. The id was unused before, so finding it now means that the model was
    // accepted.
    if (!loadedFBXs.contains(id)) co_return;
    ModelEditorManager::UserChangedModel();
    if (ModelEditorManager::instance) ModelEditorManager::instance->ShowAll();
}

std::string ModelEditorFBXHandler::FindUnusedID(const std::string& path) const {
    const std::string file = FileName(path);
    // Cuts only the last ending, so "heart.v2.glb" gives "heart.v2" to normalise.
    std::string name = NormalisedItemID(file.substr(0, file.rfind('.')));
    if (!IsUsableBankName(name)) name = "model";  // it names a folder, on any machine that the model is published to
    std::string id = name;
    // Looks at loaded files, as new ones have no folder in the model yet, and at folders, as a
    // stored file may have failed to load. If "heart" is taken, "heart-2" is tried next.
    for (int number = 2; loadedFBXs.contains(id) || FolderExists(FolderOf(id)); ++number) id = Concat(name, "-", number);
    return id;
}

// ---- one file ----

// Many models hold paths of the machine that they were made on.
static std::string NamesOf(const std::vector<std::string>& files) {
    std::string names;
    // Backslashes are turned first so that a Windows path is cut as well: "C:\art\skin.png" is
    // named "skin.png".
    for (const std::string& file : files) names += (names.empty() ? "" : ", ") + FileName(ReplaceAll(file, "\\", "/"));
    return names;
}

Routine ModelEditorFBXHandler::Load(std::string path, std::string id, bool isNew) {
    ShowLoading(true);
    fileName->SetText(isNew ? FileName(path) : id);
    // Runs on another thread, so it holds copies. Only a new file gets a folder to be stored in; a
    // stored one is just read.
    const auto read = [path, folder = isNew ? Concat(NewFilesFolder(), "/", id) : ""] { return ImportModel(path, folder); };
    const ImportedModel file = co_await InBackground<ImportedModel>(read);
    ShowLoading(false);
    const auto tell = [title = isNew ? FileName(path) : id](const std::string& text) {
        QelUIMessageHandler::CreateMessage("ShortSimpleErrorMessage", title, text, Term("simpleDialogueOK"), "");
    };
    // Returns before anything is placed, which is how AddFile learns of the refusal.
    if (!file.model) {
        LogWarning("ModelEditor: ", path, " is refused (", file.problem, "): ", file.detail);
        tell(Term(file.problem.c_str()));
        co_return;
    }
    Place3D(id, file.model, isNew);
    // The model is used without these pictures. It is told only when the file is added, not at
    // each opening.
    if (isNew && !file.model->lostPictures.empty()) tell(Concat(Term("modelPicturesLost"), "\n\n", NamesOf(file.model->lostPictures)));
}

void ModelEditorFBXHandler::Place3D(const std::string& id, std::shared_ptr<Model> model, bool isNew) {
    SceneObject* shown = model->Make().objects.roots[0]->Copy();
    shown->SetName(id);
    // Moved only after Make has used it; kept here because the copy in the scene depends on it.
    models_[id] = std::move(model);
    auto* setup = shown->Add<ModelFBXSetup>();
    if (isNew) {
        setup->InitWithDefaults(id);
    } else {
        setup->InitWithFileValues(id, FolderOf(id) + "/setup.txt");
    }
    loadedFBXs[id] = setup;
    SceneObject* row = fbxModelGUIHandlerPrefab->Copy(fbxModelGUIHandlerPrefab->Parent());
    row->SetActive(true);
    // Init must come before Select, which needs the row's toggle.
    row->Get<ModelFBXGUIHandler>()->Init(this, setup);
    if (isNew) row->Get<ModelFBXGUIHandler>()->Select();
}

void ModelEditorFBXHandler::ShowLoading(bool isLoading) {
    if (loadingFeedback) loadingFeedback->SetActive(isLoading);
}

void ModelEditorFBXHandler::ShowCount() {
    const size_t count = loadedFBXs.size();
    fileName->SetText(count == 1 ? Term("modelFileCountOne") : Concat(count, " ", Term("modelFileCount")));
}

std::optional<Bounds> ModelEditorFBXHandler::GetBounds() const {
    std::optional<Bounds> all;
    for (const auto& [id, setup] : loadedFBXs) {
        if (!setup) continue;
        // Starts from the first model's box, since an empty one would draw the origin into the
        // result.
        if (!all) all = setup->GetBounds();
        all->Include(setup->GetBounds());
    }
    return all;
}

void ModelEditorFBXHandler::LeaveViews() {
    // Inspectors are made below this object, so all that exist are found here.
    for (auto* inspector : object->GetAllBelow<ModelFBXPropertiesGUIHandler>()) inspector->LeaveViews();
}

// ---- saving ----

// A new file joins the others with its setup, so that none is ever there by half.
bool ModelEditorFBXHandler::SaveAllChanges(std::string* error) {
    for (const auto& [id, setup] : loadedFBXs) {
        if (!setup) continue;
        const std::string folder = FolderOf(id), fresh = Concat(NewFilesFolder(), "/", id);
        const bool isNew = FolderExists(fresh);
        // The setup is written before the folder moves. A failure ends the saving, but files done
        // before it stay saved: on another try they are found in the model's folder and only
        // rewritten there.
        if (!WriteText((isNew ? fresh : folder) + "/setup.txt", setup->GetTextRepresentation(), error)) return false;
        if (isNew && !MovePath(fresh, folder, error)) return false;
    }
    return true;
}

// ---- a row ----

void ModelFBXGUIHandler::Init(ModelEditorFBXHandler* handler, ModelFBXSetup* setup) {
    myHandler = handler;
    mySetup = setup;
    idLabel->SetText(setup->id);
    myToggle = Get<Toggle>();
    myToggle->onChange.Add(this, &ModelFBXGUIHandler::ToggleChanged);
}

void ModelFBXGUIHandler::Select() {
    if (!myToggle->IsOn()) return myToggle->SetOn(true);  // which comes back here
    // Made at the first selection and then only hidden, so later ones find the same panel.
    if (!myGUIHandler) CreateGUIHandler();
    if (myGUIHandler) myGUIHandler->object->SetActive(true);
}

void ModelFBXGUIHandler::UnSelect() {
    // Switching the toggle off comes back here through ToggleChanged, so both ways end in the same
    // steps.
    if (myToggle->IsOn()) return myToggle->SetOn(false);
    if (!myGUIHandler) return;
    // Hiding the panel alone would leave the previewed view and the gizmos in the scene.
    myGUIHandler->ResetOnUnselect();
    myGUIHandler->object->SetActive(false);
}

void ModelFBXGUIHandler::CreateGUIHandler() {
    SceneObject* prefab = QelResourceManager::GetResource("FBXPropertiesPanel");
    if (!prefab || !myHandler || !mySetup) return;
    // Copied below the list's object, where ModelEditorFBXHandler::LeaveViews looks for
    // inspectors.
    SceneObject* panel = prefab->Copy(myHandler->object);
    panel->SetName(mySetup->id + "_GUIHandler");
    myGUIHandler = panel->Get<ModelFBXPropertiesGUIHandler>();
    if (myGUIHandler) myGUIHandler->Initialize(mySetup);
}
