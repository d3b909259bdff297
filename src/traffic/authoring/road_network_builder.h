#pragma once

#include "engine/objects/scene_object.h"

class RoadConnector;

// For those who build a track by hand: joins the lanes of all RoadPath pieces into the "LaneRoot" that races read. Whatever
// goes wrong is logged, and it makes what lanes it can. Each build replaces the last one.
class RoadNetworkBuilder : public Component {
public:
    Ref<Transform> roadRoot;                   // none: its own object
    float maxLateralConnectionOffset = 2.25f;  // m between a lane's line and the start that it leads into
    // What speaks against a start: each metre aside, behind and ahead, and each degree.
    float lateralScoreMultiplier = 12, backwardScoreMultiplier = 2, forwardScoreMultiplier = 0.15f;
    float directionAngleScoreMultiplier = 0.35f;
    bool spliceDeadEndLanes = true;      // a lane that ends goes on along a neighbour
    float maxSpliceSearchDistance = 20;  // m
    bool logConnectionDiagnostics = false;

    void BuildLaneConnections();
    void SnapAllRoadPathsToRoad();

private:
    using Connectors = List<Ref<RoadConnector>>;
    struct Walk;

    Transform& Root() const { return roadRoot ? *roadRoot : *transform; }
    void TryConnectEndConnector(RoadConnector& end, const Connectors& connectors) const;
    void BuildMergedLaneRoot(const Connectors& connectors) const;
    void CreateMergedLane(const Ref<RoadConnector>& start, Transform& laneRoot, Connectors& walked,
                          List<Ref<Transform>>& deadEnds) const;
    Ref<RoadConnector> TakePiece(const RoadConnector& start, Walk& walk) const;
    void ReportMergedLaneQuality(const Transform& lane) const;
    void SpliceDeadEndLane(const Transform& laneRoot, Transform& lane) const;
    Transform* FindSpliceTarget(const Transform& laneRoot, const Transform& deadEnd) const;
    void Diagnose(LogLevel level, std::string_view line) const;
};
