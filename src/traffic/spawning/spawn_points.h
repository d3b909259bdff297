#pragma once

#include <cfloat>

#include "engine/objects/scene_object.h"
#include "traffic/spawning/traffic_wall_check.h"

class TrafficController;

// Finds the waypoint of a lane at which a new car fits in.
class SpawnPoints {
public:
    explicit SpawnPoints(TrafficController& traffic) : traffic(traffic) {}

    // Part of the road, by its straight distance from the player.
    struct Window {
        float nearest = 0, farthest = 0;  // m
        bool ahead = true;
    };

    // For the waves: any point that keeps the least spacing and has no car beside it; if forced, any that is not taken.
    std::optional<int> FindWavePoint(int lane, Window window, bool forced = false);
    // For the ticks: outside the span of the lane's cars, at the gap drawn for the lane, and so that no wall comes of it.
    std::optional<int> TryPickSpawnWaypoint(int lane, Window window);

    bool IsSpawnPointFree(int lane, int waypoint);  // of rivals, and of cars in the lanes beside it
    float GetNearestSameLaneGap(int lane, Vector3 point);

private:
    struct Rated {
        int waypoint = 0;
        float miss = 0;  // the lowest is tried first
    };
    // How far from the player a lane's cars are on one side of him.
    struct Span {
        int count = 0;
        float nearest = FLT_MAX, farthest = 0;  // m along his direction
    };

    void CollectInWindow(int lane, Window window);
    void DropWithinSpan(int lane, Window window);
    Span GetLaneExtentAlongPlayer(int lane, bool ahead) const;
    void CollectArrivals(int pickingLane);
    std::optional<int> PickBySpacing(int lane);
    std::optional<int> FirstFree(int lane, List<Rated>& rated);
    float PendingSpacing(int lane);
    bool IsBlockedByAdjacentLane(int lane, int waypoint);
    bool HasAnyCloseCarAtPoint(Vector3 point, float required);
    float GetCarApproxRadius(const SceneObject& vehicle);
    float AlongPlayer(Vector3 point) const;
    float LaneSpeed(int lane) const;  // m/s

    TrafficController& traffic;
    List<float> pendingSpacing;  // m, the gap that each lane's next car should keep; not a number: not drawn yet
    std::vector<std::pair<uint64_t, float>> carRadii;  // m, by the car's id

    // Kept so that a tick allocates nothing.
    List<int> candidates;
    List<Rated> scored, fallback;
    TrafficWallCheck::Arrivals arrivalsBySlot;
};
