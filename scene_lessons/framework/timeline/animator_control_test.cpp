/*
 * Moves devices through their parts and reads back the part name and the time, to check
 * AnimatorControl and AnimationJumper. Devices come from the fixture's Make, and stage.Run or
 * stage.Frame lets time pass for them. Times are counted over all parts in their order, so in the
 * usual device Open lies from 0 to 1, Pour from 1 to 3 and Close from 3 to 4. The last tests
 * couple two devices and drive one by messages.
 */
#include "scene_lessons/framework/timeline/animation_jumper.h"
#include "scene_lessons/framework/timeline/timeline_fixture.h"

// A valve opens for a second, a bottle pours for two, a lid closes for one.
class Device : public Timeline {
protected:
    AnimatorControl* MakeDevice() { return Make({{"Open", 1}, {"Pour", 2}, {"Close", 1}}); }
};

TEST_F(Device, WalksThroughItsPartsBothWays) {
    AnimatorControl* device = MakeDevice();
    EXPECT_EQ(device->GetTotalAnimationFrames(), 40);
    EXPECT_FALSE(device->IsPlaying());

    std::string way;
    const auto note = [&] { way += device->GetAnimationPlaying() + " "; };
    // Nothing plays at first, so the first step lands on Open, and the fourth wraps round from
    // Close to Open. Two steps back then give Close and Pour.
    for (int i = 0; i < 4; ++i) device->ForwardAnimation(), note();
    for (int i = 0; i < 2; ++i) device->RewindAnimation(), note();
    // After a reload the old place is forgotten: a step back begins at the last part, not at the
    // one before Pour.
    device->Reload();
    device->RewindAnimation(), note();
    EXPECT_EQ(way, "Open Pour Close Open Close Pour Close ");

    device->PlayAnimationPart("Explode");
    EXPECT_TRUE(stage.Logged("Explode"));
    EXPECT_EQ(device->GetAnimationPlaying(), "Close");
}

TEST_F(Device, ReadsItsTimeUpToTheVeryEnd) {
    AnimatorControl* device = MakeDevice();
    EXPECT_EQ(device->GetCurrentAnimationTime(), 0);
    device->PlayAnimationPart("Pour");
    EXPECT_EQ(device->GetCurrentAnimationTime(), 1);
    stage.Run(0.5f);
    EXPECT_NEAR(device->GetCurrentAnimationTime(), 1.5f, 0.02f);

    device->PlayAnimationPart("Close");
    // Half a second longer than the part lasts; the time must stay at the full 4 and not fall back
    // to 3, where Close begins.
    stage.Run(1.5f);
    EXPECT_EQ(device->GetCurrentAnimationTime(), device->GetTotalAnimationTime());
    EXPECT_FALSE(device->IsPlaying());
    device->PlayAnimationPart("Close");  // begins again, and no longer counts as done
    EXPECT_EQ(device->GetCurrentAnimationTime(), 3);
}

TEST_F(Device, JumpsToAnyPlaceAndGoesOnFromThere) {
    struct Case {
        float to;
        const char* part;
        float time;
    };
    // Jumps are kept a little inside both ends: 0 and below land at 0.001 of the 4 seconds, 1 and
    // above at 0.9999 of them. In between, 0.2 gives 0.8 seconds, still in Open, and 0.5 gives 2
    // seconds, inside Pour.
    for (const Case& each : {Case{-1, "Open", 0.004f}, {0, "Open", 0.004f}, {0.2f, "Open", 0.8f}, {0.5f, "Pour", 2},
                             {1, "Close", 3.9996f}, {7, "Close", 3.9996f}}) {
        AnimatorControl* device = MakeDevice();
        device->PlayAnimationAtNormalizedTime(each.to);
        EXPECT_EQ(device->GetAnimationPlaying(), each.part) << each.to;
        EXPECT_NEAR(device->GetCurrentAnimationTime(), each.time, 1e-4f) << each.to;
        EXPECT_TRUE(device->IsPlaying());
    }

    AnimatorControl* device = MakeDevice();
    device->PlayAnimationAtNormalizedTime(0.5f);
    device->DelayedPause();
    stage.Run(1);
    EXPECT_NEAR(device->GetCurrentAnimationTime(), 2, 0.06f);
    device->Play();
    stage.Run(0.5f);
    EXPECT_NEAR(device->GetCurrentAnimationTime(), 2.5f, 0.08f);
}

TEST_F(Device, WholePlayCarriesOnIntoOneMorePart) {
    AnimatorControl* device = MakeDevice();
    device->PlayWholeAnimationFromPart("Open");
    stage.Run(1.5f);
    EXPECT_EQ(device->GetAnimationPlaying(), "Pour");
    stage.Run(4);
    // There was time for Close as well, yet the device rests at the end of Pour, at 1 + 2 seconds.
    EXPECT_EQ(device->GetAnimationPlaying(), "Pour");
    EXPECT_EQ(device->GetCurrentAnimationTime(), 3);

    // One that still fades out while the learner is already further doesn't end the new part.
    AnimatorControl* faded = MakeDevice();
    faded->fadeTime = 0.5f;
    faded->PlayAnimationPart("Open");
    stage.Run(0.4f);
    faded->PlayAnimationPart("Pour");
    stage.Run(0.4f);
    EXPECT_TRUE(faded->IsPlaying());
}

TEST_F(Device, PartsPlayTheirOwnCompanionsOnly) {
    // Both companions begin with "Turn", so comparing just the beginning of the name would start
    // the wrong one too.
    AnimatorControl* device = Make({{"Turn", 1}, {"Turn back", 1}, {"Turn_Aux", 1}, {"Turn back_Aux", 1}});
    device->PlayAnimationPart("Turn");
    auto* animation = device->Get<Animation>();
    EXPECT_TRUE(animation->IsPlaying("Turn_Aux"));
    EXPECT_FALSE(animation->IsPlaying("Turn back_Aux"));
    // The companions' seconds count as well, so 0.9 below aims at 3.6 seconds, while the two parts
    // end at 2.
    EXPECT_EQ(device->GetTotalAnimationTime(), 4);
    device->PlayAnimationAtNormalizedTime(0.9f);  // beyond the parts: the first one
    EXPECT_EQ(device->GetAnimationPlaying(), "Turn");
}

TEST_F(Device, RunsBackwardsOnTheWayBack) {
    AnimatorControl* swing = Make({{"Swing", 1}}, WrapMode::PingPong);
    swing->PlayAnimationPart("Swing");
    // A quarter of the way back on a clip of 1 second, so the reading is 1 - 0.25.
    swing->currentAnimation()->time = 1.25f;
    EXPECT_FLOAT_EQ(swing->GetCurrentAnimationTime(), 0.75f);
}

TEST_F(Device, ADependentOneStaysInStep) {
    AnimatorControl *leader = MakeDevice(), *follower = Make({{"Needle", 8}});
    leader->dependent = follower;
    follower->dependent = leader;  // must not chase each other
    // The two share the normalized place, not the seconds: half of the leader's 4 is 2, half of
    // the needle's 8 is 4.
    leader->PlayAnimationAtNormalizedTime(0.5f);
    EXPECT_NEAR(follower->GetCurrentAnimationTime(), 4, 1e-3f);
    stage.Run(0.5f);
    EXPECT_NEAR(follower->GetNormalizedTime(), leader->GetNormalizedTime(), 0.02f);
    leader->Pause();
    const float rest = follower->GetCurrentAnimationTime();
    stage.Run(1);
    EXPECT_EQ(follower->GetCurrentAnimationTime(), rest);
}

TEST_F(Device, AJumperFollowsLevels) {
    AnimatorControl* device = MakeDevice();
    // Nobody names the device to the jumper; it has to find it from its place below it.
    auto* jumper = SceneObject::Create("Handle", device->object)->Add<AnimationJumper>();
    jumper->states = {{0, 1, 1, 0, "Open"}, {1, 2, 9, 0, "Pour"}, {5, 9, 2, 1, "Close"}};
    stage.Frame();
    std::string way = device->GetAnimationPlaying();
    for (int level : {1, 2, 3, 4, 0}) {
        jumper->object->SendMessage("LevelChange", level);
        way += " " + device->GetAnimationPlaying();
    }
    EXPECT_EQ(way, "Open Open Pour Close Pour Open");

    // The Ref turns false once its component is gone, which shows that a jumper without states
    // removes itself.
    Ref<AnimationJumper> empty = SceneObject::Create("Empty")->Add<AnimationJumper>();
    stage.Frame();
    EXPECT_TRUE(stage.Logged("No State registered!"));
    EXPECT_FALSE(empty);
}
