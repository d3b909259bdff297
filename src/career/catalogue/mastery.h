// The stars of a race, as a mask: bit 0 is the win, bit t + 1 the mastery tier t.
#pragma once

#include <bit>

#include "engine/core/object.h"
#include "foundation/types/economy.h"

class ObjectiveBase;

// A further star: one more objective, and what it pays the first time.
struct MasteryTier {
    Ref<ObjectiveBase> objective;
    LocalCurrencyType rewardCurrency = LocalCurrencyType::CASH;
    int rewardAmount = 0;  // as authored; Race_SO_Base::GetMasteryRewardAmount tells what is paid

    bool IsValid() const { return static_cast<bool>(objective); }
};

class MasteryStars {
public:
    static constexpr int MainBit = 1, MaxTierCount = 2, AllStarsMask = 7;

    static constexpr int CountBits(int mask) { return std::popcount(static_cast<uint32_t>(mask)); }
    static constexpr int TierBit(int tierIndex) { return StarBit(tierIndex + 1); }
    static constexpr int StarBit(int starIndex) { return static_cast<int>(1u << (starIndex & 31)); }
};

struct MasteryRunResult {
    int EarnedThisRunMask = 0;  // new or not
    int PreviouslyEarnedMask = 0;

    int NewStarsMask() const { return EarnedThisRunMask & ~PreviouslyEarnedMask; }
    int TotalMaskAfterRun() const { return EarnedThisRunMask | PreviouslyEarnedMask; }
    int StarCountThisRun() const { return MasteryStars::CountBits(EarnedThisRunMask); }
    int NewStarCount() const { return MasteryStars::CountBits(NewStarsMask()); }
    bool IsMainStarNew() const { return (NewStarsMask() & MasteryStars::MainBit) != 0; }
    bool HasStar(int starIndex) const { return (EarnedThisRunMask & MasteryStars::StarBit(starIndex)) != 0; }
};
