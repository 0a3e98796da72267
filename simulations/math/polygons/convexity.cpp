/*
 * Classifies the live polygon and shows the result by colour, label and, in a hollow figure, a
 * line PQ that leaves it. When corners have moved, Draw runs IsConvex, which also stores the two
 * sides at a hollow in lineSegments; ConnectInside then lays a line through their middles and puts
 * P and Q on it. The kind found there is kept, and OnLateUpdate hands it to the lesson's manager.
 * PolygonClassificaiton stands apart and swaps copies of three figures.
 */
#include "simulations/math/polygons/convexity.h"

#include <algorithm>

#include "simulations/math/plane_geometry.h"
#include "simulations/math/polygons/flat_parts.h"
#include "simulations/math/polygons/manager.h"

REGISTER_COMPONENT(PolygonConvex, FIELD(lineWidth), FIELD(lineMaterial), FIELD(pPoint), FIELD(qPoint), FIELD(pLetter),
                   FIELD(qLetter), FIELD(convexColor), FIELD(otherColor), ORDER(-10));
REGISTER_COMPONENT(PolygonClassificaiton, FIELD(convex), FIELD(nonConvex), FIELD(star), METHOD(ShowConvex),
                   METHOD(ShowNonConvex), METHOD(ShowStar));

void PolygonConvex::OnCreate() {
    PolygonConstruction::OnCreate();
    pq = AddFlatLine(object, "PQ", lineWidth, lineMaterial);
    if (UniqueLessonManager* lesson = UniqueLessonManager::Instance()) manager = lesson->Get<PoligonosUniqueManager>();
}

void PolygonConvex::OnLateUpdate() {
    PolygonConstruction::OnLateUpdate();
    if (manager && !kind.empty()) manager->ShowTerm(kind);  // each frame: a new step has hidden the label
}

bool PolygonConvex::IsConvex(const std::vector<Vec3>& corners) {
    lineSegments.clear();
    // A negative number means that there is no dividing side, and lineSegments stays empty.
    const int side = FirstDividingSide(corners), count = int(corners.size());
    if (side < 0) return true;
    const int end = side + 1, next = (side + 2) % count;
    // Pairs of corner numbers, two for each side. With five corners and side 1 this is {1, 2, 2,
    // 3} if the following side divides too. Otherwise the hollow is taken to be at corner 0,
    // between the last side and the first: {4, 0, 0, 1}.
    lineSegments = IsDividingSide(corners, size_t(next), size_t(end)) ? std::vector{side, end, end, next}
                                                                      : std::vector{count - 1, 0, 0, 1};
    return false;
}

void PolygonConvex::Draw(const std::vector<Vec3>& corners) {
    // IsConvex has to come before ConnectInside, which reads the lineSegments it sets.
    const bool isConvex = IsConvex(corners), isStar = !isConvex && mesh->IsStar();
    kind = isConvex ? "convex" : isStar ? "estrela" : "nonConvex";
    SceneObject* area = mesh->GetMesh();
    Material* material = area ? area->Get<Renderer>()->OwnMaterial() : nullptr;
    if (material) material->SetColor(isConvex ? convexColor : otherColor);
    // Stars are left out. Where this is false the line, points and letters are hidden, so places
    // left from an earlier drawing don't show.
    const bool isConnected = !isConvex && !isStar && ConnectInside(corners);
    pq->SetEnabled(isConnected);
    for (SceneObject* part : {pPoint.Get(), qPoint.Get(), pLetter.Get(), qLetter.Get()}) {
        if (part) part->SetActive(isConnected);
    }
}

// Where a line crosses the outline, in its order. A corner right on it counts for both of its sides or for none, so the
// ways between the crossings are inside and outside by turns.
std::vector<Vec3> PolygonConvex::CrossingsOf(Vec3 begin, Vec3 towards, const std::vector<Vec3>& corners) const {
    // The line is stretched to 200 times the way in both directions to reach past the figure. It
    // starts on the side of `towards`, so the crossings are ordered from there.
    const Vec3 way = towards - begin, from = begin + way * 200.f, to = begin - way * 200.f, whole = to - from;
    std::vector<std::pair<float, Vec3>> crossings;
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vec3 k = corners[i], m = corners[(i + 1) % corners.size()];
        // This also skips sides parallel to the line, for which the divisor below would be 0.
        if (!Intersect(Vec2(from), Vec2(to), Vec2(k), Vec2(m))) continue;
        // The place along the whole line, 0 at from and 1 at to; begin itself lies at 0.5.
        const float place = Cross(Vec2(k - from), Vec2(m - k)) / Cross(Vec2(whole), Vec2(m - k));
        crossings.emplace_back(place, Vec3(Vec2(from + whole * place), k.z));
    }
    // Sorted by place alone, as points have no order of their own; equal places keep the order of
    // the sides.
    std::ranges::stable_sort(crossings, {}, &std::pair<float, Vec3>::first);
    std::vector<Vec3> points;
    for (const auto& [place, point] : crossings) points.push_back(point);
    return points;
}

// P lies between the first two crossings of a line into the hollow, Q between the last two.
bool PolygonConvex::ConnectInside(const std::vector<Vec3>& corners) {
    // Takes the index of a pair in lineSegments: 0 for the first side, 2 for the second.
    const auto middle = [&](int side) {
        return (corners[size_t(lineSegments[size_t(side)])] + corners[size_t(lineSegments[size_t(side + 1)])]) * 0.5f;
    };
    const std::vector<Vec3> crossings = CrossingsOf(middle(0), middle(2), corners);
    if (crossings.size() < 2) return false;
    // With crossings at 0, 1, 3 and 4 along the line, P is at 0.5 and Q at 3.5, and the way from 1
    // to 3 lies outside.
    const Vec3 p = (crossings[0] + crossings[1]) * 0.5f;
    const Vec3 q = (crossings.back() + crossings[crossings.size() - 2]) * 0.5f;
    pq->SetPoints({p + kLift, q + kLift});
    const float letterDistance = 0.07f;
    if (pPoint) pPoint->transform->SetPosition(p);
    if (qPoint) qPoint->transform->SetPosition(q);
    // Each letter stands beyond its point, away from the other one, so that it doesn't cover the
    // line.
    if (pLetter) pLetter->transform->SetPosition(p + Normalized(p - q) * letterDistance);
    if (qLetter) qLetter->transform->SetPosition(q + Normalized(q - p) * letterDistance);
    return true;
}

// ---- three figures ----

void PolygonClassificaiton::Show(const SceneObject* figure, SceneObject* parent, const char* name) {
    if (current) current->Destroy();
    // Cleared at once, so that a missing figure doesn't leave a reference to the destroyed copy.
    current = nullptr;
    if (!figure) return LogWarning("There is no ", name, " on ", object->Path());
    current = figure->Copy(figure->Parent());
    // The copy is made beside its original and then moved with its world place kept, so it appears
    // where the original stands, whatever the new parent's place is.
    current->SetParent(parent, Placement::KeepWorld);
    current->SetName(name);
    current->SetActive(true);
}
