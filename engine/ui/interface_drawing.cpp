// Draws all canvases above the cameras' picture. Triangles are made anew only when something has changed.
#include <algorithm>

#include "engine/render/frame_drawing.h"
#include "engine/render/gpu.h"
#include "engine/render/shader.h"
#include "engine/render/texture.h"
#include "engine/text/glyph_atlas.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/interface_changes.h"

static void PaintCanvas(const Canvas& canvas, Painter& painter) {
    VisitGraphics(canvas, painter, [&](const GraphicVisit& visit) {
        if (visit.opacity <= 0) return;
        Graphic& graphic = visit.graphic;
        const Rect area = graphic.Box().LocalRect();
        if (painter.Sees(area, graphic.PaintMargin())) graphic.Paint(painter);
    });
}

// The atlas's pages as textures; only what changed goes up.
static const std::shared_ptr<Texture>& PageTexture(int index) {
    static std::vector<std::shared_ptr<Texture>> textures;
    if (index >= int(textures.size())) textures.resize(index + 1);
    std::shared_ptr<Texture>& texture = textures[index];
    AtlasPage& page = GlyphAtlas::Shared().Pages()[index];
    if (!texture || texture->Size().x != page.size) {
        texture = std::make_shared<Texture>(Picture(page.size, page.size));
        texture->SetMipMaps(false);
        page.changedMin = Int2(0);
        page.changedMax = Int2(page.size);
    }
    if (!page.HasChanged()) return texture;
    const Int2 size = page.changedMax - page.changedMin;
    Picture part(size.x, size.y);
    for (int y = 0; y < size.y; ++y) {
        const uint8_t* from = &page.pixels[(size_t(page.changedMin.y + y) * page.size + page.changedMin.x) * page.Channels()];
        uint8_t* to = part.At(0, y);
        if (page.colored) {
            std::copy_n(from, size.x * 4, to);
            continue;
        }
        for (int x = 0; x < size.x; ++x) {
            std::fill_n(to + x * 4, 3, uint8_t(255));
            to[x * 4 + 3] = from[x];
        }
    }
    texture->SetPixels(part, page.changedMin);
    page.MarkUploaded();
    return texture;
}

class InterfaceDrawer : public OverlayDrawer {
public:
    void Describe(DrawingStamp& stamp) override {
        GlyphAtlas::Shared().Trim();
        stamp.Add(InterfaceChangeCount());
        stamp.Add(GlyphAtlas::Shared().Generation());
        for (const PaintBatch& batch : painter_.batches) {
            if (batch.texture) stamp.Add(batch.texture->Changes());
        }
    }

    void Draw(Int2 targetSize) override {
        if (painted_ != InterfaceChangeCount() || generation_ != GlyphAtlas::Shared().Generation()) Paint();
        if (painter_.corners.empty()) return;
        static const auto shader = Shader::Find("UI/Interface");
        if (!shader) return;
        SetDrawState({Blending::Premultiplied, Culling::None, false, false});
        shader->Use();
        const Vec2 half = Vec2(targetSize) * 0.5f;
        Mat4 toScreen(1);
        toScreen[0][0] = 1 / half.x;
        toScreen[1][1] = 1 / half.y;
        toScreen[3] = {-1, -1, 0, 1};
        shader->Set(shader->Slot("toScreen"), toScreen);
        shader->Set(shader->Slot("pictures"), 0);
        if (mesh_.IsEmpty()) Upload();
        for (const PaintBatch& batch : painter_.batches) {
            const auto& texture = batch.glyphPage >= 0 ? PageTexture(batch.glyphPage) : batch.texture;
            (texture ? texture : Texture::Plain("white"))->Use(0);
            mesh_.Draw(batch.firstCorner, batch.corners);
        }
    }

private:
    void Paint() {
        painted_ = InterfaceChangeCount();
        generation_ = GlyphAtlas::Shared().Generation();
        painter_.Clear();
        for (const Canvas* canvas : RunningCanvases()) {
            if (canvas->mode == CanvasMode::Overlay) PaintCanvas(*canvas, painter_);
        }
        Upload();
    }

    void Upload() {
        mesh_.SetVertices(std::span<const InterfaceVertex>(painter_.vertices));
        mesh_.SetTriangles(painter_.corners);
    }

    Painter painter_;
    GpuMesh mesh_{{{0, 2}, {1, 2}, {2, 4, true}, {3, 4, true}, {4, 4}, {5, 4}, {6, 4}, {7, 4}}};
    unsigned painted_ = 0;
    int generation_ = -1;
};

static InterfaceDrawer drawer;
