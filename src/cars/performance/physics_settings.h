#pragma once

#include "cars/performance/performance_profile.h"
#include "cars/performance/steering_tuning.h"

// What is the same for all cars when profiles become simulated cars, and how much upgrades do.
class CarPhysicsSettings_SO : public DataAsset {
public:
    float drivetrainEfficiency2WD = 0.925f, drivetrainEfficiencyAWD = 0.87f;
    float rollingResistanceCoefficient = 0.012f;

    // The ends of the torque curve
    float idleRpmFraction = 0.13f;      // of the redline
    float idleTorqueFraction = 0.5f;    // of the peak torque
    float redlinePowerFraction = 0.9f;  // of the peak power

    float shiftUpRpmBelowRedline = 100;
    float shiftDownRpmFraction = 0.43f;  // of the redline
    float dctShiftTime = 0.08f, torqueConverterShiftTime = 0.2f, manualShiftTime = 0.28f, sequentialShiftTime = 0.1f;  // s
    float clutchInertia = 0.5f;
    bool pressClutchWhileShiftingGears = true;

    float downForce = 10;
    float centerOfMassHeightM = 0.28f;
    float suspensionReferenceMassKg = 1550;  // that the template's springs are made for; 0: they suit every mass
    bool suspensionByAxleLoad = true;
    float antiRollForceAtReferenceMass = 6600;
    float rearBrakeMultiplier = 0.65f;
    float tcsSlipThreshold = 0.35f, absSlipThreshold = 0.35f;

    // Upgrades
    List<float> upgradeStepFractions{0.2f, 0.4f, 0.6f, 0.8f, 1};  // of the full effect, at the levels 1 to 5
    float upgradePowerExponent = 3;                               // power grows by this power of the top speed
    float shiftTimeReductionAtMax = 0.3f;
    float frontGripGainAtMax = 0.25f, rearGripGainAtMax = 0.3f, agilityGainAtMax = 0.25f;
    float brakeGainAtMax = 0.4f;

    // The gearing for a higher top speed
    float topSpeedGearRpmMargin = 150;  // below the limiter
    float topSpeedGearSlipAllowance = 0.045f;
    float topSpeedRampFraction = 0.1f;  // of the engine's speed at top speed, over which its added torque fades in

    Ref<CarSteeringTuning> steering = New<CarSteeringTuning>();

    float GetUpgradeFraction(float level) const;  // throws outside 0 to 5
    float GetDrivetrainEfficiency(CarDrivetrain drivetrain) const;
    float GetShiftTime(CarTransmissionType transmission) const;
    float GetSuspensionMultiplier(float massKg) const;
    float GetAxleSuspensionMultiplier(float axleShare) const { return suspensionByAxleLoad ? 2 * axleShare : 1; }
    float GetAntiRollForce(float massKg) const { return antiRollForceAtReferenceMass * GetSuspensionMultiplier(massKg); }
};
