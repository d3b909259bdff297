// The road as the scripted driver sees it: one lane is its ruler, and every place is so far along it and so far beside it.
#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"

class RoadAhead {
public:
    struct Place {
        float along = 0;    // m from the ruler's first point
        float lateral = 0;  // m, right is positive
        Vector3 forward;
    };

    // From the lanes of the track that run the car's way; nothing while there are none.
    static std::optional<RoadAhead> Find(Vector3 position, Vector3 heading);

    Place PlaceOf(Vector3 position, float near) const;  // within sight of `near` m along
    Place PlaceOf(Vector3 position) const;
    Vector3 PointAt(float along, float lateral) const;
    float CurvatureAt(float along) const;  // 1/m, to the right is positive

    std::vector<float> lanes;  // how far beside the ruler each lies, from left to right

private:
    explicit RoadAhead(List<Vector3> points);
    size_t SegmentAt(float along) const;
    Place Nearest(Vector3 position, size_t first, size_t last) const;

    List<Vector3> points;
    std::vector<float> distances;
};
