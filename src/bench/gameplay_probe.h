// Something that is measured while a car is driven. It joins by itself, with the steps that it needs:
//
//     const GameplayProbe slots(GameplayProbe::Slots, {.begin = BeginSlots, .end = EndSlots});
#pragma once

#include "bench/config.h"

class GraphicsBenchAutoDrive;

struct GameplayProbe {
    // Each step is taken in this order.
    enum Place { Rivals, Cones, Physics, Impacts, Police, Slots, Battery, Heat, Finishes, FirstSights, Pictures, Census };

    // Every probe looks itself whether the run wants it. There is no driver in a garage. The drive waits for routines.
    struct Steps {
        void (*begin)(const BenchConfig&, GraphicsBenchAutoDrive*) = nullptr;
        Routine (*before)(const BenchConfig&) = nullptr;  // once all have begun, and before the drive's seconds count
        Routine (*frame)(const BenchConfig&, GraphicsBenchAutoDrive*) = nullptr;
        void (*tell)(const BenchConfig&, const std::string& at) = nullptr;  // "start", every 30 s ("t30"), "end"
        void (*end)(const std::string& at) = nullptr;                       // "end" or "abort"; also of runs that did not want it
        Routine (*after)(const BenchConfig&) = nullptr;                     // once nobody drives any more
    };
    GameplayProbe(Place place, const Steps& steps);

    static void BeginAll(const BenchConfig& config, GraphicsBenchAutoDrive* drive);
    static Routine BeforeDrive(const BenchConfig& config);
    static Routine FrameOfAll(const BenchConfig& config, GraphicsBenchAutoDrive* drive);
    static void TellAll(const BenchConfig& config, const std::string& at);
    static void EndAll(const std::string& at);
    static Routine AfterDrive(const BenchConfig& config);
};
