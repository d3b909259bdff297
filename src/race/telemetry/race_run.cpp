/*
 * Follows one race from its start until it is closed and gathers what its reports need. Building a
 * run takes a first picture of the scene, the row and the device, puts a probe on the car and
 * subscribes to the game's events. From then on the probe hands over frames and collisions, and
 * both they and the events end up in the telemetry's counters and, where there are any, its
 * segments. Closing cuts off these sources first and then fills in the final values, which are not
 * valid before.
 */
#include "race/telemetry/race_run.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/race.h"
#include "career/track.h"
#include "cars/catalogue/car_database.h"
#include "engine/app/loop.h"
#include "engine/physics/collision.h"
#include "engine/platform/counter.h"
#include "engine/services/device.h"
#include "engine/storage/encoding.h"
#include "foundation/events/hubs.h"
#include "race/scoring/in_race_bonus_controller_base.h"
#include "race/scoring/risk_score_controller.h"
#include "race/track/car_check_point_controller.h"
#include "services/analytics/analytics_device_signals.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(RaceRunProbe) {}

namespace {

// Drops the height: the second coordinate is the world's z.
Vector2 FromAbove(const Transform& car) { return {car.Position().x, car.Position().z}; }
const ActiveRaceVariablesHolder_SO& RaceVariables() { return *ActiveRaceVariablesHolder_SO::Instance(); }
bool IsChase() { return RaceVariables().PlayedRace->GameMode() == GameMode::EscapeFromPolice; }

// Null without a main opponent and in a chase, where the other cars are police; the run then
// measures no rival.
Ref<Transform> ComparedRival() {
    const Ref<AICarHolder> opponent = MainOpponent();
    return opponent && !IsChase() ? opponent->carDatabase->RuntimeTransform : nullptr;
}

// The race must already have its player's car, with a checkpoint controller below it, since both
// are used unchecked. The police counted here are those present at the start; later ones come
// through the event for late police cars.
RaceRunTelemetry::Start StartOfRun(int position) {
    const Transform& player = *RaceVariables().PlayerTransform();
    const Ref<Transform> rival = ComparedRival();
    return {.route = RaceVariables().trackSo->aiRoute,
            .checkpointCount = player.GetInChildren<CarCheckPointController>(true)->TotalCheckpointCount(),
            .player = FromAbove(player),
            .rival = rival ? std::optional(FromAbove(*rival)) : std::nullopt,
            .position = position,
            .police = IsChase() ? RaceVariables().OpponentCars.Count() : 0};
}

RaceRunDevice DeviceNow() {
    const PowerState power = Device::Get().Power();
    // A full battery counts as charging.
    const bool isCharging = power == PowerState::Charging || power == PowerState::Full;
    // Charging is 1 or 0, and -1 when the state tells neither. The shift by 20 turns bytes into
    // whole megabytes, rounded down: 1,572,864 gives 1. A counter that can't be read gives 0.
    return {.GraphicsTier = AnalyticsDeviceSignals::GraphicsTier(),
            .Battery = Device::Get().BatteryLevel(),
            .Charging = isCharging                         ? 1
                        : power == PowerState::Discharging ? 0
                                                           : -1,
            .MemoryMegabytes = Counter::Read("Total Used Memory").value_or(0) >> 20};
}

}  // namespace

// Members are set in the order of their declaration, and Telemetry and Row both read Sources, so
// it must stay declared before them. The row has no event yet and is replaced when the run is
// closed.
RaceRun::RaceRun()
    : Id(RandomId().substr(0, 8)),
      CarId(RaceVariables().SelectedCarDatabase()->id),
      Sources(RaceRunSources::OfScene()),
      Telemetry(StartOfRun(Sources.player->position->Value)),
      DeviceAtStart(DeviceNow()),
      Row(BuildRow({}, Sources)),
      playerRoot(RaceVariables().PlayerTransform()),
      rivalRoot(ComparedRival()) {
    // The probe sits on the object of the rigid body because that is where collisions are
    // delivered. One left by an earlier run is used again and now points here.
    playerRoot->GetInChildren<RigidBody>(true)->object->GetOrAdd<RaceRunProbe>()->run = this;
    Listen();
}

void RaceRun::Listen() {
    const auto hear = [this](auto& event, auto listener) { subscriptions.Add(event, {this, listener}); };
    // Makes a listener out of a counter that takes no arguments, whatever the event passes.
    const auto count = [&](auto& event, void (RaceRunTelemetry::*counter)()) {
        hear(event, [this, counter](auto...) { (Telemetry.*counter)(); });
    };
    count(RaceHub::OnResetPlayerCar, &RaceRunTelemetry::OnReset);
    count(RaceHub::OnPlayerCarCrash, &RaceRunTelemetry::OnCrash);
    count(InGameHub::OnPlayerNearMiss, &RaceRunTelemetry::OnNearMiss);
    count(InGameHub::OnPlayerTradingPaint, &RaceRunTelemetry::OnTradingPaint);
    count(InGameHub::OnPlayerBustedByPolice, &RaceRunTelemetry::OnBusted);
    count(CarHub::OnLatePoliceCarSpawned, &RaceRunTelemetry::OnPolice);
    // The event carries a flag, and nitro counts just when it is true.
    hear(RaceHub::OnPlayerCarUseNitro, [this](bool used) {
        if (used) Telemetry.OnNitro();
    });
    hear(InGameHub::OnPlayerCollisionImpact, [this](float, float relativeKmh, float, bool) { Telemetry.OnImpact(relativeKmh); });
    hear(InGameHub::OnInRaceBonusAwarded, [this](auto bonus, int points) { Telemetry.OnBonus(bonus->BonusType(), points); });
    hear(RaceHub::OnCheckPointPassed, [this](auto car, int index) { OnCheckPointPassed(car, index); });
    hear(RaceHub::OnRaceIsOverForCar, [this](auto car, auto time) { OnCarRaceOver(car, time->Value); });
    hear(InGameHub::OnRiskScoreComboHit, [this](InGameBonusType, int, bool drivesCombo) {
        if (drivesCombo) Telemetry.OnComboHit();
    });
    // Going to the background counts, coming back does not.
    hear(Loop::OnPause, [this](bool paused) {
        if (paused) Telemetry.OnBackgrounded();
    });
}

void RaceRun::Tick() {
    const ActiveCarDravikVariablesHolder_SO& car = *Sources.player;
    const Ref<RiskScoreController> risk = RiskScoreController::Instance();
    // Frames keep coming after the car's race is over, until the run is closed; Driving tells the
    // two stretches apart.
    Telemetry.Tick({.DeltaTime = Time::Delta(),
                    .UnscaledDeltaTime = Time::UnscaledDelta(),
                    .Driving = !car.isRaceOverForThisCar->Value,
                    .SpeedKmh = car.speed->Value,
                    .Throttle = car.throttleInput->Value,
                    .Brake = car.brakeInput->Value,
                    .Steer = car.steerInput->Value,
                    .Position = car.position->Value,
                    .Drafting = car.isDrafting->Value,
                    .ComboActive = risk && risk->IsComboActive(),
                    .ThermalLevel = AnalyticsDeviceSignals::ThermalLevel(),
                    .ThermalSignal = AnalyticsDeviceSignals::ThermalSignal(),
                    .MemoryBrake = AnalyticsDeviceSignals::MemoryBrakeEngaged()});
    // Remembered each frame so that Close can work from the last place seen instead of asking the
    // transforms.
    PlayerXz = FromAbove(*playerRoot);
    if (rivalRoot) RivalXz = FromAbove(*rivalRoot);
}

void RaceRun::OnPlayerCollision(const Collision& collision) {
    const auto [last, isFirst] = lastContactTime.try_emplace(collision.collider->Id(), Time::Now());
    // The time is renewed even by a touch that is ignored, so a chain of touches counts once
    // however long it lasts. Touches at 10.0, 10.4 and 10.8 s are one; the next at 11.4 s counts
    // again, being 0.6 s after the last.
    if (!isFirst && Time::Now() - std::exchange(last->second, Time::Now()) < ContactGapSeconds) return;

    // Below 0.5 the normal leans more than 60 degrees from upright, so flat ground and mild slopes
    // don't count.
    const auto isSteep = [](const ContactPoint& contact) { return std::abs(contact.normal.y) < 0.5f; };  // not the road
    // No body means fixed scenery, where one steep contact is enough for a wall hit. A body with a
    // proxy controller below it is an opponent, and what remains is traffic.
    if (!collision.body) {
        if (std::ranges::any_of(collision.contacts, isSteep)) Telemetry.OnWallHit();
    } else if (collision.body->GetInChildren<DravikProxyControllerBase>()) {
        Telemetry.OnOpponentHit();
    } else {
        Telemetry.OnTrafficHit();
    }
}

void RaceRun::OnCheckPointPassed(const Ref<Transform>& car, int index) {
    if (!Telemetry.Segments) return;
    const float seconds = RaceVariables().raceTimeAsSeconds->Value;
    // Cars are told apart by the roots kept at the start; a car that is neither is passed over.
    if (car == playerRoot) Telemetry.Segments->OnPlayerCheckpoint(index, seconds, Sources.player->position->Value);
    else if (car == rivalRoot) Telemetry.Segments->OnRivalCheckpoint(index, seconds);
}

void RaceRun::OnCarRaceOver(const Ref<Transform>& car, float seconds) {
    if (!Telemetry.Segments) return;
    if (car == playerRoot) Telemetry.Segments->OnPlayerEnd(FromAbove(*car), seconds, Sources.player->position->Value);
    else if (car == rivalRoot) Telemetry.Segments->OnRivalEnd(FromAbove(*car), seconds);
}

void RaceRun::Close(std::string_view event) {
    // Comes first, so that no event changes the counters while the final values are read.
    StopListening();
    // The probe may stay on the car after the run; without its pointer it does nothing.
    if (const Ref<RaceRunProbe> probe = playerRoot ? playerRoot->GetInChildren<RaceRunProbe>(true) : nullptr)
        probe->run = nullptr;
    // Replaces the whole row, so what telemetry adds has to be set after it.
    Row = BuildRow(event, Sources);
    Row.AverageFps = Telemetry.AverageFps();
    Row.TrafficContacts = Telemetry.trafficHits;
    Row.OpponentContacts = Telemetry.opponentHits;
    Busted = RaceVariables().EndedByPoliceBust;
    Damage = Sources.player->carTotalDamage->Value;
    DeviceAtEnd = DeviceNow();

    const float seconds = RaceVariables().raceTimeAsSeconds->Value;
    // Also ends the segments of a car that never reached the finish, at its last place and the
    // present race time. A run closed before its first frame has no place to give and skips this.
    if (Telemetry.Segments && PlayerXz) Telemetry.Segments->OnPlayerEnd(*PlayerXz, seconds, Row.Position);
    if (Telemetry.Segments && RivalXz) Telemetry.Segments->OnRivalEnd(*RivalXz, seconds);
}

void RaceRunProbe::Update() {
    if (run) run->Tick();
}

void RaceRunProbe::OnCollisionEnter(const Collision& collision) {
    if (run) run->OnPlayerCollision(collision);
}
