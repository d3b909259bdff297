#include "race_ai/core/rival_driver.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "cars/catalogue/car_database.h"
#include "race_ai/police/police_pushes.h"

namespace RaceAI {

DriverPart::DriverPart(RivalDriver& driver) : driver(driver), tuning(driver.component.tuning) {}

void RivalDriver::Enable() {
    difficultyResolved = false;
    start.Reset();
    tactics.graceUntil = -1;
    lanes.Forget();
    if (!HasCar()) return;
    car.RememberAids();
    car.TakeControl();
    car.Measure();
    car.Locate();
    lanes.LocateStartingLane();
}

// The car stays under outside control.
void RivalDriver::Disable() {
    start.RestoreEngineTorque();
    ghost.RestoreAll();
    plow.EndAllPasses();
    if (HasCar()) car.RestoreAids();
}

void RivalDriver::OnModeChanged() {
    ghost.RestoreAll();
    plow.EndAllPasses();
    if (IsRival()) return;
    start.RestoreEngineTorque();
    start.Reset();
    tactics.graceUntil = -1;
}

void RivalDriver::ResolveDifficulty() {
    difficultyResolved = true;
    const auto& race = ActiveRaceVariablesHolder_SO::Instance();
    const auto& constants = RaceConstants_SO::Instance();
    const bool hasRace = race && race->PlayedRace, hasCar = race && race->SelectedCarDatabase();
    if (constants) common = constants->rivalCommon;
    if (constants && hasRace && hasCar) {
        difficulty04 = RivalDifficultyTable::Resolve04(constants->GetDifficulty04(
            race->PlayedRace->GameMode(), race->SelectedCarDatabase()->CarClass(), race->DifficultyWithStrengthDifference));
        row = constants->rivalDifficulty.Evaluate(difficulty04);
    } else {
        LogError(
            Format("[RivalAI] Zorluk çözülemedi, varsayılan satırla sürülüyor: constants={0}, holder={1}, "
                   "playedRace={2}, carDatabase={3}",
                   bool(constants), bool(race), hasRace, hasCar));
    }
    start.ApplyEngineTorque();
}

void RivalDriver::Step(float seconds) {
    if (!HasCar()) return;
    car.TakeControl();
    car.Locate();
    player.Look();
    if (!lanes.FindLaneOrWait()) return;
    if (IsRival() && !difficultyResolved) ResolveDifficulty();
    lanes.Advance(seconds);
    traffic.Look();
    if (IsRival()) Race(seconds);
    else Chase(seconds);
}

void RivalDriver::Race(float seconds) {
    component.JoinRaceRivals();
    ghost.Tick(seconds);
    gap.Tick(seconds);
    recovery.Tick(seconds);
    planner.MeasureAcceleration(seconds);
    player.FeelContact(seconds);
    impacts.AbsorbKnocks(seconds);
    assist.Apply(seconds);
    start.SyncWithPlayer();
    start.BoostTorque();
    start.ApplyLaunchAssist(seconds);
    speed.ApplyCatchUpAssist(seconds);
    lock.Tick(seconds);
    if (recovery.IsReversing()) recovery.Reverse();
    else Drive(seconds);
}

void RivalDriver::Chase(float seconds) {
    gap.Tick(seconds);
    recovery.Tick(seconds);
    guards.KeepUpright(seconds);
    guards.KeepFromSpinning(seconds);
    impacts.AbsorbPoliceScrape(seconds);
    assist.Apply(seconds);
    chaseSpeed.CountDownBrakeCheck(seconds);
    tactics.Tick(seconds);
    plow.Tick(seconds);
    chaseSpeed.Choose();
    start.SyncPoliceWithPlayer();
    if (respawn.RecoverWhenLost(seconds)) return;
    start.ApplyEngineTorque();
    chaseAssists.Brake(seconds);
    chaseAssists.CatchUp(seconds);
    if (recovery.IsReversing()) return recovery.Reverse();
    if (chaseAssists.ReverseToStandingPlayer() || chaseAssists.SlamBrakes()) return;
    Drive(seconds);
    if (Torvex_RivalAI::PoliceImpactForcesEnabled && !tactics.IsResetBraking() && !tactics.IsInGrace())
        PolicePushes(*this).Apply();
}

void RivalDriver::Drive(float seconds) {
    steering.Aim(seconds);
    const Pedals pedals = speed.Choose(seconds);
    float throttle = pedals.throttle, steer = steering.AsInput();
    if (IsRival() && player.contact.Any()) {  // a rival neither drives into the player nor drags him along
        throttle = std::min(throttle, common.playerContactThrottle);
        if (player.contact.right) steer = std::min(steer, common.playerContactSteerLimit);
        if (player.contact.left) steer = std::max(steer, -common.playerContactSteerLimit);
    }
    car.Drive(throttle, pedals.brake, steer);
    speed.ApplyBrakeAssist(seconds);
}

}  // namespace RaceAI
