// The tuning of traffic that all races share.
#pragma once

#include "career/constants/traffic_density.h"
#include "engine/assets/asset.h"
#include "foundation/lanes/lane_kinds.h"

// Metres, for each slot of a road.
struct TrafficSlotDistances {
    float left = 0, middle = 0, right = 0, rightMost = 0;

    TrafficSlotDistances() = default;
    TrafficSlotDistances(float all) : left(all), middle(all), right(all), rightMost(all) {}
    float Get(TrafficLaneSlot slot) const;
    void Set(TrafficLaneSlot slot, float value);
    bool operator==(const TrafficSlotDistances&) const = default;
};

// What one density means.
struct TrafficDensityPreset {
    static constexpr float CarPitchPadding = 3.7f;  // m that a car itself takes of its lane
    static constexpr float KeptBehindPlayer = 180;  // m of road that count towards a lane's cap
    static constexpr int MaxCarsPerLaneCeiling = 30;
    static constexpr float WindowHalfMeters = 4;  // by which a new car may at least miss the gap that was drawn for it

    TrafficDensity density = TrafficDensity::Low;
    TrafficSlotDistances spacingMin, spacingMax;  // between two cars of a lane
    float spawnInterval = 0;                      // s, while the player is slow
    int maxSpawnPerTick = 0;
    float minDistanceFromPlayer = 0, maxDistanceFromPlayer = 0;  // m, where cars appear ahead

    float MinSpacing(TrafficLaneSlot slot) const;
    float MaxSpacing(TrafficLaneSlot slot) const;
    float MeanSpacing(TrafficLaneSlot slot) const;
    float DrawSpacing(TrafficLaneSlot slot, float chance) const;  // chance: 0 to 1
    int LaneCap(TrafficLaneSlot slot) const;                      // cars in a lane of the player's direction
    bool operator==(const TrafficDensityPreset&) const = default;
};

class TrafficSettings_SO : public DataAsset {
public:
    float leftKmh = 120, middleKmh = 100, rightKmh = 80, rightMostKmh = 60;  // cruising speeds
    TrafficDensity defaultDensity = TrafficDensity::High;
    List<TrafficDensityPreset> densityPresets = {
        {TrafficDensity::Low, 120, 274, 1.5f, 1, 200, 220}, {TrafficDensity::LowMedium, 65, 153, 1.25f, 1, 190, 270},
        {TrafficDensity::Medium, 58, 136, 1, 1, 180, 320},  {TrafficDensity::MediumHigh, 31, 73, 0.75f, 2, 170, 370},
        {TrafficDensity::High, 22, 53, 0.5f, 2, 160, 420},
    };
    float oncomingDensityMultiplier = 0.1f;   // share of a lane's cap for lanes against the player
    float laneWallAvoidance = 1;              // 0 to 1: how much it counts that new cars leave the player a way through
    float raceStartFillMinAheadMeters = 100;  // from here on the road is filled when the intro begins
    bool adaptiveSpeedEnabled = false;        // traffic goes faster while the player is very fast
    float adaptiveSpeedThresholdKmh = 150;
    float adaptiveSpeedBonusKmh = 50;
    float reducedLaneSpawnChance = 1;  // 0 to 1

    float GetSpeedKmh(TrafficLaneSlot slot) const;
    bool TryGetDensityPreset(TrafficDensity density, TrafficDensityPreset& preset) const;  // the first such row; else zeros
};
