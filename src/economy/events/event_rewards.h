#pragma once

#include "career/catalogue/race_types.h"
#include "engine/assets/asset.h"

class Reward_Base;

// What the races of timed events give.
class EventRewards_SO_Base : public DataAsset {
public:
    // The progress is 0 at the first race and 1 at the last. May be empty.
    virtual Ref<Reward_Base> GetReward(CarClass carClass, RaceCategory raceCategory, int raceIndex, float progress) const = 0;
};

class EventRewards_SO : public EventRewards_SO_Base {
public:
    OrderedMap<CarClass, Ref<Reward_Base>> rewardByClass, lastRewardByClass;  // the last race has its own

    Ref<Reward_Base> GetReward(CarClass carClass, RaceCategory raceCategory, int raceIndex, float progress) const override;
};
