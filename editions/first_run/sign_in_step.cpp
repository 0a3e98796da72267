/*
 * Puts up the sign-in panel, keeps the learner's answer in a sealed file and lets the onboarding
 * go on. The buttons on the panel reach the handler through a small component that looks up the
 * shared instance. A sign-in and a refusal both end in Answer, which sets the answer in memory,
 * writes the file and then closes the panel. One table of prefixes and members serves reading and
 * writing, so the two can't drift apart.
 */
#include "editions/first_run/sign_in_step.h"

#include <array>

#include "accounts/sealed_file.h"
#include "editions/first_run/onboarding.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"

REGISTER_COMPONENT(QelIOSLoginHandler, FIELD(signInWithAppleVerticalPanelPrefab), FIELD(signInWithAppleHorizontalPanelPrefab),
                   METHOD(DeleteIOSLogin), METHOD(GetAppleSignInInfoBtnClick));
REGISTER_COMPONENT(IOSLoginPanelHandler, METHOD(SignInWithAppleBtnClick), METHOD(LoginCanceledByUser));

Ref<QelIOSLoginHandler> QelIOSLoginHandler::instance;

void QelIOSLoginHandler::OnCreate() {
    // The first handler keeps the place; a later one doesn't replace it.
    if (!instance) instance = this;
}

// ---- the answer in its file ----

struct Line {
    // What a line of the file starts with, and the member that takes the rest of it.
    std::string_view begin;
    std::string IOSLoginData::*value;
};
// The order here is the order in the file. With a changed prefix, that field of a file already on
// a device would no longer be read.
static constexpr std::array<Line, 6> kLines{{{"userID:", &IOSLoginData::userID},
                                             {"userName:", &IOSLoginData::userName},
                                             {"userEmail:", &IOSLoginData::userEmail},
                                             {"userToken:", &IOSLoginData::userToken},
                                             {"userCredState:", &IOSLoginData::userCredentialState},
                                             {"errorCode:", &IOSLoginData::errorCode}}};

static std::string AnswerPath() { return Concat(PersistentFolder(), "/", QelIOSLoginHandler::iosLoginFileName); }

std::optional<IOSLoginData> QelIOSLoginHandler::GetIOSLoginData() {
    const auto text = ReadSealed(AnswerPath());
    if (!text) return {};
    // Starts from empty fields, so a line that the file lacks leaves an empty value and not the
    // one of an earlier answer.
    currUser.emplace();
    const std::string plain = ReplaceAll(*text, "\r", "");
    for (const std::string_view line : Split(plain, '\n')) {
        for (const auto& [begin, value] : kLines) {
            // Only the prefix is cut off, so a value may hold colons itself: "userID:a:b" gives
            // "a:b". A line with no known prefix is passed over, and of two with the same prefix
            // the later one counts.
            if (line.starts_with(begin)) (*currUser).*value = line.substr(begin.size());
        }
    }
    return currUser;
}

void QelIOSLoginHandler::SaveUserIOSLogin(const IOSLoginData& data) {
    std::string text;
    // The line break goes before each line but the first, so the text doesn't end in one.
    for (const auto& [begin, value] : kLines) text += Concat(text.empty() ? "" : "\n", begin, data.*value);
    WriteSealed(AnswerPath(), text);
}

void QelIOSLoginHandler::DeleteIOSLoginFile() { DeleteFile(AnswerPath()); }

// ---- the panel ----

void QelIOSLoginHandler::ShowLoginPanel(bool isLoginOptional) {
    const Int2 screen = Input().screenSize;
    // A square screen counts as upright, since only a greater width picks the wide panel.
    SceneObject* prefab = screen.x > screen.y ? signInWithAppleHorizontalPanelPrefab : signInWithAppleVerticalPanelPrefab;
    SceneObject* parent = QelOnboardingManager::instance ? QelOnboardingManager::instance->GetLoginParent() : nullptr;
    if (!prefab || !parent) {
        LogWarning("QelIOSLoginHandler: there is no panel for signing in, or no place for it");
        // Nobody could answer without a panel, so the flow is released here; no answer is written
        // on this way.
        return LoginFinalized(false);
    }
    currLoginPanel = prefab->Copy(parent);
    // The search includes inactive objects because the copy is switched on only at the end, when
    // its buttons are set up.
    for (const auto* rect : currLoginPanel->GetAllBelowWithInactive<RectTransform>()) {
        if (rect->object->Name() == "CancelLoginBtn") rect->object->SetActive(isLoginOptional);
        if (rect->object->Name() == "LoginBtn") currLoginBtn = rect->Get<Button>();
    }
    if (currLoginBtn) currLoginBtn->SetInteractable(false);  // until the permissions are settled
    currLoginPanel->SetActive(true);
}

void QelIOSLoginHandler::SignInWithAppleBtnClick() {
    if (RunningPlatform() == Platform::IPhonePlayer) return;
    LogInfo("Simulating successfull login with Apple in test platform.");
    Answer({"TestID", "Test Learner", "test.learner@example.org", "testertest", "SuccessfulTest", "NoErrorOnTest"});
}

// The other fields stay empty; the error code alone marks a refusal, and Answer compares with this
// same text.
void QelIOSLoginHandler::LoginCanceledByUser() { Answer({.errorCode = "UserSkippedLogin"}); }

void QelIOSLoginHandler::Answer(const IOSLoginData& data) {
    currUser = data;
    // Written before the flow moves on, so that what follows can already read the answer from the
    // file.
    SaveUserIOSLogin(data);
    LoginFinalized(data.errorCode != "UserSkippedLogin");
}

void QelIOSLoginHandler::LoginFinalized(bool /*success*/) {
    if (QelOnboardingManager::instance) QelOnboardingManager::instance->IOSLoginFinalized(false);
    if (currLoginPanel) currLoginPanel->SetActive(false);
}

void IOSLoginPanelHandler::SignInWithAppleBtnClick() {
    if (QelIOSLoginHandler::instance) QelIOSLoginHandler::instance->SignInWithAppleBtnClick();
}
void IOSLoginPanelHandler::LoginCanceledByUser() {
    if (QelIOSLoginHandler::instance) QelIOSLoginHandler::instance->LoginCanceledByUser();
}

// ---- for developers ----

void QelIOSLoginHandler::DeleteIOSLogin() {
    LogInfo("Deleting ios login file");
    // Only the file goes; currUser stays as it is in memory.
    DeleteIOSLoginFile();
}

void QelIOSLoginHandler::GetAppleSignInInfoBtnClick() {
    // currUser is filled by an answer or by a file that was read in this run, so it can be empty
    // here although a file exists.
    if (!currUser) return LogInfo("No credentials available at this time.");
    if (RunningPlatform() != Platform::IPhonePlayer) LogInfo("Test login user: ", currUser->userID);
}
