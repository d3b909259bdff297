/*
 * Holds the player's challenges together: the saved list, a map by instance id, a set of taken
 * definition and period pairs, and the engine that counts progress. The constructor rebuilds map,
 * set and engine from the list; Assign, TryInvalidate and Forget must then keep them in step.
 * Progress from the engine and the session's own changes reach listeners through Publish, which
 * needs the definition. Rewards are paid through GrantOnce, whose receipt, found by transaction
 * id, bars a second grant.
 */
#include "challenges/session/session.h"

#include "challenges/definitions/vocabulary.h"
#include "engine/core/log.h"
#include "engine/text/format.h"

namespace {

// Older and newer data are both refused, since nothing here migrates; no data gives a new, empty
// record.
Ref<ChallengeSaveData> OfCurrentSchema(const Ref<ChallengeSaveData>& data) {
    if (!data) return ChallengeSaveData::Empty();
    if (data->SchemaVersion == ChallengeSaveData::CurrentSchemaVersion) return data;
    throw std::logic_error(Format("Challenge save schema {0} must be migrated before creating a session.", data->SchemaVersion));
}

bool Passes(ChallengeViewFilter filter, ChallengeProgressState state) {
    // The filter has All in front, so its numbers run one ahead of the states: ReadyToComplete is
    // 2 there and 1 here.
    return filter == ChallengeViewFilter::All || static_cast<int>(filter) == static_cast<int>(state) + 1;
}

}  // namespace

ChallengeSession::ChallengeSession(const List<ChallengeDefinition>& definitions, Ref<ChallengeSaveData> saveData)
    : SaveData(OfCurrentSchema(saveData)), Runtime(ChallengeCompositionRoot::Create(definitions)) {
    Runtime->Engine.ProgressChanged += [this](const ChallengeTransition& transition) {
        // The state after the change decides which of the two messages goes out.
        const bool ready = transition.Progress->State == ChallengeProgressState::ReadyToComplete;
        Publish(ready ? ChallengeSessionChangeType::ReadyToComplete : ChallengeSessionChangeType::Progressed,
                *transition.Progress);
    };
    // A faulty record is reported, not thrown, and stays in the save data, so one bad entry does
    // not cost the player the others.
    for (const Ref<ChallengeProgress>& progress : SaveData->Progress)
        if (const auto issue = Restore(progress)) restoreIssues.push_back({progress ? progress->InstanceId : "", *issue});
}

// The order of the list settles who wins: the first of two records with the same definition and
// period takes the key, and the second does not get into the map.
std::optional<ChallengeActivationStatus> ChallengeSession::Restore(const Ref<ChallengeProgress>& progress) {
    using enum ChallengeActivationStatus;
    if (!progress || IsBlank(progress->InstanceId) || Find(progress->InstanceId)) return AssignmentAlreadyExists;
    // Invalidated ones take no key, so a replacement for the same period can stand beside them.
    if (progress->State != ChallengeProgressState::Invalidated && !assignmentKeys.insert(KeyOf(*progress)).second)
        return DefinitionAlreadyAssignedForPeriod;
    // Entered before the definition is looked up, so that RemoveUnknown can find a record whose
    // definition is gone.
    progressByInstanceId[progress->InstanceId] = progress;
    const ChallengeDefinition* definition = DefinitionOf(*progress);
    if (!definition) return ProgressMismatch;
    // The other states take no more progress, so the engine need not follow them.
    if (progress->State != ChallengeProgressState::InProgress) return std::nullopt;
    const ChallengeActivationStatus status = Runtime->Engine.Activate(*definition, progress).Status;
    return status == Activated || status == AlreadyActive ? std::nullopt : std::optional(status);
}

// --- looking ---

Ref<ChallengeProgress> ChallengeSession::Find(const std::string& instanceId) const {
    const auto found = progressByInstanceId.find(instanceId);
    return found == progressByInstanceId.end() ? nullptr : found->second;
}

const ChallengeDefinition* ChallengeSession::DefinitionOf(const ChallengeProgress& progress) const {
    return Runtime->DefinitionCatalog.TryResolve(progress);
}

std::optional<ChallengeViewData> ChallengeSession::TryGetChallenge(const std::string& instanceId) const {
    const Ref<ChallengeProgress> progress = Find(instanceId);
    const ChallengeDefinition* definition = progress ? DefinitionOf(*progress) : nullptr;
    return definition ? std::optional(ChallengeViewData(*definition, *progress)) : std::nullopt;
}

List<ChallengeViewData> ChallengeSession::GetChallenges(ChallengeViewFilter filter) const {
    List<ChallengeViewData> views;
    // Comparing the references skips a record that was set aside because another holds its id.
    for (const Ref<ChallengeProgress>& progress : SaveData->Progress)
        if (progress && Find(progress->InstanceId) == progress && Passes(filter, progress->State))
            if (auto view = TryGetChallenge(progress->InstanceId)) views.push_back(std::move(*view));
    return views;
}

void ChallengeSession::Publish(ChallengeSessionChangeType type, const ChallengeProgress& progress) {
    // Without a definition there is no view to send, so the change passes unannounced.
    if (const ChallengeDefinition* definition = DefinitionOf(progress)) Changed({type, {*definition, progress}});
}

// --- giving out and clearing away ---

double ChallengeSession::TargetOverrideOf(const ChallengeDefinition& definition) const {
    // Asked once, when the challenge is given out; the answer is then saved with the progress. No
    // source, no resolver, no answer or an answer of -5 all give 0, and ResolveTarget falls back
    // on the definition's target.
    const std::string* source = definition.TryGetParameter(ChallengeParameterKeys::TargetSource);
    const double target = source && TargetResolver ? TargetResolver->TryResolveTarget(definition, *source).value_or(0) : 0;
    return IsPositiveAmount(target) ? target : 0;
}

ChallengeActivation ChallengeSession::Assign(const ChallengeDefinitionKey& key, const std::string& instanceId,
                                             const std::string& periodId) {
    using enum ChallengeActivationStatus;
    if (Find(instanceId)) return {AssignmentAlreadyExists, {{Format("Challenge instance '{0}' already exists.", instanceId)}}};
    if (assignmentKeys.contains({key, periodId}))
        return {DefinitionAlreadyAssignedForPeriod,
                {{Format("Challenge definition '{0}' version {1} is already assigned for period '{2}'.", key.Id, key.Version,
                         periodId)}}};
    const ChallengeDefinition* definition = Runtime->DefinitionCatalog.TryGet(key);
    if (!definition)
        return {DefinitionNotFound, {{Format("Challenge definition '{0}' version {1} was not found.", key.Id, key.Version)}}};

    const Ref<ChallengeProgress> progress =
        New<ChallengeProgress>(instanceId, *definition, periodId, TargetOverrideOf(*definition));
    // The session records nothing until the engine accepts it, so a refused instance id and period
    // are still free for another try.
    const ChallengeActivation activation = Runtime->Engine.Activate(*definition, progress);
    if (activation.Status != Activated) return activation;
    SaveData->Progress.push_back(progress);
    progressByInstanceId[instanceId] = progress;
    assignmentKeys.insert(KeyOf(*progress));
    Publish(ChallengeSessionChangeType::Assigned, *progress);
    return activation;
}

std::optional<ChallengeMutationResult> ChallengeSession::TryComplete(const std::string& instanceId) {
    const Ref<ChallengeProgress> progress = Find(instanceId);
    if (!progress) return std::nullopt;
    // Completing it here would cost the player the reward, because Claim answers AlreadyClaimed
    // for a completed challenge.
    if (const ChallengeDefinition* definition = DefinitionOf(*progress); definition && definition->Reward)
        return progress->Unchanged(ChallengeMutationStatus::InvalidTransition);
    const ChallengeMutationResult result = progress->Complete();
    if (result.Changed()) Publish(ChallengeSessionChangeType::Completed, *progress);
    return result;
}

std::optional<ChallengeMutationResult> ChallengeSession::TryInvalidate(const std::string& instanceId) {
    const Ref<ChallengeProgress> progress = Find(instanceId);
    if (!progress) return std::nullopt;
    const ChallengeMutationResult result = progress->Invalidate();
    if (!result.Changed()) return result;
    // Engine and key let go together: the engine stops following it, and the definition can be
    // given out again in that period.
    Runtime->Engine.Deactivate(instanceId);
    assignmentKeys.erase(KeyOf(*progress));
    Publish(ChallengeSessionChangeType::Invalidated, *progress);
    return result;
}

// The key of an invalidated one, or of one that was set aside, may be another's by now.
void ChallengeSession::Forget(const Ref<ChallengeProgress>& progress) {
    if (Find(progress->InstanceId) == progress) {
        progressByInstanceId.erase(progress->InstanceId);
        if (progress->State != ChallengeProgressState::Invalidated) assignmentKeys.erase(KeyOf(*progress));
    }
    SaveData->Progress.Remove(progress);
}

bool ChallengeSession::RemoveInvalidated(const std::string& instanceId) {
    const Ref<ChallengeProgress> progress = Find(instanceId);
    // An instance whose definition is gone is left to RemoveUnknown, since Publish could not
    // announce its removal.
    if (!progress || progress->State != ChallengeProgressState::Invalidated || !DefinitionOf(*progress)) return false;
    Forget(progress);
    // The local reference keeps the record alive for this last message.
    Publish(ChallengeSessionChangeType::Removed, *progress);
    return true;
}

void ChallengeSession::RemoveUnknown(const std::string& instanceId) {
    const Ref<ChallengeProgress> progress = Find(instanceId);
    if (progress && !DefinitionOf(*progress)) Forget(progress);
}

void ChallengeSession::RemoveHistoricalData(const std::set<std::string>& instanceIds, const std::string& boardId,
                                            const std::string& periodId) {
    // Walks a copy, because Forget takes entries out of the list. What the engine still follows is
    // kept.
    for (const Ref<ChallengeProgress>& progress : List(SaveData->Progress))
        if (progress && instanceIds.contains(progress->InstanceId) && !Runtime->Engine.IsActive(progress->InstanceId))
            Forget(progress);
    // A receipt from ClaimRewardOnce holds a source in place of an instance id: for board daily
    // and period 7 the one sought here is daily:7:completion.
    const std::string completion = CompletionSourceId(boardId, periodId);
    std::erase_if(SaveData->RewardReceipts, [&](const ChallengeRewardReceipt& receipt) {
        return instanceIds.contains(receipt.ChallengeInstanceId) || receipt.ChallengeInstanceId == completion;
    });
}

// --- rewards ---

std::optional<ChallengeRewardReceipt> ChallengeSession::FindReceipt(const std::string& transactionId) const {
    const auto found = std::ranges::find(SaveData->RewardReceipts, transactionId, &ChallengeRewardReceipt::TransactionId);
    return IsBlank(transactionId) || found == SaveData->RewardReceipts.end() ? std::nullopt : std::optional(*found);
}

ChallengeClaimResult ChallengeSession::Claim(const std::string& instanceId, IChallengeRewardGranter& rewardGranter) {
    using enum ChallengeClaimStatus;
    const Ref<ChallengeProgress> progress = Find(instanceId);
    if (!progress) return {InstanceNotFound};
    const ChallengeDefinition* definition = DefinitionOf(*progress);
    if (!definition) return {DefinitionNotFound};
    const std::string transactionId = TransactionIdOf(instanceId);
    // The receipt is asked before the state, because a challenge paid after it expired stays
    // Invalidated and would otherwise come back as NotReady.
    if (const auto receipt = FindReceipt(transactionId)) return {AlreadyClaimed, receipt};
    // Completed but without a receipt, as TryComplete leaves one that has no reward.
    if (progress->State == ChallengeProgressState::Completed) return {AlreadyClaimed};
    if (progress->State != ChallengeProgressState::ReadyToComplete) return {NotReady};
    if (!definition->Reward) return {RewardMissing};

    const ChallengeClaimResult result =
        GrantOnce({transactionId, instanceId, *definition->Reward, definition->Id}, rewardGranter, progress);
    try {
        if (result.Changed()) Publish(ChallengeSessionChangeType::Claimed, *progress);
    } catch (const std::exception& error) {  // it is paid, whatever becomes of the news
        LogError(error.what());
    }
    return result;
}

ChallengeClaimResult ChallengeSession::ClaimEarned(const std::string& instanceId, IChallengeRewardGranter& rewardGranter) {
    const Ref<ChallengeProgress> progress = Find(instanceId);
    const ChallengeDefinition* definition = progress ? DefinitionOf(*progress) : nullptr;
    // Invalidate keeps the value, so 10 of 10 still shows that the reward was earned; 9 of 10 goes
    // on to Claim, which answers NotReady. One already paid goes there too and gets AlreadyClaimed
    // with its receipt.
    const bool expiredUnpaid = definition && definition->Reward && progress->State == ChallengeProgressState::Invalidated &&
                               progress->CurrentValue >= progress->ResolveTarget(*definition) &&
                               !HasRewardReceipt(TransactionIdOf(instanceId));
    if (!expiredUnpaid) return Claim(instanceId, rewardGranter);
    // No progress is handed over: Complete refuses an invalidated challenge, and GrantOnce would
    // take that for a failed grant.
    return GrantOnce({TransactionIdOf(instanceId), instanceId, *definition->Reward, definition->Id}, rewardGranter, nullptr);
}

ChallengeClaimResult ChallengeSession::ClaimRewardOnce(const std::string& transactionId, const std::string& sourceId,
                                                       const ChallengeRewardDefinition& reward,
                                                       IChallengeRewardGranter& rewardGranter) {
    if (IsBlank(transactionId)) throw std::invalid_argument("Reward transaction id is required.");
    if (IsBlank(sourceId)) throw std::invalid_argument("Reward source id is required.");
    // Asked before the reward is checked, so a paid transaction answers AlreadyClaimed even if the
    // reward passed in is invalid.
    if (const auto receipt = FindReceipt(transactionId)) return {ChallengeClaimStatus::AlreadyClaimed, receipt};
    if (const ChallengeValidationResult check = reward.Validate(); !check.IsValid())
        return {ChallengeClaimStatus::RewardMissing, {}, check.Text()};
    return GrantOnce({transactionId, sourceId, reward}, rewardGranter, nullptr);
}

// The receipt comes first: whoever hears of the grant and claims again finds it.
ChallengeClaimResult ChallengeSession::GrantOnce(const ChallengeRewardGrant& grant, IChallengeRewardGranter& rewardGranter,
                                                 const Ref<ChallengeProgress>& completed) {
    const ChallengeRewardReceipt receipt{grant.TransactionId, grant.ChallengeInstanceId, grant.Reward.TypeId,
                                         grant.Reward.AssetId, grant.Reward.Amount};
    SaveData->RewardReceipts.push_back(receipt);
    try {
        // The grant comes before Complete, so a granter that throws leaves the challenge
        // ReadyToComplete.
        rewardGranter.Grant(grant);
        if (completed && !completed->Complete().Changed())
            throw std::logic_error("Challenge could not transition to completed after reward grant.");
    } catch (const std::exception& error) {
        // Withdrawing the receipt lets a refused grant be claimed again. It is sought by id, not
        // taken from the end, because other receipts may have been added while the granter ran.
        std::erase_if(SaveData->RewardReceipts,
                      [&](const ChallengeRewardReceipt& one) { return one.TransactionId == grant.TransactionId; });
        return {ChallengeClaimStatus::GrantFailed, {}, error.what()};
    }
    return {ChallengeClaimStatus::Claimed, receipt};
}
