/*
 * Plays the first start from the question for an account to the home, against a test server. The
 * fixture writes a configuration that turns on the slides and the sign-in panel, and its helpers
 * fill in forms, read the kept answer and check that the home appears. The tests go through a
 * refusal, a wrong password, a new account, a sign-in at Google and a service that fails.
 */
#include "accounts/sealed_file.h"
#include "accounts/sign_in/login_manager.h"
#include "editions/first_run/onboarding.h"
#include "editions/road.h"
#include "engine/platform/device.h"

// The first start where the server offers accounts. Every way through it ends in the home.
struct FirstSignIn : Road {
    FirstSignIn() {
        WriteText(stage.Folder() + "/server/configuration.txt", R"(version:2
showOnboardingSteps:true
showIOSLoginPanel:true
identityApiKey:any
googleClientID:client
googleClientSecret:secret
googleRelayPassPhrase:a pass phrase
googleRelayURL:{server}/googlesso
googleTokenURL:{server}/oauth2/v3/token
googleUserInfoURL:{server}/oauth2/v2/userinfo
)");
        // Takes the place of the real opener, so the test decides what happens with an address;
        // the destructor takes it out again so that later tests don't inherit it.
        SetAddressOpener([](const std::string&) { return true; });
    }
    ~FirstSignIn() override { SetAddressOpener(nullptr); }

    void Fill(const std::string& form, const std::string& password) {
        TabTo(form + "/Panel/Email");
        stage.Type("ana@example.org");
        TabTo(form + "/Panel/Password");
        stage.Type(password);
    }
    // A file that is missing and one that is empty both read as "", which the tests take as not
    // answered yet.
    std::string Answer() const { return ReadSealed(stage.Folder() + "/iosLogin.txt").value_or(""); }
    void ReachesHome() {
        Click("Tour/Skip");
        EXPECT_TRUE(Sees("Shelf/Card")) << stage.Log();
        while (stage.Logged("")) {}
    }
};

TEST_F(FirstSignIn, CanBeLeftOutAndComesOnce) {
    StartApp();
    ASSERT_TRUE(Sees("Texts/LoginBtn"));
    // Nothing was answered before this, so the next start has to put the question again.
    ResetWorld();  // the app is closed in the middle
    StartApp();
    Click("CancelLoginBtn");
    // A refusal still writes all six lines, in the order of the handler's table, and only the last
    // one has a value.
    EXPECT_EQ(Answer(), "userID:\nuserName:\nuserEmail:\nuserToken:\nuserCredState:\nerrorCode:UserSkippedLogin");
    ReachesHome();
    ResetWorld();
    StartApp();
    // The third start goes right to the cards: neither the sign-in panel nor the tour has to be
    // clicked away.
    EXPECT_TRUE(Sees("Shelf/Card"));
    QelOnboardingManager::instance->ResetEverything();
    EXPECT_EQ(Answer(), "");
    while (stage.Logged("")) {}
}

TEST_F(FirstSignIn, TakesAnAccountAfterAWrongPassword) {
    StartApp();
    Click("Texts/LoginBtn");
    Fill("Login", "123");
    Click("Login/Panel/Actions/Submit");
    ASSERT_TRUE(Sees("Texts/Failed"));
    Click("Texts/LoginBtn");
    // Only the password is typed again, so the address from the first try must still stand in the
    // form; the check for it below would fail otherwise.
    TabTo("Login/Panel/Password");
    stage.Type("123456");
    Click("Login/Panel/Actions/Submit");
    // The answer reaches the file some time after the click, so the stage runs until there is one.
    EXPECT_TRUE(stage.RunUntil([&] { return !Answer().empty(); }));
    EXPECT_NE(Answer().find("userEmail:ana@example.org\n"), std::string::npos);
    // The login token must not be in the file. An empty token would fail here as well, because an
    // empty text is found at position 0.
    EXPECT_EQ(Answer().find(QelLoginManager::GetLoginToken()), std::string::npos);
    ReachesHome();
}

TEST_F(FirstSignIn, MakesAnAccountAfterAStepBack) {
    StartApp();
    Click("Texts/NewAccount");
    // Stepping back from the form must lead to the choice again, where the same button works a
    // second time.
    Click("Register/Panel/Actions/Cancel");
    Click("Texts/NewAccount");
    Fill("Register", "123456");
    TabTo("Register/Panel/Again");
    stage.Type("123456");
    Click("Register/Panel/Actions/Submit");
    ReachesHome();
}

TEST_F(FirstSignIn, TakesAnAccountAtGoogle) {
    StartApp();
    Click("Texts/Google");
    for (int i = 0; i < 40 && Answer().empty(); ++i) {
        stage.Run(1);
        // The counter starts at 0 in each round and lets go at its sixth call. The outer loop
        // gives up after 40 rounds, so a sign-in that hangs ends in a failed check and not in an
        // endless test.
        stage.RunUntil([n = 0]() mutable { return ++n > 5; });
    }
    EXPECT_NE(Answer().find("userName:Trial Learner\n"), std::string::npos) << stage.Log();
    ReachesHome();
}

// Also where the app wants an account: a service that doesn't answer must not keep anybody outside.
TEST_F(FirstSignIn, LetsEverybodyInWhenTheServiceFails) {
    // Has to be set before the app starts. It holds for the whole process, hence the unsetenv at
    // the end.
    setenv("VOSSARA_isIOSLoginOptional", "false", 1);
    StartApp();
    ASSERT_TRUE(Sees("Texts/LoginBtn"));
    EXPECT_FALSE(Find("CancelLoginBtn"));
    server->SetFault("/v1/accounts:signInWithPassword", {HttpFault::Kind::Wrong, 500, 1});
    Click("Texts/LoginBtn");
    Fill("Login", "123456");
    Click("Login/Panel/Actions/Submit");
    // This button was absent before the failure, as checked above; it must have appeared since, or
    // the learner would be stuck.
    Click("CancelLoginBtn");
    ReachesHome();
    unsetenv("VOSSARA_isIOSLoginOptional");
}
