#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/painter.h"

// Triangles that code makes, in the graphic's own coordinates.
struct CustomMesh {
    std::vector<CustomVertex> vertices;
    std::vector<int> corners;  // three for each triangle
    float pixel = 1;           // how long one is: as wide as a smooth edge has to be

    void AddTriangle(Vec2 a, Vec2 b, Vec2 c, Color color);
    void AddRibbon(std::span<const Vec2> points, float width, Color color);  // along a line, with smooth edges
    void AddDisc(Vec2 center, float radius, Color color);
};

// Draws what a class of its own describes. It is asked again only after MarkDirty() and when its place has changed.
class CustomGraphic : public Graphic {
public:
    void MarkDirty();

    void Paint(Painter& painter) override;
    void OnFieldsChanged() override;

protected:
    virtual void Build(CustomMesh& mesh) = 0;

private:
    CustomMesh mesh_;
    Rect builtFor_;
    Color builtIn_;
    bool isDirty_ = true;
};
