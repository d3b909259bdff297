/*
 * Rates a race for a car as a difficulty label with a strength difference, where a positive
 * difference means that the target is stronger than the player. The public Calculate wraps its
 * arguments in a DifficultyQuestion and picks the way to the answer: the category's settings, the
 * matched opponent, the progression model, a strategy or an authored rival. These ways end either
 * in a difficulty value, which has its own bands, or in target points, which are turned into
 * upgrade levels and compared with limits.
 */
#include "career/progression/calculate_difficulty.h"

#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/constants/race_constants.h"
#include "career/progression/dynamic_difficulty.h"
#include "career/progression/opponent_difficulty_settings.h"
#include "career/progression/opponent_matchmaker.h"
#include "career/progression/progression_model.h"
#include "cars/catalogue/car_database.h"
#include "cars/upgrades/upgrade_lines.h"

namespace {

// One car before one race.
struct DifficultyQuestion {
    using Answer = DifficultyEnumWithStrengthDifference;
    static constexpr Answer kLocked{Difficulty::LOCKED, 0};

    // These are references to the caller's own variables, so a question must not outlive the call
    // it is made in.
    const Ref<CarDatabase_SO>& car;
    const Ref<Race_SO_Base>& race;
    const Ref<RaceCategoryListHolder_SO>& series;
    const RaceConstants_SO& constants;

    float PlayerPoints() const { return car->carUpgradeVariablesHolder->GetVehiclePoint(); }

    // Needs no car: the class comes from the series and the middle of the strategy's range stands
    // for the difficulty, 1.5 for a range from 1 to 2. A series with another kind of strategy is
    // locked.
    Answer CalculateForSponsoredAndDailyCarDelivery() const {
        const auto strategy = race ? constants.GetCategoryDifficulty(series).As<DynamicDifficultyBasedOnCar>() : nullptr;
        if (!strategy) return kLocked;
        const float middle = (strategy->minDiffOffset + strategy->maxDiffOffset) / 2;
        const float difference = constants.GetDiffOffsetFrom04(middle, race->GameMode(), series->carClass);
        // The offset is already a difference, so the player's level is passed as 0.
        return CalculateDifficulty::InternalCalculate(race->GameMode(), series->carClass, 0, difference);
    }

    // The label comes straight from the bands of the difficulty value, not from the limits that
    // InternalCalculate uses.
    Answer FromRaceDifficulty(float difficulty) const {
        return {OpponentDifficultySettings_SO::GetDifficultyBand(difficulty),
                constants.GetDiffOffsetFrom04(difficulty, race->GameMode(), car->CarClass())};
    }

    Answer FromTargetPoints(float target) const {
        return CalculateDifficulty::InternalCalculateBasedOnVP(race->GameMode(), car->CarClass(), PlayerPoints(), target,
                                                               car->carUpgradeVariablesHolder->GetVehiclePointPerAverageLevel());
    }

    // Only the main opponent of the plan counts. His target difficulty is used when ghost times
    // are on and the series runs on the model's own strategy, otherwise the difficulty of his car.
    Answer CalculateFromOpponent() const {
        const OpponentSlotPlan plan = OpponentMatchmaker::PlanRace(car, race)[OpponentMatchmaker::GetOpponentIndex(race)];
        const auto& model = ProgressionModel_SO::Instance();
        const bool byTarget = model->useGhostTimeTargets && constants.GetCategoryDifficulty(series) == model->Difficulty();
        return FromRaceDifficulty(byTarget ? plan.TargetDifficulty : plan.Difficulty);
    }

    // Tries the progression model first, then the strategy of the category, then the first
    // authored rival. If that rival has no car, the player's own points are the target and the
    // difference is 0.
    Answer CalculateWithoutOpponent() const {
        const auto& model = ProgressionModel_SO::Instance();
        if (model->UsesModelDifficulty(race) && (model->useGhostTimeTargets || model->IsAnchoredToPlayer(race)))
            return FromRaceDifficulty(model->PlayerDifficulty(race, car));
        if (const auto strategy = constants.GetCategoryDifficulty(series))
            return FromTargetPoints(
                strategy->GetTargetAverageUpgradeLevel(race->raceIndex, series, car, race->GameMode()).GetTargetVP());
        const auto rival = race->aICarHolderList.empty() ? nullptr : race->aICarHolderList[0]->carDatabase;
        return FromTargetPoints(rival ? rival->carUpgradeVariablesHolder->GetVehiclePoint() : PlayerPoints());
    }
};

}  // namespace

DifficultyEnumWithStrengthDifference CalculateDifficulty::Calculate(const Ref<CarDatabase_SO>& playerCar,
                                                                    const Ref<Race_SO_Base>& race,
                                                                    const Ref<RaceCategoryListHolder_SO>& series,
                                                                    const Ref<RaceConstants_SO>& raceConstants,
                                                                    float overridenTargetDifficultyDiff, bool overrideTargetVp) {
    const DifficultyQuestion question{playerCar, race, series, *raceConstants};
    const RaceCategory category = series->raceCategory;
    // Checked before the test for a missing car, because these categories are rated without one.
    if (category == RaceCategory::Daily_Car_Delivery || category == RaceCategory::Sponsored_Race)
        return question.CalculateForSponsoredAndDailyCarDelivery();
    if (!playerCar || !race) return DifficultyQuestion::kLocked;
    // The override is a distance in points from the player's own car, not a target by itself.
    if (overrideTargetVp) return question.FromTargetPoints(question.PlayerPoints() + overridenTargetDifficultyDiff);
    return OpponentMatchmaker::AppliesTo(race) ? question.CalculateFromOpponent() : question.CalculateWithoutOpponent();
}

DifficultyEnumWithStrengthDifference CalculateDifficulty::Calculate(const Ref<CarDatabase_SO>& playerCar,
                                                                    const Ref<Race_SO_Base>& race) {
    // Must be tested here, because the series is read from the race on the next line.
    if (!race) return DifficultyQuestion::kLocked;
    return Calculate(playerCar, race, race->raceCategoryListHolder, RaceConstants_SO::Instance());
}

// The limits are tried from the easiest up, and a value equal to a limit still belongs to the
// easier label. With limits of 0, 1 and 2, a difference of 1 is NORMAL, 1.2 is HARD and 2.5 is
// EXTREME.
Difficulty CalculateDifficulty::GetDifficultyValueBasedOnDifference(GameMode gameMode, CarClass carClass,
                                                                    float strengthDifference) {
    for (Difficulty label : {Difficulty::EASY, Difficulty::NORMAL, Difficulty::HARD})
        if (strengthDifference <= RaceConstants_SO::Instance()->GetDifficultyValue(gameMode, carClass, label)) return label;
    return Difficulty::EXTREME;
}

DifficultyEnumWithStrengthDifference CalculateDifficulty::InternalCalculate(GameMode gameMode, CarClass carClass,
                                                                            float playerLevel, float targetLevel) {
    const float difference = targetLevel - playerLevel;
    return {GetDifficultyValueBasedOnDifference(gameMode, carClass, difference), difference};
}

// Divides the gap in points by the points one average level is worth: from 300 to 330 at 20 points
// a level is 1.5 levels. vpPerAverageLevel must not be 0.
DifficultyEnumWithStrengthDifference CalculateDifficulty::InternalCalculateBasedOnVP(GameMode gameMode, CarClass carClass,
                                                                                     float playerVP, float targetVP,
                                                                                     float vpPerAverageLevel) {
    return InternalCalculate(gameMode, carClass, 0, (targetVP - playerVP) / vpPerAverageLevel);
}
