// Small aids for those who lay out lanes. No race reads them.
#pragma once

#include "engine/math/shapes.h"
#include "engine/objects/scene_object.h"

class Collider;
class MeshFilter;
class Renderer;
class RoadPath;

// Even lanes around its object's x, numbered from the left.
class PlayerLaneGuide : public Component {
public:
    int laneCount = 3;
    float laneWidth = 3.5f;  // m
    int startLane = 1;

    int LaneCount() const { return laneCount; }
    int StartLane() const { return Clamp(startLane, 0, laneCount - 1); }
    float GetLaneCenterX(int laneIndex) const;  // of the nearest lane that there is
    Vector3 GetLaneTargetPoint(int laneIndex, float z, float y) const { return {GetLaneCenterX(laneIndex), y, z}; }
};

class RightMostTrafficLane : public Component {};

// Paths that each stand for one lane, from left to right. Without any, every index that it answers is -1.
class RoadPathLaneManager : public Component {
public:
    List<Ref<RoadPath>> lanes;

    int LaneCount() const { return lanes.Count(); }
    Ref<RoadPath> GetLane(int index) const;
    bool HasLane(int index) const;
    int GetNearestLaneIndex(Vector3 worldPosition) const;
    int ClampLaneIndex(int index) const { return lanes.empty() ? -1 : Clamp(index, 0, LaneCount() - 1); }
    int GetLeftLaneIndex(int currentLaneIndex) const { return ClampLaneIndex(currentLaneIndex - 1); }
    int GetRightLaneIndex(int currentLaneIndex) const { return ClampLaneIndex(currentLaneIndex + 1); }
};

enum class RoadAxis { X, Z };

// Tells of one piece of road which way it runs and how its lanes lie.
class RoadLaneData : public Component {
public:
    struct LaneInfo {
        int laneIndex = 0;
        float lateralOffset = 0;  // m
        List<Ref<Transform>> checkpoints;
    };

    Ref<MeshFilter> roadMeshFilter;
    Ref<Renderer> roadRenderer;
    Ref<Collider> roadCollider;
    RoadAxis forwardAxis = RoadAxis::Z;
    float laneWidth = 3.5f;  // m
    bool autoDetectLaneCount = true;
    int laneCountOverride = 3;
    float checkpointSpacing = 8, verticalOffset = 0.2f;  // m
    Ref<Transform> generatedRoot;
    int detectedLaneCount = 0;
    float detectedRoadWidth = 0, detectedRoadLength = 0;  // m
    List<LaneInfo> lanes;

    Bounds GetWorldBounds() const;  // of the renderer, else the collider, else the mesh
    int GetResolvedLaneCount() const { return std::max(autoDetectLaneCount ? detectedLaneCount : laneCountOverride, 1); }
    Vector3 GetRoadForward() const { return forwardAxis == RoadAxis::Z ? transform->Forward() : transform->Right(); }
    Vector3 GetRoadRight() const { return forwardAxis == RoadAxis::Z ? transform->Right() : -transform->Forward(); }

    void LateUpdate();  // draws its lanes
};

// On a lane whose waypoints are objects: draws it over the picture while it is the one that the author has chosen.
class SelectedLaneGizmoDrawer : public Component {
public:
    static constexpr float SphereRadius = 0.4f;  // m
    static constexpr Color LineColor = {1, 0, 1, 1}, PointColor = {1, 0.92156863f, 0.015686275f, 1};

    bool showGizmos = true;
    bool selected = false;

    void LateUpdate();
};
