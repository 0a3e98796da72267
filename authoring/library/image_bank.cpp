/*
 * Shows a popup gallery of the pictures in one folder, where the author can choose, add, rename
 * and delete them. Each card loads its picture in the background and turns to the gallery when
 * clicked; the gallery's edit panel then calls back into the card to rename or delete its file. A
 * new picture goes from the file picker through decoding to a panel where it is named, is written
 * as PNG, and only then gets a card. The two helpers for file names serve the gallery of sounds as
 * well.
 */
#include "authoring/library/image_bank.h"

#include <algorithm>

#include "authoring/library/creator_manager.h"
#include "authoring/library/popup.h"
#include "engine/platform/picture.h"
#include "engine/render/sprite.h"
#include "engine/ui/file_picker.h"
#include "foundation/screens/dialogs.h"

REGISTER_COMPONENT(ImageBankImageHandler, FIELD(myImageHolder), FIELD(configButton), FIELD(fileNameLabel), FIELD(selectImageButton));
REGISTER_COMPONENT(ImageBankHandler, FIELD(ImageCardPrefab), FIELD(addImageButton), FIELD(closeButton), FIELD(chooseNote), FIELD(addImageConfirmPanel),
                   FIELD(addImageConfirmPanelImageHolder), FIELD(addImageConfirmPanelCloseBtn), FIELD(addImageConfirmPanelFileNameInput),
                   FIELD(addImageConfirmPanelAddButton), FIELD(editImagePanel), FIELD(editImagePanelImageHolder),
                   FIELD(editImagePanelCloseBtn), FIELD(editImagePanelFileNameInput), FIELD(editImagePanelDeleteButton),
                   FIELD(editImagePanelRenameButton));

using Bank = ImageBankHandler;
using Card = ImageBankImageHandler;

static std::string Term(const char* id) { return QelTranslator::GetTerm(id); }

std::string BankFileName(const std::string& path, std::string_view ending) {
    const std::string name = FileName(path);
    // For the ending ".png", "Images/heart.png" gives "heart", while "heart.jpg" and "heart.PNG"
    // stay whole, since the comparison is case-sensitive.
    return name.ends_with(ending) ? name.substr(0, name.size() - ending.size()) : name;
}

bool IsUsableBankName(const std::string& name) {
    // The bytes are looked at as unsigned. As signed ones, the bytes of "é" in UTF-8 would be
    // negative, count as less than a blank and be refused. "left heart-2" is accepted; "a/b" and
    // "a[1]" are not.
    return IsSinglePathComponent(name) && name.find_first_of("<>:\"/\\|?*=[]") == name.npos &&
           std::ranges::none_of(name, [](unsigned char c) { return c < ' ' || c == 127; });
}

static void TellUnusableName() { QelUIMessageHandler::ShowSimpleMessage(Term("experienceEditorEditImageRenameErrorInvalid")); }

// ---- a picture ----

static constexpr float kLongestSideOnCards = 1024;
static constexpr float kLongestSideInLessons = 2048;  // as PNG files, whole photos would make a lesson too heavy to download

// Photos are read beside the frames, one after the other, and kept no larger than anybody sees them.
static auto ReadPicture(const std::string& path, float longestSide) {
    const auto read = [path, longestSide]() -> std::shared_ptr<Sprite> {
        const auto bytes = ReadBytes(path);
        std::string error;
        // A file that can't be read and one that can't be decoded both end in a null sprite, which
        // the callers have to check. Only the decoder's error is logged here.
        auto picture = bytes ? DecodePicture(*bytes, &error) : std::nullopt;
        if (!error.empty()) LogWarning(path, ": ", error);
        if (!picture) return nullptr;
        // The longer side decides, so the proportions are kept: 4000 x 3000 with a limit of 2048
        // gives 0.512, which makes 2048 x 1536. For pictures below the limit the factor is above
        // 1.
        const float scale = longestSide / float(std::max(picture->width, picture->height));
        return std::make_shared<Sprite>(std::make_shared<Texture>(Shrunk(std::move(*picture), scale)), Vec2(0));
    };
    return InBackground<std::shared_ptr<Sprite>>(read);
}

Routine Card::ShowPicture() {
    const auto sprite = co_await ReadPicture(myPath, kLongestSideOnCards);
    // The holder is checked after the wait, as it may have gone meanwhile. A card whose picture
    // can't be read keeps its name and its buttons.
    if (sprite && myImageHolder) myImageHolder->SetSprite(sprite);
}

void Card::Initialize(Bank* bank, const std::string& path) {
    myBank = bank;
    myPath = path;
    if (configButton) configButton->onClick.Add(this, &Card::EditMetadata);
    if (selectImageButton) selectImageButton->onClick.Add(this, &Card::WasSelected);
    if (fileNameLabel) fileNameLabel->SetText(GetMyFileName());
    // This comes last and doesn't hold up the card: its name and buttons work at once, and the
    // picture follows when it has been read.
    StartRoutine(ShowPicture());
}

std::string Card::GetMyFileName() const { return BankFileName(myPath, ".png"); }

void Card::EditMetadata() {
    if (myBank) myBank->EditImageMetadata(this);
}

void Card::WasSelected() {
    if (!myBank) return;
    if (!myBank->listener) return EditMetadata();  // nobody waits for a choice
    myBank->ImageWasSelected(myPath);
}

void Card::UserRequestedDeleteFromBank() {
    QelUIMessageHandler::ShowYesNoDialogue(Term("experienceEditorEditImageDeleteDialogTitle"), Term("experienceEditorEditImageDeleteDialogText"),
                                           Term("experienceEditorEditImageDeleteDialogYes"), Term("experienceEditorEditImageDeleteDialogNo"),
                                           {this, &Card::UserConfirmedDelete});
}

void Card::UserConfirmedDelete() {
    LogInfo("Deleting ", myPath);
    // The card is removed only if its file could be deleted, so the gallery keeps showing what is
    // still in the folder.
    if (DeleteFile(myPath)) object->Destroy();
}

void Card::UserRequestedRenameFile(const std::string& newName) {
    if (!IsNewNameValid(newName)) return TellUnusableName();
    // The name comes without an ending and the file stays in its folder: "left heart" for
    // ".../Images/heart.png" gives ".../Images/left heart.png".
    const std::string path = Concat(ParentFolder(myPath), "/", newName, ".png");
    std::string error;
    if (!MovePath(myPath, path, &error)) return TellThatNothingWasSaved(error);
    // The path changes only after the move has succeeded, so until then the card still points to
    // an existing file. The label is derived from this path and has to be set after it.
    myPath = path;
    if (fileNameLabel) fileNameLabel->SetText(GetMyFileName());
}

bool Card::IsNewNameValid(const std::string& newName) const {
    const char* problem = nullptr;
    // The card's own name is tested before the check for existing files, which would otherwise
    // find the card's own file. Which test failed goes only into the log; the caller shows the
    // same message for all of them.
    if (Trim(newName).empty() || newName == GetMyFileName()) {
        problem = "Invalid name, empty or equal to ours";
    } else if (!IsUsableBankName(newName)) {
        problem = "Invalid name, has special chars";
    } else if (FileExists(Concat(ParentFolder(myPath), "/", newName, ".png"))) {
        problem = "Invalid name, file exists";
    }
    if (problem) LogInfo(problem);
    return !problem;
}

// ---- the gallery ----

Bank* Bank::CreateImageBankSelector(const std::string& operatingFolder, Callback<const std::string&> onPathSelected) {
    Bank* bank = OpenPopup<Bank>("QelMCLessonEditorGallery");
    if (bank) bank->Initialize(operatingFolder, std::move(onPathSelected));
    return bank;
}

void Bank::Initialize(const std::string& operatingFolder, Callback<const std::string&> onPathSelected) {
    myOperatingFolder = operatingFolder;
    listener = std::move(onPathSelected);
    // Without a listener the gallery is only for managing pictures, so the note about choosing is
    // hidden, and clicking a card opens its details.
    if (chooseNote) chooseNote->SetActive(bool(listener));
    MakeFolder(myOperatingFolder);
    if (closeButton) closeButton->onClick.Add(this, &Bank::UserRequestedClose);
    if (addImageButton) addImageButton->onClick.Add(this, &Bank::AddImageWithBrowser);
    // The two panels and their close buttons are used without a check, so the popup's prefab has
    // to provide them.
    addImageConfirmPanelCloseBtn->onClick.Add(this, [this] { addImageConfirmPanel->SetActive(false); });
    editImagePanelCloseBtn->onClick.Add(this, [this] { editImagePanel->SetActive(false); });
    // As in the gallery of sounds, the folder has to end with "/" for the names to be appended.
    for (const std::string& file : ListFiles(myOperatingFolder)) CreateImageCard(myOperatingFolder + file);
}

void Bank::CreateImageCard(const std::string& path) {
    if (!ImageCardPrefab) return;
    SceneObject* copy = ImageCardPrefab->Copy(ImageCardPrefab->Parent());
    copy->SetActive(true);
    if (auto* card = copy->Get<Card>()) card->Initialize(this, path);
}

void Bank::ImageWasSelected(const std::string& path) {
    // A second choice while the popup is already being destroyed is ignored, so the listener hears
    // of one only.
    if (object->IsDoomed()) return;
    object->Destroy();
    // The copy keeps the path valid for the listener even if the card that held it goes away.
    listener(std::string(path));
}

void Bank::OnCancel() {
    // Cancel closes one layer at a time: first the panel for a new picture, then the one for
    // details, and the gallery itself only when neither is open.
    for (const auto& panel : {addImageConfirmPanel, editImagePanel}) {
        if (panel && panel->IsActiveSelf()) return panel->SetActive(false);
    }
    UserRequestedClose();
}

// ---- a new picture ----

void Bank::AddImageWithBrowser() { StartRoutine(PickFile()); }

Routine Bank::PickFile() {
    const FileAnswer answer = FilePicker::Ask({.title = Term("fileBrowserLoadImageTitle"),
                                               .button = Term("fileBrowserLoadBtn"),
                                               .filters = {{"Images", {".jpg", ".png"}}},
                                               .defaultEnding = ".png"});
    co_await answer;
    if (answer.HasSucceeded()) UserSelectedPath(answer.Path());
}

void Bank::UserSelectedPath(std::string path) { StartRoutine(ShowNewImage(std::move(path))); }

Routine Bank::ShowNewImage(std::string path) {
    // The larger limit is used because this very sprite is what will be written to the lesson's
    // folder, not just shown.
    const auto sprite = co_await ReadPicture(path, kLongestSideInLessons);
    if (!sprite) {
        QelUIMessageHandler::ShowSimpleAlert(Term("experienceCreatorUnreadablePicture"), Term("simpleDialogueOK"));
        co_return;
    }
    addImageConfirmPanelImageHolder->SetSprite(sprite);
    addImageConfirmPanelFileNameInput->SetText(GetUnusedImageNameForSrc());
    // The panel is used again for each new picture. Without this, every picture shown would leave
    // one more action on the button, and a single click would run them all.
    addImageConfirmPanelAddButton->onClick.RemoveAll();
    addImageConfirmPanelAddButton->onClick.Add(this, [this] {
        UserConfirmedImageAddWithName(addImageConfirmPanelImageHolder->GetSprite(), addImageConfirmPanelFileNameInput->Text());
    });
    addImageConfirmPanel->SetActive(true);
}

std::string Bank::GetUnusedImageNameForSrc() const {
    const auto files = ListFiles(myOperatingFolder);
    for (int number = 1; number <= 9999; ++number) {
        // The lowest free number is taken, so gaps are filled: with "img_1.png" and "img_3.png" in
        // the folder the answer is "img_2". It is only a proposal, which the author can change in
        // the panel.
        if (!std::ranges::count(files, Concat("img_", number, ".png"))) return Concat("img_", number);
    }
    LogError("Max number of images exceeded for this lesson, using overriding 0");
    return "img_0";
}

// A name that can't be used leaves the panel open, so that the author can mend it.
void Bank::UserConfirmedImageAddWithName(std::shared_ptr<Sprite> sprite, std::string fileName) {
    // While a picture is being written, further clicks are ignored. The check for an existing file
    // might not stop them, since the file may not be there yet.
    if (!sprite || !sprite->texture || isAdding_) return;
    const std::string path = Concat(myOperatingFolder, fileName, ".png");
    if (Trim(fileName).empty() || !IsUsableBankName(fileName)) return TellUnusableName();
    if (FileExists(path)) {
        LogInfo("FileAlreadyExists: ", fileName);
        // The comma with void() drops whatever the message call returns, so that it can stand in
        // the return of a void function.
        return QelUIMessageHandler::ShowSimpleMessage(Term("experienceEditorFileNameTaken")), void();
    }
    StartRoutine(AddImage(std::move(sprite), path));
}

Routine Bank::AddImage(std::shared_ptr<Sprite> sprite, std::string path) {
    isAdding_ = true;
    // The lambda shares ownership of the sprite, so the pixels stay alive while they are encoded
    // beside the frames, even if the panel gets another picture.
    const auto write = [sprite, path] {
        std::string error;
        WriteBytes(path, EncodePng(sprite->texture->Pixels()), &error);
        return error;
    };
    const std::string error = co_await InBackground<std::string>(write);
    // The flag is cleared before the outcome is looked at, so the author can try again after a
    // failure.
    isAdding_ = false;
    if (!error.empty()) co_return TellThatNothingWasSaved(error);
    // The panel closes only when the file has been written; after an error the picture and its
    // name are still there for another try.
    addImageConfirmPanel->SetActive(false);
    CreateImageCard(path);
}

// ---- details ----

void Bank::EditImageMetadata(Card* card) {
    // The card may be gone by the time a button is pressed, so it is held by a reference that is
    // checked then.
    const Ref<Card> chosen = card;
    editImagePanelImageHolder->SetSprite(card->GetSprite());
    editImagePanelFileNameInput->SetText(card->GetMyFileName());
    const auto bind = [&](const Ref<Button>& button, auto action) {
        // All cards share one panel, so the actions for the card edited before have to go;
        // otherwise a click would rename or delete that one as well.
        button->onClick.RemoveAll();
        button->onClick.Add(this, [this, chosen, action] {
            // The panel is hidden before the action runs, so a question or message that follows
            // doesn't compete with it. The name is read at the click, and blanks around it are cut
            // off: " left heart " becomes "left heart".
            editImagePanel->SetActive(false);
            if (chosen) action(*chosen, std::string(Trim(editImagePanelFileNameInput->Text())));
        });
    };
    bind(editImagePanelDeleteButton, [](Card& item, const std::string&) { item.UserRequestedDeleteFromBank(); });
    bind(editImagePanelRenameButton, [](Card& item, const std::string& name) { item.UserRequestedRenameFile(name); });
    editImagePanel->SetActive(true);
}
