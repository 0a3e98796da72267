/*
 * Scales interface parts in the scene so that one of their units looks as large as one on the
 * overlay canvas, once for a whole view or anew each frame.
 */
#include "scene_lessons/interface/annotations/view_size.h"

#include "engine/render/camera.h"
#include "foundation/screens/canvas_manager.h"

REGISTER_COMPONENT(LargeAsInterface, ORDER(100));

static Vec2 PictureInUnits(const Camera& camera) {
    const Canvas* canvas = CanvasManager::GetOverlayCanvas();
    return camera.PixelRect().Size() / (canvas ? std::max(canvas->ScaleFactor(), 0.01f) : 1);
}

static void SetUnits(RectTransform& part, const Camera& camera, float depth) {
    const Rect picture = camera.PixelRect();
    const Vec3 low = camera.ScreenToWorld(Vec3(picture.min, depth)), high = camera.ScreenToWorld(Vec3(picture.min.x, picture.max.y, depth));
    const float parentScale = part.object->Parent() ? part.object->Parent()->transform->Scale().y : 1;
    // The picture's height in the world, shared among its units and freed of the parent's scale:
    // 10 high over 1080 pixels at canvas scale 2 is 10 / 540, about 0.0185, under a parent of
    // scale 1.
    const float scale = Distance(low, high) / PictureInUnits(camera).y / parentScale;
    if (IsFinite(scale) && scale > 0) part.SetLocalScale(Vec3(scale));
}

void CoverView(RectTransform& part, float depth) {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    part.SetSize(PictureInUnits(*camera));
    SetUnits(part, *camera, depth);
}

void LargeAsInterface::OnLateUpdate() {
    const Camera* camera = Camera::Main();
    const float depth = camera ? camera->WorldToScreen(transform->Position()).z : 0;
    // Behind the camera the depth is not positive, and the last scale stays.
    if (depth > 0) SetUnits(*static_cast<RectTransform*>(transform), *camera, depth);
}
