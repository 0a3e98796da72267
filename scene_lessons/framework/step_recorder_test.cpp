/*
 * Checks that view counts outlast the recorder that took them, that damaged entries are dropped
 * while their neighbours are kept, and that a quiz in a part needs an answer before the part
 * counts as viewed.
 */
#include "scene_lessons/framework/step_recorder.h"

#include <gtest/gtest.h>

#include "engine/platform/files.h"
#include "engine/testing/stage.h"
#include "scene_lessons/framework/track_manager.h"

TEST(StepRecorder, KeepsItsCountsFromRunToRun) {
    Stage stage;
    {
        StepRecorder first;
        EXPECT_TRUE(stage.Logged("Fail to Restore Step Records"));
        for (const char* step : {"a", "b", "a", "b@01"}) first.AddView(step, "S");
        first.AddView("c", "T");
        first.StoreUse();
    }
    // Steps stand in the order of their first view. "b@01" holds the divider itself and must still
    // come back as one step, apart from "b".
    EXPECT_EQ(ReadText(stage.Folder() + "/stepRecord.txt"), "#S@a:2@b:1@b@01:1#T@c:1");
    StepRecorder second;
    EXPECT_EQ(second.GetView("b@01", "S"), 1);
    EXPECT_EQ(second.GetView("b", "S"), 1);
    EXPECT_EQ(second.GetView("a", "T"), 0);
    EXPECT_EQ(second.Serialize(), "#S@a:2@b:1@b@01:1#T@c:1");
}

TEST(StepRecorder, SkipsWhatIsDamaged) {
    Stage stage;
    StepRecorder recorder;
    // "b:3:4" keeps its first count, 3. Scenes left without a valid step, such as T and W, don't
    // appear in the result.
    recorder.Restore("@@#S@a:x@b:3:4@half@c:1##@T#U@12:5#../V@a:1#W@../../b:1");
    EXPECT_EQ(recorder.Serialize(), "#S@b:3@c:1#U@12:5");
    for (const char* message : {"damaged near a:x", "damaged near c:1", "\"../V\" is refused", "\"../../b\" is refused"}) {
        EXPECT_TRUE(stage.Logged(message)) << message;
    }
}

TEST(StepRecorder, APartIsViewedWhenItsQuizzesAreAnswered) {
    Stage stage;
    StepRecorder recorder;
    const auto track = ReadTracksFile("#t\n@S\nL\n\tP\n\t\ta\n\t\tUboQuiz1").tracks.front();
    const TrackPart* part = track->Current()->parent;
    for (const char* step : {"a", "UboQuiz1", "UboQuiz1Answer"}) {
        EXPECT_FALSE(recorder.IsPartViewed(part)) << step;
        recorder.AddView(step, "S");
    }
    EXPECT_TRUE(recorder.IsPartViewed(part));
    TrackManager::Instance().onEnterStep(track->Current());
    // One view comes from the loop above, the second from the track manager's step entry.
    EXPECT_EQ(recorder.GetView("a", "S"), 2);
}
