/*
 * Brings a canvas that stands in the scene into the renderer as a single flat item. AddTo repaints
 * when the interface, the glyph atlas or the pixel density has changed, and Paint compares the
 * result with the last one, so the mesh and its change count stay as they are if nothing looks
 * different. DrawSelf then draws the kept painter_, whose vertices are in canvas pixels.
 */
#include "engine/ui/canvas_panel.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/render/camera.h"
#include "engine/render/texture.h"
#include "engine/text/glyph_atlas.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface_changes.h"

static constexpr int kDrawOrder = 2000;  // among everything that is seen through

void CanvasPanel::ShowFor(Canvas& canvas, bool isInScene) {
    auto* panel = canvas.Get<CanvasPanel>();
    // Added on first need; later the panel is switched off and on but not removed.
    if (!panel && isInScene) panel = canvas.Add<CanvasPanel>();
    if (panel) panel->SetEnabled(isInScene);
}

Bounds CanvasPanel::OwnBounds() const {
    const Rect area = static_cast<RectTransform*>(transform)->LocalRect();
    return {Vec3(area.min, 0), Vec3(area.max, 0)};
}

Bounds CanvasPanel::WorldBounds() const {
    DrawItem item;
    item.SetBox(OwnBounds(), transform->Matrix());
    return item.Box();
}

static bool AreEqual(const Painter& a, const Painter& b) {
    const auto sameBatch = [](const PaintBatch& x, const PaintBatch& y) {
        return x.texture == y.texture && x.glyphPage == y.glyphPage && x.corners == y.corners;
    };
    // The sizes are compared first, so memcmp doesn't read beyond the shorter list.
    return a.corners == b.corners && a.vertices.size() == b.vertices.size() &&
           std::ranges::equal(a.batches, b.batches, sameBatch) &&
           !std::memcmp(a.vertices.data(), b.vertices.data(), a.vertices.size() * sizeof(InterfaceVertex));
}

// Whatever changed somewhere in the interface: most panels stay as they are, and so does the scene's picture.
void CanvasPanel::Paint(const Canvas& canvas) {
    // Both counts are taken before painting, so a change made while painting leads to another
    // paint next time.
    painted_ = InterfaceChangeCount();
    generation_ = GlyphAtlas::Shared().Generation();
    Painter painter;
    PaintCanvas(canvas, painter);
    if (AreEqual(painter, painter_)) return;
    painter_ = std::move(painter);
    mesh_.MarkChanged();
    ++changes_;
}

void CanvasPanel::AddTo(std::vector<DrawItem>& items) {
    const auto* canvas = Get<Canvas>();
    if (!canvas || !canvas->IsRunning()) return;
    // The pixels that one unit of the canvas covers. At a density of 100 a new value of 100.8
    // keeps the picture, while 102 paints it again.
    const float density = Length(TransformDirection(canvas->ToPixels(), transform->VectorToWorld(kRight)));
    const bool isNearer = std::abs(density - density_) > density_ * 0.01f;  // or farther, or it has another size
    if (isNearer || painted_ != InterfaceChangeCount() || generation_ != GlyphAtlas::Shared().Generation()) {
        density_ = density;
        Paint(*canvas);
    }
    if (painter_.corners.empty()) return;
    DrawItem item = NewItem(nullptr);
    item.self = this;
    // The clamp keeps panels between 1500 and 2500, whatever order the canvas has.
    item.order = kDrawOrder + std::clamp(canvas->order, -500, 500);
    item.blended = true;
    item.castsShadow = false;
    item.changes = changes_;
    // New content in a texture leaves the vertices equal, so its own count is added to make the
    // item differ.
    for (const PaintBatch& batch : painter_.batches) item.changes += batch.texture ? batch.texture->Changes() : 0;
    // The vertices are in pixels, so the inverse takes them back into the world.
    item.SetPlace(glm::inverse(canvas->ToPixels()));
    item.SetBox(OwnBounds(), transform->Matrix());
    items.push_back(item);
}

void CanvasPanel::DrawSelf(const DrawItem& item, Shader*, const Camera& camera) {
    // item.place holds the upper three rows, but glm builds matrices from columns, hence the added
    // fourth row and the transpose.
    const Mat4 place = glm::transpose(Mat4(item.place[0], item.place[1], item.place[2], Vec4(0, 0, 0, 1)));
    mesh_.Draw(painter_, camera.DrawnProjection() * camera.ViewMatrix() * place, {Blending::Premultiplied, Culling::None, true, false});
}
