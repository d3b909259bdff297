// The points of a reflection set as a line through the world, and where a place lies on it.
#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"

class TrackReflectionPath {
public:
    static constexpr int LocalReach = 2;         // segments to each side of the last one that are searched first
    static constexpr float RefullDistance = 60;  // m off those from which on all are

    struct Sample {
        int segment = 0;
        int a = 0, b = 0;                           // its two points
        float t = 0;                                // 0 to 1 between them
        float distance = 0;                         // m along the lap
        float segmentStart = 0, segmentLength = 0;  // m
        float sqrOffset = 0;                        // m², from the line
    };
    enum class Pick { A, B, Blend };

    TrackReflectionPath() = default;
    TrackReflectionPath(List<Vector3> worldPoints, List<float> pointDistances, float loopLength, bool closed);

    int PointCount() const { return points.Count(); }
    int SegmentCount() const { return PointCount() < 2 ? 0 : PointCount() - 1 + closed; }
    bool Closed() const { return closed; }
    float LoopLength() const { return loopLength; }
    void SetPoint(int index, Vector3 world) { points[index] = world; }
    float SegmentStart(int segment) const { return distances[segment]; }
    float SegmentEnd(int segment) const;

    Sample Project(int segment, Vector3 place) const;
    // The nearest segment, sought around the hint unless `full`; it becomes the hint. True when all were searched.
    bool Locate(Vector3 place, int& hint, bool full, Sample& best) const;

    // How many points to each side of a segment are passed within `lead` seconds: 1 up to `most`.
    static int Reach(float speed, float segmentLength, float lead, int most);
    static bool InRange(int index, int a, int reach, int count, bool closed);  // of the segment that begins at a
    // Around the middle of a segment its two cubes fade into each other; alpha is the share of the second.
    static Pick Window(const Sample& sample, float halfWidth, float& alpha);

private:
    Sample Nearest(Vector3 place, int first, int last) const;

    List<Vector3> points;
    List<float> distances;
    float loopLength = 0;
    bool closed = false;
};
