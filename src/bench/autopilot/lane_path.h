// A lane as a line to drive along. Places on it are metres from its first point; they go round, so every number is one.
#pragma once

#include "engine/core.h"
#include "foundation/lanes/lane_kinds.h"

class LanePath {
public:
    LanePath() = default;
    explicit LanePath(List<Vector3> points);

    const List<Vector3>& Points() const { return points; }
    float Length() const { return points.empty() ? 0 : distances.back(); }
    bool IsLoop() const;  // its ends meet

    float Wrap(float distance) const { return Length() > 0 ? Repeat(distance, Length()) : 0; }
    Vector3 SamplePath(float distance) const;
    Vector3 Direction(float from, float to) const { return (SamplePath(to) - SamplePath(from)).Flat().Normalized(); }

    // The piece of the lane that is nearest as seen from above, -1 when there is none. With `around`, the one that was
    // nearest before, only its neighbours are searched while that is enough.
    int Closest(Vector3 point, int around = -1) const;
    Vector3 ProjectOnSegment(int segment, Vector3 point) const;
    float DistanceAt(Vector3 point, int segment) const;

private:
    List<Vector3> points;
    List<float> distances;  // of each point
};

// The lane that a car shall be driven along.
struct LanePick {
    LanePath path;             // empty when none fits
    bool againstFlow = false;  // the car does not face along it
    std::string info;          // what was found, or why nothing
};

// The nearest lane of that name, or of any when it is empty, on the player's side of the road when that is known.
LanePick PickLane(std::string_view laneName, std::optional<TrafficDirection> side, const Transform& car);
