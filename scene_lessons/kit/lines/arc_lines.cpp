/*
 * Samples curves and hands their points to the line renderer held in lineDraw. Reload checks that
 * enough points are given, calls PrepareLine and then UpdatePoints, which works out the whole
 * curve from the current positions and does nothing while lineDraw is unset. One class draws a
 * single curve; the other joins a sector for each pair of neighbouring guides, with CalcTang
 * giving the points they lean towards.
 */
#include "scene_lessons/kit/lines/arc_lines.h"

#include <algorithm>

#include "scene_lessons/basics/bezier.h"

REGISTER_COMPONENT(DrawArcLine, BASE(SceneLine), FIELD(B), FIELD(C), FIELD(pointCount), ORDER(100), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DrawArcLineSeq, BASE(SceneLine), FIELD(guides), FIELD(sectorPointCount), FIELD(curvature), FIELD(absoluteCurve),
                   ORDER(100), OPEN_TO_CONTENT);

// ---- one curve ----

void DrawArcLine::Reload() {
    if (!B || !C) return LogInfo("One of the required points ( B or C) is missing");
    PrepareLine();
    UpdatePoints();
}

void DrawArcLine::UpdatePoints() {
    if (!lineDraw || !B || !C || pointCount < 1) return;
    const Vec3 from = transform->Position(), towards = B->Position(), to = C->Position();
    std::vector<Vec3> points;
    // Both ends count, so pointCount segments take one point more: 2 gives the parameters 0, 0.5
    // and 1.
    for (int i = 0; i <= pointCount; ++i) points.push_back(Bezier::Calculate(from, towards, to, float(i) / float(pointCount)));
    ShowLook(Distance(towards, to));
    lineDraw->SetPoints(points);
}

// ---- through guides ----

std::vector<Vec3> DrawArcLineSeq::Places() const {
    std::vector<Vec3> places;
    for (const auto& guide : guides) {
        // An empty guide is skipped, and its neighbours are joined directly.
        if (guide) places.push_back(guide->Position());
    }
    return places;
}

void DrawArcLineSeq::Reload() {
    if (Places().size() < 2) return LogInfo("Not Enought points");
    PrepareLine();
    UpdatePoints();
}

Vec3 DrawArcLineSeq::CalcTang(Vec3 a, Vec3 b, Vec3 c) const {
    const Vec3 before = Normalized(b - a), after = Normalized(c - b);
    // Where two points coincide there is no direction, so the curve leans on b itself. This
    // happens at both ends of the line.
    if (before == Vec3(0) || after == Vec3(0)) return b;
    // For (0,0,0), (1,0,0), (1,4,0) and a curvature of 0.25 the lean is 0.25 * 4 = 1 along the
    // diagonal; as an absolute length it is 0.25.
    return b + Normalized(before + after) * (absoluteCurve ? curvature : curvature * Distance(b, c));
}

void DrawArcLineSeq::UpdatePoints() {
    const std::vector<Vec3> places = Places();
    if (!lineDraw || places.size() < 2) return;
    const int last = int(places.size()) - 1;
    const auto at = [&](int i) { return places[size_t(std::clamp(i, 0, last))]; };  // both ends count twice
    std::vector<Vec3> points;
    for (int i = 0; i < last; ++i) {
        // The second call takes the guides in reverse, so that its point lies on this sector's
        // side of guide i + 1.
        const Vec3 leaving = CalcTang(at(i - 1), at(i), at(i + 1)), coming = CalcTang(at(i + 2), at(i + 1), at(i));
        const auto sector = Bezier::Bezier4({at(i), leaving, coming, at(i + 1)}, sectorPointCount);
        // Later sectors leave out their first point, which the one before has already added.
        if (!sector.empty()) points.insert(points.end(), sector.begin() + (i > 0), sector.end());
    }
    ShowLook(Distance(places.front(), places.back()));
    lineDraw->SetPoints(points);
}
