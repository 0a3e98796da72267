/*
 * Draws pictures and plain shapes into the rectangle of their object. Image::Paint puts the shadow
 * down first, then the ring, and then the picture in one of four ways: partly filled, in nine
 * parts, whole, or as a shape while no texture is loaded. Setters do nothing when the value stays
 * the same; otherwise they mark the layout if the wished size may change and only the look if not.
 * PaintMargin has to cover all that Paint draws outside the rectangle.
 */
#include "engine/ui/image.h"

#include <array>
#include <cmath>

#include "engine/ui/painter.h"

REGISTER_COMPONENT(Image, BASE(Graphic), PROPERTY(sprite, GetSprite, SetSprite), FIELD(preserveAspect), FIELD(covers),
                   FIELD(radius),
                   FIELD(outline), FIELD(outlineColor), FIELD(gradient), FIELD(gradientToRight), FIELD(shadow),
                   FIELD(shadowColor), FIELD(fillMethod), FIELD(fillAmount), FIELD(fillFromEnd), METHOD(SetSprite),
                   METHOD(SetFillAmount), OPEN_TO_CONTENT);
REGISTER_COMPONENT(RawImage, BASE(Graphic), PROPERTY(texture, GetTexture, SetTexture), FIELD(uvRect), FIELD(radius),
                   METHOD(SetTexture), OPEN_TO_CONTENT);

static constexpr float kRingWidth = 3, kRingGap = 3;

void Image::SetSprite(std::shared_ptr<Sprite> sprite) {
    if (sprite == sprite_) return;
    sprite_ = std::move(sprite);
    MarkLayout();
}

void Image::SetFillAmount(float amount) {
    // Clamped before it is compared, so that 1.2 on a full image is no change.
    amount = Clamp01(amount);
    if (amount == fillAmount) return;
    fillAmount = amount;
    MarkChanged();
}

void Image::SetOutline(float width, Color color) {
    if (outline == width && outlineColor == color) return;
    outline = width;
    outlineColor = color;
    MarkChanged();
}

void Image::SetShadow(float blur, Color color) {
    if (shadow.z == blur && shadowColor == color) return;
    shadow.z = blur;
    shadowColor = color;
    MarkChanged();
}

void Image::SetRing(std::optional<Color> color) {
    if (ring_ == color) return;
    ring_ = color;
    MarkChanged();
}

float Image::PaintMargin() const {
    // Blur, growth and the larger offset add up: a shadow of (2, -4, 10, 1) reaches 10 + 1 + 4 =
    // 15 beyond the edge.
    const float around = shadow.z + shadow.w + std::max(std::abs(shadow.x), std::abs(shadow.y));
    return std::max(around, ring_ ? kRingWidth + kRingGap : 0.0f);
}

float Image::Wish(SizeKind kind, int axis) {
    // -1 stands for no wish, as when there is no sprite.
    return sprite_ && kind == SizeKind::Preferred ? sprite_->Size()[axis] : -1;
}

static Rect Grown(const Rect& area, float by) { return {area.min - by, area.max + by}; }

// A rounded corner grows with the area, so a radius of 8 becomes 14 when grown by 6. The step
// gives 0 for a sharp corner, which stays sharp instead of getting a radius of 6.
static Vec4 GrownRadii(Vec4 radii, float by) { return glm::max(radii + by, Vec4(0)) * glm::step(Vec4(0.001f), radii); }

Rect Image::PictureArea() const {
    Rect area = Box().LocalRect();
    const Vec2 size = area.Size(), picture = sprite_ ? sprite_->Size() : Vec2(0);
    if (!preserveAspect || picture.x <= 0 || picture.y <= 0) return area;
    // The tighter side decides: a picture of 200 x 100 in an area of 100 x 100 is scaled by 0.5 to
    // 100 x 50 and stands in the middle.
    const Vec2 fitting = picture * std::min(size.x / picture.x, size.y / picture.y);
    return Rect::FromSize(area.Center() - fitting * 0.5f, fitting);
}

// The middle of a picture, in the proportions of an area.
static Rect MiddlePart(const Rect& picture, Vec2 pixels, Vec2 area) {
    if (pixels.x <= 0 || pixels.y <= 0 || area.x <= 0 || area.y <= 0) return picture;
    // The larger ratio becomes 1 and the other side is cut. For 200 x 100 pixels in a square of
    // 100, the ratios 0.5 and 1 leave the middle half of the width at full height.
    const Vec2 share = area / pixels / std::max(area.x / pixels.x, area.y / pixels.y);
    return Rect::FromSize(picture.Center() - picture.Size() * share * 0.5f, picture.Size() * share);
}

// The corners of the part of a rectangle that is filled.
static std::vector<Vec2> FilledPart(const Rect& area, FillMethod method, float amount, bool fromEnd) {
    const Vec2 size = area.Size();
    if (method != FillMethod::Radial) {
        const int axis = method == FillMethod::Horizontal ? 0 : 1;
        Rect part = area;
        if (fromEnd) {
            part.min[axis] = area.max[axis] - size[axis] * amount;
        } else {
            part.max[axis] = area.min[axis] + size[axis] * amount;
        }
        return {part.min, Vec2(part.min.x, part.max.y), part.max, Vec2(part.max.x, part.min.y)};
    }
    // Around the edge: points every eighth of a turn, and where the fill ends.
    std::vector<Vec2> points{area.Center()};
    // An amount of 0.3 gives points at 0, 0.125, 0.25 and 0.3 of a turn, after the center. Steps
    // of an eighth are needed because every second one is a corner, which would be cut off
    // otherwise.
    for (int i = 0; i <= 8; ++i) {
        const float share = std::min(float(i) / 8, amount);
        const float angle = share * 2 * kPi * (fromEnd ? -1.0f : 1.0f);
        // Sine first, so the fill begins at the top and goes to the right, or to the left with
        // fromEnd.
        const Vec2 direction(std::sin(angle), std::cos(angle));
        // Dividing by the longer side moves the point from a circle out to a square: an eighth of
        // a turn becomes (1, 1), the corner. The size then stretches the square to the area.
        const float reach = std::max(std::abs(direction.x), std::abs(direction.y));
        points.push_back(area.Center() + direction / reach * size * 0.5f);
        if (share >= amount) break;
    }
    return points;
}

void Image::Paint(Painter& painter) {
    const Rect area = PictureArea();
    const Color color = GetColor();
    if (shadow.z > 0 && shadowColor.a > 0) {
        const Rect below{area.min + Vec2(shadow) - shadow.w, area.max + Vec2(shadow) + shadow.w};
        painter.Shape(below, {.radii = glm::max(radius, Vec4(shadow.z * 0.5f)), .fill = shadowColor, .softness = shadow.z});
    }
    if (ring_) {
        const float by = kRingGap + kRingWidth;
        painter.Shape(Grown(area, by), {.radii = GrownRadii(radius, by), .fill = {0, 0, 0, 0}, .outline = kRingWidth,
                                        .outlineColor = *ring_});
    }
    // Only after shadow and ring, which are seen even when the image itself is transparent.
    if (color.a <= 0 && outline <= 0) return;

    ShapeLook look{.radii = radius, .fill = color, .gradientToRight = gradientToRight, .outline = outline,
                   .outlineColor = outlineColor};
    if (gradient.a > 0) look.fillEnd = gradient;
    const auto texture = sprite_ && sprite_->IsLoaded() ? sprite_->texture : nullptr;
    Rect part = texture ? sprite_->TextureRect() : Rect{};
    // With preserveAspect as well, the area already has the proportions of the picture and nothing
    // is cut.
    if (texture && covers) part = MiddlePart(part, sprite_->Size(), area.Size());
    // Comes before the question about borders, so a sprite with a border is not cut into nine
    // parts while a fill method is set.
    if (fillMethod != FillMethod::None) {
        if (fillAmount <= 0) return;
        const bool isAll = fillAmount >= 1;
        // A full radial fill needs no fan of points: the horizontal one gives the four corners of
        // the area.
        painter.Part(texture, area, part, look, FilledPart(area, isAll ? FillMethod::Horizontal : fillMethod, fillAmount, fillFromEnd));
    } else if (texture && sprite_->HasBorder()) {
        PaintSliced(painter, *sprite_, area);
    } else if (texture) {
        painter.Picture(texture, area, part, color, &look);
    } else {
        painter.Shape(area, look);
    }
}

// Nine parts: corners keep their size, edges grow along one side.
void Image::PaintSliced(Painter& painter, const Sprite& sprite, const struct Rect& area) {
    // By axis, low sides first: left, bottom, right, top.
    const Vec4 border = sprite.border;
    const Rect pixels = sprite.PixelRect();
    const Vec2 all = glm::max(Vec2(sprite.texture->Size()), Vec2(1));
    std::array<Vec2, 4> places{}, pictures{};
    for (int axis : {0, 1}) {
        const float low = border[axis], high = border[axis + 2];
        // When both borders don't fit, they shrink together: 20 and 20 in a width of 30 become 15
        // each. The middle part is then empty and is left out below. The 0.001 avoids a division
        // by zero without borders.
        const float shrink = std::min(1.0f, area.Size()[axis] / std::max(low + high, 0.001f));
        places[0][axis] = area.min[axis];
        places[1][axis] = area.min[axis] + low * shrink;
        places[2][axis] = area.max[axis] - high * shrink;
        places[3][axis] = area.max[axis];
        // The same four lines in the texture, as shares of its size. They keep the full border
        // even when the places shrink, so corners get smaller but lose nothing.
        pictures[0][axis] = pixels.min[axis] / all[axis];
        pictures[1][axis] = (pixels.min[axis] + low) / all[axis];
        pictures[2][axis] = (pixels.max[axis] - high) / all[axis];
        pictures[3][axis] = pixels.max[axis] / all[axis];
    }
    for (int x = 0; x < 3; ++x) {
        for (int y = 0; y < 3; ++y) {
            const Rect place{{places[x].x, places[y].y}, {places[x + 1].x, places[y + 1].y}};
            const Rect picture{{pictures[x].x, pictures[y].y}, {pictures[x + 1].x, pictures[y + 1].y}};
            if (place.Size().x > 0 && place.Size().y > 0) painter.Picture(sprite.texture, place, picture, GetColor());
        }
    }
}

// ---- raw image ----

void RawImage::SetTexture(std::shared_ptr<Texture> texture) {
    if (texture == texture_) return;
    texture_ = std::move(texture);
    MarkLayout();
}

void RawImage::SetUvRect(Rect rect) {
    // An infinite or undefined number would spoil the picture's coordinates, so the old rectangle
    // stays.
    if (rect == uvRect || !IsFinite(rect.min) || !IsFinite(rect.max)) return;
    uvRect = rect;
    MarkChanged();
}

float RawImage::Wish(SizeKind kind, int axis) {
    return texture_ && kind == SizeKind::Preferred ? float(texture_->Size()[axis]) : -1;
}

void RawImage::Paint(Painter& painter) {
    // Until the texture is loaded, and without one, a plain rectangle in the graphic's colour is
    // seen.
    const auto texture = texture_ && texture_->IsLoaded() ? texture_ : Texture::Plain("white");
    const ShapeLook look{.radii = radius};
    painter.Picture(texture, Box().LocalRect(), uvRect, GetColor(), &look);
}
