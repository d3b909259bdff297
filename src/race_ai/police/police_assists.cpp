/*
 * Adds direct velocity changes along the road to what engine and brakes do, and in two special
 * cases takes over the pedals itself. Brake only takes away speed above the goal and CatchUp only
 * adds what is missing below it, so neither pushes past its goal. Both need the wheel count that
 * PoliceGuards::KeepUpright refreshes. The pedal methods suspend the normal speed control when
 * they act and answer true, so that the caller knows the pedals are taken.
 */
#include "race_ai/police/police_assists.h"

#include "race_ai/core/rival_driver.h"

namespace RaceAI {

bool PoliceAssists::HasGrip() const { return driver.guards.groundedWheels >= 2; }

void PoliceAssists::Brake(float seconds) {
    const Vector3 road = driver.lanes.RoadForward();
    const float goal = std::max(0.f, std::min(driver.chaseSpeed.targetKmh, driver.speed.curveLimitKmh)) / kKmhPerMps;
    const float excess = Dot(driver.car.Velocity(), road) - goal;
    // Capped by the excess, so the last step lands on the goal instead of below it. With 5 m/s²
    // and steps of 0.02 s at most 0.1 m/s goes per step.
    if (HasGrip() && excess > 0)
        driver.car.AddVelocityChange(road * -std::min(excess, driver.Police().brakeAssistDeceleration * seconds));
}

void PoliceAssists::CatchUp(float seconds) {
    // Taken out and zeroed first, so that a step which returns early makes the next push build up
    // from nothing again.
    const float last = std::exchange(lastAcceleration, 0);
    if (!driver.player || driver.chaseSpeed.brakesHard || !driver.speed.MayBePushed() || !HasGrip()) return;
    const Vector3 road = driver.lanes.RoadForward();
    const float speed = Dot(driver.car.Velocity(), road);
    const float missing = std::min({CatchUpGoalKmh(), driver.chaseSpeed.targetKmh, driver.speed.targetKmh}) / kKmhPerMps - speed;
    if (speed < -0.5f || missing <= 0) return;

    float acceleration = CatchUpAcceleration(speed) * driver.traffic.Clearance(driver.car.forward);
    // With a jerk of 10 and steps of 0.02 s the push grows by at most 0.2 m/s² per step. A launch
    // skips this and gets its full push at once.
    if (const float jerk = driver.Police().catchUpAssistJerk; jerk > 0 && !driver.tactics.launching)
        acceleration = std::min(acceleration, last + jerk * seconds);
    // The cap closes exactly the missing speed in this step. The capped value is what is kept, so
    // the next ramp goes on from the push really given.
    lastAcceleration = std::min(acceleration, missing / seconds);
    driver.car.AddVelocityChange(road * lastAcceleration * seconds);
}

float PoliceAssists::CatchUpGoalKmh() const {
    constexpr float kAtItsPlaceKmh = 5;
    const PoliceSpeed& chase = driver.chaseSpeed;
    const float playerKmh = driver.player.speedKmh;
    if (!driver.tactics.launching) return playerKmh + chase.CatchUpOverKmh();
    if (driver.start.IsBeforeStart()) return playerKmh;
    // After the start, a launching car far behind its place gets the full surplus; near it, only 5
    // km/h over the player, so that it closes the rest gently.
    return playerKmh + (chase.BehindPlace() > driver.Police().catchUpStartDistance ? chase.CatchUpOverKmh() : kAtItsPlaceKmh);
}

float PoliceAssists::CatchUpAcceleration(float speed) const {
    const PoliceCommonSettings& police = driver.Police();
    if (driver.tactics.launching) return driver.guards.allWheelsGrounded ? driver.Profile().LaunchMatchAcceleration() : 0;
    const float behind = InverseLerp(police.catchUpStartDistance, police.catchUpFullDistance, driver.chaseSpeed.BehindPlace());
    float acceleration =
        std::max(police.accelerationAssist,
                 behind * Lerp(police.catchUpAcceleration, police.catchUpFarAcceleration, driver.chaseSpeed.FarBehind()));
    if (driver.Profile().IsFrontRole() && driver.player.lead < 0 && !driver.respawn.IsVisible(driver.car.position))
        acceleration *= police.offscreenCatchUpAccelerationMultiplier;
    // Behaves like an engine of constant power: with a limit of 100 km/h, at 200 km/h half of the
    // push is left. The floor of 1 m/s avoids dividing by zero at a standstill.
    if (police.catchUpAssistPowerSpeedKmh > 0)
        acceleration *= std::min(1.f, police.catchUpAssistPowerSpeedKmh / kKmhPerMps / std::max(1.f, speed));
    return acceleration * driver.assist.FadeIn(driver.car.forward);
}

bool PoliceAssists::ReverseToStandingPlayer() {
    const PoliceCommonSettings& police = driver.Police();
    const PoliceTactics& tactics = driver.tactics;
    if (!police.enableReverseApproach || !driver.player || driver.player.speedKmh > police.reverseApproachPlayerMaxSpeedKmh)
        return false;
    // How far it stands in front of its place, less the start distance: 20 m in front with a start
    // distance of 8 leaves 12.
    const float beyond = -driver.chaseSpeed.BehindPlace() - police.reverseApproachStartDistance;
    if (beyond <= 0 || driver.lanes.IsMisaligned() || tactics.launching || tactics.IsResetBraking()) return false;

    driver.recovery.Clear();
    driver.speed.Suspend();
    BackUp(beyond);
    return true;
}

// In reverse the brake drives and the throttle brakes. While it rolls, its tail swings over into the player's lane: traffic would
// come to stand behind it in any other.
void PoliceAssists::BackUp(float beyond) {
    constexpr float kSlowestKmh = 5, kRamp = 25, kFullPedalKmh = 10, kToleranceKmh = 3, kFullLockDeg = 25;
    constexpr float kSwingDegPerMetre = 8, kMostSwingDeg = 30;
    constexpr float kEngagedKmh = 4;  // until then the gearbox takes only a firm brake for the wish to go backwards
    const float kmh = -Dot(driver.car.Velocity(), driver.car.forward) * kKmhPerMps;
    // The speed is positive going backwards. Wanting 15 km/h and rolling at 9, it misses 6, which
    // gives 0.6 of the brake pedal; at 19 it is 4 too fast, so the brake is released and half
    // throttle slows it.
    const float missingKmh = Lerp(kSlowestKmh, driver.Police().reverseApproachMaxSpeedKmh, beyond / kRamp) - kmh;
    const float aside = Dot(driver.player.offset, RightOf(driver.lanes.RoadForward()));  // m that he is to its right
    // A player 2 m to the side asks for 16 degrees, and from 3.75 m on the swing stays at 30. The
    // last factor keeps it at 0 until the car rolls.
    const float swingDeg = Clamp(aside * kSwingDegPerMetre, -kMostSwingDeg, kMostSwingDeg) * Clamp01(kmh / kSlowestKmh);
    driver.steering.value = -Clamp((driver.lanes.headingErrorDeg - swingDeg) / kFullLockDeg, -1, 1);
    driver.car.Drive(missingKmh < -kToleranceKmh ? 0.5f : 0, kmh < kEngagedKmh ? 1 : Clamp01(missingKmh / kFullPedalKmh),
                     driver.steering.value);
}

bool PoliceAssists::SlamBrakes() {
    constexpr float kToleranceKmh = 3;
    // The tolerance keeps it from slamming for a small excess near the target; below it the pedals
    // are left to the other parts.
    if (!driver.chaseSpeed.brakesHard || driver.car.SpeedKmh() <= driver.chaseSpeed.targetKmh + kToleranceKmh) return false;
    driver.speed.Suspend();
    driver.car.Drive(0, 1, driver.steering.AsInput());
    return true;
}

}  // namespace RaceAI
