#include "race_ai/driving/race_start.h"

#include "career/active_race/active_race_variables_holder.h"
#include "race_ai/core/rival_driver.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/engine.h"

namespace RaceAI {

namespace {

const BoolVariable* RaceStartedFlag() {
    const auto& race = ActiveRaceVariablesHolder_SO::Instance();
    return race ? race->isRaceStarted.Get() : nullptr;
}

}  // namespace

float StartPhaseCapKmh(float playerKmh, float playerLead, float wantedLead, bool raceStarted) {
    const float over = (wantedLead + playerLead) * 0.8f * kKmhPerMps;
    return std::max(0.f, playerKmh + (raceStarted ? Clamp(over, -15, 40) : std::min(over, 60.f)));
}

void RaceStart::Reset() {
    startTime.reset();
    synced = false;
}

bool RaceStart::HasRaceStarted() {
    const BoolVariable* started = RaceStartedFlag();
    return started && started->Value;
}

bool RaceStart::IsBeforeStart() const { return !startTime && RaceStartedFlag() && !HasRaceStarted(); }

bool RaceStart::IsLaunching(float duration) {
    if (!HasRaceStarted()) return !startTime;
    if (!startTime) startTime = Time::Now();
    return Time::Now() - *startTime < duration;
}

float RaceStart::SpeedCapKmh() {
    const PlayerView& player = driver.player;
    if (!RaceStartedFlag() || tuning.racePreStartHoldLeadMeters <= 0 || !player || !IsLaunching()) return kNoLimit;
    return StartPhaseCapKmh(player.speedKmh, player.lead, tuning.racePreStartHoldLeadMeters, HasRaceStarted());
}

void RaceStart::SyncOncePlayerRolls() {
    constexpr float kRollingKmh = 20;
    if (driver.player.speedKmh < kRollingKmh) return;
    driver.car.BringUpTo(driver.player.speedKmh);
    synced = true;
}

void RaceStart::SyncWithPlayer() {
    if (!tuning.raceLaunchSyncOnce || synced || !driver.player || !RaceStartedFlag()) return;
    if (HasRaceStarted()) synced = true;
    else SyncOncePlayerRolls();
}

void RaceStart::SyncPoliceWithPlayer() {
    if (!synced && driver.player && driver.guards.allWheelsGrounded && IsBeforeStart()) SyncOncePlayerRolls();
}

void RaceStart::BoostTorque() {
    float boost = 1;
    if (tuning.raceLaunchTorqueBoost > 1 && driver.player && IsLaunching() &&
        driver.player.speedKmh > Dot(driver.car.Velocity(), driver.lanes.RoadForward()) * kKmhPerMps) {
        const float elapsed = startTime ? static_cast<float>(Time::Now() - *startTime) : 0;
        boost = Remap(elapsed, 0, tuning.raceStartLaunchDuration, tuning.raceLaunchTorqueBoost, 1);
    }
    if (std::abs(boost - torqueBoost) < 0.01f) return;
    torqueBoost = boost;
    ApplyEngineTorque();
}

void RaceStart::ApplyLaunchAssist(float seconds) {
    if (!driver.player || tuning.raceLaunchMatchAcceleration <= 0 || !driver.speed.MayBePushed() || !IsLaunching()) return;
    driver.speed.PushTowards(driver.player.speedKmh + tuning.raceLaunchMaxSpeedOverPlayerKmh,
                             tuning.raceLaunchMatchAcceleration * seconds);
}

void RaceStart::ApplyEngineTorque() {
    if (!driver.HasCar() || !driver.car.controller->Engine()) return;
    const Ref<Torvex_Engine>& present = driver.car.controller->Engine();
    if (present != engine || !Approximately(present->maximumTorqueAsNM, writtenTorque)) {  // somebody else has set it
        engine = present;
        ownTorque = present->maximumTorqueAsNM;
    }
    const float factor = driver.IsPolice() ? driver.Profile().EngineTorqueMultiplier
                                           : torqueBoost * std::max(0.1f, driver.row.engineTorqueMultiplier);
    engine->maximumTorqueAsNM = writtenTorque = ownTorque * factor;
}

void RaceStart::RestoreEngineTorque() {
    torqueBoost = 1;
    if (engine && Approximately(engine->maximumTorqueAsNM, writtenTorque)) engine->maximumTorqueAsNM = ownTorque;
    engine = nullptr;
}

}  // namespace RaceAI
