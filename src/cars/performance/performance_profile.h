#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/cars.h"

enum class CarDrivetrain { FWD, RWD, AWD };
enum class CarTransmissionType { DCT, TorqueConverter, Manual, Sequential };
enum class CarSpeedLimit { Unknown, Limited, Unlimited };

// clang-format off
enum class CarSpecEstimate {  // flags
    None = 0, Power = 1, PowerRpm = 2, Torque = 4, TorqueRpm = 8, Redline = 16, GearRatios = 32, FinalDrive = 64, Mass = 128,
    DragCoefficient = 256, FrontalArea = 512, Tyre = 1024, TopSpeed = 2048, ZeroTo100 = 4096, Grip = 8192, Brake = 16384,
    WeightDistribution = 32768
};
// clang-format on

// The data sheet of a model, as its maker would print it. The simulated car is made of it (physics_resolver.h).
class CarPerformanceProfile_SO : public DataAsset {
public:
    static constexpr float kKilowattsPerPs = 0.7354987f;

    std::string realCarName;  // in messages
    std::string gameCarName;
    CarClass carClass = CarClass::D;
    std::string suggestedSoundProfile;

    float powerPS = 0, powerRpm = 0;
    float torqueNm = 0, torqueRpmStart = 0, torqueRpmEnd = 0;  // the peak, and its plateau
    float redlineRpm = 0;
    CarTransmissionType transmissionType = CarTransmissionType::DCT;
    List<float> gearRatios;  // from the first, decreasing
    float finalDrive = 0;
    CarDrivetrain drivetrain = CarDrivetrain::FWD;

    float massKg = 0;
    float dragCoefficient = 0, frontalAreaM2 = 0;
    std::string frontTyre, rearTyre;  // "225/45 R18"
    float frontWeightShare = 0;       // between 0 and 1

    float topSpeedStockKmh = 0, topSpeedMaxKmh = 0;  // without upgrades, and with all
    CarSpeedLimit speedLimit = CarSpeedLimit::Unknown;
    float zeroTo100Seconds = 0;
    float zeroTo200Seconds = 0;  // 0: it is not that fast
    float stockGripMultiplier = 0;
    float stockBrakeDecelG = 0;
    float airResistanceScale = 1;
    float topSpeedPowerGain = 0;  // share that all top speed upgrades add; 0: what the higher top speed needs

    CarSpecEstimate estimates = CarSpecEstimate::None;  // which values are guessed
    std::string notes;
    List<std::string> sources;

    float PowerKw() const { return powerPS * kKilowattsPerPs; }
    bool HasZeroTo200() const { return zeroTo200Seconds > 0; }
    float HundredTo200Seconds() const { return zeroTo200Seconds - zeroTo100Seconds; }
};
