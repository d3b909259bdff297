#include "engine/core/log.h"

namespace {
std::recursive_mutex lock;  // a listener may log
LogListener* newest = nullptr;
}  // namespace

LogListener::LogListener(Function function) : function(std::move(function)) {
    std::lock_guard guard(lock);
    previous = std::exchange(newest, this);
}

LogListener::~LogListener() {
    std::lock_guard guard(lock);
    LogListener** link = &newest;
    while (*link != this) link = &(*link)->previous;
    *link = previous;
}

void Log(LogLevel level, std::string_view message) {
    std::lock_guard guard(lock);
    bool handled = false;
    for (LogListener* listener = newest; listener; listener = listener->previous) {
        bool keeps = listener->function(level, message);
        if (listener == newest) handled = keeps;
    }
    if (handled) return;
    static constexpr const char* kMarks[] = {"", "warning: ", "error: "};
    std::fprintf(stderr, "%s%.*s\n", kMarks[static_cast<int>(level)], static_cast<int>(message.size()), message.data());
}

void LogInfo(std::string_view message) { Log(LogLevel::Info, message); }
void LogWarning(std::string_view message) { Log(LogLevel::Warning, message); }
void LogError(std::string_view message) { Log(LogLevel::Error, message); }
