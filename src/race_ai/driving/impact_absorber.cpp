#include "race_ai/driving/impact_absorber.h"

#include "race_ai/core/rival_driver.h"
#include "vehicle/driving/inputs.h"

namespace RaceAI {

namespace {

constexpr float kAbsorbFromKmh = 60, kGuardFromKmh = 10;
constexpr float kRunawayDeg = 35, kUnstableDeg = 15;
constexpr float kUnstableGuardTime = 0.4f;  // s

}  // namespace

bool ImpactAbsorber::IsFastAndClearOfPlayer() const { return driver.car.SpeedKmh() > kAbsorbFromKmh && !driver.player.IsNear(); }
Vector3 ImpactAbsorber::VelocityJump() const { return driver.car.Velocity() - driver.car.pushed - last->unpushed; }

void ImpactAbsorber::Remember(bool qualifies) {
    last.reset();
    if (qualifies) last = Motion{driver.car.Velocity() - driver.car.pushed, driver.car.YawRate()};
}

void ImpactAbsorber::AbsorbKnocks(float seconds) {
    const bool qualifies = tuning.raceImpactLateralThreshold > 0 && IsFastAndClearOfPlayer();
    if (qualifies && last) {
        if (driver.traffic.IsTouching()) TakeKnock();
        const bool scrapes = IsGuarding() || driver.traffic.SideContacts(FlatDirection(driver.car.right)).Any();
        if (tuning.raceScrapeMaxDeceleration > 0 && scrapes && !driver.traffic.IsCloseAhead())
            GiveBackScrape(tuning.raceScrapeMaxDeceleration, seconds);
    }
    const bool moving = driver.car.Velocity().Length() * kKmhPerMps > kGuardFromKmh;
    const bool runaway = moving && std::abs(driver.lanes.headingErrorDeg) > kRunawayDeg;
    if (runaway) spinGuardTimer = std::max(spinGuardTimer, kUnstableGuardTime);
    if (driver.player.IsNear()) antiRollTimer = 1;
    const bool shaken = IsGuarding() || antiRollTimer > 0;
    CountDown(antiRollTimer, seconds);

    if (IsGuarding() && moving && (runaway || !driver.player.IsNear())) GuardSpin(seconds);
    else spinGuardTimer = 0;
    if (shaken && moving && IsTilted()) KeepFromRolling(seconds);
    Remember(qualifies);
}

void ImpactAbsorber::AbsorbPoliceScrape(float seconds) {
    const bool qualifies = IsFastAndClearOfPlayer();
    auto scrapes = [&] {
        return driver.traffic.SideContacts(FlatDirection(driver.car.right)).Any() && !driver.traffic.IsCloseAhead();
    };
    if (qualifies && last && (driver.plow.IsAbsorbing() || scrapes())) GiveBackScrape(0, seconds);
    Remember(qualifies);
}

void ImpactAbsorber::TakeKnock() {
    OwnCar& car = driver.car;
    spinGuardTimer = tuning.raceSpinGuardTime;
    const Vector3 right = FlatDirection(car.right);
    car.AddVelocityChange(right * -Excess(Dot(VelocityJump(), right), tuning.raceImpactLateralThreshold) *
                          tuning.raceImpactAbsorb);
    car.SetYawRate(car.YawRate() -
                   Excess(car.YawRate() - last->yawRate, tuning.raceImpactYawThreshold) * tuning.raceImpactAbsorb);
}

void ImpactAbsorber::GiveBackScrape(float allowedDeceleration, float seconds) {
    constexpr float kBrakingFrom = 0.1f, kBrakingDeceleration = 25;
    if (driver.car.inputs->brakeInput >= kBrakingFrom) allowedDeceleration = kBrakingDeceleration;
    const Vector3 road = driver.lanes.FlatRoadForward();
    const float lost = -Dot(VelocityJump(), road) - allowedDeceleration * seconds;
    if (lost > 0) driver.car.AddVelocityChange(road * lost);
}

// Pulls the car's turning to that of the road, plus what brings its nose back.
void ImpactAbsorber::GuardSpin(float seconds) {
    constexpr float kDeadbandDeg = 3, kHeadingGain = 4, kMostYawRate = 3;
    OwnCar& car = driver.car;
    const LaneTracker& lanes = driver.lanes;
    if (std::abs(lanes.headingErrorDeg) > kUnstableDeg || IsTilted())
        spinGuardTimer = std::max(spinGuardTimer, kUnstableGuardTime);
    spinGuardTimer -= seconds;

    const float wantedDeg =
        lanes.RoadYawRateDeg(driver.steering.RoadYawWindow()) + kHeadingGain * Excess(lanes.headingErrorDeg, kDeadbandDeg);
    const float pull = Clamp01(1 - std::exp(-tuning.raceSpinGuardDamping * seconds));
    car.SetYawRate(Lerp(car.YawRate(), Clamp(wantedDeg * kToRadians, -kMostYawRate, kMostYawRate), pull));
    if (driver.moves.IsMove(driver.gap.lateral - driver.scan.ownLateral) || driver.traffic.IsTouching()) return;
    const Vector3 across = RightOf(lanes.FlatRoadForward());
    car.AddVelocityChange(across * -Dot(car.Velocity(), across) * pull);
}

bool ImpactAbsorber::IsTilted() const {
    return tuning.raceAntiRollStartDeg > 0 && Angle(driver.car.up, Vector3::Up()) > tuning.raceAntiRollStartDeg;
}

void ImpactAbsorber::KeepFromRolling(float seconds) {
    OwnCar& car = driver.car;
    car.AccelerateTurn(Cross(car.up, Vector3::Up()) * tuning.raceAntiRollTorque);
    const Vector3 spin = car.body->AngularVelocity(), yaw = Project(spin, car.up);
    car.body->SetAngularVelocity(yaw + (spin - yaw) * std::exp(-tuning.raceAntiRollDamping * seconds));
}

}  // namespace RaceAI
