#include "cars/performance/physics_settings.h"

#include "cars/performance/upgrade_levels.h"
#include "engine/text/format.h"

using PhysicsSettings = CarPhysicsSettings_SO;

DESCRIBE(CarSteeringTuning) {
    using Tuning = CarSteeringTuning;
    Field("lowSpeedSteerAngle", &Tuning::lowSpeedSteerAngle);
    Field("highSpeedSteerAngle", &Tuning::highSpeedSteerAngle);
    Field("steerReductionStartsAtKmh", &Tuning::steerReductionStartsAtKmh);
    Field("steerReductionEndsAtKmh", &Tuning::steerReductionEndsAtKmh);
    Field("lowSpeedSteerSpeed", &Tuning::lowSpeedSteerSpeed);
    Field("highSpeedSteerSpeed", &Tuning::highSpeedSteerSpeed);
    Field("inputDeadZone", &Tuning::inputDeadZone);
    Field("activeSteerInputThreshold", &Tuning::activeSteerInputThreshold);
    Field("lowSpeedYawPower", &Tuning::lowSpeedYawPower);
    Field("highSpeedYawPower", &Tuning::highSpeedYawPower);
    Field("yawPowerReductionStartsAtKmh", &Tuning::yawPowerReductionStartsAtKmh);
    Field("yawPowerReductionEndsAtKmh", &Tuning::yawPowerReductionEndsAtKmh);
    Field("activeInputYawMultiplier", &Tuning::activeInputYawMultiplier);
    Field("directionChangeYawMultiplier", &Tuning::directionChangeYawMultiplier);
    Field("highSpeedClampStartsAtKmh", &Tuning::highSpeedClampStartsAtKmh);
    Field("highSpeedClampEndsAtKmh", &Tuning::highSpeedClampEndsAtKmh);
    Field("highSpeedYawClampMultiplier", &Tuning::highSpeedYawClampMultiplier);
    Field("burstStartSpeedKmh", &Tuning::burstStartSpeedKmh);
    Field("burstFullSpeedKmh", &Tuning::burstFullSpeedKmh);
    Field("burstDuration", &Tuning::burstDuration);
    Field("burstYawMultiplier", &Tuning::burstYawMultiplier);
    Field("directionChangeBurstMultiplier", &Tuning::directionChangeBurstMultiplier);
    Field("noInputYawDamping", &Tuning::noInputYawDamping);
    Field("inputYawDamping", &Tuning::inputYawDamping);
    Field("inputYawDampingReduction", &Tuning::inputYawDampingReduction);
    Field("lateralVelocityDamping", &Tuning::lateralVelocityDamping);
    Field("highSpeedStabilityMultiplier", &Tuning::highSpeedStabilityMultiplier);
    Field("stabilitySpeedFactorStartKmh", &Tuning::stabilitySpeedFactorStartKmh);
    Field("stabilitySpeedFactorEndKmh", &Tuning::stabilitySpeedFactorEndKmh);
    Field("bodySteerStartSpeedKmh", &Tuning::bodySteerStartSpeedKmh);
    Field("bodySteerFullSpeedKmh", &Tuning::bodySteerFullSpeedKmh);
    Field("disableBodySteerAtVeryLowSpeed", &Tuning::disableBodySteerAtVeryLowSpeed);
    Field("veryLowSpeedCutoffKmh", &Tuning::veryLowSpeedCutoffKmh);
    Field("requireGrounded", &Tuning::requireGrounded);
}
DESCRIBE(CarPhysicsSettings_SO) {
    Field("drivetrainEfficiency2WD", &PhysicsSettings::drivetrainEfficiency2WD);
    Field("drivetrainEfficiencyAWD", &PhysicsSettings::drivetrainEfficiencyAWD);
    Field("rollingResistanceCoefficient", &PhysicsSettings::rollingResistanceCoefficient);
    Field("idleRpmFraction", &PhysicsSettings::idleRpmFraction);
    Field("idleTorqueFraction", &PhysicsSettings::idleTorqueFraction);
    Field("redlinePowerFraction", &PhysicsSettings::redlinePowerFraction);
    Field("shiftUpRpmBelowRedline", &PhysicsSettings::shiftUpRpmBelowRedline);
    Field("shiftDownRpmFraction", &PhysicsSettings::shiftDownRpmFraction);
    Field("dctShiftTime", &PhysicsSettings::dctShiftTime);
    Field("torqueConverterShiftTime", &PhysicsSettings::torqueConverterShiftTime);
    Field("manualShiftTime", &PhysicsSettings::manualShiftTime);
    Field("sequentialShiftTime", &PhysicsSettings::sequentialShiftTime);
    Field("clutchInertia", &PhysicsSettings::clutchInertia);
    Field("pressClutchWhileShiftingGears", &PhysicsSettings::pressClutchWhileShiftingGears);
    Field("downForce", &PhysicsSettings::downForce);
    Field("centerOfMassHeightM", &PhysicsSettings::centerOfMassHeightM);
    Field("suspensionReferenceMassKg", &PhysicsSettings::suspensionReferenceMassKg);
    Field("suspensionByAxleLoad", &PhysicsSettings::suspensionByAxleLoad);
    Field("antiRollForceAtReferenceMass", &PhysicsSettings::antiRollForceAtReferenceMass);
    Field("rearBrakeMultiplier", &PhysicsSettings::rearBrakeMultiplier);
    Field("tcsSlipThreshold", &PhysicsSettings::tcsSlipThreshold);
    Field("absSlipThreshold", &PhysicsSettings::absSlipThreshold);
    Field("upgradeStepFractions", &PhysicsSettings::upgradeStepFractions);
    Field("upgradePowerExponent", &PhysicsSettings::upgradePowerExponent);
    Field("shiftTimeReductionAtMax", &PhysicsSettings::shiftTimeReductionAtMax);
    Field("frontGripGainAtMax", &PhysicsSettings::frontGripGainAtMax);
    Field("rearGripGainAtMax", &PhysicsSettings::rearGripGainAtMax);
    Field("agilityGainAtMax", &PhysicsSettings::agilityGainAtMax);
    Field("brakeGainAtMax", &PhysicsSettings::brakeGainAtMax);
    Field("topSpeedGearRpmMargin", &PhysicsSettings::topSpeedGearRpmMargin);
    Field("topSpeedGearSlipAllowance", &PhysicsSettings::topSpeedGearSlipAllowance);
    Field("topSpeedRampFraction", &PhysicsSettings::topSpeedRampFraction);
    Field("steering", &PhysicsSettings::steering);
}

float PhysicsSettings::GetUpgradeFraction(float level) const {
    constexpr size_t kSteps = static_cast<size_t>(CarUpgradeLevels::MaxLevel);
    if (!(level >= 0 && level <= CarUpgradeLevels::MaxLevel))
        throw std::out_of_range(Format("Upgrade seviyesi [0, {0}] aralığında olmalı. (level: {1})", kSteps, level));
    if (upgradeStepFractions.size() != kSteps)
        throw std::logic_error(Format("[{0}] upgradeStepFractions {1} değer içermeli.", "CarPhysicsSettings_SO", kSteps));
    const auto whole = static_cast<size_t>(level);
    const float reached = whole == 0 ? 0 : upgradeStepFractions[whole - 1];
    return whole == kSteps ? reached : Lerp(reached, upgradeStepFractions[whole], level - static_cast<float>(whole));
}

float PhysicsSettings::GetDrivetrainEfficiency(CarDrivetrain drivetrain) const {
    return drivetrain == CarDrivetrain::AWD ? drivetrainEfficiencyAWD : drivetrainEfficiency2WD;
}

float PhysicsSettings::GetShiftTime(CarTransmissionType transmission) const {
    switch (transmission) {
        case CarTransmissionType::DCT: return dctShiftTime;
        case CarTransmissionType::TorqueConverter: return torqueConverterShiftTime;
        case CarTransmissionType::Manual: return manualShiftTime;
        case CarTransmissionType::Sequential: return sequentialShiftTime;
    }
    throw std::out_of_range("transmission");
}

float PhysicsSettings::GetSuspensionMultiplier(float massKg) const {
    return suspensionReferenceMassKg > 0 ? massKg / suspensionReferenceMassKg : 1;
}
