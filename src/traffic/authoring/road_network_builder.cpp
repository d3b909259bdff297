/*
 * Joins the lanes of separate road pieces into long merged lanes. It works in two stages whose
 * order matters: first each End connector looks for the Start it leads into, then a fresh lane
 * root is filled by walking from piece to piece along those choices. Walks begin at starts that no
 * end leads to, then at starts still left over, such as those on closed loops. All walks share one
 * list of walked connectors, so no start is taken twice. Lanes that ran into an unconnected end
 * are gathered on the way and, once all lanes stand, extended along a neighbour.
 */
#include "traffic/authoring/road_network_builder.h"

#include <cfloat>

#include "foundation/lanes/lane_root_lanes.h"
#include "foundation/lanes/lane_waypoints.h"
#include "traffic/authoring/lane_guides.h"
#include "traffic/authoring/road_path.h"
#include "traffic/authoring/waypoint_objects.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/lanes/merged_lane_gizmo_drawer.h"
#include "traffic/lanes/merged_lane_info.h"

DESCRIBE(RoadNetworkBuilder) {
    FIELD(roadRoot).MayBeEmpty();
    FIELD(maxLateralConnectionOffset);
    FIELD(lateralScoreMultiplier);
    FIELD(backwardScoreMultiplier);
    FIELD(forwardScoreMultiplier);
    FIELD(directionAngleScoreMultiplier);
    FIELD(spliceDeadEndLanes);
    FIELD(maxSpliceSearchDistance);
    FIELD(logConnectionDiagnostics);
    Operation("BuildLaneConnections", &Self::BuildLaneConnections);
    Operation("SnapAllRoadPathsToRoad", &Self::SnapAllRoadPathsToRoad);
}

// One merged lane on its way from piece to piece.
struct RoadNetworkBuilder::Walk {
    std::string name;
    List<Vector3> points;
    // Each piece gives one vote, whatever its length.
    int forwardVotes = 0, reverseVotes = 0;
    // Set by the last piece that has an end connector: true when that end leads nowhere. A lane
    // that stops for another reason, such as a missing end connector, keeps false and is not
    // spliced.
    bool isDeadEnd = false;
};

namespace {

constexpr float kMinMergedWaypointDistance = 0.5f, kMergedWaypointSpacing = 8, kLongSegmentWarningDistance = 35;  // m
// The hard limit serves both the choice of a start and the splicing; the other one is for the
// report alone.
constexpr float kSharpTurnWarningAngle = 80, kHardRejectAngle = 45;                                               // degrees
// Loops already end at the list of walked connectors; this bounds chains that are merely long.
constexpr int kMostPiecesOfALane = 100;

// A vector without a flat direction gives 0, the same as perfect alignment, so it neither rejects
// a candidate nor adds to its score.
float GetFlatAngle(Vector3 a, Vector3 b) { return HasFlatDirection(a) && HasFlatDirection(b) ? Angle(a.Flat(), b.Flat()) : 0; }

std::string GetPathLabel(const Ref<RoadPath>& path) { return path ? path->object->name : "null path"; }

std::string GetConnectorLabel(const RoadConnector& connector) {
    return Format("{0} ({1}, lane {2}, {3})", connector.object->name, GetPathLabel(connector.roadPath), connector.laneIndex,
                  connector.type);
}

// Null for a missing path as well as for an index outside its lanes. The pointer leads into the
// path's own list, so it holds while that list is not changed.
const RoadLane* LaneOf(const RoadConnector& connector) {
    const bool known = connector.roadPath && connector.laneIndex >= 0 && connector.laneIndex < connector.roadPath->lanes.Count();
    return known ? &connector.roadPath->lanes[connector.laneIndex] : nullptr;
}

// From the two waypoints that are nearest to it.
std::optional<Vector3> TryGetConnectorLaneDirection(const RoadConnector& connector) {
    List<Vector3> points = LaneOf(connector) ? PositionsOf(LaneOf(connector)->waypoints) : List<Vector3>();
    if (points.Count() < 2) return {};
    std::ranges::stable_sort(points, {}, [&](Vector3 point) { return Distance(point, connector.transform->Position()); });
    // The nearest waypoint is the lane's last one at an End and its first at a Start, so the
    // subtraction is turned round to get the direction of travel in both cases. With waypoints at
    // z = 0, 10 and 20, an End at 20 gives 20 - 10 and a Start at 0 gives 10 - 0, both +10.
    const Vector3 direction = connector.type == RoadConnectorType::End ? points[0] - points[1] : points[1] - points[0];
    return HasFlatDirection(direction) ? std::optional(FlatDirection(direction)) : std::nullopt;
}

// From left to right, as the first one looks.
List<Ref<RoadConnector>> SortStartConnectors(List<Ref<RoadConnector>> starts) {
    if (starts.empty()) return starts;
    const Vector3 forward = starts[0]->transform->Forward();
    const Vector3 right = RightOf(HasFlatDirection(forward) ? FlatDirection(forward) : Vector3::Forward());
    std::ranges::sort(starts, {}, [&](const Ref<RoadConnector>& start) {
        const Vector3 position = start->transform->Position();
        // Position and id break ties, so starts that lie equally far to the right still get one
        // fixed order, and with it fixed lane numbers.
        return std::tuple{Dot(position, right), position.x, position.z, start.Id()};
    });
    return starts;
}

}  // namespace

// The switch silences these lines alone; what goes straight to LogWarning or LogInfo is logged
// either way.
void RoadNetworkBuilder::Diagnose(LogLevel level, std::string_view line) const {
    if (logConnectionDiagnostics) Log(level, line);
}

// Merged lanes hold positions copied when they were built, so they follow a snap after the next
// BuildLaneConnections.
void RoadNetworkBuilder::SnapAllRoadPathsToRoad() {
    const List<Ref<RoadPath>> paths = Root().GetAllInChildren<RoadPath>(true);
    for (const Ref<RoadPath>& path : paths) path->SnapAllToRoad();
    LogInfo(Format("Snapped {0} RoadPath objects to road.", paths.Count()));
}

void RoadNetworkBuilder::BuildLaneConnections() {
    const Connectors connectors = Root().GetAllInChildren<RoadConnector>(true);
    for (const Ref<RoadConnector>& connector : connectors)
        if (connector->type == RoadConnectorType::End) TryConnectEndConnector(*connector, connectors);
    // Tells open starts from the others by the connectedTo of all ends, so each end must have made
    // its choice by now.
    BuildMergedLaneRoot(connectors);
    LogInfo("Lane connections built.");
}

// Keeps the lowest-scoring Start of another path within reach. Ends choose independently of each
// other, so two may pick the same start; the walk that gets there second stops.
void RoadNetworkBuilder::TryConnectEndConnector(RoadConnector& end, const Connectors& connectors) const {
    // Cleared first, so that an end that finds nothing does not keep the choice of an earlier
    // build.
    end.connectedTo = nullptr;
    const std::optional<Vector3> direction = TryGetConnectorLaneDirection(end);
    if (!direction) return LogWarning(GetConnectorLabel(end) + " could not calculate end lane direction from waypoints.");

    float bestScore = FLT_MAX, closestRejected = FLT_MAX;
    std::string choice, rejection;
    for (const Ref<RoadConnector>& start : connectors) {
        if (start->type != RoadConnectorType::Start || !start->roadPath || start->roadPath == end.roadPath) continue;
        // Height is left out: a start on a slope is judged by its place on the map.
        const Vector3 way = (start->transform->Position() - end.transform->Position()).Flat();
        // Splits the way into a part along the lane and the rest to its side. With the lane along
        // +z and a start 3 m to the right and 4 m ahead, distance is 5, forward 4 and lateral 3,
        // which is over the default limit of 2.25.
        const float distance = way.Length(), forward = Dot(way, *direction), lateral = Distance(way, *direction * forward);
        if (distance > RoadConnector::MaxConnectDistance) continue;
        // A start whose waypoints give no direction is judged by where its object points.
        const float angle = GetFlatAngle(*direction, TryGetConnectorLaneDirection(*start).value_or(start->transform->Forward()));

        if (lateral > maxLateralConnectionOffset || angle > kHardRejectAngle) {
            const std::string reason = lateral > maxLateralConnectionOffset
                                           ? Format("lateral reject {0:0.00} > {1:0.00}", lateral, maxLateralConnectionOffset)
                                           : Format("direction reject {0:0.0} > {1:0.0}", angle, kHardRejectAngle);
            // Of the rejected starts the nearest is remembered, to be named in the warning if
            // nothing fits.
            if (distance >= closestRejected) continue;
            closestRejected = distance;
            rejection =
                Format(" Closest rejected: {0} at {1:0.00}m rejected because {2}.", GetConnectorLabel(*start), distance, reason);
            continue;
        }
        // Lower is better. With the default multipliers and no angle, a start 3 m straight ahead
        // scores 0.3 + 0.45 = 0.75, one 3 m behind 0.3 + 6 = 6.3, and one 1 m aside 0.1 + 12 =
        // 12.1, so being in line counts far more than being near.
        const float score = 0.1f * distance +
                            std::abs(forward) * (forward >= 0 ? forwardScoreMultiplier : backwardScoreMultiplier) +
                            lateral * lateralScoreMultiplier + angle * directionAngleScoreMultiplier;
        if (score >= bestScore) continue;
        bestScore = score;
        end.connectedTo = start;
        choice = Format(
            "{0} connected to {1} / distance: {2:0.00} / lateral: {3:0.00} / forward: {4:0.00} / angle: {5:0.0} / score: "
            "{6:0.00}",
            GetConnectorLabel(end), GetConnectorLabel(*start), distance, lateral, forward, angle, score);
    }
    if (end.connectedTo) Diagnose(LogLevel::Info, choice);
    else LogWarning(GetConnectorLabel(end) + " could not find direction-aligned connection." + rejection);
}

void RoadNetworkBuilder::BuildMergedLaneRoot(const Connectors& connectors) const {
    // Destroyed at once, so that the new root does not stand beside an old one of the same name.
    if (const Transform* old = Root().Find(LaneRootLanes::RootTag)) DestroyNow(old->object);
    const Ref<SceneObject> laneRoot = SceneObject::Make(LaneRootLanes::RootTag, &Root());
    laneRoot->tag = LaneRootLanes::RootTag;
    laneRoot->transform->SetPose(Vector3::Zero(), {});
    laneRoot->Add<MergedLaneGizmoDrawer>();

    Connectors starts, openStarts, walked;
    for (const Ref<RoadConnector>& connector : connectors) {
        if (connector->type != RoadConnectorType::Start) continue;
        starts.push_back(connector);
        auto leadsHere = [&](const Ref<RoadConnector>& end) {
            return end->type == RoadConnectorType::End && end->connectedTo == connector;
        };
        if (std::ranges::none_of(connectors, leadsHere)) openStarts.push_back(connector);
    }
    List<Ref<Transform>> deadEnds;
    for (const Ref<RoadConnector>& start : SortStartConnectors(openStarts))
        CreateMergedLane(start, *laneRoot->transform, walked, deadEnds);
    // What is left has an end leading to it, yet no walk came by: a closed loop offers no open
    // start. The remainder of a lane that hit the piece limit also turns up here.
    for (const Ref<RoadConnector>& start : SortStartConnectors(starts)) {
        if (walked.Contains(start)) continue;
        Diagnose(LogLevel::Info,
                 "Closed lane loop detected. " + GetConnectorLabel(*start) + " selected as deterministic loop start.");
        CreateMergedLane(start, *laneRoot->transform, walked, deadEnds);
    }
    if (!spliceDeadEndLanes) return;
    // Left until all lanes exist, since a dead end may need a neighbour that was built after it. A
    // neighbour extended earlier in this loop passes on its added waypoints too.
    for (const Ref<Transform>& lane : deadEnds) SpliceDeadEndLane(*laneRoot->transform, *lane);
}

void RoadNetworkBuilder::CreateMergedLane(const Ref<RoadConnector>& start, Transform& laneRoot, Connectors& walked,
                                          List<Ref<Transform>>& deadEnds) const {
    // The number is the count of lanes already below the root. A walk that yields no points still
    // makes its object and uses up a number.
    Walk walk{Format("Lane_{0}", laneRoot.ChildCount())};
    int pieces = 0;
    Ref<RoadConnector> current = start;
    for (; current && pieces < kMostPiecesOfALane && !walked.Contains(current); ++pieces) {
        walked.push_back(current);
        current = TakePiece(*current, walk);
    }
    // The limit is tested first: the walk may then have stopped before a connector that nobody has
    // processed, which the last message would misreport.
    if (pieces == kMostPiecesOfALane) LogWarning(walk.name + " stopped by safety limit.");
    else if (current == start) Diagnose(LogLevel::Info, walk.name + " closed its loop at " + GetConnectorLabel(*start) + ".");
    else if (current) LogWarning(walk.name + " reached an already processed connector: " + GetConnectorLabel(*current) + ".");

    const Ref<SceneObject> lane = SceneObject::Make(walk.name, &laneRoot);
    lane->Add<SelectedLaneGizmoDrawer>();
    const TrafficDirection direction =
        walk.reverseVotes > walk.forwardVotes ? TrafficDirection::Reverse : TrafficDirection::Forward;
    lane->Add<MergedLaneInfo>()->direction = direction;
    Diagnose(LogLevel::Info, Format("{0} direction oylamasi: Forward={1} Reverse={2} -> {3}", walk.name, walk.forwardVotes,
                                    walk.reverseVotes, direction));

    List<Vector3> points =
        EvenlySpaced(walk.points, kMergedWaypointSpacing, kMinMergedWaypointDistance, kMinMergedWaypointDistance);
    // Where even spacing leaves no segment, the walk's own points are used.
    if (points.Count() < 2) points = walk.points;
    for (int i = 0; i < points.Count(); ++i) {
        // Height is taken out of the direction, so waypoints stand level on slopes.
        const Vector3 onwards = TangentAt(points, i);
        AddWaypoint(*lane->transform, points[i],
                    HasFlatDirection(onwards) ? Quaternion::LookRotation(FlatDirection(onwards)) : Quaternion());
    }
    // A lane with fewer than two points keeps its object but is neither measured nor spliced;
    // splicing reads the last two waypoints without checking that they exist.
    if (points.Count() < 2) return;
    ReportMergedLaneQuality(*lane->transform);
    if (walk.isDeadEnd) deadEnds.push_back(lane->transform);
}

// Answers where the lane goes on.
Ref<RoadConnector> RoadNetworkBuilder::TakePiece(const RoadConnector& start, Walk& walk) const {
    // Adds the lane behind this start to the walk. A missing path, a bad index and an empty lane
    // each get their own warning, and the null answer then ends the walk.
    const RoadLane* lane = LaneOf(start);
    const std::string path = GetPathLabel(start.roadPath);
    if (!start.roadPath) LogWarning(Format("{0} stopped: {1} has no RoadPath.", walk.name, GetConnectorLabel(start)));
    else if (!lane) LogWarning(Format("{0} stopped: invalid lane index {1} on {2}.", walk.name, start.laneIndex, path));
    else if (lane->waypoints.empty())
        LogWarning(Format("{0} stopped: lane {1} on {2} has no waypoints.", walk.name, start.laneIndex, path));
    if (!lane || lane->waypoints.empty()) return {};

    ++(lane->direction == TrafficDirection::Forward ? walk.forwardVotes : walk.reverseVotes);
    for (int i = walk.points.empty() ? 0 : 1; i < lane->waypoints.Count(); ++i) {  // its first one repeats the last piece's end
        if (!lane->waypoints[i]) continue;
        const Vector3 point = lane->waypoints[i]->Position();
        // FLT_MAX lets the very first point through. Later ones are measured from the last point
        // kept, not the last one seen: of points at 0, 0.3 and 0.6 m the second is dropped and the
        // third kept.
        const float gap = walk.points.empty() ? FLT_MAX : Distance(walk.points.back(), point);
        if (gap >= kMinMergedWaypointDistance) walk.points.push_back(point);
        else
            Diagnose(LogLevel::Warning,
                     Format("{0} / {1} / source lane {2} / WP_{3} skipped: too close to previous merged waypoint ({4:0.00}m).",
                            walk.name, path, start.laneIndex, i, gap));
    }
    if (!lane->endConnector) return {};
    walk.isDeadEnd = !lane->endConnector->connectedTo;
    return lane->endConnector->connectedTo;
}

// Measures and logs without changing the lane. It runs before splicing, so waypoints taken over
// from a neighbour are not in its figures.
void RoadNetworkBuilder::ReportMergedLaneQuality(const Transform& lane) const {
    const std::string& name = lane.object->name;
    auto at = [&](int i) { return lane.Child(i)->Position(); };
    int shortOnes = 0, longOnes = 0, sharpTurns = 0;
    for (int i = 1; i < lane.ChildCount(); ++i) {
        const float length = Distance(at(i - 1), at(i));
        const bool isShort = length < kMinMergedWaypointDistance;
        if (!isShort && length <= kLongSegmentWarningDistance) continue;
        ++(isShort ? shortOnes : longOnes);
        Diagnose(LogLevel::Warning, Format("{0} {1}: WP_{2} -> WP_{3} = {4:0.00}m.", name,
                                           isShort ? "short segment" : "long segment/gap", i - 1, i, length));
    }
    for (int i = 1; i + 1 < lane.ChildCount(); ++i) {
        // The angle between the segment that arrives and the one that leaves: 0 is straight on, 90
        // a square corner. The first and last waypoints lack one of the two and are left out.
        const float angle = GetFlatAngle(at(i) - at(i - 1), at(i + 1) - at(i));
        if (angle <= kSharpTurnWarningAngle) continue;
        ++sharpTurns;
        Diagnose(LogLevel::Warning, Format("{0} sharp turn near WP_{1}: {2:0.0} degrees.", name, i, angle));
    }
    Diagnose(LogLevel::Info, Format("{0} quality: points={1}, short={2}, long={3}, sharpTurns={4}.", name, lane.ChildCount(),
                                    shortOnes, longOnes, sharpTurns));
}

void RoadNetworkBuilder::SpliceDeadEndLane(const Transform& laneRoot, Transform& lane) const {
    const Vector3 tail = lane.Children().back()->Position();
    // A last segment that is vertical or has no length gives no heading, and FindSpliceTarget
    // counts on there being one.
    if (!HasFlatDirection(tail - lane.Child(lane.ChildCount() - 2)->Position())) return;
    const Transform* joint = FindSpliceTarget(laneRoot, lane);
    if (!joint)
        return Diagnose(LogLevel::Warning,
                        lane.object->name + " gercek olu son ama kaynastirilacak komsu serit bulunamadi (izole uc).");

    const Transform& neighbour = *joint->Parent();
    // A joint that all but coincides with the tail is passed over, to avoid a tiny segment. With
    // ten waypoints in the neighbour and the joint at index 4, a joint 0.3 m away adds waypoints 5
    // to 9, and one 3 m away adds 4 to 9.
    const int first = joint->SiblingIndex() + (Distance(joint->Position(), tail) < kMinMergedWaypointDistance ? 1 : 0);
    for (int i = first; i < neighbour.ChildCount(); ++i)
        AddWaypoint(lane, neighbour.Child(i)->Position(), neighbour.Child(i)->Rotation());
    Diagnose(LogLevel::Info, Format("{0} -> {1} seridine kaynastirildi ({2} waypoint eklendi).", lane.object->name,
                                    neighbour.object->name, neighbour.ChildCount() - first));
}

// The waypoint of another lane that is near, not behind, runs the same way, and is not that lane's last.
Transform* RoadNetworkBuilder::FindSpliceTarget(const Transform& laneRoot, const Transform& deadEnd) const {
    const Vector3 tail = deadEnd.Children().back()->Position();
    const Vector3 onwards = FlatDirection(tail - deadEnd.Child(deadEnd.ChildCount() - 2)->Position());
    Transform* best = nullptr;
    float bestScore = FLT_MAX;
    for (Transform* lane : laneRoot.Children()) {
        // Lanes voted the other way are oncoming traffic and no continuation.
        if (lane == &deadEnd || lane->Get<MergedLaneInfo>()->direction != deadEnd.Get<MergedLaneInfo>()->direction) continue;
        // The index into this list is used below as the child index, so both must have the same
        // order.
        const List<Vector3> points = LaneWaypoints::Of(lane).All();
        for (int i = 0; i + 1 < points.Count(); ++i) {
            const float distance = FlatDistance(points[i], tail);
            // The limit of -0.2 lets waypoints abreast of the tail pass and drops those more than
            // about 101 degrees off its heading. Closer than 0.5 m the side they lie on is not
            // considered.
            const bool behind = distance > kMinMergedWaypointDistance && Dot(FlatDirection(points[i] - tail), onwards) < -0.2f;
            const Vector3 direction = points[i + 1] - points[std::max(i - 1, 0)];
            if (distance > maxSpliceSearchDistance || behind || !HasFlatDirection(direction)) continue;
            // Twenty degrees cost as much as one metre: a waypoint 8 m away at 30 degrees scores
            // 9.5 and beats a parallel one at 10 m.
            const float angle = GetFlatAngle(onwards, direction), score = distance + 0.05f * angle;
            if (angle > kHardRejectAngle || score >= bestScore) continue;
            bestScore = score;
            best = lane->Child(i);
        }
    }
    return best;
}
