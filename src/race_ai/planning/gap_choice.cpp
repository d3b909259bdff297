/*
 * Works out one proposal for GapSwitch. Choose takes the planner's lateral if there is one, and
 * otherwise scores the gaps between the occupied bands; a rival's slalom can replace either.
 * ScoreGap picks the laterals worth trying in a gap, Score weighs them, and Take keeps the best in
 * the members that Choose returns. Those members pile up during the scoring, so an object serves
 * for a single choice.
 */
#include "race_ai/planning/gap_choice.h"

#include "race_ai/core/rival_driver.h"

namespace RaceAI {

GapChoice::GapChoice(RivalDriver& driver)
    : DriverPart(driver),
      present(driver.gap.lateral),
      weaves(driver.IsPolice() && !driver.tactics.HasLaneTarget()),
      road(driver.scan.road) {}

GapProposal GapChoice::Choose() {
    const LateralMoves& moves = driver.moves;
    PoliceTactics& tactics = driver.tactics;
    const bool rival = driver.IsRival();
    // This has to come first: both the road limits below and the scoring use the lane target.
    if (!rival) tactics.AimLaneTarget();
    // A ramming car may leave the scanned road as far as its target needs, or the clamping and the
    // gaps would keep it away from there.
    if (!rival && tactics.ramming)
        road = road.With(tactics.laneTarget - driver.car.HalfWidth()).With(tactics.laneTarget + driver.car.HalfWidth());

    // GapSwitch::Consider reads this flag after the choice, so a value from an earlier scan must
    // not linger.
    driver.planner.usedInLastScan = false;
    const std::optional<float> planned = driver.planner.IsInUse() ? driver.planner.Plan() : std::nullopt;
    if (planned) driver.lock.Follow(*planned);
    // A slalom under way goes before both plan and scoring, and its proposal carries no escape
    // lane.
    if (const auto slalom = rival ? driver.split.Continue() : std::nullopt) return {*slalom};

    const bool blocked = moves.IsBlocked(present);
    // This is the fallback if nothing gets a score: go on as before, or stay where the car is if
    // the way is blocked.
    best.lateral = blocked ? driver.scan.ownLateral : present;
    if (!blocked || moves.SweptSpeed() <= 0) best.lateral = road.Nearest(best.lateral);
    // A plan skips the scoring, so escape and clearlyBetter keep their defaults.
    if (planned) best.lateral = AlongPlan(*planned);
    else ScoreAll(!blocked);

    // A new slalom begins only when the scoring has found nothing better than about the present
    // lateral.
    if (const auto slalom = rival && !planned && !moves.IsMove(best.lateral - present) ? driver.split.TryBegin() : std::nullopt) {
        best.lateral = *slalom;
        best.clearlyBetter = false;
    }
    // Police without a usable gap make for the nearest lane centre, however occupied, as long as
    // the way there is not blocked. The endless band and the half width of 0 let all centres
    // qualify.
    if (!rival && !planned && !blocked && !bestScore)
        if (const auto lane = NearestLaneIn({-kNoLimit, kNoLimit}, 0); lane && !moves.IsBlocked(*lane)) best.lateral = *lane;
    // This is about the present lateral, not the proposed one: Consider lets a car give up a
    // blocked way even while it is committed.
    best.pathBlocked = moves.IsBlocked(present);
    return best;
}

// Police that have reached the lane of their goal line up with the goal itself.
float GapChoice::AlongPlan(float planned) const {
    const auto lane = driver.planner.GoalLane(), goal = driver.tactics.GoalLateral();
    if (!lane || !goal || std::abs(*lane - planned) > 0.5f) return planned;
    // The goal is followed by 1 to 2 m at most. With a pressure of 0.5, a plan at 4 and a goal at
    // 6 the band ends at 5.5, and that is the result.
    return Band::Around(planned, 1 + Clamp01(driver.Profile().RearPressure)).Nearest(*goal);
}

void GapChoice::ScoreAll(bool mayStay) {
    constexpr float kClearlyBetter = 4;
    // Staying goes first, and since Take wants a strictly higher score, it wins a tie.
    if (mayStay && driver.IsRival() && tuning.freeAheadWeight > 0 && driver.gap.FreeAheadHorizon() > 0) ScoreStaying();
    float from = road.min;
    // The bands must come in the order of their lower edges. For 2 to 5 and then 3 to 4, from
    // stays at 5, and the gap from 5 to 3 has no width and is dropped by ScoreGap.
    for (Band taken : driver.scan.occupied) {
        ScoreGap({from, std::min(taken.min, road.max)});
        from = std::max(from, taken.max);
    }
    ScoreGap({from, road.max});
    if (driver.IsPolice()) return;
    best.escape = EscapeSearch(driver).Improve(best.escape);
    // Where presentScore is set, bestScore is too, as Take sets both on its first call. A switch
    // back to the side just left does not count as clearly better, whatever its score.
    best.clearlyBetter = presentScore && driver.moves.IsMove(best.lateral - present) &&
                         *bestScore - *presentScore >= kClearlyBetter && !IsReversal(best.lateral);
}

// Following is a choice too, though the lane is no gap.
void GapChoice::ScoreStaying() {
    // If nothing occupied touches the car's band, the present lateral lies in a gap and ScoreGap
    // judges it there.
    const Band own = Band::Around(present, driver.car.HalfWidth());
    if (!road.Contains(own) || std::ranges::none_of(driver.scan.occupied, [&](Band taken) { return taken.Overlaps(own); }))
        return;
    // The width counts as much as that of the widest useful gap, so that openness decides between
    // following and leaving.
    Take(present, driver.moves.LeastGapWidth() + tuning.maxUsefulGapWidthBonus + OpennessWeight() * Openness(present));
}

void GapChoice::ScoreGap(Band gap) {
    if (gap.Width() <= 0 || gap.Width() < driver.moves.LeastGapWidth()) return;
    const float half = driver.car.HalfWidth();
    const Band room = gap.Widened(-half);  // for the car's middle
    // Police with a lane target try one lateral per gap, the one closest to that target.
    if (driver.IsPolice() && !weaves) return Score(room.Nearest(driver.tactics.laneTarget), gap.Width());

    const bool inside = gap.Contains(Band::Around(present, half));
    // A lane centre that is a mere correction away is replaced by the present lateral, which saves
    // the car from fidgeting.
    auto scoreLane = [&](float lane) { Score(inside && !driver.moves.IsMove(lane - present) ? present : lane, gap.Width()); };
    const std::optional<float> nearest = NearestLaneIn(gap, half);
    if (!nearest) {
        // No lane centre fits in here, so the car would have to squeeze between lanes.
        if (!IsTooFastToSqueeze(gap)) Score(inside ? present : room.Nearest(present), gap.Width());
    } else if (tuning.freeAheadWeight <= 0) {
        // Without a weight for openness the nearest lane stands for the whole gap; with it, lanes
        // in one gap can differ in what is ahead.
        scoreLane(*nearest);
    } else {
        for (float lane : driver.scan.laneCentres)
            if (gap.Contains(Band::Around(lane, half))) scoreLane(lane);
    }
}

void GapChoice::Score(float lateral, float gapWidth) {
    const LateralMoves& moves = driver.moves;
    const RivalCommonSettings& common = driver.common;
    if (moves.IsBlocked(lateral)) return;
    const float perMetre =
        weaves ? tuning.lateralSwitchPenalty / 2 : driver.Blend(tuning.lateralSwitchPenalty, common.braveLateralSwitchPenalty);
    // If the useful width ends at 4 m, a gap of 6 m counts as 4; at a penalty of 0.5 per metre and
    // 3 m away that leaves 2.5.
    float score =
        std::min(gapWidth, moves.LeastGapWidth() + tuning.maxUsefulGapWidthBonus) - perMetre * std::abs(lateral - present);
    if (tuning.freeAheadWeight > 0 && (driver.IsRival() || weaves)) {
        const float openness = Openness(lateral);
        score += openness * OpennessWeight();
        // Openness times the horizon gives seconds again. The longest time is kept even if its
        // lateral loses on score, for it only tells that a way out exists.
        if (driver.IsRival() && moves.IsMove(lateral - driver.scan.ownLateral))
            best.escape.freeTime = std::max(best.escape.freeTime, openness * driver.gap.FreeAheadHorizon());
    }
    // The penalty for turning back is waived when the present lane is about to be hit.
    if (driver.IsPolice()) score -= PoliceCosts(lateral);
    else if (tuning.switchSettleTolerance > 0 && IsReversal(lateral) && !moves.IsLaneThreatened(tuning.switchEmergencyTime))
        score -= driver.Blend(tuning.switchReversalPenalty, common.braveSwitchReversalPenalty);
    Take(lateral, score);
}

void GapChoice::Take(float lateral, float score) {
    if (!driver.moves.IsMove(lateral - present)) presentScore = std::max(presentScore.value_or(score), score);
    if (bestScore && score <= *bestScore) return;
    bestScore = score;
    best.lateral = lateral;
}

float GapChoice::PoliceCosts(float lateral) const {
    constexpr float kStayWhileEvading = 30, kInPlayersLane = 50, kPlayersLaneHalf = 2.5f;
    const PoliceTactics& tactics = driver.tactics;
    const PoliceCommonSettings& police = driver.Police();
    float cost = 0;
    if (const auto goal = tactics.GoalLateral())
        cost += (tactics.blocking && !tactics.ramming ? police.frontBlockLanePullWeight : police.ramLanePullWeight) *
                std::abs(lateral - *goal);
    if (tactics.evading && !driver.moves.IsMove(lateral - driver.scan.ownLateral)) cost += kStayWhileEvading;
    // On the player's lateral this costs 50, at 1.25 m from it 25, and from 2.5 m on nothing.
    if (tactics.YieldsPlayersLane())
        cost += kInPlayersLane * Clamp01(1 - std::abs(lateral - driver.scan.playerLateral) / kPlayersLaneHalf);
    return cost;
}

bool GapChoice::IsReversal(float lateral) const {
    // After a switch to the positive side, a lateral 3 m to the negative side gives -3 and is a
    // reversal if the least move is shorter than 3 m. Once the side is forgotten the product is 0.
    return (lateral - present) * driver.gap.RecentSide() < -tuning.gapSwitchMinDistance;
}

bool GapChoice::IsTooFastToSqueeze(Band gap) const {
    constexpr float kInside = 0.05f, kOutside = 0.5f;  // m from the gap's edge within which a car makes that edge
    // A limit of 0 turns the check off.
    const float limit = driver.IsPolice() ? kPoliceSqueezeClosing : tuning.raceSqueezeMaxClosingKmh / kKmhPerMps;
    return limit > 0 && std::ranges::any_of(driver.scan.obstacles, [&](const GapObstacle& other) {
               auto edges = [](float beyond) { return beyond >= -kInside && beyond < kOutside; };
               // Only the cars that form an edge of the gap matter, and only if the car closes in
               // on them faster than the limit.
               return !other.isPlayer && other.IsAhead() && driver.scan.ownSpeed - other.speed > limit &&
                      (edges(other.band.min - gap.max) || edges(gap.min - other.band.max));
           });
}

std::optional<float> GapChoice::NearestLaneIn(Band gap, float halfWidth) const {
    std::optional<float> nearest;
    // Of two lanes equally far away, the earlier one in the list stays.
    for (float lane : driver.scan.laneCentres)
        if (gap.Contains(Band::Around(lane, halfWidth)) && (!nearest || std::abs(lane - present) < std::abs(*nearest - present)))
            nearest = lane;
    return nearest;
}

float GapChoice::OpennessWeight() const {
    if (weaves) return 2 * tuning.freeAheadWeight;
    return tuning.freeAheadWeight * (tuning.freeAheadHorizonTime > 0 ? driver.row.laneChangeEagerness : 1);
}

float GapChoice::Openness(float lateral) const {
    if (driver.IsRival() && driver.gap.FreeAheadHorizon() > 0) return RivalFreeTime(lateral) / driver.gap.FreeAheadHorizon();
    const float projection = tuning.freeAheadProjectionTime;
    // The 1 m floor keeps the division below from dividing by 0.
    const float reach = std::max({1.f, tuning.gapScanForwardDistance, driver.IsPolice() ? driver.scan.ownSpeed * projection : 0});
    const Band own = Band::Around(lateral, driver.moves.BodyHalf());
    float free = reach;
    // A car 20 m ahead at 10 m/s, projected over 2 s, leaves 40 m free; with a reach of 80 m the
    // openness is 0.5.
    for (const GapObstacle& other : driver.scan.obstacles)
        if (other.IsAhead() && other.band.Overlaps(own))
            free = std::min(free, std::max(0.f, other.Gap()) + other.speed * projection);
    return Clamp01(free / reach);
}

float GapChoice::RivalFreeTime(float lateral) const {
    float time = driver.gap.FreeAheadHorizon();
    // An obstacle already reached gives 0 rather than a negative time.
    for (const GapObstacle& other : driver.scan.obstacles)
        if (other.IsAhead() && driver.moves.IsInTheWay(other, lateral))
            time = std::min(time, std::max(0.f, driver.scan.TimeToReach(other)));
    return time;
}

}  // namespace RaceAI
