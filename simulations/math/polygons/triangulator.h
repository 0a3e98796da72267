#pragma once
#include <cstddef>
#include <vector>

struct PointF {
    float X = 0, Y = 0;
    bool operator==(const PointF&) const = default;
};

// Cuts outlines into pieces, and tells whether they cross themselves. The y axis points up; all areas are those of
// parallelograms, positive for clockwise turns.
class PolygonTriangulator {
public:
    using Points = std::vector<PointF>;

    // Clockwise triangles, or else convex pieces. What is left of an outline whose corners lie on one line stays out.
    static std::vector<Points> Triangulate(const Points& Polygon, bool triangulate);

    static float Square(const Points& polygon);  // twice its area
    static float PMSquare(PointF p1, PointF p2, PointF p3);
    static float PMSquare(PointF p1, PointF p2);

    // Whether another corner lies in the triangle of three, or on its edge.
    static bool Intersect(const Points& polygon, size_t vertex1Ind, size_t vertex2Ind, size_t vertex3Ind);
    // 1 where two edges meet that aren't neighbours, -1 where none do, 0 for fewer than three corners.
    static int SelfIntersection(const Points& polygon);
    // 1 where two segments meet, 0 where only their lines do, which is in O; -1 where they are parallel.
    static int LineIntersect(PointF A1, PointF A2, PointF B1, PointF B2, PointF& O);
};
