// Something that is measured while a car is driven. It joins by itself:
//
//     const GameplayProbe probe(GameplayProbe::Cones, InstallCones, LogConeSummary);
#pragma once

#include "bench/config.h"

class GraphicsBenchAutoDrive;

struct GameplayProbe {
    enum Place { Cones, Physics, Impacts, Police, Slots };  // they begin and report in this order
    using Install = void (*)(const BenchConfig&,
                             GraphicsBenchAutoDrive*);   // looks itself whether the run wants it; no driver in a garage
    using LogSummary = void (*)(const std::string& at);  // "end" or "abort"; nothing when it was not installed

    GameplayProbe(Place place, Install install, LogSummary logSummary);

    static void InstallAll(const BenchConfig& config, GraphicsBenchAutoDrive* drive);
    static void LogAll(const std::string& at);
};
