/*
 * Fits a picture into a window, zooms it by a slider and mirrors the visible part as a frame on a
 * small map. ModifyByDrag turns scroll position and zoom into the frame's place; ModifyByMinimap
 * does the reverse, with a lock to stop the two from answering each other. The static ImageViewer
 * functions share one lazily made viewer, which is opened before it gets its picture. A separate
 * component scales an image in steps.
 */
#include "foundation/screens/image_viewer.h"

#include <cmath>
#include <utility>

#include "foundation/core/package_resources.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/widgets/rect_followers.h"

REGISTER_COMPONENT(ViewerMinimap, FIELD(macroImage), FIELD(microImage), FIELD(previewArea), FIELD(totalPreviewArea), FIELD(anchors),
                   FIELD(mask), FIELD(slider), FIELD(macroScrollRect), FIELD(modifierValue), METHOD(ModifyByDrag),
                   METHOD(ModifyBySlider), METHOD(ModifyByMinimap), METHOD(OnDragStart), METHOD(OnDragEnd), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ImageViewer, FIELD(minimap), OVERLOAD(SetSprite, std::shared_ptr<Sprite>), METHOD(Open), METHOD(Close),
                   METHOD(CloseViewer));
REGISTER_COMPONENT(ImageViewerCallByButton, FIELD(targetImage), METHOD(CallViewer), OPEN_TO_CONTENT);
REGISTER_COMPONENT(UIResizableImage, FIELD(mod), FIELD(Max), FIELD(mathMod), METHOD(ScaleUp), METHOD(ScaleDown), METHOD(ReScale),
                   OPEN_TO_CONTENT);

// ---- the picture and its map ----

void ViewerMinimap::CheckAwakening() {
    // Called from OnStart and from SetSprite, since a picture may arrive before the start. Until
    // image and mask are both set it does nothing and can be tried again.
    if (hasAwaken || !macroImage || !mask) return;
    hasAwaken = true;
    macroImageTransform = macroImage->Get<RectTransform>();
    maskTransform = mask->Get<RectTransform>();
    OnLateUpdate();
}

void ViewerMinimap::OnLateUpdate() {
    // The anchors go first, because the window's size read below may depend on them.
    for (const auto& anchor : anchors) {
        if (anchor) anchor->CalculatePosition();
    }
    if (maskTransform && maskTransform->Size() != window) ModifyByDrag();  // the screen was turned
}

// Its rectangle is as large as what is seen of it, so that nobody gets lost in the empty room beside it.
void ViewerMinimap::FitPicture() {
    const auto picture = macroImage->GetSprite();
    window = maskTransform->Size();
    const Vec2 room = glm::max(window, Vec2(1)), pixels = picture ? glm::max(picture->Size(), Vec2(1)) : room;
    // The smaller ratio wins, so the whole picture fits. For a window of 800 by 600 and a picture
    // of 1600 by 900 the ratios are 0.5 and 0.67: the size becomes 800 by 450 and the fit 1 by
    // 0.75.
    const Vec2 size = pixels * std::min(room.x / pixels.x, room.y / pixels.y);
    fit = size / room;
    if (Near(size, macroImageTransform->Size())) return;
    macroImageTransform->SetAnchors(Vec2(0.5f), Vec2(0.5f));
    macroImageTransform->SetSize(size);
}

void ViewerMinimap::SetSprite(std::shared_ptr<Sprite> picture) {
    CheckAwakening();
    if (!hasAwaken) return;
    macroImage->SetSprite(picture);
    if (microImage) microImage->SetSprite(picture);
    // Zoom, slider and scroll position go back to their start before the frame is computed, or it
    // would show the view of the previous picture.
    macroImageTransform->SetLocalScale(Vec3(1));
    FitPicture();
    if (slider) slider->SetValue(0);
    if (macroScrollRect) macroScrollRect->SetPosition(Vec2(0.5f));
    ModifyByDrag();
}

void ViewerMinimap::ModifyByDrag() {
    // While the frame is dragged, the scroll view follows it; answering here would move the frame
    // under the user's hand.
    if (lockByMiniMap || !hasAwaken || !macroScrollRect) return;
    const float zoom = 1 + (slider ? slider->Value() : 0) * modifierValue;
    macroImageTransform->SetLocalScale({zoom, zoom, 1});
    FitPicture();
    // The map has the shape of the window, with the picture in its middle.
    const Vec2 half(0.5f / zoom), hidden = glm::max(fit - 2.0f * half, Vec2(0));
    // With the fit 1 by 0.75 and zoom 2, half is 0.25 and hidden is 0.5 by 0.25. Scrolled fully to
    // 1 across and 0.5 upright, the middle is 0.75 by 0.5, so the frame spans 0.5 to 1 and 0.25 to
    // 0.75.
    const Vec2 middle = 0.5f + hidden * (macroScrollRect->Position() - 0.5f);
    SetViewArea(middle - half, middle + half);
}

void ViewerMinimap::ModifyBySlider() {
    ModifyByDrag();
    if (macroScrollRect) macroScrollRect->SetPosition(Vec2(0.5f));
}

// Start and end are shares of the map. Zero offsets make the frame fill its anchors exactly, which
// also clears what a drag has left in them.
void ViewerMinimap::SetViewArea(Vec2 start, Vec2 end) {
    if (!previewArea) return;
    previewArea->SetAnchors(start, end);
    previewArea->SetOffsetMin(Vec2(0));
    previewArea->SetOffsetMax(Vec2(0));
}

void ViewerMinimap::ModifyByMinimap() {
    if (!previewArea || !totalPreviewArea || !macroScrollRect) return;
    // Undoes the sum in ModifyByDrag, measured from the map's centre. On a map 200 wide with a fit
    // of 1, a frame 100 wide leaves 0.5 hidden; moved 25 to the right, its middle is 0.125 and the
    // scroll position 0.5 + 0.125 / 0.5 = 0.75.
    const Vec2 map = totalPreviewArea->Size(), hidden = fit - previewArea->Size() / map;
    const Vec2 middle = Vec2(previewArea->LocalPosition()) / map;
    Vec2 position = macroScrollRect->Position();
    for (int axis : {0, 1}) {
        if (hidden[axis] > 1e-4f) position[axis] = Clamp01(0.5f + middle[axis] / hidden[axis]);  // else all of it is seen
    }
    macroScrollRect->SetPosition(position);
}

// ---- the viewer ----

Ref<SceneObject> ImageViewer::viewerPrefab;
Ref<ImageViewer> ImageViewer::_instance;

// A failure is logged and returns null without being remembered, so the next call tries again. A
// new viewer starts hidden; Open shows it.
ImageViewer* ImageViewer::Instance() {
    if (_instance) return _instance;
    if (!viewerPrefab) viewerPrefab = StyleManager::GetResource("ImageViewer");
    SceneObject* canvas = CanvasManager::GetOverlayCanvasGO();
    _instance = viewerPrefab && canvas ? viewerPrefab->Copy(canvas)->Get<ImageViewer>() : nullptr;
    if (!_instance) {
        LogError("ImageViewer: no template to show pictures in");
        return nullptr;
    }
    _instance->object->SetName("ImageViewer");
    _instance->object->SetActive(false);
    return _instance;
}

void ImageViewer::SetSprite(std::shared_ptr<Sprite> picture) {
    ImageViewer* viewer = picture ? Instance() : nullptr;
    if (!viewer || !viewer->minimap) return;
    Open();  // what is hidden has no layout yet
    viewer->minimap->SetSprite(std::move(picture));
}

void ImageViewer::SetSprite(std::shared_ptr<Texture> texture) {
    if (texture) SetSprite(std::make_shared<Sprite>(std::move(texture), Vec2(0)));
}

void ImageViewer::SetSprite(const std::string& path) { SetSprite(ZorResources::Load<Texture>(path)); }

void ImageViewer::Open() {
    ImageViewer* viewer = Instance();
    // A viewer that is already open isn't moved to the front again.
    if (!viewer || std::exchange(viewer->isOpen, true)) return;
    viewer->object->SetActive(true);
    viewer->object->MoveToLast();
}

void ImageViewer::Close() {
    // Tests the stored viewer and not Instance(), which would make one just to close it.
    if (!_instance) return;
    _instance->isOpen = false;
    _instance->object->SetActive(false);
}

void ImageViewerCallByButton::CallViewer() {
    if (targetImage) ImageViewer::SetSprite(targetImage->GetSprite());
}

void UIResizableImage::Scale(float to) {
    mod = to;
    // Counts from the scale at the start and not from the current one, so steps don't multiply: a
    // start of 0.5 at mod 1.2 gives 0.6.
    transform->SetLocalScale(startingScale * mod);
}
