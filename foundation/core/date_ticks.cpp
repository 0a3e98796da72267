/*
 * Turns clock times into decimal tick strings and back; text that isn't a whole, non-negative
 * number gives no date.
 */
#include "foundation/core/date_ticks.h"

#include <charconv>
#include <cstdint>

using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

// The 719,162 days from the start of year 1 to 1970, at 864,000,000,000 ticks each.
static constexpr int64_t kTicksBefore1970 = 621'355'968'000'000'000;
static constexpr int64_t kUtcMark = int64_t(1) << 62;

std::string WriteDateTicks(std::chrono::system_clock::time_point date) {
    const auto ticks = std::chrono::duration_cast<Ticks>(date.time_since_epoch());
    return std::to_string((ticks.count() + kTicksBefore1970) | kUtcMark);
}

std::optional<std::chrono::system_clock::time_point> ReadDateTicks(std::string_view text) {
    int64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || value < 0) return {};
    // The mark has to go before the subtraction, or it would count as ticks.
    const Ticks ticks((value & ~kUtcMark) - kTicksBefore1970);
    return std::chrono::system_clock::time_point(std::chrono::duration_cast<std::chrono::system_clock::duration>(ticks));
}
