#pragma once
#include <functional>
#include <string>

#include "engine/core/text.h"

// One log for the whole app. Texts begin with the class that speaks: "ConfigurationHandler: ...".
// Secrets never come here.
enum class LogLevel { Info, Warning, Error };

void Log(LogLevel level, const std::string& text);

template <class... Parts>
void LogInfo(const Parts&... parts) {
    Log(LogLevel::Info, Concat(parts...));
}
template <class... Parts>
void LogWarning(const Parts&... parts) {
    Log(LogLevel::Warning, Concat(parts...));
}
template <class... Parts>
void LogError(const Parts&... parts) {
    Log(LogLevel::Error, Concat(parts...));
}

// For faults in texts and data that are met again and again: each text is logged once.
void LogOnce(LogLevel level, const std::string& text);

// The sink gets every line instead of the standard error stream. An empty one restores that. Returns the former one.
using LogSink = std::function<void(LogLevel, const std::string&)>;
LogSink SetLogSink(LogSink sink);
