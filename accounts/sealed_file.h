#pragma once
#include <optional>
#include <string>
#include <string_view>

// Files with what is nobody else's business: tokens, and what learners write. They are enciphered with this device's key;
// what was written for one person can't be read for another.
bool WriteSealed(const std::string& path, std::string_view text, const std::string& person = "", std::string* error = nullptr);
std::optional<std::string> ReadSealed(const std::string& path, const std::string& person = "");  // also one that was never sealed
