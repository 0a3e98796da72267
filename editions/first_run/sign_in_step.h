#pragma once
#include <optional>
#include <string>

#include "engine/core/component.h"
#include "engine/ui/button.h"

// How the first start's question for an account was answered.
struct IOSLoginData {
    std::string userID, userName, userEmail, userToken, userCredentialState, errorCode;
};

// What the first start asks the learner: whether the app may notify and track, and, where the settings want it, to sign in.
// The answer is kept, so that the question comes once.
class QelIOSLoginHandler : public Component {
public:
    static Ref<QelIOSLoginHandler> instance;
    static constexpr const char* iosLoginFileName = "iosLogin.txt";

    Ref<SceneObject> signInWithAppleVerticalPanelPrefab, signInWithAppleHorizontalPanelPrefab;  // for upright and wide screens
    Ref<SceneObject> currLoginPanel;
    Ref<Button> currLoginBtn;
    std::optional<IOSLoginData> currUser;

    std::optional<IOSLoginData> GetIOSLoginData();  // none before the question was answered
    void ShowLoginPanel(bool isLoginOptional);
    void SignInWithAppleBtnClick();  // for trials: somebody made up is signed in
    void LoginCanceledByUser();
    void Answer(const IOSLoginData& data);  // keeps it and goes on
    void SaveUserIOSLogin(const IOSLoginData& data);
    void LoginFinalized(bool success);
    static void DeleteIOSLoginFile();
    void DeleteIOSLogin();               // these two for developers
    void GetAppleSignInInfoBtnClick();

    // ---- permissions ----
    bool waitForNotificationAnswer = false;
    Routine WaitForSceneAndAskATT(std::string sceneName, bool requestNotification, bool requestATT);
    void WaitForSceneThenAskATT(const std::string& sceneName, bool requestNotification, bool requestATT);
    void RequestNotificationAndATT(bool requestNotification, bool requestATT);

    void OnCreate() override;

private:
    Routine WaitAndRequestATT();
    void AllowLogin();
};

// On the panel: hands its buttons on to the one above.
class IOSLoginPanelHandler : public Component {
public:
    void SignInWithAppleBtnClick();
    void LoginCanceledByUser();
};
