#pragma once
#include <string>

#include "engine/core/component.h"
#include "engine/ui/button.h"

// Asks whether the app may notify the learner. No platform that we run on asks for that, so it is answered at once.
class QelNotificationManager : public Component {
public:
    static Ref<QelNotificationManager> instance;
    Callback<> permissionAnsweredCallback;

    static void RequestAuthorizationForNotification(Callback<> callback);
    void RequestAuth();
    void AllocateNotifications();
    void ScheduleNotification(int id, int daysFromNow, int hours, int minutes, const std::string& title, const std::string& message);

    void OnCreate() override;

private:
    Routine Request();
};

// The permissions of the first run, and its sign-in step, which this build doesn't offer: nobody is ever signed in, and
// the step ends as soon as it begins.
class QelIOSLoginHandler : public Component {
public:
    bool waitForNotificationAnswer = false;
    Ref<Button> currLoginBtn;

    static bool HasIOSLoginData() { return false; }
    void ShowLoginPanel(bool isLoginOptional);

    Routine WaitForSceneAndAskATT(std::string sceneName, bool requestNotification, bool requestATT);
    void WaitForSceneThenAskATT(const std::string& sceneName, bool requestNotification, bool requestATT);
    void RequestNotificationAndATT(bool requestNotification, bool requestATT);

private:
    Routine WaitAndRequestATT();
    void AllowLogin();
};
