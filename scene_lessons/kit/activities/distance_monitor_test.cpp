/*
 * Stretches a band between two points and checks its scale, midpoint and mover speed, then that it
 * is left alone while the points rest, and that two points in one spot still give a finite speed.
 */
#include "scene_lessons/kit/activities/distance_monitor.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"

TEST(DistanceMonitor, TellsWhenAPointHasMoved) {
    Stage stage;
    auto* from = stage.Load("<object name=\"From\"/>");
    auto* to = stage.Load("<object name=\"To\" position=\"4 0 0\"/>");
    auto* band = stage.Load(R"(<object name="Band"><Mover/><FitScale sizeProp="0.5" lockScaleY="true"/>
        <SmashSpeed invert="true" speedProp="2" speedOffset="1" movers="/Band"/><DistanceMonitor pos1="/From" pos2="/To"/></object>)");
    stage.Frame();
    // The points are 4 apart, and 4 * 0.5 = 2; y is locked and stays 1.
    EXPECT_EQ(band->transform->LocalScale(), Vec3(2, 1, 2));
    EXPECT_EQ(band->transform->Position(), Vec3(2, 0, 0));
    // Inverted, the distance divides: 2 / 4 + 1 = 1.5.
    EXPECT_FLOAT_EQ(band->Get<Mover>()->speed, 1.5f);
    band->transform->SetPosition(Vec3(9));
    stage.Frame(2);
    EXPECT_EQ(band->transform->Position(), Vec3(9)) << "nothing moved";
    to->transform->SetPosition(from->transform->Position());
    stage.Frame();
    EXPECT_TRUE(IsFinite(band->Get<Mover>()->speed));
    EXPECT_EQ(band->transform->Position(), Vec3(0));
}
