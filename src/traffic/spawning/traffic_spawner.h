#pragma once

#include "traffic/spawning/spawn_points.h"

// Where and how fast cars come onto the road, whatever the density.
struct SpawnRules {
    // The initial wave, close around the player
    int initialSpawnCount = 4;
    float initialMinDistanceFromPlayer = 20, initialMaxDistanceFromPlayer = 45;  // m
    float initialTrafficStartSpeed = 0;                                          // m/s

    // The wave of the race's intro
    bool spawnTrafficOnRaceIntro = true;
    int introSpawnCount = 6;
    float introMinDistanceFromPlayer = 80, introMaxDistanceFromPlayer = 180;  // m

    // The steady supply
    float normalTrafficStartSpeed = 12;                                 // m/s
    float minSpeedMultiplier = 0.85f, maxSpeedMultiplier = 1.15f;       // on the lane's speed, drawn for each car
    bool enableBehindPlayerSpawn = true;                                // never in a race with rivals
    float behindSpawnMaxPlayerSpeedKmh = 100;                           // up to here, also when there is no room ahead
    float minDistanceBehindPlayer = 30, maxDistanceBehindPlayer = 140;  // m
};

// Decides when and in which lane a car comes onto the road. It does nothing until the player's car is known.
class TrafficSpawner {
public:
    TrafficSpawner(TrafficController& traffic, const SpawnRules& rules) : traffic(traffic), rules(rules), points(traffic) {}

    void SpawnInitialTraffic();
    void SpawnIntroTraffic();  // its wave, and the road ahead filled
    void TrySpawn();           // one tick of the steady supply
    int GetEffectiveMaxCarsPerLane(int lane) const;

private:
    bool CanSpawn() const;
    bool HasRoom(int lane) const;
    bool PassesReducedDensityRoll(int lane) const;
    void SpawnIntroWave();
    void FillRoadAheadAtStart(int lane);
    bool CollectCandidateLanes();
    bool TrySpawnBalancedLane();
    std::optional<int> FindTickWaypoint(int lane);

    TrafficController& traffic;
    const SpawnRules& rules;
    SpawnPoints points;
    List<int> candidateLanes;
    List<uint8_t> laneSpawnFailedThisTick;
};
