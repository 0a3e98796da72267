/*
 * Shows a popup gallery of the sounds in one folder and hands the path of the chosen one to a
 * listener. Opening it makes the folder and a card for each file, and a card's buttons keep the
 * path the card was made with. Choosing and closing end in the same method, which destroys the
 * popup and then calls the listener; closing gives an empty path. Adding a sound runs as a
 * routine: pick a file, try to read it in the background, check its name, copy it into the folder,
 * make its card.
 */
#include "authoring/library/audio_bank.h"

#include "authoring/library/creator_manager.h"
#include "authoring/library/image_bank.h"
#include "authoring/library/popup.h"
#include "engine/ui/file_picker.h"
#include "foundation/screens/dialogs.h"

REGISTER_COMPONENT(AudioBankHandler, FIELD(audioCardPrefab), FIELD(addAudioButton), FIELD(closeButton), FIELD(playbackPanel));

using Bank = AudioBankHandler;

static std::string Term(const char* id) { return QelTranslator::GetTerm(id); }

Bank* Bank::CreateAudioBankSelector(const std::string& operatingFolder, Callback<const std::string&> onPathSelected) {
    Bank* bank = OpenPopup<Bank>("QelMCLessonEditorAudioGallery");
    if (bank) bank->Initialize(operatingFolder, std::move(onPathSelected));
    return bank;
}

void Bank::Initialize(const std::string& operatingFolder, Callback<const std::string&> onPathSelected) {
    myOperatingFolder = currOperatingFolder = operatingFolder;
    listener = std::move(onPathSelected);
    myAudioHandler = object->GetBelowWithInactive<QelAudioHandler>();
    MakeFolder(operatingFolder);
    if (closeButton) closeButton->onClick.Add(this, &Bank::UserRequestedClose);
    if (addAudioButton) addAudioButton->onClick.Add(this, &Bank::AddAudioWithBrowser);
    // The folder has to end with "/", because the file name is simply appended: ".../Audios/" and
    // "bell.wav" give ".../Audios/bell.wav". PickFile builds its target path in the same way.
    for (const std::string& file : ListFiles(operatingFolder)) CreateAudioCard(operatingFolder + file);
}

void Bank::CreateAudioCard(const std::string& path) {
    if (!audioCardPrefab) return;
    const Ref<SceneObject> card = audioCardPrefab->Copy(audioCardPrefab->Parent());
    card->SetActive(true);
    const auto bind = [&](const char* name, auto action) {
        SceneObject* part = card->FindWithInactive(name);
        if (auto* button = part ? part->Get<Button>() : nullptr) button->onClick.Add(this, action);
    };
    if (SceneObject* name = card->FindWithInactive("AudioName")) name->Get<TextGraphic>()->SetText(BankFileName(path, ".wav"));
    // These actions run long after this call has returned, so they keep their own copies of the
    // path and the card reference.
    bind("DeleteAudioBtn", [this, path, card] { DeleteClip(path, card); });
    bind("PreviewAudioBtn", [this, path] { PreviewClip(path); });
    bind("SelectAudioBtn", [this, path] { AudioWasSelected(path); });
}

void Bank::AudioWasSelected(const std::string& path) {
    // Once the popup is on its way out, a further click or cancel must not reach the listener a
    // second time.
    if (object->IsDoomed()) return;
    object->Destroy();
    // The listener gets its own copy, because `path` may refer to the string kept inside a card's
    // button action, and the card goes with the popup.
    listener(std::string(path));
}

void Bank::PreviewClip(const std::string& path) {
    // An empty path means "no preview": the panel is hidden and nothing is loaded. DeleteClip
    // relies on this.
    if (playbackPanel) playbackPanel->SetActive(!path.empty());
    if (path.empty() || !myAudioHandler) return;
    currSourcePathPreview = path;
    myAudioHandler->Initialize(path, BankFileName(path, ".wav") + ".wav");
}

void Bank::DeleteClip(const std::string& path, SceneObject* card) {
    // The preview stops as soon as the question comes up, whatever the answer will be, so the clip
    // isn't playing when its file is deleted.
    if (currSourcePathPreview == path) {
        if (myAudioHandler) myAudioHandler->Pause();
        PreviewClip("");
    }
    const Ref<SceneObject> chosen = card;
    QelUIMessageHandler::ShowYesNoDialogue(Term("experienceEditorEditImageDeleteDialogTitle"), Term("experienceEditorAudioDeleteDialogText"),
                                           Term("experienceEditorEditImageDeleteDialogYes"), Term("experienceEditorEditImageDeleteDialogNo"),
                                           {this, [path, chosen] {
                                               // The card goes only after its file has gone; if the
                                               // disk refuses, the sound stays listed.
                                               if (DeleteFile(path) && chosen) chosen->Destroy();
                                           }});
}

// ---- a new sound ----

static auto CanBePlayed(const std::string& path) {
    // Only whether the sound could be read counts here; the sound itself is dropped again. The
    // path is copied because the work runs beside the frames.
    const auto read = [path] {
        std::string error;
        return ReadSound(path, &error) != nullptr;
    };
    return InBackground<bool>(read);
}

void Bank::AddAudioWithBrowser() { StartRoutine(PickFile()); }

Routine Bank::PickFile() {
    const FileAnswer answer = FilePicker::Ask({.title = Term("fileBrowserLoadAudioTitle"),
                                               .button = Term("fileBrowserLoadBtn"),
                                               .filters = {{"Audios", {".wav"}}},
                                               .defaultEnding = ".wav"});
    co_await answer;
    if (!answer.HasSucceeded()) co_return;
    if (!co_await CanBePlayed(answer.Path())) {
        QelUIMessageHandler::ShowSimpleAlert(Term("experienceCreatorUnreadableSound"), Term("simpleDialogueOK"));
        co_return;
    }
    const std::string name = BankFileName(answer.Path(), ".wav"), path = Concat(currOperatingFolder, name, ".wav");
    std::string error = IsUsableBankName(name) ? "" : Term("experienceEditorEditImageRenameErrorInvalid");
    // This check comes last, so a taken name replaces the message about an unusable one. An
    // existing sound is never overwritten from here.
    if (FileExists(path)) error = Term("experienceEditorFileNameTaken");
    if (!error.empty()) {
        LogWarning("AudioBankHandler: not added: ", answer.Path());
        QelUIMessageHandler::ShowSimpleMessage(error);
    } else if (CopyPath(answer.Path(), path, false, &error)) {
        UserSelectedPath(path);
    } else {
        TellThatNothingWasSaved(error);
    }
}
