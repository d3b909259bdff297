#include "race/results/race_settlement.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "cars/catalogue/all_cars_database.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/results/mastery_rewards.h"
#include "race/scoring/in_race_bonus_manager.h"
#include "services/analytics/analytics_manager.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

RaceSettlement::RaceSettlement(bool isWin)
    : variables(*ActiveRaceVariablesHolder_SO::Instance()),
      player(*GlobalVariablesHolder_SO::Instance()),
      series(variables.selectedRaceCategoryListHolder.Value()),
      race(variables.PlayedRace),
      isWin(isWin) {}

float RaceSettlement::SeriesCash() const {
    return series->GetCashRewardValue(race->raceIndex, variables.SelectedCarDatabase()->CarClass(), isWin);
}

void RaceSettlement::GrantExperience() const {
    if (!series->isTest) CommonHub::PlayerEarnedXp(kExperiencePerCash * SeriesCash());
}

void RaceSettlement::DealWithRaceCategory() {
    if (series->isTest) return ClearResult();
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    const bool wasLive = !race->IsSubscriberRewardCollected();
    const float finishSeconds = scene.playerActiveCarDravikValuesHolder->raceFinishTime->Value;
    variables.StarMode = series->starMode;
    variables.MasteryRunResult = MasteryResultResolver::Resolve(race, series->starMode, isWin, finishSeconds);

    // A race with a star pays its prize once, with that star.
    const bool paysPrize = series->starMode == RaceStarMode::None || variables.MasteryRunResult.IsMainStarNew();
    const float baseCash = paysPrize ? SeriesCash() * (player.IsExtraCashBonusActive() ? kExtraCashFactor : 1) : 0;
    variables.RewardBreakdown.Clear();
    variables.RewardBreakdown.Add(RaceRewardEntry::Base(baseCash));
    const float bonusCash = DealWithInGameBonuses();
    CountRace();
    MasteryRewardGranter::GrantNewStars(race, variables.MasteryRunResult, series->id, &variables.RewardBreakdown);

    variables.RaceTotalReward = variables.RewardBreakdown.TotalCash;
    variables.RaceCashReward = baseCash;
    variables.RaceSubscriberReward = paysPrize && isWin ? race->SubscriberReward() : 0;
    variables.RaceFollowerReward =
        RaceFollowerReward::Calculate(race, scene.inRaceBonusManager->raceBonusControllerBases, wasLive);
    Pay(LocalCurrencyType::CASH, baseCash, "base_cash_reward");
    Pay(LocalCurrencyType::CASH, bonusCash, "cash_reward_from_bonuses");
    Pay(LocalCurrencyType::SUBSCRIBER, variables.RaceSubscriberReward, "base_subscriber_reward");
    Pay(LocalCurrencyType::FOLLOWER, variables.RaceFollowerReward, "follower_reward_from_bonuses");

    if (isWin) MoveOnInSeries();
    CountStreaks();
    series->IncreaseRaceFinishCount();
    ++race->RacePlayCount;
    Save();
    InGameHub::RaceCategoryUpdatedAfterRace(series, race->RaceType(), series->raceCategory, series->carClass, isWin);
}

void RaceSettlement::ClearResult() const {
    variables.StarMode = RaceStarMode::None;
    variables.MasteryRunResult = {};
    variables.RewardBreakdown.Clear();
    variables.RaceTotalReward = variables.RaceCashReward = 0;
    variables.RaceSubscriberReward = variables.RaceFollowerReward = 0;
}

float RaceSettlement::DealWithInGameBonuses() const {
    float cash = 0;
    for (const auto& bonus : ReferenceManager_RacingSystem::Instance()->inRaceBonusManager->raceBonusControllerBases) {
        const float value = std::round(bonus->GetCashValue());  // so that the lines add up to what is paid
        if (value > 0) variables.RewardBreakdown.Add(RaceRewardEntry::Bonus(bonus->BonusType(), value));
        cash += value;
    }
    return cash;
}

void RaceSettlement::CountRace() const {
    ++player.PlayedRaceCount;
    player.IncreaseGameModeRacePlayCount(race->GameMode());
    if (!RaceConstants_SO::Instance()->IsTutorialFirstRace(race) || std::exchange(player.TutorialFirstRaceDone, true)) return;
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogTutorialCompleted();
}

void RaceSettlement::Pay(LocalCurrencyType currency, double amount, const char* source) const {
    LocalCurrencyManager_SO::Instance()->Add(currency, amount, {AnalyticItemSourceCategory::race_end, series->id, source});
}

void RaceSettlement::MoveOnInSeries() const {
    if (!series->isProgressable) return;
    if (race == series->ProgressCursorRace()) series->SetNextRace();
    else if (variables.MasteryRunResult.NewStarsMask() != 0) series->OnStarsChanged();  // it may be complete only now
    variables.SelectSinglePlayerRace(series->ResolveNextRaceAfter(race));
}

void RaceSettlement::CountStreaks() const {
    player.WinStreak = isWin ? player.WinStreak + 1 : 0;
    player.LoseStreak = isWin ? 0 : player.LoseStreak + 1;
    if (const auto analytics = AnalyticsManager::Instance(); analytics && player.LoseStreak == 2)
        analytics->LogConsecutiveFails();
}

void RaceSettlement::Save() const {
    AllCarsDatabase_SO::Instance()->SaveAtEndOfTheFrame();
    AllRaceListHolders_SO::Instance()->SaveAtEndOfTheFrame();
    if (RaceConstants_SO::Instance()->IsTutorialFirstRace(race)) player.SaveInstant();  // or the next start would repeat it
    else player.SaveAtEndOfTheFrame();
}
