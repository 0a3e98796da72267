/*
 * Runs the analytics handler on a test stage against a local HTTP server that keeps the bodies it
 * receives and answers with a chosen status. Start loads the configuration and then the handler,
 * and the tests move time forward to reach the sending. They check the queue, the posted JSON and
 * the cache file, which has to be written before Start if the handler is to find it.
 */
#include "accounts/analytics/analytics.h"

#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/platform/files.h"
#include "engine/testing/http_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/configuration.h"

namespace {

// Takes batches, or refuses them.
struct Collector {
    std::vector<std::string> bodies;
    int status = 200;
    // Declared last, so the server is destroyed before the members its callback uses. The callback
    // holds this, so a Collector must stay where it was built.
    HttpServer server{[this](const HttpQuestion& question) {
        bodies.push_back(question.body);
        return HttpAnswer{status};
    }};
};

struct Analytics : testing::Test {
    Stage stage;
    Collector collector;

    QelAnalyticsHandler* Start(const std::string& key = "key") {
        ConfigurationHandler::currConfigVersion = 0;
        stage.Load("<object><ConfigurationHandler/></object>");
        ConfigurationHandler::instance->configs["posthogEndpoint"] = collector.server.Address() + "/batch";
        ConfigurationHandler::instance->configs["posthogApiKey"] = key;
        // Comes after the settings, because the handler reads the endpoint and key once, in
        // OnCreate.
        return stage.Load<QelAnalyticsHandler>("<object><QelAnalyticsHandler/></object>");
    }
    static std::string CachePath() { return PersistentFolder() + "/analytics_cache.json"; }
    static std::vector<std::string> Names(const QelAnalyticsHandler& handler) {
        std::vector<std::string> names;
        for (const Json& event : handler.eventQueue) names.push_back(event["event"].Text());
        return names;
    }
};

}  // namespace

TEST_F(Analytics, EventsLeaveInBatchesAndStayUntilTheyAreTaken) {
    WriteText(CachePath(), R"([{"event":"old"}])");
    auto* handler = Start();
    // The start event is queued before the cache is read, hence this order.
    EXPECT_EQ(Names(*handler), (std::vector<std::string>{"ApplicationStarted", "old"}));
    EXPECT_FALSE(FileExists(CachePath()));

    collector.status = 500;
    // The first batch is due at 30 seconds: nothing at 29, a request by 31.
    stage.Run(29);
    EXPECT_TRUE(collector.bodies.empty());
    stage.Run(2);
    ASSERT_TRUE(stage.RunUntil([&] { return stage.Logged("PostHog send failed: "); }));
    EXPECT_EQ(handler->eventQueue.size(), 2u);

    // The app parameter collides with a standard property on purpose; the given value has to win.
    QelAnalyticsHandler::RegisterEvent("Opened", {{"app", "mine"}, {"seconds", 1.5f}});
    collector.status = 200;
    stage.Run(301);
    ASSERT_TRUE(stage.RunUntil([&] { return handler->eventQueue.empty(); }));
    const Json batch = Json::Parse(collector.bodies.back());
    EXPECT_EQ(batch["api_key"].Text(), "key");
    ASSERT_EQ(batch["batch"].Items().size(), 3u);
    const Json& opened = batch["batch"].Items()[2];
    EXPECT_EQ(opened["properties"]["app"].Text(), "mine");
    EXPECT_EQ(opened["properties"]["seconds"].Number(), 1.5);
    EXPECT_EQ(opened["properties"]["session_id"].Text().size(), 36u);
    // 19 characters to the second, a point, seven digits and a Z.
    EXPECT_EQ(opened["timestamp"].Text().size(), 28u);
}

TEST_F(Analytics, WhatWasNotSentIsKeptOverTheEndOfTheApp) {
    auto* handler = Start();
    TellPause(true);
    EXPECT_EQ(Json::Parse(*ReadText(CachePath())).Items().size(), 1u);

    DeleteFile(CachePath());
    // One more than the limit, so the save drops them all and writes no file.
    handler->eventQueue.resize(20001);
    TellPause(true);
    EXPECT_TRUE(handler->eventQueue.empty());
    EXPECT_FALSE(FileExists(CachePath()));
    // The queue is empty here, so the visit recorded at the end is the first item in the file.
    handler->lastSceneName = "Home";
    EndApp();
    EXPECT_EQ(Json::Parse(*ReadText(CachePath())).Items()[0]["properties"]["scene"].Text(), "Home");
}

TEST_F(Analytics, WithoutAKeyNothingIsRecorded) {
    auto* handler = Start("");
    QelAnalyticsHandler::RegisterEvent("Opened");
    EXPECT_TRUE(handler->eventQueue.empty());
    TellPause(true);
    EXPECT_FALSE(FileExists(CachePath()));
}

TEST_F(Analytics, AnUnreadableCacheIsLeftAlone) {
    WriteText(CachePath(), R"({"event":"lost"})");
    auto* handler = Start();
    EXPECT_TRUE(stage.Logged("Failed to load analytics cache: it is no list"));
    // What remains is the start event; nothing came from the file.
    EXPECT_EQ(handler->eventQueue.size(), 1u);
    EXPECT_TRUE(FileExists(CachePath()));
}
