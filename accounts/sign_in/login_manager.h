#pragma once
#include <map>
#include <string>

#include "engine/core/component.h"

class LoginGUIHandler;

// The learner's account by e-mail and password, at an identity service. Who is signed in stays so over restarts; the
// token that other servers ask for has to be refreshed every hour.
class QelLoginManager : public Component {
public:
    struct GoogleLoginEmailPassResponse {
        std::string email, localId, idToken, refreshToken;
    };

    static Ref<QelLoginManager> instance;
    static Ref<LoginGUIHandler> guiHandler;  // of the current scene
    static std::string loginURL, registerURL, recoverPassURL, refreshTokenURL;
    static std::string loginTokenFileFolder, loginTokenFileName;
    static bool tryingLogin;          // a request is on its way
    static float lastTokenStartLife;  // real time; -1: none that is known to be fresh
    static bool autoRefreshToken;
    static std::map<std::string, std::string> loginUIOverridesBySceneName;

    static bool IsLoggedIn() { return currentLoginResp.has_value(); }
    static bool IsTokenFresh();
    static std::string GetLoggedUserEmail() { return currentLoginResp ? currentLoginResp->email : ""; }
    static std::string GetLoggedUserID() { return currentLoginResp ? currentLoginResp->localId : ""; }
    static std::string GetLoginToken() { return currentLoginResp ? currentLoginResp->idToken : ""; }

    // Their outcome comes by the listeners and a short message.
    static void TryLogin(const std::string& email, const std::string& password);
    static void TryToRegister(const std::string& email, const std::string& password);
    static void TryToRecoverPassword(const std::string& email);
    static void TryToRefreshToken();
    static void UserRequestedLogin();
    static void Logout();

    static void RegisterListenerForLoginStatusChange(Callback<> listener) { loginStatusEvent.Add(std::move(listener)); }
    static void RemoveListenerForLoginStatusChange(const Callback<>& listener) { loginStatusEvent.Remove(listener); }
    static void CallAllListeners() { loginStatusEvent(); }

    void RemoveLoginFile();
    void OnCreate() override;

private:
    enum class Request { Login, Register, Recover, Refresh };

    static std::string TokenPath();
    static void ReadAddresses();
    static void Start(Request request, std::string body);
    static void Succeeded(Request request, const std::string& reply);
    static void Failed(Request request, int status);  // 0: no answer
    static void HoldLogin();
    static void NewSceneLoaded(const std::string& scene);
    void Initialize();
    Routine Ask(Request request, std::string address, std::string body);
    Routine KeepRefreshed();

    static std::optional<GoogleLoginEmailPassResponse> currentLoginResp;
    static Event<> loginStatusEvent;
};
