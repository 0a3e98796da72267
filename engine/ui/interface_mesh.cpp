/*
 * Turns canvases into triangles and brings them to the graphics device. PaintCanvas lets the
 * visible graphics write into a painter, and InterfaceMesh::Draw uploads the result and draws it
 * batch by batch. Glyph pages become textures at the moment a batch needs them.
 */
#include "engine/ui/interface_mesh.h"

#include <algorithm>

#include "engine/render/shader.h"
#include "engine/render/texture.h"
#include "engine/text/glyph_atlas.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

void PaintCanvas(const Canvas& canvas, Painter& painter) {
    VisitGraphics(canvas, painter, [&](const GraphicVisit& visit) {
        // Graphics without opacity or outside the visible area, margin included, add no triangles.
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
    // A new texture holds nothing of the page yet, so the whole page is marked as changed and goes
    // up below.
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
        // With a page 512 wide, one channel and changes from (10, 3), row 2 of the part starts at
        // (3 + 2) * 512 + 10 = 2570.
        const uint8_t* from = &page.pixels[(size_t(page.changedMin.y + y) * page.size + page.changedMin.x) * page.Channels()];
        uint8_t* to = part.At(0, y);
        if (page.colored) {
            std::copy_n(from, size.x * 4, to);
            continue;
        }
        // Pages without colour hold one byte for each pixel. It becomes the alpha of a white
        // pixel.
        for (int x = 0; x < size.x; ++x) {
            std::fill_n(to + x * 4, 3, uint8_t(255));
            to[x * 4 + 3] = from[x];
        }
    }
    texture->SetPixels(part, page.changedMin);
    page.MarkUploaded();
    return texture;
}

void InterfaceMesh::Draw(const Painter& painter, const Mat4& toScreen, const DrawState& state) {
    static const auto shader = Shader::Find("UI/Interface");
    if (!shader || painter.corners.empty()) return;
    SetDrawState(state);
    shader->Use();
    shader->Set(shader->Slot("toScreen"), toScreen);
    shader->Set(shader->Slot("pictures"), 0);
    // Uploaded once and then reused until MarkChanged, so whoever refills the painter must call
    // that.
    if (!isCurrent_ || mesh_.IsEmpty()) {
        mesh_.SetVertices(std::span<const InterfaceVertex>(painter.vertices));
        mesh_.SetTriangles(painter.corners);
        isCurrent_ = true;
    }
    for (const PaintBatch& batch : painter.batches) {
        // A glyph page goes before the batch's own texture. Without either, plain white is used.
        const auto& texture = batch.glyphPage >= 0 ? PageTexture(batch.glyphPage) : batch.texture;
        (texture ? texture : Texture::Plain("white"))->Use(0);
        mesh_.Draw(batch.firstCorner, batch.corners);
    }
}
