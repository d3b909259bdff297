/*
 * Knocks traffic out of the police car's way shortly before they touch, while its role has it
 * going for the player. Tick first ends the passes that have run out, then decides whether it
 * plows, then looks for cars about to be hit. Each knock throws the car forward and aside and
 * opens a short pass during which the two go through each other.
 */
#include "race_ai/police/police_plow.h"

#include "presentation/impacts/impact_fx_system.h"
#include "race_ai/core/rival_driver.h"
#include "traffic/car/traffic_car.h"

namespace RaceAI {

bool PolicePlow::IsPlowing() const {
    const PoliceTactics& tactics = driver.tactics;
    const PlayerView& player = driver.player;
    if (!player || tactics.launching || tactics.IsResetBraking()) return false;
    if (driver.Profile().IsRearRole()) return tactics.following;
    return driver.Profile().IsFrontRole() && player.lead > player.HalfLengths() &&
           player.lead <= driver.Police().ramEngageDistance;
}

void PolicePlow::Tick(float seconds) {
    CountDown(absorbTimer, seconds);
    // Runs even when the car does not plow, or a knocked car would stay passable after the plowing
    // has ended.
    EndPassesUntil(Time::Now());
    active = IsPlowing();
    if (active) KnockWhatIsAboutToBeHit(seconds);
}

// Before the contact: a car that still follows its lane would stop the police car like a wall.
void PolicePlow::KnockWhatIsAboutToBeHit(float seconds) {
    constexpr float kLeadSteps = 3;
    const OwnCar& own = driver.car;
    const float speed = own.Velocity().Flat().Length();
    if (speed < 1) return;
    const Vector3 heading = FlatDirection(own.Velocity());
    for (const TrafficSighting& other : driver.traffic.Heeded()) {
        TrafficCar& car = *other.car;
        const float ahead = Dot(other.offset, heading);
        if (ahead <= 0 || std::abs(Dot(other.offset, RightOf(heading))) > own.HalfWidth() + car.HalfWidth) continue;
        const float closing = speed - std::max(0.f, car.CurrentSpeed()) * Dot(heading, car.transform->Forward());
        // The gap must close within three steps: at 20 m/s and 0.02 s, 1.2 m. An oncoming car
        // closes faster than the police car drives, but the reach is limited to the latter's own
        // speed.
        if (closing <= 0 || ahead - own.halfLength - car.HalfLength > kLeadSteps * seconds * std::min(closing, speed)) continue;
        car.PrepareForRearImpact(own.body->transform);
        // Asked only after the preparation, which may leave the car unsimulated; then it is not
        // knocked.
        if (car.IsPhysicallySimulated()) Knock(car);
    }
}

// Away from the player's side, so that the wreck is not thrown at him.
void PolicePlow::Knock(TrafficCar& car) {
    constexpr float kAbsorbTime = 0.4f, kPassTime = 0.6f, kForwardShare = 0.9f, kLateralSpeed = 9, kYawRate = 2;
    const OwnCar& own = driver.car;
    absorbTimer = kAbsorbTime;
    const float speed = own.Velocity().Flat().Length();
    const Vector3 heading = speed > 0.1f ? FlatDirection(own.Velocity()) : own.ahead, right = RightOf(heading);
    const Vector3 position = car.transform->Position();
    const float side =
        driver.player ? -Sign(Dot(right, driver.player.position - position)) : Sign(Dot(right, position - own.position));

    ImpactFxSystem::PolicePlow(own.body, car.Body(), position - heading * car.HalfLength);
    // At 40 m/s the wreck gets 36 forward and 9 to the side, so the police car still gains 4 m/s
    // on it. Without the pass below it would run into what it has just knocked away.
    car.ApplyPlowKnock(heading * speed * kForwardShare + right * side * kLateralSpeed, side * kYawRate);
    driver.ghost.SetPassesThrough(car, true);
    passes.push_back({&car, Time::Now() + kPassTime});
}

void PolicePlow::EndPassesUntil(double time) {
    std::erase_if(passes, [&](const Pass& pass) {
        // A car that no longer exists has no collision to restore; its entry is simply dropped.
        if (pass.until <= time && pass.car) driver.ghost.SetPassesThrough(*pass.car, false);
        return pass.until <= time;
    });
}

}  // namespace RaceAI
