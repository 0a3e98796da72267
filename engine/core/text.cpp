/*
 * Turns text into numbers and truth values and back, and offers small string helpers. The parsers
 * drop blanks at both ends and return an empty optional unless the whole rest is valid. Trim and
 * Split return views into the caller's text, which must outlive them.
 */
#include "engine/core/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

std::string_view Trim(std::string_view text) {
    constexpr std::string_view kBlank = " \t\r\n\f\v";
    const size_t start = text.find_first_not_of(kBlank);
    if (start == std::string_view::npos) return {};
    // For "  a b " the first non-blank is at 2 and the last at 4, so 4 - 2 + 1 = 3 characters
    // remain: "a b".
    return text.substr(start, text.find_last_not_of(kBlank) - start + 1);
}

template <class Number>
static std::optional<Number> ParseFloating(std::string_view text) {
    text = Trim(text);
    // from_chars doesn't accept a leading plus, so one is dropped. "+-5" keeps its plus and is
    // refused, where it would otherwise read as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    // Declared out here because `text` may point into it until the number is read.
    std::string withPoint;
    // "1,5" reads as 1.5 and "1,234" as 1.234; "1,234.5" and "1,2,3" keep their commas and are
    // refused.
    if (text.find('.') == text.npos && std::ranges::count(text, ',') == 1) {
        withPoint = text;
        std::ranges::replace(withPoint, ',', '.');
        text = withPoint;
    }
    Number value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Refuses leftovers, as in "12px", as well as empty text and values out of range.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

std::optional<float> ParseNumber(std::string_view text) { return ParseFloating<float>(text); }
std::optional<double> ParseDouble(std::string_view text) { return ParseFloating<double>(text); }

std::optional<int> ParseInt(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // "3.0" is refused, because reading stops at the point.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

std::optional<bool> ParseTruth(std::string_view text) {
    const std::string word = ToLowerAscii(Trim(text));
    if (word == "true" || word == "1") return true;
    if (word == "false" || word == "0") return false;
    return {};
}

template <class Number>
static std::string Shortest(Number value) {
    char buffer[64];
    const auto result = std::to_chars(buffer, buffer + sizeof buffer, value);
    return {buffer, result.ptr};
}

std::string FormatNumber(float value) { return Shortest(value); }
std::string FormatNumber(double value) { return Shortest(value); }

std::string FormatNumber(float value, int decimals) {
    // Infinity and NaN have no decimals and come out as words.
    if (!std::isfinite(value)) return Shortest(value);
    char buffer[128];
    const auto result =
        std::to_chars(buffer, buffer + sizeof buffer, double(value), std::chars_format::fixed, std::max(decimals, 0));
    std::string text(buffer, result.ptr);
    // Rounding -0.04 to one decimal gives "-0.0", which becomes "0.0"; "-0.5" has another digit
    // and keeps its sign.
    if (text.find_first_not_of("-0.") == text.npos && text.starts_with('-')) text.erase(0, 1);  // no "-0.0"
    return text;
}

std::string ToLowerAscii(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) {
        // Other bytes stay as they are, so UTF-8 text isn't damaged.
        if (c >= 'A' && c <= 'Z') c = char(c + 32);
    }
    return lower;
}

// Empty parts are kept: "a,,b" gives "a", "" and "b", and empty text gives one empty part.
std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (;;) {
        const size_t end = text.find(separator);
        parts.push_back(text.substr(0, end));
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to) {
    // An empty `from` would match everywhere and the loop would never end.
    if (from.empty()) return text;
    // Goes on behind the inserted text, so `to` may contain `from`: replacing "a" by "aa" in "aba"
    // gives "aabaa".
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
    return text;
}
