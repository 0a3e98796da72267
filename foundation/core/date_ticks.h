#pragma once
#include <chrono>
#include <optional>
#include <string>
#include <string_view>

// Dates as stored preferences hold them: the count of 100-nanosecond ticks since the year 1, marked as UTC by bit 62.
std::string WriteDateTicks(std::chrono::system_clock::time_point date);
std::optional<std::chrono::system_clock::time_point> ReadDateTicks(std::string_view text);
