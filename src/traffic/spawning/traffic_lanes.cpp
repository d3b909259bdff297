/*
 * Holds the track's lanes and sorts the vehicles into them. Collect fills three lists that share
 * one index, the lane's number: the lanes, their waypoints and their vehicles. It has to run
 * before anything asks by number. Vehicles then come and go through MoveCarToLaneIndex and
 * DropInactive, while the player's side and the lanes' continuations are worked out from the
 * waypoints on request.
 */
#include "traffic/spawning/traffic_lanes.h"

#include "foundation/lanes/lane_root_lanes.h"
#include "foundation/lanes/lane_waypoints.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/lanes/lane_end_continuation_finder.h"
#include "traffic/lanes/merged_lane_info.h"
#include "traffic/spawning/traffic_controller.h"

namespace {

constexpr float kPlayerSideSearchRadius = 40;  // m
// Least cosine between the player's heading and a stretch of lane, about 45 degrees either way.
constexpr float kPlayerSideMinHeadingDot = 0.7f;

Ref<TrafficMergedLane> ReadLane(const Ref<Transform>& laneObject) {
    const Ref<TrafficMergedLane> lane = New<TrafficMergedLane>();
    lane->name = laneObject->object->name;
    lane->waypoints = LaneWaypoints::Of(laneObject).All();
    if (const Ref<MergedLaneInfo> info = laneObject->Get<MergedLaneInfo>()) {
        lane->direction = info->direction;
        lane->slot = info->slot;
        lane->isReducedTrafficLane = info->isReducedTrafficLane;
    } else {
        LogWarning("[TrafficController] '" + lane->name + "' şeridinde MergedLaneInfo yok; Forward/Left sayıldı.");
    }
    return lane;
}

}  // namespace

// The continuation cache goes too, since its keys are lane numbers, which a new collection hands
// out afresh.
void TrafficLanes::Collect(const Ref<Transform>& laneRoot, int minimumWaypointCount, const Ref<TrafficController>& owner) {
    lanes.clear();
    laneWaypointLists.clear();
    laneEndContinuationCache.clear();
    List<Ref<Transform>> laneObjects;
    LaneRootLanes::Collect(laneRoot, laneObjects);
    for (const Ref<Transform>& laneObject : laneObjects) {
        // Two waypoints are the least whatever is asked for, as one alone has no direction. A
        // skipped lane leaves no gap in the numbering.
        if (LaneWaypoints::Of(laneObject).Count() < std::max(minimumWaypointCount, 2)) continue;
        lanes.push_back(ReadLane(laneObject));
        lanes.back()->owner = owner;
        laneWaypointLists.push_back(lanes.back()->waypoints);
    }
    activeCarsPerLane.assign(lanes.size(), {});
    // Reserved after the assign, since copies of an empty list need not keep its capacity.
    for (List<Ref<SceneObject>>& vehicles : activeCarsPerLane) vehicles.reserve(32);
}

// Compares with the first lane; with no lanes the test never runs, so lanes[0] is not touched.
bool TrafficLanes::HasBothLaneDirections() const {
    return std::ranges::any_of(lanes, [&](const Ref<TrafficMergedLane>& lane) { return lane->direction != lanes[0]->direction; });
}

// Looks for the nearest stretch of lane that runs the player's way. If none lies within the search
// radius, the side stays as it was.
void TrafficLanes::ResolvePlayerSide(const Transform& player) {
    if (!HasBothLaneDirections()) return;
    const Vector3 position = player.Position(), heading = FlatDirection(player.Forward());
    float best = kPlayerSideSearchRadius * kPlayerSideSearchRadius;
    for (const Ref<TrafficMergedLane>& lane : lanes) {
        const List<Vector3>& points = lane->waypoints;
        for (int i = 0; i + 1 < points.Count(); ++i) {
            const Vector3 segment = points[i + 1] - points[i];
            const float flatLength = std::sqrt(FlatLengthSqr(segment));
            // Compares against the flat length instead of normalising: a level 10 m stretch needs
            // a dot of at least 7. Skipping very short stretches also keeps the division below
            // from meeting zero.
            if (flatLength < 0.01f || Dot(heading, segment) < kPlayerSideMinHeadingDot * flatLength) continue;
            // How far along the stretch the player is, held to its ends: 4 m along a 10 m stretch
            // gives 0.4, and 2 m before its start gives 0.
            const float share = Clamp01(Dot(position - points[i], segment) / segment.LengthSquared());
            const float distanceSqr = (points[i] + segment * share - position).LengthSquared();
            if (distanceSqr >= best) continue;
            best = distanceSqr;
            playerSideDirection = lane->direction;
        }
    }
}

TrafficLanes::Continuation TrafficLanes::FindContinuation(int lane, Vector3 endPoint, Vector3 approachDirection,
                                                          float maxDistance, float minDot) {
    if (lane < 0) return {};
    // The new entry starts as "none", so a failed search is remembered as well. The limits are
    // compared exactly, so a slightly different distance or dot leads to a search of its own.
    const auto [known, isNew] = laneEndContinuationCache.try_emplace({lane, maxDistance, minDot});
    Continuation& found = known->second;
    if (isNew)
        LaneEndContinuationFinder::TryFind(laneWaypointLists, lane, endPoint, approachDirection, maxDistance, minDot, found.lane,
                                           found.waypoint);
    return found;
}

// Counts rather than taking the list's size, as inactive vehicles stay listed until DropInactive.
int TrafficLanes::ActiveCount(int lane) const { return static_cast<int>(std::ranges::count_if(VehiclesIn(lane), &IsOnRoad)); }

void TrafficLanes::MoveCarToLaneIndex(const Ref<SceneObject>& vehicle, int lane) {
    if (!vehicle) return;
    // Removed from all the lanes first, so that a vehicle is never counted in two, and a repeated
    // call for the same lane adds no second entry.
    for (List<Ref<SceneObject>>& vehicles : activeCarsPerLane) vehicles.Remove(vehicle);
    if (lane >= 0 && lane < Count()) activeCarsPerLane[lane].push_back(vehicle);
}

// Null entries go as well, since IsOnRoad is false for them. Do not call it while walking a list
// from VehiclesIn.
void TrafficLanes::DropInactive() {
    for (List<Ref<SceneObject>>& vehicles : activeCarsPerLane) std::erase_if(vehicles, std::not_fn(&IsOnRoad));
}
