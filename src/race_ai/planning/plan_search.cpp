/*
 * Plans a way through traffic as a search over a grid of lanes and time steps. Prepare must come
 * first: it sets the step time, lanes and obstacles that the rest reads. Find then tries edges
 * from the car into the grid and expands it step by step. Try drives each edge, drops early
 * collisions and keeps the best node for a lane and step, while Finish scores whole ways. Store
 * follows the parents back from the winner to write the plan. IsStillClear tests an earlier plan
 * against the obstacles of the latest Prepare.
 */
#include "race_ai/planning/plan_search.h"

namespace RaceAI {

namespace {
constexpr float kLongestJump = 9.5f;  // m across the road in one edge
}

PlanSearch::PlanSearch(const RivalTuning& tuning) : tuning(tuning) {
    for (Obstacles& near : nearPairs) near.reserve(kUsualObstacles);
}

void PlanSearch::Prepare(const PlanSituation& situation, std::span<const float> laneCentres, std::span<const GapObstacle> seen) {
    now = situation;
    // The step time follows from the clamped count, so the steps fill the horizon exactly: 3 s at
    // 0.25 s gives 12 steps, while 0.05 s would need 60, is cut to 32 and becomes about 0.094 s.
    steps = Clamp(RoundToInt(now.horizon / tuning.racePlannerStep), 2, kMostSteps);
    stepTime = now.horizon / static_cast<float>(steps);
    CollectLanes(laneCentres);
    CollectObstacles(seen);
    keptLane = NearestLane(now.keptLateral);
    goalLane = now.goalLateral ? NearestLane(*now.goalLateral) : -1;
    // An escape that is no longer far enough away to be a move is dropped, and CommitmentBias
    // favours the kept lane again.
    if (now.escapeLateral && !IsMove(*now.escapeLateral - now.lateral)) now.escapeLateral.reset();
}

void PlanSearch::CollectLanes(std::span<const float> laneCentres) {
    constexpr float kSameLane = 1.5f;  // m
    centres.clear();
    for (float centre : laneCentres) {
        const bool known = std::ranges::any_of(centres, [&](float other) { return std::abs(other - centre) < kSameLane; });
        if (!known && centres.size() < kMostLanes) centres.insert(std::ranges::upper_bound(centres, centre), centre);
    }
    lanes.clear();
    laneSpacing = centres.size() < 2 ? 4 : kNoLimit;
    for (size_t i = 0; i < centres.size(); ++i) {
        const float spacing = i > 0 ? centres[i] - centres[i - 1] : kNoLimit;
        laneSpacing = std::min(laneSpacing, spacing);
        // The 2 keeps room for both the line and the lane to its right, so a line never takes the
        // last place from a real lane.
        if (now.lineAllowance > 0 && spacing <= kLineLaneSpacing && lanes.size() + 2 <= kMostLanes)
            lanes.push_back({centres[i] - spacing / 2, true});
        if (lanes.size() < kMostLanes) lanes.push_back({centres[i], false});
    }
}

void PlanSearch::CollectObstacles(std::span<const GapObstacle> seen) {
    obstacles.clear();
    for (const GapObstacle& one : seen) {
        Obstacle& other = obstacles.emplace_back();
        other.motion = one.motion;
        other.envelope = one.motion.Moves() ? one.motion.Between(0, now.horizon + 1) : one.band;
        other.forward = {one.distance, one.speed, one.speed > one.floorSpeed ? one.deceleration : 0, one.floorSpeed};
        other.reach = one.reach;
        // The larger of a distance and a time gap: with 12 m and 0.3 s, a car at 30 m/s is
        // followed at 12 m, one at 50 m/s at 15 m.
        other.follow = std::max(now.followDistance, one.speed * now.followTimeGap);
        // Standing things get extra room, moving ones may be overlapped: of a half width of 0.95
        // m, an allowance of 0.2 m leaves 0.75 m to count.
        other.ownHalf = now.halfWidth + (one.Stands() ? kStaticClearance : -now.allowance);
        other.isPlayer = one.isPlayer;
        other.maySplit = !one.Stands() && !one.isPlayer && now.lineAllowance > 0;

        const Band body = one.motion.Moves() ? Band::Around(one.motion.centre, one.motion.half) : one.band;
        if (body.Overlaps(Band::Around(now.lateral, other.ownHalf)) && std::abs(one.distance) < one.reach + kPlanLengthMargin)
            other.overlapSide = Sign(body.Middle() - now.lateral);
    }
}

// Gives 0 when there are no lanes, so it is an index only once lanes is known to hold something;
// Find checks that before it uses one.
int PlanSearch::NearestLane(float lateral) const {
    const auto nearest =
        std::ranges::min_element(lanes, {}, [&](const PlanLane& lane) { return std::abs(lane.lateral - lateral); });
    return static_cast<int>(nearest - lanes.begin());
}

std::optional<float> PlanSearch::GoalLateral() const {
    return goalLane < 0 ? std::nullopt : std::optional(lanes[goalLane].lateral);
}

void PlanSearch::Shift(float by) {
    for (float& centre : centres) centre += by;
    for (PlanLane& lane : lanes) lane.lateral += by;
}

bool PlanSearch::Find(RacePlan& plan) {
    if (lanes.empty()) return false;
    const int laneCount = static_cast<int>(lanes.size());
    nodes.assign(IndexOf(laneCount, 0), Node());
    // The lists hold pointers to obstacles, which Prepare has rebuilt since, so none may count as
    // known from the last search.
    pairKnown.fill(false);
    best.valid = false;
    TryFirstEdges();
    // Steps go in ascending order, so a node is expanded only after the edges from earlier steps
    // have had their chance to improve it.
    for (int step = 1; step < steps; ++step)
        for (int lane = 0; lane < laneCount; ++lane)
            if (nodes[IndexOf(lane, step)].valid) Expand(lane, step);
    if (best.valid) Store(plan);
    return best.valid;
}

// A car that moves away from a lane must stop doing so before it can make for it.
void PlanSearch::TryFirstEdges() {
    constexpr float kLeastReversalSpeed = 0.5f, kReversalDeadband = 0.5f;
    const int nearest = NearestLane(now.lateral);
    const bool inLane = !IsMove(lanes[nearest].lateral - now.lateral);
    const float toKept = lanes[keptLane].lateral - now.lateral;
    // Set only while the car is between lanes and still has a real move to make to the kept one.
    // Bias then charges ways that open to the other side.
    moveSign = !inLane && IsMove(toKept) ? Sign(toKept) : 0;
    // At 2 m/s with a stop deceleration of 4 m/s² the car needs 0.5 s and drifts another 0.5 m, as
    // its mean speed is half the first. The floor of 1 prevents a division by zero.
    const float stopTime = std::abs(now.lateralSpeed) / std::max(1.f, now.model.stop);
    const float stopLateral = now.lateral + now.lateralSpeed * stopTime / 2;

    for (int lane = 0; lane < static_cast<int>(lanes.size()); ++lane) {
        const float lateral = lanes[lane].lateral;
        if (lane != keptLane && std::abs(lateral - lanes[nearest].lateral) > kLongestJump) continue;
        // True when the stopping point lies over 0.5 m past the lane in the direction of travel.
        // Stopping at 0.5 while moving right, a lane at -3 needs a reversal and one at 3 does not.
        // The edge then starts from the stopping point and holds until the car has stopped.
        const bool reverses = std::abs(now.lateralSpeed) > kLeastReversalSpeed &&
                              (stopLateral - lateral) * Sign(now.lateralSpeed) > kReversalDeadband;
        Node node;
        node.edge = MakeEdge(-1, reverses ? stopLateral : now.lateral, inLane && lanes[nearest].isLine, lane, 0,
                             reverses ? RoundToInt(stopTime / stepTime) : 0, now.lateral);
        node.speed = now.speed;
        node.changes = lane != keptLane && !(inLane && lane == nearest);
        node.sweepLane = lane;
        if (IsMove(lateral - now.lateral)) {
            node.sweepDirection = Sign(lateral - now.lateral);
            node.sweepOpen = !now.model.profiled;
            node.escapeLane = lane;
            node.escapeStep = node.edge.hold;
        }
        CollectNear(node.edge, nearFirstEdge);
        Try(node, nearFirstEdge);
    }
}

void PlanSearch::Expand(int lane, int step) {
    const int parent = IndexOf(lane, step);
    const PlanLane here = lanes[lane];
    auto tryLane = [&](int next) {
        Node node = nodes[parent];
        node.edge = MakeEdge(parent, here.lateral, here.isLine, next, step, 0, here.lateral);
        // The sweep grows only while edge after edge goes on in the same direction; one step of
        // staying closes it for good. It thus names the lane to make for now, not the one where
        // the way ends.
        node.sweepOpen &= next != lane && node.sweepDirection == Sign(node.edge.to - here.lateral);
        if (node.sweepOpen) node.sweepLane = next;
        node.changes += next != lane;
        if (next != lane && node.escapeLane < 0) std::tie(node.escapeLane, node.escapeStep) = std::pair(next, step);
        Try(node, NearPair(lane, node.edge));
    };
    tryLane(lane);
    for (int next = 0; next < static_cast<int>(lanes.size()); ++next)
        if (next != lane && std::abs(lanes[next].lateral - here.lateral) <= kLongestJump) tryLane(next);
}

// Takes the node by value because Drive advances its distance and speed. A late collision ends the
// way here with a score; other ways go on from their arrival step until they reach the horizon.
void PlanSearch::Try(Node node, const Obstacles& near) {
    float lateral = 0;
    const Outcome outcome = Drive(node, near, lateral, nullptr);
    if (outcome == Outcome::Collides) return;
    node.valid = true;
    node.usesLine |= lanes[node.edge.lane].isLine;
    node.collidesLate = outcome == Outcome::CollidesLate;
    const int end = node.edge.firstStep + node.edge.hold + node.edge.duration;
    if (node.collidesLate || end >= steps) return Finish(node, lateral);
    Node& known = nodes[IndexOf(node.edge.lane, end)];
    if (!known.valid || Value(node, end) > Value(known, end)) known = node;
}

// The speed at the horizon counts only as far as the car could keep it.
void PlanSearch::Finish(const Node& node, float lateral) {
    float speed = node.speed;
    for (const Obstacle& other : obstacles) {
        // Only what is still ahead at the horizon and overlaps the final lateral can lower the
        // speed. The distance to keep is taken off first: a gap of 20 m with 12 m to follow leaves
        // 8 m for slowing down.
        const float gap = other.forward.PositionAt(now.horizon) - node.distance - other.reach;
        if (gap > 0 && Overlaps(other, {lateral, lateral}, node.edge.onLine, node.speed, now.horizon, now.horizon))
            speed =
                std::min(speed, other.forward.StopCap(other.forward.SpeedAt(now.horizon), now.plannedBrake, gap - other.follow));
    }
    const float score =
        node.weightedDistance + speed * tuning.racePlannerTerminalTime * now.discount.Weight(now.horizon) + Bias(node);
    // A tie keeps the earlier way. The old score means nothing until best is valid, as Find resets
    // only that flag.
    if (best.valid && !(score > bestScore)) return;
    best = node;
    bestScore = score;
}

float PlanSearch::Value(const Node& node, int step) const {
    return node.weightedDistance + node.speed * tuning.racePlannerTerminalTime * now.discount.Weight(step * stepTime) +
           Bias(node);
}

// In metres of progress.
float PlanSearch::Bias(const Node& node) const {
    // Lock, goal and reversal are judged by the opening sweep, so a way earns nothing for reaching
    // the favoured lane by a later change.
    const PlanLane sweep = lanes[node.sweepLane];
    auto isAt = [&](std::optional<float> lateral) {
        return lateral && std::abs(sweep.lateral - *lateral) <= tuning.raceGapLockTolerance;
    };
    float bias = CommitmentBias(node) - tuning.racePlannerChangeCost * node.changes -
                 stepTime * node.trappedSteps * tuning.racePlannerTrapCost;
    if (moveSign * (sweep.lateral - now.lateral) < 0) bias -= tuning.racePlannerReversePenalty;
    if (node.usesLine) bias -= now.lineCost;
    if (isAt(now.lockedLateral)) bias += tuning.raceGapLockBonus * (sweep.isLine ? tuning.raceGapLockLineBonusScale : 1);
    if (isAt(now.avoidedLateral)) bias -= now.avoidPenalty;
    if (node.sweepLane == goalLane) bias += now.goalBonus;
    if (node.collidesLate) bias -= now.lateCollisionCost;
    return bias;
}

// Without these a move that is always best made a moment later would never be made.
float PlanSearch::CommitmentBias(const Node& node) const {
    const float delay = stepTime * node.escapeStep;
    // With no escape pending, keeping the lane earns the bonus and a first move costs more the
    // later it starts. A way without a move has escape step 0 and pays nothing.
    if (!now.escapeLateral) return (node.sweepLane == keptLane ? now.keepBonus : 0) - delay * tuning.racePlannerMoveDelayCost;
    const bool escapes =
        node.escapeLane >= 0 &&
        (lanes[node.escapeLane].lateral - now.lateral) * Sign(*now.escapeLateral - now.lateral) > tuning.gapSwitchMinDistance;
    // Lateness counts only beyond the earlier plan's start plus one step of tolerance: due in 0.5
    // s with steps of 0.25 s, a move at 0.75 s is free and one at 1 s pays for 0.25 s.
    return escapes ? now.keepBonus - tuning.racePlannerEscapeDelayCost * std::max(0.f, delay - now.escapeStartsIn - stepTime) : 0;
}

void PlanSearch::Store(RacePlan& plan) {
    plan.target = lanes[best.sweepLane].lateral;
    plan.targetIsLine = lanes[best.sweepLane].isLine;
    plan.scrapeAllowance = best.usesLine ? now.lineAllowance : now.allowance;
    plan.stepTime = stepTime;
    plan.acceleration = now.acceleration;
    plan.model = now.model;
    plan.escapeLateral = best.escapeLane < 0 ? std::nullopt : std::optional(lanes[best.escapeLane].lateral);
    plan.escapeStart = stepTime * best.escapeStep;
    plan.segments.clear();
    plan.path.assign(steps + 1, best.edge.to);
    plan.speeds.assign(steps + 1, now.speed);
    StoreEdge(best, plan);
}

// Those before it first. It is driven once more for its speeds.
void PlanSearch::StoreEdge(const Node& end, RacePlan& plan) {
    using Kind = RacePlan::Segment::Kind;
    const Edge& edge = end.edge;
    const bool first = edge.parent < 0;
    // The recursion writes the earliest edge first. Each edge fills the path up to the horizon and
    // the next overwrites it from its own first step, so the order must stay.
    if (!first) StoreEdge(nodes[edge.parent], plan);
    if (first && std::abs(edge.from - now.lateral) > 0.01f)
        plan.segments.push_back({Kind::Stop, 0, now.lateral, edge.from, now.lateralSpeed});
    plan.segments.push_back({edge.stays ? Kind::Drift : Kind::Move, stepTime * (edge.firstStep + edge.hold), edge.from, edge.to,
                             edge.startSpeed, stepTime * edge.duration});
    for (int step = edge.firstStep; step <= steps; ++step) plan.path[step] = LateralOn(edge, step);

    Node again = end;
    // The node already holds the totals from the end of its edge, so the second drive must begin
    // again from those of its parent.
    again.distance = first ? 0 : nodes[edge.parent].distance;
    again.speed = first ? now.speed : nodes[edge.parent].speed;
    float lateral = 0;
    CollectNear(edge, nearFirstEdge);
    Drive(again, nearFirstEdge, lateral, &plan.speeds);
}

// Obstacle times count from the latest Prepare but plan times from when the plan was made, hence
// the age added to plan lookups only.
bool PlanSearch::IsStillClear(const RacePlan& plan, float age) const {
    constexpr float kCheckTime = 1.001f;
    if (plan.segments.empty()) return false;
    const float stride = stepTime / 2;
    float distance = 0;
    for (float time = stride; time <= kCheckTime; time += stride) {
        const float before = age + time - stride, speed = plan.SpeedAt(age + time);
        // Mean speed times stride: 20 and 22 m/s over 0.125 s add 2.625 m.
        distance += stride * (plan.SpeedAt(before) + speed) / 2;
        const Band band = Band::Between(plan.LateralAt(before).lateral, plan.LateralAt(age + time).lateral);
        for (const Obstacle& other : obstacles)
            if (Overlaps(other, band, plan.targetIsLine, speed, time - stride, time) && !IsLeftAlone(other, band) &&
                std::abs(other.forward.PositionAt(time) - distance) < other.reach + kPlanLengthMargin)
                return false;
    }
    return true;
}

}  // namespace RaceAI
