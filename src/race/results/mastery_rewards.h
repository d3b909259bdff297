// The stars of one run: which it has earned, and what the new ones pay.
#pragma once

#include "career/catalogue/mastery.h"
#include "career/catalogue/race_types.h"

class RaceRewardBreakdown;
class Race_SO_Base;

class MasteryResultResolver {
public:
    // Also marks the objectives of the race's tiers as achieved or not.
    static MasteryRunResult Resolve(const Ref<Race_SO_Base>& race, RaceStarMode starMode, bool isWin, float finishSeconds);
};

class MasteryRewardGranter {
public:
    static void GrantNewStars(const Ref<Race_SO_Base>& race, const MasteryRunResult& result, const std::string& seriesId,
                              RaceRewardBreakdown* breakdown);
};
