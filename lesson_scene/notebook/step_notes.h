#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout_element.h"
#include "lesson_player/core/contracts.h"

class QelStepNotesHandler;

// One note in the panel.
class QelStepNotesContentHandlerInterface {
public:
    virtual ~QelStepNotesContentHandlerInterface() = default;
    virtual void SetEditModeOn(bool on) = 0;
    virtual SceneObject* GetGO() = 0;
};

class QelStepNotesTextHandler : public Component, public QelStepNotesContentHandlerInterface {
public:
    Ref<TextGraphic> text;
    float lastUsedPreference = 0;
    Ref<QelStepNotesHandler> myHandler;
    Ref<Button> deleteBtn;

    void Initialize(const std::string& content, QelStepNotesHandler* handler);
    std::string GetTextValue() const { return text ? text->Text() : std::string(); }
    void DeleteRequested();

    void SetEditModeOn(bool on) override;
    SceneObject* GetGO() override { return object; }
    void OnUpdate() override;
};

class QelStepNotesImgHandler : public Component, public QelStepNotesContentHandlerInterface {
public:
    Ref<QelStepNotesHandler> myHandler;
    std::string myPath;  // as the notes' file has it; the picture itself is only ever looked for beside that file
    bool isMissing = false;  // another picture stands in for it, and is never kept
    Ref<Image> myImage;
    Ref<AspectFitter> myRatioFitter;
    Ref<Button> deleteBtn, fullscreenBtn;

    void Initialize(std::shared_ptr<Sprite> sprite, const std::string& path, QelStepNotesHandler* handler);
    const std::string& GetImgPath() const { return myPath; }
    void DeleteRequested();
    void FullscreenRequested();

    void SetEditModeOn(bool on) override;
    SceneObject* GetGO() override { return object; }
};

// The learner's notes of one step: texts, and pictures from the disk. They are read when the panel appears and kept when
// it leaves its edit mode or goes.
class QelStepNotesHandler : public Component, public IQelStepNotes {
public:
    std::string myContextID;
    Ref<QelStepNotesTextHandler> stepNotesTextPrefab;
    Ref<QelStepNotesImgHandler> stepNotesImgPrefab;
    std::string translationFile = "core";
    Ref<Button> editModeOn, editModeOff;
    Ref<InputField> newTextInput;
    Ref<Button> addNewTextBtn, addNewImageBtn;
    std::vector<Ref<QelStepNotesContentHandlerInterface>> notes;

    void SetContextID(const std::string& stepContext) override { myContextID = stepContext; }
    bool HasNotes() override;
    void LoadFromFile();
    void Save();
    void SetEditModeOn(bool on);
    QelStepNotesTextHandler* CreateTextNote(const std::string& text);
    QelStepNotesImgHandler* CreateImgNote(std::shared_ptr<Sprite> sprite, const std::string& path);
    void LoadImgNote(const std::string& imgPath);
    void UserRequestedNewAddText();
    void UserRequestedAddNewImg();
    void UpdateButtonVisibilityBasedOnText(const std::string& text);
    void ContentRemoved(QelStepNotesContentHandlerInterface* item);

    // The file of a picture note, always in the notes' own folder; "" for a path that names none.
    std::string PictureFile(const std::string& path) const;

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnPause(bool paused) override {
        if (paused) Save();
    }

private:
    std::string Folder() const;  // "" where the step's context can't name one
    std::string NotesPath() const { return Folder() + "/Notes.txt"; }
    SceneObject* Place(const Component& original);
    void AddTypedText();
    bool SavePicture(const QelStepNotesImgHandler& note, std::string& error) const;
    std::string NewPictureFile() const;
    void TellFailure(const std::string& error);
    Routine PickImage();

    bool hasToldFailure_ = false;  // once for each time that the panel is open
    bool isUnreadable_ = false;  // the file is there, but nobody knows what is in it
};
