/*
 * Drives an Accumulator frame by frame and checks its speed, amount and messages. One test feeds
 * it and then leaves it to slow down, the other sets the amount directly and reads what a listener
 * on the same object has heard.
 */
#include "scene_lessons/basics/accumulator.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"

struct LevelEar : Component {
    std::string heard;
    void LevelChange(int level) { heard += Concat(level); }
    void Next() { heard += "+ "; }
    void Previous() { heard += "- "; }
};
REGISTER_COMPONENT(LevelEar, METHOD(LevelChange), METHOD(Next), METHOD(Previous));

TEST(Accumulator, RisesWhileFedAndComesToRest) {
    Stage stage;
    auto* throttle = stage.Load<Accumulator>("<object><Accumulator snapBackTime='2'/></object>");
    // 180 additions of 1/60 make a speed of 3, and the amount climbs to about 3 * 3 / 2 = 4.5.
    for (int frame = 0; frame < 180; ++frame) {
        throttle->AddSpeed(1 / 60.f);
        stage.Frame();
    }
    EXPECT_NEAR(throttle->speed, 3, 1e-3f);
    EXPECT_NEAR(throttle->amount, 4.5f, 0.05f);
    stage.Run(2.1f);
    EXPECT_EQ(throttle->speed, 0);
    // Slowing from 3 to 0 within 2 seconds adds another 3 * 2 / 2 = 3.
    EXPECT_NEAR(throttle->amount, 7.5f, 0.1f);

    throttle->snapBackTime = 0;
    throttle->AddSpeed(5);
    // The first frame still counts as fed; the second finds no feeding and stops at once.
    stage.Frame(2);
    EXPECT_EQ(throttle->speed, 0);
}

TEST(Accumulator, TellsEachLevelOnce) {
    Stage stage;
    auto* throttle = stage.Load<Accumulator>("<object><Accumulator minAmount='-50' maxAmount='50'/><LevelEar/></object>");
    // 12 stays in level 1 and is silent; 35 goes straight to 3 with one "Next".
    for (float amount : {9.9f, 10.f, 12.f, 35.f, -9.9f, -10.f}) {
        throttle->amount = amount;
        stage.Frame(2);
    }
    EXPECT_EQ(throttle->Get<LevelEar>()->heard, "1+ 3+ 0- -1- ");
}
