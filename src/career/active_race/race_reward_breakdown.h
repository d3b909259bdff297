#pragma once

#include "engine/core/list.h"
#include "foundation/types/economy.h"
#include "foundation/types/races.h"

enum class RaceRewardSource : uint8_t { BaseCash, InRaceBonus, MasteryStar };

// One line of what a race has paid.
struct RaceRewardEntry {
    RaceRewardSource Source = RaceRewardSource::BaseCash;
    LocalCurrencyType Currency = LocalCurrencyType::CASH;
    float Amount = 0;
    InGameBonusType BonusType = InGameBonusType::BasePriceBonus;  // so where it is no bonus
    int TierIndex = -1;                                           // of a mastery star

    static RaceRewardEntry Base(float amount) { return {.Amount = amount}; }
    static RaceRewardEntry Bonus(InGameBonusType type, float amount) {
        return {.Source = RaceRewardSource::InRaceBonus, .Amount = amount, .BonusType = type};
    }
    static RaceRewardEntry Mastery(int tierIndex, LocalCurrencyType currency, float amount) {
        return {.Source = RaceRewardSource::MasteryStar, .Currency = currency, .Amount = amount, .TierIndex = tierIndex};
    }
};

// The lines of the results screen. The totals count cash alone.
class RaceRewardBreakdown {
public:
    float TotalCash = 0;
    float ObjectiveCash = 0;  // the base and the stars
    float BonusCash = 0;
    float BaseCash = 0;

    const List<RaceRewardEntry>& Entries() const { return entries; }
    void Add(const RaceRewardEntry& entry);  // bonuses stand by their priority, all else as it comes
    void Clear() { *this = {}; }
    int FindBonusInsertIndex(InGameBonusType type) const;

private:
    List<RaceRewardEntry> entries;
};
