/*
 * Draws regular polygons with their circles, radii, angles and a diagonal, and switches between
 * figures with different numbers of sides. PolygonRegular derives its corners from the first one
 * and the center, creates its lines and areas once in OnCreate and then refills them in Draw
 * according to the show flags. PolygonSideCountController collects the figures below it by their
 * number of corners, keeps track of the active one and can hand the place of its first corner to
 * the next. That figure must then be rebuilt, which it asks for by a message to the corner.
 */
#include "simulations/math/polygons/regular_polygon.h"

#include "simulations/math/plane_geometry.h"
#include "simulations/math/polygons/angle_wedges.h"
#include "simulations/math/polygons/flat_parts.h"

REGISTER_COMPONENT(PolygonRegular, FIELD(lineWidth), FIELD(lineLength), FIELD(lineMaterial), FIELD(diagonalMaterial),
                   FIELD(internalAngleMaterial), FIELD(externalAngleMaterial), FIELD(angleDistFromVertex),
                   FIELD(circleMaterial), FIELD(circleMaterialExternal), FIELD(innerRadiusColor),
                   FIELD(outerRadiusColor), FIELD(showDiag), FIELD(showCircExt), FIELD(showCircInt),
                   FIELD(showAngleExt), FIELD(showAngleInt), FIELD(a), FIELD(r), FIELD(l), FIELD(letterDist),
                   METHOD(ToggleDiagonal), METHOD(ToggleCircExt), METHOD(ToggleCircInt), METHOD(ToggleAngleExt),
                   METHOD(ToggleAngleInt), ORDER(-10));
REGISTER_COMPONENT(PolygonSideCountController, FIELD(minN), FIELD(maxN), FIELD(makePolygonsSimilar),
                   METHOD(ShowPolygonWithSides), METHOD(IncreaseSideCount), METHOD(DecreaseSideCount));

// ---- the figure ----

void PolygonRegular::OnCreate() {
    PolygonConstruction::OnCreate();
    for (SceneObject* part : object->Below()) {
        if (part->Name() == "Center") center = part;  // the last one counts
    }
    // Draw reads corners 0 to 2, so fewer than three won't do. After this return polyAngles stays
    // empty, and Draw stops at that.
    if (!mesh || !center || mesh->Corners().size() < 3) {
        return LogError("There is no live polygon with a Center on ", object->Path());
    }
    PlaceCorners();
    for (int i = 0; i < 4; ++i) {
        lines.push_back(
            AddFlatLine(object, Concat("Line", i + 1), lineWidth, i == LongerSide ? lineMaterial : diagonalMaterial));
    }
    // Both radii were created with the same diagonalMaterial, so each gets its colour on its own
    // line.
    if (Material* material = lines[InnerRadius]->OwnMaterial()) material->SetColor(innerRadiusColor);
    if (Material* material = lines[OuterRadius]->OwnMaterial()) material->SetColor(outerRadiusColor);
    polyAngles = AddFlatArea(object, "Angles", "Angles", {internalAngleMaterial, externalAngleMaterial})->object;
    circle = AddFlatLine(object, "circle", lineWidth, circleMaterial);
    outCircle = AddFlatLine(object, "circle", lineWidth, circleMaterialExternal);
}

void PolygonRegular::PlaceCorners() {
    const std::vector<Vec3> corners = mesh->Corners();
    for (size_t i = 1; i < corners.size(); ++i) {
        // The minus turns clockwise: with four corners and the first at the top, the second lands
        // on the right.
        const float turn = -360.f * float(i) / float(corners.size());
        mesh->vertexes[i]->transform->SetPosition(TurnedAbout(center->transform->Position(), corners[0], turn));
    }
}

void PolygonRegular::Toggle(bool& shown) {
    shown = !shown;
    DrawAnew();
}

void PolygonRegular::ShowLine(Line line, bool shown, Vec3 from, Vec3 to) {
    lines[size_t(line)]->SetEnabled(shown);
    // Lifted off the plane of the figure by kLift. A hidden line keeps its former points until it
    // is shown again.
    if (shown) lines[size_t(line)]->SetPoints({from + kLift, to + kLift});
}

void PolygonRegular::Draw(const std::vector<Vec3>& corners) {
    if (!polyAngles) return;
    // The foot is the middle of the first side, so its distance from the center is the radius of
    // the inner circle.
    const Vec3 middle = center->transform->Position(), foot = ProjectQintoAB(middle, corners[0], corners[1]);
    ShowLine(LongerSide, showAngleExt, corners[2], corners[2] + Normalized(corners[2] - corners[1]) * lineLength);
    // Half the count is the opposite corner when it is even: 3 of 6. A triangle is left out, as 3
    // / 2 = 1 would draw a side.
    ShowLine(Diagonal, showDiag && corners.size() > 3, corners[0], corners[corners.size() / 2]);
    ShowWedges(*polyAngles->Get<MeshRenderer>()->mesh, WedgesOf(corners, angleDistFromVertex), showAngleInt,
               showAngleExt);
    circle->SetEnabled(showCircInt);
    if (showCircInt) circle->SetPoints(ArcFrom(foot, middle, 360));
    outCircle->SetEnabled(showCircExt);
    if (showCircExt) outCircle->SetPoints(ArcFrom(corners[0], middle, 360));
    DrawRadii(corners, foot);
}

void PolygonRegular::DrawRadii(const std::vector<Vec3>& corners, Vec3 foot) {
    const bool hasLetters = a && r && l;
    // Turning keeps the distance, so this end lies on the outer circle too.
    const Vec3 middle = center->transform->Position(), end = TurnedAbout(middle, corners[0], 103);
    ShowLine(InnerRadius, hasLetters, middle, foot);
    ShowLine(OuterRadius, hasLetters, middle, end);
    if (!hasLetters) return;
    // A fifth of the way in from the side, then shifted along the side so as not to cover the
    // radius.
    const Vec3 besideInner = foot + (middle - foot) * 0.2f + Normalized(corners[0] - corners[1]) * letterDist;
    const Vec3 onOuter = end + (middle - end) * 0.4f;
    const Vec3 side = (corners.back() + corners[corners.size() - 2]) * 0.5f;
    a->transform->SetPosition(besideInner);
    r->transform->SetPosition(onOuter - Normalized(onOuter - besideInner) * (letterDist * 2));
    l->transform->SetPosition(side + Normalized(side - middle) * letterDist);
}

// ---- one of many ----

// Where two have the same number the first one is kept.
void PolygonSideCountController::FindPolygons() {
    // The search runs once; figures added later aren't found. Hidden ones are included, since
    // usually just one is active.
    if (!polygons.empty()) return;
    for (const MathPolygonDrawer* polygon : object->GetAllBelowWithInactive<MathPolygonDrawer>()) {
        const int count = int(polygon->vertexes.size());
        polygons.emplace(count, polygon->object);
        if (polygon->object->IsActiveSelf()) activePoly = count;
    }
}

void PolygonSideCountController::ShowPolygonWithSides(int numberOfSides) {
    FindPolygons();
    const auto next = polygons.find(numberOfSides);
    // An unknown number or a destroyed figure leaves the present one on display.
    if (next == polygons.end() || !next->second) return;
    const auto former = polygons.find(activePoly);
    SceneObject* before = former == polygons.end() ? nullptr : former->second.Get();
    // Hiding comes before showing, so that choosing the active figure again leaves it active.
    if (before) before->SetActive(false);
    next->second->SetActive(true);
    activePoly = numberOfSides;
    if (!makePolygonsSimilar || !before || before == next->second) return;

    SceneObject* corner = next->second->Get<MathPolygonDrawer>()->vertexes[0];
    // World positions are copied, so the next figure gets the size and direction of the former
    // only if their centers coincide.
    corner->transform->SetPosition(before->Get<MathPolygonDrawer>()->vertexes[0]->transform->Position());
    if (!corner->SendMessage("Reconstruct")) LogError("Nothing rebuilds the polygon of ", corner->Path());
}

void PolygonSideCountController::IncreaseSideCount() {
    FindPolygons();
    // The next larger number that exists, so gaps are skipped: from 4 to 6 if there is no 5.
    const auto next = polygons.upper_bound(activePoly);
    if (next != polygons.end() && next->first <= maxN) ShowPolygonWithSides(next->first);
}

void PolygonSideCountController::DecreaseSideCount() {
    FindPolygons();
    // The entry before this one is the next smaller number, even if activePoly itself isn't in the
    // map.
    const auto next = polygons.lower_bound(activePoly);
    if (next != polygons.begin() && std::prev(next)->first >= minN) ShowPolygonWithSides(std::prev(next)->first);
}
