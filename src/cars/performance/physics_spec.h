#pragma once

#include "cars/performance/performance_profile.h"
#include "cars/performance/upgrade_levels.h"

class CarSteeringTuning;

enum class CarPhysicsMode { Legacy0928, Current };

// All that the simulation needs to drive like a profile at some upgrade levels. The vehicle bridge writes it into a car.
struct CarPhysicsSpec {
    CarPhysicsMode Mode = CarPhysicsMode::Legacy0928;
    std::string CarName;
    float MassKg = 0;
    CarDrivetrain Drivetrain = CarDrivetrain::FWD;
    List<float> GearRatios;
    bool AutoFinalDrive = false;  // the simulation finds its own
    float FinalDrive = 0;

    CarUpgradeLevels Levels;                                   // for information
    float TargetTopSpeedKmh = 0;                               // for information: what the final drive is chosen for
    float MaximumSpeedKmh = 0;                                 // the engine's setting
    float SpeedLimitKmh = 0;                                   // in every gear; 0: none
    float TopSpeedPowerGain = 0, TopSpeedUpgradeFraction = 0;  // for information

    float AgilityMultiplier = 1;
    Ref<CarSteeringTuning> Steering;  // none: the template's stays

    float IdleRpm = 0, RedlineRpm = 0, ShiftUpRpm = 0, ShiftDownRpm = 0;
    float ShiftingTime = 0;  // s
    float ClutchInertia = 0;
    bool PressClutchWhileShifting = false;
    float DownForce = 0;
    float RearBrakeMultiplier = 0;
    float TcsSlipThreshold = 0, AbsSlipThreshold = 0;

    List<float> TorqueCurveRpm, TorqueCurveNm;     // ascending speeds; torques after the drivetrain's losses
    float DrivetrainEfficiency = 0;                // for information
    float AirResistance = 0, WheelResistance = 0;  // in the simulation's own units

    float FrontGripMultiplier = 0, RearGripMultiplier = 0;
    float BrakeDecelG = 0;
    bool KeepPrefabWheelRadius = false;
    float FrontWheelRadius = 0, RearWheelRadius = 0;  // m

    float CenterOfMassFrontShare = 0, CenterOfMassHeightM = 0;  // both 0: the template's stays
    bool CenterOfMassMovesInertia = false;
    float SuspensionSpringMultiplier = 1, SuspensionDamperMultiplier = 1;
    float FrontSuspensionMultiplier = 1, RearSuspensionMultiplier = 1;  // besides, of springs and dampers
    float AntiRollForce = 0;                                            // 0: the template's stays

    int PeakTorqueIndex() const {
        return static_cast<int>(std::max_element(TorqueCurveNm.begin(), TorqueCurveNm.end()) - TorqueCurveNm.begin());
    }
    float PeakTorqueNm() const { return TorqueCurveNm[static_cast<size_t>(PeakTorqueIndex())]; }
    float PeakTorqueRpm() const { return TorqueCurveRpm[static_cast<size_t>(PeakTorqueIndex())]; }
};
