#pragma once

#include "engine/core/log.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"

using GraphicsLogSink = std::function<void(const std::string&)>;

// Where the one-line records of the graphics go, unless the benchmark takes them.
inline void WriteGraphicsLog(const std::string& text) { LogInfo(Format("DEVEDU {0} t={1:0.0}", text, Time::Real())); }

// The values of a record stand between blanks, so they have none themselves.
inline std::string AsOneWord(std::string text) {
    std::ranges::replace(text, ' ', '_');
    return text;
}
