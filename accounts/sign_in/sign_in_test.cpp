/*
 * Runs the sign-in view and its manager against a local content server that plays the identity
 * service. The fixture builds configuration, translator, manager and scene in that order; the
 * tests then act through the form or the manager's static calls, wait for the request to end, and
 * check state, bubble, token file and log. Much of the state is static and outlives a test, so
 * settings that are changed have to be put back.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "accounts/sealed_file.h"
#include "accounts/sign_in/login_manager.h"
#include "accounts/sign_in/login_view.h"
#include "accounts/sign_in/message_bubbles.h"
#include "engine/content/json.h"
#include "engine/core/text.h"
#include "engine/core/world.h"
#include "engine/platform/files.h"
#include "engine/testing/content_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/configuration.h"
#include "foundation/text/translator.h"

// A screen with a sign-in view, and the development server as the identity service.
struct SignIn : testing::Test {
    Stage stage;
    ContentServer server{stage.Folder() + "/server"};
    SceneObject* account = nullptr;

    // Static fields may still hold values from an earlier test, so they are reset before anything
    // is loaded.
    SignIn() {
        ConfigurationHandler::currConfigVersion = -1;
        ConfigurationHandler::hasRemote = false;
        ConfigurationHandler::remoteConfigFileURL.clear();
        stage.AddResource("BaseFallbackConfigFile.txt", "TargetFPS:60\nminutesBetweenServerChecks:60\n");  // no server but this one
        Start();
    }
    // Also called a second time to play an app restart. The server's addresses are entered before
    // the login manager is created.
    void Start() {
        stage.AddResource("scenes/ExperienceCreatorMenu.xml", R"(<scene><object name="Root" rect="fill"><Canvas/><QelMCManager/></object></scene>)");
        stage.Load("<object><ConfigurationHandler configFile=\"BaseFallbackConfigFile\"/></object>");
        stage.Logged("");
        ConfigurationHandler::instance->configs["identityBaseURL"] = server.Address() + "/";
        ConfigurationHandler::instance->configs["identityTokenBaseURL"] = server.Address() + "/";
        ConfigurationHandler::instance->configs["identityApiKey"] = "key";
        stage.Load("<object><QelTranslator preloadTranslationFiles=\"Terms/account\"/></object>");
        account = stage.Load("<object><QelLoginManager/></object>");
        const auto load = LoadScene("ExperienceCreatorMenu");
        EXPECT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Frame(2);
    }
    // Returns quickly if no request is running, so it may follow a form that was refused.
    void Wait() { EXPECT_TRUE(stage.RunUntil([] { return !QelLoginManager::tryingLogin; })); }
    // Reads whichever bubble it finds, so a test with several messages must let the old one vanish
    // first.
    std::string Said() {
        const auto* bubble = FindComponent<MessageBubbleGUIHandler>();
        return bubble ? bubble->textBlock->Text() : "";
    }
    // Needs the scene's view to exist; the first test asserts that it does.
    LoginGUIHandler& View() { return *QelLoginManager::guiHandler; }
    static std::string TokenFile() { return PersistentFolder() + "/Login/IdentityLoginToken.txt"; }
};

TEST_F(SignIn, ByTheFormAndKeptForTheNextStart) {
    ASSERT_TRUE(QelLoginManager::guiHandler);
    View().requestLoginBtn->Get<Button>()->Click();
    EXPECT_TRUE(View().loginPopupEmailPass->IsActive());
    View().loginEmailInput->SetText("ana@example.org");
    // The form checks the length only when registering, so this goes out and the refusal comes
    // from the server.
    View().loginPasswordInput->SetText("short");
    View().loginPopupSubmitBtn->Click();
    EXPECT_TRUE(View().loadingGraphic->IsActive());
    Wait();
    EXPECT_FALSE(QelLoginManager::IsLoggedIn());
    EXPECT_EQ(Said(), "Login failed, please try again!\n[Check your e-mail and your password]");
    EXPECT_EQ(View().loginPasswordInput->Text(), "short") << "to be mended";
    View().loginPopupCancelBtn->Click();
    EXPECT_EQ(View().loginPasswordInput->Text(), "") << "the next person must not find it";

    // The quotation marks would spoil a request body that was put together without escaping them.
    View().loginPasswordInput->SetText("a \"long\" one");
    View().UserSubmittedLogin();
    Wait();
    EXPECT_EQ(QelLoginManager::GetLoggedUserEmail(), "ana@example.org");
    EXPECT_TRUE(QelLoginManager::IsTokenFresh());
    EXPECT_EQ(View().loggedInEmailTxts[0]->Text(), "ana@example.org");
    EXPECT_EQ(View().loginPasswordInput->Text(), "");
    const std::string token = QelLoginManager::GetLoginToken();
    // The sealed file gives the token back through ReadSealed, while its raw text must not contain
    // it.
    EXPECT_EQ(Json::Parse(*ReadSealed(TokenFile()))["idToken"].Text(), token);
    EXPECT_EQ(ReadText(TokenFile())->find(token), std::string::npos) << "nobody else can use it";
    EXPECT_EQ(std::filesystem::status(TokenFile()).permissions(), std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    for (const std::string& secret : {token, std::string("ana@")}) EXPECT_EQ(stage.Log().find(secret), std::string::npos) << "in the log";

    // Plays a restart: the manager is destroyed and everything is built again over the same
    // persistent folder. The token comes back from the file, but counts as not fresh until it is
    // refreshed.
    account->DestroyNow();
    Start();
    EXPECT_EQ(QelLoginManager::GetLoginToken(), token);
    EXPECT_FALSE(QelLoginManager::IsTokenFresh()) << "until it was refreshed";
    QelLoginManager::TryToRefreshToken();
    Wait();
    EXPECT_TRUE(QelLoginManager::IsTokenFresh());
    EXPECT_NE(QelLoginManager::GetLoginToken(), token);
}

TEST_F(SignIn, AFailedRefreshKeepsTheUserAndLogoutForgetsAll) {
    QelLoginManager::TryToRegister("bo@example.org", "abcdef");
    Wait();
    EXPECT_EQ(Said(), "REGISTRATION SUCCESSFULL: \n[bo@example.org]");
    // The refusal must cost only the freshness: the user stays signed in.
    server.SetAnswer("/v1/token", {.status = 403, .body = "no"});
    QelLoginManager::TryToRefreshToken();
    Wait();
    EXPECT_TRUE(QelLoginManager::IsLoggedIn());
    EXPECT_FALSE(QelLoginManager::IsTokenFresh());

    QelLoginManager::TryLogin("cy@example.org", "abcdef");
    // One frame lets the request start; the logout then comes before its answer, and the half
    // second gives a late answer time to arrive and be ignored.
    stage.Frame();
    QelLoginManager::Logout();
    stage.Run(0.5f);
    EXPECT_FALSE(QelLoginManager::IsLoggedIn()) << "the answer came too late";
    EXPECT_FALSE(FileExists(TokenFile()));
    // With nobody signed in, no request may start, so the flag is checked without waiting.
    QelLoginManager::TryToRefreshToken();
    EXPECT_FALSE(QelLoginManager::tryingLogin);
}

TEST_F(SignIn, WhatWentWrongIsSaidInTheLearnersLanguage) {
    // A 400 points to the learner's input. A 503, and a 200 whose body can't be read as a login,
    // must both be reported as not the learner's fault.
    const struct { HttpAnswer answer; const char* said; } cases[] = {
        {{.status = 400, .body = "{}"}, "[Confira seu e-mail e sua senha]"},
        {{.status = 503, .body = "busy"}, "[A culpa não é sua. Tente mais tarde]"},
        {{.status = 200, .body = "no login"}, "[A culpa não é sua. Tente mais tarde]"}};
    QelTranslator::language = "pt-BR";
    for (const auto& c : cases) {
        server.SetAnswer("/v1/accounts:signInWithPassword", c.answer);
        QelLoginManager::TryLogin("ana@example.org", "abcdef");
        Wait();
        EXPECT_EQ(Said(), Concat("Não deu para entrar. Tente de novo!\n", c.said));
        // Outlasts the bubble, or Said() could find the previous case's text.
        stage.Run(5.1f);
    }
    // The language is static and would carry over into later tests.
    QelTranslator::language = "en";
}

// The content server's settings come after the app's first start.
TEST_F(SignIn, TakesTheKeyThatIsSetNow) {
    ConfigurationHandler::instance->configs["identityApiKey"] = "newer";
    // Drops the questions recorded so far, so that the first one taken below is the login.
    server.TakeQuestions();
    QelLoginManager::TryLogin("ana@example.org", "abcdef");
    Wait();
    EXPECT_EQ(server.TakeQuestions().at(0).Parameter("key"), "newer");
}

TEST_F(SignIn, ARegistrationNeedsItsPasswordTwice) {
    // The first pair breaks both rules and must be reported as too short (3 letters); the second
    // has the 4 letters but differs; the third passes.
    const struct { const char *password, *again, *said; } cases[] = {
        {"abc", "abd", "Password is too short!"}, {"abcd", "abce", "Passwords don't match!"}, {"abcdef", "abcdef", ""}};
    for (const auto& c : cases) {
        View().UserRequestedRegister();
        View().emailInputRegisterUser->SetText("di@example.org");
        View().passwordInputRegisterUser->SetText(c.password);
        View().passwordConfirmInputRegisterUser->SetText(c.again);
        View().UserSubmitedRegister();
        // Read before any answer can arrive, so the accepted pair has no message yet.
        EXPECT_EQ(Said(), c.said);
        // The popup stays open exactly when a complaint was shown.
        EXPECT_EQ(View().registerUserPopup->IsActive(), *c.said != 0);
        Wait();
        stage.Run(5.1f);
    }
    EXPECT_TRUE(QelLoginManager::IsLoggedIn());
}
