#pragma once
#include <string>
#include <unordered_map>

#include "engine/core/component.h"

// Runs named background refreshes at most once per period, across runs of the app. The time of the last try,
// successful or not, is a stored preference; deleting it makes the process due at the next look.
class QelUpdatesHandler : public Component {
public:
    static Ref<QelUpdatesHandler> instance;
    static float minutesBetweenServerChecks;
    static float secondsBetweenLocalUpdateCheck;

    void Init();  // once the configuration is read

    static void RegisterCallbackForUpdateProcess(const std::string& processID, Callback<> listener);
    static bool ShouldTriggerUpdate(const std::string& processID);
    static void RegisterUpdateTried(const std::string& processID);
    static std::string PreferenceOf(const std::string& processID) { return "LastServerUpdate:" + processID; }

    Routine CheckForUpdateNeededOnProcess(std::string processID);

private:
    void CallListeners(const std::string& processID);

    std::unordered_map<std::string, std::vector<Callback<>>> processUpdateListeners;
};
