/*
 * Works out the week of the year for a local time and writes dates as text. Local time is carried
 * as sys_seconds already shifted by the zone's offset, so plain calendar arithmetic gives the
 * local day.
 */
#include "editions/home/weeks.h"

#include <cstdio>
#include <ctime>

using namespace std::chrono;

static sys_seconds setTime{};
void WeekOfYear::SetLocalTime(sys_seconds time) { setTime = time; }

sys_seconds WeekOfYear::LocalTime() {
    if (setTime != sys_seconds()) return setTime;
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return sys_seconds(seconds(now + local.tm_gmtoff));
}

WeekOfYear WeekOfYear::At(sys_seconds localTime) {
    const year_month_day today(floor<days>(localTime));
    const sys_days newYear = today.year() / January / 1;
    // The difference of two weekdays is 0 to 6 days, so this never lands before New Year. In 2026,
    // which begins on a Thursday, it is 4 days and gives 5 January. The 4th is then floored to -1
    // and becomes week 0, the 12th becomes week 2.
    const sys_days firstMonday = newYear + (std::chrono::Monday - weekday(newYear));
    return {firstMonday, int(floor<weeks>(localTime - firstMonday).count()) + 1};
}

std::string DayAndMonth(sys_days day) {
    const year_month_day date(day);
    char text[16];
    std::snprintf(text, sizeof text, "%02u/%02u", unsigned(date.day()), unsigned(date.month()));
    return text;
}

std::string DayMonthAndYear(sys_days day) { return DayAndMonth(day) + "/" + std::to_string(int(year_month_day(day).year())); }
