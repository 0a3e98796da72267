/*
 * Asks a server for the time once at the start and again a minute after each answer, and keeps the
 * day number in a static and in the preferences. OnStart loads the stored day before the first
 * request, so answers are measured against it. TakeAnswer only moves the day forward;
 * ClearDayIndex sets it back to the first day.
 */
#include "foundation/core/server_day.h"

#include <charconv>
#include <chrono>

#include "engine/platform/preferences.h"
#include "engine/web/request.h"
#include "foundation/core/configuration.h"
#include "foundation/text/language_manager.h"

REGISTER_COMPONENT(UpdateDayWithServer, FIELD(forceServerAnswer), METHOD(ClearDayIndexRecord));

static constexpr int kFirstDay = 18744;  // 27 April 2021
static constexpr const char* kPreference = "LastDayIndex";

int UpdateDayWithServer::dayIndex = kFirstDay;

// Changes the static and the stored value together, so that the next run starts from the same day.
static void KeepDay(int day) {
    UpdateDayWithServer::dayIndex = day;
    SetPreference(kPreference, day);
    SavePreferences();
}

void UpdateDayWithServer::ClearDayIndex() { KeepDay(kFirstDay); }

void UpdateDayWithServer::ClearDayIndexRecord() {
    LogInfo("Clearing day index");
    ClearDayIndex();
}

static std::string MonthAndDay(int dayIndex) {
    const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(dayIndex))};
    return Concat(LanguageManager::GetCultureInfo().ShortMonth(int(unsigned(date.month()))), " ", unsigned(date.day()));
}

std::string UpdateDayWithServer::GetWeekName(int dayIndex) {
    const int firstMonday = 4;  // 1970 began on a Thursday
    int monday = dayIndex / 7 * 7 + firstMonday;
    // Day 19673 first gives 19674, a Monday still to come, so the week began at 19667.
    if (monday > dayIndex) monday -= 7;
    return MonthAndDay(monday) + " to " + MonthAndDay(monday + 7);
}

void UpdateDayWithServer::OnStart() {
    if (HasPreference(kPreference)) dayIndex = GetIntPreference(kPreference);
    StartRoutine(CheckDayOnServer());
}

Routine UpdateDayWithServer::CheckDayOnServer() {
    for (;;) {
        WebRequest request(WebCall::Get(ConfigurationHandler::GetPropertyRawValue("serverEpochURL")));
        co_await request;
        // A forced answer is used only once the request itself has succeeded.
        if (request.Succeeded()) TakeAnswer(forceServerAnswer.empty() ? request.Text() : forceServerAnswer);
        co_await Seconds(60);
    }
}

void UpdateDayWithServer::TakeAnswer(std::string_view milliseconds) {
    const std::string_view text = Trim(milliseconds);
    int64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    constexpr int64_t kDay = 24 * 60 * 60 * 1000, kLastDay = 2'932'896;  // 31 December 9999
    // The number must fill the whole text, and the limit keeps the day within an int and within
    // four-digit years.
    if (error != std::errc() || end != text.data() + text.size() || std::abs(value) / kDay > kLastDay) {
        // The login page of a public network, say: the next answer may be right.
        return LogError("UpdateDayWithServer: the server's answer is no time: ", text.substr(0, 60));
    }
    // Whole division drops the time of day: 1,700,000,000,000 gives 19675.
    const int day = int(value / kDay);
    // An equal day stops here too, which spares a write to the preferences each minute.
    if (day <= dayIndex) return;
    KeepDay(day);
    LogInfo("Day index from server: ", day);
}
