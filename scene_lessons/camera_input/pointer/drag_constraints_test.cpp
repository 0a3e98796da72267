/*
 * Drags objects through a real camera and checks where their constraints let them end. The fixture
 * turns places in the world into pixels, so a test can say from where to where the hand goes, and
 * compares the results with a small tolerance. The axis, the plane and the rotation each get drags
 * within and beyond their limits. The order of the drags matters, since each begins where the last
 * one left the object.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/camera_input/pointer/drag_along_axis.h"
#include "scene_lessons/camera_input/pointer/drag_along_plane.h"
#include "scene_lessons/camera_input/pointer/rotate_when_dragged.h"

struct DragConstraints : testing::Test {
    Stage stage;
    Camera* camera;

    DragConstraints() {
        stage.SetScreen({800, 600});
        camera = stage.Load<Camera>(R"(<object name="Eye" tag="MainCamera" position="0 0 -10"><Camera/></object>)");
    }
    Vec2 Pixel(Vec3 place) { return Vec2(camera->WorldToScreen(place)); }
    void Drag(Vec3 from, Vec3 to) {
        stage.Drag(Pixel(from), Pixel(to));
        // One more frame lets what follows the release happen before the place is read.
        stage.Frame();
    }
    // The places are on the front of a box that is one unit deep.
    static void ExpectNear(Vec3 place, Vec3 expected, const char* what) {
        EXPECT_LT(Distance(place, expected), 0.02f) << what << ": " << place.x << " " << place.y << " " << place.z;
    }
};

TEST_F(DragConstraints, AnObjectStaysOnItsAxis) {
    for (const char* kind : {"DragObjectAlongAxis", "DragObjectBetweenObjects"}) {
        auto* box = stage.Load(Concat("<object><BoxCollider size=\"1 1 0.1\"/><", kind, " targetAxis=\"1 0 0\" min=\"-1\" max=\"1\"/></object>"));
        auto* place = box->transform;
        stage.Frame();
        // Grabbed at 0.2 and let go at 0.7, the box moves by 0.5; the 2 units upwards are lost, as
        // they lie off the axis.
        Drag({0.2f, 0, 0}, {0.7f, 2, 0});
        ExpectNear(place->Position(), {0.5f, 0, 0}, "the grabbed point follows");
        Drag({0.5f, 0, 0}, {3, 0, 0});
        ExpectNear(place->Position(), {1, 0, 0}, "stops at its end");
        camera->transform->TurnAround({0, 0, 0}, kUp, 40);
        stage.Frame();
        Drag({1, 0, 0}, {-0.5f, 0, 0});
        ExpectNear(place->Position(), {-0.5f, 0, 0}, "seen from the side");
        // The camera goes back, since the next kind is tested from the front again.
        camera->transform->SetPosition({0, 0, -10});
        camera->transform->SetRotation(kNoRotation);
        box->DestroyNow();
    }
}

TEST_F(DragConstraints, AnObjectGoesAlongItsAxisAlone) {
    auto* slider = stage.Load<DragObjectAlongAxis>(
        R"(<object><BoxCollider/><DragObjectAlongAxis targetAxis="1 0 0" min="0" max="4" moveAloneTimeScale="2" timeToWaitBeforeMoveAlone="1"/></object>)");
    // Half of the range from 0 to 4 is 2. After 0.9 seconds the wait of 1 second still lasts,
    // after 1.3 the slider is on its way, and after 1.8 it has arrived.
    slider->MoveTowards(0.5f);
    stage.Run(0.9f);
    EXPECT_EQ(slider->transform->Position().x, 0);
    stage.Run(0.4f);
    EXPECT_NEAR(slider->transform->Position().x, 1, 0.3f);
    stage.Run(0.5f);
    EXPECT_EQ(slider->transform->Position().x, 2);
    slider->MoveTowards(1);
    stage.Run(1.25f);
    // A quarter of a second after the wait it is between 2 and 4. Switching it off must put it at
    // its goal at once.
    slider->object->SetActive(false);
    EXPECT_EQ(slider->transform->Position().x, 4) << "hidden on its way";
    slider->object->SetActive(true);
    slider->MoveTowards(0);
    stage.Run(1.25f);
    // A press takes hold of the slider on its way back, and a second later it must not have moved
    // on.
    stage.Press(Pixel(slider->transform->Position()));
    const float grabbed = slider->transform->Position().x;
    stage.Run(1);
    EXPECT_EQ(slider->transform->Position().x, grabbed);
}

TEST_F(DragConstraints, AnObjectStaysOnItsPlaneAndInItsBox) {
    // Switched off, the collider doesn't catch the ray meant for the card, but its bounds from -2
    // to 2 still serve as limits.
    stage.Load(R"(<object name="Room"><BoxCollider size="4 4 4" enabled="false"/></object>)");
    auto* card = stage.Load<DragObjectAlongPlane>(
        R"(<object position="0 0 1"><BoxCollider size="1 1 0.01"/><DragObjectAlongPlane planeNormal="0 0 -1" limitBounds="/Room"/></object>)");
    stage.Frame();
    Drag({0.2f, 0, 1}, {1.2f, 1, 1});
    ExpectNear(card->transform->Position(), {1, 1, 1}, "on the plane");
    Drag({1, 1, 1}, {3, 0, 1});
    ExpectNear(card->transform->Position(), {2, 0, 1}, "along the limit");
    card->truncate = false;
    // The card stands at the edge already, so places to the right are outside and it keeps its
    // former one.
    Drag({2, 0, 1}, {4, 0, 1});
    ExpectNear(card->transform->Position(), {2, 0, 1}, "not beyond it");
    // The pointer asks for a y of 1, which the limits allow, and the modifier then makes it 0.5.
    card->modifier = {card, [](Vec3 place) { return Vec3(place.x, 0.5f, place.z); }};
    Drag({2, 0, 1}, {0, 1, 1});
    ExpectNear(card->transform->Position(), {0, 0.5f, 1}, "as it was changed");
}

TEST_F(DragConstraints, AnObjectTurnsBetweenItsLimits) {
    auto* knob = stage.Load<RotateWhenDragged>(R"(<object><BoxCollider/>
        <RotateWhenDragged useCameraAxis="false" horizontalSensitivity="1" minimumRotation="-45" maximumRotation="45" restartOnEnable="true"/></object>)");
    stage.Frame();
    knob->WasDragged({30, 0});
    EXPECT_NEAR(knob->transform->Euler().y, 30, 0.01f);
    knob->WasDragged({30, 0});
    EXPECT_NEAR(knob->transform->Euler().y, 45, 0.01f);
    // Goes on from 45, not from the 60 that were asked for: 45 less 100 is -55, limited to -45,
    // which reads as 315.
    knob->WasDragged({-100, 0});
    EXPECT_NEAR(knob->transform->Euler().y, 315, 0.01f);
    knob->object->SetActive(false);
    knob->object->SetActive(true);
    EXPECT_NEAR(AngleBetween(knob->transform->Rotation(), kNoRotation), 0, 0.01f);
}
