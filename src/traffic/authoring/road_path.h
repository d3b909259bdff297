// For those who build a track by hand, piece by piece: the lanes of one piece of road. Nothing in a race uses it.
#pragma once

#include "engine/assets/layer_set.h"
#include "engine/objects/scene_object.h"
#include "foundation/lanes/lane_kinds.h"

class RoadPath;

// In the world. The curve from one to the next is pulled by the first one's handleOut and the second one's handleIn.
struct BezierPoint {
    Vector3 position, handleIn, handleOut;
};

enum class RoadConnectorType { Start, End };

// One end of a lane.
class RoadConnector : public Component {
public:
    static constexpr float MaxConnectDistance = 50;  // m

    Ref<RoadPath> roadPath;  // none: the nearest one above it
    RoadConnectorType type = RoadConnectorType::Start;
    Ref<RoadConnector> connectedTo;  // of an end: the start that it leads into
    int laneIndex = 0;

    void Awake();
};

struct RoadLane {
    std::string name = "Lane";  // of its folder below "WaypointRoot"
    TrafficDirection direction = TrafficDirection::Forward;
    List<BezierPoint> bezierPoints;
    List<Vector3> finalRawPoints;  // the curve, sampled
    List<Ref<Transform>> waypoints;
    Ref<RoadPath> parentPath;
    int laneIndex = 0;
    Ref<RoadConnector> startConnector, endConnector;
};

// Commands whose conditions are not met do nothing. After each, the connectors stand on the lanes' ends.
class RoadPath : public Component {
public:
    List<RoadLane> lanes;
    List<Ref<Transform>> waypoints;  // of all lanes
    float waypointSpacing = 10;      // m
    int curveResolution = 12;        // samples from one point to the next
    bool isClosedLoop = false;       // it takes no more points
    float loopSnapDistance = 3;      // m from a lane's first point within which no other is taken
    bool showPath = true;
    Ref<RoadPath> nextRoadPath;
    TrafficDirection direction = TrafficDirection::Forward;  // of a lane's folder that has no record

    int activeLaneIndex = 0;  // that points are added to
    TrafficDirection activeLaneDirection = TrafficDirection::Forward;

    float duplicateOffsetDistance = 16;       // m to the left
    bool useDuplicateOffsetOverride = false;  // duplicates are also shifted and turned, in this object's space:
    float duplicateExtraLocalZOffset = 0;     // m
    float duplicateExtraLocalYRotation = 0;   // degrees
    bool autoPlaceMirrorCenter = false;       // by the size of the piece's group of detail levels

    LayerSet roadLayer;
    float snapRayHeight = 100, snapRayDistance = 100;  // m
    float snapOffsetY = 0.05f;                         // m above the surface
    bool useVisualMeshSnap = true;                     // onto the meshes below visualSnapRoot, where there is one
    Ref<Transform> visualSnapRoot;

    // Notes of the author; no command reads them.
    float maxSnapHeightDifference = 1, laneOffsetDistance = 4;
    bool useRightLaneOnlySpawnRule = true;

    void EditorInitialize();
    void AutoAssignRoadLayer();
    void StartNewLaneAt(Vector3 position);
    void AddBezierPoint(Vector3 position);
    void RemoveLastPointFromActiveLane();
    void RebuildActiveLane();
    void AddOffsetLane(float offset);                                     // beside the last one; m to its right
    void DuplicateExistingLanes();                                        // each once more, the other way
    void MirrorExistingLanes();                                           // the same, through "MirrorCenter"
    void AddDuplicatedLaneFromSource(RoadLane sourceLane, float offset);  // its waypoints alone, in their order
    void RemoveLastLane();
    void ClearAll();
    void SnapAllToRoad();

    // After objects were changed by hand.
    void RebuildLaneConnectors();
    void RefreshWaypointListFromChildren();
    void RefreshLaneConnectorReferences();

    RoadLane* GetActiveLane();
    RoadLane& GetOrCreateActiveLane();
    Transform& GetWaypointRoot() { return ChildNamed("WaypointRoot"); }
    Transform& GetConnectorRoot() { return ChildNamed("ConnectorRoot"); }
    Transform& GetMirrorCenter();
    Vector3 GetFlatRight(Vector3 tangent) const;
    Vector3 GetBezierPointRight(const List<BezierPoint>& points, int index) const;
    BezierPoint OffsetBezierPoint(const List<BezierPoint>& points, int index, float offset) const;  // m to the left
    static Vector3 GetBezierPoint(float t, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3);

    // The surface straight below or above a place.
    struct Hit {
        Vector3 point, normal;
        float distance = 0;  // m from where the ray starts
    };
    std::optional<Hit> TryGetRoadHit(Vector3 position) const;
    std::optional<Hit> TryGetPhysicsRoadHit(Vector3 position) const;
    std::optional<Hit> TryGetVisualMeshHit(Vector3 position) const;
    static std::optional<Hit> RayTriangleIntersect(const Ray& ray, Vector3 a, Vector3 b, Vector3 c);

    void Awake();
    void LateUpdate();

private:
    Transform& ChildNamed(const std::string& name);
    Transform& FolderOf(const RoadLane& lane);
    RoadLane& AppendLane(TrafficDirection laneDirection);
    void AddReversedLanes(const std::function<BezierPoint(const List<BezierPoint>&, int)>& moved);
    void RebuildLaneFromBezier(RoadLane& lane);
    void SetWaypoints(RoadLane& lane, const List<Vector3>& points);
    Ref<RoadConnector> AddConnector(int lane, RoadConnectorType type, Vector3 position, Vector3 tangent);
    void RefreshIfEmpty();
    Ray SnapRayAt(Vector3 position) const { return {position + Vector3::Up() * snapRayHeight, -Vector3::Up()}; }
};
