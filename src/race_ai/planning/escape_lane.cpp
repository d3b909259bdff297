/*
 * Searches for a lane to escape to when the gap scoring has found none that stays free long
 * enough. Improve measures how far the car can still run up in its own lane, then has Through
 * judge the lane centres within reach, and keeps the result with the longest free time. Through
 * adds up the waiting for lanes between and for cars to be passed, and rejects a lane as soon as
 * something rules it out.
 */
#include "race_ai/planning/escape_lane.h"

#include "race_ai/core/rival_driver.h"

namespace RaceAI {

EscapeLane EscapeSearch::Improve(EscapeLane best) const {
    constexpr float kFarthest = 9;  // m across
    if (tuning.raceEscapeLaneChangeTime <= 0 || best.freeTime >= driver.gap.LeastEscapeTime()) return best;
    const ObstacleScan& scan = driver.scan;
    const Band own = Band::Around(scan.ownLateral, driver.moves.BodyHalf());
    float room = kNoLimit;  // in the own lane
    // Cars alongside are left out here, since they do not limit how far he can run up; Through
    // deals with them.
    for (const GapObstacle& other : scan.obstacles)
        if (other.band.Overlaps(own) && other.distance > scan.AlongsideReach(other))
            room = std::min(room, other.Gap() - driver.speed.FollowDistance());
    for (float lane : scan.laneCentres) {
        const float shift = std::abs(lane - scan.ownLateral);
        const auto escape = driver.moves.IsMove(shift) && shift <= kFarthest ? Through(lane, room) : std::nullopt;
        if (escape && escape->freeTime > best.freeTime) best = *escape;
    }
    return best;
}

std::optional<EscapeLane> EscapeSearch::Through(float lane, float room) const {
    constexpr float kLaneWidth = 4, kPassClearance = 2, kLongestPass = 1.2f;
    const ObstacleScan& scan = driver.scan;
    const float changeTime = driver.gap.EscapeChangeTime(), half = driver.moves.BodyHalf();
    const Band own = Band::Around(scan.ownLateral, half), path = Band::Between(scan.ownLateral, lane).Widened(half);
    // A lane 4 m away has no delay, one 8 m away costs 8 / 4 - 1 = 1 further change time.
    EscapeLane escape{driver.gap.FreeAheadHorizon(),
                      changeTime * std::max(0.f, std::abs(lane - scan.ownLateral) / kLaneWidth - 1)};
    float pathFreeTime = kNoLimit, passTime = 0;

    for (const GapObstacle& other : scan.obstacles) {
        const bool inLane = driver.moves.IsInTheWay(other, lane);
        // What already overlaps the car's own lane is covered by room, unless it is in the target
        // lane too.
        if (!inLane && (!other.band.Overlaps(path) || other.band.Overlaps(own))) continue;
        const float closing = scan.ownSpeed - other.speed, toPass = other.distance + other.reach + kPassClearance;
        const bool pullsAway = closing >= tuning.passSpeedAdvantageKmh / kKmhPerMps;
        if (other.distance < -scan.AlongsideReach(other)) {
            if (!pullsAway) return std::nullopt;
        } else if (!other.Stands() && !other.isPlayer && pullsAway && toPass <= closing * kLongestPass) {
            passTime = std::max(passTime, toPass / closing);
            escape.clearDistance = std::max(escape.clearDistance, toPass);
        } else if (other.distance <= scan.AlongsideReach(other)) {
            return std::nullopt;
        } else {
            float& freeTime = inLane ? escape.freeTime : pathFreeTime;
            freeTime = std::min(freeTime, scan.TimeToReach(other));
        }
    }
    const float wait = escape.delay + passTime;
    escape.freeTime -= wait;
    const bool plainChange = wait <= 0.05f;  // the scoring has judged those
    // The passing must be done before he has to follow his own leader, and the way across must
    // stay free until he is over.
    if (plainChange || escape.clearDistance > room || pathFreeTime < changeTime + wait ||
        escape.freeTime < driver.gap.LeastEscapeTime())
        return std::nullopt;
    return escape;
}

}  // namespace RaceAI
