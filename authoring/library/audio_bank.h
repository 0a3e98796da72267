#pragma once
#include <string>

#include "engine/ui/button.h"
#include "lesson_player/elements/audio_player.h"

// The gallery of a lesson's sounds; see ImageBankHandler. Its player hides its own object when a sound can't be played.
class AudioBankHandler : public Component, public ICancel {
public:
    Ref<QelAudioHandler> myAudioHandler;
    Ref<SceneObject> audioCardPrefab;  // hidden; has "AudioName", "DeleteAudioBtn", "PreviewAudioBtn" and "SelectAudioBtn"
    Ref<Button> addAudioButton, closeButton;
    Callback<const std::string&> listener;
    std::string myOperatingFolder, currSourcePathPreview, currOperatingFolder;
    Ref<SceneObject> playbackPanel;

    static AudioBankHandler* CreateAudioBankSelector(const std::string& operatingFolder, Callback<const std::string&> onPathSelected);

    void Initialize(const std::string& operatingFolder, Callback<const std::string&> onPathSelected);
    void CreateAudioCard(const std::string& path);
    void AudioWasSelected(const std::string& path);
    void DeleteClip(const std::string& path, SceneObject* card);
    void UserRequestedClose() { AudioWasSelected(""); }
    void AddAudioWithBrowser();
    void UserSelectedPath(const std::string& path) { CreateAudioCard(path); }
    void PreviewClip(const std::string& path);

    void OnCancel() override { UserRequestedClose(); }

private:
    Routine PickFile();
};
