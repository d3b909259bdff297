/*
 * Chooses the waypoint of a lane at which a traffic car may appear. CollectInWindow fills the
 * candidates, which later steps thin out, so it comes first in both searches. FindWavePoint then
 * takes any of those left, at random, while TryPickSpawnWaypoint keeps off the stretch the lane's
 * cars already fill and aims at a drawn spacing. On the player's side that choice also weighs when
 * cars of the other lanes would be reached, so that they don't form a wall. The lists and the car
 * radii are members used again from call to call.
 */
#include "traffic/spawning/spawn_points.h"

#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "race_ai/core/rival_ai.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/spawning/list_order.h"
#include "traffic/spawning/traffic_controller.h"

namespace {

constexpr float kClearanceMargin = 1.5f;      // m, around every car
constexpr float kUnknownCarRadius = 1.5f;     // m
constexpr float kForcedFreeRadius = 4;        // m
constexpr float kAdjacentLaneMaxLateral = 6;  // m
constexpr float kUnderfilledShare = 0.5f;     // of the cars that would fit in

Vector3 SegmentFrom(const TrafficMergedLane& lane, int waypoint) {
    return lane.waypoints[waypoint + 1] - lane.waypoints[waypoint];
}
// Two waypoints in the same place give no direction for a car to face.
bool LeadsOn(const TrafficMergedLane& lane, int waypoint) { return SegmentFrom(lane, waypoint).Normalized() != Vector3::Zero(); }

}  // namespace

// Metres along the player's heading, negative behind.
float SpawnPoints::AlongPlayer(Vector3 point) const { return Dot(point - traffic.player->Position(), traffic.player->Forward()); }
float SpawnPoints::LaneSpeed(int lane) const { return traffic.GetLaneSpeedKmh(lane) / 3.6f; }

void SpawnPoints::CollectInWindow(int lane, Window window) {
    const List<Vector3>& waypoints = traffic.Lanes()[lane]->waypoints;
    const Vector3 position = traffic.player->Position(), side = traffic.player->Forward() * (window.ahead ? 1.f : -1.f);
    const float nearestSqr = window.nearest * window.nearest, farthestSqr = window.farthest * window.farthest;
    candidates.clear();
    // The last waypoint is left out, as no segment starts there; SegmentFrom reads the one after.
    // A lane with one waypoint or none gives no candidates.
    for (int i = 0, last = waypoints.Count() - 1; i < last; ++i) {
        const Vector3 way = waypoints.data()[i] - position;
        const float distanceSqr = way.LengthSquared();
        if (distanceSqr <= farthestSqr && distanceSqr >= nearestSqr && Dot(way, side) >= 0) candidates.push_back(i);
    }
}

std::optional<int> SpawnPoints::FindWavePoint(int lane, Window window, bool forced) {
    const TrafficMergedLane& road = *traffic.Lanes()[lane];
    CollectInWindow(lane, window);
    std::erase_if(candidates, [&](int waypoint) {
        const Vector3 point = road.waypoints[waypoint];
        if (!LeadsOn(road, waypoint)) return true;
        // A forced search drops the lane's spacing and the look at neighbours, and asks only for
        // some room to the cars of every lane.
        if (forced) return HasAnyCloseCarAtPoint(point, kForcedFreeRadius);
        return GetNearestSameLaneGap(lane, point) < traffic.GetLaneSpacingMin(road.slot) ||
               IsBlockedByAdjacentLane(lane, waypoint);
    });
    if (candidates.empty()) return {};
    return candidates[Random::Range(0, candidates.Count())];
}

std::optional<int> SpawnPoints::TryPickSpawnWaypoint(int lane, Window window) {
    CollectInWindow(lane, window);
    DropWithinSpan(lane, window);
    const std::optional<int> picked = PickBySpacing(lane);
    // The drawn spacing is used up only by a success. Drawn anew at each failed try, short
    // spacings, which are met more easily, would win too often.
    if (picked) pendingSpacing[lane] = NAN;
    return picked;
}

// Nothing appears between cars that are there. A lane that is full enough grows only at the end from which the player, or its
// own cars, come.
void SpawnPoints::DropWithinSpan(int lane, Window window) {
    const Span span = GetLaneExtentAlongPlayer(lane, window.ahead);
    if (span.count == 0) return;
    const TrafficMergedLane& road = *traffic.Lanes()[lane];
    const float pitch = traffic.ActivePreset().MeanSpacing(road.slot) + TrafficDensityPreset::CarPitchPadding;
    // With a window to 300 m and a pitch of 60, 5 cars would fit, so a lane with 2 or fewer on
    // this side is underfilled and may grow at both ends.
    const bool underfilled = static_cast<float>(span.count) < window.farthest / pitch * kUnderfilledShare;
    // True if the lane's cars fall back towards the player, as oncoming ones do and slower ones on
    // his own side.
    const bool gaining = !traffic.Lanes().IsOnPlayerSide(lane) || traffic.GetPlayerSpeed() > LaneSpeed(lane);
    // Cars ahead that he gains on come from the far end, and so do cars behind that are faster
    // than he is. In the other two cases the cars draw away from him, and room opens at the near
    // end.
    const bool mayBeFar = underfilled || window.ahead == gaining, mayBeNear = underfilled || window.ahead != gaining;
    std::erase_if(candidates, [&](int waypoint) {
        const float distance = std::abs(AlongPlayer(road.waypoints[waypoint]));
        return !(mayBeFar && distance >= span.farthest) && !(mayBeNear && distance <= span.nearest);
    });
}

SpawnPoints::Span SpawnPoints::GetLaneExtentAlongPlayer(int lane, bool ahead) const {
    Span span;
    for (const Ref<SceneObject>& vehicle : traffic.Lanes().VehiclesIn(lane)) {
        if (!TrafficLanes::IsOnRoad(vehicle)) continue;
        // Turned round for the side behind, so that distances on the wanted side are positive and
        // the others drop out.
        const float distance = AlongPlayer(vehicle->transform->Position()) * (ahead ? 1.f : -1.f);
        if (distance >= 0) span = {span.count + 1, std::min(span.nearest, distance), std::max(span.farthest, distance)};
    }
    return span;
}

std::optional<int> SpawnPoints::PickBySpacing(int lane) {
    const TrafficMergedLane& road = *traffic.Lanes()[lane];
    const float least = traffic.GetLaneSpacingMin(road.slot), most = traffic.GetLaneSpacingMax(road.slot);
    const float wanted = PendingSpacing(lane);
    const float avoidance = traffic.Lanes().IsOnPlayerSide(lane) ? traffic.Settings().laneWallAvoidance : 0;
    // Half the spacing range, scaled by the avoidance, but not less than WindowHalfMeters. A range
    // from 20 to 60 with an avoidance of 0.5 gives 10, if that is the larger: for a wanted 35,
    // gaps from 25 to 45 will do.
    const float tolerance = std::max((most - least) * avoidance / 2, TrafficDensityPreset::WindowHalfMeters);
    if (avoidance > 0) CollectArrivals(lane);

    scored.clear();
    fallback.clear();
    // Waypoints are collected in lane order. Mixing them lets chance decide between equals, since
    // the sort in FirstFree keeps their order.
    Shuffle(candidates);
    for (const int waypoint : candidates) {
        const Vector3 point = road.waypoints[waypoint];
        const float gap = GetNearestSameLaneGap(lane, point);
        // However wide the tolerance, the gap never goes below the least spacing of the lane.
        if (gap < std::max(least, wanted - tolerance)) continue;
        if (gap > wanted + tolerance) {
            // FLT_MAX means an empty lane: no point misses there, so all get 0 and the mixed order
            // decides. Otherwise the miss is the excess, 15 for a gap of 50 when 35 was wanted.
            fallback.push_back({waypoint, gap == FLT_MAX ? 0 : gap - wanted});
        } else if (avoidance > 0) {
            const float arrival = TrafficWallCheck::ArrivalSeconds(AlongPlayer(point), LaneSpeed(lane), traffic.GetPlayerSpeed());
            const float clearance = TrafficWallCheck::Clearance(arrival, road.slot, arrivalsBySlot);
            scored.push_back({waypoint, TrafficWallCheck::Cost(gap, wanted, 2 * tolerance, clearance, avoidance)});
        } else if (IsSpawnPointFree(lane, waypoint)) {
            return waypoint;
        }
    }
    // Until there are points beyond the tolerance, only its near part has come into reach: choosing now would crowd the lane.
    if (fallback.empty()) return {};
    // The points too far out count only if none within the tolerance is free.
    const std::optional<int> best = FirstFree(lane, scored);
    return best ? best : FirstFree(lane, fallback);
}

std::optional<int> SpawnPoints::FirstFree(int lane, List<Rated>& rated) {
    // Lowest miss first, so the first free point is the best one and the rest need no test.
    SortInPlace(rated, &Rated::miss);
    for (const Rated& point : rated)
        if (IsSpawnPointFree(lane, point.waypoint)) return point.waypoint;
    return {};
}

void SpawnPoints::CollectArrivals(int pickingLane) {
    const TrafficLanes& lanes = traffic.Lanes();
    for (List<float>& arrivals : arrivalsBySlot) arrivals.clear();
    for (int lane = 0; lane < lanes.Count(); ++lane) {
        // The picking lane is left out, as its own cars are already kept apart by the gap.
        if (lane == pickingLane || !lanes.IsOnPlayerSide(lane)) continue;
        for (const Ref<SceneObject>& vehicle : lanes.VehiclesIn(lane)) {
            if (!TrafficLanes::IsOnRoad(vehicle)) continue;
            const float along = AlongPlayer(vehicle->transform->Position());
            const float arrival = TrafficWallCheck::ArrivalSeconds(along, LaneSpeed(lane), traffic.GetPlayerSpeed());
            // A NaN compares false with everything and would upset any search for the nearest
            // arrival.
            if (!std::isnan(arrival)) arrivalsBySlot[SlotIndex(lanes[lane]->slot)].push_back(arrival);
        }
    }
}

float SpawnPoints::PendingSpacing(int lane) {
    // NAN marks a lane with nothing drawn yet. Growing the list leaves the spacings of the other
    // lanes as they are.
    pendingSpacing.resize(traffic.LaneCount(), NAN);
    float& spacing = pendingSpacing[lane];
    if (std::isnan(spacing)) spacing = traffic.ActivePreset().DrawSpacing(traffic.Lanes()[lane]->slot, Random::Value());
    return spacing;
}

bool SpawnPoints::IsSpawnPointFree(int lane, int waypoint) {
    const TrafficMergedLane& road = *traffic.Lanes()[lane];
    return LeadsOn(road, waypoint) && !Torvex_RivalAI::IsTrafficSpawnBlocked(road.waypoints[waypoint], LaneSpeed(lane)) &&
           !IsBlockedByAdjacentLane(lane, waypoint);
}

bool SpawnPoints::IsBlockedByAdjacentLane(int lane, int waypoint) {
    const TrafficLanes& lanes = traffic.Lanes();
    const Vector3 point = lanes[lane]->waypoints[waypoint], forward = FlatDirection(SegmentFrom(*lanes[lane], waypoint));
    for (int other = 0; other < lanes.Count(); ++other) {
        if (other == lane || lanes[other]->direction != lanes[lane]->direction) continue;
        for (const Ref<SceneObject>& vehicle : lanes.VehiclesIn(other)) {
            if (!TrafficLanes::IsOnRoad(vehicle)) continue;
            const Vector3 way = (vehicle->transform->Position() - point).Flat();
            // What remains of the way once its part along the lane is taken off is the sideways
            // distance. With a car radius of 2.3 m a neighbour blocks if it is within 6 m sideways
            // and less than 3.8 m ahead or behind.
            const float along = Dot(way, forward), lateral = Distance(way, forward * along);
            if (lateral <= kAdjacentLaneMaxLateral && std::abs(along) < GetCarApproxRadius(*vehicle) + kClearanceMargin)
                return true;
        }
    }
    return false;
}

// Free metres from the point to the nearest car of the lane, in a straight line: a car 40 m off
// with a radius of 2.3 leaves 36.2. It is negative on top of a car, and FLT_MAX when there is none
// on the road.
float SpawnPoints::GetNearestSameLaneGap(int lane, Vector3 point) {
    float nearest = FLT_MAX;
    for (const Ref<SceneObject>& vehicle : traffic.Lanes().VehiclesIn(lane))
        if (TrafficLanes::IsOnRoad(vehicle))
            nearest = std::min(nearest,
                               Distance(point, vehicle->transform->Position()) - GetCarApproxRadius(*vehicle) - kClearanceMargin);
    return nearest;
}

// The required room comes on top of radius and margin: 4 m asks for 7.8 m to the middle of a car
// with a radius of 2.3.
bool SpawnPoints::HasAnyCloseCarAtPoint(Vector3 point, float required) {
    for (int lane = 0; lane < traffic.LaneCount(); ++lane)
        if (GetNearestSameLaneGap(lane, point) < required) return true;
    return false;
}

float SpawnPoints::GetCarApproxRadius(const SceneObject& vehicle) {
    // The list is sorted by id for this search. When the id is missing, the place found is where
    // it belongs, so inserting there keeps the order.
    const auto known = std::ranges::lower_bound(carRadii, vehicle.Id(), {}, &std::pair<uint64_t, float>::first);
    if (known != carRadii.end() && known->first == vehicle.Id()) return known->second;
    float radius = kUnknownCarRadius;
    if (const Ref<Collider> collider = vehicle.GetInChildren<Collider>())
        radius = std::max(collider->GetBounds().extents.x, collider->GetBounds().extents.z);
    carRadii.emplace(known, vehicle.Id(), radius);
    return radius;
}
