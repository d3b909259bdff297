#pragma once

#include "engine/objects/scene_object.h"

// The points of a lane in driving order. A lane without this component has its children for points.
class LaneWaypoints : public Component {
public:
    List<Vector3> localPoints;  // in the space of the lane's object

    int Count() const { return localPoints.Count(); }
    void SetLocalPoints(List<Vector3> points) { localPoints = std::move(points); }

    // Reads a lane of either form, in the world, as it stands at the moment of the call.
    struct Points {
        Ref<Transform> lane;
        Ref<LaneWaypoints> data;  // none: the lane's children are its points

        bool FromData() const { return static_cast<bool>(data); }
        int Count() const;
        Vector3 operator[](int index) const;
        List<Vector3> All() const;
    };
    static Points Of(const Ref<Transform>& lane);
};
