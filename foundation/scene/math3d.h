#pragma once
#include "engine/math/vector.h"

class Transform;

// Geometry of lines, planes and spheres in space.
struct Math3d {
    static Vec3 ProjectQintoAB(Vec3 q, Vec3 a, Vec3 b);  // the point nearest to q on the endless line through a and b

    // Both are zero, and the answer false, where the lines are parallel.
    static bool ClosestPointsOnTwoLines(Vec3& point1, Vec3& point2, Vec3 linePoint1, Vec3 lineVec1, Vec3 linePoint2, Vec3 lineVec2);
    static bool LinePlaneIntersection(Vec3& intersection, Vec3 linePoint, Vec3 lineVec, Vec3 planeNormal, Vec3 planePoint);
    static bool LineSphereIntersect(Vec3 center, float radius, Vec3 p1, Vec3 p2, Vec3& i1, Vec3& i2);

    // A way from one point to another that goes around a sphere instead of through it; `prop` is the share travelled.
    static Vec3 FindSphereCirclePath(Vec3 p1, Vec3 p2, Vec3 centre, float radius, float prop);
    static Vec3 FindSphereTgAproxHor(Vec3 p1, Vec3 p2, Vec3 centre, float radius);  // where it reaches the sphere
    // Straight to `startRot`, around the centre to `endRot`, straight to the end.
    static Vec3 CalculateRoutePoint(Vec3 startPoint, Vec3 startRot, Vec3 rotationCentre, Vec3 endRot, Vec3 endPoint, float prop);

    static bool PointWithin(Vec3 point, Vec3 limit1, Vec3 limit2);  // on the segment, within a small tolerance
    static bool PointAbovePlane(Vec3 point, Vec3 planePoint, Vec3 planeNormal);  // on the side away from the normal
    static bool PointWithinPlanes(Vec3 point, Vec3 planeCenter1, Vec3 planeNormal1, Vec3 planeCenter2, Vec3 planeNormal2);
    static bool InsideBox(Vec3 point, Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4);  // over a rectangle with these corners
    static bool SegmentCrossPlane(Vec3 point1, Vec3 point2, Vec3 planePoint, Vec3 planeNormal);

    static bool Ccw(Vec2 a, Vec2 b, Vec2 c);  // the three turn left
    static bool CcwY(Vec3 a, Vec3 b, Vec3 c);  // seen along y
    static bool Intersect(Vec3 a, Vec3 b, Vec3 x, Vec3 y);  // the segments ab and xy cross, seen along z
    static float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

    static float RotationFromYPlane(const Transform& target);  // degrees that it looks up
};
