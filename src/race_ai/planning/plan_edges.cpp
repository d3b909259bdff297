// How the search drives one edge in thought.
#include "race_ai/planning/plan_search.h"
#include "race_ai/planning/race_split.h"

namespace RaceAI {

// An edge is a stretch of the plan: it first holds its lateral for some steps and then moves over
// to the lane. All times in it are whole steps.
PlanSearch::Edge PlanSearch::MakeEdge(int parent, float from, bool fromLine, int lane, int firstStep, int hold,
                                      float sweepFrom) const {
    Edge edge{parent, lane, from, lanes[lane].lateral, sweepFrom, 0, firstStep, hold, 1, fromLine || lanes[lane].isLine};
    const float shift = edge.to - from;
    // Only the very first move starts with the car's real sideways speed. If the car is drifting
    // the other way, the product is negative and counts as 0.
    if (parent < 0 && hold == 0 && now.model.profiled) edge.startSpeed = std::max(0.f, now.lateralSpeed * Sign(shift));
    edge.stays = !IsMove(shift);
    if (!edge.stays)
        edge.duration = std::max(
            1, CeilToInt(now.model.MoveTime(std::abs(shift), edge.startSpeed) / stepTime - (now.model.profiled ? 0.001f : 0)));
    return edge;
}

float PlanSearch::LateralOn(const Edge& edge, int step) const {
    // With a first step of 4 and a hold of 2, step 8 is 2 steps into the move; over a duration of
    // 4 that is halfway.
    const auto moved = static_cast<float>(step - edge.firstStep - edge.hold);
    if (edge.stays || !now.model.profiled) return Lerp(edge.from, edge.to, moved / static_cast<float>(edge.duration));
    const float shift = edge.to - edge.from;
    return edge.from + Sign(shift) * now.model.Profile(stepTime * moved, std::abs(shift), edge.startSpeed).distance;
}

PlanSearch::Stride PlanSearch::StrideOf(const Edge& edge, int step, float startLateral) const {
    // The band covers all between the start and end laterals. The caller passes the end of the
    // stride before as the start, so that no strip between two strides goes unchecked.
    const float end = LateralOn(edge, step);
    return {step, stepTime * (step - 1), stepTime * step, Band::Between(startLateral, end), end};
}

// The player behind looks out for the car himself, unless a rival moves over in front of him or into his side.
void PlanSearch::CollectNear(const Edge& edge, Obstacles& near) const {
    // Drive sees nothing but what is collected here, so the sweep must be at least as wide as the
    // bands that Overlaps tests later.
    const Band sweep = Band::Between(edge.from, edge.to).With(edge.sweepFrom).Widened(now.halfWidth + kStaticClearance);
    auto looksOut = [&](const Obstacle& other) {
        return other.isPlayer && other.forward.distance < 0 &&
               (edge.stays || !now.sparesPlayer || other.envelope.Overlaps(Band::Around(now.lateral, other.ownHalf)));
    };
    near.clear();
    // The list holds pointers into obstacles, which must therefore not be changed while it is in
    // use.
    for (const Obstacle& other : obstacles)
        if (other.envelope.Overlaps(sweep) && !looksOut(other)) near.push_back(&other);
}

const PlanSearch::Obstacles& PlanSearch::NearPair(int fromLane, const Edge& edge) {
    // With 8 as kMostLanes, the pair from lane 2 to lane 3 is entry 19. A lane index must stay
    // below kMostLanes, or pairs would share an entry.
    const int pair = fromLane * kMostLanes + edge.lane;
    // The first edge of a pair fills the list for all later ones, so these must sweep the same
    // laterals.
    if (!std::exchange(pairKnown[pair], true)) CollectNear(edge, nearPairs[pair]);
    return nearPairs[pair];
}

bool PlanSearch::Overlaps(const Obstacle& other, Band band, bool onLine, float speed, float from, float to) const {
    float half = other.ownHalf;
    // On a line between lanes a narrower body counts, as long as the closing speed suits a split.
    // With a half width of 0.9, a larger allowance of 0.3 and a slack of 0.1, 0.5 m are left.
    if (const float closing = speed - other.forward.speed; onLine && other.maySplit && IsSplitClosingSpeed(closing, tuning))
        half = now.halfWidth - std::max(now.allowance, now.lineAllowance * SplitOverlapShare(closing, tuning)) -
               tuning.racePlanBlockerExtraSlack;
    // A car that moves sideways is tested where it is during these moments, any other by its whole
    // envelope.
    return (other.motion.Moves() ? other.motion.Between(from, to) : other.envelope).Overlaps(band.Widened(half));
}

// What overlaps the car already is no new collision, unless the plan goes farther into it.
bool PlanSearch::IsLeftAlone(const Obstacle& other, Band band) const {
    constexpr float kSlack = 0.15f;  // m
    if (other.overlapSide == 0) return false;
    // With the overlap on the positive side and the car at 2, the band may reach up to 2.15; to
    // the negative side it is free.
    return other.overlapSide > 0 ? band.max <= now.lateral + kSlack : band.min >= now.lateral - kSlack;
}

// How many of the two lanes beside a lateral are no way out.
int PlanSearch::BlockedSides(float lateral, float time, float distance) const {
    constexpr float kEdgeSlack = 1, kLengthMargin = 2;  // m
    auto blocked = [&](float side) {
        // Beyond the outermost lanes there is no way out: with centres from 0 to 7 and a spacing
        // of 3.5, the side at 10.5 is blocked. The centres must be sorted, and there must be at
        // least one.
        if (side < centres.front() - kEdgeSlack || side > centres.back() + kEdgeSlack) return true;
        return std::ranges::any_of(obstacles, [&](const Obstacle& other) {
            // Tested at a single moment and off the line, so no split allowance makes a side look
            // free.
            return Overlaps(other, {side, side}, false, 0, time, time) &&
                   std::abs(other.forward.PositionAt(time) - distance) < other.reach + kLengthMargin;
        });
    };
    return blocked(lateral - laneSpacing) + blocked(lateral + laneSpacing);
}

// Moves the node to the edge's end, or to the horizon. `lateral` is where that is.
PlanSearch::Outcome PlanSearch::Drive(Node& node, const Obstacles& near, float& lateral, std::vector<float>* speeds) const {
    const Edge& edge = node.edge;
    const int end = std::min(edge.firstStep + edge.hold + edge.duration, steps);
    // The first stride starts from sweepFrom, which widens its band if the car is not yet on the
    // edge's own start.
    lateral = edge.sweepFrom;
    for (int step = edge.firstStep + 1; step <= end; ++step) {
        const Stride stride = StrideOf(edge, step, lateral);
        const float slowest = node.speed - now.fullBrake * stepTime;
        float limit = std::min(now.topSpeed, node.speed + stepTime * now.acceleration);
        // Once the limit is down to what full braking reaches, further obstacles cannot change the
        // speed, so the loop ends early.
        for (size_t i = 0; i < near.size() && limit > slowest; ++i)
            limit = std::min(limit, SpeedCap(node, stride, *near[i]));
        // A cap below the slowest speed cannot be met. Then the car brakes fully, and FindHit
        // tells whether that is enough.
        const float speed = std::max(slowest, limit);
        // The mean of both speeds counts: from 20 to 18 m/s in 0.25 s makes 4.75 m.
        const float travel = stepTime * (node.speed + speed) / 2;

        // The node still holds the start of the stride here, and FindHit needs both ends, so it
        // must not be updated before.
        if (const Obstacle* hit = FindHit(node, stride, near, speed, node.distance + travel)) {
            // An early hit rules the edge out. A later one lies in a less certain future, and the
            // rest of the horizon is merely counted at no more than the other's speed.
            if (stride.from < now.hardCollisionTime - 0.001f) return Outcome::Collides;
            node.speed = std::min(node.speed, hit->forward.SpeedAt(stride.from));
            node.distance += (now.horizon - stride.from) * node.speed;
            node.weightedDistance += node.speed * now.discount.Integral(stride.from, now.horizon);
            // The caller's list must have room for index steps, as the steps count from 1.
            if (speeds) std::fill(speeds->begin() + step, speeds->end(), node.speed);
            return Outcome::CollidesLate;
        }
        const bool brakesHard = speed < node.speed - stepTime * now.plannedBrake / 2;
        // Hard means more than half the planned braking. Such a step counts as trapped only if
        // both sides are blocked as well.
        if (brakesHard && BlockedSides(stride.endLateral, stride.to, node.distance + travel) == 2) ++node.trappedSteps;
        node.speed = speed;
        node.distance += travel;
        node.weightedDistance += travel * now.discount.MeanWeight(stride.from, stride.to);
        if (speeds) (*speeds)[step] = speed;
        lateral = stride.endLateral;
    }
    return Outcome::Arrives;
}

float PlanSearch::SpeedCap(const Node& node, const Stride& stride, const Obstacle& other) const {
    const Edge& edge = node.edge;
    // The gap as it would be after this step at unchanged speed.
    const float gap = other.forward.PositionAt(stride.to) - (node.distance + node.speed * stepTime) - other.reach;
    if (gap <= kPlanLengthMargin || (other.isPlayer && !now.heedsPlayerSpeed)) return kNoLimit;  // a matter for FindHit
    if (!Overlaps(other, stride.band, edge.onLine, node.speed, stride.from, stride.to)) return kNoLimit;
    const float speed = other.forward.SpeedAt(stride.to), dodgeRoom = std::max(0.f, gap - kDodgeGap);
    const float following = other.forward.StopCap(speed, now.plannedBrake, gap - other.follow);
    // Behind the player, something almost standing or something sliding, bravery does not count:
    // he keeps to planned braking and the full follow distance.
    if (other.isPlayer || speed < 1 || other.motion.kind == LateralMotion::Kind::Slides) return following;

    auto braving = [&] {
        // Bravery 0 gives the following cap, 1 the one for full braking up to the dodge gap. The
        // max keeps a brave driver from ending up slower than a timid one.
        return std::max(following, Lerp(following, other.forward.StopCap(speed, now.fullBrake, dodgeRoom), now.bravery));
    };
    if (edge.stays) {
        // The band of the stride may still touch a car that he is clear of at its end, and that
        // one need not slow him down.
        const bool inTheWay =
            Overlaps(other, {stride.endLateral, stride.endLateral}, edge.onLine, node.speed, stride.to, stride.to);
        return inTheWay ? StayingCap(node, stride, braving(), speed, dodgeRoom) : kNoLimit;
    }
    // The car is in the way in the target lane too, so pulling over does not get him past it.
    if (Overlaps(other, {edge.to, edge.to}, edge.onLine, node.speed, stride.to, now.horizon))
        return now.model.profiled ? braving() : following;
    return speed + DodgingCap(node, stride, other, dodgeRoom);
}

// A brave driver with a free lane beside him closes in as fast as still lets him pull out.
float PlanSearch::StayingCap(const Node& node, const Stride& stride, float cap, float speed, float dodgeRoom) const {
    // This applies just to plans without a lane change so far, and not to the profiled model.
    if (!tuning.racePlannerStayEscapeCap || now.bravery <= 0 || now.model.profiled || node.changes > 0) return cap;
    const float pullOutTime = now.model.MoveTime(laneSpacing / 2, 0) + kDodgeReactionTime + tuning.racePlannerDodgeTimeMargin;
    // With 12 m of room and 1.5 s to pull out he may be 8 m/s faster than the car. At a bravery of
    // 0.5 and a cap of 2 m/s above its speed, 5 are allowed.
    const float escaping = Lerp(cap, speed + dodgeRoom / pullOutTime, now.bravery);
    return escaping > cap && BlockedSides(stride.endLateral, stride.to, node.distance + node.speed * stepTime) < 2 ? escaping
                                                                                                                   : cap;
}

// How much faster than a car it may be while it moves out from behind it.
float PlanSearch::DodgingCap(const Node& node, const Stride& stride, const Obstacle& other, float dodgeRoom) const {
    const Edge& edge = node.edge;
    const int end = edge.firstStep + edge.hold + edge.duration;
    int behindFor = 0;  // steps
    Stride later = stride;
    // Counts the strides after this one in which he is still behind the car. Each starts where the
    // last ended, and the first clear one ends the count.
    for (int step = stride.step + 1; step <= end; ++step, ++behindFor) {
        later = StrideOf(edge, step, later.endLateral);
        if (!Overlaps(other, later.band, edge.onLine, node.speed, later.from, later.to)) break;
    }
    const float braking = std::sqrt(2 * now.fullBrake * dodgeRoom);
    // Three more strides of 0.25 s and a margin of 0.25 s make 1 s, so 10 m of room allow 10 m/s.
    // Full braking sets the floor: 8 m/s² over 4 m give 8 m/s.
    return std::max(braking, Lerp(braking, dodgeRoom / (stepTime * behindFor + tuning.racePlannerDodgeTimeMargin), now.bravery));
}

const PlanSearch::Obstacle* PlanSearch::FindHit(const Node& node, const Stride& stride, const Obstacles& near, float speed,
                                                float distance) const {
    for (const Obstacle* other : near) {
        const float length = other->reach + kPlanLengthMargin;
        // Both are distances from the car to the other, at the start and at the end of the stride;
        // negative means behind.
        const float before = other->forward.PositionAt(stride.from) - node.distance,
                    after = other->forward.PositionAt(stride.to) - distance;
        // Testing the whole span between them catches a car that is passed within one step: with a
        // length of 5, going from 6 to -6 touches.
        const bool touches = std::max(before, after) > -length && std::min(before, after) < length;
        const float faster = other->forward.SpeedAt(stride.to) - speed;
        // Moving over in front of a faster car counts as a hit if that car closes the gap in about
        // a second, plus 2 m. At 10 m/s faster, a gap of 11 m is too short and one of 13 m will
        // do.
        const bool cutsItOff = !node.edge.stays && after < -length && faster > 1 && -after - length < faster + 2;
        // An overlap that exists already excuses touching, but not cutting off.
        if ((cutsItOff || (touches && !IsLeftAlone(*other, stride.band))) &&
            Overlaps(*other, stride.band, node.edge.onLine, speed, stride.from, stride.to))
            return other;
    }
    return nullptr;
}

}  // namespace RaceAI
