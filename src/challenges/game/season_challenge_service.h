// A daily and a weekly board for the dates of a season. Their challenges are claimed by themselves, and pay its points.
#pragma once

#include "challenges/game/challenge_system_service.h"

class SeasonPassData;

class SeasonChallengeService {
public:
    static constexpr const char* DailyResourceName = "SeasonDailyChallengeBoard";
    static constexpr const char* WeeklyResourceName = "SeasonWeeklyChallengeBoard";

    static void Initialize(const SeasonPassData& season);
    static void Shutdown();
    static bool IsInitialized();
    static void Refresh();  // throws while it is not initialised
    static Event<> Refreshed;

    // As of the last refresh; null while it is not initialised.
    static const ChallengeBoardRefreshResult* Daily();
    static const ChallengeBoardRefreshResult* Weekly();
};
