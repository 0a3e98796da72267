#pragma once
#include "engine/core/component.h"
#include "engine/media/video_clip.h"
#include "engine/render/camera.h"

class Material;
class VideoDecoder;

enum class VideoFit { Inside, Outside, Stretch };
ENUM_NAMES(VideoFit, Inside, Outside, Stretch)

// Plays a video into a texture, or in front of all that a camera sees. Fields may be changed at any time.
class VideoPlayer : public Component {
public:
    std::shared_ptr<VideoClip> clip;
    bool loop = false;
    bool playOnStart = false;
    float volume = 1;

    std::shared_ptr<Texture> targetTexture;  // takes on the size of the clip
    Ref<Camera> targetCamera;                // without a texture: covers its picture while playing or paused
    float cameraOpacity = 1;
    VideoFit cameraFit = VideoFit::Inside;

    Event<> onPrepared;  // the first picture is there
    Event<> onEnd;       // not for one that loops

    VideoPlayer();
    ~VideoPlayer() override;

    void Play();   // after the end from the beginning
    void Pause();
    void Stop();   // and rewinds
    bool IsPlaying() const;
    bool IsPrepared() const { return prepared_; }
    float Time() const;
    void SetTime(float seconds);
    float Length() const { return clip ? float(clip->length) : 0; }

    void OnStart() override;
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    bool Open();
    void Close();
    void ShowPicture();
    void FollowCamera();
    void DrawOnto(Camera* camera);

    std::shared_ptr<VideoDecoder> video_;
    std::shared_ptr<VideoClip> opened_;
    std::shared_ptr<const Picture> shown_;
    std::shared_ptr<Texture> texture_;    // that shows it
    std::shared_ptr<Material> covering_;  // the camera's picture
    Ref<Camera> covered_;
    bool visible_ = false;  // played or paused, not stopped
    bool playing_ = false;
    bool prepared_ = false;
};
