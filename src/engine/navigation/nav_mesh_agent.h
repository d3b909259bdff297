#pragma once

#include "engine/objects/scene_object.h"

// Plans the way from its object to a destination. Who owns it does the moving.
class NavMeshAgent : public Component {
public:
    float speed = 3.5f;  // m/s that its owner reckons with

    void SetDestination(Vector3 place) { destination = place; }
    void Plan(Vector3 from);  // anew; without a destination or off the mesh there is no path

    bool IsOnNavMesh() const;
    bool HasPath() const { return !corners.empty(); }
    const List<Vector3>& Corners() const { return corners; }

private:
    std::optional<Vector3> destination;
    List<Vector3> corners;
};
