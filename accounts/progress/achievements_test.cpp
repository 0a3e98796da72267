/*
 * Checks the progress records through the manager's static functions and the files they leave
 * behind, then the catalogue's view of them and the badge's text. Each test loads its own manager
 * or badge on a new stage. Files that a manager is to find must be written before it is loaded,
 * because it reads its folder on creation.
 */
#include "accounts/progress/achievements.h"

#include <gtest/gtest.h>

#include "catalogue/packages/remote_object_config.h"
#include "engine/core/world.h"
#include "engine/platform/files.h"
#include "engine/testing/stage.h"

static std::string PathOf(const std::string& name) { return PersistentFolder() + "/Achievements/" + name; }

TEST(Achievements, SeenStepsCountOnceAndReachTheDiskWithTheNextExperience) {
    Stage stage;
    stage.Load("<object><QelAchievementsManager/></object>");
    EXPECT_TRUE(FolderExists(PersistentFolder() + "/Achievements"));

    QelAchievementsManager::RegisterExperienceLoaded("Moon");
    QelAchievementsManager::SetLessonStepCount(4);
    // The second "a" is ignored, so three of four steps are seen and completion is 0.75.
    for (const char* step : {"a", "b", "a", "c"}) QelAchievementsManager::RegisterStepSeen(step);
    QelAchievementsManager::SetLessonStepCount(9, "OnlyCounted");
    const auto* moon = QelAchievementsManager::GetAchievementByID("Moon", false);
    ASSERT_TRUE(moon);
    EXPECT_EQ(moon->GetCompletion(), 0.75f);
    EXPECT_EQ(moon->GetStepsCompletedCount(), 3);
    // Nothing is on the disk until the next experience is registered.
    EXPECT_FALSE(FileExists(PathOf("Moon.txt")));

    QelAchievementsManager::RegisterExperienceLoaded("Mars");
    EXPECT_EQ(ReadText(PathOf("Moon.txt")), "id:Moon\nstepsCount:4\nstepSeen:a\nstepSeen:b\nstepSeen:c");
    EXPECT_FALSE(FileExists(PathOf("OnlyCounted.txt"))) << "without a seen step there is nothing to keep";

    QelAchievementsManager::RegisterStepSeen("x");
    EndApp();
    // No count was reported for Mars, so the default of 1 is written.
    EXPECT_EQ(ReadText(PathOf("Mars.txt")), "id:Mars\nstepsCount:1\nstepSeen:x");
}

TEST(Achievements, AFileNeverTakesThePlaceOfAnother) {
    Stage stage;
    // This file claims the id of the other one, has Windows line ends and a count that can't be
    // read. It still loads, under "a", with one step and one quiz answer.
    WriteText(PathOf("a.txt"), "id:b\r\nstepsCount:many\r\nstepSeen:1\r\nquiz:q");
    WriteText(PathOf("b.txt"), "id:b\nstepsCount:2\nstepSeen:1");
    stage.Load("<object><QelAchievementsManager/></object>");
    EXPECT_TRUE(stage.Logged("Badly formated achievement file, ids dont match b and a"));
    EXPECT_EQ(QelAchievementsManager::GetAchievementByID("a", false)->GetStepsCompletedCount(), 2);

    QelAchievementsManager::RegisterStepSeen("2", "a");
    QelAchievementsManager::RegisterStepSeen("1", "../outside");
    // An empty id saves the records and also leaves no current experience, which the last report
    // of this test relies on.
    QelAchievementsManager::RegisterExperienceLoaded("");
    EXPECT_EQ(ReadText(PathOf("a.txt")), "id:a\nstepsCount:1\nstepSeen:1\nstepSeen:2\nquiz:q");
    // The record of b had no change, so its file keeps its old text.
    EXPECT_EQ(ReadText(PathOf("b.txt")), "id:b\nstepsCount:2\nstepSeen:1");
    EXPECT_FALSE(FileExists(PersistentFolder() + "/outside.txt"));

    QelAchievementsManager::RegisterStepSeen("3");
    EXPECT_TRUE(stage.Logged("Tryed to register a step seen with invalid empty experience, ignoring it."));
}

TEST(Achievements, TellTheCatalogueHowFarAPackageIs) {
    Stage stage;
    stage.Load("<object><QelAchievementsManager/></object>");
    RemoteObjectSetupConfig website("", "Website", RemoteObjectSetupConfig::Experience, 1, "");
    EXPECT_EQ(website.GetCompletionPercentageIfApplicable(), 0);
    EXPECT_FALSE(QelAchievementsManager::HasTrackingForAchievement("Website")) << "a question makes no record";
    website.MarkURLVisit();
    // One visit counts as the one step of one, hence a completion of 1.
    EXPECT_EQ(website.GetCompletionPercentageIfApplicable(), 1);
}

TEST(Achievements, BadgesShowWholePercent) {
    Stage stage;
    // The middle score is 0.1 percent, which rounds to 0; the last lies just under the limit for
    // showing a number.
    for (const auto& [score, text] : {std::pair{"0.5", "50%"}, {"0.001", "0%"}, {"0.0009", "-"}}) {
        auto* badge = stage.Load(Concat("<object rect=\"fill\"><Label/><QelAchievementUIHandler scoreTexts=\":Label\" lastScoreSeen=\"", score, "\"/></object>"));
        // The badge writes its text in OnStart, so a frame has to pass before it is read.
        stage.Frame();
        EXPECT_EQ(badge->Get<Label>()->Text(), text);
    }
}
