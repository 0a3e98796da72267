/*
 * Wires the buttons of the sign-in, registration and password forms to requests of
 * QelLoginManager, and mirrors that class's state in the view. A click goes out through one of its
 * static calls; the outcome comes back through the status listener, which runs
 * RefreshLoginGUIStatus. No account data is kept here except the last seen signed-in state, which
 * decides when typed passwords are wiped.
 */
#include "accounts/sign_in/login_view.h"

#include "accounts/sign_in/login_manager.h"
#include "accounts/sign_in/message_bubbles.h"
#include "engine/ui/utf8.h"
#include "foundation/screens/template_parts.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(LoginGUIHandler, FIELD(requestLoginBtn), FIELD(loadingGraphic), FIELD(loggedInFeedback), FIELD(loggedInEmailTxts),
                   FIELD(refreshTokenBtns), FIELD(refreshingTokenIcons), FIELD(freshTokenIcons), FIELD(logoutBtn),
                   FIELD(loginPopupEmailPass), FIELD(loginEmailInput), FIELD(loginPasswordInput), FIELD(loginPopupCancelBtn),
                   FIELD(loginPopupSubmitBtn), FIELD(loginRegisterNewUserBtn), FIELD(loginForgotPasswordBtn), FIELD(registerUserPopup),
                   FIELD(emailInputRegisterUser), FIELD(passwordInputRegisterUser), FIELD(passwordConfirmInputRegisterUser),
                   FIELD(registerPopupCancelBtn), FIELD(registerPopupSubmitBtn), FIELD(forgotPasswordPopup), FIELD(emailInputForgotPassword),
                   FIELD(forgotPasswordCancelBtn), FIELD(forgotPasswordSubmitBtn), METHOD(UserRequestedLogin), METHOD(RefreshLoginGUIStatus),
                   METHOD(UserSubmittedLogin), METHOD(UserRequestedRegister), METHOD(UserSubmitedRegister),
                   METHOD(UserRequestedForgotPassword), METHOD(UserSubmitedForgotPassword));

// Compared with CountCharacters, not with the byte size, and only when registering: "abc" is
// refused, "abcd" passes.
static constexpr size_t kFewestLetters = 4;
static constexpr float kMessageTime = 5;

// A field that the scene leaves out reads as empty text, so the forms needn't check each one.
static std::string TextOf(const Ref<InputField>& field) { return field ? field->Text() : ""; }

void LoginGUIHandler::OnStart() {
    const auto wire = [this](const Ref<Button>& button, void (LoginGUIHandler::*action)()) {
        if (button) button->onClick.Add(this, action);
    };
    // Takes a pointer to the member, so the popup is looked up at the click, not at the wiring.
    // Cancelling also wipes the passwords, while the e-mail stays.
    const auto hides = [this](const Ref<Button>& button, Ref<SceneObject> LoginGUIHandler::*popup) {
        if (!button) return;
        button->onClick.Add(this, [this, popup] {
            Show(this->*popup, false);
            ClearPasswords();
        });
    };
    // This one is a plain scene object and gets a Button if it has none; the refresh objects below
    // are wired only if they already carry one.
    if (requestLoginBtn) wire(requestLoginBtn->GetOrAdd<Button>(), &LoginGUIHandler::UserRequestedLogin);
    if (logoutBtn) logoutBtn->onClick.Add(this, [] { QelLoginManager::Logout(); });
    for (const auto& refresh : refreshTokenBtns) {
        if (auto* button = refresh ? refresh->Get<Button>() : nullptr) button->onClick.Add(this, [] { QelLoginManager::TryToRefreshToken(); });
    }
    hides(loginPopupCancelBtn, &LoginGUIHandler::loginPopupEmailPass);
    wire(loginPopupSubmitBtn, &LoginGUIHandler::UserSubmittedLogin);
    wire(loginRegisterNewUserBtn, &LoginGUIHandler::UserRequestedRegister);
    hides(registerPopupCancelBtn, &LoginGUIHandler::registerUserPopup);
    wire(registerPopupSubmitBtn, &LoginGUIHandler::UserSubmitedRegister);
    wire(loginForgotPasswordBtn, &LoginGUIHandler::UserRequestedForgotPassword);
    hides(forgotPasswordCancelBtn, &LoginGUIHandler::forgotPasswordPopup);
    wire(forgotPasswordSubmitBtn, &LoginGUIHandler::UserSubmitedForgotPassword);

    // Set before the first refresh, which then sees no change and wipes nothing. The refresh is
    // called by hand because the listener tells only of later changes.
    wasLoggedIn = QelLoginManager::IsLoggedIn();
    RefreshLoginGUIStatus();
    QelLoginManager::RegisterListenerForLoginStatusChange({this, &LoginGUIHandler::RefreshLoginGUIStatus});
    StartRoutine(StayOnTop());
}

// Above what the scene makes in its first frames.
Routine LoginGUIHandler::StayOnTop() {
    co_await Frames(3);
    object->MoveToLast();
}

// Signed out, either the login button or the loading graphic shows, depending on whether a request
// is running. Signed in, both are hidden and the token icons take over.
void LoginGUIHandler::RefreshLoginGUIStatus() {
    const bool isBusy = QelLoginManager::tryingLogin, isLoggedIn = QelLoginManager::IsLoggedIn();
    // The exchange stores the new state and hands back the old one, so passwords go both at
    // sign-in and at sign-out. A failed login leaves false as false and keeps them.
    if (std::exchange(wasLoggedIn, isLoggedIn) != isLoggedIn) ClearPasswords();
    Show(requestLoginBtn, !isLoggedIn && !isBusy);
    Show(loadingGraphic, !isLoggedIn && isBusy);
    Show(loggedInFeedback, isLoggedIn);
    // When signed out, the e-mail texts and token icons are left as they last were.
    if (!isLoggedIn) return;
    for (const auto& words : loggedInEmailTxts) {
        if (words) words->SetText(QelLoginManager::GetLoggedUserEmail());
    }
    // Exactly one of the three groups shows: fresh wins even while a request runs; otherwise it is
    // the refresh button when idle and the spinning icons when busy.
    const bool isFresh = QelLoginManager::IsTokenFresh();
    Show(freshTokenIcons, isFresh);
    Show(refreshTokenBtns, !isFresh && !isBusy);
    Show(refreshingTokenIcons, !isFresh && isBusy);
}

// The next person at this device must not find them. After a failed try they stay.
void LoginGUIHandler::ClearPasswords() {
    for (InputField* field : {loginPasswordInput.Get(), passwordInputRegisterUser.Get(), passwordConfirmInputRegisterUser.Get()}) {
        if (field) field->Clear();
    }
}

// ---- the forms ----

void LoginGUIHandler::UserRequestedLogin() {
    object->MoveToLast();
    Show(loginPopupEmailPass, true);
}

// The password stays in its hidden field until the answer: a change to signed in wipes it through
// the listener, a failure leaves it for the next try.
void LoginGUIHandler::UserSubmittedLogin() {
    Show(loginPopupEmailPass, false);
    QelLoginManager::TryLogin(TextOf(loginEmailInput), TextOf(loginPasswordInput));
}

void LoginGUIHandler::UserRequestedRegister() {
    object->MoveToLast();  // others ask for it, too
    Show(loginPopupEmailPass, false);
    Show(registerUserPopup, true);
}

void LoginGUIHandler::UserSubmitedRegister() {
    const std::string password = TextOf(passwordInputRegisterUser);
    // Length is checked before equality, so "abc" and "abd" are reported as too short, not as
    // different. Either refusal leaves the popup open with its text, and no request is sent.
    if (CountCharacters(password) < kFewestLetters) return QelMessageManager::ShowAlert(QelTranslator::GetTerm("account", "passwordTooShort"), kMessageTime);
    if (password != TextOf(passwordConfirmInputRegisterUser)) {
        return QelMessageManager::ShowAlert(QelTranslator::GetTerm("account", "passwordsDiffer"), kMessageTime);
    }
    QelLoginManager::TryToRegister(TextOf(emailInputRegisterUser), password);
    Show(registerUserPopup, false);
}

void LoginGUIHandler::UserRequestedForgotPassword() {
    Show(loginPopupEmailPass, false);
    Show(forgotPasswordPopup, true);
}

void LoginGUIHandler::UserSubmitedForgotPassword() {
    Show(forgotPasswordPopup, false);
    QelLoginManager::TryToRecoverPassword(TextOf(emailInputForgotPassword));
}
