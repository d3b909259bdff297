/*
 * Finds where a place lies on a line of points, and which points count there. Locate projects the
 * place onto the segments around the last one found and goes through all of them if that does not
 * serve. Its sample holds what Window needs to pick one point or the blend of two. The hint
 * belongs to the caller and has to be kept between calls, or each search is a full one.
 */
#include "graphics/road_reflections/track_reflection_path.h"

using Path = TrackReflectionPath;

namespace {
int Around(int index, int count) { return (index % count + count) % count; }
}  // namespace

Path::TrackReflectionPath(List<Vector3> worldPoints, List<float> pointDistances, float loopLength, bool closed)
    : points(std::move(worldPoints)),
      distances(std::move(pointDistances)),
      loopLength(loopLength),
      closed(closed && loopLength > 0) {}

// The segment that closes a loop ends a lap after the first point: with points at 0, 200 and 400 m
// of 600 m, the last runs from 400 to 600.
float Path::SegmentEnd(int segment) const {
    return segment + 1 < PointCount() ? distances[segment + 1] : loopLength + distances[0];
}

Path::Sample Path::Project(int segment, Vector3 place) const {
    const int next = (segment + 1) % PointCount();
    const Vector3 from = points[segment], way = points[next] - from;
    // Points 1 mm apart or less give 0, as there is no length to divide by.
    const float t = way.LengthSquared() <= 1e-6f ? 0 : Clamp01(Dot(place - from, way) / way.LengthSquared());
    const float start = SegmentStart(segment), length = SegmentEnd(segment) - start;
    return {segment, segment, next, t, start + t * length, start, length, (from + way * t - place).LengthSquared()};
}

// At least one segment of the range must exist, or there is no best to return. In a loop the range
// may run past both ends.
Path::Sample Path::Nearest(Vector3 place, int first, int last) const {
    std::optional<Sample> best;
    for (int segment = first; segment <= last; ++segment) {
        if (!closed && (segment < 0 || segment >= SegmentCount())) continue;
        const Sample sample = Project(Around(segment, SegmentCount()), place);
        if (!best || sample.sqrOffset < best->sqrOffset) best = sample;
    }
    return *best;
}

bool Path::Locate(Vector3 place, int& hint, bool full, Sample& best) const {
    best = {};
    if (SegmentCount() == 0) return false;
    full |= hint < 0 || hint >= SegmentCount();
    if (!full) best = Nearest(place, hint - LocalReach, hint + LocalReach);
    full |= best.sqrOffset > RefullDistance * RefullDistance;
    if (full) best = Nearest(place, 0, SegmentCount() - 1);
    hint = best.segment;
    return full;
}

int Path::Reach(float speed, float segmentLength, float lead, int most) {
    const double passed = std::floor(std::max(speed, 0.f) * lead / std::max(segmentLength, 1.f));
    // At 80 m/s, with 3 s and segments of 200 m, 1.2 are passed: the answer is 2. What is not a
    // number or too large for the cast gives 1.
    if (!(passed >= 0 && passed < INT_MAX)) return 1;
    return std::min(static_cast<int>(passed) + 1, std::max(most, 1));
}

bool Path::InRange(int index, int a, int reach, int count, bool closed) {
    if (!closed) return index >= a - reach && index <= a + reach + 1;
    if (2 * reach + 2 >= count) return true;
    const int ahead = Around(index - a, count);
    // Counted forwards from a, so that the seam does not matter: of 10 points, with a = 9 and a
    // reach of 1, these are 8, 9, 0 and 1.
    return ahead <= reach + 1 || ahead >= count - reach;
}

Path::Pick Path::Window(const Sample& sample, float halfWidth, float& alpha) {
    const float middle = sample.segmentLength / 2, half = std::min(std::max(halfWidth, 0.f), middle);
    const float along = sample.distance - sample.segmentStart;
    // With 200 m and a half width of 30 the blend runs from 70 to 130 m; at 85 m alpha is 15 / 60
    // = 0.25. Without a width the change comes at once in the middle.
    if (half > 0 && along >= middle - half && along < middle + half) {
        alpha = Clamp01((along - (middle - half)) / (2 * half));
        return Pick::Blend;
    }
    alpha = along >= middle ? 1 : 0;
    return along >= middle ? Pick::B : Pick::A;
}
