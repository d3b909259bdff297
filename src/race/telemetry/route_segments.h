#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"

class AnalyticsEvent;

// The way from the player's start to the finish in ten equal parts, and how he and his rival did in each. Places are x and z,
// distances m along the route.
class RouteSegments {
public:
    static constexpr int SegmentCount = 10;
    static constexpr int ProjectionWindow = 40;    // pieces of the route in which a place is looked for
    static constexpr float FinishSnapMeters = 15;  // who ends so near the route's end has reached it

    struct Segment {
        float topSpeed = 0;  // km/h
        float realtime = 0;  // s
        int frames = 0;
        int hits = 0;  // of traffic and walls
        int crashes = 0, nearMisses = 0;
    };

    // The route has a point for the start, for each checkpoint and for the finish.
    RouteSegments(List<Vector2> route, Vector2 playerStart, std::optional<Vector2> rivalStart);

    float RouteLength() const { return cumulative.back(); }
    float StartDistance() const { return player.startDistance; }
    Segment& Current() { return segments[currentSegment]; }

    // Of each, only the first report counts.
    void OnPlayerCheckpoint(int index, float seconds, int position);
    void OnRivalCheckpoint(int index, float seconds);
    void OnPlayerEnd(Vector2 place, float seconds, int position) { End(player, place, seconds, position); }
    void OnRivalEnd(Vector2 place, float seconds);

    AnalyticsEvent BuildSegments(std::string_view raceId) const;

private:
    struct Pass {
        float distance = 0;
        float seconds = 0;
        int position = 0;
    };
    struct Progress {  // of one car
        float startDistance = 0;
        List<std::optional<Pass>> checkpoints;
        std::optional<Pass> end;
    };

    Progress BeginAt(Vector2 start) const;
    bool PassCheckpoint(Progress& car, int index, float seconds, int position) const;
    void End(Progress& car, Vector2 place, float seconds, int position) const;
    float Project(Vector2 place, int fromIndex) const;
    float Boundary(int index) const;                        // 0 is the start, SegmentCount the end
    List<Pass> PassesOf(const Progress& car) const;         // checkpoints, then the end
    float TimeAt(const Progress& car, int boundary) const;  // not a number when it did not get there
    std::string PositionAt(int boundary) const;
    std::string PackDurations(const Progress& car) const;

    List<Vector2> route;
    List<float> cumulative;  // for each of its points
    Progress player;
    std::optional<Progress> rival;
    std::array<Segment, SegmentCount> segments{};
    size_t currentSegment = 0;
};
