/*
 * Checks how the text of a tracks file becomes tracks, and how the cursor of a track behaves at
 * its limits. The reading is tested by rows of a text and the outline, version and warning
 * expected from it, the cursor on one small track and an empty one.
 */
#include "scene_lessons/framework/track.h"

#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/testing/stage.h"

// "track: lesson/part/step@scene ..." of all steps.
static std::string Outline(const TracksFile& file) {
    std::string text;
    for (const auto& track : file.tracks) {
        text += track->id + ":";
        for (const TrackStep* step : track->stepsList) {
            // The active scene is left blank, so a row such as "a: L/P/s>;" doesn't depend on its
            // name.
            text += Concat(" ", step->parent->parent->id, "/", step->parent->id, "/", step->id, ">", step->sceneId == ActiveSceneName() ? "" : step->sceneId);
        }
        text += ";";
    }
    return text;
}

TEST(TracksFile, ReadsLessonsPartsAndStepsByTheirIndentation) {
    const struct {
        const char *text, *outline;
        int version;
        const char* warning;
    } files[] = {
        {"//v=2\r\n#default_Heart\r\nAnatomy\r\n\tChambers\r\n\t\tAtria\r\n\t\tVentricles@Inside\r\n\tValves\r\n\t\tAtria\r\n\t\tAtria",
         "default_Heart: Anatomy/Chambers/Atria>Heart Anatomy/Chambers/Ventricles>Inside Anatomy/Valves/Atria@01>Heart "
         "Anatomy/Valves/Atria@02>Heart;", 2, nullptr},
        {"#a\n@S\nL\n    P\n        s\n", "a: L/P/s>S;", 0, nullptr},                                   // four blanks a level
        {"#a\nL\n\ts\n\t\t\tdirectly\n\t\tbetween", "a: L/s/directly>;", 0, "Indentation Index missmach! (1 < 2 < 2), assuming 1"},
        {"#a\nL\n\tP\n\t\ts\n\t\t\ttoo deep", "a: L/P/s>;", 0, nullptr},
        {"// v=5\nL\n\tP\n\t\ts\n//v=x\n//v= -1", "__DEFAULT__: L/P/s>;", -1, "No initial Track found! Creating __DEFAULT__ [L] on line 1 [L]"},
        {"#a\nL\n#a\nM\n\tP\n\t\ts\n", "a:;__DEFAULT__: M/P/s>;", 0, "Repeted Track! [a] on line 2 [#a]"},
        {"#a\n\tP\n\t\ts", "a:;", 0, nullptr},
        // what leads out of its folder goes with all that belongs to it
        {"#../a\nL\n\tP\n\t\ts\n#b\nL\n\t../P\n\t\ts\n\tQ\n\t\tt@../../S\n\t\tu", "b: L/Q/u>;", 0, nullptr},
    };
    for (const auto& [text, outline, version, warning] : files) {
        // A new stage for each row, so a warning logged by one can't satisfy the next.
        Stage stage;
        const TracksFile file = ReadTracksFile(text);
        EXPECT_EQ(Outline(file), outline);
        EXPECT_EQ(file.version, version) << text;
        EXPECT_TRUE(!warning || stage.Logged(warning)) << stage.Log();
        // Ends only because a message that was found is used up; otherwise the first hit would
        // repeat forever.
        while (stage.Logged("is refused, since it leads out of its folder")) {}
    }
}

TEST(Track, MovesItsCursorWithinItsSteps) {
    Stage stage;
    // Copies the shared_ptr, so the track outlives the temporary file it came from.
    const auto track = ReadTracksFile("#t\nL\n\tP\n\t\ta\n\t\tb\n\t\tc").tracks.front();
    EXPECT_EQ(track->CurrentStepIDIncludingInit(), "init");
    EXPECT_EQ(track->Current()->id, "a");
    EXPECT_EQ(track->SelectStep(99, false)->id, "c");
    // The 99 was clamped to place 2, but without `select` the cursor stays at -1.
    EXPECT_EQ(track->currentStep, -1);
    EXPECT_EQ(track->SelectStep("b", true)->id, "b");
    // An unknown id gives null even with `select`, and b remains selected.
    EXPECT_EQ(track->SelectStep("x", true), nullptr);
    EXPECT_EQ(track->CurrentStepIDIncludingInit(), "b");
    // Nothing follows c, so the clamp gives c again. The unknown x counts as place 0, and the step
    // after that is b.
    EXPECT_EQ(track->PeekNext("c")->id, "c");
    EXPECT_EQ(track->PeekNext("x")->id, "b");
    // Without steps there is no place to clamp to, so even place 0 gives null.
    Track empty("empty");
    EXPECT_EQ(empty.SelectStep(0, true), nullptr);
    EXPECT_EQ(empty.GetStartingScene(), "");
}
