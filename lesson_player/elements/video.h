#pragma once
#include "engine/media/video_player.h"
#include "engine/ui/image.h"
#include "lesson_player/core/content_element.h"

// A video that ships with the app or a loaded bundle. It plays whenever its step is shown.
class QelMCVideo : public QelModularContent {
public:
    Ref<VideoPlayer> videoPlayer;  // beside it a raw image and a fitter
    Ref<Camera> videoCamera;
    Ref<SceneObject> playBtn, pauseBtn;
    Ref<Image> previewHolder, loadingPreviewHolder;
    bool playing = false, autoPlay = false, loop = false;

    void Initialize(const TagProperties& properties) override;
    void AppendContent(const std::string& line) override;
    void SetupPlayer(std::shared_ptr<VideoClip> clip, const std::string& fitProperty, const std::string& autoplayProperty);
    void PlayRequested();
    void PauseRequested();

    void OnEnable() override { playing = videoPlayer && videoPlayer->clip; }
    void OnDisable() override { playing = false; }

private:
    void ShowThumbnail(const std::string& name);
    void ShowButtons(bool isPlaying);
};
