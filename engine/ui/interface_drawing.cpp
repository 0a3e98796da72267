// Draws all overlay canvases above the cameras' picture. Triangles are made anew only when something has changed.
#include "engine/core/world.h"
#include "engine/render/frame_drawing.h"
#include "engine/render/texture.h"
#include "engine/text/glyph_atlas.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface_changes.h"
#include "engine/ui/interface_mesh.h"

static void TrimGlyphs() { GlyphAtlas::Shared().Trim(); }
static const FrameTask trim(FrameStep::Drawing, &TrimGlyphs, -1);

class InterfaceDrawer : public OverlayDrawer {
public:
    // The stamp covers the change count, the atlas generation and the textures of the batches
    // painted last, so a picture whose pixels change is noticed although the triangles stay the
    // same.
    void Describe(DrawingStamp& stamp) override {
        stamp.Add(InterfaceChangeCount());
        stamp.Add(GlyphAtlas::Shared().Generation());
        for (const PaintBatch& batch : painter_.batches) {
            if (batch.texture) stamp.Add(batch.texture->Changes());
        }
    }

    void Draw(Int2 targetSize) override {
        if (painted_ != InterfaceChangeCount() || generation_ != GlyphAtlas::Shared().Generation()) Paint();
        // Maps pixels to the range from -1 to 1. With a width of 1920, half is 960: x = 0 gives
        // -1, 960 gives 0 and 1920 gives 1.
        const Vec2 half = Vec2(targetSize) * 0.5f;
        Mat4 toScreen(1);
        toScreen[0][0] = 1 / half.x;
        toScreen[1][1] = 1 / half.y;
        toScreen[3] = {-1, -1, 0, 1};
        mesh_.Draw(painter_, toScreen, {Blending::Premultiplied, Culling::None, false, false});
    }

private:
    void Paint() {
        // Both numbers are read before painting. If painting itself changes one of them, they no
        // longer match and the next Draw paints again.
        painted_ = InterfaceChangeCount();
        generation_ = GlyphAtlas::Shared().Generation();
        painter_.Clear();
        for (const Canvas* canvas : RunningCanvases()) {
            if (canvas->IsOverlay()) PaintCanvas(*canvas, painter_);
        }
        mesh_.MarkChanged();
    }

    Painter painter_;
    InterfaceMesh mesh_;
    // The change count starts at 1, so the first Draw paints.
    unsigned painted_ = 0;
    int generation_ = -1;
};

static InterfaceDrawer drawer;
