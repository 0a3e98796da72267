/*
 * Turns an audio tag into a player with a caption. Initialize resolves "src" to a file of the
 * current experience and hands it to the QelAudioHandler on the same object; the lines that follow
 * are gathered and shown by DoneAppending. An element without a source, file or handler hides
 * itself.
 */
#include "lesson_player/elements/audio.h"

#include "catalogue/packages/remote_object_config.h"
#include "engine/platform/files.h"
#include "lesson_player/core/viewer.h"

REGISTER_COMPONENT(QelMCAudio, BASE(QelModularContent), FIELD(contentLabel));

void QelMCAudio::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    myContent.clear();
    myAudioHandler = Get<QelAudioHandler>();
    const std::string& src = properties.Get("src");
    if (src.empty()) {
        LogError("No src property for Audio, must specify audio source.");
        return object->SetActive(false);
    }
    // A lesson from a text resource has no current experience: the path stays empty and the log
    // names src instead.
    const auto* experience = ExperienceViewerManager::GetCurrExperience();
    const std::string path = experience ? experience->GetAudioPathForExperienceImageSrc(src) : "";
    if (path.empty() || !FileExists(path) || !myAudioHandler) {
        LogInfo("No clip at expected path: ", path.empty() ? src : path);
        return object->SetActive(false);
    }
    myAudioHandler->Initialize(path, "");
}

void QelMCAudio::DoneAppending() {
    QelModularContent::DoneAppending();
    if (!contentLabel) return;
    contentLabel->SetText(FromContentLines(myContent));
    contentLabel->object->SetActive(!myContent.empty());
}
