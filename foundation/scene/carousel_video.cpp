/*
 * Lays a looping video over a rectangle of the interface by moving a camera's viewport there each
 * frame. Place works out position and opacity, and SetPlaying starts or stops the player to match.
 */
#include "foundation/scene/carousel_video.h"

#include <cmath>
#include <utility>

#include "engine/platform/input.h"
#include "engine/ui/canvas.h"

REGISTER_COMPONENT(QelVideoPlayer, FIELD(clip), FIELD(targetSpace), OPEN_TO_CONTENT);

void QelVideoPlayer::OnCreate() {
    const SceneObject* camera = FindObject("VideoCam");
    videoCamera = camera ? camera->Get<Camera>() : nullptr;
    // Without the camera no player is made, and the other methods then return early.
    if (!videoCamera) return;
    myPlayer = Add<VideoPlayer>();
    myPlayer->clip = clip;
    myPlayer->targetCamera = videoCamera;
    myPlayer->cameraFit = VideoFit::Inside;
    myPlayer->loop = true;
    SetPlaying(true);
    Place();
}

void QelVideoPlayer::SetPlaying(bool on) {
    // Acts on a change alone, so calling it every frame doesn't restart the video.
    if (!myPlayer || std::exchange(playing, on) == on) return;
    on ? myPlayer->Play() : myPlayer->Stop();
}

void QelVideoPlayer::OnEnable() { SetPlaying(true); }
void QelVideoPlayer::OnDisable() { SetPlaying(false); }
void QelVideoPlayer::OnUpdate() { Place(); }

// On the overlay canvas positions are pixels already.
static Vec2 OnScreen(const RectTransform& place) {
    const Vec3 at = place.Position();
    const auto* canvas = place.object->GetNearest<Canvas>();
    const Camera* view = Camera::Main();
    return Vec2(view && canvas && !canvas->IsOverlay() ? view->WorldToScreen(at) : at);
}

void QelVideoPlayer::Place() {
    const Vec2 screen(Input().screenSize);
    if (!myPlayer || !videoCamera || !targetSpace || screen.x <= 0 || screen.y <= 0) return;
    const Vec2 at = OnScreen(*targetSpace) / screen;
    // Full in the middle, 0.5 at a quarter of the width, 0 at either edge.
    const float opacity = Clamp01(1 - std::abs(0.5f - at.x) * 2);
    myPlayer->cameraOpacity = opacity;
    // Passed while the centre lies between 0.025 and 0.975 of the width; beyond that the viewport
    // stays as it was.
    if (opacity > 0.05f) {
        const Vec2 size = targetSpace->Size() * CanvasScaleOf(*object) / screen;
        videoCamera->viewport = Rect::FromSize(at - size / 2.0f, size);
    }
    SetPlaying(opacity > 0.05f);
}
