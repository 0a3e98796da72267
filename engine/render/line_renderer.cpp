/*
 * Draws ribbons by packing each point into one four-part value for the shader. Subclasses fill
 * points_ and call PointsChanged, which takes a new change number and recomputes the bounds. AddTo
 * then makes a DrawItem, and DrawSelf goes through Prepare, which uploads again only when Look
 * differs or the device is empty. Widths are part of the upload, while colours are sent with each
 * draw. LineRenderer gets its points from its caller; TrailRenderer rebuilds them from timed steps
 * in its late update.
 */
#include "engine/render/line_renderer.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/render/material.h"

REGISTER_COMPONENT(RibbonRenderer, BASE(Renderer), FIELD(startWidth), FIELD(endWidth), FIELD(startColor), FIELD(endColor),
                   FIELD(widths), FIELD(colors), METHOD(SetWidth), METHOD(SetColor), OPEN_TO_CONTENT);
REGISTER_COMPONENT(LineRenderer, BASE(RibbonRenderer), PROPERTY(points, Points, SetPoints), FIELD(worldSpace), FIELD(closed),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(TrailRenderer, BASE(RibbonRenderer), FIELD(time), FIELD(minDistance), FIELD(emitting), METHOD(Clear),
                   ORDER(900), OPEN_TO_CONTENT);

// ---- the ribbon ----

static constexpr int kColors = 8;          // that the shader knows, evenly from start to end
// The largest number in 12 bits. Two such parts fill 24 bits, which a float still holds exactly.
static constexpr float kSteps = 4095;      // share and width of a point lie in one number

void RibbonRenderer::PointsChanged() {
    static unsigned last = 0;
    changes_ = ++last;
    // Starts at the first point, so the box covers nothing but the points.
    bounds_ = points_.empty() ? Bounds{} : Bounds{points_[0], points_[0]};
    for (const Vec3& point : points_) {
        bounds_.min = glm::min(bounds_.min, point);
        bounds_.max = glm::max(bounds_.max, point);
    }
}

template <class T, class Mix>
static T ValueAt(const std::vector<T>& values, float share, Mix mix) {
    // With three values, a share of 0.75 gives place 1.5, halfway between the second and the
    // third. The list must not be empty, or size() - 1 wraps around; callers check that first.
    const float place = Clamp01(share) * float(values.size() - 1);
    const size_t before = std::min(size_t(place), values.size() - 1), after = std::min(before + 1, values.size() - 1);
    return mix(values[before], values[after], place - float(before));
}

float RibbonRenderer::WidthAt(float share) const {
    if (widths.empty()) return startWidth + (endWidth - startWidth) * share;
    return ValueAt(widths, share, [](float a, float b, float way) { return a + (b - a) * way; });
}

Color RibbonRenderer::ColorAt(float share) const {
    if (colors.empty()) return Blend(startColor, endColor, share);
    return ValueAt(colors, share, [](Color a, Color b, float way) { return Blend(a, b, way); });
}

uint64_t RibbonRenderer::Look() const {
    DrawingStamp stamp;
    stamp.Add(changes_);
    const float own[] = {startWidth, endWidth, float(IsClosed())};
    stamp.Add(own);
    // Only the number of colours matters to Upload, which adds points for them. Their values go
    // out in DrawSelf and need no new upload.
    stamp.Add(colors.size());
    stamp.AddBytes(widths.data(), widths.size() * sizeof(float));
    return stamp.Value();
}

static float Widest(const RibbonRenderer& ribbon) {
    if (!ribbon.widths.empty()) return std::max(std::ranges::max(ribbon.widths), 0.f);
    return std::max({ribbon.startWidth, ribbon.endWidth, 0.f});
}

Bounds RibbonRenderer::WorldBounds() const {
    Bounds box = IsInWorld() ? bounds_ : bounds_.Transformed(transform->Matrix());
    // Half the widest width is added on every side because the ribbon can turn any way to show its
    // broad side. It comes after the transform, so the object's scale doesn't touch it.
    const Vec3 half(Widest(*this) * 0.5f);
    return {box.min - half, box.max + half};
}

void RibbonRenderer::AddTo(std::vector<DrawItem>& items) {
    const Material* material = MaterialAt(0);
    const float widest = Widest(*this);
    // Fewer than two points make no piece of ribbon, and Upload divides by the widest width, so
    // neither case gets an item.
    if (points_.size() < 2 || !material || widest <= 0 || !IsFinite(widest)) return;
    DrawItem& item = items.emplace_back(NewItem(material));
    if (!IsInWorld()) item.SetPlace(transform->Matrix());
    item.SetBox(WorldBounds(), Mat4(1));
    item.self = this;
    item.source = VertexSource::Line;
    // Look leaves out the colours' values, so they are added here: a new colour changes the
    // picture even though it needs no upload.
    DrawingStamp stamp;
    stamp.Add(Look());
    stamp.Add(startColor);
    stamp.Add(endColor);
    stamp.AddBytes(colors.data(), colors.size() * sizeof(Color));
    item.changes = unsigned(stamp.Value());
}

// More points where a width or a colour is given between two: each of xyz and the way so far.
static void AddPointsAt(std::vector<Vec4>& line, size_t keys) {
    const float length = line.back().w;
    std::vector<Vec4> finer;
    for (size_t i = 0; i + 1 < line.size(); ++i) {
        const Vec4 from = line[i], to = line[i + 1];
        finer.push_back(from);
        for (size_t key = 1; key + 1 < keys; ++key) {
            const float place = length * float(key) / float(keys - 1);
            // Both comparisons are strict, so no point is doubled and the division never meets two
            // points at the same way. With 3 keys and a length of 10, one point is added at 5
            // unless one is there already.
            if (place > from.w && place < to.w) finer.push_back(from + (to - from) * ((place - from.w) / (to.w - from.w)));
        }
    }
    finer.push_back(line.back());
    line = std::move(finer);
}

void RibbonRenderer::Upload() {
    // One buffer serves all ribbons and keeps its memory between uploads.
    static std::vector<Vec4> values;
    // A closed ribbon repeats its first point at the end, so the way back counts towards the
    // length as well.
    const size_t count = points_.size() + IsClosed();
    const float widest = Widest(*this);
    values.resize(count);
    float length = 0;
    for (size_t i = 0; i < count; ++i) {
        const Vec3 point = points_[i % points_.size()];
        if (i) length += glm::length(point - Vec3(values[i - 1]));
        values[i] = Vec4(point, length);
    }
    // Must come before the loop below, which overwrites the way in w with the packed number.
    if (widths.size() > 2) AddPointsAt(values, widths.size());
    if (colors.size() > 2) AddPointsAt(values, colors.size());
    const float scale = length > 0 ? 1 / length : 0;
    const bool same = widths.empty() && startWidth == endWidth;
    for (Vec4& value : values) {
        // Widths are stored as parts of the widest one, which DrawSelf passes on in lineShape. A
        // uniform ribbon stores 1 throughout.
        const float share = value.w * scale, width = same ? 1 : std::max(WidthAt(share), 0.f) / widest;
        // The share takes the low 12 bits and the width the high ones: share 0.5 at full width
        // gives 2048 + 4095 * 4096 = 16775168.
        value.w = float(int(share * kSteps + 0.5f) + int(width * kSteps + 0.5f) * (int(kSteps) + 1));
    }
    vertices_ = int(values.size());
    device_.Set(values);
}

void RibbonRenderer::Prepare() {
    const uint64_t look = Look();
    if (look != uploaded_ || device_.IsEmpty()) Upload();
    uploaded_ = look;
}

void RibbonRenderer::DrawSelf(const DrawItem&, Shader* shader, const Camera&) {
    Prepare();
    device_.Use(kValuesUnit);
    shader->Set(shader->Slot("values"), kValuesUnit);
    shader->Set(shader->Slot("lineShape"), Vec4(Widest(*this), 0, float(vertices_), float(IsClosed())));
    Vec4 shown[kColors];
    // Samples at 0, 1/7 and so on up to 1, however many colours were given.
    for (int i = 0; i < kColors; ++i) shown[i] = ColorAt(float(i) / (kColors - 1)).AsVector();
    glUniform4fv(shader->Slot("lineColors"), kColors, &shown[0].x);
    glDisable(GL_CULL_FACE);
    DrawBare(true, vertices_ * 2);
}

// ---- lines ----

void LineRenderer::SetPointCount(int count) {
    if (count == PointCount()) return;
    points_.resize(size_t(std::max(count, 0)));
    PointsChanged();
}

void LineRenderer::SetPoint(int index, Vec3 point) {
    if (index < 0 || index >= PointCount() || !IsFinite(point) || points_[size_t(index)] == point) return;
    points_[size_t(index)] = point;
    PointsChanged();
}

void LineRenderer::SetPoints(const std::vector<Vec3>& points) {
    if (points == points_) return;
    // Former points keep their places, so one that is refused below retains its old value, or the
    // origin where the index is new.
    points_.resize(points.size());
    for (size_t i = 0; i < points.size(); ++i) {
        if (IsFinite(points[i])) points_[i] = points[i];
    }
    PointsChanged();
}

// ---- trails ----

void TrailRenderer::Clear() {
    steps_.clear();
    points_.clear();
    PointsChanged();
}

void TrailRenderer::OnDisable() {
    // Enabled again elsewhere, the trail starts afresh instead of stretching from its old place.
    Clear();
    RibbonRenderer::OnDisable();
}

void TrailRenderer::OnLateUpdate() {
    if (time <= 0) {
        // Clears just once, so a trail that is switched off doesn't count as changed in every
        // frame.
        if (!steps_.empty()) Clear();
        return;
    }
    const double now = TheClock().time, oldest = now - time;
    const Vec3 here = transform->Position();
    if (emitting && (steps_.empty() || Distance(steps_.back().place, here) >= minDistance)) steps_.push_back({here, now});

    // The last piece shrinks, so that the end glides after the object.
    size_t gone = 0;
    while (gone < steps_.size() && steps_[gone].made <= oldest) ++gone;
    // The newest expired step moves on to where the trail stood at `oldest`: made at 1 with the
    // next at 2 and `oldest` at 1.25, it goes a quarter of the way. It stays in the list as the
    // tail and moves again next time. If all steps have expired, all of them go.
    if (gone > 0 && gone < steps_.size()) {
        Step &last = steps_[gone - 1], &next = steps_[gone];
        const float share = float((oldest - last.made) / (next.made - last.made));
        last = {last.place + (next.place - last.place) * share, oldest};
        --gone;
    }
    const bool shrank = gone > 0;
    steps_.erase(steps_.begin(), steps_.begin() + std::ptrdiff_t(gone));
    // At most one step, no points shown and nothing removed: there is nothing to rebuild, and the
    // change number stays as it is.
    if (steps_.size() <= 1 && points_.empty() && !shrank) return;

    points_.clear();
    // The head follows the object between steps. Where a step was made just now it has the same
    // place, and the loop below leaves out the double.
    if (emitting && steps_.size() > 0) points_.push_back(here);
    for (auto step = steps_.rbegin(); step != steps_.rend(); ++step) {
        if (points_.empty() || points_.back() != step->place) points_.push_back(step->place);
    }
    // A single point makes no ribbon; an empty list also lets the early return above work next
    // time.
    if (points_.size() < 2) points_.clear();
    PointsChanged();
}
