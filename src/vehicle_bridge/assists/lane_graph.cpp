#include "vehicle_bridge/assists/lane_graph.h"

Vector3 LaneGraph::SegmentData::Nearest(Vector3 point) const {
    return Lerp(a, b, Dot(point - a, b - a) / (b - a).LengthSquared());
}

void LaneGraph::Add(std::string name, const List<Vector3>& points) {
    LaneData& lane = lanes.emplace_back(LaneData{std::move(name)});
    for (size_t i = 1; i < points.size(); ++i) {
        const Vector3 a = points[i - 1], b = points[i];
        if ((b - a).Flat().LengthSquared() < MinSqrMagnitude) continue;
        if (lane.segments.size() % SegmentChunkSize == 0) lane.chunkBoundsXZ.push_back({a.Flat(), {}});
        lane.chunkBoundsXZ.back().Include(b.Flat());
        lane.segments.push_back({a, b, (b - a).Flat().Normalized()});
    }
}

Vector3 LaneGraph::Ahead(const Place& from, float distance) const {
    Vector3 at = from.point;
    for (const SegmentData& segment : std::span(lanes[from.lane].segments).subspan(from.segment)) {
        const float left = Distance(at, segment.b);
        if (distance <= left) return at + segment.flatDir * distance;
        distance -= left;
        at = segment.b;
    }
    return at;
}
