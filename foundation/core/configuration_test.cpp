/*
 * Tests how settings from the shipped, saved and downloaded texts win over each other, and then
 * what works beside them: the update scheduler, stored dates, deferred calls and the day taken
 * from the server. The fixture resets the handler's static state and loads a scene whose handler
 * falls back to a text resource. Stage runs the frames and collects the log, and an HttpServer in
 * the test plays the content server.
 */
#include "foundation/core/configuration.h"

#include <gtest/gtest.h>

#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/testing/http_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/date_ticks.h"
#include "foundation/core/deferred_calls.h"
#include "foundation/core/server_day.h"
#include "foundation/core/update_scheduler.h"

class ConfigurationTest : public testing::Test {
protected:
    ConfigurationTest() {
        // Static, so it outlives a test; a version left by an earlier one would make the next
        // shipped text count as old.
        ConfigurationHandler::currConfigVersion = -1;
        ConfigurationHandler::hasRemote = false;
        ConfigurationHandler::remoteConfigFileURL.clear();
    }
    void Start(const std::string& shipped) {
        // TargetFPS is included because SetFramePacing asks for it at each start and would log an
        // error without it. The version line may follow these keys, as it is searched for in the
        // whole text.
        stage.AddResource("BaseFallbackConfigFile.txt", "TargetFPS:60\nminutesBetweenServerChecks:60\n" + shipped);
        stage.Load("<object><ConfigurationHandler/></object>");
        EXPECT_TRUE(stage.Logged("Reading fallback config file"));
    }
    Stage stage;
};

TEST_F(ConfigurationTest, ReadsPairsAsTheyStandAndAnswersNeutrallyForTheRest) {
    // No handler exists yet, so this is the answer without an instance.
    EXPECT_EQ(ConfigurationHandler::GetPropertyInt("early"), 0);
    // Each line is a case of its own: Windows line ends, a comment, a value with a colon, a
    // leading space, an empty value, an indented comment that counts as a key, and a line without
    // a colon that is skipped.
    Start("version:3\r\nappName:Vossara\r\n//note:1\na:b:c\nflag: true\nsize:1.5\nempty:\n //x:1\nno colon");
    EXPECT_EQ(ConfigurationHandler::GetPropertyRawValue("a"), "b:c");
    EXPECT_EQ(ConfigurationHandler::GetPropertyFloat("size"), 1.5f);
    EXPECT_EQ(ConfigurationHandler::GetAppName(), "Vossara");
    EXPECT_TRUE(ConfigurationHandler::HasConfig(" //x"));
    EXPECT_FALSE(ConfigurationHandler::HasConfig("//note"));
    // The version goes to currConfigVersion and not into the map.
    EXPECT_FALSE(ConfigurationHandler::HasConfig("version"));

    EXPECT_FALSE(ConfigurationHandler::GetPropertyBool("flag"));
    EXPECT_TRUE(stage.Logged("Requesting property bool 'flag' with unexpected value:  true. Please use only true/false."));
    EXPECT_EQ(ConfigurationHandler::GetPropertyInt("empty"), 0);
    EXPECT_TRUE(stage.Logged("Requesting property int 'empty' with unexpected value: "));
    EXPECT_EQ(ConfigurationHandler::GetPropertyRawValue("none"), "");
    EXPECT_TRUE(stage.Logged("Requesting unspecified property: none"));
}

TEST_F(ConfigurationTest, OnlyANewerTextCounts) {
    // Written before Start, because the handler reads the saved copy while it is created.
    WriteText(stage.Folder() + "/LocalConfigFile.txt", "version:2\nplace:saved");
    Start("version:2\nplace:shipped");
    // Both texts have version 2, and an equal version isn't newer, so the saved one changes
    // nothing; hasRemote is set all the same.
    EXPECT_EQ(ConfigurationHandler::GetPropertyRawValue("place"), "shipped");
    EXPECT_TRUE(ConfigurationHandler::hasRemote);

    // The 1 comes first and decides; the 9 after it is never reached.
    ConfigurationHandler::ReadContentsFromFile("version:1\nversion:9\nplace:old");
    EXPECT_EQ(ConfigurationHandler::GetPropertyRawValue("place"), "shipped");
    // Without a version there is nothing to compare, so the text is applied.
    ConfigurationHandler::ReadContentsFromFile("place:unversioned");
    EXPECT_EQ(ConfigurationHandler::GetPropertyRawValue("place"), "unversioned");
    ConfigurationHandler::ReadContentsFromFile("version:new\nplace:odd");
    EXPECT_TRUE(stage.Logged("ignoring a text with the version"));
    EXPECT_EQ(ConfigurationHandler::GetPropertyRawValue("place"), "unversioned");
}

TEST_F(ConfigurationTest, ASecondHandlerStandsBack) {
    Start("a:1");
    // The second handler destroys its object before it becomes the instance, so IsPreviewApp still
    // asks the first, where the flag is false.
    auto* second = stage.Load<ConfigurationHandler>("<object><ConfigurationHandler isPreviewApp=\"true\"/></object>");
    EXPECT_TRUE(second->IsDoomed());
    EXPECT_FALSE(ConfigurationHandler::IsPreviewApp());
}

TEST_F(ConfigurationTest, ANewerTextFromTheServerIsKeptForTheNextStart) {
    const char* answer = "";
    // Takes answer by reference, so that each case can change what the same server says.
    HttpServer server([&](const HttpQuestion&) { return HttpAnswer{.body = answer}; });
    QelUpdatesHandler::RegisterUpdateTried("RemoteConfigFileCheck");  // the test itself says when
    const auto start = [&] {
        // A handler that finds an instance would destroy itself, so the old one has to be gone
        // before Start loads the next.
        if (ConfigurationHandler::instance) ConfigurationHandler::instance->object->DestroyNow();
        // Back to the state of a fresh app; otherwise the shipped version 1 wouldn't count again.
        ConfigurationHandler::currConfigVersion = -1;
        Start("version:1\nplace:shipped\nconfigRemoteURL:" + server.Address());
        return ConfigurationHandler::instance.Get();
    };
    // An equal version, a login page, an unreadable version and a newer one. The newer one has to
    // be last: its saved copy would beat the shipped text at the start of each later case.
    const struct { const char *answer, *place; bool isKept; } cases[] = {
        {"version:1\nplace:old", "shipped", false},
        {"<html><meta content=\"a:b\">\nplace:login\n</html>", "shipped", false},
        {"version:soon\nplace:odd", "shipped", false},
        {"version:7\nplace:server", "server", true},
    };
    for (const auto& c : cases) {
        auto* handler = start();
        answer = c.answer;
        const RoutineHandle download = handler->StartRoutine(handler->DownloadRemoteConfigs());
        EXPECT_TRUE(stage.RunUntil([&] { return !download.IsRunning(); }));
        stage.Logged("ConfigurationHandler:");
        EXPECT_EQ(ConfigurationHandler::GetPropertyRawValue("place"), c.place);
        EXPECT_EQ(FileExists(stage.Folder() + "/LocalConfigFile.txt"), c.isKept) << c.answer;
    }
    // The saved version 7 beats the shipped 1, so the server's place is back without a download.
    // Once the copy is deleted, the same start ends with the shipped place.
    start();  // nobody asks the server this time
    EXPECT_EQ(ConfigurationHandler::GetPropertyRawValue("place"), "server");
    ConfigurationHandler::DeleteRemoteConfigFile();
    start();
    EXPECT_EQ(ConfigurationHandler::GetPropertyRawValue("place"), "shipped");
}

// ---- the scheduler ----

TEST_F(ConfigurationTest, ProcessesRunOncePerPeriodAndSurviveAFailingListener) {
    Start("");
    int first = 0, second = 0;
    QelUpdatesHandler::RegisterCallbackForUpdateProcess("Test", Callback<>(stage.Owner(), [&] {
        ++first;
        // The second listener of the same process has to run although this one throws.
        throw std::runtime_error("no luck");
    }));
    QelUpdatesHandler::RegisterCallbackForUpdateProcess("Test", Callback<>(stage.Owner(), [&] { ++second; }));
    // Nothing may have run after 0.4 seconds, and both listeners must have run once after 0.6.
    stage.Run(0.4f);
    EXPECT_EQ(second, 0);
    stage.Run(0.2f);
    EXPECT_EQ(first, 1);
    EXPECT_EQ(second, 1);
    EXPECT_TRUE(stage.Logged("no luck"));

    // The process has been tried seconds ago and its period is 60 minutes, so it doesn't run
    // again. Deleting the stored time makes it due at a later check, within the next 11 seconds.
    stage.Run(12);
    EXPECT_EQ(second, 1);
    DeletePreference("LastServerUpdate:Test");
    stage.Run(11);
    EXPECT_EQ(second, 2);
    EXPECT_TRUE(stage.Logged("no luck"));
    stage.Logged("Got an error downloading new config file");
}

TEST(UpdateScheduler, ATryIsOldAfterThePeriodAndNotBefore) {
    Stage stage;
    using std::chrono::minutes;
    // The limit itself counts as due: 59 minutes are too few and 60 are enough. Minus 500 puts the
    // try into the future, as after a clock was set back, and that isn't due.
    const struct { minutes ago; bool isDue; } cases[] = {{minutes(59), false}, {minutes(60), true}, {minutes(-500), false}};
    QelUpdatesHandler::minutesBetweenServerChecks = 60;
    for (const auto& c : cases) {
        SetPreference("LastServerUpdate:X", WriteDateTicks(std::chrono::system_clock::now() - c.ago));
        EXPECT_EQ(QelUpdatesHandler::ShouldTriggerUpdate("X"), c.isDue) << c.ago.count();
    }
    // A stored time that can't be read counts as due, so a damaged preference can't stop the
    // updates.
    SetPreference("LastServerUpdate:X", "yesterday");
    EXPECT_TRUE(QelUpdatesHandler::ShouldTriggerUpdate("X"));
    // The clock's epoch, 1970, whose tick count is written out below so that a change to the
    // stored format shows up here.
    const std::chrono::system_clock::time_point start{};
    EXPECT_EQ(WriteDateTicks(start), std::to_string(621355968000000000 | int64_t(1) << 62));
    EXPECT_EQ(ReadDateTicks(WriteDateTicks(start)), start);
}

TEST(DeferredCalls, WaitTheirCyclesAndEndWithTheirScene) {
    Stage stage;
    int calls = 0;
    const auto count = [&] { ++calls; };
    // With no cycles to wait for, the callback runs before CallMethodLater returns.
    CoroutineHelper::CallMethodLater(0, Callback<>(stage.Owner(), count));
    EXPECT_EQ(calls, 1);
    CoroutineHelper::CallMethodLater(2, Callback<>(stage.Owner(), count));
    // Three cycles of half a second make 1.5 seconds, so this call is still open after the two
    // frames and done after the 1.6 seconds below.
    CoroutineHelper::CallMethodLater(3, Callback<>(stage.Owner(), count), 0.5f);
    stage.Frame();
    EXPECT_EQ(calls, 1);
    stage.Frame();
    EXPECT_EQ(calls, 2);
    stage.Run(1.6f);
    EXPECT_EQ(calls, 3);
    CoroutineHelper::CallMethodLater(1, Callback<>(stage.Owner(), count));
    // The waiting routine belongs to the helper's object and ends with it, so the count stays at
    // 3.
    CoroutineHelper::Instance()->object->Destroy();
    stage.Frame(3);
    EXPECT_EQ(calls, 3);
    // A new helper takes the place of the destroyed one.
    EXPECT_NE(CoroutineHelper::Instance(), nullptr);
}

// ---- the server's day ----

TEST_F(ConfigurationTest, TheDayFollowsTheServerAndNeverGoesBack) {
    // Milliseconds since 1970, and a day has 86,400,000 of them: the first answer is day 19675,
    // the second 18518 and the last 20833. The first also shows that space around the number does
    // no harm.
    const char* answers[] = {" 1700000000000\n", "1600000000000", "<html>", "1800000000000"};
    std::atomic<size_t> asked = 0;
    // From the fourth question on, the last answer is repeated, so further questions don't run
    // past the array.
    HttpServer server([&](const HttpQuestion&) { return HttpAnswer{.body = answers[std::min<size_t>(asked++, 3)]}; });
    Start("serverEpochURL:" + server.Address());
    // Lower than the server's first day, so that the first answer has something to raise.
    SetPreference("LastDayIndex", 19000);
    stage.Load("<object><UpdateDayWithServer/></object>");
    const auto reaches = [&](int day) {
        return stage.RunUntil([&] { return UpdateDayWithServer::dayIndex == day; });
    };
    EXPECT_TRUE(reaches(19675));
    stage.Run(60);
    // Waits until the older time has been asked for; its day 18518 must not replace 19675.
    stage.RunUntil([&] { return asked == 2; });
    stage.Run(60);
    EXPECT_TRUE(stage.RunUntil([&] { return stage.Logged("the server's answer is no time: <html>"); }));
    // Neither the older day nor the page has moved the day.
    EXPECT_EQ(UpdateDayWithServer::dayIndex, 19675);
    stage.Run(60);
    EXPECT_TRUE(reaches(20833)) << "it went on asking";
    EXPECT_EQ(GetIntPreference("LastDayIndex"), 20833);
    UpdateDayWithServer::ClearDayIndex();
    EXPECT_EQ(GetIntPreference("LastDayIndex"), 18744);
    stage.Logged("Got an error");
}
