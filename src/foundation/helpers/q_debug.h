// Messages for developers. A build without ENABLE_QDEBUG leaves the whole call out, with the work of its arguments:
//
//     QDEBUG(Log("Gap found", gap, true));
//
// Only what ends with `true` is written.
#pragma once

#include "engine/core/log.h"
#include "engine/text/format.h"

#ifdef ENABLE_QDEBUG
#define QDEBUG(call) QDebug::call
#else
#define QDEBUG(call) ((void)0)
#endif

enum class DebugColor { red, orange, green, blue };

class QDebug {
public:
    static void Log(const FormatValue& message, bool write) { Write(write, LogLevel::Info, "{0}", message); }
    static void Log(std::string_view message, const FormatValue& value, bool write) {
        Write(write, LogLevel::Info, "{0}: {1}", message, value);
    }
    static void LogWarning(std::string_view message, bool write) { Write(write, LogLevel::Warning, "{0}", message); }
    static void LogWarning(std::string_view message, const FormatValue& value, bool write) {
        Write(write, LogLevel::Warning, "{0}: {1}", message, value);
    }
    static void LogError(std::string_view message, bool write) { Write(write, LogLevel::Error, "{0}", message); }
    static void LogError(std::string_view message, const FormatValue& value, bool write) {
        Write(write, LogLevel::Error, "{0}: {1}", message, value);
    }
    static void LogColored(std::string_view message, DebugColor color, bool write) {
        if (write) LogInfo(Format("<color={0}>QDebug Log: {1}</color>", color, message));
    }

private:
    static void Write(bool write, LogLevel level, std::string_view form, const FormatValue& message,
                      const FormatValue& value = "") {
        if (write) ::Log(level, (level == LogLevel::Error ? "QDebug Error: " : "QDebug Log: ") + Format(form, message, value));
    }
};
