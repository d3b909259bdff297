/*
 * Turns the waypoints below a lane root into polylines and finds the place on one that is nearest
 * to a point. Built sets are cached by root and settings and handed out as shared pointers, so a
 * rebuild leaves alone the lanes that a driver still holds. A search looks at the boxes around
 * runs of segments first, and at single segments only in boxes that can still beat the best place
 * so far.
 */
#include "race_ai/lanes/lane.h"

#include "foundation/lanes/lane_root_lanes.h"
#include "foundation/lanes/lane_waypoints.h"

namespace RaceAI {

namespace {

// Segments of 1 cm or less have no dependable direction, and dividing by their squared length
// would magnify errors, so searches pass over them.
constexpr float kLeastSegmentSqr = 1e-4f;  // m²
constexpr float kChunkSlackSqr = 0.01f;    // m², so that rounding prunes no chunk that holds a tie

// A set with what it was built from.
struct BuiltLanes {
    Ref<Transform> root;
    Vector3 position;
    Quaternion rotation;
    size_t laneObjects = 0;
    std::shared_ptr<const LaneSet> set;

    bool Fits(const Transform& now, size_t objects) const {
        return set && laneObjects == objects && (now.Position() - position).LengthSquared() < 1e-10f &&
               Dot(now.Rotation(), rotation) > 0.999999f;
    }
};

// The limits belong in the key because they cut the lanes: root 7 with a minimum of 3 and Left
// held to 20 gives 7|3|Left:20.
std::string KeyOfSet(const Transform& root, const RivalTuning& tuning) {
    std::string key = Format("{0}|{1}", root.Id(), tuning.minimumLaneWaypointCount);
    for (const LaneWaypointLimit& limit : tuning.laneWaypointLimits)
        key += Format("|{0}:{1}", limit.laneName, limit.maxWaypointCount);
    return key;
}

std::shared_ptr<const LaneSet> BuildSet(const List<Ref<Transform>>& laneObjects, const RivalTuning& tuning) {
    auto set = std::make_shared<LaneSet>();
    const auto& limits = tuning.laneWaypointLimits;
    for (const Ref<Transform>& lane : laneObjects) {
        List<Vector3> points = LaneWaypoints::Of(lane).All();
        auto limit =
            std::find_if(limits.begin(), limits.end(), [&](const auto& one) { return one.laneName == lane->object->name; });
        if (limit != limits.end()) points.resize(static_cast<size_t>(Clamp(limit->maxWaypointCount, 0, points.Count())));
        // Two points are the least that make a segment; SegmentAt and PlaceOn index the points
        // without a test of their own.
        if (points.Count() >= std::max(2, tuning.minimumLaneWaypointCount)) set->lanes.emplace_back(std::move(points));
    }
    return set;
}

}  // namespace

std::shared_ptr<const LaneSet> LaneSet::For(const RivalTuning& tuning) {
    [[clang::no_destroy]] static std::map<std::string, BuiltLanes> built;
    const Ref<Transform> root = tuning.laneRootOverride ? tuning.laneRootOverride : LaneRootLanes::FindRoot();
    // The empty set is not cached, so a root that turns up later is found by a later call.
    if (!root) return std::make_shared<LaneSet>();
    std::erase_if(built, [](const auto& entry) { return !entry.second.root; });
    List<Ref<Transform>> laneObjects;
    LaneRootLanes::Collect(root, laneObjects);
    BuiltLanes& known = built[KeyOfSet(*root, tuning)];
    if (!known.Fits(*root, laneObjects.size()))
        known = {root, root->Position(), root->Rotation(), laneObjects.size(), BuildSet(laneObjects, tuning)};
    return known.set;
}

struct Lane::Search {
    Vector3 point, preferred;
    int first = 0, last = 0;  // segments
    float bestSqr = kNoLimit;
    int best = -1;
    float bestShare = 0;
};

Lane::Lane(List<Vector3> waypoints) : points(std::move(waypoints)), distances{0} {
    for (size_t i = 1; i < points.size(); ++i) {
        distances.push_back(distances.back() + Distance(points[i - 1], points[i]));
        // A box holds both ends of its 16 segments, so neighbours share a point: point 16 is in
        // the first box as the end of segment 15 and in the second as the start of segment 16.
        if ((i - 1) % kChunkSize == 0) chunks.push_back({points[i - 1], {}});
        chunks.back().Include(points[i]);
    }
}

// Finds the first point beyond the distance; the segment begins one point before it. With points
// at 0, 10 and 25 m, a distance of 12 gives segment 1. The clamp turns negative distances into
// segment 0 and those of 25 or more into segment 1.
int Lane::SegmentAt(float distance) const {
    const auto beyond = std::upper_bound(distances.begin(), distances.end(), distance);
    return Clamp(static_cast<int>(beyond - distances.begin()) - 1, 0, static_cast<int>(points.size()) - 2);
}

LanePlace Lane::PlaceOn(int segment, float share) const {
    const Vector3 along = points[segment + 1] - points[segment];
    return {points[segment] + along * share, along.Normalized(), Lerp(distances[segment], distances[segment + 1], share)};
}

LanePlace Lane::Sample(float distance) const {
    const int segment = SegmentAt(distance);
    return PlaceOn(segment, InverseLerp(distances[segment], distances[segment + 1], distance));
}

std::optional<LanePlace> Lane::Nearest(Vector3 point, Vector3 preferred, float maxDistance) const {
    // The limit is strict: a place exactly maxDistance away is not found. The minimum keeps the
    // square from exceeding kNoLimit.
    return Find({point, preferred, 0, static_cast<int>(points.size()) - 2, std::min(maxDistance * maxDistance, kNoLimit)});
}

std::optional<LanePlace> Lane::Project(Vector3 point, float from, float to) const {
    return Find({point, {}, SegmentAt(from), SegmentAt(to)});
}

// The nearest chunk comes first: what it finds rules out nearly all others by their boxes.
std::optional<LanePlace> Lane::Find(Search search) const {
    auto distanceSqr = [&](int chunk) { return (chunks[chunk].ClosestPoint(search.point) - search.point).LengthSquared(); };
    const int first = search.first / kChunkSize, last = search.last / kChunkSize;
    int seed = first;
    float seedSqr = distanceSqr(first);
    for (int chunk = first + 1; chunk <= last; ++chunk)
        if (const float sqr = distanceSqr(chunk); sqr < seedSqr) std::tie(seed, seedSqr) = std::pair(chunk, sqr);
    // The seed is the nearest box, so if it is out of reach, the others are too.
    if (seedSqr > search.bestSqr + kChunkSlackSqr) return std::nullopt;
    ScanChunk(seed, search);
    for (int chunk = first; chunk <= last; ++chunk)
        if (chunk != seed && distanceSqr(chunk) <= search.bestSqr + kChunkSlackSqr) ScanChunk(chunk, search);
    if (search.best < 0) return std::nullopt;
    return PlaceOn(search.best, search.bestShare);
}

void Lane::ScanChunk(int chunk, Search& search) const {
    const int end = std::min(search.last + 1, (chunk + 1) * kChunkSize);
    for (int segment = std::max(search.first, chunk * kChunkSize); segment < end; ++segment) {
        const Vector3 along = points[segment + 1] - points[segment], toPoint = search.point - points[segment];
        const float lengthSqr = along.LengthSquared();
        if (lengthSqr <= kLeastSegmentSqr || Dot(along, search.preferred) < 0) continue;
        const float share = Clamp01(Dot(toPoint, along) / lengthSqr);
        const float sqr = (toPoint - along * share).LengthSquared();
        // The seed chunk is scanned out of order, so the index test is needed to let the lowest of
        // equally near segments win.
        if (!(sqr < search.bestSqr || (sqr == search.bestSqr && segment < search.best))) continue;
        search.bestSqr = sqr;
        search.best = segment;
        search.bestShare = share;
    }
}

}  // namespace RaceAI
