/*
 * Chooses the police car's target speed from the player's speed and the distance to the car's
 * place in the formation. Choose stores the result in targetKmh and sets brakesHard only when
 * FrontBrakingKmh gives a speed; otherwise launch, start and formation rules decide.
 * CountDownBrakeCheck has to run as time passes, since the length of a brake check and the wait
 * before the next depend on its two timers.
 */
#include "race_ai/police/police_speed.h"

#include "race_ai/core/rival_driver.h"
#include "race_ai/driving/speed_limits.h"

namespace RaceAI {

void PoliceSpeed::CountDownBrakeCheck(float seconds) {
    CountDown(brakeCheckTimer, seconds);
    CountDown(brakeCheckCooldown, seconds);
}

void PoliceSpeed::Choose() {
    brakesHard = false;
    targetKmh = ChooseKmh();
}

float PoliceSpeed::FullKmh() const { return driver.car.TopSpeedKmh() + driver.Profile().SpeedBonusKmh(); }
// Positive while the car is behind its place. With the player 20 m ahead and a wanted lead of 10 m
// it is 30; with him 10 m behind it is 0.
float PoliceSpeed::BehindPlace() const { return driver.player.lead + driver.tactics.WantedLead(); }

float PoliceSpeed::FarBehind() const {
    return InverseLerp(driver.Police().catchUpFullDistance, driver.Police().catchUpFarDistance, BehindPlace());
}

float PoliceSpeed::ChooseKmh() {
    const PoliceTactics& tactics = driver.tactics;
    if (!driver.player) return FullKmh();
    if (tactics.IsResetBraking()) return 0;
    if (driver.start.IsBeforeStart()) return std::min(FullKmh(), driver.player.speedKmh);
    if (tactics.launching || tactics.IsInGrace()) {
        // Refilled throughout launch and grace, so the first brake check comes a whole interval
        // after them at the earliest.
        brakeCheckCooldown = driver.Police().brakeCheckPulseInterval;
        return tactics.launching ? LaunchKmh() : FormationKmh();
    }
    const std::optional<float> braking = driver.Profile().enableFrontBrakeCheck ? FrontBrakingKmh() : std::nullopt;
    brakesHard = braking.has_value();
    return braking ? *braking : FormationKmh();
}

float PoliceSpeed::LaunchKmh() const {
    constexpr float kLeastOverKmh = 15;  // while it is behind its place
    const float correction = BehindPlace() * driver.Police().leadSpeedCorrectionKmhPerMeter;
    // At 1 km/h per metre, a car 4 m behind its place would gain only 4 km/h; the minimum makes it
    // 15. At or ahead of its place it just matches the player.
    const float over = correction > 0 ? std::max(std::min(correction, CatchUpOverKmh()), kLeastOverKmh) : 0;
    return std::min(FullKmh(), driver.player.speedKmh + over);
}

// A brake check is a short stab right in front of the player; a block lasts while he is far enough behind.
std::optional<float> PoliceSpeed::FrontBrakingKmh() {
    constexpr float kAligned = 1, kLeastGap = 1.5f, kLeastPlayerKmh = 90, kMostPlayerKmh = 250, kMostShare = 0.3f,
                    kKeepingUp = 0.85f;
    const PoliceCommonSettings& police = driver.Police();
    const PlayerView& player = driver.player;
    const float ownLead = -player.lead, aside = std::abs(player.aside);
    if (ownLead >= police.blockMaxLeadDistance || aside >= police.sameLaneLateralTolerance) return std::nullopt;

    const bool wellAhead = ownLead > driver.Profile().BlockAheadDistance();
    const bool suitsSpeed = player.speedKmh >= kLeastPlayerKmh && player.speedKmh <= kMostPlayerKmh &&
                            driver.car.SpeedKmh() >= kKeepingUp * player.speedKmh;
    // Timer and cooldown start together, so the interval runs from the start of one check to the
    // start of the next.
    if (wellAhead && suitsSpeed && aside < kAligned && police.brakeCheckPulseInterval > 0 && brakeCheckCooldown <= 0) {
        brakeCheckTimer = police.brakeCheckPulseDuration;
        brakeCheckCooldown = police.brakeCheckPulseInterval;
    }
    // The check breaks off when the gap between bumpers falls to 1.5 m. At 100 km/h it takes off
    // at most 30.
    if (IsBrakeChecking() && ownLead > player.HalfLengths() + kLeastGap)
        return player.speedKmh - std::min(police.brakeCheckPulseUnderPlayerKmh, kMostShare * player.speedKmh);
    if (wellAhead) return std::max(0.f, player.speedKmh - driver.Profile().BlockSpeedUnderPlayerKmh());
    return std::nullopt;
}

float PoliceSpeed::FormationKmh() const {
    constexpr float kFarAhead = 30, kFarAheadUnderKmh = 60, kRamDeceleration = 8, kDropBackKmh = 10;
    const PoliceCommonSettings& police = driver.Police();
    const PlayerView& player = driver.player;
    const bool waits = driver.Profile().IsFrontRole() && player.lead < -kFarAhead;
    float floor = std::max(0.f, player.speedKmh - (waits ? kFarAheadUnderKmh : police.maxSpeedUnderPlayerKmh));
    float cap = std::min(RubberBandedKmh(FullKmh(), player.lead, 1, tuning), player.speedKmh + CatchUpOverKmh());
    if (driver.tactics.ramming) {  // it arrives with just its speed of impact
        // The closing speed still to be braked off is joined to the impact speed by squares, as in
        // braking over a distance. An impact speed of 10 and a closing speed of 24 allow 26 km/h
        // over the player.
        const float closing = StoppingLimitKmh(player.lead - player.HalfLengths(), 0, kRamDeceleration);
        cap = std::min(cap, player.speedKmh + std::hypot(police.ramImpactSpeedOverPlayerKmh, closing));
        if (IsAtRearQuarter()) cap = std::min(cap, player.speedKmh - kDropBackKmh);
        else if (!driver.tactics.IsBackingOff()) floor = player.speedKmh;
    }
    // The floor is applied last, so it wins if it lies above the cap.
    return std::max(floor, std::min(cap, player.speedKmh + BehindPlace() * police.leadSpeedCorrectionKmhPerMeter));
}

// Where a car that may neither spin nor push him would do just that.
bool PoliceSpeed::IsAtRearQuarter() const {
    constexpr float kOverlap = 0.5f, kLeastAside = 0.8f, kReach = 1;  // m
    const PlayerView& player = driver.player;
    if (driver.Profile().enablePitSpin || driver.tactics.MayPushSideways()) return false;
    // Measured along the player's heading and not this car's, because the overlap with his rear
    // quarter depends on how he stands.
    const Vector3 his = FlatDirection(player.forward);
    const float aside = std::abs(Dot(player.offset, RightOf(his)));
    return Dot(player.offset, his) < player.HalfLengths() - kOverlap && aside > kLeastAside &&
           aside < player.HalfWidths() + kReach;
}

float PoliceSpeed::CatchUpOverKmh() const {
    constexpr float kCapsFully = 2, kDoesNotCap = 4;  // s to slow traffic
    const PoliceCommonSettings& police = driver.Police();
    const float over = Lerp(police.catchUpMaxSpeedOverPlayerKmh, police.catchUpFarSpeedOverPlayerKmh, FarBehind());
    if (driver.tactics.ramming || police.trafficCatchUpSpeedOverPlayerKmh <= 0) return over;
    // With 60 km/h allowed and 20 in traffic, slow traffic 3 s away gives 40, halfway between the
    // two.
    return std::min(over, Remap(SlowTrafficReachTime(), kCapsFully, kDoesNotCap, police.trafficCatchUpSpeedOverPlayerKmh, over));
}

float PoliceSpeed::SlowTrafficReachTime() const {
    constexpr float kUnderPlayerKmh = 40, kWindow = 6;
    const ObstacleScan& scan = driver.scan;
    // Counts only vehicles well slower than the player and slower than this car, which also keeps
    // the divisor below positive.
    const float slow = std::min((driver.player.speedKmh - kUnderPlayerKmh) / kKmhPerMps, scan.ownSpeed);
    float time = kNoLimit;
    for (const GapObstacle& other : scan.obstacles)
        if (!other.isPlayer && other.Gap() > 0 && other.speed < slow &&
            std::abs(other.band.Middle() - scan.ownLateral) <= kWindow)
            time = std::min(time, other.Gap() / (scan.ownSpeed - other.speed));
    return time;
}

}  // namespace RaceAI
