/*
 * Turns rectangles, pictures, letters and free triangles into three growing lists: vertices,
 * corner indices and batches. Begin sets the matrix, opacity and clip that the draw calls read, so
 * it comes before them. A draw call picks a batch with UseBatch, makes vertices in canvas
 * coordinates with Vertex, and lets Polygon cut what crosses the clip's rectangle. Round masks are
 * not cut here: their middle, half size and radius travel with each vertex. The lists grow until
 * Clear.
 */
#include "engine/ui/painter.h"

#include <algorithm>
#include <cmath>

#include "engine/render/texture.h"
#include "engine/text/glyph_atlas.h"

enum PaintKind { kPlain, kPicture, kLetter, kColoredLetter };

// Clamped first, as a channel above 1 would not fit a byte. The added half makes the cast round:
// 0.5 becomes 128, and 1 becomes 255.5, which is cut to 255.
static std::array<uint8_t, 4> ToBytes(Color color) {
    const Vec4 bytes = glm::clamp(color.AsVector(), 0.0f, 1.0f) * 255.0f + 0.5f;
    return {uint8_t(bytes.r), uint8_t(bytes.g), uint8_t(bytes.b), uint8_t(bytes.a)};
}

void Painter::Clear() {
    vertices.clear();
    corners.clear();
    batches.clear();
}

void Painter::Begin(const Mat4& matrix, float opacity, const Clip& clip) {
    a_ = {matrix[0].x, matrix[0].y, matrix[1].x, matrix[1].y};
    at_ = Vec2(matrix[3]);
    // The root of the determinant is one scale for both axes: 2 by 8 gives 4. Lengths without a
    // direction, such as radii and outlines, are multiplied by it.
    scale_ = std::sqrt(std::abs(a_.x * a_.w - a_.y * a_.z));
    // Neither turned, skewed, mirrored nor flat: then two corners place a whole rectangle, and
    // SeenArea can divide by both scales.
    isUpright_ = a_.y == 0 && a_.z == 0 && a_.x > 0 && a_.w > 0;
    opacity_ = opacity;
    clip_ = clip;
}

// Needs at least one point, as the box starts from the first.
static Rect BoxAround(std::span<const Vec2> points) {
    Rect box{points[0], points[0]};
    for (const Vec2 point : points) box = {glm::min(box.min, point), glm::max(box.max, point)};
    return box;
}

static std::array<Vec2, 4> CornersOf(const Rect& area) {
    return {area.min, Vec2(area.min.x, area.max.y), area.max, Vec2(area.max.x, area.min.y)};
}

// Tests the box around the moved corners, so a turned rectangle can count as seen when only its
// box reaches the clip. Edges that merely touch do not count.
bool Painter::Sees(const Rect& local, float margin) const {
    auto points = CornersOf({local.min - margin, local.max + margin});
    for (Vec2& point : points) point = ToCanvas(point);
    const Rect box = BoxAround(points);
    return box.min.x < clip_.area.max.x && box.max.x > clip_.area.min.x && box.min.y < clip_.area.max.y &&
           box.max.y > clip_.area.min.y && scale_ > 0;
}

// Undoes ToCanvas: takes the shift away, then multiplies by the inverse matrix, which a
// determinant of 0 does not have.
std::optional<Vec2> Painter::ToLocal(Vec2 inCanvas) const {
    const float size = a_.x * a_.w - a_.y * a_.z;
    if (size == 0) return {};
    const Vec2 way = inCanvas - at_;
    return Vec2(a_.w * way.x - a_.z * way.y, a_.x * way.y - a_.y * way.x) / size;
}

Rect Painter::SeenArea() const {
    // No bounds are worked out for a turned matrix; the huge area leaves nothing out.
    if (!isUpright_) return {Vec2(-1e9f), Vec2(1e9f)};
    const Vec2 scale(a_.x, a_.w);
    return {(clip_.area.min - at_) / scale, (clip_.area.max - at_) / scale};
}

Painter::Clip Painter::Inside(const Rect& local, float radius) const {
    auto points = CornersOf(local);
    // Rounded as Part rounds upright rectangles, so that a mask and a shape over the same area end
    // at the same pixel.
    for (Vec2& point : points) point = glm::round(ToCanvas(point));
    Clip inner = clip_;
    const Rect box = BoxAround(points);
    inner.area = clip_.area.Overlap(box);
    // A vertex has room for one round mask, so a new one replaces the outer one, whose rectangle
    // still counts through the area. A mask with square corners keeps the outer round one.
    if (radius > 0) {
        inner.round = box;
        inner.radius = radius * scale_;
    }
    return inner;
}

// ---- triangles ----

void Painter::UseBatch(const std::shared_ptr<Texture>& texture, int glyphPage) {
    const bool isPlain = !texture && glyphPage < 0;
    // Only the last batch can be joined: adding to an earlier one would change the order of
    // drawing.
    if (!batches.empty()) {
        PaintBatch& last = batches.back();
        if (isPlain || (last.texture == texture && last.glyphPage == glyphPage)) return;
        if (!last.texture && last.glyphPage < 0) {  // shapes don't mind which texture is bound
            last.texture = texture;
            last.glyphPage = glyphPage;
            return;
        }
    }
    // The count stays 0 until Polygon or Triangles has added corners and sets it.
    batches.push_back({texture, glyphPage, corners.size(), 0});
}

InterfaceVertex Painter::Vertex(Vec2 inCanvas, Color color) const {
    InterfaceVertex vertex{};
    vertex.position = inCanvas;
    vertex.color = ToBytes(Faded(color));
    vertex.kind.w = clip_.radius;
    vertex.clip = Vec4(clip_.round.Center(), clip_.round.Size() * 0.5f);
    return vertex;
}

// Mixes what differs from corner to corner; what is the same over a whole polygon, such as radii
// and mask, comes from the first vertex.
static InterfaceVertex Between(const InterfaceVertex& a, const InterfaceVertex& b, float share) {
    InterfaceVertex vertex = a;
    vertex.position = glm::mix(a.position, b.position, share);
    vertex.picture = glm::mix(a.picture, b.picture, share);
    vertex.shape = glm::mix(a.shape, b.shape, share);
    for (int i = 0; i < 4; ++i) vertex.color[i] = uint8_t(std::lround(a.color[i] + (b.color[i] - a.color[i]) * share));
    return vertex;
}

// Keeps the side of the polygon where sign * coordinate is not above the limit.
static void CutSide(std::vector<InterfaceVertex>& polygon, int axis, float sign, float limit) {
    const auto beyond = [&](const InterfaceVertex& v) { return sign * v.position[axis] - limit; };
    if (std::ranges::none_of(polygon, [&](const auto& v) { return beyond(v) > 0; })) return;
    std::vector<InterfaceVertex> kept;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const InterfaceVertex &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        const float a = beyond(from), b = beyond(to);
        if (a <= 0) kept.push_back(from);
        // An edge that crosses the limit gets a new corner there: a = -2 and b = 6 give a share of
        // 0.25. One is above 0 and the other is not, so a - b cannot be 0.
        if ((a <= 0) != (b <= 0)) kept.push_back(Between(from, to, a / (a - b)));
    }
    polygon = std::move(kept);
}

// Call UseBatch first, since the corners are counted into the last batch. The polygon itself is
// changed by the cuts. What is left becomes a fan around its first corner, which suits convex
// polygons: five corners give the triangles 0 1 2, 0 2 3 and 0 3 4.
void Painter::Polygon(std::vector<InterfaceVertex>& polygon) {
    for (int axis : {0, 1}) {
        CutSide(polygon, axis, 1, clip_.area.max[axis]);
        // The lower limit is an upper one mirrored: for a minimum of 10, a point at 4 gives -4 +
        // 10 = 6, so it is beyond.
        CutSide(polygon, axis, -1, -clip_.area.min[axis]);
    }
    if (polygon.size() < 3) return;
    const auto first = uint32_t(vertices.size());
    vertices.insert(vertices.end(), polygon.begin(), polygon.end());
    for (uint32_t i = 2; i < polygon.size(); ++i) corners.insert(corners.end(), {first, first + i - 1, first + i});
    batches.back().corners = corners.size() - batches.back().firstCorner;
}

// ---- what graphics draw ----

// Upright rectangles start and end at whole pixels, so that their edges are sharp.
void Painter::Part(const std::shared_ptr<Texture>& texture, const Rect& area, const Rect& part, const ShapeLook& look,
                   std::span<const Vec2> polygon) {
    const Vec2 size = area.Size();
    if (size.x <= 0 || size.y <= 0 || polygon.size() < 3) return;
    UseBatch(texture, -1);
    const float soft = look.softness * scale_;
    Vec2 low = ToCanvas(area.min), high = ToCanvas(area.max);
    // Thin rectangles keep at least one pixel: 10.2 to 10.4 would round to nothing, and becomes 10
    // to 11.
    if (isUpright_ && soft == 0) low = glm::round(low), high = glm::max(glm::round(high), low + 1.0f);
    const Vec2 half = (isUpright_ ? high - low : size * scale_) * 0.5f;

    thread_local std::vector<InterfaceVertex> corner;
    corner.clear();
    for (const Vec2 point : polygon) {
        // Can lie outside 0 to 1, because Shape hands in a polygon larger than the area.
        const Vec2 share = (point - area.min) / size;
        const Vec2 place = isUpright_ ? low + (high - low) * share : ToCanvas(point);
        // The local y grows upwards, so a gradient downwards starts where share.y is 1.
        const float along = look.gradientToRight ? share.x : 1 - share.y;
        const Color fill = look.fillEnd ? Blend(look.fill, *look.fillEnd, along) : look.fill;
        InterfaceVertex vertex = Vertex(place, fill);
        vertex.outlineColor = ToBytes(Faded(look.outlineColor));
        vertex.picture = part.min + part.Size() * share;
        vertex.shape = Vec4((share - 0.5f) * half * 2.0f, half);
        // A radius ends at the shorter half: 30 in a half size of 50 by 10 becomes 10.
        vertex.radii = glm::min(look.radii * scale_, Vec4(std::min(half.x, half.y)));
        // Vertex has put the clip radius into kind.w, so it is carried over.
        vertex.kind = {float(texture ? kPicture : kPlain), look.outline * scale_, soft, vertex.kind.w};
        corner.push_back(vertex);
    }
    Polygon(corner);
}

void Painter::Shape(const Rect& area, const ShapeLook& look) {
    // Soft edges, and the half pixel that smooths turned ones, lie outside the rectangle.
    const float margin = look.softness > 0 ? look.softness : isUpright_ || scale_ <= 0 ? 0 : 1 / scale_;
    Part(nullptr, area, {}, look, CornersOf({area.min - margin, area.max + margin}));
}

void Painter::Picture(const std::shared_ptr<Texture>& texture, const Rect& area, const Rect& part, Color color,
                      const ShapeLook* shape) {
    ShapeLook look = shape ? *shape : ShapeLook();
    // The color replaces the shape's own fill; if the shape has a fillEnd, the gradient now starts
    // from this color.
    look.fill = color;
    Part(texture, area, part, look, CornersOf(area));
}

void Painter::Letter(int page, bool colored, const Rect& area, const Rect& part, Color color, Vec2 about) {
    UseBatch(nullptr, page);
    thread_local std::vector<InterfaceVertex> quad;
    quad.clear();
    const auto places = CornersOf(area), pictures = CornersOf(part);
    for (int i = 0; i < 4; ++i) {
        Vec2 place = places[i];
        if (!isUpright_) {
            // The area already has its canvas size, so the scale is taken out before the matrix
            // brings it in again. Text returns early at a scale of 0, which keeps this division
            // possible.
            const Vec2 local = (place - about) / scale_;
            place = about + Vec2(a_.x * local.x + a_.z * local.y, a_.y * local.x + a_.w * local.y);
        }
        InterfaceVertex vertex = Vertex(place, color);
        vertex.picture = pictures[i];
        vertex.kind.x = page < 0 ? kPlain : colored ? kColoredLetter : kLetter;
        quad.push_back(vertex);
    }
    Polygon(quad);
}

void Painter::Text(const TextPicture& text, Vec2 upperLeft, Color tint) {
    if (scale_ <= 0) return;
    GlyphAtlas& atlas = GlyphAtlas::Shared();
    const Vec2 origin = ToCanvas(upperLeft);
    const auto tinted = [&](Color color) { return Color{color.r * tint.r, color.g * tint.g, color.b * tint.b, color.a * tint.a}; };
    const auto bars = [&](bool behind) {
        for (const TextBar& bar : text.bars) {
            if (bar.behind == behind) Letter(-1, false, BarArea(bar, origin, scale_), {}, tinted(bar.color), origin);
        }
    };
    bars(true);
    for (const TextGlyph& glyph : text.glyphs) {
        const auto quad = atlas.Quad(glyph, origin, scale_);
        if (quad) Letter(quad->page, atlas.Pages()[quad->page].colored, quad->area, quad->picture, tinted(glyph.color), origin);
    }
    bars(false);
}

// Corners are shared, except by triangles that a mask cuts.
void Painter::Triangles(std::span<const CustomVertex> points, std::span<const int> order,
                        const std::shared_ptr<Texture>& texture) {
    UseBatch(texture, -1);
    const size_t first = vertices.size();
    vertices.reserve(first + points.size());
    for (const CustomVertex& point : points) {
        InterfaceVertex vertex = Vertex(ToCanvas(point.position), point.color);
        vertex.picture = point.picture;
        vertex.kind.x = texture ? kPicture : kPlain;
        vertices.push_back(vertex);
    }
    std::vector<InterfaceVertex> triangle;
    for (size_t i = 0; i + 2 < order.size(); i += 3) {
        const auto corner = order.subspan(i, 3);
        // A bad index ends the whole call's triangles; those before it stay.
        if (std::ranges::any_of(corner, [&](int index) { return index < 0 || index >= int(points.size()); })) break;
        // A triangle wholly inside uses the shared vertices. A cut one gets copies through
        // Polygon, since moving shared corners would bend its neighbours.
        if (std::ranges::all_of(corner, [&](int index) { return clip_.area.Contains(vertices[first + index].position); })) {
            for (int index : corner) corners.push_back(uint32_t(first + index));
            continue;
        }
        triangle.clear();
        for (int index : corner) triangle.push_back(vertices[first + index]);
        Polygon(triangle);
    }
    batches.back().corners = corners.size() - batches.back().firstCorner;
}
