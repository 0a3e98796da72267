/*
 * Runs the sign-in against a local content server that plays the relay and the token and user
 * services. The fixture catches the address that would open in a browser and points the settings
 * at that server. The component's pauses pass in game time while the answers arrive in real time,
 * so the tests advance both through WaitFor. Results are read from the log, from the caught
 * address and from the questions that the server received.
 */
#include "accounts/sign_in/google_sso.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>

#include "engine/platform/address.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/testing/content_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/configuration.h"

namespace {

constexpr const char* kPassPhrase = "a pass phrase of 25 bytes";

struct GoogleSignOn : testing::Test {
    // The stage comes first because the server's folder lies inside the stage's.
    Stage stage;
    ContentServer server{stage.Folder() + "/server"};
    std::string opened;
    GoogleSSO* signOn = nullptr;

    GoogleSignOn() {
        SetAddressOpener([this](const std::string& address) {
            opened = address;
            return true;
        });
        WriteText(stage.Folder() + "/server/configuration.txt", Concat("version:1\ngoogleRelayPassPhrase:", kPassPhrase, "\n"));
        // These are static and may still hold values from an earlier test, so they are set before
        // the handler is loaded.
        ConfigurationHandler::currConfigVersion = 0;
        ConfigurationHandler::hasRemote = false;
        ConfigurationHandler::remoteConfigFileURL.clear();
        stage.AddResource("BaseFallbackConfigFile.txt", "TargetFPS:60\nminutesBetweenServerChecks:60\n");  // no server but this one
        stage.Load("<object><ConfigurationHandler/></object>");
        // This replaces all that the handler loaded, so the test knows each setting that the
        // sign-in reads.
        ConfigurationHandler::instance->configs = {{"googleAuthURL", server.Address() + "/o/oauth2/auth"},
                                                   {"googleTokenURL", server.Address() + "/oauth2/v3/token"},
                                                   {"googleUserInfoURL", server.Address() + "/oauth2/v2/userinfo"},
                                                   {"googleRelayURL", server.Address() + "/googlesso"},
                                                   {"googleRelayPassPhrase", kPassPhrase},
                                                   {"googleClientID", "the-client"},
                                                   {"googleClientSecret", "the-secret"}};
        signOn = stage.Load<GoogleSSO>("<object><GoogleSSO/></object>");
    }
    // The opener refers to this fixture and must not outlive it.
    ~GoogleSignOn() override { SetAddressOpener(nullptr); }

    int Said(std::string_view part) const {
        int count = 0;
        const std::string log = stage.Log();
        for (size_t at = log.find(part); at != log.npos; at = log.find(part, at + 1)) ++count;
        return count;
    }
    // The routine waits for answers in real time, between pauses of the game's.
    bool WaitFor(const std::function<bool()>& done) {
        // Each round is one second of the game and up to 40 milliseconds of real time. Forty
        // rounds cover the 27 seconds of a full wait with room to spare.
        for (int i = 0; i < 40 && !done(); ++i) {
            stage.Run(1);
            const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(40);
            stage.RunUntil([&] { return done() || std::chrono::steady_clock::now() > end; });
        }
        return done();
    }
    int Polls() {
        // The count is kept in a field, so questions taken in an earlier call still count.
        for (const HttpQuestion& question : server.TakeQuestions()) polls += question.path == "/googlesso";
        return polls;
    }
    int polls = 0;
};

}  // namespace

TEST_F(GoogleSignOn, WaitsForTheCodeAndExchangesIt) {
    signOn->LogIntoGoogle();
    const std::string start = server.Address() + "/o/oauth2/auth?scope=email%20profile&client_id=the-client&redirect_uri=" +
                              server.Address() + "/googlesso&response_type=code&state=";
    EXPECT_TRUE(opened.starts_with(start)) << opened;
    EXPECT_TRUE(opened.ends_with("&approval_prompt=force"));

    ASSERT_TRUE(WaitFor([&] { return Said("Logged in with Google") > 0; })) << stage.Log();
    // The relay says "NO" twice before it gives the code, so the third poll succeeds.
    EXPECT_EQ(Said("Still nothing"), 2);
    const auto questions = server.TakeQuestions();
    // The consent page was only caught and not fetched, so the first question to the server is a
    // poll.
    const HttpQuestion& poll = questions.front();
    const std::string device = SecurityHelper::Decrypt(poll.Parameter("deviceID"), kPassPhrase).value_or("");
    // An unreadable call becomes 0 and fails the range check below.
    const int call = ParseInt(SecurityHelper::Decrypt(poll.Parameter("callID"), kPassPhrase).value_or("")).value_or(0);
    EXPECT_EQ(device, SecurityHelper::GetUniqueDeviceIds().front());
    EXPECT_TRUE(call >= 100'000 && call < 900'000) << call;
    // Enciphering the same text with the same phrase has to give the same result here, or the
    // state couldn't be found in the address.
    EXPECT_NE(opened.find(EscapeUrl(SecurityHelper::Encrypt(Concat(device, "<s>", call), kPassPhrase))), opened.npos);
    // Neither the codes and keys nor the person's name and email may show up in the log.
    for (const char* secret : {"trial-code", "trial-token", "the-secret", kPassPhrase, "trial@example.org", SignOnRelay::kName}) {
        EXPECT_EQ(Said(secret), 0) << secret;
    }
}

TEST_F(GoogleSignOn, GivesUpAfterNineQuestions) {
    // The blank and the line end check that the answer is trimmed before it is compared.
    server.SetAnswer("/googlesso", {.body = " NO\r\n"});
    signOn->LogIntoGoogle();
    ASSERT_TRUE(WaitFor([&] { return Said("Still nothing") == 9; }));
    // Ten more seconds would be enough for three further polls, if the routine hadn't ended.
    stage.Run(10);
    EXPECT_EQ(Polls(), 9);
}

// Each case spoils one station of the way: the relay's code can't be deciphered, the token lacks
// the blank after its colon, and the user's data is empty.
TEST_F(GoogleSignOn, EndsSilentlyWithoutAUsableAnswer) {
    const struct { const char *path, *answer; } cases[] = {
        {"/googlesso", "YES:not enciphered with this"}, {"/oauth2/v3/token", R"({"access_token":"tight"})"}, {"/oauth2/v2/userinfo", "{}"}};
    for (const auto& c : cases) {
        server.SetAnswer(c.path, {.body = c.answer});
        signOn->LogIntoGoogle();
        bool isAsked = false;
        ASSERT_TRUE(WaitFor([&] {
            // The questions are taken away in each round, so a hit has to be remembered.
            for (const HttpQuestion& question : server.TakeQuestions()) isAsked |= question.path == c.path;
            return isAsked;
        })) << c.path;
        // Being asked isn't the end: the component still needs time to handle the answer.
        stage.Run(5);
        // The spoilt station is mended before the next case, so that the next attempt gets one
        // station further.
        server.SetAnswer("/googlesso", {.body = "  YES:" + SecurityHelper::Encrypt("trial-code", kPassPhrase) + "\n"});
        if (c.path != std::string_view("/googlesso")) server.SetAnswer(c.path, {.body = R"({"access_token": "trial-token"})"});
    }
    EXPECT_EQ(Said("Logged in"), 0);
}

TEST_F(GoogleSignOn, RestsWithoutItsSettings) {
    // The settings are read when the sign-in starts, so a change after loading still counts.
    ConfigurationHandler::instance->configs["googleRelayPassPhrase"] = "";
    signOn->LogIntoGoogle();
    EXPECT_TRUE(stage.Logged("the settings for signing in with Google are missing"));
    EXPECT_EQ(opened, "");
}
