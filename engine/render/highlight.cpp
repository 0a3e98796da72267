/*
 * Outlines marked objects by drawing their silhouette into the stencil alone, then in colour with
 * small shifts around it. Each pixel that gets coloured is marked as well, so overlapping shifts
 * don't paint it twice. It draws into the current target, which needs a stencil buffer.
 */
#include "engine/render/highlight.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

#include "engine/render/camera.h"

// The silhouette is drawn several times, shifted all around; the stencil keeps its inside and what is done free.
void DrawHighlights(ItemDrawing& drawing, std::span<const uint32_t> seen, Vec2 pictureSize) {
    std::vector<uint32_t> marked;
    for (uint32_t index : seen) {
        const DrawItem& item = drawing.list.items[index];
        if (item.layer == kHighlightLayer && item.material) marked.push_back(index);
    }
    // Glows and veils around something solid don't belong to its outline.
    const auto isVeil = [&](uint32_t index) { return drawing.list.items[index].material->IsBlended(); };
    // Where all marked items are blended they are kept, else such an object would get no outline.
    if (!std::ranges::all_of(marked, isVeil)) std::erase_if(marked, isVeil);
    static auto& shader = *new std::shared_ptr<Shader>(Shader::Find("Effects/Highlight"));
    if (marked.empty() || !shader) return;

    static constexpr int kDirections = 12;
    const float width = std::max(pictureSize.y * 0.0035f, 2.f);
    SetDrawState({.culling = Culling::None, .depthTest = false, .depthWrite = false});
    glEnable(GL_STENCIL_TEST);
    glClear(GL_STENCIL_BUFFER_BIT);
    glStencilFunc(GL_NOTEQUAL, 1, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    const auto drawShifted = [&](Vec2 shift) {
        drawing.DrawPlain(marked, *shader, [&] { shader->Set(shader->Slot("screenShift"), shift); });
    };
    drawShifted(Vec2(0));
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    for (int i = 0; i < kDirections; ++i) {
        const float angle = 2 * kPi * float(i) / kDirections;
        // Clip space is 2 wide, hence the factor: at height 1000 the line is 3.5 pixels, a shift
        // of 0.007.
        drawShifted(Vec2(std::cos(angle), std::sin(angle)) * 2.f * width / pictureSize);
    }
    glDisable(GL_STENCIL_TEST);
}
