#pragma once

#include "career/constants/difficulty_scale.h"

class CarDatabase_SO;
class RaceCategoryListHolder_SO;
class RaceConstants_SO;
class Race_SO_Base;

// How hard a race is for a car.
class CalculateDifficulty {
public:
    // LOCKED without a car or a race. With overrideTargetVp the target is so many vehicle points above the car.
    static DifficultyEnumWithStrengthDifference Calculate(const Ref<CarDatabase_SO>& playerCar, const Ref<Race_SO_Base>& race,
                                                          const Ref<RaceCategoryListHolder_SO>& series,
                                                          const Ref<RaceConstants_SO>& raceConstants,
                                                          float overridenTargetDifficultyDiff = 0, bool overrideTargetVp = false);
    static DifficultyEnumWithStrengthDifference Calculate(const Ref<CarDatabase_SO>& playerCar, const Ref<Race_SO_Base>& race);

    static Difficulty GetDifficultyValueBasedOnDifference(GameMode gameMode, CarClass carClass, float strengthDifference);
    static DifficultyEnumWithStrengthDifference InternalCalculate(GameMode gameMode, CarClass carClass, float playerLevel,
                                                                  float targetLevel);
    static DifficultyEnumWithStrengthDifference InternalCalculateBasedOnVP(GameMode gameMode, CarClass carClass, float playerVP,
                                                                           float targetVP, float vpPerAverageLevel);
};
