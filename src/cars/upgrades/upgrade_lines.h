// What the player has bought for a car. A line's level counts bought upgrades from 0; its stage is one more; its final level
// is the stage with what stars and parts add.
#pragma once

#include "cars/performance/upgrade_levels.h"
#include "foundation/holders/car_constants_holder.h"
#include "foundation/save/saveable.h"

class CarDatabase_SO;
class CarPerformanceProfile_SO;
class PerformancePartsHolder;
class UnbiasedTimerObject;

enum class CarUpgradeState { Available, InProgress, StarUpRequired, MaxOut };

inline constexpr std::array kCarUpgradeTypes{CarUpgradeType::TopSpeed, CarUpgradeType::Acceleration, CarUpgradeType::Handling,
                                             CarUpgradeType::Brakes};

// One line of a car's upgrades.
class UpgradeVariable : public Object, public IDefaultValueCheckForSave, public ISetToDefaultValues {
public:
    Ref<CarUpgradeVariablesHolder> carUpgradeVariablesHolder;
    float level = 0;
    Ref<PerformancePartsHolder> performancePartsHolder;
    Ref<UnbiasedTimerObject> UpgradeTimer;  // while an upgrade is being fitted
    double UpgradePrice = 0;                // of the next one, in cash

    void Init(const Ref<CarUpgradeVariablesHolder>& holder);  // its part slots become empty

    float StageLevel() const { return level + 1; }
    void SetStageLevel(float stage) { level = stage - 1; }
    float StarUpIncludedLevel() const;  // the first star adds 1, the second 2 more, and so on
    int StarsEarned() const;
    CarUpgradeState GetCarUpgradeState() const;

    void Upgrade() { level += 1; }
    void SetUpgradeTimer(std::string uniqueKey, float seconds);  // and hands it to the list of running timers
    void ClearTimer() { UpgradeTimer = nullptr; }

    bool IsDefault() const override;
    void SetToDefaultValues() override;
};

// The four lines of a car, and how good they make it. Scores come from the stat table; the race type does not change them.
class CarUpgradeVariablesHolder : public Object, public IDefaultValueCheckForSave, public ISetToDefaultValues {
public:
    Ref<CarDatabase_SO> carDatabase_SO;
    List<float> statClassRatios = List<float>(4);  // -1 to 1, by CarStatType
    OrderedMap<CarUpgradeType, Ref<UpgradeVariable>> upgradeVariables;

    void Init(const Ref<CarDatabase_SO>& car);     // makes the lines that it lacks; all part slots become empty
    Ref<CarUpgradeVariablesHolder> Clone() const;  // a stock one, of the same car
    const Ref<UpgradeVariable>& GetUpgradeVariableByType(CarUpgradeType type) const { return upgradeVariables.At(type); }
    const Ref<CarPerformanceProfile_SO>& PerformanceProfile() const;  // throws when the model has none

    float GetFinalUpgradeLevel(CarUpgradeType type) const;
    CarUpgradeLevels FinalUpgradeLevels() const;  // what the physics get
    CarUpgradeLevels UpgradeLevelsWithoutPerformanceParts() const;

    float GetVehiclePoint() const { return GetVehiclePointAtLevels(FinalUpgradeLevels()); }
    float GetVehiclePointAtLevels(CarUpgradeLevels levels) const;
    float GetVehiclePointPerAverageLevel() const;
    float GetAverageUpgradeLevel() const;  // the stage at which an average car of its class is as good
    float GetFinalTotalUpgradeLevel() const { return GetAverageUpgradeLevel() * 4; }
    float GetTopSpeedKmh() const;

    float GetStatValueAtLevels(CarUpgradeLevels levels, CarStatType stat) const;
    float GetStatValueByType(RaceType race, CarStatType stat) const;  // without parts
    float GetFinalStatValueByType(RaceType race, CarStatType stat) const;
    CarStatRange GetStatRange(RaceType race, CarStatType stat) const;  // from stock to fully upgraded
    CarStatRange GetStatRangeWithPerformanceParts(RaceType race, CarStatType stat) const;

    // The lines' stages, weighted by how much each does for the stat.
    float GetStatLevelByType(CarStatType stat) const;  // without parts
    float GetFinalStatLevelByType(CarStatType stat) const;
    float GetFinalStatLevelRatioByType(CarStatType stat) const;

    bool IsDefault() const override;
    void SetToDefaultValues() override;
};
