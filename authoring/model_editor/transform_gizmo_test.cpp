/*
 * Drives the gizmo with pointer input in a staged scene and compares the target's transform with
 * values worked out by hand. The fixture builds a camera, an empty target and a panel that holds
 * the gizmo; a test then picks a mode with Use, turns scene units into pixels with PixelOf, and
 * presses, drags or hovers through the stage. Results are read from the target, the gizmo's axis
 * getters, the static camera lock and the mesh that Drawn finds.
 */
#include "authoring/model_editor/transform_gizmo.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "lesson_scene/camera/main_camera.h"

using Gizmo = TransformEditorGizmoHandler;
using Axis = Gizmo::Axis;

// A target at the origin, seen from a distance of 10: handles are 1.25 long, and 50 pixels are one unit.
class TransformGizmo : public testing::Test {
protected:
    TransformGizmo() {
        stage.SetScreen({1000, 500});
        camera = stage.Load<Camera>(R"(<object tag="MainCamera" position="0 0 -10"><Camera/><QelMainCameraManager/></object>)");
        // The view is 20 by 10 units on 1000 by 500 pixels, hence 50 pixels a unit both ways.
        // Being parallel, it gives the same pixel at whatever depth a handle lies, so PixelOf
        // needs no z.
        camera->SetProjectionMatrix(glm::orthoRH_NO(-10.f, 10.f, -5.f, 5.f, 0.1f, 100.f));
        target = stage.Load(R"(<object name="Target"/>)");
        // The gizmo sits on an object of its own, so that a test can destroy the target and keep
        // the gizmo, or the other way round.
        gizmo = SceneObject::Create("Panel")->Add<Gizmo>();
        gizmo->myTarget = target->transform;
    }
    void Use(TransformType type) {
        gizmo->transformType = type;
        stage.Frame(2);
    }
    static Vec2 PixelOf(Vec2 point) { return Vec2(500, 250) + point * 50.f; }
    // Relies on the gizmo's renderer being the sole one in the scene, and on the gizmo being
    // enabled: without a renderer there is nothing to dereference.
    Mesh& Drawn() { return *FindComponent<MeshRenderer>()->mesh; }

    Stage stage;
    Ref<Camera> camera;
    Ref<SceneObject> target;
    Ref<Gizmo> gizmo;
};

TEST_F(TransformGizmo, MovesAlongItsArrowsAndWithinItsSquares) {
    struct Case {
        Vec2 grip, way;
        Axis axis, plane;
        Vec3 moved;
    };
    const Case cases[] = {
        {{1, 0}, {2, 1}, Axis::X, Axis::None, {2, 0, 0}},
        {{0, 1.4f}, {2, 1}, Axis::Y, Axis::None, {0, 1, 0}},
        {{0.2f, 0.2f}, {2, 1}, Axis::Z, Axis::Z, {2, 1, 0}},  // a shaft is near, too
        {{3, 3}, {2, 1}, Axis::None, Axis::None, {0, 0, 0}},
    };
    Use(TransformType::Move);
    for (const Case& each : cases) {
        // The previous case has moved the target and its handles with it; the grips count from the
        // origin.
        target->transform->SetPosition(Vec3(0));
        stage.Frame(2);
        stage.MovePointer(PixelOf(each.grip));
        EXPECT_EQ(gizmo->GetTranslatingAxis(), each.axis);
        EXPECT_EQ(gizmo->GetTranslatingAxisPlane(), each.plane);
        stage.Press(PixelOf(each.grip));
        EXPECT_EQ(gizmo->IsTransforming(), each.axis != Axis::None);
        EXPECT_EQ(QelMainCameraManager::IsCameraLocked(), gizmo->IsTransforming());
        // The way is slanted on purpose: with (2, 1) the x arrow must keep 2 and drop 1, while the
        // square takes both.
        stage.MovePointer(PixelOf(each.grip + each.way));
        stage.Release();
        EXPECT_FALSE(gizmo->IsTransforming());
        EXPECT_LT(Distance(target->transform->Position(), each.moved), 1e-3f) << each.grip.x << " " << each.grip.y;
        // Leaves the handles, so that the next case starts without a hovered axis.
        stage.MovePointer(PixelOf({5, 4}));
    }
}

TEST_F(TransformGizmo, TurnsAroundItsRingsAndFreelyBetweenThem) {
    Use(TransformType::Rotate);
    const float unit = 5;
    // The ring around y, seen from its edge, is a line from left to right. Its front follows the pointer.
    stage.Drag(PixelOf({0.4f, 0}), PixelOf({0.9f, 0}));
    // The drag is half a unit, or 25 pixels, and should turn the target by 0.5 * 100 / 5 = 10
    // degrees.
    EXPECT_LT(AngleBetween(target->transform->Rotation(), AboutAxis(kUp, -0.5f * 100 / unit)), 0.05f);

    // The ring around z faces the author, who drags its right side up.
    target->transform->SetRotation(kNoRotation);
    // Both ends lie on the ring of radius 1.25: (1, 0.75) at about 37 degrees and (0.75, 1) at
    // about 53. The turn must leave the forward direction alone and lift the right side.
    stage.Drag(PixelOf({1.25f * 0.8f, 1.25f * 0.6f}), PixelOf({0.75f, 1}));
    EXPECT_GT(AngleBetween(target->transform->Rotation(), kNoRotation), 3);
    EXPECT_LT(Distance(target->transform->Forward(), kForward), 1e-3f);
    EXPECT_GT(target->transform->Right().y, 0);

    target->transform->SetRotation(kNoRotation);
    stage.Frame(2);
    // This point is about 0.71 from the centre, well inside the rings, where the gizmo reports Any
    // and turns freely.
    stage.MovePointer(PixelOf({0.5f, 0.5f}));
    EXPECT_EQ(gizmo->GetTranslatingAxis(), Axis::Any);
    stage.Drag(PixelOf({0.5f, 0.5f}), PixelOf({1.5f, 0.5f}));
    // One unit is 50 pixels, at 0.2 degrees each: 10 degrees around the up axis.
    EXPECT_LT(AngleBetween(target->transform->Rotation(), AboutAxis(kUp, -50 * 0.2f)), 0.05f);
}

TEST_F(TransformGizmo, ScalesOneAxisOrAllInProportion) {
    Use(TransformType::Scale);
    target->transform->SetLocalScale({1, 2, 2});
    target->transform->SetEuler({0, 0, 90});  // its x axis points up
    stage.Frame(2);
    stage.Drag(PixelOf({0, 1.3f}), PixelOf({0, 2.3f}));
    // A pull of one unit along the turned x axis adds 1 to x, from 1 to 2; y and z stay at 2.
    EXPECT_LT(Distance(target->transform->LocalScale(), {2, 2, 2}), 1e-3f);

    target->transform->SetLocalScale({1, 2, 2});
    stage.Frame(2);
    stage.Drag(PixelOf({0, 0}), PixelOf({3, 0}));  // to the right it grows
    EXPECT_LT(Distance(target->transform->LocalScale(), {2, 4, 4}), 1e-3f);
    // A long pull to the left must not push the scale through zero, which would mirror the target.
    stage.Drag(PixelOf({0, 0}), PixelOf({-9, 0}));
    EXPECT_GT(target->transform->LocalScale().x, 0);
}

TEST_F(TransformGizmo, LooksEquallyLargeAndRestsWhileNothingMoves) {
    Use(TransformType::Move);
    const auto reach = [&] { return Drawn().GetBounds().max.x; };
    // Equals 5 * (0.25 + 2 * 0.03) = 1.55 at a distance of 10; at 20 the factor is 10, and the
    // reach 3.1.
    EXPECT_NEAR(reach(), 1.25f + 2 * 0.03f * 5, 1e-3f);
    camera->transform->SetPosition({0, 0, -20});
    stage.Frame();
    EXPECT_NEAR(reach(), 2 * (1.25f + 2 * 0.03f * 5), 1e-3f);
    // The fixture's own matrix has to go before orthographicSize can count. The view is then 2 * 3
    // = 6 units high, and that height takes the place of the distance factor.
    camera->SetProjectionMatrix({});
    camera->orthographic = true;
    camera->orthographicSize = 3;
    stage.Frame();
    stage.MovePointer(PixelOf({4, 4}));
    EXPECT_NEAR(reach(), 6 * (0.25f + 2 * 0.03f), 1e-3f);

    const unsigned changes = Drawn().Changes();
    stage.Frame(3);
    // The mesh counts its changes, so an equal count shows that idle frames do not build it again.
    EXPECT_EQ(Drawn().Changes(), changes);
    gizmo->SetEnabled(false);
    EXPECT_FALSE(FindComponent<MeshRenderer>());
    gizmo->SetEnabled(true);
    EXPECT_TRUE(FindComponent<MeshRenderer>());
}

TEST_F(TransformGizmo, OutlivesItsTargetAndTakesItsHandlesWithIt) {
    Use(TransformType::Move);
    stage.Press(PixelOf({1, 0}));
    // The target goes in the middle of a drag: the gizmo must end the drag by itself and draw
    // nothing.
    target->Destroy();
    stage.MovePointer(PixelOf({2, 0}));
    stage.Frame();
    EXPECT_FALSE(gizmo->IsTransforming());
    EXPECT_TRUE(Drawn().Positions().empty());

    gizmo->object->Destroy();
    stage.Frame();
    EXPECT_FALSE(FindComponent<MeshRenderer>());
}

TEST_F(TransformGizmo, LeavesThePointerToWhatLiesAboveIt) {
    stage.Load(R"(<object rect="fill"><Canvas/><Image catchesPointer="true"/></object>)");
    Use(TransformType::Move);
    stage.Drag(PixelOf({1, 0}), PixelOf({2, 0}));
    // The same drag would move the target along x if the image did not cover the screen.
    EXPECT_EQ(target->transform->Position(), Vec3(0));
}
