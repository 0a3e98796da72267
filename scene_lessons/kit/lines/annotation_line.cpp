/*
 * Builds a line on a LineRenderer that Init adds to the same object, and cuts it in two on demand.
 * The points live in that renderer alone: before Init, reading gives an empty list and points that
 * are set are dropped. SplitAt passes what remains on each side to AddPiece, which starts a
 * sibling object through the same Init, and then switches its own object off.
 */
#include "scene_lessons/kit/lines/annotation_line.h"

#include "engine/render/camera.h"

REGISTER_COMPONENT(AnnotationLineRenderer, FIELD(minLenghtAtSplit), METHOD(Reset), METHOD(SetWidth), METHOD(Show), METHOD(Hide),
                   METHOD(SetShow), OPEN_TO_CONTENT);

// A second call keeps the renderer but empties it, and overwrites minLenghtAtSplit with the start
// width.
void AnnotationLineRenderer::Init(float startWidth, float endWidth, std::shared_ptr<Material> newMaterial) {
    if (!line) line = Add<LineRenderer>();
    line->SetPoints({});
    line->startWidth = startWidth;
    line->endWidth = endWidth;
    _width = width = minLenghtAtSplit = startWidth;
    SetMaterial(std::move(newMaterial));
}

void AnnotationLineRenderer::Init(float newWidth, std::shared_ptr<Material> newMaterial) {
    const Camera* camera = Camera::Main();
    // With an orthographicSize of 4, a width of 0.1 becomes 0.1 * 5 * 4 = 2. With perspective or
    // no camera it stays 0.1.
    const float shown = camera && camera->orthographic ? newWidth * 5 * camera->orthographicSize : newWidth;
    Init(shown, shown, std::move(newMaterial));
    // The inner Init has stored the scaled width here. The asked one is put back because AddPiece
    // hands _width to Init, which scales it again.
    _width = newWidth;
}

void AnnotationLineRenderer::Init(float newWidth, std::shared_ptr<Material> newMaterial, const Points& points) {
    Init(newWidth, std::move(newMaterial));
    _width = width;
    SetPositions(points);
}

// ---- points ----

const AnnotationLineRenderer::Points& AnnotationLineRenderer::GetPositions() const {
    // Static, so that the returned reference stays valid when there is no line.
    static const Points none;
    return line ? line->Points() : none;
}

void AnnotationLineRenderer::SetPositions(const Points& points) {
    if (line) line->SetPoints(points);
}

void AnnotationLineRenderer::SetPosition(int index, Vec3 point) {
    const int count = int(GetPositions().size());
    // An index equal to the count is allowed and appends: with 12 points, 12 adds one and 14 is
    // refused.
    if (index < 0 || index > count) return LogWarning("Problem here, count is ", count, " and index is ", index);
    if (!line || !IsFinite(point)) return;
    if (index == count) line->SetPointCount(count + 1);
    line->SetPoint(index, point);
}

void AnnotationLineRenderer::RemoveAllPointsBefore(int index) {
    const Points& all = GetPositions();
    // The rest is copied into a new list before the renderer's own is replaced. An index past the
    // end leaves no points.
    if (index > 0) SetPositions({all.begin() + std::min(std::ptrdiff_t(index), std::ssize(all)), all.end()});
}

// ---- looks ----

void AnnotationLineRenderer::SetWidth(float newWidth) {
    if (line) line->RibbonRenderer::SetWidth(newWidth);
}

void AnnotationLineRenderer::SetMaterial(std::shared_ptr<Material> newMaterial) {
    material = std::move(newMaterial);
    if (line) line->SetSharedMaterial(material);
}

void AnnotationLineRenderer::SetShow(bool show) {
    if (line) line->SetEnabled(show);
}

// ---- cutting ----

static float LengthOf(const std::vector<Vec3>& points) {
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
    return length;
}

void AnnotationLineRenderer::AddPiece(const Points& points) {
    // A single point has length 0 and so is dropped by any minimum above that.
    if (LengthOf(points) < minLenghtAtSplit) return;
    auto* piece = SceneObject::Create("line", object->Parent())->Add<AnnotationLineRenderer>();
    piece->Init(_width, material);
    piece->SetPositions(points);
}

void AnnotationLineRenderer::SplitAt(int index, float size) {
    const Points all = GetPositions();
    const int count = int(all.size());
    if (index < 0 || index >= count) return;
    const auto isAway = [&](int other) { return Distance(all[size_t(index)], all[size_t(other)]) >= size; };
    // Both walk outwards to the first point at least `size` away. With points at x = 0 to 11,
    // index 8 and size 1.5, back stops at 6 and forward at 10.
    int back = index, forward = index + 1;
    while (back >= 0 && !isAway(back)) --back;
    while (forward < count && !isAway(forward)) ++forward;
    // At 0 or -1 there are not two points left on this side, so no piece is made.
    if (back > 0) AddPiece({all.begin(), all.begin() + back + 1});
    // This piece runs backwards, from the old end to the cut.
    if (forward < count - 1) AddPiece({all.rbegin(), all.rend() - forward});
    object->SetActive(false);
}
