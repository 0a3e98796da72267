/*
 * Lets an author choose which sound of the experience's bank an audio element plays. The property
 * src is what counts: Initialize reads it from the tag, the bank's selector replaces it through
 * NewAudioSourceSelected, and GetTextRepresentation writes it back. After each change of src,
 * ShowSource has to run so that name, panel and player agree with it.
 */
#include "authoring/lesson_editor/audio_editor.h"

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/library/audio_bank.h"
#include "authoring/library/creator_manager.h"
#include "authoring/library/editor_selection.h"
#include "authoring/library/image_bank.h"
#include "foundation/text/localized.h"

REGISTER_COMPONENT(QelMCAudioEditor, BASE(BasicModularContentEditor), FIELD(nameLabel), FIELD(changeSrcBtn), FIELD(playbackPanel));

std::string QelMCAudioEditor::GetAudioFileName(const std::string& path) { return BankFileName(path, ".wav"); }

void QelMCAudioEditor::Initialize(const TagProperties& properties) {
    BasicModularContentEditor::Initialize(properties);
    if (changeSrcBtn) changeSrcBtn->onClick.Add(this, &QelMCAudioEditor::ChangeSourceBtnClick);
    ShowSource();
}

// src holds the name without its ending: "wind" stands for wind.wav in the folder of the chosen
// experience.
void QelMCAudioEditor::ShowSource() {
    const std::string& src = objProperties.Get("src");
    const std::string path = CreatorManager::GetAudiosFolderPath(EditorSelection::experience) + src + ".wav";
    // A src comes from the lesson's text, so one that is more than a plain file name counts as not
    // there.
    const bool isThere = IsSinglePathComponent(src) && FileExists(path);
    if (playbackPanel) playbackPanel->SetActive(isThere);
    if (!src.empty()) ShowInsteadOfTerm(nameLabel, src);
    // The player is looked for among inactive objects too, since the panel may have been switched
    // off by an earlier src without a file.
    if (auto* player = object->GetBelowWithInactive<QelAudioHandler>(); player && isThere) player->Initialize(path, src + ".wav");
}

void QelMCAudioEditor::ChangeSourceBtnClick() {
    // Otherwise the old sound would go on playing behind the selector.
    if (auto* player = object->GetBelowWithInactive<QelAudioHandler>()) player->Pause();
    AudioBankHandler::CreateAudioBankSelector(CreatorManager::GetAudiosFolderPath(EditorSelection::experience),
                                              Callback<const std::string&>(this, &QelMCAudioEditor::NewAudioSourceSelected));
}

void QelMCAudioEditor::NewAudioSourceSelected(const std::string& path) {
    if (path.empty()) return;  // closed without a choice
    LogInfo("New audio source selected: ", path);
    objProperties.Set("src", GetAudioFileName(path));
    ShowSource();
    // The panel may just have appeared and made the element taller, so this follows ShowSource.
    ScrollIntoView();
    QelMCLessonEditor::LessonWasAltered();
}

std::string QelMCAudioEditor::GetTextRepresentation() {
    if (!objProperties.Has("src")) LogError("Saving audio editor without a source setup, will lead to empty player.");
    // This gives the tag a src even where none was chosen, so that the property is always written.
    objProperties.Set("src", objProperties.Get("src"));
    return BasicModularContentEditor::GetTextRepresentation();
}
