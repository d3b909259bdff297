/*
 * Registers the tunable values of the car settings and their steering tuning by name, and derives
 * from them the numbers that depend on a car: upgrade effect, drivetrain efficiency, shift time
 * and suspension scale. The getters store no result, so a changed value counts from the next call.
 * An upgrade level or transmission they can't place throws instead of falling back to a default.
 */
#include "cars/performance/physics_settings.h"

#include "cars/performance/upgrade_levels.h"
#include "engine/text/format.h"

using PhysicsSettings = CarPhysicsSettings_SO;

DESCRIBE(CarSteeringTuning) {
    FIELD(lowSpeedSteerAngle);
    FIELD(highSpeedSteerAngle);
    FIELD(steerReductionStartsAtKmh);
    FIELD(steerReductionEndsAtKmh);
    FIELD(lowSpeedSteerSpeed);
    FIELD(highSpeedSteerSpeed);
    FIELD(inputDeadZone);
    FIELD(activeSteerInputThreshold);
    FIELD(lowSpeedYawPower);
    FIELD(highSpeedYawPower);
    FIELD(yawPowerReductionStartsAtKmh);
    FIELD(yawPowerReductionEndsAtKmh);
    FIELD(activeInputYawMultiplier);
    FIELD(directionChangeYawMultiplier);
    FIELD(highSpeedClampStartsAtKmh);
    FIELD(highSpeedClampEndsAtKmh);
    FIELD(highSpeedYawClampMultiplier);
    FIELD(burstStartSpeedKmh);
    FIELD(burstFullSpeedKmh);
    FIELD(burstDuration);
    FIELD(burstYawMultiplier);
    FIELD(directionChangeBurstMultiplier);
    FIELD(noInputYawDamping);
    FIELD(inputYawDamping);
    FIELD(inputYawDampingReduction);
    FIELD(lateralVelocityDamping);
    FIELD(highSpeedStabilityMultiplier);
    FIELD(stabilitySpeedFactorStartKmh);
    FIELD(stabilitySpeedFactorEndKmh);
    FIELD(bodySteerStartSpeedKmh);
    FIELD(bodySteerFullSpeedKmh);
    FIELD(disableBodySteerAtVeryLowSpeed);
    FIELD(veryLowSpeedCutoffKmh);
    FIELD(requireGrounded);
}
DESCRIBE(CarPhysicsSettings_SO) {
    FIELD(drivetrainEfficiency2WD);
    FIELD(drivetrainEfficiencyAWD);
    FIELD(rollingResistanceCoefficient);
    FIELD(idleRpmFraction);
    FIELD(idleTorqueFraction);
    FIELD(redlinePowerFraction);
    FIELD(shiftUpRpmBelowRedline);
    FIELD(shiftDownRpmFraction);
    FIELD(dctShiftTime);
    FIELD(torqueConverterShiftTime);
    FIELD(manualShiftTime);
    FIELD(sequentialShiftTime);
    FIELD(clutchInertia);
    FIELD(pressClutchWhileShiftingGears);
    FIELD(downForce);
    FIELD(centerOfMassHeightM);
    FIELD(suspensionReferenceMassKg);
    FIELD(suspensionByAxleLoad);
    FIELD(antiRollForceAtReferenceMass);
    FIELD(rearBrakeMultiplier);
    FIELD(tcsSlipThreshold);
    FIELD(absSlipThreshold);
    FIELD(upgradeStepFractions);
    FIELD(upgradePowerExponent);
    FIELD(shiftTimeReductionAtMax);
    FIELD(frontGripGainAtMax);
    FIELD(rearGripGainAtMax);
    FIELD(agilityGainAtMax);
    FIELD(brakeGainAtMax);
    FIELD(topSpeedGearRpmMargin);
    FIELD(topSpeedGearSlipAllowance);
    FIELD(topSpeedRampFraction);
    FIELD(steering);
}

// Levels between two steps are interpolated, and level 0 means no effect without needing an entry
// in the list. With the default steps, 2.5 gives whole = 2, reached = 0.4 and half the way on to
// 0.6, thus 0.5; a level of 0.5 gives 0.1.
float PhysicsSettings::GetUpgradeFraction(float level) const {
    constexpr size_t kSteps = static_cast<size_t>(CarUpgradeLevels::MaxLevel);
    // Written as a negated range so that NaN, which fails both comparisons, is refused too, before
    // the cast below.
    if (!(level >= 0 && level <= CarUpgradeLevels::MaxLevel))
        throw std::out_of_range(Format("Upgrade seviyesi [0, {0}] aralığında olmalı. (level: {1})", kSteps, level));
    // The list is a plain public field of no fixed length, so its size is checked before it is
    // indexed.
    if (upgradeStepFractions.size() != kSteps)
        throw std::logic_error(Format("[{0}] upgradeStepFractions {1} değer içermeli.", "CarPhysicsSettings_SO", kSteps));
    const auto whole = static_cast<size_t>(level);
    const float reached = whole == 0 ? 0 : upgradeStepFractions[whole - 1];
    // Level 5 has no next entry: index 5 would be past the end, so the last step is returned as it
    // is.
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

// Proportional to mass: 1860 kg against the default 1550 gives 1.2, with which GetAntiRollForce
// turns 6600 into 7920. A reference of zero or less gives 1, which also avoids dividing by zero.
float PhysicsSettings::GetSuspensionMultiplier(float massKg) const {
    return suspensionReferenceMassKg > 0 ? massKg / suspensionReferenceMassKg : 1;
}
