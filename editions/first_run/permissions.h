#pragma once
#include <string>

#include "engine/core/component.h"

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
