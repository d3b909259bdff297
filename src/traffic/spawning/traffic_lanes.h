#pragma once

#include "engine/objects/scene_object.h"
#include "traffic/spawning/traffic_merged_lane.h"

// The lanes of a track, and which vehicles drive in each. A lane keeps its number for as long as the track stands.
class TrafficLanes {
public:
    void Collect(const Ref<Transform>& laneRoot, int minimumWaypointCount, const Ref<TrafficController>& owner);

    int Count() const { return lanes.Count(); }
    bool IsLaneValid(int lane) const { return lane >= 0 && lane < Count() && lanes[lane]->waypoints.Count() >= 2; }
    const Ref<TrafficMergedLane>& operator[](int lane) const { return lanes[lane]; }
    int IndexOf(const Ref<TrafficMergedLane>& lane) const { return lanes.IndexOf(lane); }

    TrafficDirection PlayerSide() const { return playerSideDirection; }
    bool IsOnPlayerSide(int lane) const { return lanes[lane]->direction == playerSideDirection; }
    void ResolvePlayerSide(const Transform& player);  // that of the nearest lane that runs his way

    // The lane and waypoint on which a lane goes on; lane -1 for none. It is searched once: a lane always ends at one place.
    struct Continuation {
        int lane = -1, waypoint = 0;
    };
    Continuation FindContinuation(int lane, Vector3 endPoint, Vector3 approachDirection, float maxDistance, float minDot);

    // Entries may have gone back to the pool since DropInactive.
    const List<Ref<SceneObject>>& VehiclesIn(int lane) const { return activeCarsPerLane[lane]; }
    int ActiveCount(int lane) const;
    void MoveCarToLaneIndex(const Ref<SceneObject>& vehicle, int lane);  // to no lane when there is none of that number
    void DropInactive();

    static bool IsOnRoad(const Ref<SceneObject>& vehicle) { return vehicle && vehicle->IsActiveSelf(); }

private:
    bool HasBothLaneDirections() const;

    List<Ref<TrafficMergedLane>> lanes;
    List<List<Vector3>> laneWaypointLists;
    List<List<Ref<SceneObject>>> activeCarsPerLane;
    std::map<std::tuple<int, float, float>, Continuation> laneEndContinuationCache;  // by lane, distance and least dot
    TrafficDirection playerSideDirection = TrafficDirection::Forward;
};
