/*
 * Works out the numbers for the upgrade sliders by asking the holder for its scores now and again
 * with one line a stage higher. The levels are copied for that, so a preview never changes the
 * car. Fitted parts are included on both sides of each comparison.
 */
#include "cars/upgrades/upgrade_value_helper.h"

#include "cars/performance/car_stat_table.h"

using ValueHelper = CarUpgradeValueHelper;

// Leaves a tenth of room at either end: scores from 50 to 200 give a slider from 45 to 220.
CarStatRange ValueHelper::GetSliderMinMaxValues(RaceType, CarStatType stat) {
    const CarStatTable_SO::Range scores = CarStatTable_SO::Instance()->GetScoreRange(stat);
    return {scores.min * 0.9f, scores.max * 1.1f};
}

// The maximum is never below the current score, and next is held at the maximum. A current score
// of 40, a maximum of 42 and an effect of 3 give 40, 42 and 42.
ValueHelper::SliderValues ValueHelper::GetSliderValues(const Holder& holder, CarStatType stat, CarUpgradeType upgrade) {
    const float current = GetFinalStatValueForUI(holder, stat);
    const float maximum = std::max(current, holder.GetStatRangeWithPerformanceParts(RaceType::STREET, stat).maxValue);
    return {current, std::min(maximum, current + GetEffectValueOnStat(holder, stat, upgrade)), maximum};
}

float ValueHelper::GetFinalStatValueForUI(const Holder& holder, CarStatType stat) {
    return holder.GetFinalStatValueByType(RaceType::STREET, stat);
}

// The last step can be a part of a stage: with MaxLevel at 30, a line at 29.5 gains 0.5, and one
// at 30 gains nothing, so its effect is 0.
CarUpgradeLevels ValueHelper::GetLevelsAfterOneUpgrade(CarUpgradeType upgrade, CarUpgradeLevels levels) {
    levels[upgrade] = std::min(levels[upgrade] + 1, CarUpgradeLevels::MaxLevel);
    return levels;
}

float ValueHelper::GetEffectValueOnStat(const Holder& holder, CarStatType stat, CarUpgradeType upgrade) {
    const CarUpgradeLevels now = holder.FinalUpgradeLevels();
    return holder.GetStatValueAtLevels(GetLevelsAfterOneUpgrade(upgrade, now), stat) - holder.GetStatValueAtLevels(now, stat);
}

float ValueHelper::GetEffectValueOnVP(const Holder& holder, CarUpgradeType upgrade) {
    return holder.GetVehiclePointAtLevels(GetLevelsAfterOneUpgrade(upgrade, holder.FinalUpgradeLevels())) -
           holder.GetVehiclePoint();
}
