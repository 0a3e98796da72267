#include "engine/core/log.h"

#include <cstdio>
#include <mutex>

static std::recursive_mutex lock;  // loaders log from their own threads
static LogSink sink;

void SetLogSink(LogSink newSink) {
    const std::lock_guard guard(lock);
    sink = std::move(newSink);
}

void Log(LogLevel level, const std::string& text) {
    const std::lock_guard guard(lock);
    if (sink) return sink(level, text);
    static constexpr const char* kMarks[] = {"", "warning: ", "error: "};
    std::fprintf(stderr, "%s%s\n", kMarks[int(level)], text.c_str());
}
