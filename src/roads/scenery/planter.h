#pragma once

#include "roads/scenery/land.h"

// Finds where things stand along a road, and puts the props among them into meshes.
class Planter {
public:
    Planter(const Road& road, const Land& land);

    // All that is seen from that far, between two distances within one section.
    void AddProps(Facets& facets, Prominence seen, float from, float to) const;

    struct Pose {
        Vector3 position;
        Quaternion rotation;
        Vector3 scale = Vector3::One();
    };
    Pose PoseOf(const Sight& sight, int section, int copy) const;

private:
    struct Clearing {
        Vector3 middle;
        float radius = 0;
    };

    void AddSights(Facets& facets, float from, float to) const;
    void AddPortals(Facets& facets, float from, float to) const;
    void AddWires(Facets& facets, const Planting& planting, RoadSide side, float at, const Pose& pole) const;
    void AddPlanting(Facets& facets, const Planting& planting, RoadSide side, float from, float to) const;
    bool MayGrow(const Planting& planting, Vector3 position, const Land::Spot& ground) const;
    bool StandsInPortal(float distance) const;
    Pose PoseAt(const Standing& standing, float distance, RoadSide side, float out, Land::Spot* ground = nullptr) const;

    const Road& road;
    const Land& land;
    List<Clearing> clearings;
};
