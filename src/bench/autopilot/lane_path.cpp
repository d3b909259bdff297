#include "bench/autopilot/lane_path.h"

#include "foundation/lanes/lane_root_lanes.h"
#include "foundation/lanes/lane_waypoints.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/lanes/merged_lane_info.h"

namespace {

constexpr int kSearchWindow = 40;     // pieces to each side
constexpr float kStrayed = 50;        // m beyond which the neighbours are not enough
constexpr float kLoopGap = 20;        // m between the ends of a lane that goes round
constexpr float kShortestLane = 100;  // m
constexpr float kAlongLane = 0.3f;    // cosine from which a car faces along it

// "Lane_10" is the middle one of the player's side, whatever the road calls it.
std::string_view LaneAlias(std::string_view name, std::optional<TrafficDirection> side) {
    if (name != "Lane_10") return name;
    return side == TrafficDirection::Reverse ? "Reverse_Middle" : "Forward_Middle";
}

TrafficDirection DirectionOf(const Transform& lane) {
    const Ref<MergedLaneInfo> info = lane.object->Get<MergedLaneInfo>();
    return info ? info->direction : TrafficDirection::Forward;
}

}  // namespace

LanePath::LanePath(List<Vector3> all) : points(std::move(all)) {
    for (size_t i = 0; i < points.size(); ++i)
        distances.push_back(i == 0 ? 0 : distances[i - 1] + Distance(points[i - 1], points[i]));
}

bool LanePath::IsLoop() const { return !points.empty() && Distance(points.front(), points.back()) < kLoopGap; }

Vector3 LanePath::SamplePath(float distance) const {
    if (points.empty()) return {};
    const float along = Wrap(distance);
    const size_t next = static_cast<size_t>(std::ranges::lower_bound(distances, along) - distances.begin());
    if (next == 0) return points.front();
    if (next == points.size()) return points.back();
    return Lerp(points[next - 1], points[next], InverseLerp(distances[next - 1], distances[next], along));
}

Vector3 LanePath::ProjectOnSegment(int segment, Vector3 point) const {
    const Vector3 start = points[segment], along = points[segment + 1] - start;
    return start + along * Clamp01(Dot(point - start, along) / std::max(along.LengthSquared(), 0.0001f));
}

int LanePath::Closest(Vector3 point, int around) const {
    const int segments = points.Count() - 1;
    const bool loop = IsLoop();
    int closest = -1;
    float least = INFINITY;
    const auto consider = [&](int segment) {
        const float away = FlatLengthSqr(point - ProjectOnSegment(segment, point));
        if (away < least) least = away, closest = segment;
    };
    if (around >= 0 && segments > 0) {
        for (int i = around - kSearchWindow; i <= around + kSearchWindow; ++i) {
            if (loop) consider((i % segments + segments) % segments);
            else if (i >= 0 && i < segments) consider(i);
        }
        if (least <= kStrayed * kStrayed) return closest;
    }
    closest = -1, least = INFINITY;
    for (int i = 0; i < segments; ++i) consider(i);
    return closest;
}

float LanePath::DistanceAt(Vector3 point, int segment) const {
    return segment < 0 ? 0 : distances[segment] + Distance(points[segment], ProjectOnSegment(segment, point));
}

LanePick PickLane(std::string_view laneName, std::optional<TrafficDirection> side, const Transform& car) {
    const Ref<Transform> root = LaneRootLanes::FindRoot();
    if (!root) return {.info = "no LaneRoot"};
    const Vector3 position = car.Position(), forward = car.Forward().Flat().Normalized();

    List<Ref<Transform>> lanes;
    LaneRootLanes::Collect(root, lanes);
    LanePick pick;
    std::string name;
    float cross = INFINITY, alignment = 0;
    for (const Ref<Transform>& lane : lanes) {
        const LaneWaypoints::Points points = LaneWaypoints::Of(lane);
        const std::string& own = lane->object->name;
        if (points.Count() < 2 || (!laneName.empty() && own != laneName && own != LaneAlias(laneName, side))) continue;
        const TrafficDirection direction = DirectionOf(*lane);
        if (side && side != direction) {
            if (laneName.empty()) continue;
            return {.info = Format("lane {0} dir={1} != side={2}", laneName, direction, *side)};
        }
        LanePath path(points.All());
        const int nearest = path.Closest(position);
        const float away = FlatDistance(position, path.ProjectOnSegment(nearest, position));
        if (away >= cross) continue;
        alignment = Dot(forward, FlatDirection(path.Points()[nearest + 1] - path.Points()[nearest]));
        pick.path = std::move(path), name = own, cross = away;
    }
    if (pick.path.Points().empty()) return {.info = laneName.empty() ? "path none" : Format("lane {0} not found", laneName)};

    pick.againstFlow = alignment < kAlongLane;
    pick.info = Format("laneRoot={0} pts={1} length={2:0}m side={3} dot={4:0.00} cross={5:0.0} againstFlow={6} loop={7}", name,
                       pick.path.Points().Count(), pick.path.Length(), side ? EnumName(*side) : "?", alignment, cross,
                       pick.againstFlow, pick.path.IsLoop());
    if (pick.path.Length() <= kShortestLane) pick.path = {};
    return pick;
}
