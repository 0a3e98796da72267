/*
 * Plays through the review dialog with small scenes, simulated time and a catcher in place of the
 * real address opener. The fixture loads configuration, translator and analytics in that order and
 * opens scene A; Visit then lets time pass and changes the scene, which is what makes the handler
 * count. The tests read the stored preferences, the queued events and the caught address to see
 * what an answer did.
 */
#include "accounts/analytics/review_prompt.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "accounts/analytics/analytics.h"
#include "engine/core/world.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "foundation/core/configuration.h"
#include "foundation/text/translator.h"

namespace {

struct ReviewPrompt : testing::Test {
    using Dialog = QelRequestFeedbackPopupHandler;

    Stage stage;
    std::string opened;
    QelAnalyticsHandler* analytics = nullptr;

    ReviewPrompt() {
        for (const char* scene : {"A", "B", "MainSelectorMenu"}) {
            // Each scene brings a QelMCManager, since the dialog is copied into the content object
            // that class reports.
            stage.AddResource(Concat("scenes/", scene, ".xml"),
                              R"(<scene><object name="Root" rect="fill"><Canvas/><QelMCManager/></object></scene>)");
        }
        SetAddressOpener([this](const std::string& address) {
            opened = address;
            return true;
        });
        ConfigurationHandler::currConfigVersion = 0;
        stage.Load("<object><ConfigurationHandler/></object>");
        auto& settings = ConfigurationHandler::instance->configs;
        // No test server is started for this endpoint, so batches that fall due fail and their
        // events stay in the queue for HasEvent.
        settings["posthogEndpoint"] = "http://localhost:1/";
        settings["posthogApiKey"] = "key";
        stage.Load("<object><QelTranslator preloadTranslationFiles=\"Terms/core\"/></object>");
        analytics = stage.Load<QelAnalyticsHandler>("<object><QelAnalyticsHandler requestReview=\"true\"/></object>");
        Open("A");
    }
    ~ReviewPrompt() override {
        // The opener holds this and is set globally; left in place, it would point to a destroyed
        // fixture. The platform is reset for the next test as well.
        SetAddressOpener(nullptr);
        SetRunningPlatform({});
    }

    void Open(const std::string& scene) {
        const auto load = LoadScene(scene);
        EXPECT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
    }
    // The scene that is open now, for so long; then another one.
    void Visit(float seconds, const std::string& next = "") {
        stage.Run(seconds);
        // Alternates between A and B, because loading the scene that is already open counts as no
        // visit.
        Open(!next.empty() ? next : ActiveSceneName() == "A" ? "B" : "A");
    }
    // The default of -1 tells a count that was never stored from one that went back to 0.
    static int Visits() { return GetIntPreference("RequestReviewDataScenesVisited", -1); }
    static void Press(const char* button) { FindComponent<Dialog>()->object->Find(button)->Get<Button>()->Click(); }
    bool HasEvent(const std::string& name) const {
        return std::ranges::any_of(analytics->eventQueue, [&](const Json& event) { return event["event"].Text() == name; });
    }
};

}  // namespace

TEST_F(ReviewPrompt, ComesAfterThreeLongVisitsUntilItIsAnswered) {
    Visit(20);
    EXPECT_EQ(Visits(), -1) << "too short";
    Visit(31, "MainSelectorMenu");
    // Leaves the menu after 40 seconds, long enough to count if its name were not excluded. The
    // count of 1 comes from the 31 seconds in B before it.
    Visit(40);
    EXPECT_EQ(Visits(), 1) << "a home is no visit";
    Visit(31);
    EXPECT_EQ(Visits(), 2);
    Visit(31);
    // The third counted visit sets the count back at once, while the dialog waits another second.
    EXPECT_EQ(Visits(), 0);
    EXPECT_FALSE(FindComponent<Dialog>());
    stage.Run(1.1f);
    ASSERT_TRUE(FindComponent<Dialog>());

    Press("Later");
    stage.Frame(2);
    EXPECT_FALSE(FindComponent<Dialog>());
    // "Later" stored no answer, so three more visits bring the dialog back.
    for (int i = 0; i < 3; ++i) Visit(31);
    stage.Run(1.1f);
    ASSERT_TRUE(FindComponent<Dialog>());

    Press("Never");
    // After an answer the handler returns before counting: the stored 0 stays, though four visits
    // would have passed the limit.
    for (int i = 0; i < 4; ++i) Visit(31);
    stage.Run(1.1f);
    EXPECT_FALSE(FindComponent<Dialog>());
    EXPECT_EQ(Visits(), 0);
    EXPECT_EQ(opened, "");

    QelAnalyticsHandler::ClearRequestReviewData();
    Visit(31);
    EXPECT_EQ(Visits(), 1);
}

TEST_F(ReviewPrompt, LeadsToTheStoreOfThePlatformOrToTheFeedbackPage) {
    const struct {
        std::optional<Platform> platform;
        const char *button, *address, *event;
    } cases[] = {{Platform::Android, "Review", "https://vossara.example/review/android", "PositiveReviewRequested"},
                 {Platform::IPhonePlayer, "Review", "https://vossara.example/review/ios", "PositiveReviewRequested"},
                 {Platform::LinuxPlayer, "Critique", "https://vossara.example/feedback", "NegativeReviewRequested"}};
    for (const auto& c : cases) {
        // The answer of the previous case would otherwise keep the dialog away.
        QelAnalyticsHandler::ClearRequestReviewData();
        analytics->eventQueue.clear();
        // Set before the dialog appears, because its OnStart decides then whether the review
        // button is shown.
        SetRunningPlatform(c.platform);
        // Calls the counter directly, which skips the scene changes and the minimum time.
        for (int i = 0; i < 3; ++i) analytics->RequestReviewAddSceneVisited();
        stage.Run(1.1f);
        ASSERT_TRUE(FindComponent<Dialog>());
        EXPECT_EQ(FindComponent<Dialog>()->reviewButton->IsActive(), c.platform != Platform::LinuxPlayer) << "no button that leads nowhere";
        Press(c.button);
        // Gives the closed dialog time to go, so the next case doesn't find the old one.
        stage.Frame(2);
        EXPECT_EQ(opened, c.address);
        EXPECT_TRUE(HasEvent(c.event));
        EXPECT_EQ(GetIntPreference("RequestReviewDataRequested"), 1);
    }
}

TEST_F(ReviewPrompt, NobodyIsSentToAnAddressThatIsMissingOrUnsafe) {
    // Removes the start event, so the check for an empty queue below speaks of the two calls
    // alone.
    analytics->eventQueue.clear();
    QelAnalyticsHandler::RequestReviewDirectUserToReview("");
    EXPECT_TRUE(stage.Logged("Could not show request for review, the URL was not found"));
    // This address is there but gets refused: the catcher would have stored it in opened.
    QelAnalyticsHandler::RequestReviewDirectUserToFeedback("file:///etc/passwd");
    EXPECT_TRUE(stage.Logged("file:"));
    EXPECT_EQ(opened, "");
    EXPECT_TRUE(analytics->eventQueue.empty());
    EXPECT_EQ(GetIntPreference("RequestReviewDataRequested"), 1) << "asked once is enough";
}

TEST_F(ReviewPrompt, TheRatingRequestNeedsTheSettingAndAGoodScore) {
    stage.Load("<object><QelRequestReviewHandler/></object>");
    auto& settings = ConfigurationHandler::instance->configs;
    // The case that asks comes last, because the search covers whatever the log already holds. The
    // middle one equals the minimum and must not ask.
    const struct { const char* isOn; float score; bool asks; } cases[] = {{"false", 1, false}, {"true", 0.8f, false}, {"true", 0.9f, true}};
    for (const auto& c : cases) {
        settings["requestReviewFromUser"] = c.isOn;
        settings["minScoreForReview"] = "0.8";
        QelRequestReviewHandler::RegisterLastTaskScore(c.score);
        QelRequestReviewHandler::ConsiderRequestingReview();
        EXPECT_EQ(stage.Log().find("Will attempt apple's stars review request") != std::string::npos, c.asks) << c.score;
    }
}
