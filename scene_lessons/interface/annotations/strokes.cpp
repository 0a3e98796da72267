/*
 * Keeps the strokes, draws them and turns them into saved state and back. StartLine makes a stroke
 * with the current zoom, AddPoint converts each point to the unzoomed scale and redraws, and
 * Update creates the line object when first needed. Erasing works by emptying strokes: UpdateLines
 * then destroys their objects and drops them.
 */
#include "scene_lessons/interface/annotations/strokes.h"

#include <cstdio>

#include "scene_lessons/interface/annotations/annotation_anchor.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"

REGISTER_RECORD(AnnotationLineRendererMk2::PointSequenceSS, FIELD(width), FIELD(points), FIELD(color));

using Strokes = AnnotationLineRendererMk2;
using Stroke = Strokes::PointSequence;

// ---- one stroke ----

Stroke::PointSequence(float width, std::shared_ptr<Material> material, Strokes& parent, float zoom)
    : thisMaterial(std::move(material)), width(width), viewZoom(zoom), parent(parent) {}

Vec3 Stroke::AnchorCentre() const { return parent.anchor.position; }
// Undoes CalculateZoom: with the centre at 1 and zoom 2, a point seen at 3 is kept as 2. The zoom
// must not be 0.
Vec3 Stroke::RemoveZoom(Vec3 point) const { return AnchorCentre() + (point - AnchorCentre()) / viewZoom; }
Vec3 Stroke::CalculateZoom(Vec3 point) const { return AnchorCentre() + (point - AnchorCentre()) * viewZoom; }

void Stroke::AddPoint(Vec3 point) { PutPoint(viewZoom == 1 ? point : RemoveZoom(point)); }

void Stroke::PutPoint(Vec3 stored) {
    if (!IsFinite(stored)) return;
    // The first point gets a step that just passes the check; it adds nothing to `length`. Steps
    // are measured without the zoom, so at zoom 2 a seen move of 0.001 is only 0.0005 and is left
    // out.
    const float step = points.empty() ? sensibility : Distance(points.back(), stored);
    if (step < sensibility) return;
    if (!points.empty()) length += step;
    points.push_back(stored);
    toUpdate = true;
}

void Stroke::InitRender() {
    char name[24];
    std::snprintf(name, sizeof name, "Line%03d", count++);
    SceneObject* line = SceneObject::Create(name, parent.anchor.object);
    line->layer = parent.anchor.object->layer;
    anchor = line->transform;
    lineRenderer = line->Add<LineRenderer>();
    lineRenderer->SetWidth(width);
    lineRenderer->SetSharedMaterial(thisMaterial);
}

void Stroke::Update() {
    // `toUpdate` stays set once a point has come. SetZoom relies on this: it has no new points,
    // but needs a redraw.
    if (!toUpdate) return;
    if (!anchor) InitRender();
    // One point makes no line, so whatever was drawn before is taken away.
    if (PointCount() < 2) return lineRenderer->SetPointCount(0);
    if (viewZoom == 1) return lineRenderer->SetPoints(points);
    std::vector<Vec3> seen;
    seen.reserve(points.size());
    for (const Vec3 point : points) seen.push_back(CalculateZoom(point));
    lineRenderer->SetPoints(seen);
}

void Stroke::DestroyAnchor() {
    if (anchor) anchor->object->Destroy();
    anchor = nullptr;
}

Strokes::PointSequenceSS Stroke::SaveState() const { return {width, points, thisMaterial ? thisMaterial->GetColor() : Color()}; }

void Stroke::Restore(const std::vector<Vec3>& state) {
    for (const Vec3 point : state) {
        // Saved points bypass PutPoint: their spacing isn't checked and `length` isn't counted.
        // Only the check for NaN and infinity remains.
        if (IsFinite(point)) points.push_back(point);
    }
    toUpdate = true;
    Update();
}

// ---- all strokes ----

Strokes::~AnnotationLineRendererMk2() {
    // The line objects belong to the scene and would outlive the strokes.
    for (const auto& line : lines) line->DestroyAnchor();
}

void Strokes::StartLine(float width, std::shared_ptr<Material> material) {
    currentLine = std::make_shared<PointSequence>(width, std::move(material), *this, AnnotationManagerMk2::Instance()->GetZoom());
    lines.push_back(currentLine);
}

void Strokes::AddPoint(Vec3 point) {
    if (!currentLine) return;
    currentLine->AddPoint(point);
    currentLine->Update();
}

void Strokes::SetShown(bool shown) {
    for (const auto& line : lines) {
        if (line->anchor) line->anchor->object->SetActive(shown);
    }
}

void Strokes::SetZoom(float value) {
    for (const auto& line : lines) {
        // Sets the new zoom and redraws only where it differs from the old one.
        if (std::exchange(line->viewZoom, value) != value) line->Update();
    }
}

bool Strokes::Empty() {
    // Asking also tidies up: strokes without points are dropped.
    std::erase_if(lines, [](const auto& line) { return line->points.empty(); });
    return lines.empty();
}

void Strokes::EraseAll() {
    for (const auto& line : lines) line->points.clear();
    UpdateLines();
}

void Strokes::UpdateLines() {
    std::erase_if(lines, [](const auto& line) {
        // The predicate runs once for each stroke, so it can do the work, too. The object has to
        // go before the stroke, which holds the reference to it.
        line->points.empty() ? line->DestroyAnchor() : line->Update();
        return line->points.empty();
    });
}

// ---- saved state ----

std::vector<Strokes::PointSequenceSS> Strokes::SaveState() const {
    std::vector<PointSequenceSS> state;
    for (const auto& line : lines) state.push_back(line->SaveState());
    return state;
}

static bool IsSameColor(Color a, Color b) {
    const Vec4 difference = a.AsVector() - b.AsVector();
    // The squared difference is compared, so colours count as the same when less than 0.00001
    // apart.
    return glm::dot(difference, difference) < 1e-10f;
}

void Strokes::Restore(const std::vector<PointSequenceSS>& state, const std::shared_ptr<Material>& material) {
    for (const PointSequenceSS& saved : state) {
        auto colored = material;
        if (material && !IsSameColor(material->GetColor(), saved.color)) {
            // Colouring the given material itself would recolour everything that shares it.
            colored = material->Copy();
            colored->SetColor(saved.color);
        }
        StartLine(saved.width, std::move(colored));
        // StartLine has just made this the current stroke. The last one restored stays current
        // until the next StartLine.
        currentLine->Restore(saved.points);
    }
}
