/*
 * Shows the notes of one lesson step, lets the learner add and remove texts and pictures, and
 * keeps them in a folder named after the step. OnEnable builds the items from the file; OnDisable
 * adds text still being typed, saves, and destroys the items. The list of notes is the shared
 * state: Save writes it out in its order, and each item that is deleted leaves it through
 * ContentRemoved. An ID that can't be a folder name gives an empty folder path, and then no notes
 * are read or saved.
 */
#include "lesson_scene/notebook/step_notes.h"

#include <algorithm>
#include <ctime>

#include "catalogue/packages/remote_object_config.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/picture.h"
#include "engine/ui/file_picker.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/template_parts.h"
#include "foundation/text/translator.h"
#include "lesson_player/elements/text.h"
#include "lesson_scene/notebook/drawing_gallery.h"
#include "lesson_scene/notebook/drawing_panel.h"
#include "lesson_scene/notebook/notes_file.h"

REGISTER_COMPONENT(QelStepNotesTextHandler, FIELD(text), FIELD(deleteBtn));
REGISTER_COMPONENT(QelStepNotesImgHandler, FIELD(myImage), FIELD(myRatioFitter), FIELD(deleteBtn), FIELD(fullscreenBtn));
REGISTER_COMPONENT(QelStepNotesHandler, FIELD(stepNotesTextPrefab), FIELD(stepNotesImgPrefab), FIELD(translationFile), FIELD(editModeOn),
                   FIELD(editModeOff), FIELD(newTextInput), FIELD(addNewTextBtn), FIELD(addNewImageBtn));

// ---- a text ----

void QelStepNotesTextHandler::Initialize(const std::string& content, QelStepNotesHandler* handler) {
    myHandler = handler;
    if (!text) text = Get<TextGraphic>();
    if (text) text->SetText(content);
    if (deleteBtn) deleteBtn->onClick.Add(this, &QelStepNotesTextHandler::DeleteRequested);
}

// Looks at the learner's text size every frame but sets the font only when it has changed, so a
// new setting reaches notes already on show.
void QelStepNotesTextHandler::OnUpdate() {
    const float preference = QelMCText::GetPreferredSizeMultiplyer();
    if (!text || preference == lastUsedPreference) return;
    lastUsedPreference = preference;
    text->SetFontSize(preference * float(QelMCText::bodyFontSize));
}

void QelStepNotesTextHandler::SetEditModeOn(bool on) { Show(deleteBtn, on); }

void QelStepNotesTextHandler::DeleteRequested() {
    // The panel must drop the item from its list before the object goes, because it saves from
    // that list.
    if (myHandler) myHandler->ContentRemoved(this);
    object->Destroy();
}

// ---- a picture ----

void QelStepNotesImgHandler::Initialize(std::shared_ptr<Sprite> sprite, const std::string& path, QelStepNotesHandler* handler) {
    myHandler = handler;
    myPath = path;
    isMissing = !sprite;
    // The substitute is for the eye only. The flag keeps it from being opened in full or written
    // to disk as if it were the learner's picture.
    if (isMissing) sprite = QelResourceManager::GetResource<Sprite>("MissingPicture");
    // Width by height: 800 by 400 gives 2. A sprite without height is skipped, as it would divide
    // by zero.
    if (myRatioFitter && sprite && sprite->Size().y > 0) myRatioFitter->SetRatio(sprite->Size().x / sprite->Size().y);
    if (myImage) myImage->SetSprite(std::move(sprite));
    if (deleteBtn) deleteBtn->onClick.Add(this, &QelStepNotesImgHandler::DeleteRequested);
    if (fullscreenBtn) fullscreenBtn->onClick.Add(this, &QelStepNotesImgHandler::FullscreenRequested);
}

void QelStepNotesImgHandler::SetEditModeOn(bool on) {
    Show(deleteBtn, on);
    Show(fullscreenBtn, !on && !isMissing);
}

void QelStepNotesImgHandler::DeleteRequested() {
    if (myHandler) {
        // The file goes before the note does. ContentRemoved saves, and after the last note that
        // save removes the folder only if it finds it empty.
        const std::string file = myHandler->PictureFile(myPath);
        if (!file.empty()) DeleteFile(file);
        myHandler->ContentRemoved(this);
    }
    object->Destroy();
}

void QelStepNotesImgHandler::FullscreenRequested() {
    if (myImage && myImage->GetSprite()) QelAnnotationGaleryHandler::Popup(true, 0.8f, 3, myImage->GetSprite());
}

// ---- the panel ----

std::string QelStepNotesHandler::Folder() const {
    return IsSinglePathComponent(myContextID) ? PersistentFolder() + "/ClassNotes/" + myContextID : "";
}

std::string QelStepNotesHandler::PictureFile(const std::string& path) const {
    // Only the file name of a stored path counts, looked up in this step's folder. Notes still
    // find their pictures if the app's folder has moved, and a path that points elsewhere can't
    // make DeleteRequested remove a file there.
    const std::string name = FileName(path);
    return IsSinglePathComponent(name) && name.ends_with(".png") && !Folder().empty() ? Folder() + "/" + name : "";
}

bool QelStepNotesHandler::HasNotes() { return !Folder().empty() && FileExists(NotesPath()); }

void QelStepNotesHandler::OnStart() {
    if (editModeOn) editModeOn->onClick.Add(this, [this] { SetEditModeOn(true); });
    if (editModeOff) {
        editModeOff->onClick.Add(this, [this] {
            // The text must be added first, since SetEditModeOn clears the input field.
            AddTypedText();
            SetEditModeOn(false);
        });
    }
    if (addNewTextBtn) addNewTextBtn->onClick.Add(this, &QelStepNotesHandler::UserRequestedNewAddText);
    if (addNewImageBtn) addNewImageBtn->onClick.Add(this, &QelStepNotesHandler::UserRequestedAddNewImg);
    if (newTextInput) newTextInput->onChange.Add(this, &QelStepNotesHandler::UpdateButtonVisibilityBasedOnText);
}

void QelStepNotesHandler::OnEnable() {
    // Failures are told once for each time the panel is opened.
    hasToldFailure_ = false;
    notes.clear();
    LoadFromFile();
    SetEditModeOn(notes.empty());
    // SetEditModeOn(true) has just shown this button, but leaving edit mode is refused while there
    // are no notes. It comes back with the first note.
    if (notes.empty()) Show(editModeOff, false);  // there is nothing yet that could be done
}

void QelStepNotesHandler::OnDisable() {
    AddTypedText();
    // Saving reads the texts and pictures from the items themselves, so it has to come before they
    // are destroyed.
    Save();
    for (const auto& note : notes) {
        if (note) note->GetGO()->Destroy();
    }
    notes.clear();
}

void QelStepNotesHandler::SetEditModeOn(bool on) {
    if (notes.empty() && !on) return;
    const bool isPhone = RunningPlatform() == Platform::Android || RunningPlatform() == Platform::IPhonePlayer;
    Show(editModeOn, !on);
    Show(editModeOff, on);
    Show(addNewImageBtn, on && !isPhone);
    if (newTextInput) newTextInput->object->SetActive(on);
    if (newTextInput) newTextInput->Clear();
    // Nothing is typed yet; UpdateButtonVisibilityBasedOnText brings the button back with the
    // first character.
    Show(addNewTextBtn, false);
    for (const auto& note : notes) {
        if (note) note->SetEditModeOn(on);
    }
    if (!on) Save();
}

// ---- items ----

SceneObject* QelStepNotesHandler::Place(const Component& original) {
    // The text prefab stands in the list itself and marks its end. A copy takes its index and
    // pushes it one further: with the prefab at 3, the first copy gets 3 and the next gets 4.
    // Texts and pictures thus share one order, the one they were made in.
    SceneObject* next = stepNotesTextPrefab->object;
    SceneObject* item = original.object->Copy(next->Parent());
    item->SetSiblingIndex(next->SiblingIndex());
    item->SetActive(true);
    return item;
}

QelStepNotesTextHandler* QelStepNotesHandler::CreateTextNote(const std::string& text) {
    if (!stepNotesTextPrefab) return nullptr;
    auto* note = Place(*stepNotesTextPrefab)->Get<QelStepNotesTextHandler>();
    note->Initialize(text, this);
    notes.push_back(static_cast<QelStepNotesContentHandlerInterface*>(note));
    return note;
}

QelStepNotesImgHandler* QelStepNotesHandler::CreateImgNote(std::shared_ptr<Sprite> sprite, const std::string& path) {
    // A picture needs the text prefab as well, because Place takes the position from it.
    if (!stepNotesTextPrefab || !stepNotesImgPrefab) return nullptr;
    auto* note = Place(*stepNotesImgPrefab)->Get<QelStepNotesImgHandler>();
    note->Initialize(std::move(sprite), path, this);
    notes.push_back(static_cast<QelStepNotesContentHandlerInterface*>(note));
    return note;
}

void QelStepNotesHandler::LoadImgNote(const std::string& imgPath) {
    const std::string file = PictureFile(imgPath);
    const auto bytes = file.empty() ? std::nullopt : ReadBytes(file);
    // A picture that can't be found or read still becomes a note, with no sprite but with its
    // path, so the next save doesn't drop it from the file.
    CreateImgNote(bytes ? RemoteObjectSetupConfig::LoadSpriteFromFile(*bytes) : nullptr, imgPath);
}

void QelStepNotesHandler::ContentRemoved(QelStepNotesContentHandlerInterface* item) {
    std::erase_if(notes, [&](const auto& note) { return note.Get() == item; });
    Save();
}

void QelStepNotesHandler::UserRequestedNewAddText() {
    if (!newTextInput || newTextInput->Text().empty()) return;
    // Notes can only be added in edit mode, so the new one has to show its delete button like the
    // others.
    if (auto* note = CreateTextNote(newTextInput->Text())) note->SetEditModeOn(true);
    newTextInput->Clear();
    Show(editModeOff, true);
    Save();  // what happens to the app from here on costs nobody a note
}

// Leaving must not lose what was typed and not yet added.
void QelStepNotesHandler::AddTypedText() {
    if (newTextInput && !Trim(newTextInput->Text()).empty()) UserRequestedNewAddText();
}

void QelStepNotesHandler::UpdateButtonVisibilityBasedOnText(const std::string& text) { Show(addNewTextBtn, !text.empty()); }

void QelStepNotesHandler::UserRequestedAddNewImg() { StartRoutine(PickImage()); }

// The learner's own pictures of this step come first.
static std::string DrawingsOf(const std::string& contextID) {
    const std::string folder = QelAnnotationHandler::FolderOf(contextID);
    // Without drawings the folder is left empty, so the file picker isn't sent to one with nothing
    // to pick.
    return ListFiles(folder, ".png").empty() ? "" : folder;
}

Routine QelStepNotesHandler::PickImage() {
    const FileAnswer answer = FilePicker::Ask({.title = QelTranslator::GetTerm(translationFile, "fileBrowserLoadImageTitle"),
                                               .button = QelTranslator::GetTerm(translationFile, "fileBrowserLoadBtn"),
                                               .filters = {{"Images", {".jpg", ".png"}}},
                                               .defaultEnding = ".png",
                                               .folder = DrawingsOf(myContextID)});
    co_await answer;
    // Checked before any file is named: without a folder there is no place for the copy.
    if (!answer.HasSucceeded() || Folder().empty()) co_return;
    // A photo is far larger than anybody sees it here; reading and writing it takes longer than a frame.
    constexpr float kLongestSide = 2048;
    struct Photo {
        std::optional<Picture> picture;
        std::string error;
    };
    const std::string file = NewPictureFile();
    // Works on copies of the two paths and touches nothing of the panel, as it runs beside the
    // frames. Its result and its error come back together in the Photo.
    const auto bring = [from = answer.Path(), to = file] {
        Photo photo;
        const auto bytes = ReadBytes(from, &photo.error);
        if (bytes) photo.picture = DecodePicture(*bytes, &photo.error);
        if (!photo.picture) return photo;
        // The factor comes from the longer side: 4096 by 3072 gives 0.5 and so 2048 by 1536.
        photo.picture = Shrunk(std::move(*photo.picture), kLongestSide / float(std::max(photo.picture->width, photo.picture->height)));
        WriteBytes(to, EncodePng(*photo.picture), &photo.error);
        return photo;
    };
    Photo photo = co_await InBackground<Photo>(bring);
    // If only the writing failed, the picture is still in memory: the learner is told, the note
    // appears all the same, and SavePicture tries again with each save.
    if (!photo.error.empty()) TellFailure(photo.error);
    if (!photo.picture) co_return;
    auto sprite = std::make_shared<Sprite>(std::make_shared<Texture>(std::move(*photo.picture)), Vec2(0));
    if (auto* note = CreateImgNote(std::move(sprite), file)) note->SetEditModeOn(true);
    Show(editModeOff, true);
    Save();
}

// Two pictures of one second must not share a file.
std::string QelStepNotesHandler::NewPictureFile() const {
    char name[64];
    const std::time_t now = std::time(nullptr);
    std::tm date{};
    localtime_r(&now, &date);
    // The name begins with the slash, so it can be put right behind the folder.
    std::strftime(name, sizeof name, "/img_%Y%m%d_%H%M%S", &date);
    std::string file = Folder() + name + ".png";
    // A note whose picture could not be written has a claim to its name without a file on disk, so
    // the notes are searched as well. The second picture of a second ends in "_2", the next in
    // "_3".
    const auto isTaken = [&](const auto& note) {
        const auto* picture = dynamic_cast<const QelStepNotesImgHandler*>(note.Get());
        return picture && picture->myPath == file;
    };
    for (int number = 2; FileExists(file) || std::ranges::any_of(notes, isTaken); ++number) file = Concat(Folder(), name, "_", number, ".png");
    return file;
}

// ---- the file ----

void QelStepNotesHandler::LoadFromFile() {
    isUnreadable_ = false;
    if (!HasNotes()) return;
    std::string error;
    const auto text = ReadText(NotesPath(), &error);
    // Remembers that there is a file although the list stays empty. Otherwise Save would take the
    // empty list for "no notes" and delete it.
    isUnreadable_ = !text;
    if (!text) return LogWarning("QelStepNotesHandler: the notes can't be read and stay as they are: ", error);
    for (const StepNote& note : ReadStepNotes(*text)) {
        if (note.isPicture) {
            LoadImgNote(note.content);
        } else {
            CreateTextNote(note.content);
        }
    }
}

void QelStepNotesHandler::TellFailure(const std::string& error) {
    LogWarning("QelStepNotesHandler: the notes aren't kept: ", error);
    // Every failure is logged, but the alert appears for the first one; saving happens so often
    // that it would keep coming back.
    if (std::exchange(hasToldFailure_, true)) return;
    QelUIMessageHandler::ShowSimpleAlert(QelTranslator::GetTerm("lesson", "notesNotSaved"), QelTranslator::GetTerm("simpleDialogueOK"));
}

bool QelStepNotesHandler::SavePicture(const QelStepNotesImgHandler& note, std::string& error) const {
    const std::string file = PictureFile(note.myPath);
    const auto sprite = note.myImage ? note.myImage->GetSprite() : nullptr;
    // Nothing to write counts as success: the file is there already, the path isn't one of ours,
    // or there is no real picture to keep.
    if (file.empty() || FileExists(file) || note.isMissing || !sprite || !sprite->texture) return true;
    return WriteBytes(file, EncodePng(sprite->texture->Pixels()), &error);
}

void QelStepNotesHandler::Save() {
    if (Folder().empty()) return;
    if (notes.empty()) {
        if (isUnreadable_ || !FolderExists(Folder())) return;
        // The notes file has to go before the folder is listed, or the folder would never count as
        // empty. Anything else in it keeps the folder.
        if (FileExists(NotesPath())) DeleteFile(NotesPath());
        if (ListFiles(Folder()).empty() && ListFolders(Folder()).empty()) DeleteFolder(Folder());
        return;
    }
    // What nobody could read makes room for the new notes, and is kept.
    if (isUnreadable_ && !MovePath(NotesPath(), Folder() + "/Notes_unreadable.txt")) return;
    isUnreadable_ = false;
    std::string error;
    std::vector<StepNote> all;
    for (const auto& note : notes) {
        // An item that no longer exists gives null, which both casts pass on, so it is left out.
        if (const auto* text = dynamic_cast<const QelStepNotesTextHandler*>(note.Get())) all.push_back({false, text->GetTextValue()});
        if (const auto* picture = dynamic_cast<const QelStepNotesImgHandler*>(note.Get())) {
            SavePicture(*picture, error);
            // The path is listed even if its picture could not be written, so the note keeps its
            // place until a later save succeeds.
            all.push_back({true, picture->myPath});
        }
    }
    WriteText(NotesPath(), WriteStepNotes(all), &error);
    if (!error.empty()) TellFailure(error);
}
