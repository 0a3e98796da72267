/*
 * Lets a component play a video through a VideoDecoder. Open makes the decoder when it is first
 * needed, and Close gives it up again. Each late update takes over changed fields, brings the
 * current picture into a texture and raises the events. Without a target texture, a handler on the
 * camera draws that texture over what the camera has rendered.
 */
#include "engine/media/video_player.h"

#include "engine/media/video_decoder.h"
#include "engine/render/surface.h"

REGISTER_COMPONENT(VideoPlayer, FIELD(clip), FIELD(loop), FIELD(playOnStart), FIELD(volume), FIELD(targetTexture),
                   FIELD(targetCamera), FIELD(cameraOpacity), FIELD(cameraFit), FIELD(onPrepared), FIELD(onEnd),
                   METHOD(Play), METHOD(Pause), METHOD(Stop), OPEN_TO_CONTENT);

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() { Close(); }

// ---- playing ----

bool VideoPlayer::Open() {
    if (video_ && opened_ == clip) return true;
    Close();
    if (!clip || !clip->IsLoaded() || !IsRunning()) return false;
    opened_ = clip;
    video_ = std::make_shared<VideoDecoder>(clip);
    video_->SetLoop(loop);
    video_->Sound().SetVolume(volume);
    return true;
}

void VideoPlayer::Close() {
    if (!video_) return;
    video_->Pause();
    // The decoder's destructor joins its thread, which would hold up the frame here.
    RunInBackground([video = std::move(video_)]() mutable { video.reset(); });  // its thread may be busy for a while
    video_ = nullptr;
    opened_ = nullptr;
    shown_ = nullptr;
    // Cleared before FollowCamera, which then takes the handler off the camera; otherwise the
    // camera would go on calling a player that may be gone.
    visible_ = playing_ = prepared_ = false;
    FollowCamera();
}

void VideoPlayer::Play() {
    if (!Open()) return;
    video_->SetLoop(loop);
    video_->Play();
    visible_ = playing_ = true;
}

void VideoPlayer::Pause() {
    if (video_) video_->Pause();
    playing_ = false;
}

void VideoPlayer::Stop() {
    visible_ = playing_ = false;
    if (!video_) return;
    video_->Pause();
    // A seek throws away the decoded pictures, so one that already stands at the start is left
    // alone.
    if (video_->Time() > 0 || video_->HasEnded()) video_->SetTime(0);
}

// playing_ is set only after Open has succeeded, and Close clears it, so video_ is there when it
// is true.
bool VideoPlayer::IsPlaying() const { return playing_ && video_->IsPlaying(); }

float VideoPlayer::Time() const { return video_ ? float(video_->Time()) : 0; }

void VideoPlayer::SetTime(float seconds) {
    if (Open()) video_->SetTime(seconds);
}

void VideoPlayer::OnStart() {
    if (playOnStart && !playing_) Play();
}

void VideoPlayer::OnEnable() {
    // Before the start, playOnStart is left to OnStart.
    if (HasStarted() && playOnStart) Play();
}

void VideoPlayer::OnDisable() {
    Stop();
    Close();
}

void VideoPlayer::OnLateUpdate() {
    if (video_ && opened_ != clip) Close();
    FollowCamera();
    if (!video_) return;
    video_->SetLoop(loop);
    video_->Sound().SetVolume(volume);
    ShowPicture();
    if (shown_ && !prepared_) {
        prepared_ = true;
        onPrepared();
    }
    // A handler of onPrepared may have closed the video, so it is checked again. playing_ is
    // cleared before onEnd, so that a handler can call Play.
    if (playing_ && video_ && video_->HasEnded()) {
        playing_ = false;
        onEnd();
    }
}

// ---- showing ----

void VideoPlayer::ShowPicture() {
    // Zero keeps the eye's time still in a pause, yet a seek still brings its picture.
    const auto picture = video_->Show(playing_ ? TheClock().realFrameTime : 0);
    if (!targetTexture && !texture_) texture_ = std::make_shared<Texture>();
    const bool otherTexture = targetTexture && texture_ != targetTexture;
    if (otherTexture) texture_ = targetTexture;
    // The same picture is written again only when the texture was exchanged.
    if (!picture || (picture == shown_ && !otherTexture)) return;
    shown_ = picture;
    texture_->SetMipMaps(false);
    if (!texture_->IsTarget() && texture_->Size() == Int2(picture->width, picture->height)) {
        texture_->SetPixels(*picture, Int2(0));
    } else {
        texture_->SetPixels(*picture);
    }
}

void VideoPlayer::FollowCamera() {
    Camera* wanted = visible_ && !targetTexture && cameraOpacity > 0 ? targetCamera.Get() : nullptr;
    if (covered_.Get() == wanted) return;
    if (covered_) covered_->onAfterRender.Remove(this, &VideoPlayer::DrawOnto);
    covered_ = wanted;
    if (wanted) wanted->onAfterRender.Add(this, &VideoPlayer::DrawOnto);
}

void VideoPlayer::DrawOnto(Camera* camera) {
    if (!shown_ || !texture_) return;
    if (!covering_) covering_ = std::make_shared<Material>("Effects/Video");
    Vec2 scale(1);  // shares of the video in the camera's width and height
    const float wider = float(shown_->width) / float(shown_->height) / camera->Aspect();
    // A 16:9 video on a 4:3 camera is 1.33 times wider. Inside gives a scale of (1, 1.33), so the
    // picture takes three quarters of the height; Outside gives (0.75, 1), so an eighth is lost on
    // either side.
    const bool fillsWidth = (wider > 1) == (cameraFit == VideoFit::Inside);
    if (cameraFit != VideoFit::Stretch) scale = fillsWidth ? Vec2(1, wider) : Vec2(1 / wider, 1);
    covering_->SetTexture(texture_);
    covering_->SetTextureScale("_MainTex", scale);
    covering_->SetTextureOffset("_MainTex", (Vec2(1) - scale) / 2.f);
    covering_->SetColor({1, 1, 1, Clamp01(cameraOpacity)});
    covering_->GetShader()->Use();
    covering_->Use(0);
    SetDrawState(covering_->State());
    FillTarget();
}
