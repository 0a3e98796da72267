#pragma once
#include "engine/render/renderer.h"
#include "engine/ui/interface_mesh.h"

class Canvas;

// Shows a canvas that stands in the scene to the cameras. The canvas adds it by itself.
class CanvasPanel : public Renderer, public SelfDrawing {
public:
    static void ShowFor(Canvas& canvas, bool isInScene);

    Bounds WorldBounds() const override;
    void AddTo(std::vector<DrawItem>& items) override;
    void DrawSelf(const DrawItem& item, Shader* shader, const Camera& camera) override;

private:
    Bounds OwnBounds() const;
    void Paint(const Canvas& canvas);

    Painter painter_;
    InterfaceMesh mesh_;
    unsigned painted_ = 0, changes_ = 0;
    int generation_ = -1;
    float density_ = 0;  // pixels for a unit, when it was painted
};
