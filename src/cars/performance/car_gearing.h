// From engine speeds to road speeds. What cannot be told of a profile is no value.
#pragma once

#include "engine/standard.h"

class CarPerformanceProfile_SO;

class CarTyreSize {
public:
    static std::optional<float> TryGetRadiusMeters(const std::string& tyre);  // of a metric size such as "225/45 R18"
};

class CarGearing {
public:
    static constexpr float RpmToKmhPerMeterRadius = 0.37699112f;

    static float SpeedAtRpmKmh(float engineRpm, float gearRatio, float finalDrive, float wheelRadius);
    static float FinalDriveForSpeedKmh(float engineRpm, float gearRatio, float speedKmh, float wheelRadius);

    static std::optional<float> TryGetDrivenTyreRadius(const CarPerformanceProfile_SO& profile);
    static std::optional<float> TryGetTopGearRedlineSpeedKmh(const CarPerformanceProfile_SO& profile);
    // The engine's speed in the lowest gear that holds the road speed.
    static std::optional<float> TryGetTopSpeedRpm(const CarPerformanceProfile_SO& profile, float finalDrive, float speedKmh,
                                                  float shiftUpRpm, float slipAllowance);
};
