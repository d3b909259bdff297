// Something that is measured while a car is driven. It joins by itself, with the steps that it needs:
//
//     const GameplayProbe slots(GameplayProbe::Slots, {.begin = BeginSlots, .end = EndSlots});
#pragma once

#include "bench/config.h"

class GraphicsBenchAutoDrive;

struct GameplayProbe {
    // Each step is taken in this order.
    enum Place { Rivals, Cones, Physics, Impacts, Police, Slots, Battery, Heat, FirstSights, Pictures };

    // Every probe looks itself whether the run wants it. There is no driver in a garage.
    struct Steps {
        void (*begin)(const BenchConfig&, GraphicsBenchAutoDrive*) = nullptr;
        Routine (*frame)(const BenchConfig&, GraphicsBenchAutoDrive*) = nullptr;  // the drive waits for it
        void (*tell)(const BenchConfig&, const std::string& at) = nullptr;        // "start", then "t30" and so on, "end"
        void (*end)(const std::string& at) = nullptr;  // "end" or "abort"; also of runs that did not want it
    };
    GameplayProbe(Place place, const Steps& steps);

    static void BeginAll(const BenchConfig& config, GraphicsBenchAutoDrive* drive);
    static Routine FrameOfAll(const BenchConfig& config, GraphicsBenchAutoDrive* drive);
    static void TellAll(const BenchConfig& config, const std::string& at);
    static void EndAll(const std::string& at);
};
