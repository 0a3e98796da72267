// How strokes are cut where the learner's eraser passes.
#include <algorithm>
#include <cmath>

#include "foundation/scene/math3d.h"
#include "scene_lessons/interface/annotations/strokes.h"

using Strokes = AnnotationLineRendererMk2;
using Stroke = Strokes::PointSequence;
using InterPoint = Strokes::InterPoint;

// `::` reaches the free function, which this method's own name hides.
float InterPoint::Distance() const { return ::Distance(point, parent->points[size_t(idPoint)]); }

// Orders hits along the stroke: by segment, then by the way from its first point. It reads the
// parent's points, so sort before these are cleared.
bool InterPoint::operator<(const InterPoint& other) const {
    return idPoint != other.idPoint ? idPoint < other.idPoint : Distance() < other.Distance();
}

// ---- all strokes ----

// The eraser is as large as the learner sees it, and each stroke may be seen at another zoom than it is kept.
void Strokes::EraseLinePlaneByPoints(Vec3 start, Vec3 end, Vec3 depth, float range) {
    // Written as !(range > 0) so that NaN is turned away, too.
    if (!(range > 0) || !IsFinite(start) || !IsFinite(end)) return;
    Pieces pieces;
    for (const auto& line : lines) {
        // Points are kept without the zoom, so the eraser is brought to their scale: at zoom 2 a
        // range of 0.1 becomes 0.05. Pieces are gathered apart because `lines` must not grow while
        // it is walked.
        const Pieces left = line->RemoveNearLine(line->RemoveZoom(start), line->RemoveZoom(end), depth, range / line->viewZoom);
        pieces.insert(pieces.end(), left.begin(), left.end());
    }
    KeepPieces(pieces, range);
}

void Strokes::EraseLinePlane(Vec3 start, Vec3 end, Vec3 normal, float range) {
    const float way = Distance(start, end);
    // Without a way there is no direction to stretch, and range / way would divide by zero.
    if (!(way > 0) || !(range > 0)) return;
    if (way < range) {
        // Stretched about its middle to the length of `range`: a way of 0.1 with range 0.5 gets a
        // half of 0.25 to each side.
        const Vec3 middle = (start + end) * 0.5f, half = (end - start) * (range / way * 0.5f);
        start = middle - half;
        end = middle + half;
    }
    // `normal` must have length 1, as the rectangle reaches `range` to each side of the way.
    const Vec3 side = normal * range;
    Pieces pieces;
    for (const auto& line : lines) {
        // The corners go round the rectangle in order. The tests below take their edges from
        // neighbouring corners, so another order would break them.
        const Pieces left = line->RemoveOnBounds(line->RemoveZoom(start + side), line->RemoveZoom(end + side),
                                                 line->RemoveZoom(end - side), line->RemoveZoom(start - side));
        pieces.insert(pieces.end(), left.begin(), left.end());
    }
    KeepPieces(pieces, range);
}

void Strokes::KeepPieces(const Pieces& pieces, float range) {
    for (const auto& piece : pieces) {
        // The length as seen decides: at zoom 2 a kept length of 0.05 counts as 0.1. This also
        // drops the slivers and single points that the cutting leaves behind. Survivors go to the
        // end of `lines`, and UpdateLines then draws them and removes the strokes that were
        // emptied.
        if (piece->length * piece->viewZoom >= range) lines.push_back(piece);
    }
    UpdateLines();
}

// ---- pieces ----

std::shared_ptr<Stroke> Stroke::NewPiece(Pieces& pieces) const {
    return pieces.emplace_back(std::make_shared<PointSequence>(width, thisMaterial, parent, viewZoom));
}

// Both ends are included; with first > last nothing is added. PutPoint leaves out a point that
// coincides with the cut before it.
void Stroke::AddPoints(PointSequence& piece, int first, int last) const {
    for (int i = first; i <= last; ++i) piece.PutPoint(points[size_t(i)]);
}

// ---- what may be met, found cheaply ----

Stroke::Segments Stroke::LinesAbove(Vec3 planePoint, Vec3 planeNormal, const Segments& subset) const {
    // As Math3d::PointAbovePlane, which works out the angle, too: this runs for every point of every stroke.
    const auto isAbove = [&](int i) { return glm::dot(points[size_t(i)] - planePoint, planeNormal) < 0; };
    Segments above;
    int last = -1;
    bool lastIsAbove = false;
    for (const int i : subset) {
        // Neighbouring segments share a point, so its side is worked out once: in {3, 4, 7}
        // segment 4 takes over the result of 3, but 7 starts afresh.
        const bool begins = i == last ? lastIsAbove : isAbove(i);
        last = i + 1;
        lastIsAbove = isAbove(last);
        // One end on the inner side is enough, since the segment may cross the plane.
        if (begins || lastIsAbove) above.push_back(i);
    }
    return above;
}

Stroke::Segments Stroke::SelectSegmentsBounds(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4) const {
    // Without the max, a stroke with no points would ask for size_t(-1) segments.
    Segments segments(size_t(std::max(PointCount() - 1, 0)));
    for (size_t i = 0; i < segments.size(); ++i) segments[i] = int(i);
    // Each plane stands on a corner, at right angles to the edge that leaves it, and the inner
    // side is where its normal points away. What passes all four may still miss the rectangle near
    // a corner, so these are only candidates.
    segments = LinesAbove(p1, p1 - p2, segments);
    segments = LinesAbove(p2, p2 - p3, segments);
    segments = LinesAbove(p3, p3 - p4, segments);
    return LinesAbove(p4, p4 - p1, segments);
}

// ---- along a way ----

void Stroke::NearPoint(Vec3 target, Vec3 depth, float dist, const Segments& subset, std::vector<InterPoint>& hits) const {
    const Vec3 view = Normalized(depth);
    for (const int i : subset) {
        const Vec3 from = points[size_t(i)], to = points[size_t(i) + 1];
        // Most are too far away: the lines pass each other at this distance, times the length of `across`.
        const Vec3 across = glm::cross(from - to, view);
        // `apart` is the distance times the length of `across`, so comparing squares spares a root
        // and a division. The 1.01 leaves room for rounding, and the exact test follows below.
        const float apart = glm::dot(from - target, across);
        if (apart * apart > dist * dist * glm::dot(across, across) * 1.01f) continue;
        Vec3 onStroke, onView;
        if (!Math3d::ClosestPointsOnTwoLines(onStroke, onView, from, Normalized(from - to), target, view)) {
            // With no closest points to be had, the middle stands for both. Their distance is then
            // 0, so the segment counts as hit.
            onStroke = onView = (from + to) * 0.5f;
        }
        // The point is found on the segment's whole line and may lie beyond its ends; CutTowards
        // deals with that.
        if (Distance(onStroke, onView) < dist) hits.push_back({this, i, onStroke});
    }
}

// From a hit towards one end of its segment, but no farther.
static Vec3 CutTowards(Vec3 hit, Vec3 end, Vec3 otherEnd, float range) {
    // With range 0.1, a hit at 0.05 on a segment from 0 to 0.1 would be cut at -0.05, which is
    // outside, so the cut is made at 0.
    const Vec3 cut = hit - Normalized(hit - end) * range;
    return Math3d::PointWithin(cut, end, otherEnd) ? cut : end;
}

// Picks candidate segments by a rectangle round the way, collects hits from targets along it,
// sorts them along the stroke and writes a piece for each gap between erased stretches. Short
// pieces are returned as well; KeepPieces sorts them out.
Stroke::Pieces Stroke::RemoveNearLine(Vec3 p1, Vec3 p2, Vec3 depth, float range) {
    // A little beyond both ends: else a stroke on which one movement ends and the next begins would slip between them.
    const Vec3 along = Normalized(p2 - p1), side = Cross(along, Normalized(depth)) * range, beyond = along * (range * 0.01f);
    const Vec3 first = p1 - beyond, last = p2 + beyond;
    const Segments candidates = SelectSegmentsBounds(first - side, last - side, last + side, first + side);
    if (candidates.empty()) return {};

    std::vector<InterPoint> hits;
    // Targets lie no farther apart than `range`, so no gap opens between them: a way of 0.25 with
    // range 0.1 takes 3 steps and 4 targets.
    const int steps = std::max(1, int(std::ceil(Distance(p1, p2) / range)));
    for (int k = 0; k <= steps; ++k) NearPoint(p1 + (p2 - p1) * (float(k) / float(steps)), depth, range, candidates, hits);
    if (hits.empty()) return {};
    // Hits come in the order of the eraser's way, but the walk below needs that of the stroke.
    std::ranges::sort(hits, std::less<>());

    Pieces pieces;
    int former = -1;  // the segment where the last erased stretch ended, and its end
    Vec3 formerEnd(0);
    for (const InterPoint& hit : hits) {
        const int i = hit.idPoint;
        const Vec3 from = points[size_t(i)], to = points[size_t(i) + 1], cutIn = CutTowards(hit.point, from, to, range);
        // Further hits on one segment, and cuts within a tenth of the range of the former end,
        // continue the same erased stretch. The first hit always closes a piece, which starts at
        // the stroke's first point.
        if (former < 0 || (i != former && Distance(cutIn, formerEnd) > range / 10)) {
            const auto piece = NewPiece(pieces);
            if (former >= 0) piece->PutPoint(formerEnd);
            // The whole points between two stretches: from the one after the former segment's
            // start to the start of this segment.
            AddPoints(*piece, former + 1, i);
            piece->PutPoint(cutIn);
        }
        former = i;
        formerEnd = CutTowards(hit.point, to, from, range);
    }
    const auto rest = NewPiece(pieces);
    rest->PutPoint(formerEnd);
    AddPoints(*rest, former + 1, PointCount() - 1);
    // Emptiness tells UpdateLines to drop the stroke. The hits point into these points, so this
    // comes last.
    points.clear();
    return pieces;
}

// ---- inside a rectangle ----

void Stroke::Intersections(Vec3 start, Vec3 end, Vec3 normal, const Segments& subset, std::vector<InterPoint>& hits) const {
    for (const int i : subset) {
        const Vec3 from = points[size_t(i)], to = points[size_t(i) + 1];
        Vec3 hit;
        if (!Math3d::LinePlaneIntersection(hit, from, from - to, normal, start)) continue;
        // The plane is endless, so the hit must lie on the rectangle's edge as well as on the
        // segment.
        if (Math3d::PointWithin(hit, start, end) && Math3d::PointWithin(hit, from, to)) hits.push_back({this, i, hit});
    }
}

// Where the stroke really goes in or out: a segment that only touches a corner does neither.
std::vector<InterPoint> Stroke::Crossings(const Vec3 (&corners)[4], const Segments& candidates) const {
    std::vector<InterPoint> found;
    for (size_t i = 0; i < 4; ++i) {
        const Vec3 from = corners[i], to = corners[(i + 1) % 4], next = corners[(i + 2) % 4];
        // In a rectangle the next edge stands at right angles to this one and so serves as the
        // normal of its plane.
        Intersections(from, to, to - next, candidates, found);
    }
    std::ranges::sort(found, std::less<>());

    const auto isInside = [&](int i) { return Math3d::InsideBox(points[size_t(i)], corners[0], corners[1], corners[2], corners[3]); };
    std::vector<InterPoint> kept;
    for (size_t k = 0; k < found.size(); ++k) {
        const int segment = found[k].idPoint;
        const bool isLast = k + 1 == found.size();
        const bool followsOther = k > 0 && found[k - 1].idPoint != segment;
        const bool isAlone = isLast ? k == 0 || followsOther : followsOther && found[k + 1].idPoint != segment;
        // Two crossings on one segment are kept though both its ends may lie outside: it goes in
        // and out again.
        if (!isAlone || isInside(segment) != isInside(segment + 1)) kept.push_back(found[k]);
    }
    return kept;
}

// Walks along the stroke and changes between outside and inside at each crossing; only the outside
// parts become pieces.
Stroke::Pieces Stroke::RemoveOnBounds(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4) {
    const Segments candidates = SelectSegmentsBounds(p1, p2, p3, p4);
    if (candidates.empty()) return {};
    const std::vector<InterPoint> crossings = Crossings({p1, p2, p3, p4}, candidates);
    if (crossings.empty()) {
        if (int(candidates.size()) == PointCount() - 1) points.clear();  // all of it lies inside
        return {};
    }

    Pieces pieces;
    std::shared_ptr<PointSequence> open;
    // If the first segment is no candidate, its first point can't lie inside. Otherwise that point
    // decides whether a piece is open at the start.
    if (candidates.front() != 0 || !Math3d::InsideBox(points[0], p1, p2, p3, p4)) open = NewPiece(pieces);
    int next = 0;
    for (const InterPoint& crossing : crossings) {
        // For a stroke from -1 to 1 with a point at each tenth and a rectangle from -0.25 to 0.25,
        // the first piece takes points 0 to 7 and the cut at -0.25. The second starts at 0.25 and
        // takes points 13 to 20.
        if (open) {
            AddPoints(*open, next, crossing.idPoint);
            open->PutPoint(crossing.point);
            open = nullptr;
        } else {
            open = NewPiece(pieces);
            open->PutPoint(crossing.point);
        }
        next = crossing.idPoint + 1;
    }
    if (open) AddPoints(*open, next, PointCount() - 1);
    points.clear();
    return pieces;
}
