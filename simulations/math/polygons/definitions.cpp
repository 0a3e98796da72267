/*
 * Draws helpers over a polygon whose corners can move: one component extends a side, joins two
 * corners and marks an inner and an outer angle, the others draw diagonals. Lines and areas are
 * made once in OnCreate, and Draw then gives them new points from the corners it is handed. The
 * diagonals rely on Ends returning the same pairs in the same order both times.
 */
#include "simulations/math/polygons/definitions.h"

#include "simulations/math/polygons/angle_wedges.h"
#include "simulations/math/polygons/flat_parts.h"

REGISTER_COMPONENT(PolygonDefinitions, FIELD(lineWidth), FIELD(lineLength), FIELD(lineMaterial),
                   FIELD(diagonalMaterial), FIELD(internalAngleMaterial), FIELD(externalAngleMaterial),
                   FIELD(angleDistFromVertex), FIELD(alfa), FIELD(beta), FIELD(letterDist), ORDER(-10));
REGISTER_COMPONENT(PolygonDiagonals, FIELD(lineWidth), FIELD(lineMaterial), ORDER(-10));
REGISTER_COMPONENT(PolygonHexDiagonals, BASE(PolygonDiagonals), ORDER(-10));

// ---- names of its parts ----

void PolygonDefinitions::OnCreate() {
    PolygonConstruction::OnCreate();
    lines = {AddFlatLine(object, "Line1", lineWidth, lineMaterial),
             AddFlatLine(object, "Line2", lineWidth, diagonalMaterial)};
    polyAngles = AddFlatArea(object, "Angles", "Angles", {internalAngleMaterial, externalAngleMaterial})->object;
}

void PolygonDefinitions::Draw(const std::vector<Vec3>& corners) {
    const auto wedges = WedgesOf(corners, angleDistFromVertex);
    // Runs on from corner 2 in the direction that leads there from corner 1. With these at (1, 0)
    // and (0, 0) and a length of 0.4, it ends at (1.4, 0).
    lines[0]->SetPoints({corners[2], corners[2] + Normalized(corners[2] - corners[1]) * lineLength});
    lines[1]->SetPoints({corners[0] + kLift, corners[3] + kLift});
    ShowWedges(*polyAngles->Get<MeshRenderer>()->mesh, wedges);
    // Moves on from the corner through the middle of the wedge, so the letter keeps its distance
    // however the angle is turned.
    const auto beyond = [&](const AngleWedge& wedge) {
        return wedge.middle + Normalized(wedge.middle - wedge.corner) * letterDist;
    };
    if (alfa) alfa->transform->SetPosition(beyond(wedges.inner));
    if (beta) beta->transform->SetPosition(beyond(wedges.outer));
}

// ---- diagonals ----

std::vector<std::pair<size_t, size_t>> PolygonDiagonals::Ends(size_t corners) const {
    std::vector<std::pair<size_t, size_t>> ends;
    // Starting two corners on leaves out the sides. Four corners give (0, 2) and (1, 3), while (0,
    // 3) is dropped as the closing side. Adding to i, not subtracting from the count, keeps small
    // counts from wrapping around.
    for (size_t i = 0; i + 2 < corners; ++i) {
        for (size_t j = i + 2; j < corners; ++j) {
            if (i > 0 || j + 1 < corners) ends.emplace_back(i, j);  // the first and the last corner have a side
        }
    }
    return ends;
}

std::vector<std::pair<size_t, size_t>> PolygonHexDiagonals::Ends(size_t corners) const {
    if (corners != 6) return {};
    return {{0, 3}, {1, 4}, {2, 5}};
}

void PolygonDiagonals::OnCreate() {
    PolygonConstruction::OnCreate();
    if (!mesh) return;
    // Line i belongs to pair i; Draw finds its lines by that index alone.
    for (const auto& [from, to] : Ends(mesh->Corners().size())) {
        lines.push_back(AddFlatLine(mesh->vertexes[from], "Diagonal", lineWidth, lineMaterial));
    }
}

void PolygonDiagonals::Draw(const std::vector<Vec3>& corners) {
    const auto ends = Ends(corners.size());
    for (size_t i = 0; i < ends.size(); ++i) {
        lines[i]->SetPoints({corners[ends[i].first] + kLift, corners[ends[i].second] + kLift});
    }
}
