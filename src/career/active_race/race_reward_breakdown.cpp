/*
 * Keeps the paid lines in the order in which they are shown, and adds up the cash as they come.
 */
#include "career/active_race/race_reward_breakdown.h"

#include "career/constants/race_constants.h"

void RaceRewardBreakdown::Add(const RaceRewardEntry& entry) {
    const bool isBonus = entry.Source == RaceRewardSource::InRaceBonus;
    entries.insert(isBonus ? entries.begin() + FindBonusInsertIndex(entry.BonusType) : entries.end(), entry);
    // Other currencies get their line but enter no total.
    if (entry.Currency != LocalCurrencyType::CASH) return;
    TotalCash += entry.Amount;
    (isBonus ? BonusCash : ObjectiveCash) += entry.Amount;
    if (entry.Source == RaceRewardSource::BaseCash) BaseCash += entry.Amount;
}

// Equal priorities keep their order of arrival: among bonuses of 1 and 3, a 2 goes between them
// and another 3 after both.
int RaceRewardBreakdown::FindBonusInsertIndex(InGameBonusType type) const {
    const InRaceBonusSettings& settings = RaceConstants_SO::Instance()->inRaceBonus;
    const auto comesLater = [&](const RaceRewardEntry& line) {
        return line.Source == RaceRewardSource::InRaceBonus && settings.GetPriority(line.BonusType) > settings.GetPriority(type);
    };
    return static_cast<int>(std::ranges::find_if(entries, comesLater) - entries.begin());
}
