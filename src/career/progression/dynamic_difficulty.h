// How a series decides on the strength of its rivals. Levels here are average stage levels: 1 is a stock car.
#pragma once

#include "career/catalogue/race_types.h"
#include "engine/core/object.h"
#include "engine/math/curve.h"

class CarDatabase_SO;
class OpponentDifficultySettings_SO;
class ProgressionModel_SO;
class RaceCategoryListHolder_SO;
class Race_SO_Base;

enum class DynamicDifficultyType {
    BasedOnCar,
    BasedOnRaceIndex,
    BasedOnPreDefinedDifficulty,
    BasedOnPreDefinedDifficultyBasedOnCar,
    ProgressionModel
};

// A strength, as a level on the curve of a class.
struct DifficultyValue {
    ::CarClass CarClass = ::CarClass::D;
    float AvgUpgradeValue = 0;

    DifficultyValue Lowered(float levels) const { return {CarClass, AvgUpgradeValue - levels}; }
    float GetTargetVP() const;
    float GetAvgUpgradeValueForClass(::CarClass carClass) const;
    float GetAvgUpgradeValueDifferenceForSameVP(const Ref<CarDatabase_SO>& car) const;  // the levels that the car lacks
};

struct OpponentTargetContext {
    float RaceProgress = 0;  // the race's index over the number of races
    CarClass CategoryClass = CarClass::D;
    float PlayerVehiclePoint = 0;
    float Random01 = 0;
    Ref<OpponentDifficultySettings_SO> Settings;
    Ref<RaceCategoryListHolder_SO> Category;
    ::GameMode GameMode = ::GameMode::StandardStreetRace;
    CarClass PlayerClass = CarClass::D;
};

class DynamicDifficulty : public Object {
public:
    using Series = Ref<RaceCategoryListHolder_SO>;
    using Car = Ref<CarDatabase_SO>;

    std::array<float, 5> classDifficultyMultipliers{};

    virtual ::DynamicDifficultyType DynamicDifficultyType() const = 0;

    // The strength that a race asks for: of a player with that car, with a car of the series' class at that level, or anywhere.
    DifficultyValue GetTargetAverageUpgradeLevel(int raceIndex, const Series& series, const Car& car, GameMode mode) const;
    DifficultyValue GetTargetAverageUpgradeLevel(int raceIndex, const Series& series, float reference, GameMode mode) const;
    virtual DifficultyValue GetTargetAverageUpgradeLevel(float raceIndexRatio, CarClass carClass, float reference,
                                                         const Series& series, GameMode mode) const = 0;

    // The slot offset counts from the main rival; each one behind him is a step weaker.
    virtual float GetOpponentTargetVehiclePoint(const OpponentTargetContext& context, int slotOffset) const = 0;
    // Sets the levels of a rival's stock car, where no matchmaker does.
    virtual void FillUpgradeVariables(const Ref<Race_SO_Base>& race, const Car& playerCar, const Car& rival,
                                      int slotOffset) const = 0;

    static float RatioOf(int raceIndex, const Series& series);  // over the number of races, so it never reaches 1
    static float GetDiffOffsetFrom04(float value04, GameMode mode, CarClass carClass);
};

// Somewhat stronger or weaker than the player's car, by chance.
class DynamicDifficultyBasedOnCar : public DynamicDifficulty {
public:
    float minDiffOffset = 0, maxDiffOffset = 0;  // 0 to 4

    ::DynamicDifficultyType DynamicDifficultyType() const override { return ::DynamicDifficultyType::BasedOnCar; }
    using DynamicDifficulty::GetTargetAverageUpgradeLevel;
    DifficultyValue GetTargetAverageUpgradeLevel(float, CarClass, float, const Series&, GameMode) const override;
    float GetOpponentTargetVehiclePoint(const OpponentTargetContext& context, int slotOffset) const override;
    void FillUpgradeVariables(const Ref<Race_SO_Base>&, const Car&, const Car&, int) const override;
};

// Rising through the series, whatever the player drives.
class DynamicDifficultyBasedOnRaceIndex : public DynamicDifficulty {
public:
    static constexpr float upgradeDifferenceBetweeenAIsInSameRace = 0.3f;

    float minLevel = 0, maxLevel = 0;
    Curve progressCurve;  // 0 to 1 over the series

    DifficultyValue GetTargetLevel(float ratio, CarClass carClass) const;
    ::DynamicDifficultyType DynamicDifficultyType() const override { return ::DynamicDifficultyType::BasedOnRaceIndex; }
    using DynamicDifficulty::GetTargetAverageUpgradeLevel;
    DifficultyValue GetTargetAverageUpgradeLevel(float, CarClass, float, const Series&, GameMode) const override;
    float GetOpponentTargetVehiclePoint(const OpponentTargetContext& context, int slotOffset) const override;
    void FillUpgradeVariables(const Ref<Race_SO_Base>&, const Car&, const Car&, int) const override;
};

class PredefinedDifficultyBase : public DynamicDifficulty {
public:
    static constexpr float upgradeDifferenceBetweeenAIsInSameRace = 0.2f;
    Curve progressOffsetCurve;  // 0 to 4 over the series
};

// By a curve, against the garage as the series last saw it.
class DynamicDifficultyBasedOnPreDefinedDifficulty : public PredefinedDifficultyBase {
public:
    float GetDifficultyFromCurve(float ratio, CarClass carClass, GameMode mode) const;
    DifficultyValue GetTargetLevel(const Series& series, float ratio, CarClass carClass, GameMode mode) const;
    ::DynamicDifficultyType DynamicDifficultyType() const override {
        return ::DynamicDifficultyType::BasedOnPreDefinedDifficulty;
    }
    using DynamicDifficulty::GetTargetAverageUpgradeLevel;
    DifficultyValue GetTargetAverageUpgradeLevel(float, CarClass, float, const Series&, GameMode) const override;
    float GetOpponentTargetVehiclePoint(const OpponentTargetContext& context, int slotOffset) const override;
    void FillUpgradeVariables(const Ref<Race_SO_Base>&, const Car&, const Car&, int) const override;
};

// By a curve, against the player's car.
class DynamicDifficultyBasedOnPredefinedBasedOnCar : public PredefinedDifficultyBase {
public:
    ::DynamicDifficultyType DynamicDifficultyType() const override {
        return ::DynamicDifficultyType::BasedOnPreDefinedDifficultyBasedOnCar;
    }
    using DynamicDifficulty::GetTargetAverageUpgradeLevel;
    DifficultyValue GetTargetAverageUpgradeLevel(float, CarClass, float, const Series&, GameMode) const override;
    float GetOpponentTargetVehiclePoint(const OpponentTargetContext& context, int slotOffset) const override;
    void FillUpgradeVariables(const Ref<Race_SO_Base>&, const Car&, const Car&, int) const override;
};

// As the progression model says.
class DynamicDifficultyProgressionModel : public DynamicDifficulty {
public:
    explicit DynamicDifficultyProgressionModel(ProgressionModel_SO& model) : model(model) {}

    static int IndexAt(const Series& series, float ratio);
    static Ref<Race_SO_Base> RaceAt(const Series& series, float ratio);
    DifficultyValue Target(const Series& series, int raceIndex) const;
    float GetUniformLevel(const Ref<Race_SO_Base>& race, const Car& car, int slotOffset, const Car& playerCar) const;

    ::DynamicDifficultyType DynamicDifficultyType() const override { return ::DynamicDifficultyType::ProgressionModel; }
    using DynamicDifficulty::GetTargetAverageUpgradeLevel;
    DifficultyValue GetTargetAverageUpgradeLevel(float, CarClass, float, const Series&, GameMode) const override;
    float GetOpponentTargetVehiclePoint(const OpponentTargetContext& context, int slotOffset) const override;
    void FillUpgradeVariables(const Ref<Race_SO_Base>&, const Car&, const Car&, int) const override;

private:
    ProgressionModel_SO& model;  // which owns it
};
