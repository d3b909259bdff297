#include "race_ai/driving/physics_assist.h"

#include "race_ai/core/rival_driver.h"

namespace RaceAI {

float PhysicsAssist::FadeIn(Vector3 along) const {
    const float from = tuning.physicsAssistFadeStartSpeedKmh;
    return InverseLerp(from, std::max(tuning.physicsAssistFullSpeedKmh, from + 0.1f),
                       std::abs(Dot(driver.car.Velocity(), along)) * kKmhPerMps);
}

bool PhysicsAssist::IsPressing() const { return driver.IsPolice() && driver.player && driver.tactics.IsPressing(); }

void PhysicsAssist::Apply(float seconds) {
    if (!driver.lanes.Beside()) return;
    const LanePlace& lane = *driver.lanes.Beside();
    OwnCar& car = driver.car;
    const Vector3 right = lane.Right();
    const bool rival = driver.IsRival();

    const Sides touched = rival ? driver.traffic.SideContacts(right) | driver.player.contact : Sides();
    const float wanted = touched.Allow(rival ? RivalLateralSpeed(lane) : PoliceLateralSpeed(lane));
    const float strength = FadeIn(lane.forward);
    const float aligned = TurnNose(lane, wanted, strength);

    float acceleration = tuning.maxLateralAcceleration * driver.planner.Agility();
    if (IsPressing()) acceleration = driver.Profile().PitPressStrength * 8;
    if (!rival && driver.guards.IsSideLifted()) acceleration = 0;
    const float change = Clamp(aligned * (wanted - Dot(car.Velocity(), right)), -acceleration * seconds, acceleration * seconds);
    car.AddVelocityChange(right * strength * touched.Allow(change));

    if (rival && driver.recovery.IsReversing()) car.Accelerate(car.right * Sign(driver.steering.value) * tuning.unstickPushForce);
}

// Answers how well the nose points already: 1, down to 0 at the largest crab angle.
float PhysicsAssist::TurnNose(const LanePlace& lane, float lateralSpeed, float strength) {
    const float forwardSpeed = std::max(1.f, Dot(driver.car.Velocity(), lane.forward));
    const float crabDeg =
        Clamp(std::atan2(lateralSpeed, forwardSpeed) * kToDegrees, -tuning.maxCrabAngleDeg, tuning.maxCrabAngleDeg);
    const float errorDeg = DeltaAngle(0, FlatAngle(driver.car.forward, lane.forward) + crabDeg);
    driver.car.AccelerateTurn(Vector3::Up() * strength * errorDeg * kToRadians * tuning.yawAssistTorque);
    return 1 - InverseLerp(0, tuning.maxCrabAngleDeg, std::abs(errorDeg));
}

float PhysicsAssist::RivalLateralSpeed(const LanePlace& lane) const {
    const float actual = lane.LateralOf(driver.car.position), missing = driver.gap.lateral - actual;
    if (driver.planner.IsTracked()) return PlannedLateralSpeed(actual);
    const bool approaching = missing * Dot(driver.car.Velocity(), lane.Right()) >= 0;
    const float cap = approaching ? driver.planner.LateralSpeedCap(std::abs(missing)) : tuning.maxLateralSpeed;
    return Clamp(missing * tuning.lateralVelocityGain, -cap, cap);
}

float PhysicsAssist::PlannedLateralSpeed(float actual) const {
    const RacePlanner& planner = driver.planner;
    const auto [lateral, speed] = planner.plan.LateralAt(planner.PlanAge());
    const float wanted = speed + (lateral - actual) * tuning.lateralVelocityGain;
    const float missing = planner.plan.SegmentAt(planner.PlanAge()).to - actual;
    const float cap = wanted * missing > 0 ? planner.LateralSpeedCap(std::abs(missing)) : tuning.maxLateralSpeed;
    return Clamp(wanted, -cap, cap);
}

float PhysicsAssist::PoliceLateralSpeed(const LanePlace& lane) const {
    constexpr float kPressClosingSpeed = 2.5f;
    const PoliceTactics& tactics = driver.tactics;
    const PlayerView& player = driver.player;
    if (IsPressing())
        return Dot(player.velocity, lane.Right()) +
               kPressClosingSpeed * driver.Profile().PitPressStrength * Sign(Dot(player.offset, lane.Right()));
    float cap = tuning.maxLateralSpeed;
    if (tactics.HasLaneTarget()) cap = std::min(cap, tactics.LaneTargetSpeed());
    else if (driver.Police().slalomLateralSpeed > 0) cap = std::min(cap * tactics.EvasionScale(), driver.moves.SweptSpeed() + 1);
    const float wanted =
        Clamp((driver.gap.lateral - lane.LateralOf(driver.car.position)) * tuning.lateralVelocityGain, -cap, cap);
    return player ? NearPlayer(lane, wanted) : wanted;
}

// Near the player a police car closes on him sideways only as fast as its profile allows; right behind him it moves as he does.
float PhysicsAssist::NearPlayer(const LanePlace& lane, float wanted) const {
    constexpr float kWindow = 6, kTrackWindow = 3, kBlendGap = 8, kMostTrackingSpeed = 15;
    const PoliceTactics& tactics = driver.tactics;
    const PlayerView& player = driver.player;
    const float along = Dot(player.offset, lane.forward), across = Dot(player.offset, lane.Right());
    const float gap = along - player.HalfLengths();
    const bool sideBySide = std::abs(along) < player.HalfLengths() + 1;
    if (!(tactics.HasLaneTarget() || sideBySide) || std::abs(across) >= kWindow) return wanted;

    const float playersSpeed = Dot(player.velocity, lane.Right()), side = Sign(across);
    const bool rearRam = tactics.ramming && !driver.Profile().enablePitSpin && gap > -1;
    if (rearRam && std::abs(across) < kTrackWindow && gap < kBlendGap && player.IsTrackable())
        return Clamp(playersSpeed + Clamp(across * tuning.lateralVelocityGain, -1, 1), -kMostTrackingSpeed, kMostTrackingSpeed);
    float approach = 0;
    if (!sideBySide || rearRam || tactics.MayPushSideways())
        approach = tactics.LaneTargetSpeed() * driver.Profile().LateralApproachSpeed;
    if (rearRam) approach = std::min(approach, Lerp(1, approach, gap / kBlendGap));
    return side * (wanted - playersSpeed) > approach ? playersSpeed + side * approach : wanted;
}

}  // namespace RaceAI
