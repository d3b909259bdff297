#pragma once

#include "cars/upgrades/upgrade_lines.h"

// What the upgrade screens show.
class CarUpgradeValueHelper {
public:
    using Holder = CarUpgradeVariablesHolder;
    struct SliderValues {
        float current = 0, next = 0, maximum = 0;  // next: after one more upgrade
    };

    static CarStatRange GetSliderMinMaxValues(RaceType race, CarStatType stat);  // wide enough for all cars
    static SliderValues GetSliderValues(const Holder& holder, CarStatType stat, CarUpgradeType upgrade);
    static float GetFinalStatValueForUI(const Holder& holder, CarStatType stat);

    // What one more upgrade of a type brings.
    static CarUpgradeLevels GetLevelsAfterOneUpgrade(CarUpgradeType upgrade, CarUpgradeLevels levels);
    static float GetEffectValueOnStat(const Holder& holder, CarStatType stat, CarUpgradeType upgrade);
    static float GetEffectValueOnVP(const Holder& holder, CarUpgradeType upgrade);
};
