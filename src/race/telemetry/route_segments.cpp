/*
 * Cuts the way from the player's start to the finish into ten parts and tells how each went.
 * Checkpoints and the end of a run are stored as passes, each with distance, time and position,
 * and the times at the part boundaries are interpolated between them. Hits, frames and top speed
 * are instead written straight into the current segment, which moves only when the player passes a
 * checkpoint. BuildSegments joins both kinds into texts with one slot for each part.
 */
#include "race/telemetry/route_segments.h"

#include "engine/text/words.h"
#include "race/telemetry/report_numbers.h"
#include "services/analytics/analytics_event.h"

namespace {

std::string Pack(const std::function<std::string(int)>& textOf) {
    List<std::string> texts;
    // An empty text is pushed as well, so that the place of a value tells its segment.
    for (int segment = 0; segment < RouteSegments::SegmentCount; ++segment) texts.push_back(textOf(segment));
    return Join(texts, "|");
}

}  // namespace

RouteSegments::RouteSegments(List<Vector2> points, Vector2 playerStart, std::optional<Vector2> rivalStart)
    : route(std::move(points)), cumulative{0} {
    // Running sums, so pieces of 30 m and 40 m give 0, 30 and 70. They must be complete before
    // BeginAt, which projects the start onto them.
    for (int i = 1; i < route.Count(); ++i) cumulative.push_back(cumulative.back() + Distance(route[i - 1], route[i]));
    player = BeginAt(playerStart);
    if (rivalStart) rival = BeginAt(*rivalStart);
}

RouteSegments::Progress RouteSegments::BeginAt(Vector2 start) const {
    // The first and last route points are no checkpoints, hence the 2 less; the route needs at
    // least two points.
    return {Project(start, 0), List<std::optional<Pass>>(route.size() - 2), std::nullopt};
}

// Only near where the car is known to be: a route may come back close to itself.
float RouteSegments::Project(Vector2 place, int fromIndex) const {
    // Begins one piece before the given point, so a car slightly behind it is still found.
    const int first = std::max(fromIndex - 1, 0), end = std::min(route.Count() - 1, first + ProjectionWindow);
    float nearest = std::numeric_limits<float>::max(), distance = 0;
    for (int i = first; i < end; ++i) {
        const Vector2 along = route[i + 1] - route[i];
        // A piece of no length, from two equal points, would divide by zero; its first point is
        // taken instead.
        const float share = Dot(along, along) > 0 ? Clamp01(Dot(place - route[i], along) / Dot(along, along)) : 0;
        const float away = Distance(route[i] + along * share, place);
        if (away >= nearest) continue;
        nearest = away;
        distance = cumulative[i] + along.Length() * share;
    }
    return distance;
}

bool RouteSegments::PassCheckpoint(Progress& car, int index, float seconds, int position) const {
    // A repeated or unknown checkpoint changes nothing, and false keeps the player's current
    // segment where it is.
    if (index < 0 || index >= car.checkpoints.Count() || car.checkpoints[index]) return false;
    car.checkpoints[index] = Pass{cumulative[index + 1], seconds, position};
    return true;
}

void RouteSegments::OnPlayerCheckpoint(int index, float seconds, int position) {
    if (!PassCheckpoint(player, index, seconds, position)) return;
    // Measured from the player's start: with a start at 20 m and a route of 1020 m, a checkpoint
    // at 520 m gives 0.5 and so segment 5.
    const float share = (cumulative[index + 1] - StartDistance()) / (RouteLength() - StartDistance());
    currentSegment = static_cast<size_t>(Clamp(ToInt(share * SegmentCount), 0, SegmentCount - 1));
}

void RouteSegments::OnRivalCheckpoint(int index, float seconds) {
    if (rival) PassCheckpoint(*rival, index, seconds, 0);
}

void RouteSegments::OnRivalEnd(Vector2 place, float seconds) {
    if (rival) End(*rival, place, seconds, 0);
}

void RouteSegments::End(Progress& car, Vector2 place, float seconds, int position) const {
    if (car.end) return;
    // Ends up as the route point of the last checkpoint passed, or 0 for the start, which tells
    // Project where to look.
    int lastPassed = car.checkpoints.Count();
    while (lastPassed > 0 && !car.checkpoints[lastPassed - 1]) --lastPassed;
    const float distance = Project(place, lastPassed);
    // On a route of 1000 m, an end at 990 m counts as 1000 and one at 980 m stays. Without this, a
    // car stopping just short would have no time for the last part.
    car.end = Pass{RouteLength() - distance < FinishSnapMeters ? RouteLength() : distance, seconds, position};
}

float RouteSegments::Boundary(int index) const {
    // The last boundary is taken directly, since a rounding error in Lerp could put it beyond a
    // finished car's end.
    return index == SegmentCount ? RouteLength() : Lerp(StartDistance(), RouteLength(), static_cast<float>(index) / SegmentCount);
}

List<RouteSegments::Pass> RouteSegments::PassesOf(const Progress& car) const {
    List<Pass> passes;
    for (const std::optional<Pass>& pass : car.checkpoints)
        if (pass) passes.push_back(*pass);
    if (car.end) passes.push_back(*car.end);
    return passes;
}

float RouteSegments::TimeAt(const Progress& car, int boundary) const {
    const float distance = Boundary(boundary);
    if (Approximately(distance, car.startDistance)) return 0;
    // A rival who started ahead of this boundary never crossed it, so he has no time there.
    if (distance < car.startDistance) return kNoNumber;
    Pass before{car.startDistance};
    for (const Pass& pass : PassesOf(car)) {
        // Passes that bring no progress are skipped, which also keeps Remap from dividing by zero.
        // With 200 m at 10 s and 300 m at 14 s, a boundary at 250 m gets 12 s.
        if (pass.distance <= before.distance) continue;
        if (pass.distance >= distance) return Remap(distance, before.distance, pass.distance, before.seconds, pass.seconds);
        before = pass;
    }
    return kNoNumber;
}

std::string RouteSegments::PositionAt(int boundary) const {
    // Places can't be interpolated, so the first pass at or beyond the boundary gives its own.
    for (const Pass& pass : PassesOf(player))
        if (pass.distance >= Boundary(boundary)) return std::to_string(pass.position);
    return {};
}

std::string RouteSegments::PackDurations(const Progress& car) const {
    // If either boundary has no time, the difference is not a number either and the slot stays
    // empty.
    return Pack([&](int segment) { return NumberText(TimeAt(car, segment + 1) - TimeAt(car, segment), "0.00"); });
}

AnalyticsEvent RouteSegments::BuildSegments(std::string_view raceId) const {
    const auto packVisited = [&](auto valueOf) {
        // No frames means the segment was never current. Its slot is left empty, to tell it from
        // one driven with 0 hits.
        return Pack([&](int i) { return segments[i].frames > 0 ? NumberText(std::invoke(valueOf, segments[i]), "0") : ""; });
    };
    AnalyticsEvent event(AnalyticsSchema::RaceSegments);
    event.Set("race_id", raceId).Set("n", SegmentCount);
    event.Set("route_m", Rounded(RouteLength(), 1)).Set("start_m", Rounded(StartDistance(), 1));
    event.Set("time", PackDurations(player));
    event.Set("pos", Pack([&](int segment) { return PositionAt(segment + 1); }));
    event.Set("top_speed", packVisited(&Segment::topSpeed));
    event.Set("hits", packVisited(&Segment::hits));
    event.Set("crashes", packVisited(&Segment::crashes));
    event.Set("near_miss", packVisited(&Segment::nearMisses));
    event.Set("fps",
              packVisited([](const Segment& it) { return static_cast<float>(it.frames) / std::max(it.realtime, 0.001f); }));
    if (rival) event.Set("opp_time", PackDurations(*rival));
    return event;
}
