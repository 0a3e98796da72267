#pragma once
#include "engine/math/shapes.h"
#include "engine/render/texture.h"

// A rectangle of a texture, for the interface and for flat things in the scene.
class Sprite : public Asset {
public:
    std::shared_ptr<Texture> texture;
    Rect rect;          // pixels of the texture, from its lower left; empty: all of it
    Vec4 border{0};     // left, bottom, right, top: pixels that keep their size when the rest is stretched
    float pixelsPerUnit = 100;
    Vec2 pivot{0.5f};   // share of the size

    Sprite() = default;
    explicit Sprite(std::shared_ptr<Texture> whole, Vec2 pivot = Vec2(0.5f)) : texture(std::move(whole)), pivot(pivot) {
        if (texture) name = texture->name;
    }

    Rect PixelRect() const {
        return rect.Size() == Vec2(0) && texture ? Rect{Vec2(0), Vec2(texture->Size())} : rect;
    }
    Vec2 Size() const { return PixelRect().Size(); }  // pixels
    Rect TextureRect() const {                        // shares of the texture
        const Vec2 all = texture ? glm::max(Vec2(texture->Size()), Vec2(1)) : Vec2(1);
        return {PixelRect().min / all, PixelRect().max / all};
    }
    bool HasBorder() const { return border != Vec4(0); }
};
