/*
 * Keeps the lanes of one road piece both as records and as scene objects, and derives each from
 * the other. Editing commands change a lane's Bezier points, from which its curve is sampled, its
 * waypoint objects are replaced and the connectors are set anew. The other way round, a refresh
 * reads the folders below "WaypointRoot" and rebuilds the records from them. A folder's name ties
 * it to its record, while a lane's place in the list ties it to its connectors, so connectors are
 * rebuilt after lanes are added or removed.
 */
#include "traffic/authoring/road_path.h"

#include "engine/assets/content.h"
#include "engine/render/debug_lines.h"
#include "engine/render/lod_group.h"
#include "traffic/authoring/waypoint_objects.h"
#include "traffic/lanes/flat_geometry.h"

DESCRIBE_ENUM(RoadConnectorType, Start, End);

DESCRIBE(BezierPoint) {
    FIELD(position);
    FIELD(handleIn);
    FIELD(handleOut);
}

DESCRIBE(RoadConnector) {
    FIELD(roadPath).MayBeEmpty();
    FIELD(type);
    FIELD(connectedTo).MayBeEmpty();
    FIELD(laneIndex);
}

DESCRIBE(RoadLane) {
    FIELD(name);
    FIELD(direction);
    FIELD(bezierPoints);
    FIELD(finalRawPoints);
    FIELD(waypoints);
    FIELD(parentPath);
    FIELD(laneIndex);
    FIELD(startConnector);
    FIELD(endConnector);
}

DESCRIBE(RoadPath) {
    FIELD(lanes);
    FIELD(waypoints);
    FIELD(waypointSpacing);
    FIELD(curveResolution);
    FIELD(isClosedLoop);
    FIELD(loopSnapDistance);
    FIELD(showPath);
    FIELD(nextRoadPath).MayBeEmpty();
    FIELD(direction);
    FIELD(activeLaneIndex);
    FIELD(activeLaneDirection);
    FIELD(duplicateOffsetDistance);
    FIELD(useDuplicateOffsetOverride);
    FIELD(duplicateExtraLocalZOffset);
    FIELD(duplicateExtraLocalYRotation);
    FIELD(autoPlaceMirrorCenter);
    FIELD(roadLayer);
    FIELD(snapRayHeight);
    FIELD(snapRayDistance);
    FIELD(snapOffsetY);
    FIELD(useVisualMeshSnap);
    FIELD(visualSnapRoot).MayBeEmpty();
    FIELD(maxSnapHeightDifference);
    FIELD(laneOffsetDistance);
    FIELD(useRightLaneOnlySpawnRule);
    Operation("EditorInitialize", &Self::EditorInitialize);
    Operation("StartNewLaneAt", &Self::StartNewLaneAt);
    Operation("AddBezierPoint", &Self::AddBezierPoint);
    Operation("RemoveLastPointFromActiveLane", &Self::RemoveLastPointFromActiveLane);
    Operation("RebuildActiveLane", &Self::RebuildActiveLane);
    Operation("AddOffsetLane", &Self::AddOffsetLane);
    Operation("DuplicateExistingLanes", &Self::DuplicateExistingLanes);
    Operation("MirrorExistingLanes", &Self::MirrorExistingLanes);
    Operation("RemoveLastLane", &Self::RemoveLastLane);
    Operation("ClearAll", &Self::ClearAll);
    Operation("SnapAllToRoad", &Self::SnapAllToRoad);
}

namespace {

// The same for each new point, however far it is from the last one.
constexpr float kHandleLength = 10;  // m

TrafficDirection Opposite(TrafficDirection direction) {
    return direction == TrafficDirection::Forward ? TrafficDirection::Reverse : TrafficDirection::Forward;
}

// Moves the handles along with the position, so that the curve keeps its relation to the point.
BezierPoint Each(const BezierPoint& point, const std::function<Vector3(Vector3)>& moved) {
    return {moved(point.position), moved(point.handleIn), moved(point.handleOut)};
}

}  // namespace

void RoadConnector::Awake() {
    if (!roadPath) roadPath = GetInParents<RoadPath>(true);
}

void RoadPath::Awake() {
    // Looks before refreshing, because the refresh would create a missing "WaypointRoot".
    if (transform->Find("WaypointRoot")) RefreshWaypointListFromChildren();
}

// The getters are called for their side effect: each makes its child object if there is none yet.
void RoadPath::EditorInitialize() {
    AutoAssignRoadLayer();
    GetWaypointRoot();
    GetConnectorRoot();
    GetMirrorCenter();
}

void RoadPath::AutoAssignRoadLayer() {
    // A mask of 0, when there is no such layer, leaves the present choice alone.
    if (const uint32_t road = LayerMask({"Road"})) roadLayer = {road};
}

// Objects

Transform& RoadPath::ChildNamed(const std::string& name) {
    Transform* child = transform->Find(name);
    return child ? *child : *SceneObject::Make(name, transform)->transform;
}

// Found by the lane's name, so renaming either the folder or the record parts them, and a new
// empty folder is made here.
Transform& RoadPath::FolderOf(const RoadLane& lane) {
    Transform* folder = GetWaypointRoot().Find(lane.name);
    return folder ? *folder : *SceneObject::Make(lane.name, &GetWaypointRoot())->transform;
}

// Rotation and scale are reset at each call, so the mirror plane stays square to this object's
// axes. The position of an existing centre is kept, unless it is placed automatically.
Transform& RoadPath::GetMirrorCenter() {
    const bool isNew = !transform->Find("MirrorCenter");
    Transform& center = ChildNamed("MirrorCenter");
    if (isNew) center.SetPosition(Vector3::Zero());
    center.SetLocalRotation({});
    center.SetLocalScale(Vector3::One());
    if (autoPlaceMirrorCenter) {
        const Ref<LodGroup> piece = transform->Root()->GetInChildren<LodGroup>(true);
        // Half the piece's size back along local z: a size of 40 puts the centre at z = -20.
        // Without a group it goes to 0 and an error is logged.
        center.SetLocalPosition({0, 0, piece ? -piece->size / 2 : 0});
        if (!piece) LogError("LOD bulunamadı");
    }
    return center;
}

// Points

RoadLane* RoadPath::GetActiveLane() {
    return activeLaneIndex >= 0 && activeLaneIndex < lanes.Count() ? &lanes[activeLaneIndex] : nullptr;
}

// Fills the list up to the active index: with no lanes and an index of 2, three lanes are made.
// The reference holds until the list of lanes changes again.
RoadLane& RoadPath::GetOrCreateActiveLane() {
    activeLaneIndex = std::max(activeLaneIndex, 0);
    while (activeLaneIndex >= lanes.Count()) AppendLane(activeLaneDirection);
    return lanes[activeLaneIndex];
}

// Name and index both come from the count before the lane is added, so the first is "Lane_0" with
// index 0.
RoadLane& RoadPath::AppendLane(TrafficDirection laneDirection) {
    lanes.push_back(
        {.name = Format("Lane_{0}", lanes.Count()), .direction = laneDirection, .parentPath = this, .laneIndex = lanes.Count()});
    return lanes.back();
}

void RoadPath::StartNewLaneAt(Vector3 position) {
    // One past the last lane, so that adding the point creates exactly one new lane.
    activeLaneIndex = lanes.Count();
    AddBezierPoint(position);
}

void RoadPath::AddBezierPoint(Vector3 position) {
    RoadLane& lane = GetOrCreateActiveLane();
    List<BezierPoint>& points = lane.bezierPoints;
    if (isClosedLoop) return;
    // A single point has no direction yet, so both handles lie on it. Its handleOut is set when
    // the second point arrives, and until then there is no curve to build.
    if (points.empty()) return points.push_back({position, position, position});
    // With fewer than three points there is no loop to close, so the distance to the first one
    // does not matter yet.
    if (points.Count() >= 3 && Distance(position, points.front().position) <= loopSnapDistance) return;
    const Vector3 handle = (position - points.back().position).Normalized() * kHandleLength;
    if (handle == Vector3::Zero()) return;
    // The previous point's outgoing handle turns towards the new point, while its incoming one
    // stays. From z = 0 to a new point at z = 30, the old handleOut goes to 10, and the new point
    // gets handles at 20 and 40.
    points.back().handleOut = points.back().position + handle;
    points.push_back({position, position - handle, position + handle});
    RebuildLaneFromBezier(lane);
}

void RoadPath::RemoveLastPointFromActiveLane() {
    RoadLane* lane = GetActiveLane();
    if (!lane || lane->bezierPoints.empty()) return;
    lane->bezierPoints.pop_back();
    RebuildLaneFromBezier(*lane);
}

void RoadPath::RebuildActiveLane() {
    if (RoadLane* lane = GetActiveLane()) RebuildLaneFromBezier(*lane);
}

Vector3 RoadPath::GetBezierPoint(float t, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3) {
    const float s = 1 - t;
    return p0 * (s * s * s) + p1 * (3 * s * s * t) + p2 * (3 * s * t * t) + p3 * (t * t * t);
}

void RoadPath::RebuildLaneFromBezier(RoadLane& lane) {
    // Tested before anything is cleared, so bad settings leave the present waypoints standing. The
    // negated comparison also catches NaN.
    if (!(waypointSpacing >= 0.01f) || curveResolution < 1)
        return LogWarning(object->name + ": waypointSpacing must be above 0, and curveResolution at least 1.");
    lane.finalRawPoints.clear();
    lane.waypoints.clear();
    const List<BezierPoint>& points = lane.bezierPoints;
    if (points.Count() < 2) return;
    // Both ends of each stretch are sampled, so an inner point occurs twice: three points at a
    // resolution of 12 give 2 * 13 = 26 samples.
    for (int i = 1; i < points.Count(); ++i)
        for (int sample = 0; sample <= curveResolution; ++sample)
            lane.finalRawPoints.push_back(GetBezierPoint(static_cast<float>(sample) / static_cast<float>(curveResolution),
                                                         points[i - 1].position, points[i - 1].handleOut, points[i].handleIn,
                                                         points[i].position));
    SetWaypoints(lane, EvenlySpaced(lane.finalRawPoints, waypointSpacing, 0, 0.1f));
    // Comes after the waypoints, on whose ends the connectors are placed. It renews the connectors
    // of all lanes, not just this one.
    RebuildLaneConnectors();
}

void RoadPath::SetWaypoints(RoadLane& lane, const List<Vector3>& points) {
    Transform& folder = FolderOf(lane);
    // Must come before the erase below, which finds this lane's old entries in the common list by
    // their references having become empty.
    RemoveChildren(folder);
    std::erase_if(waypoints, [](const Ref<Transform>& waypoint) { return !waypoint; });
    lane.waypoints.clear();
    for (const Vector3 point : points) lane.waypoints.push_back(&AddWaypoint(folder, point));
    // Added at the end, so after a rebuild the common list is not necessarily in lane order;
    // RefreshWaypointListFromChildren restores that.
    waypoints.insert(waypoints.end(), lane.waypoints.begin(), lane.waypoints.end());
}

// Lanes from lanes

Vector3 RoadPath::GetFlatRight(Vector3 tangent) const {
    // A vertical or zero tangent has no right side, so the object's own forward stands in for it.
    return RightOf(HasFlatDirection(tangent) ? tangent.Flat() : transform->Forward()).Normalized();
}

Vector3 RoadPath::GetBezierPointRight(const List<BezierPoint>& points, int index) const {
    if (points.Count() < 2) return transform->Right();
    // Takes the segment after the point, or the last segment for the last point: of four points,
    // index 1 uses 1 to 2 and index 3 uses 2 to 3.
    const int next = std::min(index + 1, points.Count() - 1);
    return GetFlatRight(points[next].position - points[next - 1].position);
}

BezierPoint RoadPath::OffsetBezierPoint(const List<BezierPoint>& points, int index, float offset) const {
    // The minus makes a positive offset go left. Position and handles get the same shift, so the
    // handles keep their length and direction.
    const Vector3 shift = GetBezierPointRight(points, index) * -offset;
    return Each(points[index], [&](Vector3 point) {
        if (!useDuplicateOffsetOverride) return point + shift;
        // The extra shift comes before the turn, and the turn is about this object's origin rather
        // than the point, so it also swings the shifted point around.
        const Vector3 local = transform->ToLocal(point + shift) + Vector3::Forward() * duplicateExtraLocalZOffset;
        return transform->ToWorld(Quaternion::Euler(0, duplicateExtraLocalYRotation, 0) * local);
    });
}

void RoadPath::AddOffsetLane(float offset) {
    RefreshIfEmpty();
    if (lanes.empty() || lanes.back().bezierPoints.Count() < 2) return;
    // A copy, because appending a lane can move the records in memory.
    const List<BezierPoint> source = lanes.back().bezierPoints;
    RoadLane& lane = AppendLane(lanes.back().direction);
    for (int i = 0; i < source.Count(); ++i)
        lane.bezierPoints.push_back(
            Each(source[i], [&](Vector3 point) { return point + GetBezierPointRight(source, i) * offset; }));
    RebuildLaneFromBezier(lane);
    // Replaces all records, so the reference to the new lane must not be used after this.
    RefreshWaypointListFromChildren();
    RebuildLaneConnectors();
}

void RoadPath::DuplicateExistingLanes() {
    RefreshIfEmpty();
    if (lanes.Count() < 2 || lanes[0].bezierPoints.empty() || lanes[1].bezierPoints.empty()) return;
    AddReversedLanes(
        [&](const List<BezierPoint>& points, int i) { return OffsetBezierPoint(points, i, duplicateOffsetDistance); });
}

void RoadPath::MirrorExistingLanes() {
    RefreshIfEmpty();
    if (lanes.empty()) return;
    const Transform& center = GetMirrorCenter();
    AddReversedLanes([&](const List<BezierPoint>& points, int i) {
        // Flips x in the centre's space: a point 3 m to its right lands 3 m to its left, with
        // height and z unchanged.
        return Each(points[i], [&](Vector3 point) { return center.ToWorld(center.ToLocal(point) * Vector3{-1, 1, 1}); });
    });
}

// Gives each lane with a curve a counterpart that runs the other way. The callback gets the
// source's points in their original order, so left and right are those of the source lane.
void RoadPath::AddReversedLanes(const std::function<BezierPoint(const List<BezierPoint>&, int)>& moved) {
    // Walks over a copy, since the loop appends to the list and would otherwise reverse its own
    // new lanes as well.
    for (const RoadLane& source : List<RoadLane>(lanes)) {
        if (source.bezierPoints.Count() < 2) continue;
        RoadLane& lane = AppendLane(Opposite(source.direction));
        for (int i = source.bezierPoints.Count() - 1; i >= 0; --i) {
            const BezierPoint point = moved(source.bezierPoints, i);
            // Running backwards, the handle that led to the next point now comes from the previous
            // one, so the two are swapped. Without that the curve would bulge differently from its
            // source.
            lane.bezierPoints.push_back({point.position, point.handleOut, point.handleIn});
        }
        RebuildLaneFromBezier(lane);
    }
    RefreshWaypointListFromChildren();
    RebuildLaneConnectors();
}

// The source is passed by value, so it may be one of this path's own lanes even though the list
// grows here. A positive offset goes right, unlike in OffsetBezierPoint. The new lane has no
// Bezier points, so commands that work on curves pass it by.
void RoadPath::AddDuplicatedLaneFromSource(RoadLane sourceLane, float offset) {
    const List<Vector3> source = PositionsOf(sourceLane.waypoints);
    List<Vector3> shifted;
    for (int i = 0; i < source.Count(); ++i) shifted.push_back(source[i] + GetFlatRight(TangentAt(source, i)) * offset);
    SetWaypoints(AppendLane(Opposite(sourceLane.direction)), shifted);
}

void RoadPath::RemoveLastLane() {
    if (lanes.Count() < 2) return;
    // Destroying the folder is enough: the refresh keeps only lanes that have one, and so drops
    // the record.
    DestroyNow(FolderOf(lanes.back()).object);
    RefreshWaypointListFromChildren();
    RebuildLaneConnectors();
}

void RoadPath::ClearAll() {
    RemoveChildren(GetWaypointRoot());
    RemoveChildren(GetConnectorRoot());
    waypoints.clear();
    lanes.clear();
    nextRoadPath = nullptr;
    isClosedLoop = false;
}

// Records and connectors

void RoadPath::RefreshIfEmpty() {
    if (lanes.empty()) RefreshWaypointListFromChildren();
}

void RoadPath::RefreshWaypointListFromChildren() {
    // The old records are set aside to be looked up by name. Curve and direction are carried over
    // from them; waypoints and connectors are read from the scene again.
    const List<RoadLane> known = std::exchange(lanes, {});
    waypoints.clear();
    for (const Transform* folder : GetWaypointRoot().Children()) {
        const std::string& name = folder->object->name;
        if (!name.starts_with("Lane_")) continue;
        const auto record = std::ranges::find(known, name, &RoadLane::name);
        // A folder without a record gets this path's direction and no curve.
        RoadLane lane = record == known.end() ? RoadLane{name, direction}
                                              : RoadLane{name, record->direction, record->bezierPoints, record->finalRawPoints};
        lane.parentPath = this;
        // Numbered by folder order, so when the first of two folders is gone, "Lane_1" keeps its
        // name but gets index 0.
        lane.laneIndex = lanes.Count();
        for (Transform* child : folder->Children())
            if (child->object->name.starts_with("WP_")) lane.waypoints.push_back(child);
        waypoints.insert(waypoints.end(), lane.waypoints.begin(), lane.waypoints.end());
        lanes.push_back(lane);
    }
    RefreshLaneConnectorReferences();
}

void RoadPath::RefreshLaneConnectorReferences() {
    // Cleared first, so that a lane whose connector is gone ends up with none.
    for (RoadLane& lane : lanes) lane.startConnector = lane.endConnector = nullptr;
    for (const Transform* child : GetConnectorRoot().Children()) {
        const Ref<RoadConnector> connector = child->Get<RoadConnector>();
        // Connectors whose index fits no lane are passed over and left as they are.
        if (!connector || connector->laneIndex < 0 || connector->laneIndex >= lanes.Count()) continue;
        connector->roadPath = this;
        RoadLane& lane = lanes[connector->laneIndex];
        (connector->type == RoadConnectorType::Start ? lane.startConnector : lane.endConnector) = connector;
    }
}

// The connectors are new objects with an empty connectedTo, so links made by RoadNetworkBuilder
// are lost and need another BuildLaneConnections. Lanes with fewer than two waypoints get no
// connectors.
void RoadPath::RebuildLaneConnectors() {
    RemoveChildren(GetConnectorRoot());
    RefreshIfEmpty();
    for (int i = 0; i < lanes.Count(); ++i) {
        const List<Vector3> points = PositionsOf(lanes[i].waypoints);
        if (points.Count() < 2) continue;
        lanes[i].startConnector = AddConnector(i, RoadConnectorType::Start, points.front(), TangentAt(points, 0));
        lanes[i].endConnector = AddConnector(i, RoadConnectorType::End, points.back(), TangentAt(points, points.Count() - 1));
    }
}

Ref<RoadConnector> RoadPath::AddConnector(int lane, RoadConnectorType type, Vector3 position, Vector3 tangent) {
    const Ref<RoadConnector> connector =
        SceneObject::Make(Format("Lane_{0}_{1}", lane, type), &GetConnectorRoot())->Add<RoadConnector>();
    // Too short a tangent, below about 0.03 m, gives no usable direction, and the connector stays
    // unrotated.
    connector->transform->SetPose(position, tangent.LengthSquared() > 0.001f ? Quaternion::LookRotation(tangent) : Quaternion());
    connector->roadPath = this;
    // Type and index are what RefreshLaneConnectorReferences goes by later; it does not read the
    // object's name.
    connector->type = type;
    connector->laneIndex = lane;
    return connector;
}

// Each lane as a band, from green to blue.
void RoadPath::LateUpdate() {
    // Fifteen lines per segment, 0.04 m apart, make a band 0.56 m wide.
    constexpr int kLinesToASide = 7;
    constexpr float kApart = 0.04f;
    for (int lane = 0; lane < lanes.Count() && showPath; ++lane) {
        // The share is index over count, so pure blue is not reached: of two lanes the first is
        // green and the second halfway.
        const Color color =
            Lerp(Color{0, 1, 0, 1}, Color{0, 0, 1, 1}, static_cast<float>(lane) / static_cast<float>(lanes.Count()));
        const List<Vector3> points = PositionsOf(lanes[lane].waypoints);
        for (int i = 1; i < points.Count(); ++i)
            for (int line = -kLinesToASide; line <= kLinesToASide; ++line) {
                const Vector3 aside = GetFlatRight(points[i] - points[i - 1]) * (kApart * static_cast<float>(line));
                DebugLines::Line(points[i - 1] + aside, points[i] + aside, color);
            }
    }
}
