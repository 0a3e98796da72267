/*
 * Plays whole drags on a staged scene with a simulated pointer and checks what they leave behind.
 * The fixture loads a camera, a socket that takes the tag Lamp and a lamp whose home is (-2, 0,
 * 0), and turns places in the world into pixels for the pointer. Socket and lamp each carry a log
 * that writes down messages as they come, so the order of the messages is tested along with
 * positions, layers and colliders.
 */
#include "scene_lessons/camera_input/pointer/drag_key.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/camera_input/pointer/drag_receiver.h"

// What pieces and their places tell.
class KeyLog : public Component {
public:
    std::string heard;

    void WasPickedUp() { heard += "picked "; }
    void KeyRemoved() { heard += "removed "; }
    void WasReleased() { heard += "released "; }
    void ConnectedToReceiver(Exp_DragReceiver*) { heard += "connected "; }
    void OnReceive(Exp_DragKey*) { heard += "receive "; }
    void OnReceiveEnd(Exp_DragKey*) { heard += "settled "; }
    void OnRemove() { heard += "free "; }
    void BelongCheckFailed(Exp_DragKey*) { heard += "refused "; }
    // Empties the log as it hands it out, so a check sees just what was heard since the one
    // before.
    std::string Take() { return std::exchange(heard, {}); }
};
REGISTER_COMPONENT(KeyLog, METHOD(WasPickedUp), METHOD(KeyRemoved), METHOD(WasReleased), METHOD(ConnectedToReceiver), METHOD(OnReceive),
                   METHOD(OnReceiveEnd), METHOD(OnRemove), METHOD(BelongCheckFailed));

struct DragKeys : testing::Test {
    Stage stage;
    Camera* camera;
    Exp_DragKey* key;
    Exp_DragReceiver* place;

    DragKeys() {
        stage.SetScreen({800, 600});
        camera = stage.Load<Camera>(R"(<object name="Eye" tag="MainCamera" position="0 0 -10"><Camera/></object>)");
        // The anchors are children: in the world Start lies at (2, 1, 1) and End at (2, 0, 1), the
        // socket's own place.
        place = stage.Load<Exp_DragReceiver>(R"(<object name="Socket" position="2 0 1"><BoxCollider/><KeyLog/>
            <Exp_DragReceiver targetTags="Lamp" anchorStart="Start" anchorEnd="End" connectTime="0.5"/>
            <object name="Start" position="0 1 0"/><object name="End"/></object>)");
        key = stage.Load<Exp_DragKey>(R"(<object name="Lamp" position="-2 0 0"><BoxCollider/><KeyLog/><Exp_DragKey keytag="Lamp"/></object>)");
        stage.Frame(2);
    }
    Vec2 Pixel(Vec3 at) { return Vec2(camera->WorldToScreen(at)); }
    void Drag(Vec3 from, Vec3 to) {
        stage.Drag(Pixel(from), Pixel(to));
        stage.Frame();
    }
    Vec3 Place() { return key->transform->Position(); }
    static std::string Heard(Component* component) { return component->Get<KeyLog>()->Take(); }
};

TEST_F(DragKeys, APieceSettlesWhereItBelongsAndCanBeTakenAgain) {
    // The second round fails if the first leaves a collider off, a key held or the lamp away from
    // home.
    for (int round = 0; round < 2; ++round) {
        Drag({-2, 0, 0}, {2, 0, 1});
        EXPECT_EQ(Heard(key), "picked released connected ");
        EXPECT_EQ(key->object->layer, 0);
        // The glide to the first anchor takes moveTime, 0.25 s, so 0.24 s ends just short of it.
        // The way to the second takes 0.5 s more, so the next 0.6 s run past the end at 0.75 s.
        stage.Run(0.24f);
        EXPECT_LT(Distance(Place(), {2, 1, 1}), 0.1f) << "round " << round << ": first to the anchor";
        EXPECT_FALSE(key->Connected());
        stage.Run(0.6f);
        EXPECT_EQ(Place(), Vec3(2, 0, 1));
        EXPECT_EQ(Heard(place), "receive settled ");
        EXPECT_TRUE(key->Connected());
        Drag({2, 0, 1}, {0, 2, 1});
        EXPECT_EQ(Heard(key), "removed picked released ");
        EXPECT_EQ(Heard(place), "free ");
        stage.Run(0.5f);
        EXPECT_TRUE(Near(Place(), Vec3(-2, 0, 0)));
    }
}

TEST_F(DragKeys, APieceThatIsRefusedGoesHome) {
    // The socket lists only Lamp, so it must refuse both a drop and a direct SetReceiver.
    key->keytag = "Weight";
    Drag({-2, 0, 0}, {2, 0, 1});
    stage.Run(0.5f);
    EXPECT_EQ(Heard(place), "refused ");
    EXPECT_TRUE(Near(Place(), Vec3(-2, 0, 0)));
    key->SetReceiver(place);
    stage.Run(0.5f);
    EXPECT_TRUE(Near(Place(), Vec3(-2, 0, 0)));
    EXPECT_EQ(key->ThisReceiver(), nullptr);
}

TEST_F(DragKeys, WhatVanishesInTheHandOrOnItsPlaceLeavesNothingBehind) {
    stage.Press(Pixel({-2, 0, 0}));
    stage.MovePointer(Pixel({0, 0, 0}));
    EXPECT_EQ(key->object->layer, 18);
    key->object->SetActive(false);
    EXPECT_EQ(key->object->layer, 0);
    key->object->SetActive(true);
    stage.Release();
    stage.Run(0.5f);
    EXPECT_TRUE(Near(Place(), Vec3(-2, 0, 0)));

    key->SetReceiver(place);
    // The lamp is still gliding here, but GetKey has turned the socket's collider off at once.
    // Destroying the lamp midway has to turn it on again.
    stage.Run(0.1f);
    EXPECT_FALSE(place->Get<Collider>()->IsEnabled());
    key->object->Destroy();
    stage.Frame();
    EXPECT_TRUE(place->Get<Collider>()->IsEnabled());
    EXPECT_EQ(FindObjectWithInactive("Lamp_EndMover"), nullptr);
}

TEST_F(DragKeys, AThingHeldBeforeTheCameraGoesBackAlsoAfterAMereClick) {
    auto* thing = stage.Load<DragInFrontOfCamera>("<object position=\"0 2 0\"><BoxCollider/><DragInFrontOfCamera/></object>");
    stage.Frame();
    stage.Press(Pixel({0, 2, 0}));
    // Before the press the distance was about 10.2, the root of 10 * 10 + 2 * 2.
    EXPECT_LT(Distance(thing->transform->Position(), camera->transform->Position()), 2.4f);
    stage.Release();
    stage.Frame();
    EXPECT_TRUE(Near(thing->transform->Position(), Vec3(0, 2, 0)));
    EXPECT_TRUE(Near(thing->transform->LocalScale(), Vec3(1)));
}
