/*
 * Fits canvases to the screen, a camera's picture or their place in the world, and walks the
 * objects below them in drawing order. Running outermost canvases stand in one list sorted by
 * order, and frame tasks call Fit on each. Fit sets the rectangle, the scale and toPixels_, on
 * which PixelAt and VisitGraphics then rely. Groups and masks enter themselves in their
 * RectTransform, where the walk finds them without searching components, and each change to them
 * is announced so that what was painted can be renewed.
 */
#include "engine/ui/canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/core/world.h"
#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas_panel.h"
#include "engine/ui/control.h"
#include "engine/ui/interface_changes.h"

REGISTER_COMPONENT(Canvas, FIELD(mode), FIELD(order), FIELD(camera), FIELD(distance), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CanvasScaler, FIELD(mode), FIELD(scaleFactor), FIELD(referenceSize), FIELD(match), METHOD(SetScaleFactor));
REGISTER_COMPONENT(CanvasGroup, FIELD(alpha), FIELD(interactable), FIELD(blocksPointer), FIELD(ignoresGroupsAbove),
                   METHOD(SetAlpha), METHOD(SetInteractable), METHOD(SetBlocksPointer), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Mask, OPEN_TO_CONTENT);

Vec2 InterfaceScreenSize() {
    const Vec2 size(Input().screenSize);
    // Without a usable size from the input the window decides, and without a window a fixed size,
    // so the result doesn't depend on a window being open.
    if (size.x > 0 && size.y > 0) return size;
    return HasWindow() ? Vec2(WindowSize()) : Vec2(1920, 1080);
}

// ---- canvas ----

static std::vector<Canvas*>& Canvases() {
    static std::vector<Canvas*> canvases;
    return canvases;
}

const std::vector<Canvas*>& RunningCanvases() { return Canvases(); }

// The sort is stable, so canvases of equal order keep their places in the list and don't swap from
// one sort to the next.
static void SortCanvases() { std::ranges::stable_sort(Canvases(), {}, &Canvas::order); }

void Canvas::OnEnable() {
    if (object->Parent() && object->Parent()->GetNearest<Canvas>()) return;  // a part of that one
    Canvases().push_back(this);
    SortCanvases();
    Fit();
    InterfaceChanged();
}

void Canvas::OnDisable() {
    std::erase(Canvases(), this);
    InterfaceChanged();
}

void Canvas::OnFieldsChanged() {
    SortCanvases();
    Fit();
    InterfaceChanged();
}

void Canvas::SetMode(CanvasMode to) {
    if (mode == to) return;
    mode = to;
    OnFieldsChanged();
}

void Canvas::SetOrder(int to) {
    if (order == to) return;
    order = to;
    OnFieldsChanged();
}

// Null if no camera is set and there is no main camera either.
Camera* Canvas::SeenBy() const { return camera ? camera.Get() : Camera::Main(); }

void Canvas::CoverScreen(Vec2 screen) {
    auto& rect = *static_cast<RectTransform*>(transform);
    const auto* scaler = Get<CanvasScaler>();
    scale_ = scaler && scaler->IsEnabled() ? scaler->FactorFor(screen) : 1;
    // With both anchors on one point, the size delta is the whole size: a screen of 1920 by 1080
    // at scale 2 makes 960 by 540 units.
    rect.SetAnchors(Vec2(0), Vec2(0));
    rect.SetSizeDelta(screen / scale_);
}

void Canvas::StandBefore(const Camera& before) {
    const Rect pixels = before.PixelRect();
    // Comes first, since it sets scale_ and the rectangle that the lines below use.
    CoverScreen(pixels.Size());
    const Vec3 middle = before.ScreenToWorld(Vec3(pixels.Center(), distance));
    const Vec3 beside = before.ScreenToWorld(Vec3(pixels.Center() + Vec2(0, 1), distance));
    // One pixel's width in the world at this distance, times the pixels for a unit, is the world
    // size of a unit: 0.002 and scale 2 give 0.004.
    transform->SetLocalScale(Vec3(glm::distance(middle, beside) * scale_));
    transform->SetRotation(before.transform->Rotation());
    const Rect own = static_cast<RectTransform*>(transform)->LocalRect();
    // Moves the rectangle's centre, not its pivot, to the middle of the picture. VectorToWorld
    // needs the new scale and rotation, so the position is set last.
    transform->SetPosition(middle - transform->VectorToWorld(Vec3(own.Center(), 0)));
}

// As many pixels for a unit as the camera shows now, in steps, so that letters are sharp and are seldom drawn anew.
static float PixelsInWorld(const Canvas& canvas) {
    const Camera* camera = canvas.SeenBy();
    const auto& rect = *static_cast<RectTransform*>(canvas.transform);
    if (!camera) return 1;
    const Vec3 middle = rect.ToWorld(Vec3(rect.LocalRect().Center(), 0));
    // A canvas behind the camera or too close to it is measured at the near plane, which keeps the
    // depth usable.
    const float depth = std::max(camera->WorldToScreen(middle).z, camera->nearPlane);
    const Vec2 center = camera->PixelRect().Center();
    const float pixel = glm::distance(camera->ScreenToWorld(Vec3(center, depth)), camera->ScreenToWorld(Vec3(center + Vec2(0, 1), depth)));
    // The cube root of the determinant is the mean scale of the three axes: scaling by 2 on each
    // gives 8, and so 2.
    const float pixels = std::cbrt(std::abs(glm::determinant(rect.Matrix()))) / pixel;
    // Rounds to half powers of two: 100 pixels have the logarithm 6.64, which becomes 6.5 and
    // gives about 90.5. A canvas scaled to nothing has no logarithm and gets 1.
    return IsFinite(pixels) && pixels > 0 ? std::exp2(std::round(std::log2(pixels) * 2) / 2) : 1;
}

void Canvas::Fit() {
    auto& rect = *static_cast<RectTransform*>(transform);
    const bool isOverlay = IsOverlay();
    CanvasPanel::ShowFor(*this, !isOverlay);
    if (isOverlay) {
        const Vec2 screen = InterfaceScreenSize();
        CoverScreen(screen);
        rect.SetLocalScale(Vec3(scale_));
        // Puts the pivot where it lies within the screen, so the lower left corner falls on zero:
        // pivot 0.5 goes to (960, 540) on 1920 by 1080.
        rect.SetAnchoredPosition(screen * rect.Pivot());
        toPixels_ = Mat4(1);
        return;
    }
    float pixels = 1;
    if (mode == CanvasMode::Camera) {
        // SeenBy can't be null here: IsOverlay counts a camera canvas without a camera as an
        // overlay, and that case has returned above.
        StandBefore(*SeenBy());
        pixels = scale_;
    } else {
        scale_ = 1;
        pixels = PixelsInWorld(*this);
    }
    const Mat4 fromLowerLeft = glm::translate(Mat4(1), Vec3(-rect.LocalRect().min, 0));
    // Read from right to left: from the world into the canvas, then counted from its lower left
    // corner, then into pixels.
    toPixels_ = glm::scale(Mat4(1), Vec3(pixels)) * fromLowerLeft * transform->InverseMatrix();
}

std::optional<Vec2> Canvas::PixelAt(Vec2 screenPoint) const {
    if (IsOverlay()) return screenPoint;
    const Camera* through = SeenBy();
    if (!through || !through->PixelRect().Contains(screenPoint)) return {};
    const Ray ray = through->ScreenRay(screenPoint);
    const Vec3 start = TransformPoint(toPixels_, ray.origin), way = TransformDirection(toPixels_, ray.direction);
    // In pixel space the canvas is the plane z = 0. A start at z -10 with a way of 2 meets it
    // after 5 steps. A ray along the plane or leading away from it gives a negative count and no
    // pixel.
    const float steps = way.z != 0 ? -start.z / way.z : -1;
    if (steps < 0 || !IsFinite(steps)) return {};
    return Vec2(start + way * steps);
}

float CanvasScaleOf(const SceneObject& object) {
    const Canvas* canvas = nullptr;
    for (const SceneObject* above = &object; above; above = above->Parent()) {
        // Later finds replace earlier ones, so the topmost canvas decides and a nested one
        // doesn't.
        if (const auto* found = above->Get<Canvas>()) canvas = found;
    }
    return canvas ? canvas->ScaleFactor() : 1;
}

static void FitCanvases() {
    for (Canvas* canvas : Canvases()) canvas->Fit();
}
// Fitting runs at two steps of the frame, so that a camera or screen that changed in between is
// taken into account before the layout.
static const FrameTask fitBeforeEvents(FrameStep::Starts, &FitCanvases, -1);
static const FrameTask fitBeforeLayout(FrameStep::Layout, &FitCanvases, -2);

float CanvasScaler::FactorFor(Vec2 screen) const {
    float factor = scaleFactor;
    if (mode == ScaleMode::WithScreen && referenceSize.x > 0 && referenceSize.y > 0) {
        const Vec2 share = screen / referenceSize;
        // Weighs width and height by powers: 3840 by 1080 against 1920 by 1080 has the shares 2
        // and 1, so match 0 gives 2, match 1 gives 1 and 0.5 gives about 1.41.
        factor = std::pow(share.x, 1 - Clamp01(match)) * std::pow(share.y, Clamp01(match));
    }
    return IsFinite(factor) && factor > 0.001f ? factor : 1;
}

// ---- group, mask ----

void CanvasGroup::SetAlpha(float to) {
    if (alpha == to || !IsFinite(to)) return;
    alpha = to;
    InterfaceChanged();
}

void CanvasGroup::SetInteractable(bool to) {
    if (interactable == to) return;
    interactable = to;
    // Goes through OnFieldsChanged because GroupsChanged has to be called too, which opacity and
    // pointer blocking do without.
    OnFieldsChanged();
}

void CanvasGroup::SetBlocksPointer(bool to) {
    if (blocksPointer == to) return;
    blocksPointer = to;
    InterfaceChanged();
}

static RectTransform& BoxOf(const Component& component) { return *static_cast<RectTransform*>(component.transform); }

void CanvasGroup::OnEnable() {
    BoxOf(*this).group = this;
    OnFieldsChanged();
}

void CanvasGroup::OnDisable() {
    // Clears the entry just if it is still this group, so another one that has entered itself
    // since then stays.
    if (BoxOf(*this).group == this) BoxOf(*this).group = nullptr;
    OnFieldsChanged();
}

void CanvasGroup::OnFieldsChanged() {
    InterfaceChanged();
    GroupsChanged(*object);
}

void Mask::OnEnable() {
    BoxOf(*this).mask = this;
    InterfaceChanged();
}

void Mask::OnDisable() {
    if (BoxOf(*this).mask == this) BoxOf(*this).mask = nullptr;
    InterfaceChanged();
}

float Mask::Radius() const {
    const auto* image = Get<Image>();
    return image ? image->Radii().x : 0;
}

// ---- the walk ----

struct Surroundings {
    float opacity = 1;
    bool catches = true;
    Painter::Clip clip;
};

// Holds references to the arguments of VisitGraphics, so it must not outlive that call.
struct GraphicWalk {
    const Mat4& toPixels;
    const bool isOverlay;
    Painter& painter;
    const std::function<void(const GraphicVisit&)>& visit;
    const ClassInfo& rectInfo = ClassOf<RectTransform>();

    void Into(const SceneObject& object, const Surroundings& around) const;
    void Visit(const SceneObject& object, const RectTransform& rect, Surroundings around) const;
    void Below(const SceneObject& object, const Surroundings& around) const;
};

void GraphicWalk::Below(const SceneObject& object, const Surroundings& around) const {
    for (int i = 0; i < object.ChildCount(); ++i) {
        if (object.Child(i)->IsActive()) Into(*object.Child(i), around);
    }
}

void GraphicWalk::Into(const SceneObject& object, const Surroundings& around) const {
    // Compares the exact class once per object instead of casting dynamically. An object with
    // another transform is passed through, and its children are still visited.
    const auto* rect = &object.transform->Info() == &rectInfo ? static_cast<const RectTransform*>(object.transform) : nullptr;
    if (rect && (rect->graphic || rect->group || rect->mask)) {
        Visit(object, *rect, around);
    } else {
        Below(object, around);
    }
}

// `around` is a copy, so what a group or mask changes reaches the objects below but not the
// siblings.
void GraphicWalk::Visit(const SceneObject& object, const RectTransform& rect, Surroundings around) const {
    if (const CanvasGroup* group = rect.group) {
        // The reset has to come before the group's own values: under 0.5 an alpha of 0.5 gives
        // 0.25, but 0.5 if groups above are ignored. Masks above still hold.
        if (group->ignoresGroupsAbove) around.opacity = 1, around.catches = true;
        around.opacity *= Clamp01(group->alpha);
        around.catches &= group->blocksPointer;
    }
    // The painter needs this object's matrix before the graphic is visited and before Inside turns
    // the mask's rectangle into a clip.
    if (rect.graphic || rect.mask) painter.Begin(isOverlay ? rect.Matrix() : toPixels * rect.Matrix(), around.opacity, around.clip);
    // Visited before the clip changes, so a mask doesn't cut the graphic on its own object.
    if (rect.graphic) visit({*rect.graphic, around.opacity, around.clip, around.catches});
    if (rect.mask) {
        around.clip = painter.Inside(rect.LocalRect(), rect.mask->Radius());
        // Nothing below could be seen, so the whole branch is neither drawn nor hit.
        if (around.clip.area.Size().x <= 0 || around.clip.area.Size().y <= 0) return;
    }
    Below(object, around);
}

void VisitGraphics(const Canvas& canvas, Painter& painter, const std::function<void(const GraphicVisit&)>& visit) {
    Surroundings around;
    const bool isOverlay = canvas.IsOverlay();
    if (isOverlay) around.clip.area = {Vec2(0), InterfaceScreenSize()};
    GraphicWalk{canvas.ToPixels(), isOverlay, painter, visit}.Into(*canvas.object, around);
}
