// The game's log. Problems that the game survives go here; it is written to the standard error stream.
#pragma once

#include "engine/standard.h"

enum class LogLevel { Info, Warning, Error };

void LogInfo(std::string_view message);
void LogWarning(std::string_view message);
void LogError(std::string_view message);

// Sees every message from any thread until it ends; the newest one alone decides whether it is written as well.
class LogListener {
public:
    using Function = std::function<bool(LogLevel, std::string_view)>;  // true: do not write it
    explicit LogListener(Function function);
    ~LogListener();
    LogListener(const LogListener&) = delete;

private:
    Function function;
    LogListener* previous;
    friend void Log(LogLevel, std::string_view);
};

void Log(LogLevel level, std::string_view message);
