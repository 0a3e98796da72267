// What the lesson editor does with the lesson as a whole: its description, saving, leaving, and other languages.
#include <algorithm>

#include "authoring/lesson_editor/experience_editor.h"
#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/texts.h"
#include "authoring/library/creator_manager.h"
#include "authoring/library/image_bank.h"
#include "authoring/library/item_card.h"
#include "authoring/library/metadata_editor.h"
#include "authoring/library/popup.h"
#include "engine/core/world.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/language_selector.h"
#include "foundation/screens/scene_loader.h"
#include "lesson_scene/objects/lesson_pictures.h"

using Manager = ExperienceEditorManager;

// Functions and not constants, so these texts are looked up when a question is asked and not while
// the program starts.
static std::string Yes() { return EditorText("editorYes", "Yes"); }
static std::string No() { return EditorText("editorNo", "No"); }
static std::string LanguageYes() { return EditorText("editorLanguageYes", "yes"); }
static std::string LanguageNo() { return EditorText("editorLanguageNo", "no"); }

// ---- description ----

void QelMCLessonEditor::SetLessonMetadata() {
    // Runs when the lesson opens and again as the callback of the metadata editor, so it must be
    // repeatable. Without a configuration all labels stay as they are.
    RemoteObjectSetupConfig* config = Manager::GetCurrExperienceConfig();
    if (!config) return;
    Manager::experienceToEdit = config->packageName;  // it may have another name now
    // Uses the name from the configuration, so after renaming the pictures are looked up in the
    // folder of the new name.
    LessonPictures::editedFolder = CreatorManager::GetImageFolderPath(config->packageName);
    if (idLabel) idLabel->SetText(config->packageName);
    const std::string title = config->GetTerm("title", Manager::experienceToEditLang).value_or("");
    // A lesson without a title in the language being edited shows the one TitleOf finds.
    if (titleLabel) titleLabel->SetText(title.empty() ? TitleOf(*config) : title);
    const auto picture = CreatorManager::GetPreviewImage(config->packageName);
    if (iconHolder && picture) {
        iconHolder->SetSprite(picture);
        iconHolder->SetAlpha(1);
    }
    const auto& names = QelTranslator::languageNamesByCode;
    // Searches the pairs by their first part, the code. An unknown code leaves the name label
    // alone, but the code itself is still shown in brackets.
    const auto name = std::ranges::find(names, Manager::experienceToEditLang, &std::pair<std::string, std::string>::first);
    if (languageName && name != names.end()) languageName->SetText(QelTranslator::GetTerm(name->second));
    if (languageCode) languageCode->SetText("[" + Manager::experienceToEditLang + "]");
}

void QelMCLessonEditor::ShowMetadataEditor() {
    // Passes SetLessonMetadata along so that title, id and picture here can follow what is changed
    // there.
    auto* editor = CreatorMetadataGUIHandler::Open(Manager::GetCurrExperienceConfig(), CreatorManager::Experience,
                                                   Callback<>(this, &QelMCLessonEditor::SetLessonMetadata));
    // The lesson that is open can't be deleted from within its own editor.
    if (editor && editor->deleteExperience) editor->deleteExperience->object->SetActive(false);
}

void QelMCLessonEditor::ShowImageBankEditor() {
    // The empty callback means that a picture chosen here goes nowhere; the bank is opened for its
    // own sake, unlike from QelMCImageEditor.
    ImageBankHandler::CreateImageBankSelector(CreatorManager::GetImageFolderPath(Manager::experienceToEdit), {});
}

// ---- saving and leaving ----

bool QelMCLessonEditor::Save() {
    std::string error;
    // The mark for unsaved changes is cleared only on success. After a failure the question on
    // closing stays in force, and callers go by the result before they leave or copy anything.
    if (Manager::SaveLesson(&error)) {
        ShowUnsaved(false);
        return true;
    }
    QelUIMessageHandler::ShowSimpleAlert(EditorText("editorNotSaved", "The lesson could not be saved:") + "\n" + error,
                                         EditorText("editorOk", "Ok"));
    return false;
}

void QelMCLessonEditor::UserRequestedSave() {
    // Save has already shown the error, so there is nothing to add here.
    if (!Save()) return;
    QelUIMessageHandler::CreateMessage("ShortSimpleAlertMessage", "", EditorText("editorSaved", "Changes successfully saved to file!"),
                                       EditorText("editorOk", "Ok"), "", {}, {}, 2);
}

void QelMCLessonEditor::UserRequestedPreview() {
    // Having no changes is not enough: a new lesson can be unchanged and still have no file in
    // this language. Save runs only if one of the two conditions fails, and the preview opens only
    // if the file is there.
    const bool isWritten = !unsavedChanges && CreatorManager::IsExperienceTranslationAvailable(Manager::experienceToEdit, Manager::experienceToEditLang);
    if (isWritten || Save()) Manager::ShowToAuthorAsLesson();
}

void QelMCLessonEditor::GoToMainMenu() {
    if (QelSceneManager::instance) QelSceneManager::instance->LoadScene("ExperienceCreatorMenu");
}

// Asks whether to save and then calls leave. With yes it is called only if saving worked, so a
// failure keeps the author in the editor; with no it is called at once and the changes are
// dropped. The answer comes after this method has returned, so leave is captured by copy.
SceneObject* QelMCLessonEditor::AskToSaveBefore(std::function<void()> leave) {
    const auto saveAndLeave = [this, leave] {
        if (Save()) leave();
    };
    return AskAuthor(EditorText("editorLeaveTitle", "Save changes before leaving?"),
                     EditorText("editorLeaveText", "Any unsaved changes will be lost, do you wish to save before leaving?"), Yes(), No(),
                     {this, saveAndLeave}, {this, leave});
}

void QelMCLessonEditor::UserRequestedMainMenu() {
    if (!unsavedChanges) return GoToMainMenu();
    AskToSaveBefore([this] { GoToMainMenu(); });
}

// Whoever closes it again while the question is open means it.
void QelMCLessonEditor::WindowWasClosed() {
    if (closingQuestion_) return QuitApp();
    // Keeping the question lets the next attempt to close tell that it is still open.
    closingQuestion_ = AskToSaveBefore(&QuitApp);
}

// ---- other languages ----

void QelMCLessonEditor::UserRequestedAddTranslation() {
    // A lesson that was never saved has no file to copy.
    if (!unsavedChanges && CreatorManager::IsExperienceTranslationAvailable(Manager::experienceToEdit, Manager::experienceToEditLang)) {
        return UserRequestedAddTranslationAfterSave();
    }
    // Unlike on leaving, there is no way on without saving, because the new language starts as a
    // copy of the saved file. Refusing, or a failed save, leaves everything as it is.
    AskAuthor(EditorText("editorSaveForLanguageTitle", "Save changes before changing language?"),
              EditorText("editorSaveForLanguageText", "Must save before changing language, ok?"), LanguageYes(), LanguageNo(), Callback<>(this, [this] {
                  if (Save()) UserRequestedAddTranslationAfterSave();
              }),
              Callback<>(this, [] { LogInfo("Cannot add/edit other translations before savint this one, doing nothing."); }));
}

void QelMCLessonEditor::UserRequestedAddTranslationAfterSave() {
    // The choice arrives later in UserRequestedAddTranslationWithLanguageSelected; the alert after
    // it only tells the author what to do.
    QelLanguageSelectorGUIHandler::CreateSelectionGO(
        Callback<const std::string&>(this, &QelMCLessonEditor::UserRequestedAddTranslationWithLanguageSelected), {}, Manager::experienceToEditLang);
    QelUIMessageHandler::ShowSimpleAlert(EditorText("editorChooseLanguage", "Select the language you wish to edit/create translation for..."),
                                         EditorText("editorOk", "Ok"), "", -1, true);
}

void QelMCLessonEditor::UserRequestedAddTranslationWithLanguageSelected(const std::string& language) {
    // A translation that exists is opened straight away and never copied over; only a new language
    // leads to the question and the copy.
    if (CreatorManager::IsExperienceTranslationAvailable(Manager::experienceToEdit, language)) return EditExperienceInNewLanguage(language);
    AskAuthor(EditorText("editorNewLanguageTitle", "New Translation file"),
              EditorText("editorNewLanguageText",
                         "This is a new language for this experience, a copy of the current language will be created for you provide translation, ok?"),
              LanguageYes(), LanguageNo(), Callback<>(this, [this, language] { DuplicateCurrentTranslationInNewLanguageFile(language); }),
              Callback<>(this, [] { LogInfo("User denied creation of new translation file, doing nothing."); }));
}

void QelMCLessonEditor::DuplicateCurrentTranslationInNewLanguageFile(const std::string& language) {
    // Copies the file and not what the editor holds, so the lesson must have been saved before.
    // Going from "en" to "de", the "en" file is copied to the path for "de", and the editor then
    // opens that copy.
    const std::string from = CreatorManager::GetMainTextFilePath(Manager::experienceToEdit, Manager::experienceToEditLang);
    std::string error;
    if (!CopyPath(from, CreatorManager::GetMainTextFilePath(Manager::experienceToEdit, language), false, &error)) {
        QelUIMessageHandler::ShowSimpleAlert(EditorText("editorNotSaved", "The lesson could not be saved:") + "\n" + error,
                                             EditorText("editorOk", "Ok"));
        // The language has not been switched yet, so after a failed copy the author goes on in the
        // current one.
        return;
    }
    EditExperienceInNewLanguage(language);
}

void QelMCLessonEditor::EditExperienceInNewLanguage(const std::string& language) {
    // Both values must be set before the scene is loaded again, since the new editor starts from
    // them. InitializeUI takes the step and limits it to the steps there are, so the same place
    // opens in the other language, and a currStep of -1 becomes 0.
    Manager::experienceToEditLang = language;
    EditorSelection::step = currStep;
    if (QelSceneManager::instance) QelSceneManager::instance->LoadScene(QelSceneManager::GetLoadedSceneName());
}
