/*
 * Checks the triangulator on outlines small enough to work out by hand. Cuts are judged mostly by
 * the number of pieces and their summed area, not by where they run. The crossing check is asked
 * for its three answers, then at many heights where rounding could hide a contact.
 */
#include "simulations/math/polygons/triangulator.h"

#include <gtest/gtest.h>

#include <cmath>

using Points = PolygonTriangulator::Points;

static float AreaOfAll(const std::vector<Points>& pieces) {
    float sum = 0;
    for (const Points& piece : pieces) {
        // Zero passes, since corners on a straight side or on one point give flat triangles.
        EXPECT_GE(PolygonTriangulator::Square(piece), 0) << "not clockwise";
        sum += PolygonTriangulator::Square(piece) / 2;
    }
    return sum;
}

TEST(PolygonTriangulator, CutsOutlinesIntoClockwiseTriangles) {
    // A simple outline of n corners gives n - 2 triangles, so 10 for the comb with its 12. The
    // comb's area is 5 * 3 less two gaps of 1 * 2, which is 11.
    const struct {
        const char* what;
        Points outline;
        size_t triangles;
        float area;
    } cases[] = {
        {"triangle", {{0, 0}, {4, 0}, {0, 3}}, 1, 6},
        {"arrow head with its hollow first", {{1, 1}, {0, 0}, {2, 1}, {0, 2}}, 2, 1},
        {"L", {{0, 0}, {3, 0}, {3, 1}, {1, 1}, {1, 3}, {0, 3}}, 4, 5},
        {"comb",
         {{0, 0}, {5, 0}, {5, 3}, {4, 3}, {4, 1}, {3, 1}, {3, 3}, {2, 3}, {2, 1}, {1, 1}, {1, 3}, {0, 3}},
         10,
         11},
        {"a corner on a straight side", {{0, 0}, {1, 0}, {2, 0}, {2, 2}, {0, 2}}, 3, 4},
        {"all on one line", {{0, 0}, {1, 0}, {3, 0}, {2, 0}}, 0, 0},
        {"all on one point", {{1, 1}, {1, 1}, {1, 1}, {1, 1}}, 0, 0},
        {"two corners on one point", {{0, 0}, {2, 0}, {2, 0}, {0, 2}}, 2, 2},
        {"too few", {{0, 0}, {1, 1}}, 0, 0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        const auto pieces = PolygonTriangulator::Triangulate(each.outline, true);
        EXPECT_EQ(pieces.size(), each.triangles);
        EXPECT_FLOAT_EQ(AreaOfAll(pieces), each.area);
        Points reversed(each.outline.rbegin(), each.outline.rend());
        EXPECT_FLOAT_EQ(AreaOfAll(PolygonTriangulator::Triangulate(reversed, true)), each.area);
    }
    const Points square{{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    // This fixes the order as well: the square is turned round first and so starts at (0, 1), and
    // the second cut starts one corner further on.
    EXPECT_EQ(PolygonTriangulator::Triangulate(square, true),
              (std::vector<Points>{{{0, 1}, {1, 1}, {1, 0}}, {{1, 0}, {0, 0}, {0, 1}}}));
}

TEST(PolygonTriangulator, KeepsConvexPiecesWholeOnDemand) {
    Points circle;
    // Twelve steps of 0.5236 make about one full turn, and sine for X with cosine for Y runs
    // clockwise.
    for (int i = 0; i < 12; ++i) circle.push_back({std::sin(float(i) * 0.5236f), std::cos(float(i) * 0.5236f)});
    const auto whole = PolygonTriangulator::Triangulate(circle, false);
    ASSERT_EQ(whole.size(), 1u);
    EXPECT_EQ(whole[0].size(), 12u);
    const auto pieces = PolygonTriangulator::Triangulate({{0, 0}, {3, 0}, {3, 1}, {1, 1}, {1, 3}, {0, 3}}, false);
    EXPECT_LT(pieces.size(), 4u);
    EXPECT_FLOAT_EQ(AreaOfAll(pieces), 5);
}

TEST(PolygonTriangulator, SeesWhereAnOutlineMeetsItself) {
    // In the case with two corners on (1, 1), sides 1 and 3 are parallel and don't count; sides 1
    // and 4 meet there.
    const struct {
        const char* what;
        Points outline;
        int answer;
    } cases[] = {
        {"triangle", {{0, 0}, {1, 0}, {0, 1}}, -1},
        {"bow tie", {{0, 0}, {1, 1}, {1, 0}, {0, 1}}, 1},
        {"the closing side crosses", {{0, 0}, {2, 0}, {2, 2}, {1, -1}}, 1},
        {"a corner on a level side", {{0, 0.3f}, {0.7f, 0.3f}, {0.7f, 1}, {0.4f, 0.3f}, {0, 1}}, 1},
        {"two corners on one point", {{0, 0}, {2, 0}, {1, 1}, {0, 2}, {1, 1}}, 1},
        {"all on one line", {{0, 0}, {1, 0}, {3, 0}, {2, 0}}, -1},
        {"too few", {{0, 0}, {1, 1}}, 0},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(PolygonTriangulator::SelfIntersection(each.outline), each.answer) << each.what;
    }

    // Level and upright sides at heights that a float can't hold exactly.
    for (int i = 1; i < 200; ++i) {
        // For a height of 1, the level side is crossed at 0.4255, halfway between 0.37 and 0.481;
        // the second outline swaps X and Y.
        const float at = float(i) * 0.1f, cross = at * 0.37f;
        EXPECT_EQ(PolygonTriangulator::SelfIntersection({{0, at}, {at, at}, {cross, at * 2}, {cross * 1.3f, 0}}), 1)
            << at;
        EXPECT_EQ(PolygonTriangulator::SelfIntersection({{at, 0}, {at, at}, {at * 2, cross}, {0, cross * 1.3f}}), 1)
            << at;
    }
}
