/*
 * Keeps a polygon drawn while its corners are moved from elsewhere. OnCreate makes the marks,
 * lines and area; from then on OnLateUpdate compares the corners with those last drawn and calls
 * CalculatePolygon when they differ. That sets the sides, then either fills a simple outline or
 * marks the crossings of one that meets itself. The free functions answer questions about an
 * outline from its corners alone, using x and y and ignoring z.
 */
#include "simulations/math/polygons/live_polygon.h"

#include <algorithm>

#include "simulations/math/plane_geometry.h"
#include "simulations/math/polygons/flat_parts.h"

REGISTER_COMPONENT(MathPolygonDrawer, FIELD(vertexes), FIELD(polyMaterial), FIELD(lineMaterial), FIELD(lineWidth),
                   FIELD(intersectionPrefab), FIELD(minIntersectDist), METHOD(CalculatePolygon), METHOD(ResetAll),
                   ORDER(-10));  // before names follow what it draws

// ---- outlines ----

PolygonTriangulator::Points OutlineOf(const std::vector<Vec3>& corners) {
    PolygonTriangulator::Points outline;
    outline.reserve(corners.size());
    for (const Vec3& corner : corners) outline.push_back({corner.x, corner.y});
    return outline;
}

bool IsDividingSide(const std::vector<Vec3>& corners, size_t from, size_t to) {
    const Vec2 begin(corners[from]), end(corners[to]);
    bool left = false, right = false;
    for (const Vec3& corner : corners) {  // one that is right on the line is on neither side
        left |= Ccw(begin, end, Vec2(corner));
        right |= Ccw(end, begin, Vec2(corner));
    }
    return left && right;
}

// For (0, 0), (4, 0), (1, 1), (0, 4) the first side has the rest on one side of it. The line from
// (4, 0) to (1, 1) has (0, 0) on one side and (0, 4) on the other, so the result is 1.
int FirstDividingSide(const std::vector<Vec3>& corners) {
    for (size_t i = 0; i + 1 < corners.size(); ++i) {
        if (IsDividingSide(corners, i, i + 1)) return int(i);
    }
    return -1;
}

std::vector<Vec2> CrossingsOf(const std::vector<Vec3>& corners, float fromEnds) {
    const size_t n = corners.size();
    std::vector<Vec2> crossings;
    // Side k may be the closing one, hence the remainder. The only pair left out is the last two
    // sides, which are neighbours.
    for (size_t j = 0; j + 2 < n; ++j) {
        for (size_t k = j + 1; k < n; ++k) {  // neighbours, too: they meet at an end
            const Vec2 ends[] = {Vec2(corners[j]), Vec2(corners[j + 1]), Vec2(corners[k]), Vec2(corners[(k + 1) % n])};
            if (!Intersect(ends[0], ends[1], ends[2], ends[3])) continue;
            const Vec2 crossing = IntersectPoint(ends[0], ends[1], ends[2], ends[3]);
            const auto isApart = [&](Vec2 end) { return glm::distance(end, crossing) > fromEnds; };
            // Must be far from all four ends, which drops the shared corners of neighbours. For
            // (0, 0), (1, 1), (1, 0), (0, 1) the sides 0 and 2 cross at (0.5, 0.5), about 0.71
            // from each end, so that one stays.
            if (std::ranges::all_of(ends, isApart)) crossings.push_back(crossing);
        }
    }
    return crossings;
}

bool OnlyTouchesItself(const std::vector<Vec3>& corners) {
    return PolygonTriangulator::SelfIntersection(OutlineOf(corners)) != -1 && CrossingsOf(corners).empty();
}

std::vector<Vec3> MathPolygonDrawer::Corners() const {
    std::vector<Vec3> corners;
    corners.reserve(vertexes.size());
    for (const auto& corner : vertexes) {
        // One lost corner empties the whole list, as the indices of the others would no longer fit
        // the lines. Callers take a short list as nothing to draw.
        if (!corner) return {};
        corners.push_back(corner->transform->Position());
    }
    return corners;
}

// With no corners to be had, no side divides anything and the answer is true.
bool MathPolygonDrawer::IsConvex() const {
    return FirstDividingSide(Corners()) < 0;
}

bool MathPolygonDrawer::IsStar() const {
    return PolygonTriangulator::SelfIntersection(OutlineOf(Corners())) != -1;
}

// ---- its parts ----

void MathPolygonDrawer::OnCreate() {
    // With fewer than three corners nothing is made, and the missing area then turns the other
    // methods into no-ops.
    if (Corners().size() < 3) return;
    MakeMarks();
    MakeLines();
    MakeArea();
    if (Material* material = myMesh->Get<MeshRenderer>()->OwnMaterial()) material->SetOrder(material->Order() - 100);
    CalculatePolygon();
}

void MathPolygonDrawer::MakeMarks() {
    // More than can be needed: five corners get 25 marks, while CrossingsOf compares 4 + 3 + 2 = 9
    // pairs of sides. Having them in advance lets Mark just switch them on and off.
    const size_t count = intersectionPrefab ? vertexes.size() * vertexes.size() : 0;
    for (size_t i = 0; i < count; ++i) {
        SceneObject* mark = intersectionPrefab->Copy(object);
        for (Renderer* renderer : mark->GetAllBelowWithInactive<Renderer>()) {
            if (Material* material = renderer->OwnMaterial()) material->SetColor({1, 0, 0, 1});
        }
        mark->transform->SetRotation(intersectionPrefab->transform->Rotation());
        mark->SetActive(false);
        intersections.push_back(mark);
    }
}

// Line i sits on corner i and leads to the next one; CalculatePolygon counts on that order.
void MathPolygonDrawer::MakeLines() {
    for (const auto& corner : vertexes) {
        auto* line = corner->Add<LineRenderer>();
        line->SetWidth(lineWidth);
        line->SetSharedMaterial(lineMaterial);
        if (Material* material = line->OwnMaterial()) material->SetOrder(material->Order() - 150);
        lines.push_back(line);
    }
}

void MathPolygonDrawer::MakeArea() {
    myUvs.assign(vertexes.size(), Vec2(0));
    myMesh = AddFlatArea(object, "DinamicMesh", "MathPolygon", {polyMaterial})->object;
}

void MathPolygonDrawer::ResetAll() {
    if (!myMesh) return;
    myMesh->Destroy();
    MakeArea();
    CalculatePolygon();
}

// ---- drawing ----

void MathPolygonDrawer::OnLateUpdate() {
    // When a corner is lost the empty list differs from the last one drawn, but CalculatePolygon
    // returns early, so the last picture stays.
    if (myMesh && Corners() != drawn) CalculatePolygon();
}

void MathPolygonDrawer::CalculatePolygon() {
    const std::vector<Vec3> corners = Corners();
    if (!myMesh || corners.size() < 3) return;
    drawn = corners;
    for (size_t i = 0; i < corners.size(); ++i) {
        if (lines[i]) lines[i]->SetPoints({corners[i], corners[(i + 1) % corners.size()]});
    }
    const PolygonTriangulator::Points outline = OutlineOf(corners);
    const bool isSimple = PolygonTriangulator::SelfIntersection(outline) == -1;
    // Cleared before the choice, so that an outline that has just begun to cross itself loses its
    // old area.
    myMesh->Get<MeshRenderer>()->mesh->Clear();
    if (isSimple) Fill(corners, outline);
    Mark(isSimple ? std::vector<Vec2>() : CrossingsOf(corners, minIntersectDist));
}

void MathPolygonDrawer::Fill(const std::vector<Vec3>& corners, const PolygonTriangulator::Points& outline) {
    std::vector<uint32_t> triangles;
    for (const auto& triangle : PolygonTriangulator::Triangulate(outline, true)) {
        for (const PointF& point : triangle) {
            // The triangles come as points, while the mesh needs indices. The search compares
            // exactly, so the points must be those of the outline, unrounded; of equal corners the
            // first is taken.
            triangles.push_back(uint32_t(std::ranges::find(outline, point) - outline.begin()));
        }
    }
    Mesh& mesh = *myMesh->Get<MeshRenderer>()->mesh;
    mesh.SetPositions(corners);
    mesh.SetUvs(myUvs);
    mesh.SetTriangles(std::move(triangles));
    mesh.ComputeNormals();
}

void MathPolygonDrawer::Mark(const std::vector<Vec2>& crossings) {
    for (size_t i = 0; i < intersections.size(); ++i) {
        SceneObject* mark = intersections[i];
        mark->SetActive(i < crossings.size());
        // Crossings have only x and y, so the mark keeps its own z.
        if (i < crossings.size()) mark->transform->SetPosition({crossings[i], mark->transform->Position().z});
    }
}
