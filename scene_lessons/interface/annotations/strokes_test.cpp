/*
 * Tests strokes through an annotation set up on a stage. Each test draws lines, erases or zooms,
 * and compares what the line renderers then hold, mostly as the text from Seen. That text gives
 * only the first and last x of each stroke, in the order of the list.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/interface/annotations/annotation_anchor.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"

using Strokes = AnnotationLineRendererMk2;

// Strokes on the plane z = 0, whose annotation has its centre at the origin. The learner looks along z.
class StrokeTest : public testing::Test {
protected:
    // Needs the stage, so `stage` must stay declared before `strokes`: members are made in that
    // order.
    StrokeTest() : strokes(stage.Load("<object name=\"Thing\"/>")->Add<AnnotationAnchor>()->drawer->lines) {}

    // A line from the left to the right, with a point at each tenth.
    void DrawLine(float from, float to, float y = 0) {
        strokes.StartLine(0.1f, material);
        // Rounded, because a product just below a whole number would otherwise lose the last
        // point. From -1 to 1 there are 20 steps and 21 points.
        const int steps = int(std::round((to - from) * 10));
        for (int i = 0; i <= steps; ++i) strokes.AddPoint({from + 0.1f * float(i), y, 0});
    }
    void Erase(Vec2 from, Vec2 to, float range = 0.1f) { strokes.EraseLinePlaneByPoints(Vec3(from, 0), Vec3(to, 0), kForward, range); }

    // Where strokes are seen: "-1.00..-0.30 0.30..1.00".
    std::string Seen() const {
        std::string text;
        for (const auto& line : strokes.lines) {
            // Reads what is drawn, with the zoom. Each stroke must have been updated with a point
            // before, or it has no renderer.
            const auto& points = line->lineRenderer->Points();
            if (!text.empty()) text += ' ';
            text += points.empty() ? "none" : Concat(FormatNumber(points.front().x, 2), "..", FormatNumber(points.back().x, 2));
        }
        return text;
    }

    Stage stage;
    Strokes& strokes;
    std::shared_ptr<Material> material = std::make_shared<Material>("Custom/UnlitDiffuse");
};

TEST_F(StrokeTest, KeepTheirPointsWithoutTheZoom) {
    strokes.anchor.position = {1, 0, 0};
    AnnotationManagerMk2::Instance()->SetZoom(2);
    strokes.StartLine(0.1f, material);
    strokes.AddPoint({3, 0, 0});
    EXPECT_EQ(strokes.lines[0]->lineRenderer->PointCount(), 0);  // one point is no line yet
    strokes.AddPoint({3.001f, 0, 0});                            // too near
    strokes.AddPoint({5, 2, 0});
    // Kept as 1 + (3 - 1) / 2 = 2 and 1 + (5 - 1) / 2 = 3, with y halved. The point at 3.001 was
    // only 0.0005 from its neighbour on this scale.
    EXPECT_EQ(strokes.lines[0]->points, (std::vector<Vec3>{{2, 0, 0}, {3, 1, 0}}));
    EXPECT_EQ(strokes.lines[0]->lineRenderer->Points()[1], Vec3(5, 2, 0));
    strokes.SetZoom(1);
    EXPECT_EQ(strokes.lines[0]->lineRenderer->Points()[1], Vec3(3, 1, 0));
}

TEST_F(StrokeTest, AreCutWhereTheEraserPasses) {
    const struct {
        const char* what;
        Vec2 from, to;
        const char* left;
    } cases[] = {
        {"beside it", {-0.5f, 0.5f}, {0.5f, 0.5f}, "-1.00..1.00"},
        {"across its middle", {0.05f, -0.5f}, {0.05f, 0.5f}, "-1.00..-0.05 0.15..1.00"},
        {"along a part of it", {-0.25f, 0.02f}, {0.25f, 0.02f}, "-1.00..-0.30 0.30..1.00"},
        {"over an end", {0.8f, 0}, {1.2f, 0}, "-1.00..0.70"},
        {"over all of it", {-1.2f, 0}, {1.2f, 0}, ""},
    };
    for (const auto& each : cases) {
        strokes.EraseAll();
        DrawLine(-1, 1);
        // Across the middle, slivers from -0.05 to 0 and from 0.1 to 0.15 arise as well; they are
        // shorter than the range and so don't show up.
        Erase(each.from, each.to);
        EXPECT_EQ(Seen(), each.left) << each.what;
    }
}

TEST_F(StrokeTest, StayTheSameObjectsUnlessTheyAreCut) {
    DrawLine(-1, 1, 0);
    DrawLine(-1, 1, 1);
    const auto untouched = strokes.lines[1]->anchor;
    const Ref<Transform> cut = strokes.lines[0]->anchor;
    Erase({0, -0.3f}, {0, 0.3f});
    ASSERT_EQ(strokes.lines.size(), 3u);
    // The cut stroke left the list and its two pieces went to the end, so the untouched one has
    // moved to the front.
    EXPECT_EQ(strokes.lines[0]->anchor, untouched);
    // The reference to the destroyed object is looked at only after a frame has passed.
    stage.Frame();
    EXPECT_FALSE(cut);
    DrawLine(0, 0.2f, 2);
    Erase({0.1f, 1.9f}, {0.1f, 2.1f});  // only pieces shorter than the eraser would be left
    // Three strokes and the new one made four; that one is gone without a piece.
    EXPECT_EQ(strokes.lines.size(), 3u);
}

TEST_F(StrokeTest, AreErasedAsTheyAreSeenAtEachZoom) {
    for (const float zoom : {1.0f, 2.0f, 0.5f}) {
        // Strokes of the round before would otherwise show up in the text.
        strokes.EraseAll();
        AnnotationManagerMk2::Instance()->SetZoom(zoom);
        DrawLine(-1, 1);
        Erase({-0.25f, 0.02f}, {0.25f, 0.02f});
        EXPECT_EQ(Seen(), "-1.00..-0.30 0.30..1.00") << zoom;
        Erase({-0.65f, -0.3f}, {-0.65f, 0.3f});
        // The left piece is cut 0.1 to each side of -0.65, and its parts are put behind the right
        // one, which wasn't touched.
        EXPECT_EQ(Seen(), "0.30..1.00 -1.00..-0.75 -0.55..-0.30") << zoom;
    }
}

TEST_F(StrokeTest, AreCutByARectangle) {
    const struct {
        Vec2 from, to;
        float range;
        const char* left;
    } cases[] = {
        {{-0.25f, 0}, {0.25f, 0}, 0.2f, "-1.00..-0.25 0.25..1.00"},
        {{0, 0}, {0.0001f, 0}, 0.5f, "-1.00..-0.25 0.25..1.00"},  // a tiny way is as long as the eraser is wide
        {{-2, 0}, {2, 0}, 0.2f, ""},
        {{-2, 1}, {2, 1}, 0.2f, "-1.00..1.00"},
        {{0, 0}, {0, 0}, 0.2f, "-1.00..1.00"},
    };
    for (const auto& each : cases) {
        strokes.EraseAll();
        DrawLine(-1, 1);
        // The normal points up, so the rectangle reaches `range` above and below the way. At y = 1
        // with 0.2 it ends at 0.8 and misses the line, and a way of no length erases nothing.
        strokes.EraseLinePlane(Vec3(each.from, 0), Vec3(each.to, 0), kUp, each.range);
        EXPECT_EQ(Seen(), each.left) << each.from.x << " " << each.from.y;
    }
}

TEST_F(StrokeTest, ComeBackWithTheirColours) {
    auto red = material->Copy();
    red->SetColor({1, 0, 0, 1});
    DrawLine(0, 1);
    strokes.StartLine(0.3f, red);
    strokes.AddPoint({1, 1, 0});
    auto state = strokes.SaveState();
    state[0].points.insert(state[0].points.begin(), Vec3(NAN, 0, 0));  // from a damaged file
    // Restore adds to the strokes that are there, so the old ones have to go first.
    strokes.EraseAll();
    strokes.Restore(state, material);
    ASSERT_EQ(strokes.lines.size(), 2u);
    // The NaN point is left out, so the first stroke starts at 0 again. The second has a single
    // point and draws nothing.
    EXPECT_EQ(Seen(), "0.00..1.00 none");
    // An equal colour shares the given material; only the red stroke gets a copy.
    EXPECT_EQ(strokes.lines[0]->thisMaterial, material);
    EXPECT_EQ(strokes.lines[1]->thisMaterial->GetColor(), (Color{1, 0, 0, 1}));
    EXPECT_EQ(strokes.lines[1]->width, 0.3f);
}
