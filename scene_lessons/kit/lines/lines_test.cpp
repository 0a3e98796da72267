/*
 * Tries the lines of the kit on a stage: small objects are loaded from markup, frames pass, and
 * the points, widths and materials that reached the renderers are compared. The fixture puts four
 * things in the scene, T0 to T3, which the markup names by path as references, guides or ends.
 * Components start and follow changes as frames run, so a frame lies between most changes and
 * their checks.
 */
#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "scene_lessons/kit/lines/arc_lines.h"
#include "scene_lessons/kit/lines/line_drawer.h"
#include "scene_lessons/kit/lines/lines_between.h"
#include "scene_lessons/kit/lines/path_traces.h"
#include "scene_lessons/kit/lines/plaque.h"
#include "scene_lessons/kit/looks/particles.h"

using Points = std::vector<Vec3>;

// Lists of different length are never the same; points may differ by less than 0.0001. A failure
// prints the points that were found.
static testing::AssertionResult Same(const Points& points, const Points& expected) {
    const bool same = std::ranges::equal(points, expected, [](Vec3 a, Vec3 b) { return Distance(a, b) < 1e-4f; });
    if (same) return testing::AssertionSuccess();
    auto result = testing::AssertionFailure();
    for (const Vec3 point : points) result << "(" << point.x << " " << point.y << " " << point.z << ") ";
    return result;
}

struct Lines : testing::Test {
    Stage stage;
    SceneObject* things[4];

    Lines() {
        // T0 to T1 runs along x, and T1, T2 and T3 stand above each other. This gives a right
        // angle at T1 and stretches of 2, 0.5 and 2.5 units.
        const Vec3 places[] = {{0, 0, 0}, {2, 0, 0}, {2, 0.5f, 0}, {2, 3, 0}};
        for (int i = 0; i < 4; ++i) {
            things[i] = SceneObject::Create(Concat("T", i));
            things[i]->transform->SetPosition(places[i]);
        }
    }
    static const Points& Of(const SceneObject* object) { return object->Get<LineRenderer>()->Points(); }
};

TEST_F(Lines, GoThroughWhatIsThere) {
    SceneObject* line = stage.Load("<object><object name='Text'/><LineDrawer references='/T0; /T1; /T2' textAnchor='Text' "
                                   "textPosition='End' makeArrowHead='true' lineSize='0.1' growthFactor='1'/></object>");
    stage.Frame();
    const auto* head = line->Child("ArrowHead")->Get<LineRenderer>();
    // The last stretch stops 0.05 below T2, the default length of the head, which covers the rest.
    EXPECT_TRUE(Same(Of(line), {{0, 0, 0}, {2, 0, 0}, {2, 0.45f, 0}}));
    EXPECT_TRUE(Same(head->Points(), {{2, 0.45f, 0}, {2, 0.5f, 0}}));
    EXPECT_FLOAT_EQ(head->startWidth, 0.4f);
    EXPECT_FLOAT_EQ(line->Get<LineRenderer>()->endWidth, 0.2f);
    // The label's end is the second reference, T1, and not the last one.
    EXPECT_EQ(line->Child("Text")->transform->Position(), Vec3(2, 0, 0));

    line->Get<LineDrawer>()->arrowHeadLength = 1;  // no room for more than the head
    stage.Frame();
    EXPECT_TRUE(Same(Of(line), {{0, 0, 0}, {2, 0, 0}, {2, 0.01f, 0}}));
    EXPECT_TRUE(Same(head->Points(), {{2, 0, 0}, {2, 0.5f, 0}}));

    things[1]->SetActive(false);
    stage.Frame();
    // T0 and T2 are left and are joined directly.
    EXPECT_EQ(Of(line).size(), 2u);
    things[0]->SetActive(false);
    stage.Frame();
    EXPECT_FALSE(line->Get<LineRenderer>()->IsEnabled() || head->IsEnabled());
    things[0]->SetActive(true);
    stage.Frame();
    EXPECT_FALSE(line->Get<LineRenderer>()->IsEnabled()) << "until it is told";
    // The method is reached by its registered name and works at once: no frame passes before the
    // check.
    line->SendMessage("DoUpdate");
    EXPECT_TRUE(line->Get<LineRenderer>()->IsEnabled() && head->IsEnabled());
}

TEST_F(Lines, RepeatAndMoveTheirTexture) {
    SceneObject* line = stage.Load("<object><LineDrawer references='/T0; /T1' renderQueuePushback='-3' "
                                   "pannerSpeed='0.25' tilingFactor='10'/></object>");
    const auto material = std::make_shared<Material>("Particles/Additive");
    material->SetTexture(Texture::Plain("white"));
    line->Get<LineDrawer>()->lineMaterial = material;
    std::string offsets;
    for (int frame = 0; frame < 6; ++frame) {
        stage.Frame();
        // Adding 0 turns a negative zero into a plain one, which would otherwise print with a
        // sign.
        offsets += FormatNumber(line->Get<Renderer>()->SharedMaterial()->GetTextureOffset().x + 0.f) + " ";
    }
    // Each frame moves the texture by 0.25, and the offset begins again at 0 after four steps.
    EXPECT_EQ(offsets, "-0.25 -0.5 -0.75 0 -0.25 -0.5 ");  // the start has shown the first one
    const auto copy = line->Get<Renderer>()->SharedMaterial();
    // The texture repeats with the length: 2 units * tilingFactor 10 = 20.
    EXPECT_EQ(copy->GetTextureScale(), Vec2(20, 1));
    EXPECT_EQ(copy->Order(), material->Order() - 3);
    // The line changes a copy; the material it was given keeps its scale.
    EXPECT_EQ(material->GetTextureScale(), Vec2(1));
    line->Get<LineDrawer>()->lineMaterial = nullptr;
    stage.Frame();
    EXPECT_NE(line->Get<Renderer>()->SharedMaterial(), copy);
}

TEST_F(Lines, BendThroughTheirGuides) {
    SceneObject* arc = stage.Load("<object><DrawArcLine B='/T1' C='/T3' pointCount='2'/></object>");
    SceneObject* straight = stage.Load("<object><DrawArcLineSeq guides='/T0; /T1' sectorPointCount='2'/></object>");
    SceneObject* smooth = stage.Load("<object><DrawArcLineSeq guides='/T0; /T1; /T2; /T3'/></object>");
    stage.Frame();
    // The arc starts at its own object, here the origin. Halfway it has a quarter of each end and
    // half of B: x = 0.5 * 2 + 0.25 * 2 = 1.5 and y = 0.25 * 3 = 0.75.
    EXPECT_TRUE(Same(Of(arc), {{0, 0, 0}, {1.5f, 0.75f, 0}, {2, 3, 0}}));
    // Two segments for each half make five points. The ends lean on themselves, so the steps
    // beside them are shorter: 0.25 against 0.75.
    EXPECT_TRUE(Same(Of(straight), {{0, 0, 0}, {0.25f, 0, 0}, {1, 0, 0}, {1.75f, 0, 0}, {2, 0, 0}}));
    // Three sectors of 20 segments share their joints: 3 * 20 + 1 = 61. Each guide therefore lies
    // at a multiple of 20.
    ASSERT_EQ(Of(smooth).size(), 61u);
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(Near(Of(smooth)[size_t(i) * 20], things[i]->transform->Position())) << i;

    // No object is needed here, as CalcTang reads nothing but its arguments and two fields.
    DrawArcLineSeq line;
    const float half = std::sqrt(0.5f);
    EXPECT_TRUE(Near(line.CalcTang({0, 0, 0}, {1, 0, 0}, {1, 4, 0}), Vec3(1 + half, half, 0)));
    line.absoluteCurve = true;
    EXPECT_TRUE(Near(line.CalcTang({0, 0, 0}, {1, 0, 0}, {1, 4, 0}), Vec3(1 + half / 4, half / 4, 0)));
    // The two directions cancel each other, which leaves b without a lean.
    EXPECT_EQ(line.CalcTang({0, 0, 0}, {1, 0, 0}, {0, 0, 0}), Vec3(1, 0, 0)) << "they double back";
}

TEST_F(Lines, KeepTheirWidthBeforeTheCameraAndBulgeToTheSide) {
    stage.Load("<object tag='MainCamera' position='0 0 -10'><Camera/></object>");
    SceneObject* line = stage.Load("<object><LineConstantSize startAnchor='/T0' endAnchor='/T3' "
                                   "material='Workshop/fibre' width='0.01'/></object>");
    SceneObject* arc = stage.Load("<object><ArcRenderer start='/T0' end='/T1' segments='2' arcDistPerc='0.5'/></object>");
    SceneObject* upright = stage.Load("<object><ArcRenderer start='/T1' end='/T3' segments='2'/></object>");
    stage.Frame();
    // T0 is 10 units from the camera, so 0.01 * 10 = 0.1. T3 is about 10.63 away, hence the wider
    // end below.
    EXPECT_NEAR(line->Get<LineRenderer>()->startWidth, 0.1f, 1e-5f);
    EXPECT_GT(line->Get<LineRenderer>()->endWidth, 0.105f);
    EXPECT_TRUE(Same(Of(arc), {{0, 0, 0}, {1, 0, 0.5f}, {2, 0, 0}}));
    // T1 to T3 runs along the up direction, so there is no side to bulge to.
    EXPECT_TRUE(Same(Of(upright), {{2, 0, 0}, {2, 1.5f, 0}, {2, 3, 0}}));
}

TEST_F(Lines, AreCutIntoPieces) {
    stage.Load("<object tag='MainCamera'><Camera orthographic='true' orthographicSize='4'/></object>");
    SceneObject* pen = SceneObject::Create("Pen");
    // The pen is there as a parent, since the pieces of a cut become siblings of the line.
    auto* line = SceneObject::Create("Stroke", pen)->Add<AnnotationLineRenderer>();
    line->Init(0.1f, nullptr);
    EXPECT_FLOAT_EQ(line->width, 2);
    EXPECT_FLOAT_EQ(line->_width, 0.1f);
    // Each index equals the count so far, so each call appends a point.
    for (int i = 0; i < 12; ++i) line->SetPosition(i, {float(i), 0, 0});
    line->SetPosition(14, {});
    EXPECT_TRUE(stage.Logged("Problem here, count is 12 and index is 14"));
    // Point 7 is 1 unit from point 8 and is left out; point 6 is 2 away and ends the first piece.
    // Points 10 and 11 remain on the other side, with a length of 1 against a minimum of 2.
    line->SplitAt(8, 1.5f);
    EXPECT_FALSE(line->object->IsActive());
    // The two children are the stroke itself, now inactive, and the one piece.
    ASSERT_EQ(pen->ChildCount(), 2) << "what is left at the end is too short";
    const auto& piece = pen->Child(1)->Get<AnnotationLineRenderer>()->GetPositions();
    EXPECT_EQ(piece.size(), 7u);
    EXPECT_EQ(piece.back(), Vec3(6, 0, 0));
    // The inactive line still holds its 12 points, of which only the last remains.
    line->RemoveAllPointsBefore(11);
    EXPECT_TRUE(Same(line->GetPositions(), {{11, 0, 0}}));
    line->RemoveAllPointsBefore(1);
    EXPECT_TRUE(line->GetPositions().empty());
}

TEST_F(Lines, FollowTheWayOfAThing) {
    struct Case {
        const char* fields;
        float step;
        int frames;
        size_t points;
    };
    // The counts include the point from the first frame: 9 slow steps add three, 9 faster ones add
    // nine. In the last three rows a single point is left, after steps of 2 against a limit of 1,
    // with the renderer off, and after a second at rest with a short vanishTime.
    const Case cases[] = {
        {"", 0.005f, 9, 4},  // every third frame
        {"", 0.02f, 9, 10},
        {"", 1, 20, 8},      // just over six units
        {"maxContinuousDistance='1'", 2, 5, 1},
        {"useObjectRenderer='true'", 0.02f, 9, 1},
        {"vanishTime='0.1'", 0, 60, 1},
    };
    for (const Case& each : cases) {
        SceneObject* comet = stage.Load(Concat("<object><MeshRenderer/><PathTracer ", each.fields, "/></object>"));
        // Off in every row, but it matters only where useObjectRenderer is set: the second row has
        // the same steps and gets its ten points.
        comet->Get<Renderer>()->SetEnabled(false);
        stage.Frame();
        for (int i = 0; i < each.frames; ++i) {
            comet->transform->Move({each.step, 0, 0});
            stage.Frame();
        }
        const auto points = comet->GetBelow<AnnotationLineRenderer>()->GetPositions();
        EXPECT_EQ(points.size(), each.points) << each.fields << each.step;
        // After a second of absence the trace has to begin anew, and not join the old place to the
        // new one.
        comet->SetActive(false);
        stage.Run(1);
        comet->SetActive(true);
        stage.Frame();
        EXPECT_EQ(comet->GetBelow<AnnotationLineRenderer>()->GetPositions().size(), 1u) << "it has been away";
    }
    // The object stands far from both points, so its own position would show up if it were used.
    SceneObject* chain = stage.Load("<object position='9 9 9'><PathTracerByPoints points='/T0; /T3'/></object>");
    stage.Frame();
    EXPECT_TRUE(Same(chain->GetBelow<AnnotationLineRenderer>()->GetPositions(), {{0, 0, 0}, {2, 3, 0}}));
}

TEST_F(Lines, PlaquesComeAndGoWithTheirThing) {
    SceneObject* heart = stage.Load("<object name='Heart'><SelectableObject/></object>");
    SceneObject* plaque = stage.Load("<object><MeshRenderer/><BoxCollider/>"
                                     "<AnnotationPlaque anchor='/Heart'/><object name='Text'/></object>");
    // The third round checks that the plaque also returns after it has been hidden.
    for (const bool there : {true, false, true}) {
        heart->SetActive(there);
        stage.Frame();
        EXPECT_EQ(plaque->Child("Text")->IsActive(), there);
        EXPECT_EQ(plaque->Get<Renderer>()->IsEnabled(), there);
        // The plaque's own object stays active, as its component has to notice when the thing is
        // back.
        EXPECT_TRUE(plaque->IsActive());
    }
}

TEST_F(Lines, ShowWithTheParticlesOfAButton) {
    SceneObject* button = stage.Load("<object><ParticleSystem lifetime='0.5'/><LineDrawer references='/T0; /T1'/>"
                                     "<DragButtonParticleBehaviour ld='.'/></object>");
    // Read anew at each call, because the width changes while the stage runs.
    const auto width = [&] { return button->Get<LineRenderer>()->startWidth; };
    stage.Frame(2);
    EXPECT_EQ(width(), 0);
    EXPECT_FALSE(button->Get<ParticleSystem>()->IsPlaying());
    button->SendMessage("Play");
    stage.Run(0.3f);
    button->SendMessage("Play");  // once more: the time begins anew
    stage.Run(0.3f);
    // By now 0.6 seconds have passed since the first message, longer than the lifetime of 0.5, but
    // just 0.3 since the second.
    EXPECT_FLOAT_EQ(width(), 0.05f);
    EXPECT_TRUE(button->Get<ParticleSystem>()->IsPlaying());
    stage.Run(0.3f);
    EXPECT_EQ(width(), 0);
    EXPECT_FALSE(button->Get<ParticleSystem>()->IsPlaying());
}
