/*
 * Runs one endless routine for each process id, which calls the listeners of that id whenever
 * enough time has passed since the last try. The time of that try lies in the preferences, so the
 * interval goes on across restarts. The scheduler must have gone through Init before anyone
 * registers, as the listeners live in its instance.
 */
#include "foundation/core/update_scheduler.h"

#include <chrono>

#include "engine/platform/preferences.h"
#include "foundation/core/configuration.h"
#include "foundation/core/date_ticks.h"

REGISTER_COMPONENT(QelUpdatesHandler);

Ref<QelUpdatesHandler> QelUpdatesHandler::instance;
float QelUpdatesHandler::minutesBetweenServerChecks = 60;
float QelUpdatesHandler::secondsBetweenLocalUpdateCheck = 10;

void QelUpdatesHandler::Init() {
    instance = this;
    // Goes back to the default first, since a missing, zero or negative setting leaves the value
    // alone.
    minutesBetweenServerChecks = 60;
    const float minutes = ConfigurationHandler::GetPropertyFloat("minutesBetweenServerChecks");
    if (minutes > 0) minutesBetweenServerChecks = minutes;
}

void QelUpdatesHandler::RegisterCallbackForUpdateProcess(const std::string& processID, Callback<> listener) {
    if (!instance) return LogError("QelUpdatesHandler: ", processID, " was registered before the scheduler was there");
    const auto [listeners, isNew] = instance->processUpdateListeners.try_emplace(processID);
    listeners->second.push_back(std::move(listener));
    // Only the first listener of an id starts a routine; later ones join its list.
    if (isNew) instance->StartRoutine(instance->CheckForUpdateNeededOnProcess(processID));
}

bool QelUpdatesHandler::ShouldTriggerUpdate(const std::string& processID) {
    const auto lastTry = ReadDateTicks(GetTextPreference(PreferenceOf(processID)));
    // No readable time means that the update is due now.
    if (!lastTry) return true;
    const std::chrono::duration<double> passed = std::chrono::system_clock::now() - *lastTry;
    return passed.count() >= minutesBetweenServerChecks * 60;
}

void QelUpdatesHandler::RegisterUpdateTried(const std::string& processID) {
    SetPreference(PreferenceOf(processID), WriteDateTicks(std::chrono::system_clock::now()));
    SavePreferences();
}

void QelUpdatesHandler::CallListeners(const std::string& processID) {
    // A copy, so that a listener may register another one without upsetting this loop.
    const auto listeners = processUpdateListeners[processID];
    for (const Callback<>& listener : listeners) {
        try {
            listener();
        } catch (const std::exception& error) {  // the others and the later checks go on
            LogError("QelUpdatesHandler: an update of ", processID, " failed: ", error.what());
        }
    }
}

// The id is taken by value because the routine lives on after the call that started it.
Routine QelUpdatesHandler::CheckForUpdateNeededOnProcess(std::string processID) {
    for (;;) {
        if (!ShouldTriggerUpdate(processID)) {
            co_await Seconds(secondsBetweenLocalUpdateCheck);
            continue;
        }
        // The pause lets listeners registered shortly after the first take part in the same round.
        co_await NextFrame();
        co_await Seconds(0.5f);
        CallListeners(processID);
        // Recorded even if a listener failed, so the next try waits the full interval.
        RegisterUpdateTried(processID);
    }
}
