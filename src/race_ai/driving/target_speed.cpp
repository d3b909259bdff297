#include "race_ai/driving/target_speed.h"

#include "race_ai/core/rival_driver.h"
#include "race_ai/driving/speed_limits.h"

namespace RaceAI {

Pedals TargetSpeed::Choose(float seconds) {
    const bool police = driver.IsPolice();
    const float desired = police ? driver.chaseSpeed.targetKmh : std::min(DesiredRaceKmh(), driver.start.SpeedCapKmh());
    curveLimitKmh = CurveLimitKmh();
    const BlockerAhead ahead = BlockerScan(driver).Find();
    float traffic = TrafficLimitKmh(ahead, desired, seconds);
    if (police) traffic = std::max(traffic, PlowFloorKmh(ahead));
    const float safe = std::min(curveLimitKmh, traffic);
    targetKmh = std::min(desired, safe);
    brakeTargetKmh = !police && driver.start.IsBeforeStart() ? safe : targetKmh;  // holding its lead it only lifts off
    return PedalsFor(police && traffic < desired && !ahead.IsPlayer() && curveLimitKmh >= traffic);
}

Pedals TargetSpeed::PedalsFor(bool trafficBinds) const {
    constexpr float kCoastKmh = 0.5f, kPoliceTrafficFullBrakeKmh = 12;
    const bool police = driver.IsPolice();
    const float speed = driver.car.SpeedKmh();
    auto perSecond = [&](float time) { return driver.car.TopSpeedKmh() / std::max(0.1f, time); };
    if (targetKmh - speed > kCoastKmh) {
        const float time = police ? tuning.accelerationTimeToMaxSpeed : tuning.raceAccelerationTimeToMaxSpeed;
        return {.throttle = Clamp01((targetKmh - speed) / perSecond(time))};
    }
    if (speed - brakeTargetKmh <= kCoastKmh) return {};
    float fullBrakeKmh = driver.common.raceFullBrakeSpeedErrorKmh;
    if (police) fullBrakeKmh = trafficBinds ? kPoliceTrafficFullBrakeKmh : perSecond(tuning.decelerationTimeFromMaxSpeed);
    else if (fullBrakeKmh <= 0) fullBrakeKmh = perSecond(tuning.raceDecelerationTimeFromMaxSpeed);
    return {.brake = Clamp01((speed - brakeTargetKmh) / fullBrakeKmh)};
}

float TargetSpeed::DesiredRaceKmh() const {
    const float top = driver.car.TopSpeedKmh();
    return driver.player ? RivalDesiredKmh(top, driver.player.lead, driver.row, driver.common, tuning) : top;
}

// --- Bends ---

float TargetSpeed::CurveLimitKmh() const {
    constexpr float kGravity = 9.81f;
    float grip = tuning.roadGrip;
    if (driver.IsPolice()) {
        if (driver.Police().roadGripOverride > 0) grip = driver.Police().roadGripOverride;
        grip *= Remap(driver.car.SpeedKmh(), 280, 320, 1, 0.9f);
    }
    const float angle = Angle(driver.lanes.Ahead(2).forward, driver.lanes.Ahead(tuning.curveProbeDistance).forward) * kToRadians;
    const float limit = std::min(kNoLimit, CorneringSpeed(angle, tuning.curveProbeDistance, grip * kGravity) * kKmhPerMps);
    const bool anticipates = driver.IsPolice() && driver.Police().curveBrakeDeceleration > 0;
    return anticipates ? std::min(limit, CurveAnticipationKmh(grip * kGravity)) : limit;
}

// Each bending piece of the road ahead gives the speed from which the car can still brake down to that piece's own.
float TargetSpeed::CurveAnticipationKmh(float lateralAcceleration) const {
    constexpr float kStep = 10, kWindow = 20;  // m
    const float deceleration = driver.Police().curveBrakeDeceleration, speed = driver.car.SpeedKmh() / kKmhPerMps;
    const float horizon = std::min(driver.Police().curveLookAheadMaxDistance, speed * speed / (2 * deceleration) + kWindow);
    float limit = kNoLimit;
    for (float distance = 0; distance < horizon; distance += kStep) {
        const float angle =
            Angle(driver.lanes.Ahead(distance).forward, driver.lanes.Ahead(distance + kWindow).forward) * kToRadians;
        const float cornering = CorneringSpeed(angle, kWindow, lateralAcceleration);
        if (cornering < kNoLimit)
            limit = std::min(limit, std::sqrt(2 * deceleration * distance + cornering * cornering) * kKmhPerMps);
    }
    return limit;
}

// --- Traffic ---

float TargetSpeed::BrakeCapability() const {
    return driver.IsPolice() ? driver.Profile().BrakeCapability : driver.row.brakeCapability;
}

float TargetSpeed::PlannedDeceleration() const {
    const RivalCommonSettings& common = driver.common;
    if (BrakeCapability() <= 0) return tuning.followBrakeDeceleration;
    return std::max(BrakeCapability() * common.raceBrakePlanningShare,
                    Clamp(tyreDeceleration.value_or(common.raceTireBrakeEstimate), 0, common.raceTireBrakePlanMax));
}

float TargetSpeed::FullDeceleration() const {
    return std::max(PlannedDeceleration(), HardestDeceleration() * driver.common.racePlannerFullBrakeShare);
}

float TargetSpeed::FollowDistance() const {
    return driver.Blend(tuning.followTargetDistance, driver.common.braveFollowTargetDistance);
}
float TargetSpeed::FollowTimeGap() const {
    return driver.Blend(tuning.followTargetTimeGap, driver.common.braveFollowTargetTimeGap);
}

float TargetSpeed::TrafficLimitKmh(const BlockerAhead& ahead, float desiredKmh, float seconds) {
    followingLimitKmh = kNoLimit;
    const float planCap = driver.planner.SpeedCapKmh();
    const bool holdsGrid = driver.IsRival() && tuning.racePreStartHoldLeadMeters > 0 && driver.start.IsBeforeStart();
    if (!ahead.blocker || IsBeyondPlayer(*ahead.blocker) || (holdsGrid && ahead.IsPlayer())) {
        boxedInFor = 0;
        return planCap;
    }
    const Blocker& blocker = *ahead.blocker;
    if (blocker.gap <= tuning.absoluteMinimumGap) return followingLimitKmh = 0;

    const float leaderKmh = std::min(blocker.speed * kKmhPerMps, std::max(0.f, desiredKmh));
    float limit = followingLimitKmh = FollowingKmh(blocker.gap, leaderKmh, desiredKmh);
    if (tuning.followBrakeDeceleration > 0 && (driver.IsRival() || !blocker.isPlayer)) {
        limit = ApproachLimitKmh(blocker, leaderKmh, limit);
        if (blocker.gap > ahead.staticGap) limit = std::min(limit, StoppingKmh(ahead.staticGap, 0, PlannedDeceleration()));
    }
    return std::min({planCap, limit, HoldBreakerKmh(blocker.gap, leaderKmh, seconds)});
}

// A police car right behind the player drives on him, not on what is beyond him.
bool TargetSpeed::IsBeyondPlayer(const Blocker& blocker) const {
    constexpr float kReach = 20, kReactionTime = 0.6f;
    const PlayerView& player = driver.player;
    if (driver.IsRival() || !player || player.lead <= 0 || player.lead > kReach) return false;
    if (std::abs(player.aside) > driver.Police().sameLaneLateralTolerance) return false;
    return player.lead + std::max(0.f, driver.car.SpeedKmh() / kKmhPerMps - blocker.speed) * kReactionTime < blocker.gap;
}

float TargetSpeed::FollowingKmh(float gap, float leaderKmh, float desiredKmh) const {
    const float speed = driver.car.SpeedKmh() / kKmhPerMps;
    const FollowZones zones{tuning.absoluteMinimumGap,
                            std::max(tuning.followEmergencyDistance, speed * tuning.followEmergencyTimeGap),
                            std::max(FollowDistance(), speed * FollowTimeGap()),
                            std::max(tuning.followStartDistance, speed * tuning.followStartTimeGap)};
    const float floorKmh = driver.IsRival() ? std::max(0.f, leaderKmh - tuning.raceEmergencyFloorDropKmh) : 0;
    return FollowingLimitKmh(gap, zones, desiredKmh, leaderKmh, tuning.followSpeedBufferKmh, floorKmh);
}

float TargetSpeed::ApproachLimitKmh(const Blocker& blocker, float leaderKmh, float followingKmh) const {
    const std::optional<float> side = driver.planner.SideOnWhichItLeaves(blocker);
    if (!side) return std::min(followingKmh, BehindBlockerKmh(blocker.gap, leaderKmh));
    if (!driver.planner.IsTracked() || blocker.isPlayer) return DodgeLimitKmh(blocker, leaderKmh, *side);
    return kNoLimit;
}

float TargetSpeed::StoppingKmh(float gap, float leaderKmh, float deceleration) const {
    return StoppingLimitKmh(gap - std::max(FollowDistance(), leaderKmh / kKmhPerMps * FollowTimeGap()), leaderKmh, deceleration);
}

// With a lane to escape into, a rival may arrive faster than it would plan to stop.
float TargetSpeed::BehindBlockerKmh(float gap, float leaderKmh) const {
    const float stopping = StoppingKmh(gap, leaderKmh, PlannedDeceleration());
    if (!driver.gap.HasEscapeLane()) return stopping;
    const EscapeLane& escape = driver.gap.escape;
    const float room = std::max(0.f, gap - FollowDistance() - escape.clearDistance);
    const float escaping = leaderKmh + room / (escape.delay + driver.gap.EscapeChangeTime()) * kKmhPerMps;
    return std::max(stopping, std::min(escaping, StoppingKmh(gap, leaderKmh, HardestDeceleration())));
}

// The bravest keep the speed with which they reach the blocker just as their body has cleared it.
float TargetSpeed::DodgeLimitKmh(const Blocker& blocker, float leaderKmh, float side) const {
    const float stopping = StoppingKmh(blocker.gap, leaderKmh, FullDeceleration());
    if (leaderKmh < kKmhPerMps || blocker.isPlayer) return stopping;
    const float clearance = blocker.halfWidth + driver.car.HalfWidth() - driver.planner.BodyAllowance(false) -
                            (blocker.ownLateral - blocker.lateral) * side;
    const float moveTime = driver.planner.Lateral().MoveTime(std::max(0.f, clearance), 0);
    const float dodging = leaderKmh + std::max(0.f, blocker.gap - kDodgeGap) / (moveTime + kDodgeReactionTime) * kKmhPerMps;
    return std::max(stopping, driver.Blend(stopping, dodging));
}

// Boxed in between a leader and a car alongside, it drops back to get free.
float TargetSpeed::HoldBreakerKmh(float gap, float leaderKmh, float seconds) {
    const bool rival = driver.IsRival();
    const float closingKmh = driver.car.SpeedKmh() - leaderKmh;
    const bool held = rival ? gap <= tuning.raceHoldBreakMaxGap && closingKmh <= tuning.raceHoldBreakSpeedBandKmh
                            : !driver.tactics.HasLaneTarget() && std::abs(closingKmh) <= tuning.holdBreakSpeedBandKmh;
    CountWhile(held && !driver.scan.alongside.empty(), boxedInFor, seconds);
    if (boxedInFor < (rival ? tuning.raceHoldBreakDelay : tuning.holdBreakDelay)) return kNoLimit;
    return std::max(0.f, leaderKmh - (rival ? tuning.raceHoldBreakSpeedDropKmh : tuning.holdBreakSpeedDropKmh));
}

float TargetSpeed::PlowFloorKmh(const BlockerAhead& ahead) const {
    const float under = driver.Police().plowFloorUnderPlayerKmh;
    if (!driver.plow.active || under < 0 || ahead.IsPlayer()) return 0;
    const float floor = driver.player.speedKmh - under;
    return ahead.staticGap < kNoLimit ? std::min(floor, StoppingKmh(ahead.staticGap, 0, PlannedDeceleration())) : floor;
}

// --- Assists ---

// Adds what the tyres lack of the brake capability. It notes the speed that it leaves, so that it measures the tyres alone.
void TargetSpeed::ApplyBrakeAssist(float seconds) {
    const RivalCommonSettings& common = driver.common;
    const Braking last = std::exchange(lastBraking, {});
    const float capability = BrakeCapability();
    if (capability <= 0 || driver.lanes.IsMisaligned() ||
        driver.car.SpeedKmh() - brakeTargetKmh < common.raceFullBrakeSpeedErrorKmh)
        return;
    const Vector3 road = driver.lanes.RoadForward();
    const float speed = Dot(driver.car.Velocity(), road);
    const bool continues = tyreDeceleration && Time::Now() - last.time <= 1.5f * seconds;
    tyreDeceleration =
        continues ? Lerp(*tyreDeceleration, std::max(0.f, (last.forwardSpeed - speed) / seconds), common.raceTireBrakeSmoothing)
                  : common.raceTireBrakeEstimate;
    const float extra =
        Clamp(speed - brakeTargetKmh / kKmhPerMps, 0, Clamp(capability - *tyreDeceleration, 0, capability) * seconds);
    driver.car.AddVelocityChange(road * -extra);
    lastBraking = {speed - extra, Time::Now()};
}

bool TargetSpeed::MayBePushed() const { return !driver.recovery.IsReversing() && !driver.lanes.IsMisaligned(); }

void TargetSpeed::PushTowards(float speedKmh, float mostChange) {
    const Vector3 road = driver.lanes.RoadForward();
    const float missing = std::min(speedKmh, targetKmh) / kKmhPerMps - Dot(driver.car.Velocity(), road);
    if (missing > 0 && mostChange > 0) driver.car.AddVelocityChange(road * std::min(missing, mostChange));
}

void TargetSpeed::ApplyCatchUpAssist(float seconds) {
    const RivalCommonSettings& common = driver.common;
    const PlayerView& player = driver.player;
    if (!player || !MayBePushed() || !RaceStart::HasRaceStarted() || driver.start.IsLaunching()) return;
    const float strength = InverseLerp(common.catchUpAssistStartDistance, common.catchUpAssistFullDistance, player.lead);
    PushTowards(
        std::min(player.speedKmh + common.catchUpAssistMaxSpeedOverPlayerKmh * driver.row.catchUp, driver.car.TopSpeedKmh()),
        common.catchUpAssistAcceleration * driver.row.catchUp * strength * seconds);
}

}  // namespace RaceAI
