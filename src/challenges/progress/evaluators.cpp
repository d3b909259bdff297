#include "challenges/progress/evaluators.h"

#include "challenges/definitions/parameter_matcher.h"

namespace {

namespace Keys = ChallengeParameterKeys;
using Matcher = ChallengeParameterMatcher;

ChallengeEvaluation AddIf(bool counts, double value = 1) {
    return counts ? ChallengeEvaluation::Add(value) : ChallengeEvaluation::None();
}

// 0 when the race does not count.
double StatOf(const ChallengeDefinition& definition, const RaceFinishedChallengeEvent& race) {
    const std::string* stat = definition.TryGetParameter(Keys::Stat);
    return stat && RaceFinishedChallengeEvaluator::MatchesRace(definition, race) ? race.Stats.GetStat(*stat) : 0;
}

}  // namespace

bool RaceFinishedChallengeEvaluator::MatchesRace(const ChallengeDefinition& definition, const RaceFinishedChallengeEvent& race) {
    return Matcher::Matches(definition, Keys::GameMode, race.GameModeId) &&
           Matcher::Matches(definition, Keys::RaceCategory, race.RaceCategoryId) &&
           Matcher::Matches(definition, Keys::CarId, race.CarId) &&
           Matcher::Matches(definition, Keys::CarClass, race.CarClassId) &&
           Matcher::Matches(definition, Keys::DeliverySubType, race.DeliverySubTypeId);
}

ChallengeEvaluation RaceFinishedChallengeEvaluator::Judge(const ChallengeDefinition& definition,
                                                          const RaceFinishedChallengeEvent& race) const {
    return AddIf(!race.Abandoned() && (race.Won() || !requireWin) && MatchesRace(definition, race));
}

ChallengeEvaluation RaceWinStreakChallengeEvaluator::Judge(const ChallengeDefinition& definition,
                                                           const RaceFinishedChallengeEvent& race) const {
    const bool canBeWon = race.GameModeId != "FreeRide";
    if (!canBeWon || !RaceFinishedChallengeEvaluator::MatchesRace(definition, race)) return ChallengeEvaluation::None();
    return race.Won() ? ChallengeEvaluation::Add(1) : ChallengeEvaluation::Set(0);
}

ChallengeEvaluation RaceStatTotalChallengeEvaluator::Judge(const ChallengeDefinition& definition,
                                                           const RaceFinishedChallengeEvent& race) const {
    const double value = StatOf(definition, race);
    return AddIf(value > 0, value);
}

ChallengeEvaluation RaceStatBestChallengeEvaluator::Judge(const ChallengeDefinition& definition,
                                                          const RaceFinishedChallengeEvent& race) const {
    const double value = StatOf(definition, race);
    return value > 0 ? ChallengeEvaluation::Max(value) : ChallengeEvaluation::None();
}

ChallengeEvaluation RaceConditionChallengeEvaluator::Judge(const ChallengeDefinition& definition,
                                                           const RaceFinishedChallengeEvent& race) const {
    const std::string* condition = definition.TryGetParameter(Keys::Condition);
    const double limit = Matcher::TryGetPositiveNumber(definition, Keys::MaxPatientBpm).value_or(0);
    return AddIf(!race.Abandoned() && condition && RaceFinishedChallengeEvaluator::MatchesRace(definition, race) &&
                 race.Stats.Meets(*condition, race.Won(), limit));
}

ChallengeEvaluation CurrencyEarnedChallengeEvaluator::Judge(const ChallengeDefinition& definition,
                                                            const CurrencyEarnedChallengeEvent& earned) const {
    return AddIf(IsPositiveAmount(earned.Amount) && Matcher::Matches(definition, Keys::CurrencyType, earned.CurrencyTypeId),
                 earned.Amount);
}

ChallengeEvaluation CarUpgradedChallengeEvaluator::Judge(const ChallengeDefinition& definition,
                                                         const CarUpgradedChallengeEvent& upgrade) const {
    return AddIf(Matcher::Matches(definition, Keys::CarId, upgrade.CarId) &&
                 Matcher::Matches(definition, Keys::CarClass, upgrade.CarClassId) &&
                 Matcher::Matches(definition, Keys::UpgradeType, upgrade.UpgradeTypeId));
}
