#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Numbers and truth values as files and lessons write them. The process's locale is never asked.

// One comma counts as the point when there is none. Nothing may follow the number but blanks.
std::optional<float> ParseNumber(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);
std::optional<int> ParseInt(std::string_view text);
std::optional<bool> ParseTruth(std::string_view text);  // "true" or "false" in any case; 1 and 0 count too

std::string FormatNumber(float value);                // shortest text that reads back exactly
std::string FormatNumber(float value, int decimals);  // fixed number of decimals, halves rounded to even
std::string FormatNumber(double value);

std::string_view Trim(std::string_view text);
std::string ToLowerAscii(std::string_view text);
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string ReplaceAll(std::string text, std::string_view from, std::string_view to);

namespace text_detail {
inline void Append(std::string& to, std::string_view part) { to += part; }
inline void Append(std::string& to, const char* part) { to += part ? part : "(none)"; }
inline void Append(std::string& to, char part) { to += part; }
inline void Append(std::string& to, bool part) { to += part ? "true" : "false"; }
inline void Append(std::string& to, float part) { to += FormatNumber(part); }
inline void Append(std::string& to, double part) { to += FormatNumber(part); }
template <class Integer>
    requires std::is_integral_v<Integer>
void Append(std::string& to, Integer part) {
    to += std::to_string(part);
}
}  // namespace text_detail

// Joins texts and numbers: Concat("step ", 3, " of ", 9).
template <class... Parts>
std::string Concat(const Parts&... parts) {
    std::string text;
    (text_detail::Append(text, parts), ...);
    return text;
}
