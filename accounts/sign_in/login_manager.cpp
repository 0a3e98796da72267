/*
 * Holds the account's login for the whole app and talks to the identity service. The static
 * functions build a request, Start picks its address, and the routine Ask sends it and passes the
 * reply to Succeeded or Failed. A good login goes through HoldLogin, which seals it into a file
 * and notes when its token began. At the next start Initialize reads that file again. Listeners
 * are told before and after each request and on logout, and they read the shared static state.
 */
#include "accounts/sign_in/login_manager.h"

#include "accounts/sealed_file.h"
#include "accounts/sign_in/login_view.h"
#include "accounts/sign_in/message_bubbles.h"
#include "engine/content/json.h"
#include "engine/core/world.h"
#include "engine/platform/files.h"
#include "engine/web/request.h"
#include "foundation/core/configuration.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(QelLoginManager, METHOD(Logout), METHOD(RemoveLoginFile), METHOD(UserRequestedLogin));

// All three are in seconds. The spare time makes a token count as stale shortly before it really
// ends.
static constexpr float kTokenLife = 3600, kSpareLife = 2, kMessageTime = 5;

Ref<QelLoginManager> QelLoginManager::instance;
Ref<LoginGUIHandler> QelLoginManager::guiHandler;
std::string QelLoginManager::loginURL, QelLoginManager::registerURL, QelLoginManager::recoverPassURL, QelLoginManager::refreshTokenURL;
std::string QelLoginManager::loginTokenFileFolder = "/Login/", QelLoginManager::loginTokenFileName = "IdentityLoginToken.txt";
bool QelLoginManager::tryingLogin = false, QelLoginManager::autoRefreshToken = false;
float QelLoginManager::lastTokenStartLife = -1;
// Authors' menus show the account; elsewhere its forms open on demand only.
static constexpr const char *kQuietView = "LoginUI/LoginMinimalisticUI", *kView = "LoginUI/LoginMainUI";
std::map<std::string, std::string> QelLoginManager::loginUIOverridesBySceneName{{"ExperienceCreatorMenu", kView}, {"ModelCreatorMenu", kView}};
std::optional<QelLoginManager::GoogleLoginEmailPassResponse> QelLoginManager::currentLoginResp;
Event<> QelLoginManager::loginStatusEvent;

// The folder's name brings its own slashes at both ends.
std::string QelLoginManager::TokenPath() { return PersistentFolder() + loginTokenFileFolder + loginTokenFileName; }

bool QelLoginManager::IsTokenFresh() {
    // A token that began at second 100 is fresh until second 3698. A start of -1 means that no
    // token was received in this run, or that the last renewal failed.
    return lastTokenStartLife >= 0 && lastTokenStartLife + kTokenLife - RealTime() > kSpareLife;
}

// ---- the start ----

void QelLoginManager::OnCreate() {
    // A second manager goes before it can reset the state that it shares with the first.
    if (instance) return object->Destroy();
    instance = this;
    object->KeepAcrossScenes();
    Initialize();
}

// The state is static and may outlast an earlier manager, so it is cleared before the saved login
// is read. A restored login has no known token age and doesn't count as fresh until it is renewed.
void QelLoginManager::Initialize() {
    tryingLogin = false;
    lastTokenStartLife = -1;
    currentLoginResp.reset();
    if (const auto saved = ReadSealed(TokenPath())) {
        const Json login = Json::Parse(*saved);
        // Without a refresh token the saved login can't be renewed, so it isn't taken over at all.
        if (login["refreshToken"].Text().empty()) {
            LogWarning("QelLoginManager: the saved login can't be read; somebody has to sign in again.");
        } else {
            currentLoginResp = {login["email"].Text(), login["localId"].Text(), login["idToken"].Text(), login["refreshToken"].Text()};
            CallAllListeners();
            if (autoRefreshToken) TryToRefreshToken();
        }
    }
    OnSceneLoaded().Add(this, [](const std::string& scene) { NewSceneLoaded(scene); });
}

void QelLoginManager::NewSceneLoaded(const std::string& scene) {
    const auto own = loginUIOverridesBySceneName.find(scene);
    const std::string name = own == loginUIOverridesBySceneName.end() ? kQuietView : own->second;
    SceneObject* root = QelMCManager::ContentObject();
    SceneObject* prefab = root ? QelResourceManager::GetResource(name) : nullptr;
    // Cleared before the early return, so that a scene without a view doesn't keep the handler of
    // the last one.
    guiHandler = nullptr;
    if (!prefab) return;
    SceneObject* view = prefab->Copy(root);
    view->SetName("LoginUI");
    guiHandler = view->Get<LoginGUIHandler>();
}

// ---- asking the service ----

// One blank after each comma, as the service's own examples have it.
static std::string Credentials(const std::string& email, const std::string& password) {
    // The flag asks the service for the tokens that Succeeded looks for.
    return Json::Object({{"email", email}, {"password", password}, {"returnSecureToken", true}}).Write(Json::Style::BlankAfterComma);
}

static std::string AddressOf(const char* base, const char* path) {
    const std::string key = ConfigurationHandler::GetPropertyRawValue("identityApiKey");
    return Concat(ConfigurationHandler::GetPropertyRawValue(base), path, "?key=", key);
}

// The content server's settings, with the key, may have come since the app's start.
void QelLoginManager::ReadAddresses() {
    loginURL = AddressOf("identityBaseURL", "v1/accounts:signInWithPassword");
    registerURL = AddressOf("identityBaseURL", "v1/accounts:signUp");
    recoverPassURL = AddressOf("identityBaseURL", "v1/accounts:sendOobCode");
    refreshTokenURL = AddressOf("identityTokenBaseURL", "v1/token");
}

// Reads the addresses for each request anew. Without a manager there is nothing to run the routine
// on, and the request is dropped.
void QelLoginManager::Start(Request request, std::string body) {
    ReadAddresses();
    // The order has to match the values of Request, which serve as the index; the same holds for
    // the words in Failed.
    const std::string* const addresses[] = {&loginURL, &registerURL, &recoverPassURL, &refreshTokenURL};
    // The routine gets its own copy of the address, as the next request writes the static strings
    // again.
    if (instance) instance->StartRoutine(instance->Ask(request, *addresses[int(request)], std::move(body)));
}

void QelLoginManager::TryLogin(const std::string& email, const std::string& password) {
    Start(Request::Login, Credentials(email, password));
}

void QelLoginManager::TryToRegister(const std::string& email, const std::string& password) {
    Start(Request::Register, Credentials(email, password));
}

void QelLoginManager::TryToRecoverPassword(const std::string& email) {
    Start(Request::Recover,
          Json::Object({{"requestType", "PASSWORD_RESET"}, {"email", email}}).Write(Json::Style::BlankAfterComma));
}

void QelLoginManager::TryToRefreshToken() {
    // A renewal needs a login to renew, and it gives way to a request that is already running.
    if (!currentLoginResp || tryingLogin) return;
    Start(Request::Refresh, "grant_type=refresh_token&refresh_token=" + currentLoginResp->refreshToken);
}

Routine QelLoginManager::Ask(Request request, std::string address, std::string body) {
    // Set before the listeners are called, so that they already see a request under way; below it
    // is cleared before they are called again.
    tryingLogin = true;
    CallAllListeners();
    const WebRequest call(WebCall::Post(address, body, request == Request::Refresh ? WebCall::kForm : WebCall::kJson));
    co_await call;
    if (call.Succeeded()) {
        Succeeded(request, call.Text());
    } else {
        LogWarning("QelLoginManager: ", call.Error());
        Failed(request, call.Status());
    }
    tryingLogin = false;
    CallAllListeners();
}

static std::string Words(const char* term) { return QelTranslator::GetTerm("account", term); }

void QelLoginManager::Succeeded(Request request, const std::string& reply) {
    // The recovery answer brings no login, so it is done before any token is looked for.
    if (request == Request::Recover) {
        return QelMessageManager::ShowAlert(Words("recoverySent"), kMessageTime);
    }
    const Json answer = Json::Parse(reply);
    const bool isRefresh = request == Request::Refresh;
    // A renewal's answer spells its keys with underscores, the others don't. A reply without a
    // token counts as a failure even though the request itself succeeded.
    if (answer[isRefresh ? "id_token" : "idToken"].Text().empty()) {
        LogWarning("QelLoginManager: the answer can't be read");
        return Failed(request, 500);  // the service is to blame
    }
    if (isRefresh) {
        // A renewal starts only with a login in place, and Logout stops the routine, so there is
        // one here. Email and id stay as they were, because just the two tokens are replaced.
        currentLoginResp->idToken = answer["id_token"].Text();
        currentLoginResp->refreshToken = answer["refresh_token"].Text();
        return HoldLogin();
    }
    currentLoginResp = {answer["email"].Text(), answer["localId"].Text(), answer["idToken"].Text(), answer["refreshToken"].Text()};
    if (request == Request::Login) LogInfo("Login successful");  // who it is stays out of the log
    if (request == Request::Register) {
        QelMessageManager::ShowAlert(Concat(Words("registered"), "\n[", currentLoginResp->email, "]"), kMessageTime);
    }
    HoldLogin();
}

// Expects a login in currentLoginResp. It is reached after a login, a registration or a renewal.
void QelLoginManager::HoldLogin() {
    const auto& login = *currentLoginResp;
    std::string error;
    const Json saved = Json::Object(
        {{"email", login.email}, {"localId", login.localId}, {"idToken", login.idToken}, {"refreshToken", login.refreshToken}});
    // A failed write costs only the next start: the login stays valid in memory.
    if (!WriteSealed(TokenPath(), saved.Write(), "", &error)) LogWarning("QelLoginManager: the login isn't kept: ", error);
    lastTokenStartLife = RealTime();
    // Each renewal comes through here again and plans the next one; a failed renewal ends the
    // chain.
    if (autoRefreshToken) instance->StartRoutine(instance->KeepRefreshed());
}

// What the learner can do about it; the server's own words are in the log.
void QelLoginManager::Failed(Request request, int status) {
    static constexpr struct { const char *what, *advice; } kWords[] = {{"loginFailed", "checkLogin"},
                                                                       {"registrationFailed", "checkRegistration"},
                                                                       {"recoveryFailed", "checkEmail"},
                                                                       {"renewalFailed", "signInAgain"}};
    const auto& words = kWords[int(request)];
    // Status 0 means that no answer came, 503 blames the service, and 400 gives the advice that
    // belongs to the request.
    const char* advice = status == 0 ? "noConnection" : status >= 500 ? "serviceRests" : words.advice;
    QelMessageManager::ShowAlertError(Concat(Words(words.what), "\n[", Words(advice), "]"), kMessageTime);
    // The token no longer counts as fresh, but the login itself stays, so that a later renewal can
    // still be tried.
    if (request == Request::Refresh) lastTokenStartLife = -1;
}

Routine QelLoginManager::KeepRefreshed() {
    // Right after a login this waits 3598 seconds. By then IsTokenFresh has turned false, which is
    // why the listeners are called before the renewal starts.
    co_await Seconds(lastTokenStartLife + kTokenLife - RealTime() - kSpareLife);
    CallAllListeners();
    LogInfo("Triggering a login token refresh.");
    TryToRefreshToken();
}

// ---- who is there ----

void QelLoginManager::UserRequestedLogin() {
    // There is no handler where the scene has no content root or its view couldn't be loaded.
    if (!guiHandler) return LogError("User requested login but we do not have an interface to deal with request.");
    if (IsLoggedIn()) return LogError("A logged in user should not request to login. Ignoring request.");
    guiHandler->UserRequestedLogin();
}

void QelLoginManager::Logout() {
    currentLoginResp.reset();
    // Stopping the routines below keeps Ask from clearing this flag itself, and a flag left
    // standing would block later renewals.
    tryingLogin = false;
    lastTokenStartLife = -1;
    if (instance) instance->StopRoutines();  // an answer that is still to come has no effect
    DeleteFile(TokenPath());
    // Comes last, so that the listeners find the login, its token time and the file already gone.
    CallAllListeners();
}

// Removes just the file. The login in memory goes on, and the next HoldLogin writes the file
// again.
void QelLoginManager::RemoveLoginFile() {
    DeleteFile(TokenPath());
    LogInfo("Deleted current login stuff.");
}
