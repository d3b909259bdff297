// Pretends that the device gets hot at given seconds, to see what the game does about it.
#pragma once

#include "bench/config.h"

class ThermalAutoBench {
public:
    static void Install(const BenchConfig& config);
    static std::string StatusLine();
    static void Uninstall();
    static int FakeSignal();                                                                    // the level just now
    static std::optional<List<std::pair<float, int>>> TryParseSchedule(std::string_view text);  // s, level
};
