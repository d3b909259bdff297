/*
 * Answers how wide the car is to be taken and whether it can get across to another lateral. The
 * widths build on each other: the safety margin gives the scrape allowance, that gives the half
 * body, and the checks sweep the half body over the road. A move is blocked either by something
 * alongside or by something ahead that is reached before the car is clear of it. Nothing is stored
 * here; all comes from the last scan, the car and the tuning.
 */
#include "race_ai/planning/lateral_moves.h"

#include "race_ai/core/rival_driver.h"

namespace RaceAI {

float LateralMoves::SweptSpeed() const {
    if (driver.IsPolice() && driver.Police().slalomLateralSpeed > 0)
        return driver.Police().slalomLateralSpeed * driver.tactics.EvasionScale();
    return driver.Blend(tuning.sweptLateralSpeed, driver.common.braveSweptLateralSpeed);
}

float LateralMoves::SafetyMargin() const {
    return tuning.requiredGapSafetyMargin + (driver.IsRival() ? driver.row.gapSafetyOffset : 0);
}

float LateralMoves::OverlapAllowance() const {
    if (driver.IsPolice()) return 0;
    // A split has its own allowance, which replaces that of scraping. A margin of -0.4 m lets a
    // rival scrape by 0.2 m on each side.
    return driver.split.IsActive() ? driver.split.Allowance() : ScrapeAllowance();
}

float LateralMoves::BodyHalf() const { return driver.car.HalfWidth() - OverlapAllowance(); }

// Timid rivals want more room at high speeds.
float LateralMoves::LeastGapWidth() const {
    const float width = driver.car.width + SafetyMargin() + driver.car.CrabSweptWidthMargin();
    if (driver.IsPolice()) return width;
    const float fast =
        InverseLerp(tuning.highSpeedSqueezeStartKmh, tuning.highSpeedSqueezeFullKmh, driver.scan.ownSpeed * kKmhPerMps);
    // At full speed effect, a squeeze margin of 0.5 m and a bravery of 0.4 add 0.3 m.
    return width + std::max(0.f, tuning.highSpeedSqueezeMargin) * fast * (1 - driver.Bravery());
}

bool LateralMoves::IsInTheWay(const GapObstacle& other, float lateral) const {
    return other.band.Overlaps(Band::Around(lateral, other.Stands() ? driver.car.HalfWidth() + kStaticClearance : BodyHalf()));
}

bool LateralMoves::IsBlockedAlongside(float to) const {
    const float from = driver.scan.ownLateral, half = BodyHalf();
    const Band swept = Band::Between(from, to).Widened(half), own = Band::Around(from, half);
    // What overlaps the car already does not count, or it could not even move away from it.
    return std::ranges::any_of(driver.scan.alongside, [&](Band other) { return other.Overlaps(swept) && !other.Overlaps(own); });
}

// A police car that cannot stop behind its leader any more is not kept by that from trying to get round it.
bool LateralMoves::WouldHitOnTheWay(float to) const {
    const ObstacleScan& scan = driver.scan;
    const float from = scan.ownLateral, speed = SweptSpeed(), half = BodyHalf();
    if (speed <= 0 || !IsMove(to - from)) return false;
    const bool police = driver.IsPolice();
    return std::ranges::any_of(scan.obstacles, [&](const GapObstacle& other) {
        const float closing = scan.ownSpeed - other.speed, gap = std::max(0.f, other.Gap());
        // What is hardly slower than the car will not be reached during the move. Police may run
        // into the player, so he does not stop them.
        if (!other.IsAhead() || closing <= 0.5f || (police && other.isPlayer)) return false;
        // This is how far the car has moved sideways on reaching the other. At 2 m/s, with a gap
        // of 10 m and 5 m/s of closing speed, it is 4 m: a move of 3.5 m is done by then. At 10
        // m/s it is 2 m, and the stretch from there to the end must be clear.
        const float moved = speed * gap / closing;
        if (moved >= std::abs(to - from) || !other.band.Overlaps(Band::Between(MoveTowards(from, to, moved), to).Widened(half)))
            return false;
        // The exception covers just a leader in the car's own way, not one in the lane it moves
        // to.
        return !(police && other.band.Overlaps(Band::Around(from, half)) &&
                 CannotStop(gap, closing, std::max(1.f, tuning.followBrakeDeceleration)));
    });
}

bool LateralMoves::IsLaneThreatened(float reactionTime) const {
    const Band lane = Band::Around(driver.gap.lateral, BodyHalf());
    const float speed = driver.car.SpeedKmh() / kKmhPerMps;
    return std::ranges::any_of(driver.scan.obstacles, [&](const GapObstacle& other) {
        // Closing in at 10 m/s with a reaction time of 0.5 s, a gap below 5 m is a threat. One
        // that pulls away is a threat only within the least gap.
        return other.IsAhead() && other.band.Overlaps(lane) &&
               (other.Gap() <= tuning.absoluteMinimumGap || other.Gap() < (speed - other.speed) * reactionTime);
    });
}

}  // namespace RaceAI
