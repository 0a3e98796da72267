/*
 * Cuts an outline by taking ears off it: a corner whose triangle with its neighbours turns
 * clockwise and holds no other corner is split off, until fewer than three corners remain. A piece
 * may first grow into a convex fan. The cutting rests on the signs of PMSquare, so an outline that
 * runs the other way is turned round before. Whether an outline meets itself is a separate
 * question, which the cutting doesn't ask.
 */
#include "simulations/math/polygons/triangulator.h"

#include <algorithm>
#include <cmath>

using Points = PolygonTriangulator::Points;

// ---- areas ----

float PolygonTriangulator::PMSquare(PointF p1, PointF p2, PointF p3) {
    // Positive for a clockwise turn: (0, 0), (0, 1), (1, 0) give 1 * 1 - 0 * 0 = 1, twice the
    // triangle's area.
    return (p3.X - p1.X) * (p2.Y - p1.Y) - (p2.X - p1.X) * (p3.Y - p1.Y);
}

float PolygonTriangulator::PMSquare(PointF p1, PointF p2) {
    return p2.X * p1.Y - p1.X * p2.Y;
}

float PolygonTriangulator::Square(const Points& polygon) {
    if (polygon.size() < 3) return 0;
    float sum = 0;
    for (size_t i = 0; i + 1 < polygon.size(); ++i) sum += PMSquare(polygon[i], polygon[i + 1]);
    return sum + PMSquare(polygon.back(), polygon.front());
}

// ---- pieces ----

bool PolygonTriangulator::Intersect(const Points& polygon, size_t vertex1Ind, size_t vertex2Ind, size_t vertex3Ind) {
    const PointF p = polygon[vertex1Ind], q = polygon[vertex2Ind], r = polygon[vertex3Ind];
    for (size_t i = 0; i < polygon.size(); ++i) {
        if (i == vertex1Ind || i == vertex2Ind || i == vertex3Ind) continue;
        const float s1 = PMSquare(p, q, polygon[i]), s2 = PMSquare(q, r, polygon[i]);
        if ((s1 < 0 && s2 > 0) || (s1 > 0 && s2 < 0)) continue;
        const float s3 = PMSquare(r, p, polygon[i]);
        if ((s2 >= 0 && s3 >= 0) || (s2 <= 0 && s3 <= 0)) return true;
    }
    return false;
}

static bool IsEar(const Points& work, size_t at) {
    const size_t next = (at + 1) % work.size(), last = (at + 2) % work.size();
    // Zero is let through, so a corner on a straight side can go as a flat triangle.
    return PolygonTriangulator::PMSquare(work[at], work[next], work[last]) >= 0 &&
           !PolygonTriangulator::Intersect(work, at, next, last);
}

// Adds corners to the triangle at `at` as long as the piece stays convex and empty; returns the last one inside it.
static size_t GrowFan(const Points& work, size_t at, Points& piece) {
    const size_t size = work.size(), first = (at + 1) % size;
    size_t inner = first;
    while (true) {
        const size_t corner = (inner + 1) % size, next = (inner + 2) % size;
        // The piece ends when the ring is used up, when the turn at the present corner isn't
        // clockwise, when another corner lies in the new triangle, or when the next corner falls
        // behind the first side, which would make the piece hollow where it starts.
        const bool ends = next == at || PolygonTriangulator::PMSquare(work[inner], work[corner], work[next]) <= 0 ||
                          PolygonTriangulator::Intersect(work, at, corner, next) ||
                          PolygonTriangulator::PMSquare(work[at], work[first], work[next]) < 0;
        // In a square cut from corner 0, corner 3 joins, then the next one is 0 again and 2 is
        // returned: 1 and 2 can go.
        if (ends) return inner;
        piece.push_back(work[next]);
        inner = corner;
    }
}

static void RemoveBetween(Points& work, size_t at, size_t inner) {
    const auto begin = work.begin();
    if (inner > at) {
        work.erase(begin + std::ptrdiff_t(at + 1), begin + std::ptrdiff_t(inner + 1));
    } else {
        // The range wraps round the end: of 5 corners with at 3 and inner 0, first 4 goes and then
        // 0. The back has to go first, as erasing the front shifts the indices.
        work.erase(begin + std::ptrdiff_t(at + 1), work.end());
        work.erase(work.begin(), work.begin() + std::ptrdiff_t(inner + 1));
    }
}

std::vector<Points> PolygonTriangulator::Triangulate(const Points& Polygon, bool triangulate) {
    std::vector<Points> pieces;
    Points work = Polygon;
    if (Square(work) < 0) std::ranges::reverse(work);
    size_t at = 0;
    while (work.size() >= 3) {
        size_t tried = 0;
        while (tried < work.size() && !IsEar(work, at)) at = (at + 1) % work.size(), ++tried;
        if (tried == work.size()) break;  // corners on one line or one point have none

        const size_t tip = (at + 1) % work.size();
        Points& piece = pieces.emplace_back(Points{work[at], work[tip], work[(at + 2) % work.size()]});
        RemoveBetween(work, at, triangulate ? tip : GrowFan(work, at, piece));
        if (!work.empty()) at = (at + 1) % work.size();
    }
    return pieces;
}

// ---- crossings ----

// A point of the line through a and b: whether it is on the segment. Along its longer side rounding doesn't count.
static bool IsOnSegment(PointF point, PointF a, PointF b) {
    const bool isLevel = std::abs(b.X - a.X) >= std::abs(b.Y - a.Y);
    const auto [low, high] = isLevel ? std::minmax({a.X, b.X}) : std::minmax({a.Y, b.Y});
    const float place = isLevel ? point.X : point.Y;
    return place >= low && place <= high;
}

int PolygonTriangulator::LineIntersect(PointF A1, PointF A2, PointF B1, PointF B2, PointF& O) {
    const float eA = A2.Y - A1.Y, fA = A1.X - A2.X, gA = -(eA * A1.X + fA * A1.Y);
    const float eB = B2.Y - B1.Y, fB = B1.X - B2.X, gB = -(eB * B1.X + fB * B1.Y);
    const float d = fA * eB - eA * fB;
    // O stays as it was for parallel lines, even where they cover each other.
    if (d == 0) return -1;
    O = {(gA * fB - fA * gB) / d, (eA * gB - gA * eB) / d};
    // A corner right on a level or an upright edge has to meet it in spite of rounding.
    if (fA == 0) O.X = A1.X;
    if (fB == 0) O.X = B1.X;
    if (eA == 0) O.Y = A1.Y;
    if (eB == 0) O.Y = B1.Y;
    return IsOnSegment(O, A1, A2) && IsOnSegment(O, B1, B2) ? 1 : 0;
}

int PolygonTriangulator::SelfIntersection(const Points& polygon) {
    const size_t n = polygon.size();
    if (n < 3) return 0;
    PointF meeting;
    const auto meet = [&](size_t i, size_t j) {
        return LineIntersect(polygon[i], polygon[i + 1], polygon[j], polygon[(j + 1) % n], meeting) == 1;
    };
    for (size_t i = 0; i + 1 < n; ++i) {
        for (size_t j = i + 2; j + 1 < n; ++j) {
            if (meet(i, j)) return 1;
        }
    }
    // The closing side has the first side and the one before it as neighbours, so these are left
    // out: with 5 corners, side 4 is checked against 1 and 2.
    for (size_t i = 1; i + 2 < n; ++i) {
        if (meet(i, n - 1)) return 1;
    }
    return -1;
}
