/*
 * Checks the geometry and the tween curves against values worked out by hand. Positions are
 * compared through ExpectAt with a tolerance of a thousandth, while results that must be reset are
 * compared with zero exactly. Only the test of looking up needs a Stage, since it turns a real
 * object.
 */
#include "foundation/scene/math3d.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "foundation/scene/tweener.h"

static void ExpectAt(Vec3 found, Vec3 expected) {
    EXPECT_LT(Distance(found, expected), 1e-3f) << found.x << " " << found.y << " " << found.z;
}

TEST(Math3d, FindsPointsOnLinesPlanesAndSpheres) {
    ExpectAt(Math3d::ProjectQintoAB({0, 5, 0}, {0, 0, 0}, {10, 0, 0}), {0, 0, 0});

    Vec3 a, b;
    // One line runs along x, the other along z at x 1 and height 4, so the nearest points lie
    // right above each other. Neither direction has length 1, which must not change the result.
    ASSERT_TRUE(Math3d::ClosestPointsOnTwoLines(a, b, {-3, 0, 0}, {2, 0, 0}, {1, 4, -5}, {0, 0, 0.5f}));
    ExpectAt(a, {1, 0, 0});
    ExpectAt(b, {1, 4, 0});
    // Both points still hold the last answer here, so the zero below proves that a failed call
    // clears them.
    EXPECT_FALSE(Math3d::ClosestPointsOnTwoLines(a, b, {0, 1, 0}, {1, 0, 0}, {5, 0, 0}, {-2, 0, 0}));
    EXPECT_EQ(b, Vec3(0));

    // The line and the normal have lengths 3 and 5 to show that only their directions count.
    ASSERT_TRUE(Math3d::LinePlaneIntersection(a, {1, 10, 2}, {0, 3, 0}, {0, 5, 0}, {9, 4, 9}));
    ExpectAt(a, {1, 4, 2});
    EXPECT_FALSE(Math3d::LinePlaneIntersection(a, {1, 10, 2}, {1, 0, 0}, {0, 5, 0}, {9, 4, 9}));
    EXPECT_EQ(a, Vec3(0));

    // Both points lie inside the sphere and only 0.1 apart, so the hits are found on the endless
    // line. The first one lies beyond p1, which here is the side of lesser x.
    ASSERT_TRUE(Math3d::LineSphereIntersect({0, 0, 0}, 2, {1, 0, 0}, {1.1f, 0, 0}, a, b));
    ExpectAt(a, {-2, 0, 0});
    ExpectAt(b, {2, 0, 0});
    EXPECT_FALSE(Math3d::LineSphereIntersect({0, 3, 0}, 2, {1, 0, 0}, {2, 0, 0}, a, b));
}

TEST(Math3d, ARouteGoesAroundTheSphere) {
    // The straight way passes the centre at a distance of 1, well inside the radius of 4.
    const Vec3 start(-10, 0, 1), end(10, 0, 1), centre(0);
    for (float share = 0; share <= 1; share += 0.05f) {
        EXPECT_GT(Distance(Math3d::FindSphereCirclePath(start, end, centre, 4, share), centre), 3.99f) << share;
    }
    // Adding 0.05 repeatedly may not land on exactly 1, so both ends are checked separately, along
    // with a share beyond the end.
    ExpectAt(Math3d::FindSphereCirclePath(start, end, centre, 4, 0), start);
    ExpectAt(Math3d::FindSphereCirclePath(start, end, centre, 4, 1), end);
    ExpectAt(Math3d::FindSphereCirclePath(start, end, centre, 4, 1.5f), end);
    // Halfway is the middle of the arc, at about z 4.
    EXPECT_GT(Math3d::FindSphereCirclePath(start, end, centre, 4, 0.5f).z, 3.9f);  // on the side it passes anyway

    // These cases leave before any tangent is calculated: the first four return the middle of the
    // way, the last one its start, because 4 / 4.05 is above 0.97.
    const struct { const char* what; Vec3 from, to, expected; } straight[] = {
        {"from inside", {1, 0, 0}, {9, 0, 0}, {5, 0, 0}},
        {"no way at all", {9, 0, 0}, {9, 0, 0.0005f}, {9, 0, 0.00025f}},
        {"past it", {-10, 5, 0}, {10, 5, 0}, {0, 5, 0}},
        {"before it", {-10, 0, 0}, {-6, 0, 0}, {-8, 0, 0}},
        {"close to it", {-4.05f, 0, 0}, {9, 0, 0}, {-4.05f, 0, 0}},
    };
    for (const auto& c : straight) {
        SCOPED_TRACE(c.what);
        ExpectAt(Math3d::FindSphereTgAproxHor(c.from, c.to, centre, 4), c.expected);
    }
    // Without an arc the two straight parts are left.
    ExpectAt(Math3d::CalculateRoutePoint({0, 0, 0}, {2, 0, 0}, {2, 5, 0}, {2, 0, 0}, {2, 0, 2}, 0.75f), {2, 0, 1});
    // The share ends exactly where the first part does, so the arc branch must cope with an arc of
    // no length.
    ExpectAt(Math3d::CalculateRoutePoint({0, 0, 0}, {2, 0, 0}, {2, 5, 0}, {2, 0, 0}, {2, 0, 2}, 0.5f), {2, 0, 0});
}

TEST(Math3d, TellsSides) {
    EXPECT_TRUE(Math3d::PointAbovePlane({0, -1, 0}, {5, 0, 0}, kUp));  // away from the normal
    EXPECT_FALSE(Math3d::PointAbovePlane({0, 1, 0}, {5, 0, 0}, kUp));
    // A point in the plane itself does not count as above it.
    EXPECT_FALSE(Math3d::PointAbovePlane({7, 0, 3}, {5, 0, 0}, kUp));
    EXPECT_FALSE(Math3d::PointAbovePlane({5, 0, 0}, {5, 0, 0}, kUp));
    EXPECT_TRUE(Math3d::SegmentCrossPlane({0, 1, 0}, {0, -1, 0}, Vec3(0), kUp));
    EXPECT_FALSE(Math3d::SegmentCrossPlane({0, 1, 0}, {0, 2, 0}, Vec3(0), kUp));

    const Vec3 corners[] = {{0, 0, 0}, {4, 0, 0}, {4, 2, 0}, {0, 2, 0}};
    // The depth of 50 is ignored; only the position over the rectangle matters.
    EXPECT_TRUE(Math3d::InsideBox({1, 1, 50}, corners[0], corners[1], corners[2], corners[3]));
    EXPECT_FALSE(Math3d::InsideBox({5, 1, 0}, corners[0], corners[1], corners[2], corners[3]));
    EXPECT_FALSE(Math3d::InsideBox({1, -1, 0}, corners[0], corners[1], corners[2], corners[3]));

    EXPECT_TRUE(Math3d::PointWithin({0, 0, 0}, {0, 0, 0}, {10, 0, 0}));
    EXPECT_TRUE(Math3d::PointWithin({5, 0.1f, 0}, {0, 0, 0}, {10, 0, 0}));
    // The detour is 2 + 12 for a segment of 10, a ratio of about 0.71.
    EXPECT_FALSE(Math3d::PointWithin({12, 0, 0}, {0, 0, 0}, {10, 0, 0}));
    EXPECT_FALSE(Math3d::PointWithin({1, 0, 0}, {0, 0, 0}, {0, 0, 0}));

    // The segments are apart in z but cross at x 1, y 1 when seen along z. In the next case the
    // second one stands at x 3, past the end of the first.
    EXPECT_TRUE(Math3d::Intersect({0, 0, 0}, {2, 2, 9}, {0, 2, 5}, {2, 0, 1}));
    EXPECT_FALSE(Math3d::Intersect({0, 0, 0}, {2, 2, 0}, {3, 0, 0}, {3, 9, 0}));
}

TEST(Math3d, TellsHowFarSomethingLooksUp) {
    Stage stage;
    auto* eye = SceneObject::Create("Eye")->transform;
    // A positive turn about x looks down, hence the opposite signs. The turns by 90 leave no level
    // direction, and the last case is rolled onto its back.
    const struct { Vec3 euler; float up; } cases[] = {
        {{0, 40, 0}, 0}, {{-30, 70, 0}, 30}, {{90, 0, 0}, -90}, {{-90, 0, 0}, 90}, {{30, 0, 0}, -30}, {{-30, 0, 180}, 150}};
    for (const auto& c : cases) {
        eye->SetEuler(c.euler);
        EXPECT_NEAR(Math3d::RotationFromYPlane(*eye), c.up, 0.01f) << c.euler.x;
    }
}

TEST(Tweener, MapsTimeToWay) {
    // Times outside 0 to 1 are included on purpose: the sine and quadratic curves hold their end
    // values there, while EaseTween is expected to give 0.8 at 2.
    const struct { float (*tween)(float); float time, way; } cases[] = {
        {&Tweener::SenoidalTween, 0, 0},   {&Tweener::SenoidalTween, 0.5f, 0.5f}, {&Tweener::SenoidalTween, 4, 1},
        {&Tweener::SenoidalTween, -3, 0},  {&Tweener::EaseTween, 0.5f, 0.5f},     {&Tweener::EaseTween, 2, 0.8f},
        {&Tweener::QuadraticTween, 0.5f, 0.25f}, {&Tweener::QuadraticTween, 3, 1}, {&Tweener::InverseQuadraticTween, 0.25f, 0.5f},
        {&Tweener::InverseQuadraticTween, -1, 0}};
    for (const auto& c : cases) EXPECT_NEAR(c.tween(c.time), c.way, 1e-6f) << c.time;
}
