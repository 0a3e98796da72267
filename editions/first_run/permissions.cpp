/*
 * Settles the permission questions of the first start and then unlocks the button of the sign-in
 * panel. A notification request goes to the manager, which replies through a callback; the sign-in
 * handler keeps a flag up until that reply is in. Where tracking is requested, a routine waits for
 * the flag to fall before it unlocks the button, otherwise the button is unlocked straight away.
 */
#include "editions/first_run/permissions.h"

#include "editions/first_run/sign_in_step.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(QelNotificationManager, METHOD(RequestAuth), METHOD(AllocateNotifications));

Ref<QelNotificationManager> QelNotificationManager::instance;

void QelNotificationManager::OnCreate() {
    if (!instance) instance = this;
}

void QelNotificationManager::RequestAuthorizationForNotification(Callback<> callback) {
    // Without a manager the callback runs inside this very call, so a caller must have its state
    // ready before it asks.
    if (!instance) return callback();
    instance->permissionAnsweredCallback = std::move(callback);
    instance->RequestAuth();
}

void QelNotificationManager::RequestAuth() { StartRoutine(Request()); }

Routine QelNotificationManager::Request() {
    co_await NextFrame();
    permissionAnsweredCallback();
}

void QelNotificationManager::AllocateNotifications() {
    for (int day = 1; day <= 4; ++day) {
        // The day serves as id, as distance and as the end of the term's name: 2 gives id 2, two
        // days ahead at 18:00, with NOTIFICATION_TITLE_2.
        ScheduleNotification(day, day, 18, 0, QelTranslator::GetTerm(Concat("NOTIFICATION_TITLE_", day)),
                             QelTranslator::GetTerm(Concat("NOTIFICATION_MESSAGE_", day)));
    }
}

void QelNotificationManager::ScheduleNotification(int, int, int, int, const std::string&, const std::string&) {}

// ---- the learner's answers ----

void QelIOSLoginHandler::WaitForSceneThenAskATT(const std::string& sceneName, bool requestNotification, bool requestATT) {
    StartRoutine(WaitForSceneAndAskATT(sceneName, requestNotification, requestATT));
}

// The name is taken by value because the routine runs on after the caller's string may be gone.
Routine QelIOSLoginHandler::WaitForSceneAndAskATT(std::string sceneName, bool requestNotification, bool requestATT) {
    // The pause comes before the first look, so even a scene that is already open waits four
    // seconds in all.
    do {
        co_await Seconds(2);
    } while (QelSceneManager::GetLoadedSceneName() != sceneName);
    co_await Seconds(2);
    RequestNotificationAndATT(requestNotification, requestATT);
}

void QelIOSLoginHandler::RequestNotificationAndATT(bool requestNotification, bool requestATT) {
    if (requestNotification) {
        // Raised before the request, since the answer may come within the call; raised after it,
        // the flag would stay up and WaitAndRequestATT would wait forever.
        waitForNotificationAnswer = true;
        QelNotificationManager::RequestAuthorizationForNotification({this, [this] { waitForNotificationAnswer = false; }});
    }
    if (requestATT) {
        StartRoutine(WaitAndRequestATT());
    } else {
        AllowLogin();
    }
}

Routine QelIOSLoginHandler::WaitAndRequestATT() {
    while (waitForNotificationAnswer) co_await NextFrame();
    LogInfo("QelIOSLoginHandler: tracking is never asked for at present");
    AllowLogin();
}

void QelIOSLoginHandler::AllowLogin() {
    if (currLoginBtn) currLoginBtn->SetInteractable(true);
}
