#include <gtest/gtest.h>

#include "engine/math/color.h"
#include "engine/math/rotation.h"
#include "engine/math/shapes.h"
#include "engine/math/stable_euler.h"

TEST(Rotation, TurnsTheWayTheLeftHandSays) {
    EXPECT_TRUE(Near(FromEuler({0, 90, 0}) * kForward, kRight));
    EXPECT_TRUE(Near(FromEuler({0, 0, 90}) * kRight, kUp));
    EXPECT_TRUE(Near(FromEuler({90, 0, 0}) * kForward, -kUp));
    EXPECT_TRUE(Near(FromEuler({0, 90, 90}) * kRight, kUp)) << "z turns before y";
    EXPECT_TRUE(Near(LookAlong({3, 0, 0}) * kForward, kRight));
    EXPECT_EQ(LookAlong(Vec3(0)), kNoRotation);
}

TEST(Rotation, EulerAnglesReadBackAsTheSameTurn) {
    for (Vec3 angles : {Vec3(10, 20, 30), Vec3(-80, 190, 5), Vec3(90, 40, 0), Vec3(-90, 300, 0), Vec3(0, 0, 359)}) {
        const Quat turn = FromEuler(angles);
        EXPECT_LT(AngleBetween(FromEuler(ToEuler(turn)), turn), 0.1f) << angles.x << " " << angles.y << " " << angles.z;
    }
}

TEST(Rotation, APoseKeepsItsNumbersUntilItChanges) {
    for (Vec3 angles : {Vec3(10, -30, 350), Vec3(90, 40, 15), Vec3(89.97f, 20, 7), Vec3(0, 360, 0), Vec3(200, 0, 0)}) {
        const Quat parent = FromEuler({12, 34, 56}), read = glm::inverse(parent) * (parent * FromEuler(angles));
        EXPECT_EQ(StableEuler(read, angles), angles);
        EXPECT_NE(StableEuler(FromEuler(angles + Vec3(0, 0, 0.01f)), angles), angles);
    }
}

TEST(Vector, ShortVectorsHaveNoDirection) {
    EXPECT_EQ(Normalized(Vec3(1e-5f, 0, 0)), Vec3(0));
    EXPECT_EQ(AngleBetween(Vec3(0), kUp), 0);
    EXPECT_TRUE(Near(TurnTowards(kForward, kRight, 90), kRight));
    EXPECT_NEAR(AngleBetween(TurnTowards(kForward, -kForward, 30), kForward), 30, 0.01f);
}

TEST(Color, ReadsWhatAuthorsWrite) {
    const struct { const char* text; std::optional<Color> color; } cases[] = {
        {"#f00", Color{1, 0, 0, 1}},         {"#00ff0080", Color{0, 1, 0, 128 / 255.f}},
        {" White ", Color{1, 1, 1, 1}},      {"#12345", std::nullopt},
        {"#ggg", std::nullopt},              {"", std::nullopt},
    };
    for (const auto& c : cases) EXPECT_EQ(ParseColor(c.text), c.color) << c.text;
    EXPECT_EQ(FormatColor(*ParseColor("#0B6B75")), "#0B6B75FF");
}

TEST(Shapes, PlaneIsMissedFromBehindAndAlongside) {
    const Plane floor;
    EXPECT_EQ(floor.Hit({{0, 2, 0}, -kUp}), 2);
    EXPECT_FALSE(floor.Hit({{0, 2, 0}, kUp}));
    EXPECT_FALSE(floor.Hit({{0, 2, 0}, kRight}));
}
