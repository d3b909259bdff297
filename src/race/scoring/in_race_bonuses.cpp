/*
 * Decides when each kind of driving earns points, and leaves sums and notifications to the base
 * class. Passing, trading paint and near misses answer to hub events, subscribed in OnEnableInit
 * and cleared by the base. Drafting, speed and clean driving run timers in UpdateInit, where the
 * base goes first so that an old notification can end before a new award. Difficulty is fixed once
 * in Init.
 */
#include "race/scoring/in_race_bonuses.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/constants/race_constants.h"
#include "cars/catalogue/car_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "foundation/events/hubs.h"
#include "race/core/car_race_position_calculator.h"
#include "race/core/reference_manager_racing_system.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

void SkarvoltInRaceBonusController::OnEnableInit() {
    InRaceBonusController_Base::OnEnableInit();
    subscriptions.Add(RaceHub::OnCheckPointPassed, Bind<&SkarvoltInRaceBonusController::OnCheckPointPassed>(this));
    subscriptions.Add(InGameHub::OnUpdatePositionTexts, Bind<&SkarvoltInRaceBonusController::OnPositionsUpdated>(this));
}

// Compares each rival's place with the player's and with what was stored at the last update. A
// pass is the change from ahead to not ahead, so a rival met for the first time can't earn
// anything.
void SkarvoltInRaceBonusController::OnPositionsUpdated() {
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    const Ref<Transform> player = scene.activeRaceVariablesHolder->PlayerTransform();
    if (!player || scene.IsPlayerRaceOver() || !carsWithCheckpoint.contains(player)) return;
    const auto& racing = scene.carRacePositionCalculator->Positions();
    // He leaves the list before his variables tell that his race is over.
    if (std::ranges::none_of(racing, [&](const auto& car) { return car->carTransform == player; })) return;

    for (const auto& car : racing) {
        if (car->carTransform == player || !carsWithCheckpoint.contains(car->carTransform)) continue;
        Rival& rival = rivals[car->carTransform];
        const bool isAhead = car->MyPosition->Value < playerVariables->position->Value;
        // The exchange stores the new state on every path. A smaller place is further ahead:
        // player 4th and rival 3rd, then player 3rd and rival 4th, is a pass.
        if (!std::exchange(rival.wasAhead, isAhead) || isAhead) continue;
        // A pass within the cooldown is lost, not postponed: the rival has to get ahead again
        // first. It doesn't prolong the cooldown either, which runs from the last pass that paid.
        if (rival.lastPassed && Time::Now() - *rival.lastPassed < settings->skarvoltSameRivalCooldown) continue;
        rival.lastPassed = Time::Now();
        AddPoints(settings->skarvoltPoints);
    }
}

void TradingPaintInRaceBonusController::OnEnableInit() {
    InRaceBonusController_Base::OnEnableInit();
    subscriptions.Add(InGameHub::OnPlayerTradingPaint, Bind<&TradingPaintInRaceBonusController::OnPlayerTradingPaint>(this));
}

void TradingPaintInRaceBonusController::OnPlayerTradingPaint(Ref<Transform>) { AddPoints(settings->tradingPaintPoints); }

void NearMissInRaceBonusController::OnEnableInit() {
    InRaceBonusController_Base::OnEnableInit();
    subscriptions.Add(InGameHub::OnPlayerNearMiss, Bind<&NearMissInRaceBonusController::OnPlayerNearMiss>(this));
}

void NearMissInRaceBonusController::OnPlayerNearMiss(Ref<Transform>, Vector3, float) { AddPoints(settings->nearMissPoints); }

void DraftInRaceBonusController::UpdateInit(float deltaTime) {
    InRaceBonusController_Base::UpdateInit(deltaTime);
    // Leaving the slipstream drops the unfinished tick.
    draftingTimer = playerVariables->isDrafting->Value ? draftingTimer + deltaTime : 0;
    if (draftingTimer < kTickSeconds) return;
    // Subtracting keeps the remainder: 0.206 s leaves 0.006 s. An update pays one tick at most,
    // and what a long frame leaves over is paid in the next ones.
    draftingTimer -= kTickSeconds;
    // Rounded per tick, so 12 points per second become 2.4, then 2 per tick and 10 per second.
    AddPoints(RoundToInt(static_cast<float>(settings->draftPointsPerSecond) * kTickSeconds));
}

void SpeedInRaceBonusController::Init() {
    const Ref<CarDatabase_SO>& car = ActiveRaceVariablesHolder_SO::Instance()->SelectedCarDatabase();
    const float topSpeed = car ? car->carUpgradeVariablesHolder->GetTopSpeedKmh() : 0;
    // A top speed of 300 with a ratio of 0.9 gives 270. Without a car or a top speed the threshold
    // stays at the largest float, and the bonus is never earned.
    if (topSpeed > 0) speedThresholdKmh = topSpeed * settings->speedMaxSpeedRatio;
}

void SpeedInRaceBonusController::UpdateInit(float deltaTime) {
    InRaceBonusController_Base::UpdateInit(deltaTime);
    if (playerVariables->speed->Value <= speedThresholdKmh) {
        // The time must be unbroken; one update at or below the threshold starts it over and ends
        // the notification.
        aboveThresholdTimer = 0;
        return EndNotificationNow();
    }
    aboveThresholdTimer += deltaTime;
    if (aboveThresholdTimer < settings->speedSeconds) return;
    aboveThresholdTimer = 0;
    AddPoints(settings->speedPoints);
}

void CleanRaceInRaceBonusController::OnEnableInit() {
    InRaceBonusController_Base::OnEnableInit();
    subscriptions.Add(InGameHub::OnPlayerCrash, Bind<&CleanRaceInRaceBonusController::OnPlayerCrash>(this));
}

void CleanRaceInRaceBonusController::OnPlayerCrash(CrashInfo crash) {
    // Hitting props or crashing lightly doesn't spoil a clean stretch.
    if (crash.Source == CrashSource::Prop || !RaceConstants_SO::Instance()->crash.IsSerious(crash.DeltaVKmh)) return;
    cleanTimer = 0;
    EndNotificationNow();
}

void CleanRaceInRaceBonusController::UpdateInit(float deltaTime) {
    InRaceBonusController_Base::UpdateInit(deltaTime);
    // Being slow only pauses the timer, unlike in the speed bonus.
    if (playerVariables->speed->Value < settings->cleanRaceMinSpeedKmh) return;
    cleanTimer += deltaTime;
    if (cleanTimer < settings->cleanRaceSeconds) return;
    cleanTimer = 0;
    AddPoints(settings->cleanRacePoints);
}

void DifficultyInRaceBonusController::Init() {
    const float multiplier = settings->GetDifficultyMultiplier(ActiveRaceVariablesHolder_SO::Instance()->Difficulty());
    // Set directly and not through AddPoints, which would announce an award. 1.5 times 200 base
    // points gives 300.
    SetTotalPoints(RoundToInt(multiplier * static_cast<float>(settings->difficultyBasePoints)));
}
