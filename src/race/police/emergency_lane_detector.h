#pragma once

#include "engine/objects/scene_object.h"

// Tells whether a car is on the hard shoulder: a certain way to the right of all lanes that run its way.
class EmergencyLaneDetector {
public:
    static constexpr float SameDirectionDot = 0.7f;
    static constexpr float LaneSearchRadius = 25;     // m
    static constexpr float RelocateDistance = 30;     // m from the last test, beyond which the lanes are searched anew
    static constexpr int MaxCursorSteps = 32;         // segments
    static constexpr float MinSegmentLength = 0.05f;  // m

    using Line = List<Vector2>;  // x and z
    // The offsets are m from the middle of the outermost lane.
    EmergencyLaneDetector(List<Line> lines, float edgeOffset, float maxEdgeOffset);
    static std::optional<EmergencyLaneDetector> CreateFromScene(float edgeOffset, float maxEdgeOffset);  // none without lanes

    bool IsInEmergencyLane(Vector3 position, Vector3 heading);
    int LaneCount() const { return lanes.Count(); }

private:
    struct Lane {
        Line points;
        int cursor = 0;  // the segment that was nearest last time

        int LastSegment() const { return points.Count() - 2; }
        float Project(int segment, Vector2 point) const;  // 0 at its start, 1 at its end
        Vector2 NearestOn(int segment, Vector2 point) const;
        int FindNearestSegment(Vector2 point) const;
        int WalkCursor(Vector2 point) const;
        std::optional<float> DistanceToTheRight(Vector2 point, Vector2 heading) const;  // none where the lane does not count
    };

    List<Lane> lanes;
    float edgeOffset, maxEdgeOffset;
    std::optional<Vector2> lastPosition;
};
