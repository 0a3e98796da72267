/*
 * Tests live polygons and the components around them by loading small scenes from markup, running
 * frames and reading back positions, meshes and texts. The first fixture sets up a camera with
 * simple pixel numbers, and its Make builds a figure with whatever components a test wants beside
 * it or on its corners. Moves are made either by setting a corner's position or by dragging at the
 * pixel where it is seen. After a change a frame has to run before the result is read. The second
 * fixture adds the lesson's manager and reads its label.
 */
#include <gtest/gtest.h>

#include "engine/core/text.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"
#include "simulations/math/plane_geometry.h"
#include "simulations/math/polygons/angle_wedges.h"
#include "simulations/math/polygons/circles.h"
#include "simulations/math/polygons/convexity.h"
#include "simulations/math/polygons/corner_drags.h"
#include "simulations/math/polygons/definitions.h"
#include "simulations/math/polygons/flat_parts.h"
#include "simulations/math/polygons/manager.h"
#include "simulations/math/polygons/measures.h"
#include "simulations/math/polygons/regular_polygon.h"
#include "simulations/math/polygons/tasks.h"

// The tolerance is absolute, 0.0001 for each coordinate, which leaves room for rounding in turned
// positions.
static void ExpectNear(Vec3 a, Vec3 b) {
    EXPECT_NEAR(a.x, b.x, 1e-4f);
    EXPECT_NEAR(a.y, b.y, 1e-4f);
    EXPECT_NEAR(a.z, b.z, 1e-4f);
}

// Gives each test a fresh stage with a camera that looks at the origin, and the helpers to build
// and read figures.
class Polygons : public testing::Test {
protected:
    Polygons() {
        // Together with the orthographic size of 5 this makes 1000 pixels show 10 units, so 100
        // pixels are one unit. Pixel relies on both numbers.
        stage.SetScreen({1000, 1000});
        stage.Load(
            R"(<object name="Eye" tag="MainCamera" position="0 0 -10"><Camera orthographic="true" orthographicSize="5"/></object>)");
    }

    // A live polygon with other components beside it, and something on each of its corners.
    MathPolygonDrawer* Make(const std::vector<Vec2>& places, const std::string& beside = "",
                            const std::string& onCorners = "", const std::string& below = "") {
        std::string names, corners;
        for (size_t i = 0; i < places.size(); ++i) {
            // The drawer finds its corners by these names, for three corners "C0; C1; C2", so they
            // must match the objects made in the next statement.
            names += Concat(i ? "; C" : "C", i);
            corners += Concat("<object name=\"C", i, "\" position=\"", places[i].x, ' ', places[i].y, " 0\">",
                              onCorners, "</object>");
        }
        auto* figure = stage.Load<MathPolygonDrawer>(
            Concat("<object name=\"Figure\"><MathPolygonDrawer vertexes=\"", names, "\" intersectionPrefab=\"Mark\"/>",
                   beside, below, "<object name=\"Mark\" active=\"false\"/>", corners, "</object>"));
        // The tests read drawn results right after Make, so the frames have to run here.
        stage.Frame(2);
        return figure;
    }
    // The origin is in the middle of the screen: (-1, -1) becomes (400, 400).
    static Vec2 Pixel(Vec2 place) { return place * 100.f + 500.f; }
    static Vec3 Corner(const MathPolygonDrawer* figure, size_t i) { return figure->vertexes[i]->transform->Position(); }
    static size_t Triangles(const MathPolygonDrawer* figure) {
        // Three indices make one triangle, so an area that isn't filled counts 0.
        return figure->myMesh->Get<MeshRenderer>()->mesh->Triangles().size() / 3;
    }
    static std::vector<Vec3> Marks(const MathPolygonDrawer* figure) {
        std::vector<Vec3> shown;
        for (const auto& mark : figure->intersections) {
            // The list can also hold marks that are switched off, and those don't count as shown.
            if (mark->IsActive()) shown.push_back(mark->transform->Position());
        }
        return shown;
    }

    Stage stage;
};

// Clockwise from the lower left, with sides of 2. Corner 0, which most drags take hold of, lies
// between corners 1 and 3.
static const std::vector<Vec2> kSquare{{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};

// ---- the live polygon ----

TEST_F(Polygons, IsFilledWhileItsOutlineIsSimpleAndMarkedWhereItCrosses) {
    auto* figure = Make(kSquare);
    EXPECT_EQ(Triangles(figure), 2u);
    EXPECT_TRUE(Marks(figure).empty());
    // The moves follow one another on the same figure. With corner 0 at (2, 0) the side to (-1, 1)
    // passes x = 1 at a height of 1/3, which is where it crosses the right side. At x = 0.995 the
    // corner is still just inside, so two triangles remain. The last move goes back to the start
    // and shows that the area is filled again.
    const struct {
        Vec2 corner;  // where the first one goes
        size_t triangles;
        std::vector<Vec3> marks;
    } moves[] = {
        {{3, 1}, 0, {}},  // on the line of a side: its own end is the crossing
        {{2, 0}, 0, {{1, 0.3333f, 0}}},
        {{0.995f, 0}, 2, {}},
        {{1, 0}, 0, {}},  // right on a side
        {{-1, -1}, 2, {}},
    };
    for (const auto& move : moves) {
        SCOPED_TRACE(Concat(move.corner.x, ' ', move.corner.y));
        figure->vertexes[0]->transform->SetPosition(Vec3(move.corner, 0));
        stage.Frame();
        EXPECT_EQ(Triangles(figure), move.triangles);
        const auto marks = Marks(figure);
        ASSERT_EQ(marks.size(), move.marks.size());
        for (size_t i = 0; i < marks.size(); ++i) ExpectNear(marks[i], move.marks[i]);
    }
}

TEST_F(Polygons, ANewAreaTakesThePlaceOfTheFormerOne) {
    auto* figure = Make(kSquare);
    // A Ref, because it turns false once its object is gone; a plain pointer couldn't tell that.
    const Ref<SceneObject> former = figure->myMesh;
    for (int i = 0; i < 3; ++i) figure->ResetAll();
    // Lets the removal of the former areas take effect before the children are counted.
    stage.Frame();
    EXPECT_FALSE(former);
    int areas = 0;
    // Counted by name, so a differently spelt name would give 0 and fail the test instead of
    // passing unnoticed.
    for (const SceneObject* part : figure->object->Children()) areas += part->Name() == "DinamicMesh";
    EXPECT_EQ(areas, 1);
    EXPECT_EQ(Triangles(figure), 2u);
}

TEST_F(Polygons, StaysQuietWithoutCornersAndWhenOneGoes) {
    // Two corners make no area, and such an outline counts as a star, so PolygonMeasures writes
    // dashes for it.
    auto* line = Make({{0, 0}, {1, 1}});
    EXPECT_FALSE(line->myMesh);
    EXPECT_TRUE(line->IsStar());
    auto* figure = Make(kSquare, "<PolygonDiagonals/>");
    figure->vertexes[2]->Destroy();
    stage.Frame(3);
    // One lost corner empties the whole list; the three that remain aren't taken for a triangle.
    EXPECT_TRUE(figure->Corners().empty());
}

// ---- figures worked out by hand ----

TEST_F(Polygons, MeasuresAnglesAndAreas) {
    // The angles are whole degrees that add up to (n - 2) * 180. The arrow head has 18.43°,
    // 53.13°, 18.43° and 270°, which round down to 359, and the missing degree goes to the first
    // of the two equal tips. The L is made of 3 * 1 and 1 * 2, which gives 5. The flat triangles
    // have no area, and there the sum decides between 0° and 360° at the tips.
    const struct {
        const char* what;
        std::vector<Vec3> corners;
        std::vector<int> angles;
        float area;
    } cases[] = {
        {"3-4-5", {{0, 0, 0}, {4, 0, 0}, {0, 3, 0}}, {90, 37, 53}, 6},
        {"equilateral, but for rounding", {{0, 0, 0}, {2, 0, 0}, {1, 1.7320508f, 0}}, {60, 60, 60}, 1.7320508f},
        {"thirds of a degree", {{0, 0, 0}, {3, 0, 0}, {1, 1, 0}}, {45, 27, 108}, 1.5f},
        {"arrow head", {{0, 0, 0}, {2, 1, 0}, {0, 2, 0}, {1, 1, 0}}, {19, 53, 18, 270}, 1},
        {"L", {{0, 0, 0}, {3, 0, 0}, {3, 1, 0}, {1, 1, 0}, {1, 3, 0}, {0, 3, 0}}, {90, 90, 90, 270, 90, 90}, 5},
        {"a corner on a straight side", {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {0, 2, 0}}, {90, 180, 45, 45}, 2},
        {"a triangle pressed flat", {{-0.4f, 0, 0}, {0.4f, 0, 0}, {0.1f, 0, 0}}, {0, 0, 180}, 0},
        {"the same, aslant", {{-0.3f, 0.1f, 0}, {0.1f, 0.3f, 0}, {0.3f, 0.4f, 0}}, {0, 180, 0}, 0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        EXPECT_EQ(WholeDegrees(InnerAngles(each.corners)), each.angles);
        EXPECT_FLOAT_EQ(AreaOf(each.corners), each.area);
        // The same figure run through in the other direction must have the same angles, with
        // corner i now at the place n - 1 - i.
        const std::vector<Vec3> turned(each.corners.rbegin(), each.corners.rend());
        for (size_t i = 0; i < turned.size(); ++i) {
            EXPECT_NEAR(InnerAngles(turned)[i], InnerAngles(each.corners)[turned.size() - 1 - i], 0.02f);
        }
    }
}

TEST_F(Polygons, TasksAcceptWhatTheyAskForOnly) {
    // The house has right angles at both lower corners and at its top, since the roof rises at 45°
    // on either side: three, not four.
    const std::vector<Vec3> rectangle{{0, 0, 0}, {6, 0, 0}, {6, 4, 0}, {0, 4, 0}},
        house{{0, 0, 0}, {0, 2, 0}, {1, 3, 0}, {2, 2, 0}, {2, 0, 0}};
    const std::vector<Vec3> arrow{{0, 0, 0}, {2, 1, 0}, {0, 2, 0}, {1, 1, 0}},
        tie{{0, 0, 0}, {1, 1, 0}, {1, 0, 0}, {0, 1, 0}};
    // The third corner lies on the side that closes the outline, from (2, 0) to (0, 0). The last
    // case wants this refused as a star.
    const std::vector<Vec3> touching{{0, 0, 0}, {0, 2, 0}, {1, 0, 0}, {2, 2, 0}, {2, 0, 0}};
    const auto task = [](int corners, PolygonKind kind, int rightAngles, int area) {
        return PolygonTask{"", corners, kind, rightAngles, area};
    };
    // A 0 asks for nothing: the rectangle with four corners, four right angles and an area of 24
    // passes a task of zeros that wants it convex. An outline without corners fails even when
    // nothing is asked.
    const struct {
        PolygonTask task;
        std::vector<Vec3> outline;
        bool fits;
    } cases[] = {
        {task(4, PolygonKind::Any, 4, 24), rectangle, true}, {task(4, PolygonKind::Any, 4, 25), rectangle, false},
        {task(5, PolygonKind::Any, 0, 0), rectangle, false}, {task(0, PolygonKind::Convex, 0, 0), rectangle, true},
        {task(5, PolygonKind::Convex, 3, 0), house, true},   {task(5, PolygonKind::Any, 4, 0), house, false},
        {task(4, PolygonKind::Hollow, 0, 1), arrow, true},   {task(4, PolygonKind::Convex, 0, 0), arrow, false},
        {task(4, PolygonKind::Star, 0, 0), tie, true},       {task(4, PolygonKind::Hollow, 0, 0), tie, false},
        {task(4, PolygonKind::Any, 1, 0), tie, false},       {task(0, PolygonKind::Any, 0, 0), {}, false},
        {task(5, PolygonKind::Star, 0, 0), touching, false},
    };
    // The difference of the addresses is the index of the case, which names the row that failed.
    for (const auto& each : cases) EXPECT_EQ(each.task.IsFulfilledBy(each.outline, 1), each.fits) << &each - cases;
}

// ---- dragging ----

static constexpr const char* kDraggable = R"(<SphereCollider radius="0.3"/><DragByCollider minToDrag="0"/>)";

TEST_F(Polygons, CornersStopWhereTheFigureWouldLoseItsKind) {
    // A refused move leaves the corner at (-1, -1). The line between its neighbours is x + y = 0:
    // (0.5, 0.5) lies beyond it and makes the figure hollow, while (-0.02, -0.02) is before it but
    // too close. The second rule allows the hollow, but not (1.5, 0), where a side would cross the
    // right one. The box reaches from -2 to 2, so -3 is outside.
    const struct {
        const char* rule;
        Vec2 to, ends;
    } cases[] = {
        {"<ForceConvexPolygon/>", {-1.5f, -1.5f}, {-1.5f, -1.5f}},
        {"<ForceConvexPolygon/>", {0.5f, 0.5f}, {-1, -1}},      // hollow
        {"<ForceConvexPolygon/>", {-0.02f, -0.02f}, {-1, -1}},  // almost straight
        {"<ForceNonStarPolygon/>", {0.5f, 0.5f}, {0.5f, 0.5f}},
        {"<ForceNonStarPolygon/>", {1.5f, 0}, {-1, -1}},
        {"<ForceNonStarPolygon limitBounds=\"../Box\"/>", {-3, -1}, {-1, -1}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(Concat(each.rule, each.to.x));
        auto* figure = Make(kSquare, "", Concat(kDraggable, each.rule),
                            R"(<object name="Box"><BoxCollider size="4 4 4" enabled="false"/></object>)");
        stage.Drag(Pixel({-1, -1}), Pixel(each.to), 1);
        ExpectNear(Corner(figure, 0), Vec3(each.ends, 0));
        // Removed at once, because the next figure has its corner at the same pixel and the drag
        // could take hold of the old one.
        figure->object->DestroyNow();
    }
}

TEST_F(Polygons, OtherCornersFollowTheDraggedOne) {
    auto* parallelogram = Make(kSquare, "", kDraggable);
    // Added after Make, since the partner it is given exists only then.
    auto* rule = parallelogram->vertexes[0]->Add<ForceParalelogram>();
    rule->inverseDependent = parallelogram->vertexes[2];
    stage.Drag(Pixel({-1, -1}), Pixel({-0.5f, -2}));
    ExpectNear(Corner(parallelogram, 0), {-0.5f, -2, 0});
    // The partner makes the opposite move: corner 0 went by (0.5, -1), so corner 2 goes from (1,
    // 1) by (-0.5, 1).
    ExpectNear(Corner(parallelogram, 2), {0.5f, 2, 0});
    parallelogram->object->DestroyNow();

    auto* trapezoid = Make(kSquare, "", Concat(kDraggable, R"(<ForceTrapezio dependent="../C3"/>)"));
    stage.Drag(Pixel({-1, -1}), Pixel({0, -2}));
    // The partner takes over the height and keeps its own x, so the lower side stays level.
    ExpectNear(Corner(trapezoid, 3), {1, -2, 0});
    stage.Drag(Pixel({0, -2}), Pixel({1.5f, -1}), 1);  // beyond its partner
    ExpectNear(Corner(trapezoid, 0), {0, -2, 0});
}

TEST_F(Polygons, ARegularFigureTurnsAndGrowsWithAnyCornerAlsoAfterItWasAPoint) {
    // Three corners start on one point far away; PolygonRegular has to spread them around the
    // center, guided by corner 0 alone.
    auto* figure = Make({{0, 1}, {5, 5}, {5, 5}, {5, 5}}, "<PolygonRegular/>",
                        Concat(kDraggable, "<ForceRegularPolygon/>"), "<object name=\"Center\"/>");
    ExpectNear(Corner(figure, 1), {1, 0, 0});
    // Corner 2 is opposite to corner 0 and so starts at (0, -1). Its drag to (2, 0) doubles the
    // radius and turns the figure by a quarter.
    stage.Drag(Pixel({0, -1}), Pixel({2, 0}));
    ExpectNear(Corner(figure, 2), {2, 0, 0});
    ExpectNear(Corner(figure, 0), {-2, 0, 0});
    // Pulls the figure together into its center, where no direction is left to read from the
    // corners.
    stage.Drag(Pixel({2, 0}), Pixel({0, 0}));
    stage.Drag(Pixel({0, 0}), Pixel({0, 3}));
    // With the corners on one point any of them may have been caught, so the check uses the radius
    // and the sides, not single places.
    const float radius = Length(Corner(figure, 0));
    EXPECT_NEAR(radius, 3, 1e-3f);
    for (size_t i = 0; i < 4; ++i) {
        EXPECT_NEAR(Distance(Corner(figure, i), Corner(figure, (i + 1) % 4)), radius * 1.41421f, 1e-3f);
    }
}

TEST_F(Polygons, ADragThatIsBrokenOffLeavesTheCornerFree) {
    auto* figure = Make(kSquare, "", Concat(kDraggable, "<ForceNonStarPolygon/>"));
    stage.Press(Pixel({-1, -1}));
    stage.MovePointer(Pixel({-2, -1}));
    // The drag ends without a release that the corner could notice, because the figure is inactive
    // until after it.
    figure->object->SetActive(false);
    stage.MovePointer(Pixel({-3, -3}));
    stage.Release();
    figure->object->SetActive(true);
    stage.MovePointer(Pixel({0, 0}));
    // The corner keeps the last place it had before the break, and a pointer without a pressed
    // button no longer moves it.
    ExpectNear(Corner(figure, 0), {-2, -1, 0});
    stage.Drag(Pixel({-2, -1}), Pixel({-1, -2}));
    ExpectNear(Corner(figure, 0), {-1, -2, 0});
}

// ---- constructions ----

TEST_F(Polygons, RegularFiguresShowTheirCirclesAnglesAndADiagonal) {
    auto* figure = Make({{0, 1}, {}, {}, {}, {}, {}}, "<PolygonRegular/>", "", "<object name=\"Center\"/>");
    auto* regular = figure->Get<PolygonRegular>();
    // ShowLine lifts its points by kLift, which is taken off again to compare them with the
    // corners.
    const auto end = [&](size_t line) { return regular->lines[line]->Points().back() - kLift; };
    ExpectNear(end(1), {0, -1, 0});  // to the opposite corner
    // The side from corner 1 to corner 2 runs straight down, so its extension does as well.
    ExpectNear(end(0), Corner(figure, 2) + Vec3(0, -0.4f, 0));
    // The inner radius of a hexagon with radius 1 is cos 30° = 0.866.
    EXPECT_NEAR(Length(regular->circle->Points()[100]), 0.8660254f, 1e-4f);
    EXPECT_NEAR(Length(regular->outCircle->Points()[100]), 1, 1e-4f);
    const Mesh& wedges = *regular->polyAngles->Get<MeshRenderer>()->mesh;
    // These are indices, not triangles: 12 make four triangles, shared between the inner and the
    // outer angles.
    EXPECT_EQ(wedges.Triangles(0).size() + wedges.Triangles(1).size(), 12u);
    // The parts are shown at first, so one toggle hides each; the inner circle and the outer
    // angles stay to show that the toggles don't affect one another.
    regular->ToggleAngleInt();
    regular->ToggleCircExt();
    regular->ToggleDiagonal();
    stage.Frame();
    EXPECT_TRUE(wedges.Triangles(0).empty());
    EXPECT_FALSE(wedges.Triangles(1).empty());
    EXPECT_FALSE(regular->outCircle->IsEnabled());
    EXPECT_TRUE(regular->circle->IsEnabled());
    EXPECT_FALSE(regular->lines[1]->IsEnabled());
}

TEST_F(Polygons, DrawsEachDiagonalOnce) {
    for (const auto& [corners, diagonals] :
         std::vector<std::pair<int, size_t>>{{3, 0}, {4, 2}, {5, 5}, {6, 9}, {10, 35}}) {
        std::vector<Vec2> places;
        // Goes clockwise from the top, as PolygonRegular does.
        for (int i = 0; i < corners; ++i) places.emplace_back(TurnedAbout({}, kUp, float(-360 * i) / float(corners)));
        auto* all = Make(places, "<PolygonDiagonals/><PolygonHexDiagonals/>");
        // Each of n corners reaches n - 3 others, and every diagonal would be counted twice: 10 *
        // 7 / 2 = 35.
        EXPECT_EQ(all->Get<PolygonDiagonals>()->lines.size(), diagonals);
        // The three long diagonals exist for six corners alone; other figures must get none.
        EXPECT_EQ(all->Get<PolygonHexDiagonals>()->lines.size(), corners == 6 ? 3u : 0u);
    }
}

TEST_F(Polygons, PutsTheLettersOfItsPartsBeyondTheirAngles) {
    auto* figure = Make({{2, 0}, {0, 0}, {0, 2}, {2, 2}}, "<PolygonDefinitions alfa=\"A\" beta=\"B\"/>", "",
                        "<object name=\"A\"/><object name=\"B\"/>");
    // A distance of 0.25 along a diagonal direction, as a share for x and y each: about 0.177.
    const float way = 0.25f * 0.70710678f;
    ExpectNear(figure->object->Find("A")->transform->Position(), {way, way, 0});
    // The second letter belongs to the outer angle at (0, 2), between the left side extended
    // upwards and the upper side, so it lies above the square.
    ExpectNear(figure->object->Find("B")->transform->Position(), {way, 2 + way, 0});
}

TEST_F(Polygons, TheCircleFollowsItsCenter) {
    auto* circle =
        stage.Load<PolygonCircleDefinitions>("<object><PolygonCircleDefinitions/><object name=\"Center\"/></object>");
    stage.Frame();
    ExpectNear(circle->lines[2]->Points()[0], {-1, 0, 0});
    ExpectNear(circle->arco->Points()[60], {-0.5f, -0.8660254f, 0.0165f});
    circle->center->transform->SetPosition({3, 0, 0});
    circle->center->transform->SetEuler({0, 0, 90});
    stage.Frame();
    // The quarter turn counterclockwise carries the end at the left of the center to below it, and
    // the one at the right to above it.
    ExpectNear(circle->lines[0]->Points()[1], {3, -1, 0});
    ExpectNear(circle->lines[1]->Points()[1], {3, 1, 0});

    auto* handle = SceneObject::Create("Handle", circle->center);
    // Local (1, 0) is seen at (3, 1), because the center is at (3, 0) and turned by 90°. The drag
    // below starts there.
    handle->transform->SetLocalPosition({1, 0, 0});
    handle->Add<SphereCollider>();
    handle->Add<HandleAroundCenter>();
    stage.Frame(2);
    stage.Drag(Pixel({3, 1}), Pixel({1, 0}));  // farther out than the circle
    // Only the direction of the pointer counts: it is 2 to the left of the center, but the line
    // ends at the radius of 1.
    ExpectNear(circle->lines[1]->Points()[1], {2, 0, 0});
}

// ---- the lesson's manager ----

class PolygonManager : public Polygons {
protected:
    PolygonManager() {
        // Both fields point to the same object, which starts inactive, so a text can be read only
        // after the manager has switched it on.
        manager = stage.Load<PoligonosUniqueManager>(
            R"(<object name="UniqueLessonManager"><PoligonosUniqueManager labelMaker="Label" text="Label"/>
                 <object name="Label" rect="center" active="false"><Label/></object></object>)");
    }
    // Runs a frame first, so each call also lets the figures react to a change made just before. A
    // hidden label reads as empty.
    std::string Label() {
        stage.Frame();
        return manager->labelMaker->IsActive() ? manager->text->Text() : "";
    }
    PoligonosUniqueManager* manager;
};

TEST_F(PolygonManager, TheLabelSaysWhatKindAFigureIs) {
    auto* figure = Make({{0, 0}, {2, 1}, {0, 2}, {1, 1}}, "<PolygonConvex pPoint=\"P\" qPoint=\"Q\"/>", "",
                        "<object name=\"P\"/><object name=\"Q\"/>");
    const SceneObject *p = figure->object->FindWithInactive("P"), *q = figure->object->FindWithInactive("Q");
    EXPECT_EQ(Label(), "Non Convex");
    // At x = 0.5 the lower arm of the arrow reaches from 0.25 to 0.5, and the point is halfway, at
    // 0.375. The upper arm mirrors it at 1.625, so the line between the two points leaves the
    // figure in the hollow.
    ExpectNear(p->transform->Position(), {0.5f, 0.375f, 0});
    ExpectNear(q->transform->Position(), {0.5f, 1.625f, 0});
    figure->vertexes[3]->transform->SetPosition({-1, 1, 0});
    EXPECT_EQ(Label(), "Convex");
    EXPECT_FALSE(p->IsActive());
    for (Vec3 straight : {Vec3(0, 1, 0), Vec3(0, 1.5f, 0)}) {  // a corner on a side that stays straight
        figure->vertexes[3]->transform->SetPosition(straight);
        EXPECT_EQ(Label(), "Convex");
    }
    // Another step hides the label; the next change of a figure brings it back.
    manager->StepWasSelected("another");
    EXPECT_FALSE(manager->labelMaker->IsActive());
    // The side from (0, 2) to (3, 0) now cuts the one from (0, 0) to (2, 1).
    figure->vertexes[3]->transform->SetPosition({3, 0, 0});
    EXPECT_EQ(Label(), "Star");
    for (const auto& corner : figure->vertexes) {  // one after the other onto one point
        corner->transform->SetPosition({1, 1, 0});
        // The outline degenerates step by step; which kind is named is left open, but there has to
        // be one.
        EXPECT_NE(Label(), "");
    }
}

TEST_F(PolygonManager, ActionsChangeTheFigures) {
    const auto family = [&](const char* name) {
        std::string figures;
        // There is no figure with five corners, which tests the gap. The one with four is active
        // and thus the starting point.
        for (int n : {3, 4, 6}) {
            figures += Concat("<object name=\"", n, "\"", n == 4 ? "" : " active=\"false\"",
                              "><MathPolygonDrawer vertexes=\"");
            for (int i = 0; i < n; ++i) figures += Concat(i ? "; " : "", 'C', i);
            figures += "\"/><PolygonRegular/><object name=\"Center\"/>";
            for (int i = 0; i < n; ++i) {
                figures += Concat("<object name=\"C", i, "\" position=\"0 ", n, " 0\"><ForceRegularPolygon/></object>");
            }
            figures += "</object>";
        }
        return stage.Load<PolygonSideCountController>(
            Concat("<object name=\"", name, "\"><PolygonSideCountController makePolygonsSimilar=\"true\"/>", figures,
                   "</object>"));
    };
    auto *diagonals = family("Diagonals"), *names = family("Names");
    manager->diagonais = diagonals->object;
    manager->nomeLados = names->object;
    manager->paralelogramo = manager->defRegulares = diagonals->object;
    // Each action continues from the state before. The increase goes from 4 over the gap to 6 and
    // stays there; the decrease stays at 3. A number without a figure and a word in place of a
    // number change nothing. The regular polygon's action moves the same controller, because both
    // fields hold its object.
    const struct {
        const char* action;
        int shown;
    } steps[] = {{"DiagonalsIncrease", 6},      {"DiagonalsIncrease", 6},
                 {"SetDiagonalsSideCount3", 3}, {"DiagonalsDecrease", 3},
                 {"SetDiagonalsSideCount5", 3}, {"SetDiagonalsSideCountMany", 3},
                 {"RegularPolygonIncrease", 4}, {"Nothing", 4}};
    for (const auto& step : steps) {
        manager->ExecuteUniqueAction(step.action);
        EXPECT_EQ(diagonals->activePoly, step.shown) << step.action;
    }
    EXPECT_EQ(names->activePoly, 3) << "it changes with the diagonals only";
    const auto* shown = diagonals->polygons[4]->Get<MathPolygonDrawer>();
    // The place of the first corner is handed on from 4 to 6 to 3 and back to 4, so the radius is
    // still 4 and the second corner lies a quarter turn further.
    ExpectNear(Corner(shown, 0), {0, 4, 0});  // from one figure to the next
    ExpectNear(Corner(shown, 1), {4, 0, 0});

    manager->ExecuteUniqueAction("RegToggleCircInt");
    // Hidden figures must follow the toggle too, so they are included in the search.
    for (const PolygonRegular* regular : diagonals->object->GetAllBelowWithInactive<PolygonRegular>()) {
        EXPECT_FALSE(regular->showCircInt);
    }
    // A preset shape needs the object of one figure, not of the whole family.
    manager->paralelogramo = shown->object;
    manager->ExecuteUniqueAction("QuadParalelQuadrados");
    ExpectNear(Corner(shown, 1), {0.3f, -0.2f, 0});
}

TEST_F(PolygonManager, OneExampleIsThereAtATime) {
    auto* kinds =
        stage.Load<PolygonClassificaiton>(R"(<object><PolygonClassificaiton convex="A" nonConvex="B" star="C"/>
        <object name="A" position="1 0 0" active="false"/><object name="B" active="false"/><object name="C" active="false"/></object>)");
    manager->classPoligonos = kinds->object;
    EXPECT_EQ(kinds->current->Name(), "Convex polygon");
    // The example stands where its template does.
    ExpectNear(kinds->current->transform->Position(), {1, 0, 0});
    // The same kind twice in a row must still leave a single example.
    for (const auto& [action, name] : {std::pair("PolygonClassificationStar", "Star polygon"),
                                       std::pair("PolygonClassificationStar", "Star polygon"),
                                       std::pair("PolygonClassificationNonConvex", "NonConvex polygon")}) {
        manager->ExecuteUniqueAction(action);
        stage.Frame();
        EXPECT_EQ(kinds->current->Name(), name);
        // Three templates and the current example; a former one left behind would be the fifth
        // child.
        EXPECT_EQ(kinds->object->ChildCount(), 4);
    }
}
