// The account's lines in the log, and the phrases that several of them share.
#pragma once

#include "account/protocol/skarvolt_result.h"
#include "engine/core/log.h"

namespace AccountLog {

inline void Info(const std::string& text) { LogInfo("[Skarvolt] " + text); }
inline void Warning(const std::string& text) { LogWarning("[Skarvolt] " + text); }

inline std::string Until(std::optional<int64_t> unixMs, const char* otherwise = " permanently") {
    return unixMs ? " until " + std::to_string(*unixMs) : otherwise;
}
inline std::string Conflict(const SkarvoltError& error) {
    const auto& other = error.OtherAccountId;
    return "conflict (" + error.Code.value_or("") + ")" + (other ? ", identity on account " + std::to_string(*other) : "") + ".";
}

}  // namespace AccountLog
