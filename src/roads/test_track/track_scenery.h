// What stands beside test roads: trees, singly and in groups, and arrow boards in bends.
#pragma once

#include "engine/objects/scene_object.h"

class TestRoad;

class TrackScenery : public Component {
public:
    List<Ref<TestRoad>> roads;     // trees keep away from all of them; the first one gets the boards
    List<Ref<SceneObject>> trees;  // templates
    Ref<SceneObject> rightBoard, leftBoard;
    int count = 300;                    // places for trees; those on a road or between two groups stay empty
    float nearest = 14, farthest = 90;  // m from a road's edge
    float sharp = 0.009f;               // 1/m: from this curvature on a bend has boards
    List<Vector3> clearings;            // x, z and radius: no trees here

    void Start();

private:
    void PlantTrees();
    void PlaceBoards();
};
