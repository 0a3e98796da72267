/*
 * Ties the buttons of the first sign-in screen to the account login and to Google, and hands a
 * success to QelIOSLoginHandler as its answer. The account way is followed through the login
 * manager's status changes, the Google way through one callback with a user or null. During an
 * attempt the sign-in buttons are disabled, and a failure shows the message together with the way
 * to cancel.
 */
#include "editions/first_run/account_choice.h"

#include "accounts/sign_in/login_manager.h"
#include "accounts/sign_in/login_view.h"
#include "editions/first_run/sign_in_step.h"
#include "foundation/core/configuration.h"
#include "foundation/screens/template_parts.h"

REGISTER_COMPONENT(FirstRunAccountChoice, FIELD(loginBtn), FIELD(registerBtn), FIELD(googleBtn), FIELD(cancelBtn), FIELD(waiting),
                   FIELD(waitingForBrowser), FIELD(failed), FIELD(testBtn));

void FirstRunAccountChoice::OnStart() {
    google = object->GetOrAdd<GoogleSSO>();
    google->onAnswer.Add(this, &FirstRunAccountChoice::GoogleAnswered);
    if (loginBtn) loginBtn->onClick.Add(this, [] { QelLoginManager::UserRequestedLogin(); });
    if (registerBtn) {
        registerBtn->onClick.Add(this, [] {
            if (QelLoginManager::guiHandler) QelLoginManager::guiHandler->UserRequestedRegister();
        });
    }
    if (googleBtn) {
        googleBtn->object->SetActive(GoogleSSO::IsOffered());
        googleBtn->onClick.Add(this, &FirstRunAccountChoice::AskGoogle);
    }
    Show(testBtn, ConfigurationHandler::IsPreviewApp());
    QelLoginManager::RegisterListenerForLoginStatusChange({this, &FirstRunAccountChoice::AccountChanged});
    AccountChanged();  // somebody may be signed in from before
}

void FirstRunAccountChoice::AccountChanged() {
    if (!object->IsActive()) return;  // the learner has gone on meanwhile
    const bool isTrying = QelLoginManager::tryingLogin;
    // The status can change while an attempt is still running, so being logged in counts once the
    // attempt is over.
    if (QelLoginManager::IsLoggedIn() && !isTrying) {
        // The token stays in the account's own file.
        if (QelIOSLoginHandler::instance) {
            QelIOSLoginHandler::instance->Answer({.userID = QelLoginManager::GetLoggedUserID(),
                                                  .userEmail = QelLoginManager::GetLoggedUserEmail(),
                                                  .userCredentialState = "Account"});
        }
        return;
    }
    SetBusy(isTrying);
    Show(waiting, isTrying);
    // A failure is the step from trying to not trying without a login. The first call at the start
    // sees false and false and stays silent; true followed by false shows the message.
    if (std::exchange(wasTrying, isTrying) && !isTrying) Failed();
}

void FirstRunAccountChoice::SetBusy(bool busy) {
    for (const auto* button : {&loginBtn, &registerBtn, &googleBtn}) {
        if (*button) (*button)->SetInteractable(!busy);
    }
    // An old failure message goes when a new attempt begins, and stays when the buttons are
    // released, so that it can be read.
    if (busy) Show(failed, false);
}

void FirstRunAccountChoice::Failed() {
    Show(failed, true);
    Show(cancelBtn, true);
}

// ---- Google ----

void FirstRunAccountChoice::AskGoogle() {
    // The waiting state is set before Google is asked, so that an answer given within the call
    // isn't covered by it afterwards.
    SetBusy(true);
    Show(waitingForBrowser, true);
    google->LogIntoGoogle();
}

void FirstRunAccountChoice::GoogleAnswered(const GoogleSSO::User* user) {
    // The buttons are released before the answer is looked at, so after a failure the learner can
    // try again.
    SetBusy(false);
    Show(waitingForBrowser, false);
    if (!user) return Failed();
    if (QelIOSLoginHandler::instance) {
        QelIOSLoginHandler::instance->Answer({.userName = user->name, .userEmail = user->email, .userCredentialState = "Google"});
    }
}
