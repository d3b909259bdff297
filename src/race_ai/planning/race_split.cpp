/*
 * Picks a line midway between two neighbouring lanes when the car's own lane is threatened, and
 * holds the car near it while there are cars to pass. TryBegin starts a split, Continue renews its
 * target or drops it, and both need the caller to make the answer the gap's lateral, because
 * IsActive recognises the split by that. Separately, TickLimit turns the passes counted from
 * outside into an order to leave and then into a ban, and both keep a rival from beginning or
 * continuing.
 */
#include "race_ai/planning/race_split.h"

#include "race_ai/core/rival_driver.h"

namespace RaceAI {

namespace {
constexpr float kSplitPassWindow = 40;  // m ahead
}

bool RaceSplit::IsEnabled() const {
    return tuning.raceSplitOverlapAllowance > 0 && driver.Bravery() > 0 && !(driver.IsPolice() && driver.Profile().IsFrontRole());
}

bool RaceSplit::IsBanned() const { return driver.IsRival() && (mustLeave || Time::Now() < bannedUntil); }
// Once something else has moved the gap's lateral more than 1 cm from the target, the split no
// longer counts as the one being driven, and the next Continue drops it.
bool RaceSplit::IsActive() const { return driver.IsRival() && split && std::abs(driver.gap.lateral - split->target) < 0.01f; }

float RaceSplit::Allowance() const {
    if (!IsEnabled()) return driver.moves.ScrapeAllowance();
    const float extraWidth = std::max(0.f, driver.car.width - tuning.raceSplitWidthReferenceM);
    return driver.moves.ScrapeAllowance() +
           driver.Blend(tuning.raceSplitOverlapAllowance, driver.common.braveSplitOverlapAllowance) +
           tuning.raceSplitWidthBonusPerM * extraWidth;
}

std::optional<float> RaceSplit::TryBegin() {
    if (!IsEnabled() || IsBanned()) return std::nullopt;
    if (!driver.moves.IsLaneThreatened(driver.Blend(tuning.switchEmergencyTime, driver.common.braveSplitTriggerTime)))
        return std::nullopt;
    const std::optional<float> line = FindLine();
    if (!line) return std::nullopt;
    const float target = SlalomTarget(*line);
    split = Split{*line, target, std::abs(driver.scan.ownLateral - target)};
    return target;
}

// The line stays fixed while the target beside it is worked out anew each time. A car that began
// 2.5 m off, came within 0.8 m and has drifted back to 1.9 m has lost 1.1 m, more than allowed, so
// the split ends. Failing any one condition clears it, and only TryBegin can start another.
std::optional<float> RaceSplit::Continue() {
    constexpr float kMostFallBack = 1;  // m from its best tracking
    if (IsActive() && !IsBanned() && !driver.planner.usedInLastScan) {
        const float error = std::abs(driver.scan.ownLateral - split->target);
        split->leastError = std::min(split->leastError, error);
        if (error - split->leastError <= kMostFallBack && IsPassable(split->line) && HasCarToPass(split->line))
            return split->target = SlalomTarget(split->line);
    }
    split.reset();
    return std::nullopt;
}

std::optional<float> RaceSplit::FindLine() const {
    constexpr float kFarthest = 2.6f;  // m across
    const ObstacleScan& scan = driver.scan;
    std::optional<float> best;
    for (float left : scan.laneCentres) {
        float right = kNoLimit;
        for (float other : scan.laneCentres)
            if (other > left) right = std::min(right, other);
        if (right - left > kLineLaneSpacing) continue;
        const float line = (left + right) / 2;
        if (std::abs(line - scan.ownLateral) > kFarthest ||
            !scan.road.Contains(Band::Around(line, driver.car.HalfWidth() - Allowance())))
            continue;
        // Among passable lines, the one nearest to where the car is already heading wins, not the
        // one nearest to where it is.
        if (IsPassable(line) && (!best || std::abs(line - driver.gap.lateral) < std::abs(*best - driver.gap.lateral)))
            best = line;
    }
    return best;
}

bool RaceSplit::IsPassable(float line) const {
    const ObstacleScan& scan = driver.scan;
    const float half = driver.car.HalfWidth(), allowance = Allowance();
    return std::ranges::none_of(scan.obstacles, [&](const GapObstacle& other) {
        const bool alongside = std::abs(other.distance) <= scan.AlongsideReach(other);
        // Beside another car the whole sweep from the present lateral to the line has to be free,
        // as the car would move into it on the way. For the others only the place on the line
        // counts.
        const Band own = Band::Between(alongside ? scan.ownLateral : line, line).Widened(half);
        const float overlap = std::min(own.max, other.band.max) - std::max(own.min, other.band.min),
                    closing = scan.ownSpeed - other.speed;
        if (overlap <= 0) return false;
        // The player and standing cars may not be overlapped at all. For moving traffic an
        // allowance of 0.4 m shrinks to 0.28 m at the tight closing speed. The closing speed
        // itself is judged only for cars ahead within the pass window, but the overlap at any
        // distance.
        if (other.isPlayer || other.Stands() || overlap > allowance * SplitOverlapShare(closing, tuning)) return true;
        return other.IsAhead() && other.distance <= kSplitPassWindow && !IsSplitClosingSpeed(closing, tuning);
    });
}

bool RaceSplit::HasCarToPass(float line) const {
    return std::ranges::any_of(driver.scan.obstacles, [&](const GapObstacle& other) {
        return other.distance >= -driver.scan.AlongsideReach(other) && other.distance <= kSplitPassWindow &&
               other.band.Overlaps(Band::Around(line, driver.car.HalfWidth()));
    });
}

// Where both sides cannot be cleared, the one whose car is farther ahead counts: the other is nearly passed.
float RaceSplit::SlalomTarget(float line) const {
    constexpr float kMostShift = 0.5f, kClearance = 0.1f, kLookTime = 0.5f;
    const ObstacleScan& scan = driver.scan;
    const float half = driver.car.HalfWidth();
    Band room{-kNoLimit, kNoLimit};
    float farthestLeft = -kNoLimit, farthestRight = -kNoLimit;
    for (const GapObstacle& other : scan.obstacles) {
        const float reach = scan.AlongsideReach(other);
        // Besides the cars alongside, those count that will be reached within half a second:
        // closing at 10 m/s looks 5 m beyond the reach.
        if (other.distance < -reach || other.distance > reach + std::max(0.f, scan.ownSpeed - other.speed) * kLookTime) continue;
        if (!other.band.Overlaps(Band::Around(line, half + kMostShift))) continue;
        if (other.band.Middle() < line) {
            room.min = std::max(room.min, other.band.max + half + kClearance);
            farthestLeft = std::max(farthestLeft, other.distance);
        } else {
            room.max = std::min(room.max, other.band.min - half - kClearance);
            farthestRight = std::max(farthestRight, other.distance);
        }
    }
    // With the line at 3.5, a half width of 0.9, a left car ending at 2.7 and a right one
    // beginning at 4.5, the room would run from 3.7 to 3.5, so one side must give. If the left car
    // is at least as far ahead, the target is 3.7. The clamp below keeps it within 0.5 m of the
    // line even then.
    const float target = room.min <= room.max ? room.Nearest(line) : farthestLeft >= farthestRight ? room.min : room.max;
    return Band::Around(line, kMostShift).Nearest(target);
}

bool RaceSplit::HasLines() const { return driver.planner.LaneCentres().size() > 1; }

float RaceSplit::DistanceToLane() const {
    float distance = kNoLimit;
    for (float centre : driver.planner.LaneCentres()) distance = std::min(distance, std::abs(centre - driver.scan.ownLateral));
    return distance;
}

bool RaceSplit::IsOnLine() const {
    constexpr float kFromLane = 1, kCrossingSpeed = 1.5f;
    // The limit on sideways speed keeps an ordinary lane change, which crosses the line quickly,
    // from counting as driving on it.
    return HasLines() && DistanceToLane() >= kFromLane && std::abs(driver.scan.ownLateralSpeed) <= kCrossingSpeed;
}

void RaceSplit::TickLimit(float seconds) {
    constexpr float kInLane = 0.8f, kForgivenAfter = 2;
    CountWhile(DistanceToLane() <= kInLane, inLaneFor, seconds);
    if (!HasLines() || (!mustLeave && inLaneFor >= kForgivenAfter)) passed = 0;
    // While he must leave, the count survives until he has settled in a lane. Clearing it here
    // releases the order further down, and the ban set in the same step takes over without a gap.
    if (mustLeave && inLaneFor >= tuning.raceLineExitSettleTime) {
        passed = 0;
        bannedUntil = Time::Now() + driver.Blend(tuning.raceLineCooldown, driver.common.braveLineCooldown);
    }
    mustLeave = passed >= std::max(1, driver.row.lineMaxPasses);
}

void RaceSplit::Shift(float by) {
    // The least error is a distance between two laterals and needs no shift. The gap's lateral has
    // to move by the same amount, or IsActive fails.
    if (!split) return;
    split->line += by;
    split->target += by;
}

void RaceSplit::Clear() {
    split.reset();
    passed = 0;
    mustLeave = false;
    bannedUntil = -1;
    inLaneFor = 0;
}

}  // namespace RaceAI
