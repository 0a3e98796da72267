/*
 * Checks how objects steer a camera rig once it has selected them. The tests load a small scene
 * from markup, select an object and send commands through the rig, or straight to the component,
 * then let frames pass and compare places, angles and states. Commands that glide or turn over
 * time are checked on their way as well as at the end, so the durations given to stage.Run belong
 * to what is tested.
 */
#include "scene_lessons/camera_input/rig/target_behaviour.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/basics/annotation_editing.h"
#include "scene_lessons/camera_input/rig/camera_attachments.h"
#include "scene_lessons/camera_input/rig/distance_range.h"
#include "scene_lessons/camera_input/rig/moving_centre.h"
#include "scene_lessons/camera_input/rig/orbit.h"
#include "scene_lessons/camera_input/rig/scrub_animation.h"
#include "scene_lessons/camera_input/rig/selection_reactions.h"
#include "scene_lessons/camera_input/rig/timed_looks.h"

// Gives each test its own stage and a rig 5 units from the origin on the negative z side. Off
// tells by how many degrees the camera looks past a point, so 0 means that it looks straight at
// it.
class TargetBehaviours : public testing::Test {
protected:
    Stage stage;
    MCam* rig = stage.Load<MCam>("<object position=\"0 0 -5\"><MCam/></object>");

    Vec3 Place() const { return rig->transform->Position(); }
    float Off(Vec3 aim) const { return AngleBetween(rig->transform->Forward(), aim - Place()); }
    static void ExpectNear(Vec3 a, Vec3 b, float tolerance = 0.01f) {
        EXPECT_LT(Distance(a, b), tolerance) << a.x << " " << a.y << " " << a.z;
    }
};

TEST_F(TargetBehaviours, TheCameraKeepsItsDistance) {
    auto* range = stage.Load<MCTControlDistance>(
        "<object scale=\"2 2 2\"><MCTControlDistance minDistance=\"0.01\" maxDistance=\"3\" lookAt=\"false\"/></object>");
    rig->Select(range->object);
    // The range grows with the length of the scale vector: (2, 2, 2) is 3.464 long, and 3 times
    // that is 10.392. The smaller limit would be 0.035, so the near plane decides instead.
    EXPECT_NEAR(range->MaxDistRel(), 10.392f, 0.001f);
    EXPECT_NEAR(range->MinDistRel(), 0.6f, 0.001f);  // twice the near plane
    // 50 units would lead through the object and out behind it; the camera has to stop on its own
    // side.
    rig->MoveBy({0, 0, 50});
    ExpectNear(Place(), {0, 0, -0.6f});
    rig->MoveBy({0, 0, -50});
    ExpectNear(Place(), {0, 0, -10.392f});

    // With both limits equal there is a single distance left, 1 times 3.464, and the camera is
    // brought there even though the step is only 1.
    range->minDistance = range->maxDistance = 1;  // no way to go
    rig->MoveBy({0, 0, 1});
    ExpectNear(Place(), {0, 0, -3.464f});
}

TEST_F(TargetBehaviours, AGlideGoesAroundTheObjectAndCanBeChangedOnItsWay) {
    auto* range = stage.Load<MCTControlDistance>("<object><MCTControlDistance minDistance=\"2\" transformScale=\"false\"/></object>");
    rig->Select(range->object);
    // The goal is almost opposite the start, and a straight line would pass within 0.1 of the
    // object. Staying beyond 1.9 shows that the glide leads around it, at about minDistance.
    rig->MoveTo(Vec3(0.1f, 0, 5));
    float nearest = 10;
    for (int i = 0; i < 30; ++i) {
        stage.Frame();
        nearest = std::min(nearest, Length(Place()));
    }
    EXPECT_GT(nearest, 1.9f);
    const Vec3 halfway = Place();
    rig->MoveTo(Vec3(0, 5, 0));
    stage.Frame();
    ExpectNear(Place(), halfway, 0.3f);  // no jump
    stage.Run(1.1f);
    ExpectNear(Place(), {0, 5, 0});

    auto* anchor = SceneObject::Create("Anchor")->transform;
    rig->MoveTo(anchor);
    stage.Run(0.5f);
    // The anchor moves while the glide is under way, and the camera must arrive at its new place,
    // not at the one it had at the start.
    anchor->SetPosition({5, 0, 0});
    stage.Run(0.6f);
    ExpectNear(Place(), {5, 0, 0});
    rig->MoveTo(anchor);
    rig->MoveTo(Vec3(0, 0, 5));
    const Vec3 there = Place();
    // The object goes right after a new glide was asked for, with no frame between, so an
    // unfinished glide must not move the camera later.
    range->object->DestroyNow();  // it stays where it is
    stage.Run(2);
    ExpectNear(Place(), there);
}

TEST_F(TargetBehaviours, TurningLeadsAroundTheObjectWithinLimits) {
    auto* orbit = stage.Load<MCTRotateAround>("<object><MCTRotateAround/></object>");
    rig->Select(orbit->object);
    const auto goTo = [&](float angle) { rig->transform->SetPosition(AboutAxis(kUp, angle) * Vec3(0, 0, 5)); };
    // Each row holds the limits, the angle at the start, the turn asked for and the turn allowed.
    // From -170 by -20 the camera stays put if only the left is open, but passes behind the object
    // if both sides are.
    const struct { float min, max, at, turn, expected; } cases[] = {
        {-30, 30, 25, 10, 5}, {-180, 30, 25, 10, 5}, {-180, 30, -170, -20, 0}, {-180, 180, -170, -20, -20}, {-30, 180, 170, 20, 0},
        {-30, 30, -25, -10, -5}, {-30, 30, 0, 10, 10}};
    for (const auto& c : cases) {
        orbit->minXAngle = c.min;
        orbit->maxXAngle = c.max;
        goTo(c.at);
        rig->RotateBy({c.turn, 0});
        EXPECT_NEAR(orbit->plusAngle, c.expected, 0.01f) << c.at << " by " << c.turn;
        ExpectNear(Place(), AboutAxis(kUp, c.at + c.expected) * Vec3(0, 0, 5));
        EXPECT_LT(Off(Vec3(0)), 0.1f);
    }
    // The limits of the last row still hold, so the first turn also brings the camera sideways to
    // one of them. That leaves its height alone: 70 and 10 degrees are cut to 75, which is 5 *
    // sin(75) = 4.83 up.
    goTo(180);
    rig->transform->LookAt(Vec3(0));
    rig->RotateBy({0, 70});
    rig->RotateBy({0, 10});
    EXPECT_NEAR(Place().y, 5 * std::sin(75 / kDegrees), 0.01f);
}

TEST_F(TargetBehaviours, LooksTurnOverTimeAndStayOnTheObject) {
    auto* look = stage.Load<MCTLookAtTimeRel>("<object position=\"5 0 0\"><MCTLookAtTimeRel/></object>");
    Transform& thing = *look->transform;
    rig->Select(look->object);
    rig->LookAt(look->object);
    const float start = Off(thing.Position());
    stage.Run(0.25f);
    // Half the angle after a quarter of a second means that the whole turn takes about half a
    // second.
    EXPECT_NEAR(Off(thing.Position()), start / 2, 3);
    rig->LookAt(look->object);  // asked again on its way, as each turn does
    stage.Frame();
    // Asking again must neither jump to the goal nor start the time afresh: the turn is still
    // under way one frame later, yet done after another 0.3 seconds.
    EXPECT_GT(Off(thing.Position()), 10);
    stage.Run(0.3f);
    EXPECT_LT(Off(thing.Position()), 0.1f);
    // After the turn is over, the look keeps up with a moving object within a frame.
    thing.SetPosition({0, 8, 0});
    stage.Frame();
    EXPECT_LT(Off(thing.Position()), 0.1f);

    // AllChanges must stand still over three frames, so a camera at rest may not write its
    // transform even with the same values.
    const unsigned changes = Transform::AllChanges();
    stage.Frame(3);
    EXPECT_EQ(Transform::AllChanges(), changes);  // at rest

    auto* once = stage.Load<MCTLookAtTimeLin>("<object><MCTLookAtTimeLin/></object>");
    rig->Select(once->object);
    rig->LookAt(Vec3(5, 0, -5));
    stage.Run(0.25f);
    EXPECT_GT(Off({5, 0, -5}), 20);
    stage.Run(0.3f);
    EXPECT_LT(Off({5, 0, -5}), 0.1f);
}

TEST_F(TargetBehaviours, TheCameraLooksThroughAnAnchorOrFollows) {
    auto* through = stage.Load(R"(<object position="0 0 3"><MCTLookThrough totalTime="2" anchorTarget="Anchor"/>
                                    <object name="Anchor" position="0 4 0"/></object>)");
    rig->Select(through);
    // Halfway through totalTime the camera is at the anchor, whose local (0, 4, 0) is (0, 4, 3) in
    // the world. After 2.1 seconds the rig has let go of the object by itself.
    stage.Run(1);
    ExpectNear(Place(), {0, 4, 3});
    EXPECT_EQ(rig->targetObject.Get(), through);
    stage.Run(1.1f);
    EXPECT_FALSE(rig->targetObject);

    auto* moving = stage.Load("<object><MCTFollowMovingObj/></object>");
    rig->Select(moving);
    const Vec3 before = Place();
    moving->transform->Move({1, 2, 3});
    stage.Frame();
    ExpectNear(Place() - before, {1, 2, 3});
}

TEST_F(TargetBehaviours, TheCentreMovesInsideItsBox) {
    auto* mover = stage.Load<MCAMoveCentre>(R"(<object><PObjectReference IdU="a"/><MCAMoveCentre targetCentre="Center" limitBox="Box"/>
        <object name="Center"/><object name="Box"><BoxCollider size="2 2 2"/></object></object>)");
    // The component takes its starting values in OnStart, so a frame has to pass before the
    // selection.
    stage.Frame();
    rig->Select(mover->object);
    Transform& centre = *mover->targetCentre;
    mover->MoveBy({0.5f, 0, 0});
    ExpectNear(centre.Position(), {0.5f, 0, 0});
    ExpectNear(Place(), {0.5f, 0, -5});
    // The box reaches from -1 to 1, and 0.5 + 1 would end at 1.5. The centre stops at the wall in
    // x but keeps its 0.3 in y.
    mover->MoveBy({1, 0.3f, 0});  // along the wall
    EXPECT_NEAR(centre.Position().x, 1, 0.02f);
    EXPECT_NEAR(centre.Position().y, 0.3f, 0.02f);
    // Repeated pushes into a corner, far longer than the box is wide, must not get the centre out.
    for (int i = 0; i < 20; ++i) mover->MoveBy({3, 5, -2});
    EXPECT_TRUE(mover->limitBox->Contains(centre.Position()));

    const Vec3 panned = centre.Position();
    // Saved before the rig lets go, because unselecting takes the centre back to its origin.
    // Restoring must bring back the panned place without a new selection.
    const std::string saved = mover->Serialize();
    rig->UnSelect();
    ExpectNear(centre.Position(), Vec3(0));
    mover->Restore(saved);
    ExpectNear(centre.Position(), panned);
}

// Counts the messages that reach it. Ring has to be registered below, since the relay finds it by
// name.
class Hearer : public Component {
public:
    int heard = 0;
    void Ring() { ++heard; }
};
REGISTER_COMPONENT(Hearer, METHOD(Ring));

TEST_F(TargetBehaviours, OtherThingsHappenWithASelection) {
    auto* thing = stage.Load(R"(<object name="Thing"><SphereCollider/><Hearer/>
        <MCTSelectActivate toActivate="Lamp" toDeactivate="Shade"/><MCTSelectHideCollider/>
        <MCTSelectRelay><onSelect><item message="Ring"/></onSelect></MCTSelectRelay>
        <object name="Lamp" active="false"/><object name="Shade"/></object>)");
    stage.Frame();
    const auto states = [&] {
        return std::vector<int>{thing->Child("Lamp")->IsActive(), thing->Child("Shade")->IsActive(), thing->Get<Collider>()->IsEnabled(),
                                thing->Get<Hearer>()->heard};
    };
    // In order: Lamp, Shade, the collider, the messages heard. The count stays at 1 after
    // unselecting because onUnselect is empty, while the other three go back to where they were.
    EXPECT_EQ(states(), (std::vector<int>{0, 1, 1, 0}));
    rig->Select(thing);
    EXPECT_EQ(states(), (std::vector<int>{1, 0, 0, 1}));
    rig->UnSelect();
    EXPECT_EQ(states(), (std::vector<int>{0, 1, 1, 1}));
    EXPECT_EQ((MCTSelectRelay::ObjectMessage{thing, "Ring", true}.ToString()), "Thing [Ring] True");
}

TEST_F(TargetBehaviours, DraggingWindsAnAnimation) {
    stage.AddResource("Door/Opening.xml", R"(<AnimationClip length="2"><curves>
        <AnimationCurve field="Transform.position" keys="0: 0 0 0; 2: 2 0 0"/></curves></AnimationClip>)");
    stage.AddResource("Door/Motion.xml", R"(<AnimatorController><layers><AnimatorLayer name="A"><states>
        <AnimatorState name="Anim" clip="Door/Opening"/></states></AnimatorLayer></layers></AnimatorController>)");
    // Both directions drive the same state, so their shares add up: 250 of 1000 pixels across is
    // 0.25, and 250 of 500 upwards adds 0.5. At 0.75 of the clip the object has moved 1.5 of its 2
    // units. An initial speed of 0 keeps the frames between from adding to that.
    stage.SetScreen({1000, 500});
    auto* scrubber = stage.Load<MCTMouseDragScrubAnimation>(
        "<object><Animator controller=\"Door/Motion\"/><MCTMouseDragScrubAnimation animator=\"\" animatorInitialSpeed=\"0\"/></object>");
    scrubber->animator = scrubber->Get<Animator>();
    rig->Select(scrubber->object);
    rig->RotateBy({-250, 0});
    stage.Frame();
    EXPECT_NEAR(scrubber->animator->NormalizedTime(), 0.25f, 0.01f);
    rig->RotateBy({0, 250});
    stage.Frame();
    EXPECT_NEAR(scrubber->animator->NormalizedTime(), 0.75f, 0.01f);
    EXPECT_GT(scrubber->transform->Position().x, 1);

    scrubber->animator->speed = 0.5f;
    // The flag is shared by the whole program, so it has to be false again before the test ends,
    // or later tests would find their animators paused.
    AnnotationEditing::editing = true;
    stage.Frame();
    EXPECT_EQ(scrubber->animator->speed, 0);
    AnnotationEditing::editing = false;
    stage.Frame();
    EXPECT_EQ(scrubber->animator->speed, 0.5f);

    scrubber->animator = nullptr;
    rig->RotateBy({1, 0});
    EXPECT_TRUE(stage.Logged("No animator"));
    EXPECT_FALSE(scrubber->IsEnabled());
}
