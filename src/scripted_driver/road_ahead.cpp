#include "scripted_driver/road_ahead.h"

#include "foundation/lanes/lane_root_lanes.h"
#include "foundation/lanes/lane_waypoints.h"
#include "traffic/lanes/flat_geometry.h"

namespace {
constexpr float kSight = 400;      // m
constexpr float kWidestRoad = 16;  // m from the car to the farthest lane of its own side
}  // namespace

RoadAhead::RoadAhead(List<Vector3> all) : points(std::move(all)), distances{0} {
    for (size_t i = 1; i < points.size(); ++i) distances.push_back(distances.back() + FlatDistance(points[i - 1], points[i]));
}

std::optional<RoadAhead> RoadAhead::Find(Vector3 position, Vector3 heading) {
    List<Ref<Transform>> all;
    LaneRootLanes::Collect(LaneRootLanes::FindRoot(), all);
    std::optional<RoadAhead> ruler;
    for (const Ref<Transform>& lane : all) {
        RoadAhead one(LaneWaypoints::Of(lane).All());
        if (one.points.size() < 2) continue;
        const Place car = one.PlaceOf(position);
        if (FlatDot(car.forward, heading) <= 0 || std::abs(car.lateral) > kWidestRoad) continue;
        if (!ruler) ruler = std::move(one);
        ruler->lanes.push_back(ruler->PlaceOf(position).lateral - car.lateral);
    }
    if (ruler) std::ranges::sort(ruler->lanes);
    return ruler;
}

size_t RoadAhead::SegmentAt(float along) const {
    const auto behind = std::ranges::upper_bound(distances, along) - distances.begin() - 1;
    return static_cast<size_t>(std::clamp<ptrdiff_t>(behind, 0, std::ssize(points) - 2));
}

RoadAhead::Place RoadAhead::Nearest(Vector3 position, size_t first, size_t last) const {
    Place nearest;
    float least = INFINITY;
    for (size_t i = first; i <= last; ++i) {
        const Vector3 segment = points[i + 1] - points[i];
        if (!HasFlatDirection(segment)) continue;
        const float share = NearestShare(points[i], segment, position);
        const Vector3 away = position - (points[i] + segment * share);
        if (FlatLengthSqr(away) >= least) continue;
        least = FlatLengthSqr(away);
        const Vector3 forward = FlatDirection(segment);
        nearest = {Lerp(distances[i], distances[i + 1], share), std::copysign(std::sqrt(least), FlatDot(away, RightOf(forward))),
                   forward};
    }
    return nearest;
}

RoadAhead::Place RoadAhead::PlaceOf(Vector3 position) const { return Nearest(position, 0, points.size() - 2); }

RoadAhead::Place RoadAhead::PlaceOf(Vector3 position, float near) const {
    const Place place = Nearest(position, SegmentAt(near - kSight), SegmentAt(near + kSight));
    return std::abs(place.lateral) > kWidestRoad || place.along >= distances.back() ? PlaceOf(position) : place;
}

Vector3 RoadAhead::PointAt(float along, float lateral) const {
    if (FlatDistance(points.front(), points.back()) < 1) along = Repeat(along, distances.back());
    const size_t i = SegmentAt(along);
    const Vector3 forward = FlatDirection(points[i + 1] - points[i]);
    return points[i] + forward * (along - distances[i]) + RightOf(forward) * lateral;
}

float RoadAhead::CurvatureAt(float along) const {
    constexpr float kSpan = 24;  // m
    const Vector3 here = PointAt(along, 0);
    const Vector3 before = FlatDirection(here - PointAt(along - kSpan, 0)),
                  after = FlatDirection(PointAt(along + kSpan, 0) - here);
    return FlatDot(after, RightOf(before)) / kSpan;
}
