#pragma once

#include "engine/core/list.h"
#include "engine/math/shapes.h"

// A lane as straight pieces, measured from its first point.
struct MeasuredPath {
    List<Vector3> points;

    float SegmentLength(int i) const { return Distance(points[i], points[i + 1]); }

    float PathLength() const {
        float length = 0;
        for (int i = 0; i + 1 < points.Count(); ++i) length += SegmentLength(i);
        return length;
    }

    // How far along it the place is that lies nearest to the point.
    float ProjectDistance(Vector3 point) const {
        float nearest = std::numeric_limits<float>::max(), found = 0, before = 0;
        for (int i = 0; i + 1 < points.Count(); before += SegmentLength(i++)) {
            const Vector3 along = points[i + 1] - points[i];
            const float share = along.LengthSquared() > 0 ? Clamp01(Dot(point - points[i], along) / along.LengthSquared()) : 0;
            const float away = (points[i] + along * share - point).LengthSquared();
            if (away >= nearest) continue;
            nearest = away;
            found = before + SegmentLength(i) * share;
        }
        return found;
    }

    // The place so far along it, and the piece on which that lies.
    Ray Evaluate(float distance) const {
        int i = 0;
        for (; i + 2 < points.Count() && distance > SegmentLength(i); ++i) distance -= SegmentLength(i);
        return {Lerp(points[i], points[i + 1], InverseLerp(0, SegmentLength(i), distance)), points[i + 1] - points[i]};
    }
};
