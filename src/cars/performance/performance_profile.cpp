/*
 * Lists the names of the enums and the fields of the data sheet for the engine's descriptions.
 * Values that the class computes, such as the power in kilowatts, are not fields and do not
 * appear.
 */
#include "cars/performance/performance_profile.h"

DESCRIBE_ENUM(CarDrivetrain, FWD, RWD, AWD);
// GetLegacyShiftTime uses the value of this enum as an array index, so a type that is added or
// moved needs its time in the same place there.
DESCRIBE_ENUM(CarTransmissionType, DCT, TorqueConverter, Manual, Sequential);
DESCRIBE_ENUM(CarSpeedLimit, Unknown, Limited, Unlimited);
// The values are single bits, so one field can mark several figures as estimates.
DESCRIBE_ENUM(CarSpecEstimate, None, Power, PowerRpm, Torque, TorqueRpm, Redline, GearRatios, FinalDrive, Mass, DragCoefficient,
              FrontalArea, Tyre, TopSpeed, ZeroTo100, Grip, Brake, WeightDistribution);

DESCRIBE(CarPerformanceProfile_SO) {
    FIELD(realCarName);
    FIELD(gameCarName);
    FIELD(carClass);
    FIELD(suggestedSoundProfile);
    FIELD(powerPS);
    FIELD(powerRpm);
    FIELD(torqueNm);
    FIELD(torqueRpmStart);
    FIELD(torqueRpmEnd);
    FIELD(redlineRpm);
    FIELD(transmissionType);
    FIELD(gearRatios);
    FIELD(finalDrive);
    FIELD(drivetrain);
    FIELD(massKg);
    FIELD(dragCoefficient);
    FIELD(frontalAreaM2);
    FIELD(frontTyre);
    FIELD(rearTyre);
    FIELD(frontWeightShare);
    FIELD(topSpeedStockKmh);
    FIELD(topSpeedMaxKmh);
    FIELD(speedLimit);
    FIELD(zeroTo100Seconds);
    FIELD(zeroTo200Seconds);
    FIELD(stockGripMultiplier);
    FIELD(stockBrakeDecelG);
    FIELD(airResistanceScale);
    FIELD(topSpeedPowerGain);
    FIELD(estimates);
    FIELD(notes);
    FIELD(sources);
}
