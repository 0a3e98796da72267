#pragma once
#include "engine/render/gpu.h"
#include "engine/ui/painter.h"

class Canvas;

void PaintCanvas(const Canvas& canvas, Painter& painter);

// What a painter has made, on the graphics device.
class InterfaceMesh {
public:
    void Draw(const Painter& painter, const Mat4& toScreen, const DrawState& state);
    void MarkChanged() { isCurrent_ = false; }

private:
    GpuMesh mesh_{{{0, 2}, {1, 2}, {2, 4, true}, {3, 4, true}, {4, 4}, {5, 4}, {6, 4}, {7, 4}}};
    bool isCurrent_ = false;
};
