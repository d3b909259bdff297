// What holds for all cars: how long upgrades take, how good each class can be, and what that counts in vehicle points.
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/curve.h"
#include "engine/math/numbers.h"
#include "foundation/types/cars.h"
#include "foundation/types/races.h"

// From the worst to the best value of a stat.
struct CarStatRange {
    float minValue = 0, maxValue = 0;
    float Evaluate(float ratio) const { return Lerp(minValue, maxValue, ratio); }
};

struct PerformancePartUnlockData {
    bool UseStarEarned = false;  // the slot opens with a star, otherwise with an upgrade stage
    int UnlockAtStage = 0, UnlockAtStarEarned = 0;
};

struct CarStatDefaultValues {
    float worstClassFirstValue = 0, worstClassBestValue = 0, bestClassBestValue = 0;
    List<float> worstValues, bestValues;
};

struct CarVehiclePointLookUpV2 {
    float initialValue = 0;
    List<float> statMultipliers;  // by CarStatType
};

class CarConstantsHolder_SO : public DataAsset {
public:
    static constexpr float FakeSpeedMultiplier = 1;
    static constexpr float CarStatRatioMaximumUpgradeDifference =
        2;  // upgrade steps between the worst and the best car of a class
    static constexpr int CarUpgradeTypeCount = 4, CarStatTypeCount = 4;
    template <class T>
    using Table = List<List<T>>;

    OrderedMap<GameMode, float> nosMultiplierBasedOnGameModeDictionary;
    List<bool> isMoreDetailedUpgradeValuesEachClass = List<bool>(4);  // by CarClass
    int sameUpgradeValuesEachClassCount = 0;
    Table<float> upgradeWaitingTimes = Table<float>(5, List<float>(15));      // seconds, by CarClass and level
    int firstStarUpgradeCount = 0;                                            // upgrades before the first star
    int extraStarCount = 0;                                                   // more of them behind it
    int upgradeRangeDivision = 0;                                             // steps from the worst to the best value of a stat
    List<PerformancePartUnlockData> performancePartUnlockData;                // by slot
    Table<float> carUpgradeAndStatWeights = Table<float>(6, List<float>(4));  // by CarUpgradeType and CarStatType
    Table<CarStatDefaultValues> carStatDefaultValues = Table<CarStatDefaultValues>(3, List<CarStatDefaultValues>(4));
    CarVehiclePointLookUpV2 carVehiclePointLookUpV2;
    List<Table<CarStatRange>> carStatValuesLookUp;  // by RaceType, CarStatType and CarClass
    Table<CarStatRange> statMinMaxRanges;           // by RaceType and CarStatType
    List<float> carStatVisualMultipliers;           // by CarStatType
    List<float> eachUpgradeVPEffectByClasses;       // vehicle points that an average upgrade adds

    int TotalUserUpgradeCount() const { return extraStarCount + firstStarUpgradeCount; }
    float GetNosMultiplierBasedOnGameMode(GameMode mode) const;

    // A car stands by its ratio, 0 to 1, somewhat above the worst one of its class.
    CarStatRange GetCarStatRange(RaceType race, CarStatType stat, CarClass carClass, float ratio) const;
    CarStatRange GetMinMaxRangeForStat(RaceType race, CarStatType stat) const;  // over all classes
    float GetStatValue(float upgrade, RaceType race, CarStatType stat, CarClass carClass, float ratio) const;

    // Vehicle points tell in one number how good a car is.
    float GetVP(CarClass carClass, const std::array<float, 4>& upgrades, const std::array<float, 4>& statRatios) const;
    float GetVPFromAvgUpgrade(CarClass carClass, float averageUpgrade) const;
    float GetAvgUpgradeFromVP(float points, CarClass carClass) const;
};

// A curve that several things share.
class AnimationCurve_SO : public DataAsset {
public:
    Curve animationCurve;
    float Evaluate(float time) const { return animationCurve.At(time); }
};
