#pragma once

#include "cars/performance/physics_spec.h"

class CarPhysicsSettings_SO;

// From a data sheet and upgrade levels to the numbers of the simulation. It keeps nothing, and throws on what is wrong.
class CarPhysicsResolver {
public:
    static constexpr float AirDensity = 1.225f, Gravity = 9.81f, RpmToRadPerSecond = 0.10471976f;
    static constexpr float TorvexAirResistanceScale = 0.025f, TorvexWheelResistanceScale = 20;
    static constexpr float RevLimiterOffsetRpm = 100;

    struct TorqueCurve {
        List<float> rpm, nm;
    };

    // The legacy mode knows no upgrades, and needs no settings.
    static CarPhysicsSpec Resolve(const Ref<CarPerformanceProfile_SO>& profile, CarPhysicsMode mode,
                                  const Ref<CarPhysicsSettings_SO>& settings, CarUpgradeLevels levels = {});
    static void ThrowIfInvalid(const Ref<CarPerformanceProfile_SO>& profile);

    static TorqueCurve BuildTorqueCurve(const CarPerformanceProfile_SO& profile, float idleRpmFraction, float idleTorqueFraction,
                                        float redlinePowerFraction, float efficiency);
    // Acceleration adds torque up to the end of the plateau, top speed from about topSpeedRpm on; where both do, the larger holds.
    static void ApplyUpgradeMultipliers(const CarPerformanceProfile_SO& profile, float acceleration, float topSpeed,
                                        float topSpeedRpm, float rampFraction, TorqueCurve& curve);
    static float GetTopSpeedRegionRpm(const CarPerformanceProfile_SO& profile, const CarPhysicsSettings_SO& settings);
    static float GetFinalDrive(const CarPerformanceProfile_SO& profile, const CarPhysicsSettings_SO& settings, float targetKmh,
                               float topSpeedFraction, float wheelRadius);  // never shorter than the stock one
    static float GetAirResistance(const CarPerformanceProfile_SO& profile);
    static float GetLegacyShiftTime(CarTransmissionType transmission);
    static float Interpolate(const List<float>& xs, const List<float>& ys, float x);
};
