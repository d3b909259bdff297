// The eight types of challenges, and which parameters each takes.
#include "challenges/definitions/parameter_matcher.h"
#include "challenges/progress/evaluators.h"
#include "challenges/progress/runtime.h"

namespace {

namespace Keys = ChallengeParameterKeys;
using Matcher = ChallengeParameterMatcher;

constexpr const char* RaceCountKeys[] = {Keys::GameMode, Keys::RaceCategory, Keys::CarId, Keys::CarClass};
constexpr const char* RaceFilterKeys[] = {Keys::GameMode, Keys::RaceCategory, Keys::CarId, Keys::CarClass, Keys::DeliverySubType};
constexpr const char* RaceStatBestKeys[] = {Keys::GameMode,        Keys::RaceCategory, Keys::CarId,      Keys::CarClass,
                                            Keys::DeliverySubType, Keys::TargetSource, Keys::TargetRatio};
constexpr const char* RaceConditionKeys[] = {Keys::GameMode, Keys::RaceCategory,    Keys::CarId,
                                             Keys::CarClass, Keys::DeliverySubType, Keys::MaxPatientBpm};
constexpr const char* CurrencyKeys[] = {Keys::CurrencyType};
constexpr const char* UpgradeKeys[] = {Keys::CarId, Keys::CarClass, Keys::UpgradeType};

auto Only(ChallengeWords keys) {
    return [keys](const ChallengeDefinition& definition) { return Matcher::ValidateAllowedParameters(definition, keys); };
}

ChallengeValidationResult ValidateStatTotal(const ChallengeDefinition& definition) {
    return Matcher::ValidateRequiredChoice(definition, Keys::Stat, ChallengeRaceStats::Totals, RaceFilterKeys);
}

ChallengeValidationResult ValidateStatBest(const ChallengeDefinition& definition) {
    ChallengeValidationResult result =
        Matcher::ValidateRequiredChoice(definition, Keys::Stat, ChallengeRaceStats::Bests, RaceStatBestKeys);
    if (!result.IsValid()) return result;
    if (const std::string* source = definition.TryGetParameter(Keys::TargetSource)) {
        result.Require(Matcher::IsOneOf(*source, ChallengeTargetSources::All),
                       "Parameter 'targetSource' must be one of: " + Join(ChallengeTargetSources::All, ", ") + ".");
        result.Combine(Matcher::ValidatePositiveNumber(definition, Keys::TargetRatio, false));
    } else {
        result.Require(!definition.TryGetParameter(Keys::TargetRatio), "Parameter 'targetRatio' requires 'targetSource'.");
    }
    return result;
}

ChallengeValidationResult ValidateCondition(const ChallengeDefinition& definition) {
    ChallengeValidationResult result =
        Matcher::ValidateRequiredChoice(definition, Keys::Condition, ChallengeRaceConditions::All, RaceConditionKeys);
    if (!result.IsValid()) return result;
    if (*definition.TryGetParameter(Keys::Condition) == ChallengeRaceConditions::WinWithCalmPatient)
        return Matcher::ValidatePositiveNumber(definition, Keys::MaxPatientBpm, true);
    result.Require(!definition.TryGetParameter(Keys::MaxPatientBpm),
                   "Parameter 'maxPatientBpm' is only used by condition 'winWithCalmPatient'.");
    return result;
}

}  // namespace

void ChallengeCompositionRoot::RegisterBuiltInTypes(ChallengeTypeRegistry& registry) {
    using std::make_shared;
    registry.Register({ChallengeTypes::RaceFinish, make_shared<RaceFinishedChallengeEvaluator>(false), Only(RaceCountKeys)});
    registry.Register({ChallengeTypes::RaceWin, make_shared<RaceFinishedChallengeEvaluator>(true), Only(RaceCountKeys)});
    registry.Register({ChallengeTypes::RaceWinStreak, make_shared<RaceWinStreakChallengeEvaluator>(), Only(RaceCountKeys)});
    registry.Register({ChallengeTypes::RaceStatTotal, make_shared<RaceStatTotalChallengeEvaluator>(), ValidateStatTotal});
    registry.Register({ChallengeTypes::RaceStatBest, make_shared<RaceStatBestChallengeEvaluator>(), ValidateStatBest});
    registry.Register({ChallengeTypes::RaceCondition, make_shared<RaceConditionChallengeEvaluator>(), ValidateCondition});
    registry.Register({ChallengeTypes::CurrencyEarn, make_shared<CurrencyEarnedChallengeEvaluator>(), Only(CurrencyKeys)});
    registry.Register({ChallengeTypes::CarUpgrade, make_shared<CarUpgradedChallengeEvaluator>(), Only(UpgradeKeys)});
}

std::unique_ptr<ChallengeRuntime> ChallengeCompositionRoot::Create(const List<ChallengeDefinition>& definitions) {
    auto runtime = std::make_unique<ChallengeRuntime>();
    RegisterBuiltInTypes(runtime->TypeRegistry);
    runtime->TypeRegistry.Seal();
    for (const ChallengeDefinition& definition : definitions) runtime->DefinitionCatalog.Add(definition);
    runtime->DefinitionCatalog.Seal();
    return runtime;
}
