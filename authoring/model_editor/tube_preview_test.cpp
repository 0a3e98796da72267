/*
 * Checks the curve's places against hand-worked values, then the tube made from a loaded scene.
 * The second test lets the component build its preview by itself, inspects vertices and faces, and
 * finally runs time forward to see when the tube is replaced.
 */
#include "authoring/model_editor/tube_preview.h"

#include <gtest/gtest.h>

#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"

TEST(Paths, PassTheirEndsAndTheMiddlesBetweenInnerPoints) {
    const std::vector<Vec3> points{{0, 0, 0}, {1, 2, 0}, {3, 2, 0}, {5, -2, 0}, {7, 2, 0}, {8, 0, 0}};
    // With 4 segments, three points and more give 1 + (count - 2) * 4 places; two points come back
    // unchanged.
    const std::pair<size_t, size_t> sizes[] = {{0, 0}, {1, 0}, {2, 2}, {3, 5}, {4, 9}, {5, 13}, {6, 17}};
    for (const auto& [count, size] : sizes) {
        const std::vector<Vec3> some(points.begin(), points.begin() + long(count));
        const auto path = PathHandler::GetBezier(some, 4);
        ASSERT_EQ(path.size(), size) << count;
        if (size > 0) { EXPECT_EQ(path.back(), some.back()); }
        if (count == 4) { EXPECT_EQ(path[4], Vec3(2, 2, 0)); }
        // Halfway, the weights are 1/4, 1/2 and 1/4: x is 0.5 * 1 + 0.25 * 3 = 1.25, and y is 0.5
        // * 2 + 0.25 * 2 = 1.5.
        if (count == 3) { EXPECT_EQ(path[2], Vec3(1.25f, 1.5f, 0)); }
    }
}

TEST(TubePreview, IsClosedAroundItsPathAndFollowsThePoints) {
    Stage stage;
    auto* tube = stage.Load<PreviewTubeMeshFromPoints>(R"(<object position="5 0 0" scale="2 2 2"><PreviewTubeMeshFromPoints radius="0.1"/>
        <object/><object position="0 0 1"/><object name="End" position="0 1 1"/></object>)");
    stage.Frame(2);
    ASSERT_TRUE(tube->oldTube);
    const auto* renderer = tube->oldTube->Get<MeshRenderer>();
    const Mesh& mesh = *renderer->mesh;
    // One piece of 7 segments has 8 rings, with 6 + 1 vertices each.
    ASSERT_EQ(mesh.Positions().size(), 56u);
    // The parent is moved and doubled in size, yet the radius must stay 0.1 in the world.
    EXPECT_NEAR(Distance(TransformPoint(tube->oldTube->transform->Matrix(), mesh.Positions()[0]), Vec3(5, 0, 0)), 0.1f, 1e-4f);

    // At -1 neither row test in CreateMesh can hold, so no face is doubled and the count below is
    // exact.
    tube->segmentsWithDoubleSide = -1;  // outer faces only
    const auto outer = tube->CreateMesh();
    const auto& corners = outer->Triangles();
    ASSERT_EQ(corners.size(), 7u * 6 * 2 * 3);
    for (size_t i = 0; i < corners.size(); i += 3) {
        const Vec3 a = outer->Positions()[corners[i]], b = outer->Positions()[corners[i + 1]], c = outer->Positions()[corners[i + 2]];
        // The corner order must agree with the outward normal, or the face would be seen from
        // inside.
        ASSERT_GT(Dot(Cross(b - a, c - a), outer->Normals()[corners[i]]), 0);
    }
    tube->segmentsWithDoubleSide = 2;
    tube->CreatePreview();
    const Ref<SceneObject> former = tube->oldTube;
    // Long enough for at least two of the half-second checks.
    stage.Run(1.2f);
    EXPECT_EQ(tube->oldTube, former) << "nothing has moved";
    tube->object->Child("End")->SetActive(false);
    stage.Run(0.6f);
    EXPECT_NE(tube->oldTube, former);
    EXPECT_TRUE(tube->oldTube->Get<MeshRenderer>()->mesh->Positions().empty()) << "two points make no piece";
}
