#pragma once

#include "engine/objects/scene_object.h"

struct TrafficVehicleEntry {
    Ref<SceneObject> prefab;
    bool onlyRightLane = false;  // drives in the outermost lane alone
};

struct TrafficVehicleGroup {
    std::string groupName;
    float targetWeight = 70;  // its share of the traffic on the road
    List<TrafficVehicleEntry> vehicles;
};

struct TrafficFleet {
    List<TrafficVehicleGroup> vehicleGroups;
    int poolSizePerPrefab = 10;

    bool HasAnyVehiclePrefab() const;
};

struct TrafficPoolItem {
    Ref<SceneObject> car;
    int groupIndex = 0;
    bool onlyRightLane = false;
};

// All vehicles of a race, made beforehand as children of their owner. One is free exactly while it is inactive.
class TrafficPool {
public:
    TrafficPool(Component& owner, const TrafficFleet& fleet) : owner(owner), fleet(fleet) {}

    void BuildPool();  // a few copies at once, the others over the next frames
    const List<TrafficPoolItem>& Items() const { return poolItems; }
    // A free vehicle of the group that is furthest below its share; none when no free one may drive there.
    Ref<SceneObject> GetPooledCar(bool laneIsRight);
    void SetTrackDefaultReflection(bool on);

private:
    List<TrafficPoolItem> Templates() const;
    Routine BuildPoolDeferred(int built);
    void AddPoolItem(const TrafficPoolItem& original);
    int GetMostNeededValidGroupIndex(bool laneIsRight) const;
    bool HasAvailableCarInGroup(int group, bool laneIsRight) const;
    int CountOnRoad(std::optional<int> group) const;

    Component& owner;
    const TrafficFleet& fleet;
    List<TrafficPoolItem> poolItems;
    List<int> poolCandidates;
    RunningRoutine deferredPoolRoutine;
};
