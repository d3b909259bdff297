#pragma once

#include "engine/objects/scene_object.h"

class CheckPoints;

// For those who build a track by hand: lays rows of checkpoints along a lane whose waypoints are objects.
class LaneColliderGenerator : public Component {
public:
    Ref<Transform> laneRoot;  // a lane, or a group of lanes
    Ref<Transform> startPoint, finishPoint;
    std::string waypointPrefix = "WP";
    int centerLaneIndex = 0;         // which lane of a group
    int laneCount = 3;               // triggers in a row
    float laneWidth = 3;             // m between them
    float lateralOffset = 0;         // m to the right
    float spacing = 10;              // m between rows
    bool includeFinish = true;       // one more row, exactly on it
    float closedLoopThreshold = 10;  // m between the ends of a lane that counts as closed; 0: none does
    Vector3 boxSize = {34, 30, 3};
    Vector3 boxCenter = {0, 12, 0};
    bool isTrigger = true;
    int layer = 0;
    Ref<CheckPoints> checkPoints;  // whose list it fills
    std::string containerName = "CheckpointHolder";
    Ref<Transform> container;

    int Generate();  // how many triggers it has made; 0, and a warning, when it cannot
    void Clear();
    void CreateContainer();

private:
    List<Ref<Transform>> GetWaypoints() const;
    List<Ref<Transform>> CollectWaypoints(const Transform& parent) const;
    void CreateRow(Vector3 position, Vector3 direction, int row);
    void CreateCollider(Vector3 position, Quaternion rotation, int row, int lane);
};
