/*
 * Tests for components that react to distances, boxes, drags and rays. Most of them move one
 * object, let a few frames pass and check what the others have made of it. Many cases also check
 * that something stays as it was: when nothing moved, when a ray misses, when lines are parallel
 * or when a drag would leave its box. The cases within a test run in order on the same objects, so
 * some depend on the state that the one before left.
 */
#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"
#include "scene_lessons/camera_input/pointer/drag_by_collider.h"
#include "scene_lessons/kit/lines/path_traces.h"
#include "scene_lessons/kit/messages/scene_set_up.h"
#include "scene_lessons/kit/motion/by_distance.h"
#include "scene_lessons/kit/motion/drag_helpers.h"
#include "scene_lessons/kit/motion/inside_bounds.h"
#include "scene_lessons/kit/motion/keep_within.h"
#include "scene_lessons/kit/motion/markers.h"

// The stage has to be declared before a and b, since members are made in that order and both are
// loaded through it. A and B begin at the same place, and many tests set their distance by moving
// B alone along x.
struct Reactions : testing::Test {
    Stage stage;
    Transform* a = stage.Load("<object name='A'/>")->transform;
    Transform* b = stage.Load("<object name='B'/>")->transform;
};

TEST_F(Reactions, FollowADistance) {
    struct Case {
        float distance, opacity, light, tiling;
        bool active;
    };
    // Light and tiling follow the opacity: at 0.3 they are 0.5 + 0.5 * 0.6667 = 0.8333 and 1 + 2 *
    // 0.6667 = 2.3333. At 0.05 the pair is nearer than the range: opacity and light stay at their
    // full value, while tiling and activity go back to what they are far away.
    const Case plain[] = {{0.5f, 0, 0.5f, 1, false}, {0.3f, 0.6667f, 0.8333f, 2.3333f, true}, {0.05f, 1, 1, 1, false}};
    // Opacity is one minus the plain one, 1 - 0.6667 = 0.3333, and tiling follows it as before: 1
    // + 2 * 0.3333 = 1.6667. The light is half the opacity here, so minIntensity is its upper end.
    const Case inverted[] = {{0.5f, 1, 0.5f, 3, true}, {0.3f, 0.3333f, 0.1667f, 1.6667f, false}, {0.05f, 0, 0, 3, true}};
    for (const bool isInverted : {false, true}) {
        const std::string pair = Concat("obj1='/A' obj2='/B' inverted='", isInverted ? "true" : "false", "'");
        SceneObject* thing = stage.Load("<object><MeshRenderer/><Light/><AnimateMaterialOffset/><object name='Shown'/>"
                                        "<ControlOpacityBasedOnDistance renderers='.' " + pair + "/>"
                                        "<ControlLightIntensityBasedOnDistance lights='.' minIntensity='0.5' " + pair + "/>"
                                        "<ControlTexTillingBasedOnDistance materialAnimators='.' " + pair + "/>"
                                        "<ControlActiveBasedOnDistace objects='Shown' " + pair + "/></object>");
        thing->Get<Renderer>()->SetMaterial(std::make_shared<Material>("Diffuse"));
        for (const Case& each : isInverted ? inverted : plain) {
            b->SetPosition({each.distance, 0, 0});
            stage.Frame();
            EXPECT_NEAR(thing->Get<Renderer>()->OwnMaterial()->GetColor().a, each.opacity, 1e-4f) << each.distance << isInverted;
            EXPECT_NEAR(thing->Get<Light>()->intensity, each.light, 1e-4f) << each.distance << isInverted;
            EXPECT_NEAR(thing->Get<AnimateMaterialOffset>()->xTiling, each.tiling, 1e-4f) << each.distance << isInverted;
            EXPECT_EQ(thing->Child("Shown")->IsActive(), each.active) << each.distance << isInverted;
        }
        // A value set from elsewhere must survive while the distance stays the same, as the
        // components write only when it changes.
        thing->Get<Light>()->intensity = 7;
        stage.Frame(3);
        EXPECT_EQ(thing->Get<Light>()->intensity, 7) << "nothing moved";
        // Enabling them again makes them write once more, though A and B still stand where they
        // were.
        thing->SetActive(false);
        thing->SetActive(true);
        stage.Frame();
        EXPECT_NE(thing->Get<Light>()->intensity, 7);
    }
}

TEST_F(Reactions, StayAsTheyAreOnceOutside) {
    auto* thing = stage.Load("<object><object name='Shown'/><ControlActiveBasedOnDistace objects='Shown' obj1='/A' obj2='/B' "
                             "waitResetToChangeIfWentOutside='true'/></object>");
    const auto shownAt = [&](float distance) {
        b->SetPosition({distance, 0, 0});
        stage.Frame();
        return thing->Child("Shown")->IsActive();
    };
    EXPECT_TRUE(shownAt(0.3f));
    // Leaving the range locks the object as hidden, so coming back to 0.3, which showed it before,
    // no longer does. Only switching the component off and on lifts that.
    EXPECT_FALSE(shownAt(1));
    EXPECT_FALSE(shownAt(0.3f));
    thing->Get<ControlActiveBasedOnDistace>()->SetEnabled(false);
    thing->Get<ControlActiveBasedOnDistace>()->SetEnabled(true);
    EXPECT_TRUE(shownAt(0.3f));
}

TEST_F(Reactions, GrowAsOthersComeCloser) {
    // B has to stand here before the component is loaded: the distance at the start, 5, is the one
    // that gives size 1.
    b->SetPosition({5, 0, 0});
    stage.Load("<object><SizeByDistance objectToResize='/A' toCompare='/B' active='true'/></object>");
    // The sizes follow 2 - x / 5 and stop at zero: 4 gives 1.2, 10 gives 0, and 20 would give -2
    // but stays at 0.
    for (const auto& [x, size] : {std::pair(5.f, 1.f), {4, 1.2f}, {10, 0}, {20, 0}}) {
        b->SetPosition({x, 0, 0});
        stage.Frame();
        EXPECT_NEAR(a->LocalScale().y, size, 1e-5f) << x;
    }
}

TEST_F(Reactions, TellInsideFromOutside) {
    // Zone reaches from x = 9 to 11 and Second from 10.5 to 11.5, so 10.9 lies in both.
    stage.Load("<object name='Zone' position='10 0 0' scale='2 2 2'><BoxCollider/></object>");
    stage.Load("<object name='Second' position='11 0 0'><BoxCollider/></object>");
    SceneObject* probe = stage.Load(R"(<object name="Probe"><MeshRenderer/><PathTracer/><ParticleSystem/>
        <object name="In"/><object name="Out"/>
        <ActivateInsideBounds bounds="/Zone" toActivate="In" toDeactivate="Out"/><EmissionInsideBounds cube="/Zone"/>
        <RendererInsideBounds cube="/Zone" emitInsideBounds="true"/>
        <ChangeMaterialWhenInsideBounds changePathTracerColor="true"/></object>)");
    auto* change = probe->Get<ChangeMaterialWhenInsideBounds>();
    for (const char* name : {"Zone", "Second"}) {
        // The order matters: Second comes later in the list and therefore wins where the two
        // overlap.
        change->regions.push_back({{FindObject(name)->Get<BoxCollider>()}, std::make_shared<Material>("Diffuse")});
        change->regions.back().mat->name = name;
    }
    struct Case {
        float x;
        bool inside;
        const char* material;
    };
    // The first case comes before any region was entered, so there is no material yet. At 20 the
    // probe is outside again but keeps Second, and the last case shows that Zone can take over
    // once more.
    for (const Case& each : {Case{0, false, ""}, {9.5f, true, "Zone"}, {10.9f, true, "Second"},
                            {20, false, "Second"}, {9.5f, true, "Zone"}}) {
        probe->transform->SetPosition({each.x, 0, 0});
        stage.Frame(2);
        EXPECT_EQ(probe->Child("In")->IsActiveSelf(), each.inside) << each.x;
        EXPECT_EQ(probe->Child("Out")->IsActiveSelf(), !each.inside) << each.x;
        EXPECT_EQ(probe->Get<ParticleSystem>()->emits, !each.inside) << each.x;
        EXPECT_EQ(probe->Get<MeshRenderer>()->IsEnabled(), each.inside) << each.x;
        const auto material = probe->Get<MeshRenderer>()->SharedMaterial();
        EXPECT_EQ(material ? material->name : "", each.material) << each.x;
        const auto trace = probe->Get<PathTracer>()->traceMaterial;
        EXPECT_EQ(trace ? trace->name : "", each.material) << each.x;
    }
}

TEST_F(Reactions, KeepWithinTheirLimits) {
    // The offset of the collider is scaled too: its middle is at 1 + 4 * 0.1 = 1.4, so the box
    // reaches from -0.6 to 3.4 along x and from -2 to 2 along y.
    stage.Load("<object name='Room' position='1 0 0' scale='4 4 4'><BoxCollider center='0.1 0 0'/></object>");
    // With the boxes switched off only the default maxDist of 10 around A counts: 12 is pulled
    // back to 10, while 9 below may stay. The other object has no centre, so only the box holds
    // it.
    SceneObject* free = stage.Load("<object><KeepWithinBounds centre='/A' useBoundsOnly='false' bounds='/Room'/></object>");
    SceneObject* caught = stage.Load("<object><KeepWithinBounds bounds='/Room'/></object>");
    for (const auto& [place, near, inside] : {std::tuple(Vec3(12, 0, 0), Vec3(10, 0, 0), Vec3(3.4f, 0, 0)),
                                              {Vec3(1, 1, 1), Vec3(1, 1, 1), Vec3(1, 1, 1)},
                                              {Vec3(0, -9, 0), Vec3(0, -9, 0), Vec3(0, -2, 0)}}) {
        free->transform->SetPosition(place);
        caught->transform->SetPosition(place);
        stage.Frame(3);
        EXPECT_TRUE(Near(free->transform->Position(), near)) << place.x;
        EXPECT_TRUE(Near(caught->transform->Position(), inside)) << place.x;
    }
}

// ---- drags and markers ----

TEST_F(Reactions, BoatsTurnToTheirWay) {
    stage.Load("<object name='Dock'><BoatDraggerDirectionHandler movable='/A'/></object>");
    // While the boat stands still it has no direction to follow, and its own angle must remain.
    a->SetLocalEuler({0, 30, 0});
    stage.Frame(5);
    EXPECT_NEAR(a->Euler().y, 30, 1e-3f);
    // It turns bit by bit, so it gets many frames of moving along x to come within a degree of 90.
    for (int i = 0; i < 500; ++i) {
        a->Move(kRight * 0.2f);
        stage.Frame();
    }
    EXPECT_NEAR(a->Euler().y, 90, 1);
    // The rotation is put back when the handler is switched off, without waiting for a frame.
    FindObject("Dock")->SetActive(false);
    EXPECT_EQ(a->Euler().y, 0);
}

TEST_F(Reactions, DragsStayOnThePlaneBeforeTheCamera) {
    stage.SetScreen({600, 600});
    stage.Load("<object tag='MainCamera' position='0 0 -10'><Camera orthographic='true' orthographicSize='3'/></object>");
    // The box encloses the ball, so it is put on another layer for the press to reach the ball.
    stage.Load("<object name='Room' scale='2 2 2'><BoxCollider/></object>")->layer = kUnseenLayer;
    SceneObject* ball = stage.Load("<object position='0 0 -1'><SphereCollider/><DragObjectAlongCameraView limitBounds='/Room'/></object>");
    ball->transform->SetPosition({0, 0, 0});
    stage.Frame(2);
    // The view is 6 units high on 600 pixels, so 100 pixels make one unit. The press is 0.1 beside
    // the middle of the ball, and that offset has to last: the 70 and 40 pixels of the next move
    // shift it by 0.7 and 0.4.
    stage.Press({310, 300});
    stage.MovePointer({380, 340});
    EXPECT_TRUE(Near(ball->transform->Position(), Vec3(0.7f, 0.4f, 0)));
    // This would bring the ball to x = 1.4, beyond the box that ends at 1, so the whole move is
    // refused, its change in y included.
    stage.MovePointer({450, 300});
    EXPECT_TRUE(Near(ball->transform->Position(), Vec3(0.7f, 0.4f, 0))) << "it doesn't slide along the edge";
    stage.MovePointer({310, 250});
    EXPECT_TRUE(Near(ball->transform->Position(), Vec3(0, -0.5f, 0)));
}

TEST_F(Reactions, MarkersShowWhereThingsMeet) {
    // This box lies on the ray before the wall. The marker must still go to the front of the wall,
    // at 3 - 0.5 = 2.5.
    stage.Load("<object position='0 0 1'><BoxCollider/></object>");
    SceneObject* wall = stage.Load("<object position='0 0 3'><BoxCollider/>"
                                   "<CastContactPoint initialCast='/A' contactMarker='/B'/></object>");
    stage.Frame();
    EXPECT_TRUE(Near(b->Position(), Vec3(0, 0, 2.5f))) << "through what stands before it";
    // The front is now at 8.5, beyond the ray's length of 3. The wall also has to stay out of
    // reach below, where another component moves the same marker.
    wall->transform->SetPosition({0, 0, 9});
    stage.Frame();
    EXPECT_TRUE(Near(b->Position(), Vec3(0, 0, 2.5f)));

    // The first line runs along x and the second along z, 5 above it at x = 1. They never cross,
    // so the marker goes to the nearest point on the first one, (1, 0, 0).
    stage.Load("<scene><object name='C' position='4 0 0'/><object name='D' position='1 5 -3'/>"
               "<object name='E' position='1 5 8'/></scene>");
    stage.Load("<object><GetIntersectionOf pointA1='/A' pointA2='/C' pointB1='/D' pointB2='/E' IntersectPoint='/B'/></object>");
    stage.Frame();
    EXPECT_TRUE(Near(b->Position(), Vec3(1, 0, 0)));
    FindObject("E")->transform->SetPosition({9, 5, -3});
    stage.Frame();
    EXPECT_TRUE(Near(b->Position(), Vec3(1, 0, 0))) << "parallel lines";
}

TEST_F(Reactions, CopiesOfATemplateComeAndGo) {
    stage.AddResource("Bird.xml", "<object name='Bird' position='0 2 0'/>");
    SceneObject* nest = stage.Load("<object position='5 0 0'><object name='Nest' position='1 1 1'>"
                                   "<Exp_PrefabInstantiate targetPrefab='template:Bird'/></object></object>");
    // The middle round switches the nest off, which must take the copy away; the last one has to
    // bring a single new one.
    for (int round = 0; round < 3; ++round) {
        nest->Child("Nest")->SetActive(round != 1);
        stage.Frame(2);
        SceneObject* bird = nest->Child("Bird");
        ASSERT_EQ(bird != nullptr, round != 1);
        // The copy is a sibling of the nest and keeps the template's place under their parent: 5 +
        // 0 along x and 2 along y. The nest's own (1, 1, 1) doesn't count.
        EXPECT_TRUE(!bird || bird->transform->Position() == Vec3(5, 2, 0));
        EXPECT_EQ(nest->ChildCount(), round != 1 ? 2 : 1);
    }
}
