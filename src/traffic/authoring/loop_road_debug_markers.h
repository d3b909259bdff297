#pragma once

#include "engine/objects/scene_object.h"

// On a lane that goes round and whose waypoints are objects: puts numbered markers along it, evenly apart.
class LoopRoadDebugMarkers : public Component {
public:
    Ref<SceneObject> markerTemplate;  // each text in it shows the number
    int markerCount = 10;
    Ref<Transform> startPoint;  // the first marker stands nearest to it; none: on the first waypoint
    float verticalOffset = 1;   // m
    bool alignWithLane = true;
    Ref<Transform> markerParent;

    void CreateDebugMarkers();
    void ClearDebugMarkers();
    List<Ref<Transform>> GetWaypoints() const;  // by the numbers in their names

private:
    void AddMarker(int number, const Ray& place) const;
};
