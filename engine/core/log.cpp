/*
 * Passes each line to the installed sink or, without one, to the standard error stream, under one
 * lock.
 */
#include "engine/core/log.h"

#include <cstdio>
#include <mutex>
#include <utility>
#include <unordered_set>

// Recursive because LogOnce calls Log while holding it.
static std::recursive_mutex lock;  // loaders log from their own threads
static LogSink sink;

LogSink SetLogSink(LogSink newSink) {
    const std::lock_guard guard(lock);
    return std::exchange(sink, std::move(newSink));
}

void Log(LogLevel level, const std::string& text) {
    const std::lock_guard guard(lock);
    if (sink) return sink(level, text);
    static constexpr const char* kMarks[] = {"", "warning: ", "error: "};
    std::fprintf(stderr, "%s%s\n", kMarks[int(level)], text.c_str());
}

void LogOnce(LogLevel level, const std::string& text) {
    const std::lock_guard guard(lock);
    static std::unordered_set<std::string> said;
    // The set is bounded: after 1000 different texts, new ones are dropped without being logged.
    if (said.size() < 1000 && said.insert(text).second) Log(level, text);
}
