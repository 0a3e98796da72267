/*
 * Drives the usage tracker through two step changes and two tool uses, checking the recorded
 * histories and that nothing is logged until debug mode is on.
 */
#include "accounts/analytics/usage_tracker.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"

TEST(UsageTracker, TimesEachStepAndSaysNothingUnlessDebugged) {
    Stage stage;
    AnalyticsManager::OnSelectStep("Crust", AnalyticsManager::DirectClick);
    AnalyticsManager* tracker = AnalyticsManager::Instance();
    tracker->isSendToServer = true;
    stage.Run(4);
    AnalyticsManager::OnSelectStep("Mantle", AnalyticsManager::Navigation);
    ASSERT_EQ(tracker->actionHistoryTemp.size(), 1u);
    EXPECT_EQ(tracker->actionHistoryTemp[0].path, "/Crust");
    // The 4 given to Run comes back as 4000, a thousandfold. The single entry belongs to Crust,
    // the step just left; Mantle, just begun, has none yet.
    EXPECT_EQ(tracker->actionHistoryTemp[0].useTime, 4000);
    EXPECT_EQ(tracker->actionHistoryTemp[0].navigationTrail, "DirectClick");
    AnalyticsManager::OnUseTool(AnalyticsManager::TextAnnotation);
    EXPECT_EQ(tracker->toolHistoryTemp[0].tool, "TextAnnotation");
    EXPECT_EQ(stage.Log(), "");

    ZorGoogleAnalyticsHandler::debugMode = true;
    AnalyticsManager::OnUseTool(AnalyticsManager::FreeAnnotation);
    ZorGoogleAnalyticsHandler::debugMode = false;
    EXPECT_NE(stage.Log().find("Logged event ToolUse | /Mantle | FreeAnnotation | 4"), std::string::npos);
}
