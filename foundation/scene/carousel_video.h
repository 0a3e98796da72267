#pragma once
#include "engine/media/video_player.h"
#include "engine/ui/rect_transform.h"

// A video over a rectangle of the interface, drawn by the camera of the object "VideoCam". It fades as the rectangle
// leaves the middle of the screen, as in a carousel, and rests once it can hardly be seen.
class QelVideoPlayer : public Component {
public:
    std::shared_ptr<VideoClip> clip;
    Ref<RectTransform> targetSpace;

    bool IsPlaying() const { return playing; }
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void Place();
    void SetPlaying(bool on);

    Ref<Camera> videoCamera;
    Ref<VideoPlayer> myPlayer;
    bool playing = false;
};
