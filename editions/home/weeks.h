#pragma once
#include <chrono>
#include <string>

// Weeks of a year as the featured list counts them: week 1 begins on the first Monday, the days before it are week 0.
struct WeekOfYear {
    std::chrono::sys_days firstMonday;
    int index = 0;

    std::chrono::sys_days Monday() const { return firstMonday + std::chrono::days(index * 7 - 7); }
    std::chrono::sys_days Sunday() const { return Monday() + std::chrono::days(6); }

    static WeekOfYear At(std::chrono::sys_seconds localTime);
    static std::chrono::sys_seconds LocalTime();  // by the device's clock and zone, or as a test has set it
    static void SetLocalTime(std::chrono::sys_seconds time);  // 0: the device's own
};

std::string DayAndMonth(std::chrono::sys_days day);      // "05/01"
std::string DayMonthAndYear(std::chrono::sys_days day);  // "05/01/2026"
