#include <algorithm>

#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "engine/ui/graphic.h"

// World canvases are seen by the main camera; see ScreenToPlane.
static std::optional<Vec2> PointOn(const Canvas& canvas, Vec2 screenPoint) {
    if (canvas.mode == CanvasMode::Overlay) return screenPoint;
    return {};
}

static bool IsInside(const Painter::Clip& clip, Vec2 point) { return clip.area.Contains(point); }

static void HitCanvas(Canvas& canvas, Vec2 screenPoint, std::vector<InterfaceHit>& hits) {
    const auto point = PointOn(canvas, screenPoint);
    if (!point) return;
    Painter painter;
    std::vector<InterfaceHit> found;
    VisitGraphics(canvas, painter, [&](const GraphicVisit& visit) {
        if (!visit.catchesPointer || !IsInside(visit.clip, *point)) return;
        const auto local = ScreenToLocal(visit.graphic.Box(), screenPoint);
        if (!local) return;
        Rect area = visit.graphic.Box().LocalRect();
        area = {area.min - visit.graphic.catchMargin, area.max + visit.graphic.catchMargin};
        if (area.Size().x > 0 && area.Size().y > 0 && area.Contains(*local)) found.push_back({visit.graphic.object, &canvas});
    });
    hits.insert(hits.end(), found.rbegin(), found.rend());
}

std::vector<InterfaceHit> HitInterface(Vec2 screenPoint, const Canvas* only) {
    std::vector<InterfaceHit> hits;
    const std::vector<Canvas*> canvases = RunningCanvases();
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        if (!only || *canvas == only) HitCanvas(**canvas, screenPoint, hits);
    }
    return hits;
}

std::optional<Vec2> ScreenToLocal(const RectTransform& rect, Vec2 screenPoint) {
    const Canvas* canvas = nullptr;
    for (SceneObject* object = rect.object; object; object = object->Parent()) {
        if (const auto* found = object->Get<Canvas>()) canvas = found;
    }
    if (canvas && canvas->mode != CanvasMode::Overlay) return {};
    const Mat4& matrix = rect.Matrix();
    if (glm::determinant(matrix) == 0) return {};
    return Vec2(rect.ToLocal(Vec3(screenPoint, matrix[3].z)));
}
