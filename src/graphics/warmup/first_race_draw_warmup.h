// Before the first race of a build, a tier or a custom selection, has RaceDrawWarmup draw what the race will show.
#pragma once

#include "engine/routines/routine.h"
#include "foundation/graphics/graphics_log.h"
#include "foundation/graphics/warmup_basics.h"

class FirstRaceDrawWarmup {
public:
    static constexpr const char *StampKeyPrefix = "quenbrel.drawWarm.", *FailSuffix = ".fail";
    static constexpr int ListVersion = 8;  // another one makes it due for everybody
    static constexpr double LimitSeconds = 15;
    static constexpr const char *ReasonStamp = "stamp", *ReasonProcess = "process", *ReasonForce = "force";
    static constexpr const char *SkipOff = "off", *SkipStamp = "stamp", *SkipProcess = "process", *SkipFailed = "failed";

    // For the benchmark.
    static inline bool Force = false;
    static inline GraphicsLogSink Sink;

    static bool Due();
    static Routine Run(WarmupProgress progress);  // one that fails or takes too long is not tried again
    static void LogSkip();

    static std::string StampKey(std::string_view platform, int tier) { return StampKeyPrefix + WarmupEntryId(platform, tier); }
    static std::string FailKey(const std::string& stampKey) { return stampKey + FailSuffix; }
    static std::string Stamp();

    // Each text is a stamp: the present one, the stored one, that which has failed, that which this process has warmed.
    static const char* RunReason(bool force, bool perProcess, std::string_view stamp, std::string_view saved,
                                 std::string_view failed, std::string_view warmedHere);  // null: it is not due
    static const char* SkipReason(bool on, bool perProcess, std::string_view stamp, std::string_view failed,
                                  std::string_view warmedHere);
    static void ResetStatics();
};
