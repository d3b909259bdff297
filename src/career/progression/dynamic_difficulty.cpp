/*
 * Decides how strong the rivals of a race should be, with one strategy for each way of measuring:
 * the player's car, the race's place in the series, a preset curve or the progression model. The
 * shared overloads turn a race index and a car into a ratio, a class and a reference level, then
 * hand over to the strategy. Each strategy can also give target points for one slot of a matched
 * race, or raise the upgrade lines of a rival's car directly. Slot offset 0 is the main rival, and
 * a larger offset asks for a weaker car as long as the step is positive.
 */
#include "career/progression/dynamic_difficulty.h"

#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/constants/race_constants.h"
#include "career/progression/opponent_difficulty_settings.h"
#include "career/progression/progression_model.h"
#include "cars/catalogue/car_database.h"
#include "cars/performance/car_stat_table.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/math/random.h"

DESCRIBE_ENUM(DynamicDifficultyType, BasedOnCar, BasedOnRaceIndex, BasedOnPreDefinedDifficulty,
              BasedOnPreDefinedDifficultyBasedOnCar, ProgressionModel);
DESCRIBE(DynamicDifficulty) { FIELD(classDifficultyMultipliers); }
DESCRIBE(DynamicDifficultyBasedOnCar) {
    FIELD(minDiffOffset);
    FIELD(maxDiffOffset);
}
DESCRIBE(DynamicDifficultyBasedOnRaceIndex) {
    FIELD(minLevel);
    FIELD(maxLevel);
    FIELD(progressCurve);
}
DESCRIBE(PredefinedDifficultyBase) { FIELD(progressOffsetCurve); }
DESCRIBE(DynamicDifficultyBasedOnPreDefinedDifficulty) {}
DESCRIBE(DynamicDifficultyBasedOnPredefinedBasedOnCar) {}

namespace {

float AverageStageOf(const Ref<CarDatabase_SO>& car) { return car->carUpgradeVariablesHolder->GetAverageUpgradeLevel(); }

// Every line gets the same amount on top of what it has; a negative amount lowers it.
void RaiseAllLines(const Ref<CarDatabase_SO>& car, float levels) {
    for (CarUpgradeType type : kCarUpgradeTypes) car->carUpgradeVariablesHolder->GetUpgradeVariableByType(type)->level += levels;
}

// Matches vehicle points rather than levels, so a rival of another class than the target still
// ends up about as strong.
void BringToStrength(const Ref<CarDatabase_SO>& car, const DifficultyValue& target) {
    RaiseAllLines(car, target.GetAvgUpgradeValueDifferenceForSameVP(car));
}

// The offset eases the difficulty before it becomes a share of the player's points: difficulty 2,
// a step of 0.5 and offset 1 give 1.5, and if the ratio there is 0.9, a player with 400 points
// meets a rival of 360.
float AgainstPlayer(const OpponentTargetContext& context, float difficulty, int slotOffset) {
    const float eased = difficulty - context.Settings->difficultyStepBetweenOpponents * static_cast<float>(slotOffset);
    return context.PlayerVehiclePoint * context.Settings->GetVehiclePointRatio(eased);
}

}  // namespace

float DifficultyValue::GetTargetVP() const {
    return CarStatTable_SO::Instance()->GetClassVehiclePoint(CarClass, AvgUpgradeValue);
}

// Goes by way of vehicle points: the result is the average level at which the other class is as
// strong as this target.
float DifficultyValue::GetAvgUpgradeValueForClass(::CarClass carClass) const {
    return CarStatTable_SO::Instance()->GetClassAverageStageLevel(carClass, GetTargetVP());
}

// Uses the car's own points per level: a target of 520 for a car of 480 that gains 20 a level is 2
// levels. The result is negative for a car that is already stronger.
float DifficultyValue::GetAvgUpgradeValueDifferenceForSameVP(const Ref<CarDatabase_SO>& car) const {
    const auto& upgrades = car->carUpgradeVariablesHolder;
    return (GetTargetVP() - upgrades->GetVehiclePoint()) / upgrades->GetVehiclePointPerAverageLevel();
}

// Divides by the number of races, not by the last index, so race 9 of 0 to 9 is at 0.9 and 1 is
// not reached. The casts keep the fraction, and the series must have races.
float DynamicDifficulty::RatioOf(int raceIndex, const Series& series) {
    return static_cast<float>(raceIndex) / static_cast<float>(series->RaceCount());
}

float DynamicDifficulty::GetDiffOffsetFrom04(float value04, GameMode mode, CarClass carClass) {
    return RaceConstants_SO::Instance()->GetDiffOffsetFrom04(value04, mode, carClass);
}

// Measures by the player's car: its class and its average level become the class and reference of
// the target.
DifficultyValue DynamicDifficulty::GetTargetAverageUpgradeLevel(int raceIndex, const Series& series, const Car& car,
                                                                GameMode mode) const {
    return GetTargetAverageUpgradeLevel(RatioOf(raceIndex, series), car->CarClass(), AverageStageOf(car), series, mode);
}

// For callers without a car: the class is that of the series and the reference level is given.
DifficultyValue DynamicDifficulty::GetTargetAverageUpgradeLevel(int raceIndex, const Series& series, float reference,
                                                                GameMode mode) const {
    return GetTargetAverageUpgradeLevel(RatioOf(raceIndex, series), series->carClass, reference, series, mode);
}

// --- by the player's car ---

DifficultyValue DynamicDifficultyBasedOnCar::GetTargetAverageUpgradeLevel(float, CarClass carClass, float reference,
                                                                          const Series&, GameMode mode) const {
    // Draws anew on each call, so the rivals of one race get different targets within the range.
    return {carClass, reference + GetDiffOffsetFrom04(Random::Range(minDiffOffset, maxDiffOffset), mode, carClass)};
}

// Takes its chance from the context instead of drawing, so the same context gives the same points.
float DynamicDifficultyBasedOnCar::GetOpponentTargetVehiclePoint(const OpponentTargetContext& context, int slotOffset) const {
    return AgainstPlayer(context, Lerp(minDiffOffset, maxDiffOffset, context.Random01), slotOffset);
}

// The slot offset is not used, since the draw already sets the rivals apart. The rival is brought
// to the target's average level, whatever his points are.
void DynamicDifficultyBasedOnCar::FillUpgradeVariables(const Ref<Race_SO_Base>& race, const Car& playerCar, const Car& rival,
                                                       int) const {
    const auto target = GetTargetAverageUpgradeLevel(race->raceIndex, race->raceCategoryListHolder, playerCar, race->GameMode());
    RaiseAllLines(rival, target.AvgUpgradeValue - AverageStageOf(rival));
}

// --- by the race's place in the series ---

DifficultyValue DynamicDifficultyBasedOnRaceIndex::GetTargetLevel(float ratio, CarClass carClass) const {
    // The curve gives the share of the way from minLevel to maxLevel, and values outside 0 to 1 go
    // beyond them. Levels 1 and 5 with a share of 0.5 give 3, and a class multiplier of 1.1 makes
    // it 3.3.
    const float level = LerpUnclamped(minLevel, maxLevel, progressCurve.At(ratio));
    return {carClass, level * classDifficultyMultipliers.at(static_cast<size_t>(carClass))};
}

// The player's class and level are ignored: only the place in the series and the class of the
// series count.
DifficultyValue DynamicDifficultyBasedOnRaceIndex::GetTargetAverageUpgradeLevel(float ratio, CarClass, float,
                                                                                const Series& series, GameMode) const {
    return GetTargetLevel(ratio, series->carClass);
}

float DynamicDifficultyBasedOnRaceIndex::GetOpponentTargetVehiclePoint(const OpponentTargetContext& context,
                                                                       int slotOffset) const {
    const float step = upgradeDifferenceBetweeenAIsInSameRace * static_cast<float>(slotOffset);
    return GetTargetLevel(context.RaceProgress, context.CategoryClass).Lowered(step).GetTargetVP();
}

void DynamicDifficultyBasedOnRaceIndex::FillUpgradeVariables(const Ref<Race_SO_Base>& race, const Car& playerCar,
                                                             const Car& rival, int slotOffset) const {
    const auto target = GetTargetAverageUpgradeLevel(race->raceIndex, race->raceCategoryListHolder, playerCar, race->GameMode());
    // A step of 0.2 lowers the target by 0.4 at offset 2 and raises it by 0.2 at offset -1.
    BringToStrength(rival, target.Lowered(upgradeDifferenceBetweeenAIsInSameRace * static_cast<float>(slotOffset)));
}

// --- by a curve, against the garage ---

float DynamicDifficultyBasedOnPreDefinedDifficulty::GetDifficultyFromCurve(float ratio, CarClass carClass, GameMode mode) const {
    // The curve's value is first converted to an offset in levels for this mode and class. Then
    // each class takes off another 0.1 times its number, so class 3 is 0.3 lower.
    return GetDiffOffsetFrom04(progressOffsetCurve.At(ratio), mode, carClass) - 0.1f * static_cast<float>(carClass);
}

DifficultyValue DynamicDifficultyBasedOnPreDefinedDifficulty::GetTargetLevel(const Series& series, float ratio, CarClass carClass,
                                                                             GameMode mode) const {
    // The base is the level saved with the series for this class, not the level of the car that is
    // driven. The class multiplier applies to the sum of base and offset.
    const float level = series->SavedDifficultiesData.ReferenceLevel(carClass) + GetDifficultyFromCurve(ratio, carClass, mode);
    return {carClass, level * classDifficultyMultipliers.at(static_cast<size_t>(carClass))};
}

DifficultyValue DynamicDifficultyBasedOnPreDefinedDifficulty::GetTargetAverageUpgradeLevel(float ratio, CarClass carClass, float,
                                                                                           const Series& series,
                                                                                           GameMode mode) const {
    return GetTargetLevel(series, ratio, carClass, mode);
}

float DynamicDifficultyBasedOnPreDefinedDifficulty::GetOpponentTargetVehiclePoint(const OpponentTargetContext& context,
                                                                                  int slotOffset) const {
    const float step = upgradeDifferenceBetweeenAIsInSameRace * static_cast<float>(slotOffset);
    // Goes by the player's class, where the strategy by race index takes the class of the series.
    return GetTargetLevel(context.Category, context.RaceProgress, context.PlayerClass, context.GameMode)
        .Lowered(step)
        .GetTargetVP();
}

// playerCar only supplies the class here, as the target ignores the reference level.
void DynamicDifficultyBasedOnPreDefinedDifficulty::FillUpgradeVariables(const Ref<Race_SO_Base>& race, const Car& playerCar,
                                                                        const Car& rival, int slotOffset) const {
    const auto target = GetTargetAverageUpgradeLevel(race->raceIndex, race->raceCategoryListHolder, playerCar, race->GameMode());
    BringToStrength(rival, target.Lowered(upgradeDifferenceBetweeenAIsInSameRace * static_cast<float>(slotOffset)));
}

// --- by a curve, against the player's car ---

DifficultyValue DynamicDifficultyBasedOnPredefinedBasedOnCar::GetTargetAverageUpgradeLevel(float ratio, CarClass carClass,
                                                                                           float reference, const Series&,
                                                                                           GameMode mode) const {
    // The reference is the player's average level when the call comes with a car, so better
    // upgrades raise the rivals too.
    return {carClass, reference + GetDiffOffsetFrom04(progressOffsetCurve.At(ratio), mode, carClass)};
}

float DynamicDifficultyBasedOnPredefinedBasedOnCar::GetOpponentTargetVehiclePoint(const OpponentTargetContext& context,
                                                                                  int slotOffset) const {
    // The curve's value is used directly as a difficulty, and the step between slots comes from
    // the settings in the context.
    return AgainstPlayer(context, progressOffsetCurve.At(context.RaceProgress), slotOffset);
}

void DynamicDifficultyBasedOnPredefinedBasedOnCar::FillUpgradeVariables(const Ref<Race_SO_Base>& race, const Car& playerCar,
                                                                        const Car& rival, int slotOffset) const {
    const auto target = GetTargetAverageUpgradeLevel(race->raceIndex, race->raceCategoryListHolder, playerCar, race->GameMode());
    const float step = upgradeDifferenceBetweeenAIsInSameRace * static_cast<float>(slotOffset);
    // Works in levels, not points: a target of 4, a step of 0.2 and a rival at 1 raise each line
    // by 2.8.
    RaiseAllLines(rival, target.AvgUpgradeValue - step - AverageStageOf(rival));
}

// --- by the progression model ---

int DynamicDifficultyProgressionModel::IndexAt(const Series& series, float ratio) {
    // Undoes RatioOf: in a series of 10, index 7 becomes 0.7 and comes back as 7. Rounding absorbs
    // float errors, and the clamp keeps a ratio of 1 at index 9.
    return Clamp(RoundToInt(static_cast<float>(series->RaceCount()) * ratio), 0, series->RaceCount() - 1);
}

Ref<Race_SO_Base> DynamicDifficultyProgressionModel::RaceAt(const Series& series, float ratio) {
    return series->raceSOList[IndexAt(series, ratio)];
}

// Describes the main rival, offset 0, for a player with the points expected at this race, not for
// the actual car. The points are then turned into an average level for the class of the series.
DifficultyValue DynamicDifficultyProgressionModel::Target(const Series& series, int raceIndex) const {
    const auto& race = series->raceSOList[raceIndex];
    const float points = model.TargetVehiclePoint(race, model.GetExpectedVehiclePoint(race), 0);
    return {series->carClass, CarStatTable_SO::Instance()->GetClassAverageStageLevel(series->carClass, points)};
}

DifficultyValue DynamicDifficultyProgressionModel::GetTargetAverageUpgradeLevel(float ratio, CarClass, float,
                                                                                const Series& series, GameMode) const {
    return Target(series, IndexAt(series, ratio));
}

float DynamicDifficultyProgressionModel::GetOpponentTargetVehiclePoint(const OpponentTargetContext& context,
                                                                       int slotOffset) const {
    // The context holds only a ratio, so the race is found again from it. Unlike Target, this uses
    // the player's actual points.
    return model.GetOpponentTargetVehiclePoint(RaceAt(context.Category, context.RaceProgress), slotOffset,
                                               context.PlayerVehiclePoint, context.PlayerClass);
}

// Finds the one level for all lines at which this car reaches the target points. The target starts
// from the model's anchor for this race and player.
float DynamicDifficultyProgressionModel::GetUniformLevel(const Ref<Race_SO_Base>& race, const Car& car, int slotOffset,
                                                         const Car& playerCar) const {
    const float target = model.TargetVehiclePoint(race, model.AnchorVehiclePoint(race, playerCar), slotOffset);
    return CarStatTable_SO::Instance()->SolveUniformLevel(car->carUpgradeVariablesHolder->PerformanceProfile(), target);
}

void DynamicDifficultyProgressionModel::FillUpgradeVariables(const Ref<Race_SO_Base>& race, const Car& playerCar,
                                                             const Car& rival, int slotOffset) const {
    // Adds the whole solved level and not the difference to the current one, so the rival's lines
    // must have been reset before. FillAIsUpgrades does that.
    RaiseAllLines(rival, GetUniformLevel(race, rival, slotOffset, playerCar));
}
