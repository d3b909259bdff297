/*
 * Builds the bonus controllers that the race's type allows and passes the life cycle on to them:
 * set up in InitAwake, subscribed in OnEnableInit, stepped once the race has started. The
 * controllers' total points are also what the follower reward is calculated from.
 */
#include "race/scoring/in_race_bonus_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "career/progression/social_rewards.h"
#include "foundation/events/hubs.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/scoring/in_race_bonuses.h"

DESCRIBE(InRaceBonusManager) {}

void InRaceBonusManager::InitAwake() {
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    const Race_SO_Base& race = *scene.activeRaceVariablesHolder->PlayedRace;
    const RaceConstants_SO& constants = *RaceConstants_SO::Instance();

    raceBonusControllerBases = {New<SkarvoltInRaceBonusController>(),  New<TradingPaintInRaceBonusController>(),
                                New<NearMissInRaceBonusController>(),  New<DraftInRaceBonusController>(),
                                New<SpeedInRaceBonusController>(),     New<CleanRaceInRaceBonusController>(),
                                New<DifficultyInRaceBonusController>()};
    const List<InGameBonusType>& available = constants.GetAvailableBonusTypes(race.RaceType());
    // One of each kind is made first and the unavailable ones are dropped, as a controller itself
    // tells its BonusType. The rest keep their order.
    std::erase_if(raceBonusControllerBases, [&](const auto& bonus) { return !available.Contains(bonus->BonusType()); });
    for (const Ref<InRaceBonusController_Base>& bonus : raceBonusControllerBases) {
        // This has to happen before OnEnableInit, whose event handlers use the settings. It also
        // runs Init, at which time FeedsRiskScore is still false.
        bonus->Setup(scene.playerActiveCarDravikValuesHolder, constants.inRaceBonus);
        // Both must hold: the race is played for the risk score, and this bonus is one of its
        // sources. Such a bonus still collects points but announces no notification.
        bonus->FeedsRiskScore =
            race.GameMode() == GameMode::RiskScore && constants.inRaceBonus.TryGetRiskScoreSource(bonus->BonusType());
    }
}

void InRaceBonusManager::OnEnableInit() {
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&InRaceBonusManager::OnRaceStarted>(this));
    for (const Ref<InRaceBonusController_Base>& bonus : raceBonusControllerBases) bonus->OnEnableInit();
}

void InRaceBonusManager::OnDisableInit() {
    subscriptions.Clear();
    for (const Ref<InRaceBonusController_Base>& bonus : raceBonusControllerBases) bonus->OnDisableInit();
}

void InRaceBonusManager::UpdateInit(float deltaTime) {
    // This holds back the timers only; awards that come through hub events don't pass here.
    if (!isRaceStarted) return;
    for (const Ref<InRaceBonusController_Base>& bonus : raceBonusControllerBases) bonus->UpdateInit(deltaTime);
}

// Difficulty is left out because its points are set beforehand. Near misses of 300, drafting of
// 200 and difficulty of 500 give 500.
int RaceFollowerReward::BonusPoints(const List<Ref<InRaceBonusController_Base>>& bonuses) {
    int points = 0;
    for (const Ref<InRaceBonusController_Base>& bonus : bonuses)
        if (bonus->BonusType() != InGameBonusType::Difficulty) points += bonus->TotalPoints;
    return points;
}

int RaceFollowerReward::Calculate(const Ref<Race_SO_Base>& race, const List<Ref<InRaceBonusController_Base>>& bonuses,
                                  bool live) {
    return RaceConstants_SO::Instance()->socialReward->GetFollowerReward(race, static_cast<float>(BonusPoints(bonuses)), live);
}
