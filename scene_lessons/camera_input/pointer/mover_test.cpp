/*
 * Lets a stage run for given times, then reads where the Mover's object stands on x and how often
 * an end was told. The counter sits beside the Mover, where OnMoverEnd reaches it. As the way is
 * 10 long and takes a second, x is ten times the share done. Checks in mid-flight leave a margin.
 */
#include "scene_lessons/camera_input/pointer/mover.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"

// Counts the ends.
class EndCounter : public Component {
public:
    int ends = 0;
    void OnMoverEnd(Mover*) { ++ends; }
};
REGISTER_COMPONENT(EndCounter, METHOD(OnMoverEnd));

struct Movers : testing::Test {
    Stage stage;

    // From 0 to 10 in a second.
    Mover* Make(const std::string& attributes = "") {
        stage.Load("<object name=\"End\" position=\"10 0 0\"/>");
        return stage.Load<Mover>("<object name=\"Thing\"><Mover setEndPos=\"/End\" endTime=\"1\" " + attributes + "/><EndCounter/></object>");
    }
    static float Place(Mover* mover) { return mover->transform->Position().x; }
    static int Ends(Mover* mover) { return mover->Get<EndCounter>()->ends; }
};

TEST_F(Movers, GoesThereAndBackAndTellsEachEndOnce) {
    Mover* mover = Make();
    mover->Play();  // before its first frame
    stage.Run(0.5f);
    EXPECT_NEAR(Place(mover), 5, 0.5f);
    stage.Run(2);
    EXPECT_FLOAT_EQ(Place(mover), 10);
    EXPECT_EQ(Ends(mover), 1);
    mover->PlayReverse_();
    stage.Run(0.5f);
    EXPECT_NEAR(Place(mover), 5, 0.5f);
    stage.Run(1);
    EXPECT_FLOAT_EQ(Place(mover), 0);
    EXPECT_EQ(Ends(mover), 2);
    mover->Play();
    stage.Run(0.5f);
    // Stopped half way, it goes back to 0 at once, and that counts as an end too: 2 becomes 3.
    mover->Stop();
    EXPECT_EQ(Place(mover), 0);
    EXPECT_EQ(Ends(mover), 3);
}

TEST_F(Movers, PartsOfTheWayEndWhereTheyShould) {
    Mover* mover = Make();
    mover->Play(0.2f, 0.5f);
    stage.Run(1);
    EXPECT_NEAR(Place(mover), 5, 0.001f);
    // From 0.8 down to 0.3 is backwards: it starts at 8 and passes 3 on its way to 0.
    mover->Play(0.8f, 0.3f);
    stage.Frame(2);
    EXPECT_NEAR(Place(mover), 8, 0.5f);
    stage.Run(1);
    EXPECT_EQ(Place(mover), 0) << "backwards goes to the beginning";
    // Once broken off, the limit of 0.5 must not hold the next Play at 5.
    mover->Play(0, 0.5f);
    stage.Run(0.2f);
    mover->Play();
    stage.Run(2);
    EXPECT_EQ(Place(mover), 10) << "what was broken off counts no more";
}

TEST_F(Movers, GoesThroughStepsAndTakesOthersAlong) {
    stage.Load(R"(<object name="Top" position="0 4 0"/>)");
    stage.Load(R"(<object name="End" position="10 0 0"/>)");
    auto* follower = stage.Load<Mover>(R"(<object name="Follower" position="0 2 0"><Mover setEndPos="/End" endTime="5"/></object>)");
    auto* mover = stage.Load<Mover>(R"(<object name="Leader">
        <Mover setEndPos="/End" endTime="1" subMovers="/Follower"><moveSteps><MoveStep time="0.5" position="/Top"/></moveSteps></Mover></object>)");
    // Each mover now takes the other along, and SetPercent must still come to an end.
    follower->subMovers = {mover};  // a ring
    mover->SetPercent(0.5f);
    EXPECT_EQ(mover->transform->Position(), Vec3(0, 4, 0));
    EXPECT_EQ(follower->transform->Position(), Vec3(5, 1, 0));
    // Half way in time between the step at 0.5 and the end at 1, so half way from Top to End.
    mover->SetPercent(0.75f);
    EXPECT_EQ(mover->transform->Position(), Vec3(5, 2, 0));
}

TEST_F(Movers, LoopsResetsAndWaits) {
    Mover* mover = Make("loop=\"true\" autoMove=\"true\" startDelay=\"0.5\"");
    stage.Run(0.4f);
    EXPECT_EQ(Place(mover), 0);
    // 2.1 seconds less the delay of 0.5 are 1.6 rounds: 0.6 into the second, so near 6. Starting
    // over is no end.
    stage.Run(1.6f + 0.1f);
    EXPECT_NEAR(Place(mover), 6, 1);
    EXPECT_EQ(Ends(mover), 0);
    mover->object->SetActive(false);
    mover->object->SetActive(true);
    EXPECT_EQ(Place(mover), 0);
    mover->object->Destroy();
    stage.Frame(2);
    EXPECT_EQ(FindObject("Thing_moverStart"), nullptr);
}
