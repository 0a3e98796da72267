/*
 * Turns the text of the chosen item into a tree of editor elements and writes that tree back as
 * text. OnCreate reads the description and the text, lets the reader build the tree under
 * myRootObj and shows it. SaveLesson goes the other way and refreshes the list of needed packages
 * on the way. The preview reads the description from disk again, so what it shows is the saved
 * state. The static methods work on the one instance of the scene and give up quietly when there
 * is none.
 */
#include "authoring/lesson_editor/experience_editor.h"

#include <algorithm>

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/source_lines.h"
#include "authoring/lesson_editor/step_editor.h"
#include "authoring/lesson_editor/tag_specs.h"
#include "authoring/lesson_editor/texts.h"
#include "authoring/lesson_editor/unread_steps.h"
#include "authoring/library/creator_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/scene_loader.h"
#include "lesson_player/core/reader.h"
#include "lesson_player/core/viewer.h"
#include "lesson_scene/objects/lesson_pictures.h"

// Last of its scene: what it reads makes the whole editor.
REGISTER_COMPONENT(ExperienceEditorManager, FIELD(defaultInitialExperience), ORDER(900));

Ref<ExperienceEditorManager> ExperienceEditorManager::instance;
std::string& ExperienceEditorManager::experienceToEdit = EditorSelection::experience;
std::string& ExperienceEditorManager::experienceToEditLang = EditorSelection::experienceLanguage;

ExperienceEditorManager::ExperienceEditorManager() = default;
ExperienceEditorManager::~ExperienceEditorManager() = default;

RemoteObjectSetupConfig* ExperienceEditorManager::GetCurrExperienceConfig() { return instance ? instance->currExperience.get() : nullptr; }

void ExperienceEditorManager::OnCreate() {
    instance = this;
    if (experienceToEdit.empty()) experienceToEdit = "experience-1";
    if (experienceToEditLang.empty()) experienceToEditLang = QelTranslator::language;
    ReadDescription();
    // Drops the draft that an earlier preview has left behind.
    ExperienceViewerManager::draft = {};
    LessonPictures::editedFolder = CreatorManager::GetImageFolderPath(experienceToEdit);  // for pins and frames

    const std::string path = CreatorManager::GetMainTextFilePath(experienceToEdit, experienceToEditLang);
    auto text = ReadText(path);
    // The default text lives in memory alone; the file comes into being with the first save.
    if (!text) {
        LogWarning("Using default main file for ", experienceToEdit, ", no file in system yet. (", path, ")");
        text = defaultInitialExperience ? defaultInitialExperience->text : "[Lesson]\n[End]";
    }
    EditorTagSpecs& specs = EditorTagSpecs::GetInstance();
    specs.ForgetKeptLines();
    // The steps are taken out and left with the specs, so that the reader gets just the frame
    // around them. They must be there before ReadFile runs. If the text can't be cut, the reader
    // gets it whole.
    if (auto cut = CutSteps(*text, specs)) {
        text = std::move(cut->frame);
        specs.KeepSteps(std::move(cut->steps));
    }
    myRootObj = MCSetupReader::ReadFile(*text, specs);
    // The specs are shared by all readings, so leftover steps must not reach the next one.
    specs.KeepSteps({});
    if (myRootObj && QelMCManager::instance && myRootObj->Get<QelMCLessonEditor>()) {
        specs.TakeLinesAfter(myRootObj);
        return QelMCManager::instance->ShowContent(myRootObj);
    }
    // Its file stays as it is: somebody may be able to mend it.
    if (myRootObj) myRootObj->Destroy();
    // With no root, SaveLesson returns false, and this is what keeps the unreadable file from
    // being overwritten.
    myRootObj = nullptr;
    LogError("The lesson can't be edited, its text is no [Lesson]: ", path);
    QelUIMessageHandler::ShowSimpleAlert(EditorText("editorUnreadable", "This lesson can't be edited. Its text has a mistake:") + "\n" + path,
                                         EditorText("editorOk", "Ok"));
    if (QelSceneManager::instance) QelSceneManager::instance->LoadSceneAfterSeconds("ExperienceCreatorMenu", 5);
}

void ExperienceEditorManager::OnDestroy() { LessonPictures::editedFolder.clear(); }

void ExperienceEditorManager::ReadDescription() {
    const auto description = ReadText(CreatorManager::GetDescriptionFilePath(experienceToEdit));
    const std::string folder = CreatorManager::GetConfigFolder(experienceToEdit);
    currExperience = std::make_unique<RemoteObjectSetupConfig>(description.value_or(""), folder);
    // The id from the library wins over whatever name the description holds.
    currExperience->packageName = experienceToEdit;
    // A description that exists keeps its own type; this one is for items that have none yet.
    if (!description) currExperience->type = RemoteObjectSetupConfig::Experience;
}

void ExperienceEditorManager::ShowToAuthorAsLesson() {
    const RemoteObjectSetupConfig* edited = GetCurrExperienceConfig();
    if (!edited) return;
    const std::string& id = edited->packageName;
    // A separate object is built for the viewer, so that it shares nothing with the description
    // being edited.
    auto lesson = std::make_shared<RemoteObjectSetupConfig>(ReadText(CreatorManager::GetDescriptionFilePath(id)).value_or(""), CreatorManager::GetConfigFolder(id));
    lesson->filesFolder = CreatorManager::GetExperienceRootFolderPath(id) + "/";
    ExperienceViewerManager::draft = {std::move(lesson), "ExperienceEditor"};
    ViewerSelection::language = experienceToEditLang;
    const int step = QelMCLessonEditor::instance ? QelMCLessonEditor::instance->GetCurrentStep() : 0;
    EditorSelection::step = step;
    // At the first step, number 0, the viewer's own starting point is left as it is.
    if (step > 0) ExperienceViewerManager::stepToGoOnFrom = step;
    QelSceneManager::OpenScene("GenericContentViewer");
}

// ---- saving ----

// The lesson's text is written first and as a whole, so that the app may end at any moment.
bool ExperienceEditorManager::SaveLesson(std::string* error) {
    if (!instance || !instance->myRootObj) return false;
    std::string text;
    WriteElement(text, instance->myRootObj);
    // If the text can't be written, the description stays untouched. A false result from the last
    // line means that the text is already new and the description is not.
    if (!WriteText(CreatorManager::GetMainTextFilePath(experienceToEdit, experienceToEditLang), text, error)) return false;
    instance->SetDependencies();
    return CreatorManager::SaveExperienceToFile(experienceToEdit, instance->currExperience.get(), error);
}

// The packages whose 3D objects it shows.
void ExperienceEditorManager::SetDependencies() {
    std::vector<std::string>& packages = currExperience->dependencies;
    // Built anew at each save, so a package drops out once its last object is gone. Sources globe,
    // moon, globe give globe, moon: each once, in the order of first use. Objects without a source
    // are passed over.
    packages.clear();
    for (const QelMCStepEditor* step : myRootObj->Get<QelMCLessonEditor>()->GetSteps()) {
        for (const TagProperties& object3D : step->DeclaredObjects()) {
            const std::string& source = object3D.Get("src");
            if (!source.empty() && std::ranges::find(packages, source) == packages.end()) packages.push_back(source);
        }
    }
}
