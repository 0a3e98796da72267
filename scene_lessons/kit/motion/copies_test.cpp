/*
 * Checks the components that copy, follow, stretch between or face other objects. The fixture's
 * Make puts the tested object below a turned and shrunken parent, so that mixing up local and
 * world coordinates shows in the result. Each test loads its components from markup, lets some
 * frames pass and compares places or directions as rounded text.
 */
#include "scene_lessons/kit/motion/copies.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "foundation/scene/reference_manager.h"
#include "scene_lessons/kit/motion/face_camera.h"
#include "scene_lessons/kit/motion/follower.h"
#include "scene_lessons/kit/motion/midpoints.h"

// Two things that others go by, and an object above those others that is turned and scaled.
struct Copies : testing::Test {
    Stage stage;
    Transform* a = stage.Load("<object name='A' position='1 2 3' rotation='0 90 0'/>")->transform;
    Transform* b = stage.Load("<object name='B' position='4 6 3'/>")->transform;
    SceneObject* above = stage.Load("<object name='Above' position='7 -1 2' rotation='20 50 10' scale='0.3 0.3 0.3'/>");

    // KeepWorld leaves the object at 9 9 9 in the world in spite of its new parent, so a
    // coordinate that a component doesn't touch still reads 9.
    Transform* Make(const std::string& component) {
        SceneObject* made = stage.Load("<object name='Made' position='9 9 9'>" + component + "</object>");
        made->SetParent(above, Placement::KeepWorld);
        return made->transform;
    }
    static std::string Text(Vec3 place) {
        // Adding zero turns a negative zero into a plain one, so -0.001 and 0.001 give the same
        // text.
        const auto text = [](float value) { return FormatNumber(std::round(value * 100) / 100 + 0.f); };
        return text(place.x) + " " + text(place.y) + " " + text(place.z);
    }
};

TEST_F(Copies, GoByOthersAndRestWhenTheyDo) {
    struct Case {
        const char *component, *before, *after;  // where it is, before and after A has moved by 2 2 2
    };
    // In the mirrored case A moves by 2, and 2 * -0.5 is -1: x and z go from 9 to 8, while y lies
    // outside XZ and stays. The middle of 1 2 3 and 4 6 3 is 2.5 4 3, and it moves by half of what
    // A does, to 3.5 5 4.
    const Case cases[] = {
        {"<PositionCopyBehaviour target='/A'/>", "1 2 3", "3 4 5"},
        {"<PositionCopyBehaviour target='/A' orientation='Y'/>", "9 2 9", "9 4 9"},
        {"<PositionCopyBehaviour target='/A' orientation='XZ'/>", "1 9 3", "3 9 5"},
        {"<PositionCopyBehaviour target='/A' orientation='None' copyRotation='true'/>", "9 9 9", "9 9 9"},
        {"<SoftInfluenceBehaviour influence='/A' influenceAxis='XZ' influenceFactor='0.5' mirrored='true'/>", "9 9 9", "8 9 8"},
        {"<SoftInfluenceBehaviour influence='/A'/>", "9 9 9", "11 11 11"},
        {"<Follower target='/A' instant='true' restrictToAxis='y'/>", "9 2 9", "9 4 9"},
        {"<Follower target='/A' speed='50' rotation='true'/>", "1 2 3", "3 4 5"},
        {"<StayInMiddle t1='/A' t2='/B'/>", "2.5 4 3", "3.5 5 4"},
        {"<Exp_MiddleFollow transformA='/A' transformB='/B'/>", "2.5 4 3", "3.5 5 4"},
        {"<StreachBetween startPoint='/A' endPoint='/B'/>", "2.5 4 3", "3.5 5 4"},
        {"<AlwaysFaceCamera mainCamera='/A' lockY='true' offsets='0 0 30'/>", "9 9 9", "9 9 9"},
        {"<AlwaysFaceCamera mainCamera='/A'/>", "9 9 9", "9 9 9"},
    };
    for (const Case& each : cases) {
        // The case before has left A moved by 2, and the new component must find it at its first
        // place when it starts.
        a->SetPosition({1, 2, 3});
        Transform* made = Make(each.component);
        stage.Frame(40);
        EXPECT_EQ(Text(made->Position()), each.before) << each.component;
        a->Move(Vec3(2));
        stage.Frame(40);
        EXPECT_EQ(Text(made->Position()), each.after) << each.component;
        // The count is shared by all transforms, so a component that still changes something at
        // rest makes the second reading differ.
        const unsigned changes = Transform::AllChanges();
        stage.Frame(20);
        EXPECT_EQ(Transform::AllChanges(), changes) << "still drawn anew: " << each.component;
        // It has to go at once, or it would keep following A during the next case.
        made->object->DestroyNow();
    }
}

TEST_F(Copies, KeepToTheirOwnCoordinatesOrTakeTheRotation) {
    SceneObject* local = stage.Load("<object position='5 5 5'><object name='Inner' position='1 1 1'>"
                                    "<PositionCopyBehaviour target='/A' orientation='Y' localPosition='true'/></object></object>");
    Transform* turned = Make("<PositionCopyBehaviour target='/A' orientation='None' copyRotation='true'/>");
    // This comes before the first frame, because OnStart looks the camera up. The text "any" shows
    // that it only matters whether cameraReference is empty.
    ReferenceManager::Register("MainCamera", b->object);
    Transform* atCamera = Make("<PositionCopyBehaviour cameraReference='any'/>");
    stage.Frame(2);
    // A's y of 2 is taken as a local coordinate. Going by world places, Inner would end at a local
    // y of 2 - 5 = -3.
    EXPECT_EQ(Text(local->Child("Inner")->transform->LocalPosition()), "1 2 1");
    // A's quarter turn about y brings the front from 0 0 1 to 1 0 0.
    EXPECT_EQ(Text(turned->Forward()), "1 0 0");
    EXPECT_EQ(Text(atCamera->Position()), "4 6 3");
}

TEST_F(Copies, TakeOthersAlongOnlyWhileTheyAreThere) {
    SceneObject* hand = stage.Load("<object position='0 0 1'><CopyMyPosition targets='/A; /B'/></object>");
    stage.Frame(2);
    EXPECT_FALSE(hand->IsActive());
    // In the second round the first check follows the switching off without a frame between, so
    // the targets must be back at once.
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(Text(a->Position()), "1 2 3");
        hand->SetActive(true);
        stage.Frame();
        // The two texts are joined without a space: 0 0 1 and 0 0 1 read 0 0 10 0 1.
        EXPECT_EQ(Text(a->Position()) + Text(b->Position()), "0 0 10 0 1");
        hand->SetActive(false);
    }
    EXPECT_EQ(Text(b->Position()), "4 6 3");
}

TEST_F(Copies, StretchByWhatIsSeenAlongZ) {
    SceneObject* bar = stage.Load("<object><StreachBetween startPoint='/A' endPoint='/B' prop='2'/></object>");
    stage.Frame();
    // From A to B it is 3 4 0, which is 5 long. Times the prop of 2 that makes 10, and 3/5 and 4/5
    // give the direction below.
    EXPECT_EQ(Text(bar->transform->LocalScale()), "10 10 10");
    EXPECT_EQ(Text(bar->transform->Forward()), "0.6 0.8 0");
    // Now B differs from A in z only, so seen along z the two coincide and the length is 0.
    b->SetPosition({1, 2, 9});
    stage.Frame();
    EXPECT_EQ(Text(bar->transform->LocalScale()), "0 0 0");
    const Ref<StreachBetween> lost = stage.Load<StreachBetween>("<object><StreachBetween startPoint='/A'/></object>");
    stage.Frame();
    EXPECT_FALSE(lost);
}

TEST_F(Copies, FaceTheCameraWithoutTilting) {
    SceneObject* post = stage.Load("<object><AlwaysFaceCamera mainCamera='/A' lockY='true'/></object>");
    SceneObject* sign = stage.Load("<object><AlwaysFaceCamera mainCamera='/A' lockY='true' offsets='0 0 90'/></object>");
    for (const Vec3 camera : {Vec3(5, 20, 0), Vec3(0, 20, 0), Vec3(0, 3, 5)}) {  // right above there is no side to turn to
        a->SetPosition(camera);
        stage.Frame(5);
        // The second camera place is straight above, so the front from the first one, 1 0 0, has
        // to last. Only the third place lies towards z.
        const char* front = camera.z > 0 ? "0 0 1" : "1 0 0";
        EXPECT_EQ(Text(post->transform->Forward()) + " | " + Text(post->transform->Up()), Concat(front, " | 0 1 0"));
        EXPECT_EQ(Text(sign->transform->Forward()), front);
        // The offset of 90 degrees about z brings the right side to where up was and leaves the
        // front alone.
        EXPECT_EQ(Text(sign->transform->Right()), "0 1 0");
    }
}

TEST_F(Copies, AreSeenAsLongAsWhatTheyStandOn) {
    SceneObject* below = stage.Load("<object><MeshRenderer/><object name='Below'><MeshRenderer/><RendererLookAtParent/></object></object>");
    for (const bool on : {false, true}) {
        below->Get<Renderer>()->SetEnabled(on);
        stage.Frame();
        EXPECT_EQ(below->Child("Below")->Get<Renderer>()->IsEnabled(), on);
    }
}
