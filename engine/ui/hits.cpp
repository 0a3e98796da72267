/*
 * Finds the graphics under a point of the screen, the uppermost first. HitInterface goes through
 * the running canvases from near to far, and HitCanvas adds the hits of each, unless the function
 * given to CoverCanvasesBy says that something in the scene hides that point. ScreenToLocal turns
 * a screen point into the coordinates of a single rectangle.
 */
#include <algorithm>

#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "engine/ui/graphic.h"

static CoversCanvas isCovered = nullptr;

void CoverCanvasesBy(CoversCanvas covers) { isCovered = covers; }

static bool IsHidden(const Canvas& canvas, Vec2 screenPoint, Vec2 pixel) {
    const Camera* camera = isCovered && canvas.mode == CanvasMode::World ? canvas.SeenBy() : nullptr;
    if (!camera) return false;
    const Ray ray = camera->ScreenRay(screenPoint);
    // The last argument is how far along the ray the canvas is hit: the pixel is taken back into
    // the world and measured from the ray's origin.
    return isCovered(canvas, ray, Dot(TransformPoint(glm::inverse(canvas.ToPixels()), Vec3(pixel, 0)) - ray.origin, ray.direction));
}

static void HitCanvas(Canvas& canvas, Vec2 screenPoint, std::vector<InterfaceHit>& hits) {
    const auto point = canvas.PixelAt(screenPoint);
    if (!point) return;
    Painter painter;
    std::vector<InterfaceHit> found;
    VisitGraphics(canvas, painter, [&](const GraphicVisit& visit) {
        if (!visit.canCatch || !visit.clip.area.Contains(*point)) return;
        // The painter stands at the graphic being visited, so the point has to be converted during
        // the visit.
        const auto local = painter.ToLocal(*point);
        if (local && visit.graphic.IsHit(*local)) found.push_back({visit.graphic.object, &canvas});
    });
    if (found.empty() || IsHidden(canvas, screenPoint, *point)) return;
    // They were found in the order of drawing, and what is drawn last lies on top.
    hits.insert(hits.end(), found.rbegin(), found.rend());
}

static float DepthOf(const Canvas& canvas) {
    // Below the 0 at which the depths of the others end. A canvas that no camera sees goes last.
    if (canvas.IsOverlay()) return -1;
    const Camera* camera = canvas.SeenBy();
    return camera ? std::max(0.0f, camera->WorldToScreen(canvas.transform->Position()).z) : INFINITY;
}

// The overlay lies above everything; what stands in the scene covers what is farther away.
static std::vector<Canvas*> UppermostFirst() {
    std::vector<std::pair<float, Canvas*>> canvases;
    // Backwards, because the stable sort keeps this order among equals: of two overlays the later
    // one comes first.
    for (size_t i = RunningCanvases().size(); i-- > 0;) canvases.emplace_back(DepthOf(*RunningCanvases()[i]), RunningCanvases()[i]);
    std::ranges::stable_sort(canvases, {}, &std::pair<float, Canvas*>::first);
    std::vector<Canvas*> sorted;
    for (const auto& [depth, canvas] : canvases) sorted.push_back(canvas);
    return sorted;
}

std::vector<InterfaceHit> HitInterface(Vec2 screenPoint, const Canvas* only) {
    std::vector<InterfaceHit> hits;
    for (Canvas* canvas : UppermostFirst()) {
        if (!only || canvas == only) HitCanvas(*canvas, screenPoint, hits);
    }
    return hits;
}

std::optional<Vec2> ScreenToLocal(const RectTransform& rect, Vec2 screenPoint) {
    const Canvas* canvas = nullptr;
    for (SceneObject* object = rect.object; object; object = object->Parent()) {
        // No stop at the first one: the outermost canvas counts.
        if (const auto* found = object->Get<Canvas>()) canvas = found;
    }
    const auto pixel = canvas ? canvas->PixelAt(screenPoint) : screenPoint;
    const Mat4& matrix = rect.Matrix();
    // Something scaled to nothing has no inverse, so no point in it can be told.
    if (!pixel || glm::determinant(matrix) == 0) return {};
    if (!canvas || canvas->IsOverlay()) return Vec2(rect.ToLocal(Vec3(*pixel, matrix[3].z)));
    return Vec2(rect.ToLocal(TransformPoint(glm::inverse(canvas->ToPixels()), Vec3(*pixel, 0))));
}
