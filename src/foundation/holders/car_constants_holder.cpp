/*
 * Works out stat values and vehicle points from tables that the asset holds. A stat value starts
 * from the range of its race, stat and class, is shifted by the car's ratio, and then rises with
 * the upgrade. GetVP sums such values with weights, and the two functions behind it translate
 * between points and an average upgrade.
 */
#include "foundation/holders/car_constants_holder.h"

DESCRIBE(CarStatRange) {
    FIELD(minValue);
    FIELD(maxValue);
}
DESCRIBE(PerformancePartUnlockData) {
    FIELD(UseStarEarned);
    FIELD(UnlockAtStage);
    FIELD(UnlockAtStarEarned);
}
DESCRIBE(CarStatDefaultValues) {
    FIELD(worstClassFirstValue);
    FIELD(worstClassBestValue);
    FIELD(bestClassBestValue);
    FIELD(worstValues);
    FIELD(bestValues);
}
DESCRIBE(CarVehiclePointLookUpV2) {
    FIELD(initialValue);
    FIELD(statMultipliers);
}
DESCRIBE(CarConstantsHolder_SO) {
    FIELD(nosMultiplierBasedOnGameModeDictionary);
    FIELD(isMoreDetailedUpgradeValuesEachClass);
    FIELD(sameUpgradeValuesEachClassCount);
    FIELD(upgradeWaitingTimes);
    FIELD(extraStarCount);
    FIELD(firstStarUpgradeCount);
    FIELD(upgradeRangeDivision);
    FIELD(performancePartUnlockData);
    FIELD(carUpgradeAndStatWeights);
    FIELD(carStatDefaultValues);
    FIELD(carVehiclePointLookUpV2);
    FIELD(carStatValuesLookUp);
    FIELD(statMinMaxRanges);
    FIELD(carStatVisualMultipliers);
    FIELD(eachUpgradeVPEffectByClasses);
}
DESCRIBE(AnimationCurve_SO) { FIELD(animationCurve); }

namespace {
// Enumerators serve as list indices, so their order must match the order of the lists in the
// asset.
template <class E>
requires std::is_enum_v<E> size_t At(E value) { return static_cast<size_t>(value); }
}  // namespace

float CarConstantsHolder_SO::GetNosMultiplierBasedOnGameMode(GameMode mode) const {
    // A mode without an entry gets 1, which changes nothing in a product.
    const float* multiplier = nosMultiplierBasedOnGameModeDictionary.Find(mode);
    return multiplier ? *multiplier : 1;
}

CarStatRange CarConstantsHolder_SO::GetCarStatRange(RaceType race, CarStatType stat, CarClass carClass, float ratio) const {
    const CarStatRange range = carStatValuesLookUp[At(race)][At(stat)][At(carClass)];
    const float step = (range.maxValue - range.minValue) / static_cast<float>(upgradeRangeDivision);
    // Both ends move by the same amount, so the range keeps its width. With 10 to 30 in 20
    // divisions a step is 1, and a ratio of 0.5 gives 11 to 31.
    const float shift = ratio * CarStatRatioMaximumUpgradeDifference * step;
    return {range.minValue + shift, range.maxValue + shift};
}

CarStatRange CarConstantsHolder_SO::GetMinMaxRangeForStat(RaceType race, CarStatType stat) const {
    return statMinMaxRanges[At(race)][At(stat)];
}

float CarConstantsHolder_SO::GetStatValue(float upgrade, RaceType race, CarStatType stat, CarClass carClass, float ratio) const {
    const CarStatRange range = GetCarStatRange(race, stat, carClass, ratio);
    // Here upgrades count from 0: 0 gives the minimum and upgradeRangeDivision the maximum. The
    // division must not be 0, and an upgrade beyond it runs past the maximum.
    return range.minValue + (range.maxValue - range.minValue) * upgrade / static_cast<float>(upgradeRangeDivision);
}

float CarConstantsHolder_SO::GetVP(CarClass carClass, const std::array<float, 4>& upgrades,
                                   const std::array<float, 4>& statRatios) const {
    float points = carVehiclePointLookUpV2.initialValue;
    // The upgrades passed in count from 1, hence the 1 taken off for GetStatValue. The STREET
    // ranges are used whatever the race, so a car has one number.
    for (size_t upgrade = 0; upgrade < upgrades.size(); ++upgrade)
        for (size_t stat = 0; stat < statRatios.size(); ++stat)
            points +=
                carUpgradeAndStatWeights[upgrade][stat] * carVehiclePointLookUpV2.statMultipliers[stat] *
                GetStatValue(upgrades[upgrade] - 1, RaceType::STREET, static_cast<CarStatType>(stat), carClass, statRatios[stat]);
    return points;
}

float CarConstantsHolder_SO::GetVPFromAvgUpgrade(CarClass carClass, float averageUpgrade) const {
    // The empty braces make the four ratios 0, which stands for the worst car of the class.
    return GetVP(carClass, {averageUpgrade, averageUpgrade, averageUpgrade, averageUpgrade}, {});
}

float CarConstantsHolder_SO::GetAvgUpgradeFromVP(float points, CarClass carClass) const {
    // With 100 points at level 1 and an effect of 5, 140 points are 8 upgrades more; spread over
    // the four kinds that is 2 each, so the average is 3.
    return (points - GetVPFromAvgUpgrade(carClass, 1)) / eachUpgradeVPEffectByClasses[At(carClass)] * 0.25f + 1;
}
