#include "challenges/game/challenge_system_service.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "challenges/definitions/definition_content.h"
#include "challenges/definitions/parameter_matcher.h"
#include "challenges/game/event_bridge.h"
#include "challenges/game/reward_granters.h"
#include "engine/core/log.h"
#include "engine/math/random.h"
#include "engine/text/format.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/online_time.h"

namespace {

struct RunningSystem {
    RunningSystem(const List<ChallengeDefinition>& definitions, Ref<ChallengeSaveData> saved)
        : session(definitions, std::move(saved)) {}

    ChallengeSession session;
    ChallengeBoardService boards{session};
    ChallengeBoardScheduleService schedule{boards};
    ChallengeEventBridge eventBridge{*session.Runtime};
    ProductionChallengeRewardGranter rewardGranter;
};
[[clang::no_destroy]] std::unique_ptr<RunningSystem> runningSystem;

RunningSystem& System() {
    if (!runningSystem) throw std::logic_error("Challenge system has not been initialized.");
    return *runningSystem;
}

bool SaveIf(bool changed) {
    if (changed) GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();
    return changed;
}

template <class Result>
Result SavedIfChanged(Result result) {
    SaveIf(result.Changed());
    return result;
}

std::optional<ChallengeMutationResult> SavedIfChanged(std::optional<ChallengeMutationResult> result) {
    SaveIf(result && result->Changed());
    return result;
}

std::string WhyClosed(const ChallengeBoardActivationResult& activation) {
    const bool expired = activation.Status == ChallengeBoardActivationStatus::PeriodExpired;
    return expired ? "The clock has gone back into it." : Join(activation.Errors, " ");
}

bool IsDamaged(const ChallengeBoardRefreshResult& refreshed) {
    using enum ChallengeBoardActivationStatus;
    return refreshed.Status == ChallengeBoardRefreshStatus::ActivationFailed &&
           (refreshed.Activation->Status == RestoreInvalid || refreshed.Activation->Status == AssignmentFailed);
}

Ref<ChallengeSaveData> MigratedSaveData() {
    Ref<ChallengeSaveData>& saved = GlobalVariablesHolder_SO::Instance()->ChallengeSaveData;
    if (!saved) saved = ChallengeSaveData::Empty();
    if (saved->SchemaVersion < ChallengeSaveData::CurrentSchemaVersion) {
        ChallengeSaveMigrator({ChallengeSaveMigrationV1ToV2, ChallengeSaveMigrationV2ToV3})
            .MigrateTo(*saved, ChallengeSaveData::CurrentSchemaVersion);
        SaveIf(true);
    }
    return saved;
}

}  // namespace

DateTime ChallengeClock::UtcNow() { return AsUtc(OnlineTime::Instance().Now()); }

Event<const ChallengeSessionChange&> ChallengeSystemService::Changed;

void ChallengeSystemService::Initialize(const ChallengeDefinitionCatalogAsset& catalog) {
    Shutdown();
    const Ref<ChallengeSaveData> saved = MigratedSaveData();
    runningSystem = std::make_unique<RunningSystem>(catalog.BuildDefinitions(), saved);
    Session().TargetResolver = std::make_unique<BestCarTopSpeedTargetResolver>();
    Session().Runtime->Engine.ProgressChanged += [](const ChallengeTransition&) { SaveIf(true); };
    Session().Changed += [](const ChallengeSessionChange& change) { Changed(change); };
    System().eventBridge.Enable();
}

void ChallengeSystemService::Shutdown() { runningSystem.reset(); }
bool ChallengeSystemService::IsInitialized() { return runningSystem != nullptr; }
ChallengeSession& ChallengeSystemService::Session() { return System().session; }

ChallengeActivation ChallengeSystemService::Assign(const ChallengeDefinitionKey& definition, const std::string& instanceId,
                                                   const std::string& periodId) {
    const ChallengeActivation activation = Session().Assign(definition, instanceId, periodId);
    SaveIf(activation.Status == ChallengeActivationStatus::Activated);
    return activation;
}

std::optional<ChallengeMutationResult> ChallengeSystemService::TryComplete(const std::string& instanceId) {
    return SavedIfChanged(Session().TryComplete(instanceId));
}

std::optional<ChallengeMutationResult> ChallengeSystemService::TryInvalidate(const std::string& instanceId) {
    return SavedIfChanged(Session().TryInvalidate(instanceId));
}

bool ChallengeSystemService::RemoveInvalidated(const std::string& instanceId) {
    return SaveIf(Session().RemoveInvalidated(instanceId));
}

ChallengeClaimResult ChallengeSystemService::Claim(const std::string& instanceId) {
    return SavedIfChanged(Session().Claim(instanceId, System().rewardGranter));
}

void ChallengeSystemService::ClaimEarned(const std::string& periodPrefix) {
    for (const ChallengeViewData& challenge : Session().GetChallenges()) {
        if (!challenge.PeriodId.starts_with(periodPrefix)) continue;
        const ChallengeClaimResult result = SavedIfChanged(Session().ClaimEarned(challenge.InstanceId, System().rewardGranter));
        if (result.Status == ChallengeClaimStatus::GrantFailed)
            LogWarning(Format("The reward of the challenge '{0}' is still due: {1}", challenge.DefinitionId, result.Error));
    }
}

ChallengeClaimResult ChallengeSystemService::ClaimRewardOnce(const std::string& transactionId, const std::string& sourceId,
                                                             const ChallengeRewardDefinition& reward) {
    return SavedIfChanged(Session().ClaimRewardOnce(transactionId, sourceId, reward, System().rewardGranter));
}

ChallengeBoardActivationResult ChallengeSystemService::ActivateBoard(const ChallengeBoardDefinition& board,
                                                                     const std::string& periodId) {
    return SavedIfChanged(System().boards.Activate(board, periodId));
}

ChallengeBoardRefreshResult ChallengeSystemService::RefreshBoard(const ChallengeBoardDefinition& board,
                                                                 const IChallengePeriodPolicy& policy, DateTime utcNow) {
    ChallengeBoardRefreshResult result = System().schedule.Refresh(board, policy, utcNow);
    if (IsDamaged(result)) {
        LogWarning(Format("The board '{0}' of the period '{1}' is damaged and made anew. {2}", board.Id, result.Period->Id,
                          WhyClosed(*result.Activation)));
        const ChallengeBoardActivationResult renewed = System().boards.Renew(board, result.Period->Id);
        if (renewed.Changed()) result = {ChallengeBoardRefreshStatus::Activated, result.Period, renewed};
    }
    SavedIfChanged(result);
    if (result.Status == ChallengeBoardRefreshStatus::ActivationFailed)
        LogWarning(Format("The board '{0}' is closed for the period '{1}'. {2}", board.Id, result.Period->Id,
                          WhyClosed(*result.Activation)));
    return result;
}

bool ChallengeSystemService::TryReplaceBoardAssignment(const ChallengeBoardDefinition& board, const std::string& periodId,
                                                       const std::string& slotId, const ChallengeDefinitionKey& replacement,
                                                       std::string& error) {
    return SaveIf(System().boards.TryReplaceAssignment(board, periodId, slotId, replacement, error));
}

bool ChallengeSystemService::DebugRerollBoard(const ChallengeBoardDefinition& board, const std::string& periodId,
                                              std::string& error) {
    const bool rerolled = System().boards.DebugRerollAll(
        board, periodId, [](int count) { return Random::Range(0, count); }, error);
    SaveIf(true);
    return rerolled;
}

std::optional<double> BestCarTopSpeedTargetResolver::TryResolveTarget(const ChallengeDefinition& definition,
                                                                      const std::string& targetSource) const {
    if (targetSource != ChallengeTargetSources::BestCarTopSpeed) return std::nullopt;
    float best = 0;
    for (const Ref<CarDatabase_SO>& car : AllCarsDatabase_SO::Instance()->GetUnlockedCars())
        if (car->carUpgradeVariablesHolder) best = std::max(best, car->carUpgradeVariablesHolder->GetTopSpeedKmh());
    const double target = std::floor(
        best * ChallengeParameterMatcher::TryGetPositiveNumber(definition, ChallengeParameterKeys::TargetRatio).value_or(1));
    return target > 0 ? std::optional(target) : std::nullopt;
}
