#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/shapes.h"

class Texture;
struct TextPicture;

// A rectangle with round corners, drawn by formula, so it is sharp at any scale.
struct ShapeLook {
    Vec4 radii{0};            // top left, top right, bottom right, bottom left; too large ones make it round
    Color fill{1, 1, 1, 1};
    std::optional<Color> fillEnd;  // a gradient downwards, or to the right
    bool gradientToRight = false;
    float outline = 0;        // width, inside the edge
    Color outlineColor{0, 0, 0, 1};
    float softness = 0;       // for shadows: how far the edge is blurred to each side
};

struct InterfaceVertex {
    Vec2 position, picture;
    std::array<uint8_t, 4> color, outlineColor;
    Vec4 shape;   // place in the rectangle, counted from its middle, and half its size
    Vec4 radii;
    Vec4 kind;    // PaintKind, outline, softness, clip radius
    Vec4 clip;    // middle and half the size of a mask with round corners
};

struct PaintBatch {
    std::shared_ptr<Texture> texture;  // none: shapes only
    int glyphPage = -1;
    size_t firstCorner = 0, corners = 0;
};

struct CustomVertex {
    Vec2 position;
    Color color;
    Vec2 picture{0};
};

// Takes what graphics draw, in their own coordinates, and makes triangles in the canvas's: cut by the masks above, and
// in as few batches as the order allows.
class Painter {
public:
    struct Clip {
        Rect area{Vec2(-1e9f), Vec2(1e9f)};
        Rect round{Vec2(0), Vec2(0)};  // the innermost mask with round corners
        float radius = 0;
    };

    // From now on: the graphic's matrix into the canvas, its opacity and its masks.
    void Begin(const Mat4& toCanvas, float opacity, const Clip& clip);
    bool Sees(const Rect& local, float margin = 0) const;  // false: it lies outside the masks
    std::optional<Vec2> ToLocal(Vec2 inCanvas) const;  // none where the graphic has no extent
    Rect SeenArea() const;  // what the masks leave, in the graphic's own coordinates
    float Scale() const { return scale_; }
    Clip Inside(const Rect& local, float radius) const;  // the clip for what a mask holds

    void Shape(const Rect& area, const ShapeLook& look);
    void Picture(const std::shared_ptr<Texture>& texture, const Rect& area, const Rect& part, Color color,
                 const ShapeLook* shape = nullptr);
    // The part of a rectangle that a polygon covers: for pictures and shapes that fill step by step.
    void Part(const std::shared_ptr<Texture>& texture, const Rect& area, const Rect& part, const ShapeLook& look,
              std::span<const Vec2> polygon);
    void Text(const TextPicture& text, Vec2 upperLeft, Color tint);
    void Triangles(std::span<const CustomVertex> vertices, std::span<const int> corners,
                   const std::shared_ptr<Texture>& texture);

    std::vector<InterfaceVertex> vertices;
    std::vector<uint32_t> corners;
    std::vector<PaintBatch> batches;
    void Clear();

private:
    void UseBatch(const std::shared_ptr<Texture>& texture, int glyphPage);
    void Polygon(std::vector<InterfaceVertex>& polygon);
    InterfaceVertex Vertex(Vec2 inCanvas, Color color) const;
    Vec2 ToCanvas(Vec2 local) const { return {a_.x * local.x + a_.z * local.y + at_.x, a_.y * local.x + a_.w * local.y + at_.y}; }
    void Letter(int page, bool colored, const Rect& area, const Rect& part, Color color, Vec2 about);
    Color Faded(Color color) const { return color.WithAlpha(color.a * opacity_); }

    Vec4 a_{1, 0, 0, 1};  // two by two, column by column
    Vec2 at_{0};
    float scale_ = 1, opacity_ = 1;
    bool isUpright_ = true;
    Clip clip_;
};
