#pragma once
#include <memory>
#include <string>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"

class ImageBankHandler;
class Sprite;

// One picture of the bank.
class ImageBankImageHandler : public Component {
public:
    Ref<ImageBankHandler> myBank;
    std::string myPath;
    Ref<Image> myImageHolder;
    Ref<Button> configButton;
    Ref<TextGraphic> fileNameLabel;
    Ref<Button> selectImageButton;

    void Initialize(ImageBankHandler* bank, const std::string& path);
    std::string GetMyFileName() const;
    std::shared_ptr<Sprite> GetSprite() const { return myImageHolder ? myImageHolder->GetSprite() : nullptr; }
    const std::string& GetPath() const { return myPath; }
    void EditMetadata();
    void WasSelected();
    void UserRequestedDeleteFromBank();
    void UserConfirmedDelete();
    void UserRequestedRenameFile(const std::string& newName);
    bool IsNewNameValid(const std::string& newName) const;

private:
    Routine ShowPicture();
};

// The gallery of a lesson's pictures: to bring some in, to rename and delete them, and to choose one.
//
//   ImageBankHandler::CreateImageBankSelector(CreatorManager::GetImageFolderPath(id), {this, &PictureEditor::Use});
//
// The listener gets the full path, or "" when the gallery was closed. Lessons name a picture as BankFileName does.
class ImageBankHandler : public Component, public ICancel {
public:
    Ref<SceneObject> ImageCardPrefab;  // hidden
    Ref<Button> addImageButton, closeButton;
    Ref<SceneObject> chooseNote;  // seen while somebody waits for a choice
    Callback<const std::string&> listener;
    std::string myOperatingFolder;

    Ref<SceneObject> addImageConfirmPanel;
    Ref<Image> addImageConfirmPanelImageHolder;
    Ref<Button> addImageConfirmPanelCloseBtn;
    Ref<InputField> addImageConfirmPanelFileNameInput;
    Ref<Button> addImageConfirmPanelAddButton;

    Ref<SceneObject> editImagePanel;
    Ref<Image> editImagePanelImageHolder;
    Ref<Button> editImagePanelCloseBtn;
    Ref<InputField> editImagePanelFileNameInput;
    Ref<Button> editImagePanelDeleteButton, editImagePanelRenameButton;

    static ImageBankHandler* CreateImageBankSelector(const std::string& operatingFolder, Callback<const std::string&> onPathSelected);

    void Initialize(const std::string& operatingFolder, Callback<const std::string&> onPathSelected);
    void CreateImageCard(const std::string& path);
    void ImageWasSelected(const std::string& path);
    void UserRequestedClose() { ImageWasSelected(""); }
    void AddImageWithBrowser();
    void UserSelectedPath(std::string path);
    std::string GetUnusedImageNameForSrc() const;
    void UserConfirmedImageAddWithName(std::shared_ptr<Sprite> sprite, std::string fileName);
    void EditImageMetadata(ImageBankImageHandler* card);

    void OnCancel() override;

private:
    Routine PickFile();
    Routine ShowNewImage(std::string path);
    Routine AddImage(std::shared_ptr<Sprite> sprite, std::string path);

    bool isAdding_ = false;
};

// ---- for both banks ----

// The name of a bank's file as lessons write it: without folder and ending.
std::string BankFileName(const std::string& path, std::string_view ending);
// Whether a file may get this name: some characters mean something in a lesson's text, or to another system's disk.
bool IsUsableBankName(const std::string& name);
