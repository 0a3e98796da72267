#pragma once
#include <optional>

#include "engine/render/sprite.h"
#include "engine/ui/graphic.h"

enum class FillMethod { None, Horizontal, Vertical, Radial };
ENUM_NAMES(FillMethod, None, Horizontal, Vertical, Radial)

// A sprite, or a drawn shape where it has none: a rectangle with round corners, an outline, a gradient and a soft shadow.
// All lengths are units of the canvas; a radius that is too large makes the ends round.
class Image : public Graphic {
public:
    Image() { catchesPointer = true; }

    const std::shared_ptr<Sprite>& GetSprite() const { return sprite_; }
    void SetSprite(std::shared_ptr<Sprite> sprite);

    bool preserveAspect = false;
    bool covers = false;  // all of the area; what doesn't fit of the picture is cut off
    Vec4 radius{0};  // top left, top right, bottom right, bottom left
    float outline = 0;
    Color outlineColor{0, 0, 0, 1};
    Color gradient{0, 0, 0, 0};  // the colour at the lower end; fully clear: none
    bool gradientToRight = false;
    Vec4 shadow{0};              // right, up, blur, growth
    Color shadowColor{0, 0, 0, 0.1f};

    FillMethod fillMethod = FillMethod::None;
    float fillAmount = 1;       // 0 to 1, from the left, the bottom or the top clockwise
    bool fillFromEnd = false;

    void SetFillAmount(float amount);
    void SetOutline(float width, Color color);
    void SetShadow(float blur, Color color);
    void SetRing(std::optional<Color> color);  // the mark of the keyboard focus, around the shape
    Vec4 Radii() const { return radius; }

    void Paint(Painter& painter) override;
    float PaintMargin() const override;
    float Wish(SizeKind kind, int axis) override;

private:
    void PaintSliced(Painter& painter, const Sprite& sprite, const struct Rect& area);
    Rect PictureArea() const;

    std::shared_ptr<Sprite> sprite_;
    std::optional<Color> ring_;
};

// A texture as it is, or a part of it; also what a camera or a video draws.
class RawImage : public Graphic {
public:
    RawImage() { catchesPointer = true; }

    Rect uvRect{{0, 0}, {1, 1}};  // share of the texture that is shown; beyond it the texture repeats, if it may
    Vec4 radius{0};

    const std::shared_ptr<Texture>& GetTexture() const { return texture_; }
    void SetTexture(std::shared_ptr<Texture> texture);
    void SetUvRect(Rect rect);

    void Paint(Painter& painter) override;
    float Wish(SizeKind kind, int axis) override;

private:
    std::shared_ptr<Texture> texture_;
};
