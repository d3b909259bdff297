#include "race/results/mastery_rewards.h"

#include "career/active_race/race_reward_breakdown.h"
#include "career/catalogue/race.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/holders/global_variables_holder.h"
#include "race/objectives/objectives.h"

namespace {

int CountedTiers(const Race_SO_Base& race) { return std::min(MasteryStars::MaxTierCount, race.masteryTiers.Count()); }

}  // namespace

MasteryRunResult MasteryResultResolver::Resolve(const Ref<Race_SO_Base>& race, RaceStarMode starMode, bool isWin,
                                                float finishSeconds) {
    if (!race || starMode == RaceStarMode::None) return {};
    MasteryRunResult result{isWin ? MasteryStars::MainBit : 0, race->EarnedStarsMask};
    if (starMode != RaceStarMode::Mastery) return result;

    for (int tier = 0; tier < CountedTiers(*race); ++tier) {
        const Ref<ObjectiveBase>& objective = race->masteryTiers[tier].objective;
        if (!objective) continue;
        const Ref<TimeTrialObjective> time = objective.As<TimeTrialObjective>();
        const bool beaten = isWin && time && finishSeconds > 0 && finishSeconds <= time->GetTargetFinishSeconds(race);
        objective->SetState(beaten);
        if (beaten) result.EarnedThisRunMask |= MasteryStars::TierBit(tier);
    }
    return result;
}

void MasteryRewardGranter::GrantNewStars(const Ref<Race_SO_Base>& race, const MasteryRunResult& result,
                                         const std::string& seriesId, RaceRewardBreakdown* breakdown) {
    constexpr std::array kSubCategories{"mastery_star_2", "mastery_star_3"};
    if (!race || result.NewStarsMask() == 0) return;

    for (int tier = 0; tier < CountedTiers(*race); ++tier) {
        if ((result.NewStarsMask() & MasteryStars::TierBit(tier)) == 0) continue;
        const int amount = race->GetMasteryRewardAmount(tier);
        if (amount <= 0) continue;
        const LocalCurrencyType currency = race->masteryTiers[tier].rewardCurrency;
        LocalCurrencyManager_SO::Instance()->Add(currency, amount,
                                                 {AnalyticItemSourceCategory::race_end, kSubCategories[tier], seriesId});
        if (breakdown) breakdown->Add(RaceRewardEntry::Mastery(tier, currency, static_cast<float>(amount)));
    }
    race->EarnedStarsMask = result.TotalMaskAfterRun();
    GlobalVariablesHolder_SO::Instance()->TotalStars += result.NewStarCount();
}
