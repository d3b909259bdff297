/*
 * Runs the race clock and ends the race when a countdown is used up. UpdateInit advances the
 * shared race time and passes a spent countdown to OnTimeUp, which leaves the decision to the
 * continue manager: its answer comes back as EndRaceOnTimeEnd or ContinueAfterTimeUp. InitAwake
 * must run first, since it fetches the shared variables that the other methods use.
 */
#include "race/core/race_time_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/constants/race_rules.h"
#include "foundation/events/hubs.h"
#include "race/core/car_race_position_calculator.h"
#include "race/core/race_continue.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/game_mode_manager.h"
#include "race/objectives/objectives.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(RaceTimeManager) {}

void RaceTimeManager::InitAwake() {
    referenceManagerRacingSystem = ReferenceManager_RacingSystem::Instance();
    const ActiveRaceVariablesHolder_SO& race = *referenceManagerRacingSystem->activeRaceVariablesHolder;
    raceTimeAsSeconds = race.raceTimeAsSeconds;
    raceTimeAsSeconds->Value = 0;
    isMultiplayer = race.IsMultiPlayer;
    BonusSeconds = 0;
    isRaceOverEventSent = isObjectiveStatesFinalized = IsTimeEnded = false;
    ResetRaceFinishTimersOfAllCars();
}

void RaceTimeManager::ResetRaceFinishTimersOfAllCars() {
    const auto reset = [](const Ref<ActiveCarDravikVariablesHolder_SO>& car) {
        car->raceFinishTime->Value = 0;
        car->calculatedRaceFinishTime->Value = 0;
        car->isRaceOverForThisCar->Value = false;
    };
    // The drift score is cleared for the player alone, the finish data for the rivals' holders as
    // well.
    referenceManagerRacingSystem->playerActiveCarDravikValuesHolder->finalDriftScore->Value = 0;
    reset(referenceManagerRacingSystem->playerActiveCarDravikValuesHolder);
    std::ranges::for_each(referenceManagerRacingSystem->aiActiveCarDravikValuesHolderList, reset);
}

void RaceTimeManager::OnEnableInit() {
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&RaceTimeManager::OnRaceStarted>(this));
    subscriptions.Add(InGameHub::OnFinalizeObjectiveStates, Bind<&RaceTimeManager::OnFinalizeObjectiveStates>(this));
}

void RaceTimeManager::OnRaceStarted() {
    isRaceStarted = true;
    if (!isMultiplayer) raceStartTime = Time::Now();
}

float RaceTimeManager::CurrentTime() const {
    return countBackwards ? endTimer - raceTimeAsSeconds->Value : raceTimeAsSeconds->Value;
}

void RaceTimeManager::SetAsBackwardsTimer(float targetSeconds) {
    // Measured from the start of the race, not from this call: 60 set when 20 s are gone leaves
    // 40.
    endTimer = targetSeconds;
    countBackwards = true;
}

void RaceTimeManager::UpdateInit(float) {
    if (isObjectiveStatesFinalized) return;
    // Read before the clock moves on, so time is up one update after it is passed. With endTimer
    // at 60, an update from 59.99 to 60.01 does nothing more; the next one sees -0.01 and calls
    // OnTimeUp.
    const bool hadRunOut = countBackwards && CurrentTime() < 0;
    if (isRaceStarted) raceTimeAsSeconds->Value = static_cast<float>(Time::Now() - raceStartTime);
    if (hadRunOut && !isRaceOverEventSent && !referenceManagerRacingSystem->IsPlayerRaceOver()) OnTimeUp();
}

void RaceTimeManager::OnTimeUp() {
    RaceContinueManager& continues = *referenceManagerRacingSystem->gameModeManager->RaceContinue;
    if (continues.IsOfferActive()) return;  // should the player take that one, his time is up all the same
    // Set before the call, so that if ContinueAfterTimeUp runs from within it, the flag it lowers
    // stays down.
    isRaceOverEventSent = true;
    continues.OfferOrFail(RaceContinueReason::TimeUp, Bind<&RaceTimeManager::EndRaceOnTimeEnd>(this),
                          Bind<&RaceTimeManager::ContinueAfterTimeUp>(this));
}

void RaceTimeManager::EndRaceOnTimeEnd() {
    const ReferenceManager_RacingSystem& scene = *referenceManagerRacingSystem;
    IsTimeEnded = true;
    scene.activeRaceVariablesHolder->GameOverCameraType = GameOverCamType::LAST_CAR_POSITION;  // the finish may be far off
    if (const auto timeTrial = scene.activeRaceVariablesHolder->PlayedRace->GetObjectiveByType<TimeTrialObjective>())
        timeTrial->FailTerminally();

    const auto racing = scene.carRacePositionCalculator->Positions();  // a copy: each of them leaves the list
    for (const auto& car : racing)
        if (car->carTransform && !car->isRaceOverForCar->Value) RaceHub::RaceIsOverForCar(car->carTransform, raceTimeAsSeconds);
    // Covers a player whom the loop has not finished, and the test keeps his race from being ended
    // twice.
    if (scene.activeRaceVariablesHolder->PlayerTransform() && !scene.IsPlayerRaceOver()) scene.EndRaceForPlayer();
}

void RaceTimeManager::ContinueAfterTimeUp() {
    const Ref<RaceContinueRequest>& request = referenceManagerRacingSystem->gameModeManager->RaceContinue->ActiveRequest;
    // The bonus can be read only while the request still stands. Without one it is 0, the
    // countdown stays below zero and OnTimeUp follows again.
    const float bonus = request && request->Offer ? request->Offer->bonusSeconds : 0;
    isRaceOverEventSent = false;
    BonusSeconds += bonus;
    // Moves the end, not the clock: with 60.01 s gone and endTimer at 60, a bonus of 15 makes it
    // 75 and leaves 14.99.
    AddTime(bonus);
}
