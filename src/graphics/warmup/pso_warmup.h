// Behind a race's loading screen, draws once with each recorded graphics state of the tier, a few in each frame.
#pragma once

#include "engine/routines/routine.h"
#include "foundation/graphics/graphics_log.h"
#include "foundation/graphics/warmup_basics.h"
#include "graphics/warmup/pso_warmup_set.h"

class PsoWarmup {
public:
    enum class Mode { Asset, Off, On, Force };  // On: also a disabled entry; Force: also a stamped one
    static constexpr const char* StampKeyPrefix = "quenbrel.psoWarm.";
    static constexpr int StallSlices = 3;          // without progress, after which it gives up
    static constexpr double BusyWaitSeconds = 10;  // for another one that is running

    // For the benchmark.
    static inline Mode Override = Mode::Asset;
    static inline int SliceOverride = 0;     // below 1: the entry's
    static inline float BudgetOverride = -1;  // s; below 0: the entry's
    static inline GraphicsLogSink Sink;

    static Routine Run(WarmupProgress progress);  // each entry at most once in a process
    static bool Running();

    static std::string StampKey(std::string_view platform, int tier) { return StampKeyPrefix + WarmupEntryId(platform, tier); }
    static std::string Stamp(const PsoWarmupSet_SO::Entry& entry) { return BuildStamp() + "|" + entry.hash; }
    static void ResetStatics();
};
