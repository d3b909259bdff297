#include "cars/performance/performance_profile.h"

DESCRIBE_ENUM(CarDrivetrain, FWD, RWD, AWD);
DESCRIBE_ENUM(CarTransmissionType, DCT, TorqueConverter, Manual, Sequential);
DESCRIBE_ENUM(CarSpeedLimit, Unknown, Limited, Unlimited);
DESCRIBE_ENUM(CarSpecEstimate, None, Power, PowerRpm, Torque, TorqueRpm, Redline, GearRatios, FinalDrive, Mass, DragCoefficient,
              FrontalArea, Tyre, TopSpeed, ZeroTo100, Grip, Brake, WeightDistribution);

DESCRIBE(CarPerformanceProfile_SO) {
    using Sheet = CarPerformanceProfile_SO;
    Field("realCarName", &Sheet::realCarName);
    Field("gameCarName", &Sheet::gameCarName);
    Field("carClass", &Sheet::carClass);
    Field("suggestedSoundProfile", &Sheet::suggestedSoundProfile);
    Field("powerPS", &Sheet::powerPS);
    Field("powerRpm", &Sheet::powerRpm);
    Field("torqueNm", &Sheet::torqueNm);
    Field("torqueRpmStart", &Sheet::torqueRpmStart);
    Field("torqueRpmEnd", &Sheet::torqueRpmEnd);
    Field("redlineRpm", &Sheet::redlineRpm);
    Field("transmissionType", &Sheet::transmissionType);
    Field("gearRatios", &Sheet::gearRatios);
    Field("finalDrive", &Sheet::finalDrive);
    Field("drivetrain", &Sheet::drivetrain);
    Field("massKg", &Sheet::massKg);
    Field("dragCoefficient", &Sheet::dragCoefficient);
    Field("frontalAreaM2", &Sheet::frontalAreaM2);
    Field("frontTyre", &Sheet::frontTyre);
    Field("rearTyre", &Sheet::rearTyre);
    Field("frontWeightShare", &Sheet::frontWeightShare);
    Field("topSpeedStockKmh", &Sheet::topSpeedStockKmh);
    Field("topSpeedMaxKmh", &Sheet::topSpeedMaxKmh);
    Field("speedLimit", &Sheet::speedLimit);
    Field("zeroTo100Seconds", &Sheet::zeroTo100Seconds);
    Field("zeroTo200Seconds", &Sheet::zeroTo200Seconds);
    Field("stockGripMultiplier", &Sheet::stockGripMultiplier);
    Field("stockBrakeDecelG", &Sheet::stockBrakeDecelG);
    Field("airResistanceScale", &Sheet::airResistanceScale);
    Field("topSpeedPowerGain", &Sheet::topSpeedPowerGain);
    Field("estimates", &Sheet::estimates);
    Field("notes", &Sheet::notes);
    Field("sources", &Sheet::sources);
}
