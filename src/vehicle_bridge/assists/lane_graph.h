#pragma once

#include "engine/core/list.h"
#include "engine/math/shapes.h"

// The lanes of a track as straight pieces, in which the nearest ones are found quickly.
class LaneGraph {
public:
    static constexpr size_t SegmentChunkSize = 16;
    static constexpr float MinSqrMagnitude = 0.0001f;   // m²: points closer than that make no segment
    static constexpr float ChunkPruneSlackSqr = 0.01f;  // m²

    struct SegmentData {
        Vector3 a, b;
        Vector3 flatDir;
        Vector3 Nearest(Vector3 point) const;
    };
    struct LaneData {
        std::string name;
        std::vector<SegmentData> segments;
        std::vector<Bounds> chunkBoundsXZ;  // flat; one for each run of segments
    };
    struct Place {
        size_t lane = 0, segment = 0;
        Vector3 point;
    };

    std::vector<LaneData> lanes;

    void Add(std::string name, const List<Vector3>& points);
    const SegmentData& SegmentAt(const Place& place) const { return lanes[place.lane].segments[place.segment]; }
    Vector3 Ahead(const Place& from, float distance) const;  // along its lane, and no further than its end

    // Hands over the nearest place of every segment that may lie within the reach, in the order of the lanes.
    template <class Use>
    void ForEachNear(Vector3 point, float reach, Use use) const {
        for (size_t lane = 0; lane < lanes.size(); ++lane) {
            const LaneData& data = lanes[lane];
            for (size_t chunk = 0; chunk < data.chunkBoundsXZ.size(); ++chunk) {
                const Vector3 gap = data.chunkBoundsXZ[chunk].ClosestPoint(point.Flat()) - point.Flat();
                if (gap.LengthSquared() > reach * reach + ChunkPruneSlackSqr) continue;
                const size_t end = std::min(data.segments.size(), (chunk + 1) * SegmentChunkSize);
                for (size_t i = chunk * SegmentChunkSize; i < end; ++i) use(Place{lane, i, data.segments[i].Nearest(point)});
            }
        }
    }
};
