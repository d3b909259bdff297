// The lanes of a track as the drivers see them: lines through their waypoints, quick to search.
#pragma once

#include "engine/math/shapes.h"
#include "race_ai/core/driver_part.h"

namespace RaceAI {

// A place on the middle of a lane.
struct LanePlace {
    Vector3 point;
    Vector3 forward;     // of length 1, with the lane's slope
    float distance = 0;  // m from the lane's beginning

    Vector3 Ahead() const { return FlatDirection(forward); }
    Vector3 Right() const { return RightOf(Ahead()); }
    float LateralOf(Vector3 position) const { return Dot(position - point, Right()); }
    float AheadOf(Vector3 position) const { return Dot(position - point, Ahead()); }  // in a straight line
};

class Lane {
public:
    explicit Lane(List<Vector3> waypoints);  // two or more

    float Length() const { return distances.back(); }
    LanePlace Sample(float distance) const;  // held at both ends
    // Among the segments that do not run against `preferred`, which may be zero. The first of equally near ones.
    std::optional<LanePlace> Nearest(Vector3 point, Vector3 preferred, float maxDistance = kNoLimit) const;
    // Among the segments between two distances.
    std::optional<LanePlace> Project(Vector3 point, float from, float to) const;

private:
    static constexpr int kChunkSize = 16;  // segments that share a box
    struct Search;

    int SegmentAt(float distance) const;
    std::optional<LanePlace> Find(Search search) const;
    void ScanChunk(int chunk, Search& search) const;
    LanePlace PlaceOn(int segment, float share) const;

    std::vector<Vector3> points;
    std::vector<float> distances;  // m up to each point
    std::vector<Bounds> chunks;
};

// The usable lanes below a lane root. All cars with the same root and lane settings share one set.
struct LaneSet {
    std::vector<Lane> lanes;

    static std::shared_ptr<const LaneSet> For(const RivalTuning& tuning);  // without lanes while there is no root
};

}  // namespace RaceAI
