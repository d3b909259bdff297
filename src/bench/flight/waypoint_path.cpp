#include "bench/flight/waypoint_path.h"

namespace {

struct LanePiece {
    std::string name;
    List<Vector3> points;
};
struct RoadPiece {
    std::vector<LanePiece> lanes;
    bool isUsed = false;
};

RoadPiece LanesBelow(const Transform& waypointRoot) {
    RoadPiece road;
    for (const Transform* lane : waypointRoot.Children()) {
        if (!lane->object->name.starts_with("Lane_") || lane->ChildCount() < 2) continue;
        LanePiece& piece = road.lanes.emplace_back(lane->object->name);
        for (const Transform* waypoint : lane->Children()) piece.points.push_back(waypoint->Position());
    }
    return road;
}

void CollectRoad(const Transform& at, std::vector<RoadPiece>& into) {
    if (!at.object->IsActive()) return;
    if (at.object->name == "WaypointRoot")
        if (RoadPiece road = LanesBelow(at); !road.lanes.empty()) into.push_back(std::move(road));
    for (const Transform* child : at.Children()) CollectRoad(*child, into);
}

float SquareDistance(Vector3 a, Vector3 b) { return (a - b).LengthSquared(); }

// The piece that goes on where the path ends, in the direction in which it does; nothing where the road ends.
std::optional<List<Vector3>> TakeContinuation(std::vector<RoadPiece>& road, Vector3 end) {
    constexpr float kChainTolerance = 8;  // m
    float best = kChainTolerance * kChainTolerance;
    RoadPiece* bestRoad = nullptr;
    const LanePiece* bestLane = nullptr;
    bool isReversed = false;
    for (RoadPiece& piece : road) {
        if (piece.isUsed) continue;
        for (const LanePiece& lane : piece.lanes) {
            const float toFirst = SquareDistance(lane.points.front(), end), toLast = SquareDistance(lane.points.back(), end);
            if (std::min(toFirst, toLast) >= best) continue;
            best = std::min(toFirst, toLast), bestRoad = &piece, bestLane = &lane, isReversed = toLast < toFirst;
        }
    }
    if (!bestRoad) return {};
    bestRoad->isUsed = true;
    List<Vector3> points = bestLane->points;
    if (isReversed) std::ranges::reverse(points);
    return points;
}

void Append(const List<Vector3>& piece, List<Vector3>& path) {
    constexpr float kSame = 0.1f;  // m
    for (const Vector3 point : piece)
        if (path.empty() || SquareDistance(point, path.back()) >= kSame * kSame) path.push_back(point);
}

}  // namespace

WaypointPath BuildLanePath(Vector3 near, int laneIndex) {
    std::vector<RoadPiece> road;
    Scenes::ForEachRoot([&](SceneObject& root) { CollectRoad(*root.transform, road); });

    const std::string wanted = Format("Lane_{0}", laneIndex);
    RoadPiece* startRoad = nullptr;
    const LanePiece* start = nullptr;
    for (RoadPiece& piece : road)
        for (const LanePiece& lane : piece.lanes)
            if (lane.name == wanted &&
                (!start || SquareDistance(lane.points.front(), near) < SquareDistance(start->points.front(), near)))
                startRoad = &piece, start = &lane;
    if (!start) return {{}, "path none"};

    startRoad->isUsed = true;
    int chained = 0;
    List<Vector3> points;
    for (std::optional next = start->points; next; next = TakeContinuation(road, points.back())) Append(*next, points), ++chained;
    const float gap = Distance(points.back(), points.front());
    const LanePath path(std::move(points));
    return {path, Format("path pieces={0} chained={1} length={2:0}m loopGap={3:0}m", road.size(), chained, path.Length(), gap)};
}
