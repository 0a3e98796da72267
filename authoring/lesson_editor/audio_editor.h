#pragma once
#include "authoring/lesson_editor/content_editor.h"
#include "lesson_player/elements/audio_player.h"

// Edits a sound: which one of the lesson's bank it is, and its caption. Its player stands on the same object.
class QelMCAudioEditor : public BasicModularContentEditor {
public:
    Ref<TextGraphic> nameLabel;
    Ref<Button> changeSrcBtn;
    Ref<SceneObject> playbackPanel;

    static std::string GetAudioFileName(const std::string& path);  // as lessons write it

    void Initialize(const TagProperties& properties) override;
    void ChangeSourceBtnClick();
    void NewAudioSourceSelected(const std::string& path);
    std::string GetTextRepresentation() override;

private:
    void ShowSource();
};
