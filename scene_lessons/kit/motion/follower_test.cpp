/*
 * Lets a follower run after a marker and checks where it arrives, whether it goes off and on with
 * the marker, and that a target below it stays in place. Make loads the marker first, since the
 * follower names it by its path.
 */
#include "scene_lessons/kit/motion/follower.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"

class Following : public testing::Test {
protected:
    Follower* Make(const std::string& fields) {
        stage.Load("<scene><object name='Marker' position='2 4 6'/></scene>");
        return stage.Load<Follower>("<object name='Label'><Follower target='/Marker' " + fields + "/></object>");
    }
    Stage stage;
};

TEST_F(Following, ReachesItsGoal) {
    struct Case {
        const char* fields;
        Vec3 place;  // after a second
    };
    // The label begins at 0 0 0, so with the y axis alone it takes only the 4. A speed of 0 gives
    // a share of 0.
    const Case cases[] = {
        {"instant='true'", {2, 4, 6}},
        {"instant='true' restrictToAxis='y'", {0, 4, 0}},
        {"speed='100'", {2, 4, 6}},
        {"speed='0'", {0, 0, 0}},
    };
    for (const Case& each : cases) {
        Follower* label = Make(each.fields);
        stage.Run(1);
        EXPECT_TRUE(Near(label->transform->Position(), each.place)) << each.fields;
        // Both go at once, so that the next case's path finds the new marker.
        label->object->DestroyNow();
        FindObject("Marker")->DestroyNow();
    }
    const Ref<Follower> lost = stage.Load<Follower>("<object><Follower/></object>");
    stage.Frame();
    EXPECT_FALSE(lost);
}

TEST_F(Following, GoesAndComesBackWithItsTarget) {
    Follower* label = Make("instant='true' linkActivation='true'");
    SceneObject* marker = FindObject("Marker");
    for (int round = 0; round < 2; ++round) {
        marker->SetActive(false);
        stage.Run(0.2f);
        EXPECT_FALSE(label->object->IsActive());
        // The marker moves while the label is off, so the label has to catch up on its return.
        marker->transform->SetPosition({float(round), 1, 1});
        marker->SetActive(true);
        stage.Run(0.2f);
        EXPECT_TRUE(label->object->IsActive());
        EXPECT_TRUE(Near(label->transform->Position(), Vec3(float(round), 1, 1)));
    }
    label->object->SetActive(false);  // by somebody else: stays so
    // The marker is on, so no repeated call is waiting to bring the label back.
    stage.Run(0.2f);
    EXPECT_FALSE(label->object->IsActive());
}

TEST_F(Following, LeavesATargetBelowItWhereItIs) {
    SceneObject* hand = stage.Load("<object name='Hand'><Follower target='Grip' speed='3'/><object name='Grip' position='3 0 0'/></object>");
    stage.Run(5);
    EXPECT_TRUE(Near(hand->Child("Grip")->transform->Position(), Vec3(3, 0, 0)));
    // At speed 3, five seconds leave less than a millionth of the way.
    EXPECT_NEAR(hand->transform->Position().x, 3, 0.01f);
}
