/*
 * Turns a video tag into a player that draws into a texture of the clip's own size. Initialize
 * finds the clip and hands it to SetupPlayer, which fits the picture, its previews and the player
 * to the clip's ratio and sets the buttons. From then on PlayRequested and PauseRequested drive
 * the player, the playing flag and the buttons together. A missing source, clip or player switches
 * the whole object off.
 */
#include "lesson_player/elements/video.h"

#include "engine/ui/events.h"
#include "foundation/core/resource_manager.h"
#include "lesson_player/elements/picture_height.h"

REGISTER_COMPONENT(QelMCVideo, BASE(QelModularContent), FIELD(videoPlayer), FIELD(videoCamera), FIELD(playBtn), FIELD(pauseBtn),
                   FIELD(previewHolder), FIELD(loadingPreviewHolder), METHOD(PlayRequested), METHOD(PauseRequested));

void QelMCVideo::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    const std::string& src = properties.Get("src");
    if (src.empty()) {
        LogError("No src property for Video, must specify video source.");
        return object->SetActive(false);
    }
    // Must be read before SetupPlayer, because autoplay calls PlayRequested from there, and that
    // hands this value to the player.
    loop = properties.Get("loop") == "true";
    auto clip = QelResourceManager::GetResource<VideoClip>(src);
    if (!clip || !videoPlayer) {
        LogError("Could not find clip at ", src);
        return object->SetActive(false);
    }
    if (properties.Has("thumbnail")) ShowThumbnail(properties.Get("thumbnail"));
    SetupPlayer(std::move(clip), properties.Get("fit"), properties.Get("autoplay"));
}

void QelMCVideo::AppendContent(const std::string& line) {
    if (!line.empty()) LogError("Appending text content to video, this is not yet supported.");
}

void QelMCVideo::ShowThumbnail(const std::string& name) {
    const auto sprite = QelResourceManager::GetResource<Sprite>(name);
    if (!sprite) return LogError("Could not find thumbnail at ", name, ". Is it set to UI in the import settings?");
    for (Image* holderOfSprite : {previewHolder.Get(), loadingPreviewHolder.Get()}) {
        if (!holderOfSprite) continue;
        holderOfSprite->object->SetActive(true);
        holderOfSprite->SetSprite(sprite);
    }
}

void QelMCVideo::SetupPlayer(std::shared_ptr<VideoClip> clip, const std::string& fitProperty, const std::string& autoplayProperty) {
    // A height of 0 counts as 1, which avoids a division by zero.
    const float ratio = float(clip->width) / float(std::max(clip->height, 1));
    const bool isCropped = fitProperty == "crop";
    const auto fit = [&](SceneObject* picture) {
        if (!picture) return;
        auto* fitter = picture->GetOrAdd<AspectFitter>();
        fitter->SetRatio(ratio);
        // Cropping fills the parent and lets the picture stick out; otherwise the whole picture
        // stays inside, possibly with empty bands.
        fitter->SetMode(isCropped ? AspectMode::EnvelopeParent : AspectMode::FitInParent);
    };
    fit(videoPlayer->object);
    fit(previewHolder ? previewHolder->object : nullptr);
    fit(loadingPreviewHolder ? loadingPreviewHolder->object : nullptr);
    if (!isCropped) {
        fit(pauseBtn);
        if (auto* height = Get<PictureHeight>()) height->SetRatio(ratio);
    }

    videoPlayer->targetTexture = Texture::MakeTarget({clip->width, clip->height}, "Video");
    if (auto* picture = videoPlayer->Get<RawImage>()) picture->SetTexture(videoPlayer->targetTexture);
    // The clip is moved away here, so its width and height have to be read before this line.
    videoPlayer->clip = std::move(clip);
    videoPlayer->targetCamera = videoCamera;
    videoPlayer->cameraFit = isCropped ? VideoFit::Outside : VideoFit::Inside;
    // Holds until PlayRequested replaces it with the tag's own loop value.
    videoPlayer->loop = true;
    videoPlayer->playOnStart = true;  // and whenever its step is shown again
    autoPlay = autoplayProperty == "true";
    ShowButtons(false);
    if (!autoPlay) return;
    PlayRequested();
    // PlayRequested has already hidden the play button, so an autoplaying video shows neither
    // button.
    if (pauseBtn) pauseBtn->SetActive(false);
}

void QelMCVideo::ShowButtons(bool isPlaying) {
    SceneObject* gone = isPlaying ? playBtn : pauseBtn;
    SceneObject* seen = isPlaying ? pauseBtn : playBtn;
    // Asked before anything is switched. The focus then moves to the new button once that is
    // active and before the old one goes, so keyboard users don't lose their place.
    const bool hadFocus = gone && FocusedObject() == gone;
    if (seen) seen->SetActive(true);
    if (hadFocus && seen) SetFocus(seen, true);
    if (gone) gone->SetActive(false);
}

void QelMCVideo::PlayRequested() {
    videoPlayer->Play();
    videoPlayer->loop = loop;
    playing = true;
    ShowButtons(true);
}

void QelMCVideo::PauseRequested() {
    videoPlayer->Pause();
    playing = false;
    LogInfo("Video is playing? False");
    ShowButtons(false);
    videoPlayer->cameraOpacity = 0;
}
